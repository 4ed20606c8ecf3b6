/**
 * The records of events. The phone stores each one separately, so a press never writes the long lists. A record stays
 * until the server has everything in it, whoever uses the phone meanwhile. The lists show what the records hold.
 */
import {afterFrame, finishNow} from '@/core/afterFrame';
import {logFailure, Logger} from '@/core/logger';
import {RequestQueue} from '@/core/queue';
import {storeGetMany, storeKeys, storeInTheEnd, storeRemove} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import {isOwnedBy} from '@/core/owner';
import type {Operation, StoreState} from '@/core/store';
import {utcText} from '@/core/time';
import {openTabs, thisTab} from '@/platform/tabs';
import {
  after,
  isPending,
  mayBeLacking,
  nameOf,
  NOBODY,
  oldValues,
  withLeft,
  withOld,
  type EventRecord,
  type Phase,
} from '@/scenariomodel/scenario/record';
import {CareScenarioIds} from '@/scenariomodel/constants';
import type {Scenario} from '@/scenariomodel/types';

import type {EventListEntry} from './state';

const {EVENT_RECORD} = StorageKeys;

type State = Pick<StoreState, 'events' | 'user'>;

function nameIn({events, user}: State, localId: string): string {
  const [own, nobodys] = [nameOf(user.UserId, localId), nameOf(NOBODY, localId)];
  return !events.records[own] && events.records[nobodys] ? nobodys : own;
}

export const recordOf = (state: State, localId: string): EventRecord | undefined =>
  state.events.records[nameIn(state, localId)];

/** The event's record, if it holds something that the server has not accepted. */
export function unsentRecord(state: State, localId: string): EventRecord | undefined {
  const record = recordOf(state, localId);
  return record?.unsent ? record : undefined;
}

/** The event's own copy on this phone, if something was entered in it here. */
export const enteredEvent = (state: StoreState, localId: string): Scenario | undefined =>
  state.scenario.patient_scenario_id === localId ? state.scenario : unsentRecord(state, localId)?.own;

/** The records of a user, or of nobody. */
export const recordsOf = ({events}: State, userId: number): EventRecord[] =>
  Object.entries(events.records)
    .filter(([name]) => name.startsWith(nameOf(userId, '')))
    .map(([, record]) => record);

/** Codes that were begun without a sign-in, and wait for one. */
export const nobodysCodes = (state: State): EventRecord[] =>
  recordsOf(state, NOBODY).filter(
    ({own, base}) => base === null && own.typeId === CareScenarioIds.CODEBLUEID,
  );

/** The records that the present user sees: their own, and nobody's. */
const recordsHere = (state: State): EventRecord[] => [
  ...recordsOf(state, NOBODY),
  ...recordsOf(state, state.user.UserId),
];

/** Without a `userId`, the record keeps its user. */
export function setRecord(localId: string, record: EventRecord | undefined, userId?: number): Operation {
  return (dispatch, getState) => {
    const before = nameIn(getState(), localId);
    const name = userId === undefined ? before : nameOf(userId, localId);
    const records = {...getState().events.records};
    if (record === records[name]) return;
    const isNew = record?.base === null && !records[name];
    const isRenamed = name !== before && records[before] !== undefined;
    delete records[before];
    if (record) records[name] = record;
    dispatch({type: 'SET_EVENT_RECORDS', payload: records});
    // A new event is written at once: the app may end at any moment.
    if (isNew) void keep(name, record);
    else afterFrame(EVENT_RECORD + name, () => void keep(name, record));
    if (!isRenamed) return;
    afterFrame(EVENT_RECORD + before, () => void keep(before, undefined));
    finishNow(); // before a restart could give the record to the next user
  };
}

/** Stops all uploads of the event until the server has been asked. */
export function holdBack(event: Scenario, phase: Phase): Operation {
  return (dispatch, getState) => {
    const {patient_scenario_id: localId, ownerId} = event;
    const record = recordOf(getState(), localId) ?? after(undefined, {is: 'followed', event});
    dispatch(setRecord(localId, {...record, own: {...record.own, ownerId}, phase}));
  };
}

/** Changes the event's record, if there is one. */
export function amendRecord(localId: string, known: Partial<EventRecord>): Operation {
  return (dispatch, getState) => {
    const record = recordOf(getState(), localId);
    if (record) dispatch(setRecord(localId, {...record, ...known}));
  };
}

/** Allows uploads of the event again, once the server has been asked. */
export const letGo = (localId: string): Operation => amendRecord(localId, {phase: undefined});

/**
 * Makes sure that an opened event has a record. Records of other events are removed, unless the server may lack
 * something of them.
 */
export function openRecord(event: Scenario): Operation {
  return (dispatch, getState) => {
    const {patient_scenario_id: localId} = event;
    const at = recordOf(getState(), localId)?.seenAt;
    const idle = recordsOf(getState(), getState().user.UserId).filter((record) => !mayBeLacking(record));
    for (const {own} of idle) dispatch(setRecord(own.patient_scenario_id, undefined));
    if (!recordOf(getState(), localId))
      dispatch(setRecord(localId, after(undefined, {is: 'shown', event, at})));
  };
}

// ---- On the phone ----

/** Stores the other two copies as their differences from the first. */
const textOf = ({own, base, sent, ...record}: EventRecord): string =>
  JSON.stringify({...record, own, base: base && oldValues(base, own), sent: sent && oldValues(sent, own)});

function readRecord(text: string | null): EventRecord | undefined {
  try {
    const {own, base, sent, ...record} = JSON.parse(text ?? '');
    return {...record, own, base: base && withOld(own, base), sent: sent && withOld(own, sent)};
  } catch {
    Logger.logError('An event that was kept on the phone can not be read');
    return undefined;
  }
}

let keptMap: readonly unknown[] | undefined;

/** Stores the key map. Lists and records need it: without it their local ids mean nothing. */
export function keepKeyMap(): void {
  const map = RequestQueue.getKmap();
  if (map === keptMap) return;
  keptMap = map;
  void storeInTheEnd(StorageKeys.KEY_MAP, JSON.stringify(map));
}

/** The event under its one local id: each tab of a browser may have given it another. */
export function withLocalId(event: Scenario): Scenario {
  const {patient_scenario_id: stored} = event;
  const serverId = event.serverId || RequestQueue.getServerIdFromKmap(stored);
  if (!serverId) return event;
  return {...event, serverId, patient_scenario_id: RequestQueue.addServerKey(serverId, stored)};
}

/**
 * Each tab of a browser stores records under keys of its own. These are the keys that closed tabs have left, with the
 * names of the records. They stay until this tab has stored what has become of the record.
 */
const left = new Map<string, string>();

async function keep(name: string, record: EventRecord | undefined): Promise<void> {
  const key = EVENT_RECORD + name + thisTab();
  keepKeyMap();
  if (record) await storeInTheEnd(key, textOf(record));
  const outdated = [...left.keys()].filter((other) => left.get(other) === name && other !== key);
  for (const other of record ? outdated : [key, ...outdated]) {
    left.delete(other);
    storeRemove(other).catch((error) => logFailure('Could not remove an event from the phone', error));
  }
}

/** Phones that have no records yet hold unsent work in their lists alone. */
const unsentIn = (lists: EventListEntry[]): Record<string, EventRecord> =>
  Object.fromEntries(
    lists
      .filter(({pending}) => pending)
      .map(({scenario: own, quickLaunch}) => {
        const userId = quickLaunch && !own.serverId ? NOBODY : Number(own.ownerId) || NOBODY;
        const name = nameOf(userId, own.patient_scenario_id);
        return [name, {own, base: own.serverId ? {} : null, unsent: true}];
      }),
  );

/**
 * Runs at the start of the app, once the lists and the last user are known, and when another tab of the browser was
 * closed: a tab that is open sends its entries itself. Gives the open event if it has gained any.
 */
export function loadRecords(isStart = false): Operation<Promise<Scenario | undefined>> {
  return async (dispatch, getState) => {
    const open = [...(await openTabs()), ...(isStart ? [] : [thisTab()])];
    const isLeft = (key: string) => key.startsWith(EVENT_RECORD) && !open.some((tab) => key.endsWith(tab));
    const texts = await storeGetMany((await storeKeys()).filter(isLeft));
    if (!isStart && !texts.length) return undefined;
    const {events, user, scenario} = getState();
    const shown = isOwnedBy(scenario, user.UserId) && nameOf(user.UserId, scenario.patient_scenario_id);
    const records = {...events.records};
    for (const [key, text] of texts) {
      const userId = Number(key.slice(EVENT_RECORD.length).split('___')[0]);
      const stored = readRecord(text);
      // the next sign-in takes what is nobody's
      if (!stored || (userId === NOBODY && user.UserLoggedIn)) continue;
      const record = {...stored, own: withLocalId(stored.own)};
      const name = nameOf(userId, record.own.patient_scenario_id);
      const known = records[name];
      const here = known && name === shown ? {...known, own: scenario} : known;
      records[name] = here && mayBeLacking(record) ? withLeft(here, record) : (known ?? record);
      left.set(key, name);
    }
    const older = isStart ? unsentIn([...events.active, ...events.archived]) : {};
    dispatch({type: 'SET_EVENT_RECORDS', payload: {...older, ...records}});
    // The lists are older than what was on display last: a colleague may have taken the event over since.
    for (const record of recordsHere(getState())) dispatch(showInLists(record));
    const {active, archived} = getState().events;
    dispatch({type: 'SET_EVENT_ACTIVE', payload: withRecords(active, true, getState())});
    dispatch({type: 'SET_EVENT_ARCHIVED', payload: withRecords(archived, false, getState())});

    for (const name of Object.keys(older).filter((name) => !records[name])) void keep(name, older[name]);
    return shown && records[shown] !== events.records[shown] ? records[shown]?.own : undefined;
  };
}

// ---- In the lists ----

const idOf = ({scenario}: EventListEntry): string => scenario.patient_scenario_id;

export const hasLocalId = (localId: string) => (entry: EventListEntry) => idOf(entry) === localId;

export const listedEntry = (
  {events}: Pick<StoreState, 'events'>,
  localId: string,
): EventListEntry | undefined => [...events.active, ...events.archived].find(hasLocalId(localId));

/** Changes entries in both lists. The phone stores its long lists only when entries are added or removed. */
export function changeEntries(
  isIt: (entry: EventListEntry) => boolean,
  change: (entry: EventListEntry) => EventListEntry,
): Operation {
  return (dispatch, getState) => {
    const {active, archived} = getState().events;
    const changed = (entries: EventListEntry[]) =>
      entries.map((entry) => (isIt(entry) ? change(entry) : entry));
    if (archived.some(isIt)) dispatch({type: 'SET_EVENT_ARCHIVED', payload: changed(archived)});
    if (active.some(isIt)) dispatch({type: 'SET_EVENT_ACTIVE', payload: changed(active)});
  };
}

/** Updates the entry of an event from its record. */
export function showInLists(record: EventRecord): Operation {
  const {own, seenAt} = record;
  return changeEntries(hasLocalId(own.patient_scenario_id), (entry) => ({
    ...entry,
    ...(seenAt && {seenAt: utcText(new Date(seenAt))}),
    ...(own.ownerId !== entry.scenario.ownerId && newOwner(own.ownerId)),
    pending: isPending(record),
    scenario: own,
  }));
}

/** The new owner's name is unknown until the server sends its next list. */
export const newOwner = (ownerId: number) => ({
  owner_id: ownerId,
  owner_first_name: '',
  owner_last_name: '',
  owner_credentials: '',
});

/** Makes the entry of an event that is in no list from the server yet. */
export const entryOf = (record: EventRecord, quickLaunch = false): EventListEntry => ({
  patient_scenario_id: record.own.serverId || undefined,
  created_on: utcText(new Date()),
  owner_id: record.own.ownerId,
  status: record.own.status,
  pending: isPending(record),
  skipNewEventCheck: true,
  quickLaunch,
  scenario: record.own,
});

/**
 * Adds this user's unsent work to a list from the server, or to an empty one. If the server lacks something of an
 * event, the event stays in the list where the user has put it: the server's answer may be older than the end of the
 * event.
 */
export function withRecords(
  rows: readonly EventListEntry[],
  isActive: boolean,
  state: State,
): EventListEntry[] {
  const {events} = state;
  const [listed, inOtherList] = isActive
    ? [events.active, events.archived]
    : [events.archived, events.active];
  const waiting = new Map(
    recordsHere(state)
      .filter(mayBeLacking)
      .map((record) => [record.own.patient_scenario_id, record]),
  );
  const isRunning = (status = 'active') => status === 'active';

  const shown = rows.flatMap((row) => {
    const record = waiting.get(idOf(row));
    const status = record && isPending(record) ? record.own.status : row.status;
    if (status === 'deleted' || isRunning(status) !== isRunning(row.status)) return [];
    waiting.delete(idOf(row));
    if (!record) return [{...row, pending: false}];
    const {serverId, status: there} = row.scenario;
    return [{...row, pending: isPending(record), scenario: {...record.own, serverId, status: there}}];
  });
  const onlyHere = [...waiting].flatMap(([localId, record]) => {
    const {status} = record.own;
    if (status === 'deleted' || isRunning(status) !== isActive) return [];
    if (!isPending(record) && inOtherList.some(hasLocalId(localId))) return [];
    const entry = listed.find(hasLocalId(localId)) ?? entryOf(record);
    return [{...entry, pending: isPending(record), scenario: record.own}];
  });
  return [...onlyHere, ...shown];
}
