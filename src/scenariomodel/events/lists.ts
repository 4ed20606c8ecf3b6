/** Changes of the two lists. Each is written to the phone, so that it survives a restart. */
import {RequestQueue} from '@/core/queue';
import {storeSet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import type {Operation} from '@/core/store';
import {utcText} from '@/core/time';
import {generatePatientEventList} from '@/scenariomodel/emr/patientEvents';
import {baseOf, lastSeenAfter, lastSeenBefore, oldValues} from '@/scenariomodel/scenario/serverCopy';
import {ownsEvent} from '@/core/owner';
import {takeoverOf, unattendedEndOf} from '@/scenariomodel/scenario/takeover';
import type {Scenario} from '@/scenariomodel/types';

import {keepActive, keepArchived} from './keeping';
import type {EventListEntry} from './state';

type Entries = EventListEntry[];
type Change = (entry: EventListEntry) => EventListEntry;

let keptMap: readonly unknown[] | undefined;

/** A new key map goes along with a list: without it the entries' local ids mean nothing. */
function keepKeyMap(): void {
  const map = RequestQueue.getKmap();
  if (map === keptMap) return;
  keptMap = map;
  storeSet(StorageKeys.KEY_MAP, JSON.stringify(map)).catch(() => {
    keptMap = undefined;
  });
}

export function setEventActive(entries: Entries): Operation {
  return (dispatch) => {
    keepActive(entries);
    keepKeyMap();
    dispatch({type: 'SET_EVENT_ACTIVE', payload: entries});
  };
}

export function setEventArchived(entries: Entries): Operation {
  return (dispatch) => {
    keepArchived(entries);
    keepKeyMap();
    dispatch({type: 'SET_EVENT_ARCHIVED', payload: entries});
  };
}

const hasLocalId = (localId: string) => (entry: EventListEntry) =>
  entry.scenario.patient_scenario_id === localId;

/** Server ids come as texts from push messages. Events that the server doesn't know yet have 0: that names none. */
export const hasServerId =
  (serverId: number | string) =>
  ({scenario}: EventListEntry): boolean =>
    scenario.serverId > 0 && scenario.serverId === Number(serverId);

/** Changes the entries of an event in whichever list they are. Gives whether there were any. */
export function changeEntries(isIt: (entry: EventListEntry) => boolean, change: Change): Operation<boolean> {
  return (dispatch, getState) => {
    const {active, archived} = getState().events;
    const changed = (entries: Entries) => entries.map((entry) => (isIt(entry) ? change(entry) : entry));
    const [isActive, isArchived] = [active.some(isIt), archived.some(isIt)];
    if (isArchived) dispatch(setEventArchived(changed(archived)));
    if (isActive) dispatch(setEventActive(changed(active)));
    return isActive || isArchived;
  };
}

/** A new event stands first. */
export function addEvent(scenario: Scenario, quickLaunch = false): Operation {
  return (dispatch, getState) => {
    const entry: EventListEntry = {
      created_on: utcText(),
      owner_id: scenario.ownerId,
      status: scenario.status,
      pending: true,
      skipNewEventCheck: true,
      quickLaunch,
      scenario,
    };
    dispatch(setEventActive([entry, ...getState().events.active]));
    dispatch(generatePatientEventList(true));
  };
}

/**
 * Puts the newest record of an event into its entry: until the server has it, only the lists outlive a restart.
 * `onServer` is the server's copy, where that is news too.
 */
export function updateEventScenario(scenario: Scenario, pending = true, onServer?: Scenario): Operation {
  return (dispatch, getState) => {
    const {patient_scenario_id: localId, serverId, ownerId, status} = scenario;
    const news = {
      scenario,
      pending,
      takeover: takeoverOf(localId),
      unattended: unattendedEndOf(localId),
    };
    const isListed = dispatch(
      changeEntries(hasLocalId(localId), (entry) => ({
        ...entry,
        ...news,
        seenAt: pending ? entry.seenAt : utcText(),
        before: pending ? oldValues(onServer ?? baseOf(entry), scenario) : undefined,
        lastSeen: onServer ? lastSeenAfter(entry, onServer) : pending ? entry.lastSeen : undefined,
      })),
    );
    if (!isListed) {
      if (!pending || status === 'deleted' || !ownsEvent(getState())) return;
      // It was opened from a push message, say, before any list had it.
      const fields = {patient_scenario_id: serverId || undefined, created_on: utcText(), owner_id: ownerId};
      const base = onServer ?? baseOf({...fields, status, scenario, pending: false});
      const entry = {...fields, status, ...news, before: oldValues(base, scenario)};
      const {active, archived} = getState().events;
      if (status === 'active') dispatch(setEventActive([entry, ...active]));
      else dispatch(setEventArchived([entry, ...archived]));
    }
    dispatch(generatePatientEventList(false));
  };
}

/** The server has accepted an event up to a version, as it was `sent`. What came after that is still pending. */
export function syncScenario(localId: string, ackVersion = 0, sent?: Scenario): Operation {
  return (dispatch) => {
    const isPending = ({scenario}: EventListEntry) => scenario.version > ackVersion;
    const isNews = (entry: EventListEntry) =>
      hasLocalId(localId)(entry) && (entry.pending !== isPending(entry) || Boolean(sent && entry.pending));
    const accepted = (entry: EventListEntry): EventListEntry => {
      const lastSeen = sent ? lastSeenBefore(entry, sent) : entry.lastSeen;
      if (!isPending(entry)) return {...entry, pending: false, before: undefined, lastSeen};
      if (!sent) return {...entry, pending: true};
      return {...entry, pending: true, before: oldValues(sent, entry.scenario), lastSeen};
    };
    dispatch(changeEntries(isNews, accepted));
    dispatch(generatePatientEventList(false));
  };
}

/** The server has no such event for this user any more: nothing waits to be sent or looked after. */
export function giveUpEvent(localId: string): Operation {
  return (dispatch) => {
    const waits = (entry: EventListEntry) =>
      hasLocalId(localId)(entry) && Boolean(entry.pending || entry.lastSeen);
    dispatch(
      changeEntries(waits, (entry) => ({...entry, pending: false, before: undefined, lastSeen: undefined})),
    );
    dispatch(generatePatientEventList(false));
  };
}

/** The open event's entry follows its status from one list to the other. A deleted event leaves both. */
export function updateEventLists(): Operation {
  return (dispatch, getState) => {
    const {scenario, events} = getState();
    const {status} = scenario;
    const isIt = hasLocalId(scenario.patient_scenario_id);
    const isActive = status === 'active';
    const from = isActive ? events.archived : events.active;
    const entry = from.find(isIt);
    const moved =
      entry && status !== 'deleted'
        ? [{...entry, pending: true, status, scenario, before: oldValues(baseOf(entry), scenario)}]
        : [];
    const rest = from.filter((other) => other !== entry);

    // The app may end between the two writes: the list that gains the event comes first.
    if (isActive) dispatch(setEventActive([...moved, ...events.active]));
    dispatch(setEventArchived(isActive ? rest : [...moved, ...events.archived]));
    if (!isActive) dispatch(setEventActive(rest));
    dispatch(generatePatientEventList(false));
  };
}

/** A status or an owner that the server has told of. */
const changeEvent =
  (serverId: number | string, change: Change): Operation =>
  (dispatch) => {
    dispatch(changeEntries(hasServerId(serverId), change));
    dispatch(updateEventLists());
  };

export const updateEventListStatus = (serverId: number | string, status: string): Operation =>
  changeEvent(serverId, (entry) => ({...entry, status, scenario: {...entry.scenario, status}}));

export const updateEventListOwner = (serverId: number | string, ownerId: number): Operation =>
  changeEvent(serverId, (entry) => ({
    ...entry,
    owner_id: ownerId,
    scenario: {...entry.scenario, ownerId},
  }));

export function removeEvent(serverId: number | string): Operation {
  return (dispatch, getState) => {
    const {active, archived} = getState().events;
    const isOther = (entry: EventListEntry) => !hasServerId(serverId)(entry);
    dispatch(setEventArchived(archived.filter(isOther)));
    dispatch(setEventActive(active.filter(isOther)));
    dispatch(generatePatientEventList(false));
  };
}

export function removeUserAccessFromEvent(localId: string): Operation {
  return (dispatch) => {
    const hadAccess = (entry: EventListEntry) => hasLocalId(localId)(entry) && entry.user_has_access === true;
    const isChanged = dispatch(changeEntries(hadAccess, (entry) => ({...entry, user_has_access: false})));
    if (isChanged) dispatch(generatePatientEventList(false));
  };
}
