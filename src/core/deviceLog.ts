/** Keeps the largest upload of each event on the phone, without the patient. Problem reports attach them. */
import {storeGet, storeGetMany, storeKeys, storeRemove, storeSet} from '@/platform/storage';

import {StorageKeys} from './storageKeys';
import {readTime} from './time';

const {DEVICE_LOG_ENTRY, DEVICE_LOG_ENTRY_SIZE} = StorageKeys;
const KEPT_EVENTS = 20;
const NO_PATIENT = {patient: null, initials: null, room: null};

const lengthOf = (value: object): number => JSON.stringify(value).length;

/** Never fails: without it the upload still goes out. */
export async function logEventToDeviceLog(upload: Record<string, any> | null | undefined): Promise<void> {
  const id = upload?.patient_scenario_id;
  if (!id) return;
  try {
    const withoutPatient = JSON.stringify({...upload, ...NO_PATIENT});
    // The size of the whole upload, without making a second text of a long code.
    const {patient, initials, room} = upload;
    const size = withoutPatient.length + lengthOf({patient, initials, room}) - lengthOf(NO_PATIENT);
    const stored = await storeGet(DEVICE_LOG_ENTRY_SIZE + id);
    if (size <= Number(stored ?? 0)) return;
    await storeSet(DEVICE_LOG_ENTRY + id, withoutPatient);
    await storeSet(DEVICE_LOG_ENTRY_SIZE + id, String(size));
    if (stored === null) await dropOldest((count) => count - KEPT_EVENTS);
  } catch {
    // The earlier entry stays.
  }
}

/** Makes room on a full phone: the older half of the entries goes. */
export const dropOldestDeviceLogEntries = (): Promise<void> => dropOldest((count) => Math.ceil(count / 2));

/** What one user documented is not for the next one's problem reports. */
export const clearDeviceLog = (): Promise<void> => dropOldest((count) => count);

/** Fields whose texts the app itself writes. */
const OWN_TEXTS = ['patient_scenario_id', 'type', 'status'];
/** Of the entries of a code: its clocks and the steps of a shock. */
const STEPS = [
  'start',
  'end',
  'Charge to',
  'Defibrillator Charge to',
  'Clear and Deliver Shock',
  'Return to Compressions',
  'Shock Not Indicated - Neonate',
];
/** "38.5", "120/80" or "300 mg". */
const MEASURED = /^\d{1,3}([./]\d{1,3})?( m?g)?$/;
const isMoment = (text: string) => /:\d\d:\d\d/.test(text) && readTime(text) !== null;

/**
 * Support needs to know what happened, not to whom and who was there. Whatever was typed may name somebody: of all texts
 * only times, measured values and the steps of a code pass.
 */
function withoutPeople(name: string, value: unknown): unknown {
  if (name === 'document') return undefined; // says the answers once more
  if (name.endsWith('patient_id')) return undefined; // may be a number
  if (typeof value !== 'string' || OWN_TEXTS.includes(name)) return value;
  return STEPS.includes(value) || MEASURED.test(value) || isMoment(value) ? value : undefined;
}

function anonymous(entry: string | null): string {
  try {
    return JSON.stringify(JSON.parse(entry!), withoutPeople);
  } catch {
    return '';
  }
}

/** All entries as one text, each with its name: what a problem report attaches. Empty when they can't be read. */
export async function deviceLogText(): Promise<string> {
  try {
    return (await storeGetMany(await entryNames()))
      .map(([name, text]) => `|||||${name}|||||${anonymous(text)}`)
      .join('');
  } catch {
    return '';
  }
}

const entryNames = async () => (await storeKeys()).filter((key) => key.startsWith(DEVICE_LOG_ENTRY));

async function dropOldest(howMany: (count: number) => number): Promise<void> {
  const names = await entryNames();
  const surplus = howMany(names.length);
  if (surplus <= 0) return;
  const byAge = (await storeGetMany(names))
    .map(([name, text]) => ({name, changed: newestTime(text ?? '')}))
    .sort((one, other) => one.changed.localeCompare(other.changed));
  for (const {name} of byAge.slice(0, surplus)) {
    await storeRemove(name);
    await storeRemove(name.replace(DEVICE_LOG_ENTRY, DEVICE_LOG_ENTRY_SIZE));
  }
}

/** An entry carries no time of its own, but every answer in it does. */
function newestTime(text: string): string {
  const times = text.match(/\d{4}-\d\d-\d\dT\d\d:\d\d:\d\dZ/g) ?? [];
  return times.reduce((newest, time) => (time > newest ? time : newest), '');
}
