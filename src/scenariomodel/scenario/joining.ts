/**
 * Joins two values that have both changed since an earlier one, whatever kind of answer they are. `merge.ts` says what
 * this means for an event.
 */
import {readTime} from '@/core/time';
import {isRecord, listOf} from '@/questiontypes/operations/options';

import type {DoseEntry, ShockEntry} from '../answerForms';
import {DocumentTexts} from '../constants';
import {photoName, type PhotoRecord} from '../photos';

type Fields = Readonly<Record<string, unknown>>;

/**
 * Nobody has entered these fields: another phone sends the texts of its clocks, whether one has run out, and which
 * uploads are in its copy.
 */
const NOT_ENTERED = new Set([
  'display',
  'running',
  'TOTAL_TIME_DISPLAY',
  'ROSC_COUNTDOWN_DISPLAY',
  'uploads',
]);

const namesIn = (record: Fields) =>
  Object.keys(record).filter((name) => !NOT_ENTERED.has(name) && record[name] != null);

const inOrder = (record: Fields) =>
  Object.fromEntries(
    namesIn(record)
      .sort()
      .map((name) => [name, record[name]]),
  );

/** The entered part of a value, as text. Fields are sorted, because the server may return them in another order. */
const entered = (value: unknown): string =>
  JSON.stringify(value ?? null, (_, inner: unknown) => (isRecord(inner) ? inOrder(inner) : inner));

/**
 * Compares without making texts, which would take too long: a whole code is compared with the server's copy every
 * minute.
 */
export function isSame(one: unknown, other: unknown): boolean {
  if (one === other) return true;
  if (Array.isArray(one) && Array.isArray(other))
    return one.length === other.length && one.every((item, place) => isSame(item, other[place]));
  if (isRecord(one) && isRecord(other) && !('toJSON' in one) && !('toJSON' in other)) {
    const names = namesIn(one);
    return names.length === namesIn(other).length && names.every((name) => isSame(one[name], other[name]));
  }
  return entered(one) === entered(other);
}

/**
 * Lists everything in these answers that has a time of its own: its text, and its time in milliseconds. A record with a
 * list of such entries isn't listed itself, because its counts and its last time change with every new entry. Who has
 * entered it doesn't tell two entries apart: what a time limit decides is recorded on each owner's phone.
 */
function timedEntries(value: unknown): {time: number; text: string}[] {
  if (typeof value !== 'object' || value === null) return [];
  const entry = unnumbered(value);
  const fields: [string, unknown][] = Object.entries(entry);
  const inner = fields.flatMap(([, field]) => timedEntries(field));
  const times = fields.flatMap(([name, field]) =>
    /time$/i.test(name) ? (readTime(field)?.getTime() ?? []) : [],
  );
  const isList = fields.some(([, field]) => Array.isArray(field) && timedEntries(field).length);
  return times.length && !isList
    ? [{time: Math.max(...times), text: entered({...entry, user: null})}, ...inner]
    : inner;
}

/** What was entered in these answers and is missing in all the others. */
export function entriesOnlyIn(answers: unknown, others: readonly unknown[]): {time: number; text: string}[] {
  const known = new Set(others.flatMap(timedEntries).map(({text}) => text));
  return timedEntries(answers).filter(({text}) => !known.has(text));
}

/** Answers never change, so each is searched once. */
const latestTimes = new WeakMap<object, number>();

export function latestTime(value: unknown): number {
  if (typeof value !== 'object' || value === null) return 0;
  let latest = latestTimes.get(value);
  if (latest !== undefined) return latest;
  latest = Object.entries(value).reduce((soFar, [name, inner]) => {
    const time = /time$/i.test(name) ? (readTime(inner)?.getTime() ?? 0) : latestTime(inner);
    return Math.max(soFar, time);
  }, 0);
  latestTimes.set(value, latest);
  return latest;
}

const isCleared = (value: unknown) => value == null || value === '';

/**
 * If only one copy has changed a value, that change holds. If both have, entries are joined; of anything else the later
 * value holds.
 */
export function joined<Value>(before: unknown, here: Value, there: Value, isHereLater = true): Value {
  if (isSame(here, there) || isSame(there, before)) return here;
  if (isSame(here, before)) return there;
  if (isCleared(here)) return there;
  if (isCleared(there)) return here;

  const [own, other] = [latestTime(here), latestTime(there)];
  const isLater = own === other ? isHereLater : own > other;
  if (Array.isArray(here) && Array.isArray(there))
    return joinedLists(listOf(before), here, there, isLater) as Value;
  if (isRecord(here) && isRecord(there)) {
    const lists = joinedFields(
      unnumbered(before),
      unnumbered(here),
      unnumbered(there),
      isLater,
      holdsEntries,
    );
    return counted({...(isLater ? here : there), ...lists});
  }
  return isLater ? here : there;
}

/** Joins field by field, and leaves out fields that end up removed. */
export function joinedFields<Whole extends object>(
  before: unknown,
  here: Whole | undefined,
  there: Whole | undefined,
  isHereLater = true,
  isWanted: (name: string, value: unknown) => boolean = () => true,
): Whole {
  const names = Object.keys({...there, ...here}).filter(
    (name) => isWanted(name, fieldOf(here, name)) || isWanted(name, fieldOf(there, name)),
  );
  return Object.fromEntries(
    names
      .map((name) => [
        name,
        joined(fieldOf(before, name), fieldOf(here, name), fieldOf(there, name), isHereLater),
      ])
      .filter(([, value]) => value !== undefined),
  ) as Whole;
}

const fieldOf = (whole: unknown, name: string): unknown => (isRecord(whole) ? whole[name] : undefined);

/**
 * Whether a field holds entries: as a list, as a choice at a numbered place, or in a record that contains one of these.
 */
const holdsEntries = (name: string, value: unknown): boolean => {
  if (Array.isArray(value)) return value.some((item) => isRecord(item) || typeof item === 'string');
  if (!isRecord(value)) return false;
  return /^\d+$/.test(name) || Object.entries(value).some(([inner, its]) => holdsEntries(inner, its));
};

function joinedLists(before: unknown[], here: unknown[], there: unknown[], isHereLater: boolean): unknown[] {
  const entries = [...here, ...there];
  // Photos and the items of a group are numbered. Staff are listed by role.
  const number = ['imageNumber', 'index'].find((name) =>
    entries.every((item) => fieldOf(item, name) != null),
  );
  if (number || entries.every((item) => typeof item === 'string')) {
    const isPhotos = number === 'imageNumber';
    const nameOf = (item: unknown, place: number) =>
      isPhotos ? photoName(item as PhotoRecord) : number ? fieldOf(item, number) : place;
    const byName = (list: unknown[]) =>
      Object.fromEntries(list.map((item, place) => [nameOf(item, place), item]));
    const all = Object.values(joinedFields(byName(before), byName(here), byName(there), isHereLater));
    return isPhotos ? all.map((photo, imageNumber) => ({...(photo as PhotoRecord), imageNumber})) : all;
  }
  if (!entries.some(isRecord)) return isHereLater ? here : there; // how far the steps of a pathway are

  const [own, other] = [sinceThen(before, here), sinceThen(before, there)];
  const known = before
    .map((entry, place) => joined(entry, own.known[place], other.known[place], isHereLater))
    .filter((entry) => entry !== undefined);
  const newThere = other.added.map(entered);
  const onlyHere = own.added.filter((entry) => {
    const place = newThere.indexOf(entered(entry));
    if (place >= 0) newThere.splice(place, 1);
    return place < 0;
  });
  return [...known, ...other.added, ...onlyHere];
}

/** Finds what became of each entry of an earlier list, and what was added. */
function sinceThen(before: unknown[], now: unknown[]): {known: unknown[]; added: unknown[]} {
  const left: (string | null)[] = now.map(entered);
  const take = (place: number) => {
    if (place < 0 || left[place] == null) return undefined;
    left[place] = null;
    return now[place];
  };
  const unchanged = before.map((entry) => take(left.indexOf(entered(entry))));
  const known = unchanged.map((entry, place) => entry ?? take(place));
  return {known, added: now.filter((_, place) => left[place] !== null)};
}

/** Removes the number of a dose or photo: the two copies may number the same one differently. */
function unnumbered<Value>(record: Value): Value {
  if (!isRecord(record)) return record;
  if ('imageNumber' in record && 'id' in record) return {...record, imageNumber: undefined};
  if (!('dosageCount' in record)) return record;
  return {...record, history: listOf<DoseEntry>(record.history).map(({value: _number, ...entry}) => entry)};
}

export const isShock = (entry: ShockEntry | null): boolean =>
  entry?.text === DocumentTexts.SHOCK_TEXT || entry?.value === DocumentTexts.SHOCK_NOT_INDICATED_NEONATE_TEXT;

/** Counts anew after lists were joined: numbers doses and cycles, and adds up shocks and the steps of a counter. */
export function counted<Answer extends Fields>(record: Answer): Answer {
  const {history, value} = record;
  if (!Array.isArray(history)) return record;
  if (record.type === 'shockSequence') return {...record, answer: history.filter(isShock).length};
  if ('dosageCount' in record) {
    const numbered = history.map((entry, place) => ({...entry, value: place + 1}));
    return {...record, dosageCount: history.length, history: numbered};
  }
  if (typeof value !== 'number' || !history.every((step) => typeof step?.value === 'number')) return record;
  return {...record, value: history.reduce(countedOn, 0)};
}

/** The count of a counter after another step. It never falls below 0, even if the unit that was taken back is gone. */
export const countedOn = (count: number, step?: {value?: unknown}): number =>
  Math.max(0, count + (Number(step?.value) || 0));
