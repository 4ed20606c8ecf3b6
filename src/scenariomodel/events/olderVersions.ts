/**
 * Reads the unsent work that older versions of the app have stored. They had no records: they kept it in the lists, the
 * newest of it beside them, and that of signed-out users under other keys.
 */
import {Logger} from '@/core/logger';
import {storeGet, storeGetMany, storeKeys} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import type {Before} from '@/scenariomodel/scenario/merge';
import {
  nameOf,
  NOBODY,
  withOld,
  type EventRecord,
  type Takeover,
  type UnattendedEnd,
} from '@/scenariomodel/scenario/record';

import type {EventListEntry} from './state';

const {CHANGED_EVENTS, UNSENT_EVENTS} = StorageKeys;

interface OldEntry extends EventListEntry {
  takeover?: Omit<Takeover, 'is'>;
  unattended?: Omit<UnattendedEnd, 'is'>;
  before?: Before;
  lastSeen?: Before;
}

function recordOfEntry({
  scenario: own,
  pending,
  takeover,
  unattended,
  before,
  lastSeen,
}: OldEntry): EventRecord {
  const base = !pending ? own : before ? withOld(own, before) : own.serverId ? {} : null;
  const taken: Takeover | undefined = takeover && {is: 'taken over', ...takeover};
  const left: UnattendedEnd | undefined = unattended && {is: 'left alone', ...unattended};
  return {
    own,
    base,
    seen: lastSeen && withOld(base ?? {}, lastSeen),
    unsent: Boolean(pending),
    phase: taken ?? left,
  };
}

function readEntries(text: string | null): OldEntry[] {
  try {
    const entries = JSON.parse(text ?? '[]');
    return (Array.isArray(entries) ? entries : [entries]).filter((entry) => entry?.scenario);
  } catch {
    Logger.logError('An event that an older version has kept can not be read');
    return [];
  }
}

/** Gives the records by their names, and the keys that can be removed once the records are written. */
export async function recordsOfOlderVersion(
  listed: readonly EventListEntry[],
): Promise<{records: Record<string, EventRecord>; keys: string[]}> {
  const aside = (await storeKeys()).filter((key) => key.startsWith(UNSENT_EVENTS));
  const changed = readEntries(await storeGet(CHANGED_EVENTS));
  const ofOthers = (await storeGetMany(aside)).flatMap(([, text]) => readEntries(text));
  const isUnsent = ({pending, lastSeen}: OldEntry) => pending || lastSeen;
  const records = [...listed, ...changed, ...ofOthers].filter(isUnsent).map((entry) => {
    const {ownerId, serverId, patient_scenario_id: localId} = entry.scenario;
    const isNobodys = entry.quickLaunch && !serverId;
    return [nameOf(isNobodys ? NOBODY : Number(ownerId) || NOBODY, localId), recordOfEntry(entry)];
  });
  return {records: Object.fromEntries(records), keys: [...aside, CHANGED_EVENTS]};
}
