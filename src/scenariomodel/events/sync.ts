/** At sign-in, sends whatever was made or changed on the phone and never reached the server. */
import type {Holder} from '@/core/belongings';
import {clearDeviceLog} from '@/core/deviceLog';
import {Logger} from '@/core/logger';
import {RequestQueue} from '@/core/queue';
import {operations} from '@/core/runtime';
import {UserSelectors} from '@/core/selectors';
import type {Operation} from '@/core/store';
import type {UserState} from '@/account/user/state';
import {showDialog} from '@/platform/dialogs';
import {takeTurns} from '@/platform/tabs';
import {isOwnedBy} from '@/core/owner';
import {setScenario} from '@/scenariomodel/scenario/load';
import {askServer, goOnWith} from '@/scenariomodel/scenario/owner';
import {repeatTakeover} from '@/scenariomodel/scenario/ownership';
import {withProtocol} from '@/scenariomodel/scenario/protocol';
import {nameOf, NOBODY, type EventRecord} from '@/scenariomodel/scenario/record';
import {setScenarioNotifications} from '@/scenariomodel/scenario/answering';
import {AnswerUserTransform} from '@/scenariomodel/scenario/stamps';
import {forgetQuestions} from '@/scenariomodel/scenario/underWay';
import {sendEvent, updateServer, wasNeverCreated} from '@/scenariomodel/scenario/upload';
import {sendOutbox} from '@/scenariomodel/outbox';
import type {Scenario} from '@/scenariomodel/types';

import {endedAlone} from '../code/ending';
import {hasEntries, isGivenUp, lastEntry} from '../code/leading';
import {changeLists, hear, updateEventScenario} from './lists';
import {loadActive} from './loading';
import {holdBack, loadRecords, nobodysCodes, recordOf, recordsOf, setRecord, withRecords} from './records';
import type {EventListEntry} from './state';
import {tellStatus} from './statuses';

/** Gives a code from before the sign-in to the user who signs in, as if they had entered everything. */
function claimed(event: Scenario, user: UserState, isOpen: boolean): Scenario {
  const {UserId: id, CurrentUser: email, FirstName, LastName, Title} = user;
  const name = [FirstName, LastName, isOpen && Title].filter(Boolean).join(' ');
  const stamp = {id, email, name, title: isOpen ? '' : Title}; // documents show both, one after the other
  return {...AnswerUserTransform.transform(event, stamp), ownerId: id};
}

export function syncLists(quickLaunchLogin = false): Operation {
  return (dispatch, getState) => {
    Logger.logInfo(`Syncing event list. quickLaunchLogin = ${quickLaunchLogin}`);
    const {user} = getState();
    if (!user.UserLoggedIn) return; // the next user who signs in takes what waits
    let told = quickLaunchLogin;
    const tellInherited = () => {
      if (told) return;
      told = true;
      showDialog(
        'Inherited Resuscitation Event(s)',
        'Unsaved anonymous Resuscitation event(s) have been added to your event list.',
      );
    };

    dispatch(dropSlips());
    for (const record of nobodysCodes(getState())) dispatch(claim(record, tellInherited));
    for (const record of recordsOf(getState(), user.UserId)) dispatch(catchUp(record));
    dispatch(sendOutbox());
  };
}

/** Ends the codes that nobody came back to as long as they could be resumed, or asks whether they go on elsewhere. */
function endCodesLeft(): Operation {
  return (dispatch, getState) => {
    const {user, scenario: open} = getState();
    const owned = recordsOf(getState(), user.UserId).filter(({own}) => isOwnedBy(own, user.UserId));
    for (const {own, phase} of [...nobodysCodes(getState()), ...owned]) {
      const isHere = own.patient_scenario_id === open.patient_scenario_id;
      if (isHere || phase || !isGivenUp(own, new Date())) continue;
      const stamp = UserSelectors.getUserAnswerObject(getState());
      const leftAt = lastEntry(own);
      const ended = endedAlone(withProtocol(own, getState()), stamp, leftAt);
      dispatch(updateEventScenario(ended));
      if (own.serverId) dispatch(holdBack(ended, {is: 'left alone', leftAt}));
    }
  };
}

/** Gives a code from before the sign-in to this user. Nobody else can claim it from now on. */
function claim(record: EventRecord, tellInherited: () => void): Operation {
  return (dispatch, getState) => {
    const {user, scenario: open} = getState();
    const {patient_scenario_id: localId, ownerId, status} = record.own;
    const isOpen = localId === open.patient_scenario_id;
    const own = claimed(isOpen ? open : record.own, user, isOpen);
    dispatch(setRecord(localId, {...record, own}, user.UserId));
    if (isOpen) dispatch(setScenario(own));
    else if (status !== 'deleted' && !isOwnedBy({ownerId}, user.UserId))
      dispatch(sendRecord(localId, tellInherited));
  };
}

/** Sends what the server lacks of the user's own event, or checks whether another phone has replaced it. */
function catchUp({own, unsent, untold, sent, phase}: EventRecord): Operation {
  return (dispatch, getState) => {
    const {patient_scenario_id: localId} = own;
    const {scenario: open, user} = getState();
    // When the user has handed the open event over, their unsent work is only in the record.
    const isOpen = localId === open.patient_scenario_id && isOwnedBy(open, user.UserId);
    if (own.status === 'deleted' && wasNeverCreated(own)) return dispatch(setRecord(localId, undefined));
    if (phase?.is === 'left alone') void operations().confirmEnd(localId, phase);
    else if (phase) dispatch(repeatTakeover(phase));
    else if (unsent || wasNeverCreated(own)) dispatch(isOpen ? updateServer() : sendRecord(localId));
    else if (sent) void dispatch(askServer(own.serverId));
    if (untold) dispatch(tellStatus(localId));
  };
}

/** Sends an event that is not open: creates it, or brings the server up to date. */
function sendRecord(localId: string, sent: () => void = () => undefined): Operation {
  return (dispatch, getState) => {
    const {own} = recordOf(getState(), localId)!;
    const version = (own.version || 0) + 1;
    dispatch(hear(localId, {is: 'entered', event: {...own, version}}));
    void sendEvent(own).then((isSent) => isSent && sent());
  };
}

/**
 * Runs after a sign-in. The lists belong to one user. Unsent work of another user stays on the phone, and goes out when
 * that user signs in again. A sign-out has left no lists on the phone.
 */
export function updateListsAtSignIn({
  isOtherUser = false,
  isSignedOut = false,
  insideCode = false,
}): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    if (isOtherUser) forgetQuestions();
    if (isOtherUser) dispatch(leaveOthersEvent());
    dispatch(endCodesLeft());
    dispatch(syncLists(insideCode));
    const kept = (entries: EventListEntry[]) => (isOtherUser ? [] : entries);
    dispatch(changeLists((entries, isActive) => withRecords(kept(entries), isActive, getState())));
    for (const {scenario} of getState().events.active) dispatch(setScenarioNotifications(scenario));
    if (isOtherUser || isSignedOut) dispatch(loadActive()); // also plans the reminders of what it brings
    if (isOtherUser) await clearDeviceLog();
  };
}

/**
 * Runs when a code that nobody has signed in for is left for a sign-in screen. It goes on behind the lock: RRT CODE and
 * the next sign-in lead back to it.
 */
export function leaveQuickCode(): Operation {
  return (dispatch, getState) => {
    dispatch(updateEventScenario(getState().scenario));
    dispatch({type: 'BEGIN_WITH_ONLY', payload: ALL_BUT_EVENT});
    dispatch(dropSlips());
    // whoever has locked the phone still has unsent work; an earlier code must not go out in their name
    if (!nobodysCodes(getState()).length) RequestQueue.unpause();
  };
}

/** Drops codes that were begun without a sign-in and left before anything was entered: RRT CODE was a slip. */
export function dropSlips(): Operation {
  return (dispatch, getState) => {
    const {patient_scenario_id: open} = getState().scenario;
    const slips = nobodysCodes(getState())
      .filter(({own}) => own.patient_scenario_id !== open && !hasEntries(own))
      .map(({own}) => own.patient_scenario_id);
    dispatch(drop(slips));
  };
}

function drop(localIds: string[]): Operation {
  return (dispatch) => {
    if (!localIds.length) return;
    for (const localId of localIds) dispatch(setRecord(localId, undefined));
    const isDropped = ({scenario}: EventListEntry) => localIds.includes(scenario.patient_scenario_id);
    dispatch(changeLists((entries) => entries.filter((entry) => !isDropped(entry))));
  };
}

/** If a tab has only started anew, it goes on with its events itself. */
const RESTART_MS = 10_000;

/** Shows and sends what a closed tab of the browser has left. */
export function goOnForClosedTab(): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const event = await dispatch(loadRecords());
    if (event) dispatch(goOnWith(event, getState().scenario));
    const restart = () => new Promise((resolve) => setTimeout(resolve, RESTART_MS));
    takeTurns(() => restart().then(() => dispatch(syncLists(true)))); // by its turn, the next tab has heard of it
  };
}

/**
 * Another tab goes on with an event that a closed one has left. If the server doesn't know it yet, both would create it.
 * The next sign-in here must not lead to a code that nobody has signed in for there.
 */
export function leaveToOtherTab(name: string): Operation {
  return (dispatch, getState) => {
    const {scenario: open, events} = getState();
    const {serverId, patient_scenario_id: localId} = events.records[name]?.own ?? open;
    if (serverId || localId === open.patient_scenario_id) return;
    dispatch(name === nameOf(NOBODY, localId) ? drop([localId]) : setRecord(localId, undefined));
  };
}

const ALL_BUT_EVENT: Holder[] = ['phone', 'person', 'hospital', 'session'];

/**
 * Closes the event that somebody else had open: what this user enters is for another patient. If the event is this
 * user's own, the phone may have more of it than the colleague has seen. Only a code from before the sign-in stays
 * open.
 */
function leaveOthersEvent(): Operation {
  return (dispatch, getState) => {
    const {patient_scenario_id: open} = getState().scenario;
    const isNobodys = recordsOf(getState(), NOBODY).some(({own}) => own.patient_scenario_id === open);
    if (!isNobodys) dispatch({type: 'BEGIN_WITH_ONLY', payload: ALL_BUT_EVENT});
  };
}
