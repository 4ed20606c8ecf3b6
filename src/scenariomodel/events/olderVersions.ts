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
  type Status,
  type Takeover,
  type UnattendedEnd,
} from '@/scenariomodel/scenario/record';
import {startScenario} from '@/scenariomodel/scenario/state';
import type {Scenario} from '@/scenariomodel/types';

import type {EventListEntry} from './state';

const {CHANGED_EVENTS, UNSENT_EVENTS, UNSENT_STATUSES} = StorageKeys;

interface OldEntry extends EventListEntry {
  takeover?: Omit<Takeover, 'is'>;
  unattended?: Omit<UnattendedEnd, 'is'>;
  before?: Before;
}

function recordOfEntry({scenario: own, pending, takeover, unattended, before}: OldEntry): EventRecord {
  const base = !pending ? own : before ? withOld(own, before) : own.serverId ? {} : null;
  const taken: Takeover | undefined = takeover && {is: 'taken over', ...takeover};
  const left: UnattendedEnd | undefined = unattended && {is: 'left alone', ...unattended};
  return {
    own,
    base,
    unsent: Boolean(pending),
    phase: taken ?? left,
  };
}

function readList<Kept>(text: string | null): Kept[] {
  try {
    const list = JSON.parse(text ?? '[]');
    return Array.isArray(list) ? list : [list];
  } catch {
    Logger.logError('An event that an older version has kept can not be read');
    return [];
  }
}

const readEntries = (text: string | null) => readList<OldEntry>(text).filter((entry) => entry?.scenario);

type Records = Readonly<Record<string, EventRecord>>;

/** Events that were ended, resumed or deleted, until the server had agreed. */
interface OldStatus {
  localId: string;
  status: Status;
  typeId: number;
  userId: number;
  notify: boolean;
}

/** A deleted event was in no list. */
function withStatus(records: Records, listed: readonly Scenario[], given: OldStatus): Records {
  const {localId, status, typeId, userId, notify} = given;
  const name = nameOf(userId, localId);
  const nameless = {...startScenario, patient_scenario_id: localId, typeId, ownerId: userId};
  const event = listed.find((one) => one.patient_scenario_id === localId) ?? nameless;
  const {own, unsent, ...record} = records[name] ?? {own: event, base: event, unsent: false};
  const isUnsent = unsent && status !== 'deleted';
  return {...records, [name]: {...record, own: {...own, status}, unsent: isUnsent, untold: {status, notify}}};
}

/**
 * Adds what older versions have kept to the stored records. Also gives the keys that can be removed once the new
 * records are written.
 */
export async function withOlderVersion(
  stored: Records,
  listed: readonly EventListEntry[],
): Promise<{records: Records; keys: string[]}> {
  const aside = (await storeKeys()).filter((key) => key.startsWith(UNSENT_EVENTS));
  const changed = readEntries(await storeGet(CHANGED_EVENTS));
  const ofOthers = (await storeGetMany(aside)).flatMap(([, text]) => readEntries(text));
  const older = [...listed, ...changed, ...ofOthers]
    .filter(({pending}) => pending)
    .map((entry) => {
      const {ownerId, serverId, patient_scenario_id: localId} = entry.scenario;
      const isNobodys = entry.quickLaunch && !serverId;
      return [nameOf(isNobodys ? NOBODY : Number(ownerId) || NOBODY, localId), recordOfEntry(entry)];
    });
  const events = listed.map(({scenario}) => scenario);
  const records = readList<OldStatus>(await storeGet(UNSENT_STATUSES)).reduce(
    (known: Records, status) => withStatus(known, events, status),
    {...Object.fromEntries(older), ...stored},
  );
  return {records, keys: [...aside, CHANGED_EVENTS, UNSENT_STATUSES]};
}
