/** At sign-in: whatever was made or changed on the phone and never reached the server goes there now. */
import {finishNow} from '@/core/afterFrame';
import type {Holder} from '@/core/belongings';
import {clearDeviceLog} from '@/core/deviceLog';
import {logFailure, Logger} from '@/core/logger';
import {RequestQueue} from '@/core/queue';
import {storeGetMany, storeInTheEnd, storeKeys, storeRemove} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import {operations} from '@/core/runtime';
import type {Operation} from '@/core/store';
import type {UserState} from '@/account/user/state';
import {showDialog} from '@/platform/dialogs';
import {CareScenarioIds} from '@/scenariomodel/constants';
import {isOwnedBy} from '@/core/owner';
import {setScenario} from '@/scenariomodel/scenario/load';
import {askServer} from '@/scenariomodel/scenario/owner';
import {repeatTakeover} from '@/scenariomodel/scenario/ownership';
import {AnswerUserTransform} from '@/scenariomodel/scenario/stamps';
import {merge} from '@/scenariomodel/scenario/merge';
import {forgetServerCopies} from '@/scenariomodel/scenario/agreement';
import {baseOf} from '@/scenariomodel/scenario/serverCopy';
import {isTakingOver} from '@/scenariomodel/scenario/takeover';
import {sendEvent, updateServer, wasNeverCreated} from '@/scenariomodel/scenario/upload';
import {sendOutbox} from '@/scenariomodel/outbox';
import type {Scenario} from '@/scenariomodel/types';

import {changeEntries, setEventActive, setEventArchived} from './lists';
import {loadActive} from './loading';
import type {EventListEntry} from './state';
import {repeatStatuses, sendStatus} from './statuses';
import {belongsTo, forNewUser, withKept} from './unsent';

/** Whoever signs in has entered everything in a code that was started before. */
function claimed(entry: EventListEntry, user: UserState, isOpen = false): EventListEntry {
  const {UserId: id, CurrentUser: email, FirstName, LastName, Title} = user;
  const name = [FirstName, LastName, isOpen && Title].filter(Boolean).join(' ');
  const stamp = {id, email, name, title: isOpen ? '' : Title}; // documents show both, one after the other
  const scenario = {...AnswerUserTransform.transform(entry.scenario, stamp), ownerId: user.UserId};
  // From now on it is nobody else's to claim.
  return {...entry, quickLaunch: false, owner_id: user.UserId, scenario};
}

const replaceEntry = (old: EventListEntry, entry: EventListEntry): Operation<boolean> =>
  changeEntries(
    (other) => other === old,
    () => entry,
  );

export function syncLists(quickLaunchLogin = false): Operation {
  return (dispatch, getState) => {
    Logger.logInfo(`Syncing event list. quickLaunchLogin = ${quickLaunchLogin}`);
    const {events, user, scenario: open} = getState();
    if (!user.UserLoggedIn) return; // whatever waits belongs to whoever signs in
    let told = quickLaunchLogin;
    const tellInherited = () => {
      if (told) return;
      told = true;
      showDialog(
        'Inherited Resuscitation Event(s)',
        'Unsaved anonymous Resuscitation event(s) have been added to your event list.',
      );
    };

    for (const entry of [...events.active, ...events.archived]) {
      const isOpen = entry.scenario.patient_scenario_id === open.patient_scenario_id;
      if (isNobodys(entry)) dispatch(isOpen ? claimOpen(entry, open) : claim(entry, tellInherited));
      // Whoever has handed the open event over sees the new owner's copy: what is unsent stands in the entry alone.
      else if (belongsTo(entry, user.UserId))
        dispatch(catchUp(entry, isOpen && isOwnedBy(open, user.UserId)));
    }
    dispatch(repeatStatuses());
    dispatch(sendOutbox());
  };
}

/** A code from before the sign-in, which the server doesn't know yet. */
const isNobodys = ({quickLaunch, scenario}: EventListEntry): boolean =>
  !scenario.serverId && Boolean(quickLaunch) && scenario.typeId === CareScenarioIds.CODEBLUEID;

function claimOpen(entry: EventListEntry, open: Scenario): Operation {
  return (dispatch, getState) => {
    const own = claimed({...entry, scenario: open}, getState().user, true);
    dispatch(replaceEntry(entry, {...own, pending: false}));
    dispatch(setScenario(own.scenario));
    dispatch(updateServer());
  };
}

function claim(entry: EventListEntry, tellInherited: () => void): Operation {
  return (dispatch, getState) => {
    const {user} = getState();
    const own = claimed(entry, user);
    dispatch(replaceEntry(entry, own));
    dispatch(sendEntry(own, belongsTo(entry, user.UserId) ? undefined : tellInherited));
  };
}

/** Sends what the server lacks of the user's own event, or looks whether another phone has replaced it. */
function catchUp(entry: EventListEntry, isOpen: boolean): Operation {
  return (dispatch) => {
    if (entry.pending && entry.unattended) {
      void operations().confirmEnd(entry.scenario.patient_scenario_id, entry.unattended);
    } else if (entry.pending || wasNeverCreated(entry.scenario)) {
      dispatch(isOpen ? updateServer() : sendEntry(entry));
    } else if (entry.lastSeen) {
      void dispatch(askServer(entry.scenario.serverId));
      RequestQueue.lookAgain();
    }
  };
}

/** Sends an event that is not open: creates it, or brings the server up to date. */
function sendEntry(entry: EventListEntry, sent: () => void = () => undefined): Operation {
  return (dispatch, getState) => {
    const {scenario} = entry;
    const localId = scenario.patient_scenario_id;
    if (isTakingOver(localId)) return;
    if (entry.takeover) return void dispatch(repeatTakeover(entry.takeover));
    const version = (scenario.version || 0) + 1;
    dispatch(replaceEntry(entry, {...entry, pending: true, scenario: {...scenario, version}}));
    void sendEvent(scenario, version).then((isSent) => isSent && sent());
    // A new event starts as an active one, and its end may have reached the server before it.
    const {typeId, status, ownerId: userId} = scenario;
    const isTold = getState().events.unsentStatuses.some((one) => one.localId === localId);
    if (status === 'complete' && !isTold)
      dispatch(sendStatus({localId, status, typeId, userId, notify: false})).catch((failure) =>
        logFailure(`Could not end event ${localId}`, failure),
      );
  };
}

/**
 * After a sign-in. The lists belong to one user: what somebody else has not sent yet is kept for that person, and
 * comes back, and goes out, at that person's next sign-in.
 */
export function updateListsAtSignIn({isOtherUser = false, insideCode = false}): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    forgetServerCopies();
    dispatch(syncLists(insideCode));
    if (isOtherUser) {
      dispatch(leaveOthersEvent());
      dispatch(setOthersAside());
      dispatch(loadActive()); // with the events' reminders, which another user's sign-in cancels
      await clearDeviceLog();
    }

    const keys = (await storeKeys()).filter((key) => key.startsWith(keptFor(getState().user.UserId)));
    if (!keys.length) return;
    const kept = (await storeGetMany(keys))
      .map(([, text]) => readEntry(text))
      .filter((entry) => entry !== null);
    const {active, archived} = getState().events;
    const isListed = (list: EventListEntry[], {scenario}: EventListEntry) =>
      list.some((entry) => entry.scenario.patient_scenario_id === scenario.patient_scenario_id);
    const [ended, running] = [
      kept.filter((entry) => isListed(archived, entry) || entry.status !== 'active'),
      kept.filter((entry) => !isListed(archived, entry) && entry.status === 'active'),
    ];
    dispatch(setEventArchived(withKept(archived, ended)));
    dispatch(setEventActive(withKept(active, running)));
    dispatch(joinOpen(kept));
    finishNow(); // the lists are written before what was kept goes
    await Promise.all(keys.map(storeRemove));
    dispatch(syncLists(true));
  };
}

/** The user may have opened one of these events before they came back. */
function joinOpen(kept: readonly EventListEntry[]): Operation {
  return (dispatch, getState) => {
    const {scenario: open, user} = getState();
    const own = kept.find((entry) => entry.scenario.patient_scenario_id === open.patient_scenario_id);
    if (own && isOwnedBy(open, user.UserId)) dispatch(setScenario(merge(baseOf(own), open, own.scenario)));
  };
}

const keptFor = (userId: number) => `${StorageKeys.UNSENT_EVENTS}${userId}___`;

const ALL_BUT_EVENT: Holder[] = ['phone', 'person', 'hospital'];

/** The event that somebody else had open: whatever this user enters is for another patient. */
function leaveOthersEvent(): Operation {
  return (dispatch, getState) => {
    const {scenario, user} = getState();
    if (!isOwnedBy(scenario, user.UserId)) dispatch({type: 'BEGIN_WITH_ONLY', payload: ALL_BUT_EVENT});
  };
}

/** Empties the lists, but for what this user has just claimed. */
function setOthersAside(): Operation {
  return (dispatch, getState) => {
    const {events, user} = getState();
    const active = forNewUser(events.active, user.UserId);
    const archived = forNewUser(events.archived, user.UserId);
    // These writes come first: the app may end at any moment.
    for (const entry of [...active.aside, ...archived.aside]) {
      const {ownerId, patient_scenario_id: localId} = entry.scenario;
      void storeInTheEnd(keptFor(ownerId) + localId, JSON.stringify(entry));
    }
    dispatch(setEventActive(active.stays));
    dispatch(setEventArchived(archived.stays));
  };
}

function readEntry(text: string | null): EventListEntry | null {
  try {
    return JSON.parse(text ?? 'null');
  } catch {
    Logger.logError('An event that was kept for a user can not be read');
    return null;
  }
}
