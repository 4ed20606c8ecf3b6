/**
 * How the active list outlives a restart. In a code something is entered every few seconds, and the list may be long:
 * the entries that answers change are written beside it, the whole of it only when events come or go.
 */
import {afterFrame, finishNow} from '@/core/afterFrame';
import {storeRemove, storeSet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';

import type {Scenario} from '../types';
import type {EventListEntry} from './state';

type Entries = readonly EventListEntry[];

const {ACTIVE_EVENTS, CHANGED_EVENTS} = StorageKeys;
const FEW = 3;

/** The list as the phone holds it, and what it holds newer beside it. */
let whole: Entries | undefined;
let beside: Entries | undefined;

/** Events never change, so each is made into text once. What the server thinks of it stands beside it. */
const texts = new WeakMap<Scenario, string>();

function textOf(entry: EventListEntry): string {
  const {scenario, ...beside} = entry;
  if (!scenario) return JSON.stringify(entry); // a damaged one keeps no other from being written
  const text = texts.get(scenario) ?? JSON.stringify(scenario);
  texts.set(scenario, text);
  const upToIt = JSON.stringify({...beside, scenario: 0}).slice(0, -'0}'.length);
  return `${upToIt}${text}}`;
}

export const listText = (entries: Entries): string => `[${entries.map(textOf).join()}]`;

const isSameEvent = (one: EventListEntry, other: EventListEntry | undefined): boolean =>
  one.scenario?.patient_scenario_id === other?.scenario?.patient_scenario_id;

/** Nobody waits for the writes. */
export function keepActive(entries: Entries): void {
  const before = whole;
  const isSameList =
    before?.length === entries.length && entries.every((entry, place) => isSameEvent(entry, before[place]));
  const changed = entries.filter((entry, place) => entry !== before?.[place]);
  if (isSameList && changed.length <= FEW) {
    if (changed.length || beside) writeBeside(changed);
    return;
  }

  // The app may end between two writes: what stands beside the list must never be older than the list.
  if (beside) {
    writeBeside(entries.filter((entry) => beside?.some((other) => isSameEvent(entry, other))));
    finishNow();
  }
  const besideNow = beside;
  whole = entries;
  storeSet(ACTIVE_EVENTS, listText(entries)).then(
    () => {
      if (!besideNow || beside !== besideNow) return;
      beside = undefined;
      storeRemove(CHANGED_EVENTS).catch(() => undefined);
    },
    () => {
      if (whole === entries) whole = before; // the phone still holds the list before
    },
  );
}

function writeBeside(entries: Entries): void {
  beside = entries;
  afterFrame(CHANGED_EVENTS, () => void storeSet(CHANGED_EVENTS, listText(entries)).catch(() => undefined));
}

/** The stored list with what stood beside it, at the start of the app. */
export function withChanges(stored: Entries, changed: Entries): EventListEntry[] {
  whole = undefined;
  beside = changed;
  return stored.map((entry) => changed.find((other) => isSameEvent(other, entry)) ?? entry);
}
