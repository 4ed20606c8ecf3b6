/**
 * How the lists outlive a restart. In a code something is entered every few seconds, and the active list may be long:
 * the entries that answers change are written beside it, the whole of it only when events come or go.
 */
import {afterFrame, finishNow} from '@/core/afterFrame';
import {logFailure} from '@/core/logger';
import {getState} from '@/core/runtime';
import {storeRemove, storeSet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';

import type {EventListEntry} from './state';

type Entries = readonly EventListEntry[];

const {ACTIVE_EVENTS, ARCHIVED_EVENTS, CHANGED_EVENTS} = StorageKeys;
const FEW = 3;

/** The active list as it was last written, what the phone had room for of it, and what it holds newer beside that. */
let whole: Entries | undefined;
let held: Entries = [];
let beside: Entries | undefined;

/** Entries never change, so each is made into text once. */
const texts = new WeakMap<EventListEntry, string>();

function listText(entries: Entries): string {
  const textOf = (entry: EventListEntry) => {
    const text = texts.get(entry) ?? JSON.stringify(entry);
    texts.set(entry, text);
    return text;
  };
  return `[${entries.map(textOf).join()}]`;
}

const isSameEvent = (one: EventListEntry, other: EventListEntry | undefined): boolean =>
  one.scenario?.patient_scenario_id === other?.scenario?.patient_scenario_id;

/** An event that has another id on the server is a new one there: the next start learns the ids from the whole list. */
const isSameOnServer = (one: EventListEntry, other: EventListEntry | undefined): boolean =>
  isSameEvent(one, other) && one.scenario?.serverId === other?.scenario?.serverId;

/** Nobody waits for the writes. */
export function keepActive(entries: Entries): void {
  const before = whole;
  const isSameList =
    before?.length === entries.length &&
    entries.every((entry, place) => isSameOnServer(entry, before[place]));
  const changed = entries.filter((entry, place) => entry !== before?.[place]);
  const isHeld = (entry: EventListEntry) => held.some((other) => isSameEvent(entry, other));
  if (isSameList && changed.length <= FEW && changed.every(isHeld)) {
    if (changed.length || beside) writeBeside(changed);
    return;
  }

  // The app may end between two writes: what stands beside the list must never be older than the list.
  if (beside) {
    writeBeside(entries.filter((entry) => beside?.some((other) => isSameEvent(entry, other))));
    finishNow();
  }
  writeActive(entries).catch(makeRoom);
}

export function keepArchived(entries: Entries): void {
  storeSet(ARCHIVED_EVENTS, listText(entries)).catch(shortenArchived);
}

function writeBeside(entries: Entries): void {
  beside = entries;
  afterFrame(CHANGED_EVENTS, () => void storeSet(CHANGED_EVENTS, listText(entries)).catch(makeRoom));
}

/** `kept` is what the phone gets of the list. */
async function writeActive(entries: Entries, kept = entries): Promise<void> {
  const [before, heldBefore, besideNow] = [whole, held, beside];
  [whole, held] = [entries, kept];
  try {
    await storeSet(ACTIVE_EVENTS, listText(kept));
  } catch (error) {
    if (whole === entries) [whole, held] = [before, heldBefore]; // the phone still holds the list before
    throw error;
  }
  if (!besideNow || beside !== besideNow) return;
  const removed = () => {
    if (beside === besideNow) beside = undefined;
  };
  storeRemove(CHANGED_EVENTS).then(removed, () => undefined); // else it is written anew before the next list
}

// ---- On a full phone: what the server has gives way. The next load of the lists brings it back. ----

const isUnsent = ({pending, lastSeen, scenario}: EventListEntry) => pending || lastSeen || !scenario.serverId;

const shortenArchived = (): Promise<void> =>
  storeSet(ARCHIVED_EVENTS, listText(getState().events.archived.filter(isUnsent))).catch(failed);

async function makeRoom(): Promise<void> {
  await shortenArchived();
  const active = () => getState().events.active;
  await writeActive(active())
    .catch(() => writeActive(active(), active().filter(isUnsent)))
    .catch(failed);
}

const failed = (error: unknown) => logFailure('Could not keep the events on the phone', error);

/** The stored list with what stood beside it, at the start of the app. */
export function withChanges(stored: Entries, changed: Entries): EventListEntry[] {
  whole = undefined;
  beside = changed;
  return stored.map((entry) => changed.find((other) => isSameEvent(other, entry)) ?? entry);
}
