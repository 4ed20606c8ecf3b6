/** Changes to the two lists of events. Each change is written to the phone, so it survives a restart. */
import {afterFrame} from '@/core/afterFrame';
import {logFailure} from '@/core/logger';
import {ownsEvent} from '@/core/owner';
import {RequestQueue, type KeyMapEntry} from '@/core/queue';
import {operations} from '@/core/runtime';
import {storeSet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import type {Operation} from '@/core/store';
import {generatePatientEventList} from '@/scenariomodel/emr/patientEvents';
import {after, NOBODY, type RecordNews} from '@/scenariomodel/scenario/record';
import type {Scenario} from '@/scenariomodel/types';

import {
  amendRecord,
  changeEntries,
  entryOf,
  hasLocalId,
  keepKeyMap,
  listedEntry,
  newOwner,
  recordOf,
  setRecord,
  showInLists,
  unsentRecord,
} from './records';
import type {EventListEntry} from './state';

type Entries = EventListEntry[];

/** On a full phone, the list that was stored before stays. */
function keep(key: 'ACTIVE_EVENTS' | 'ARCHIVED_EVENTS', entries: Entries): void {
  const failed = (error: unknown) => logFailure('Could not keep the list of events', error);
  afterFrame(key, () => {
    // Unsent work is kept in the records. An older version kept it here.
    const rows = entries.map(({pending: _pending, lastSeen: _lastSeen, ...entry}) => entry);
    storeSet(StorageKeys[key], JSON.stringify(rows)).catch(failed);
    keepKeyMap();
  });
}

export function setEventActive(entries: Entries): Operation {
  return (dispatch) => {
    keep('ACTIVE_EVENTS', entries);
    dispatch({type: 'SET_EVENT_ACTIVE', payload: entries});
  };
}

export function setEventArchived(entries: Entries): Operation {
  return (dispatch) => {
    keep('ARCHIVED_EVENTS', entries);
    dispatch({type: 'SET_EVENT_ARCHIVED', payload: entries});
  };
}

/** Changes both lists, and stores both. */
export function changeLists(change: (entries: Entries, isActive: boolean) => Entries): Operation {
  return (dispatch, getState) => {
    dispatch(setEventActive(change(getState().events.active, true)));
    dispatch(setEventArchived(change(getState().events.archived, false)));
  };
}

/** Push messages have server ids as texts. All events that the server doesn't know yet have 0, which finds none. */
export const hasServerId =
  (serverId: number | string) =>
  ({scenario}: EventListEntry): boolean =>
    scenario.serverId > 0 && scenario.serverId === Number(serverId);

/** Updates the record and the entry of an event with what is new about it. */
export function hear(localId: string, news: RecordNews): Operation {
  return (dispatch, getState) => {
    const listed = listedEntry(getState(), localId)?.scenario;
    const known = recordOf(getState(), localId) ?? (listed && after(undefined, {is: 'shown', event: listed}));
    const record = after(known, news);
    const {own, unsent} = record;
    dispatch(setRecord(localId, record));
    dispatch(showInLists(record));
    // An event that was opened from a push message may be in no list yet.
    if (!listed && unsent && own.status !== 'deleted' && ownsEvent(getState())) {
      const {active, archived} = getState().events;
      if (own.status === 'active') dispatch(setEventActive([entryOf(record), ...active]));
      else dispatch(setEventArchived([entryOf(record), ...archived]));
    }
    dispatch(generatePatientEventList(false));
  };
}

/** Adds a new event at the top. */
export function addEvent(scenario: Scenario, quickLaunch = false): Operation {
  return (dispatch, getState) => {
    const record = {own: scenario, base: null, unsent: true};
    const userId = quickLaunch ? NOBODY : getState().user.UserId;
    dispatch(setRecord(scenario.patient_scenario_id, record, userId));
    dispatch(setEventActive([entryOf(record, quickLaunch), ...getState().events.active]));
    dispatch(generatePatientEventList(true));
  };
}

/** Stores the newest copy of an event: as it was entered here, or, if not `pending`, as its owner has sent it. */
export const updateEventScenario = (event: Scenario, pending = true): Operation =>
  hear(event.patient_scenario_id, {is: pending ? 'entered' : 'followed', event});

/** Notes that the event was accepted up to this version. Later changes are still pending. */
export function syncScenario(localId: string, version = 0): Operation {
  return (dispatch, getState) => {
    if (unsentRecord(getState(), localId)) dispatch(hear(localId, {is: 'accepted', version}));
  };
}

/** Gives up all unsent work in an event that the server no longer has for this user. */
export function giveUpEvent(localId: string): Operation {
  return (dispatch, getState) => {
    const record = recordOf(getState(), localId);
    if (record) {
      dispatch(amendRecord(localId, {untold: undefined}));
      dispatch(hear(localId, {is: 'shown', event: record.own}));
    }
    operations().withdraw(localId);
  };
}

/** Moves the open event's entry to the list that fits its status. A deleted event leaves both lists. */
export function updateEventLists(): Operation {
  return (dispatch, getState) => {
    const {scenario, events} = getState();
    const {status, patient_scenario_id: localId} = scenario;
    const isActive = status === 'active';
    const from = isActive ? events.archived : events.active;
    const entry = from.find(hasLocalId(localId));
    const moved = entry && status !== 'deleted' ? [{...entry, status, scenario}] : [];
    const rest = from.filter((other) => other !== entry);
    dispatch(setEventArchived(isActive ? rest : [...moved, ...events.archived]));
    dispatch(setEventActive(isActive ? [...moved, ...events.active] : rest));
    dispatch(generatePatientEventList(false));
  };
}

/** Applies a status or an owner that the server has reported. */
function changeEvent(
  serverId: number | string,
  row: Partial<EventListEntry>,
  event: Partial<Scenario>,
): Operation {
  return (dispatch, getState) => {
    const change = (entry: EventListEntry) => ({...entry, ...row, scenario: {...entry.scenario, ...event}});
    dispatch(changeEntries(hasServerId(serverId), change));
    const localId = RequestQueue.addServerKey(Number(serverId));
    const record = recordOf(getState(), localId);
    if (record) dispatch(setRecord(localId, {...record, own: {...record.own, ...event}}));
    dispatch(updateEventLists());
  };
}

export const updateEventListStatus = (serverId: number | string, status: string): Operation =>
  changeEvent(serverId, {status}, {status});

export const updateEventListOwner = (serverId: number | string, ownerId: number): Operation =>
  changeEvent(serverId, newOwner(ownerId), {ownerId});

/** Applies the ids that the server has given to events made on this phone. */
export function nameEvents(gained: readonly KeyMapEntry[]): Operation {
  return (dispatch, getState) => {
    for (const {localID, serverID: serverId} of gained) {
      const record = recordOf(getState(), localID);
      if (!record || record.own.serverId) continue;
      const own = {...record.own, serverId};
      dispatch(setRecord(localID, {...record, own}));
      dispatch(showInLists({...record, own}));
      // The open event's reminders have moved to the new id already.
      const isOpen = getState().scenario.patient_scenario_id === localID;
      if (own.status === 'active' && !isOpen) operations().setScenarioNotifications(own);
    }
    keepKeyMap();
  };
}

export function removeEvent(serverId: number | string): Operation {
  return (dispatch, getState) => {
    const isOther = (entry: EventListEntry) => !hasServerId(serverId)(entry);
    dispatch(setRecord(RequestQueue.addServerKey(Number(serverId)), undefined));
    dispatch(changeLists((entries) => entries.filter(isOther)));
    dispatch(generatePatientEventList(false));
  };
}

export function removeUserAccessFromEvent(localId: string): Operation {
  return (dispatch, getState) => {
    if (!listedEntry(getState(), localId)?.user_has_access) return;
    dispatch(changeEntries(hasLocalId(localId), (entry) => ({...entry, user_has_access: false})));
    dispatch(setEventActive(getState().events.active));
    dispatch(generatePatientEventList(false));
  };
}
