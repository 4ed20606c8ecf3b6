import {after, type EventRecord, type News} from './record';
import {startScenario} from './state';
import type {Scenario} from '../types';

const NOON = Date.UTC(2024, 2, 5, 12);

/** An event with these notes. */
const event = (notes: string, version = 1): Scenario => ({
  ...startScenario,
  patient_scenario_id: 'a',
  version,
  answers: Object.fromEntries([...notes].map((name) => [name, {answer: name}])),
});
const notesIn = (copy?: {answers?: object} | null) => copy && Object.keys(copy.answers ?? {}).join('');
const entered = (notes: string, version?: number): News => ({is: 'entered', event: event(notes, version)});
const accepted = (sent: string, own: string, isAll = true): News => ({
  is: 'accepted',
  own: event(own, isAll ? 1 : 2),
  event: event(sent),
  version: 1,
  at: NOON,
});
const read = (there: string, here: string, minutes = 1): News => ({
  is: 'read',
  event: event(there),
  here: event(here),
  at: NOON + minutes * 60_000,
});

test.each<
  [string, News[], own: string, server: string | null | undefined, seen: string | undefined, boolean]
>([
  ['opened', [{is: 'shown', event: event('a')}], 'a', 'a', undefined, false],
  ['a note', [{is: 'shown', event: event('a')}, entered('ab')], 'ab', 'a', undefined, true],
  [
    'a note that the server has accepted, and may lose again',
    [{is: 'shown', event: event('a')}, entered('ab'), accepted('ab', 'ab')],
    ...(['ab', 'ab', 'a', false] as const),
  ],
  [
    'one more note meanwhile',
    [{is: 'shown', event: event('a')}, entered('abc', 2), accepted('ab', 'abc', false)],
    ...(['abc', 'ab', 'a', true] as const),
  ],
  [
    'another phone has replaced it',
    [{is: 'shown', event: event('a')}, entered('ab'), accepted('ab', 'ab'), read('ac', 'ab')],
    ...(['acb', 'ac', 'a', true] as const),
  ],
  [
    'it is safe on the server',
    [{is: 'shown', event: event('a')}, entered('ab'), accepted('ab', 'ab'), read('ab', 'ab', 2)],
    ...(['ab', 'ab', undefined, false] as const),
  ],
  [
    'a note that was taken out elsewhere, and one here',
    [{is: 'shown', event: event('ab')}, entered('abc'), read('a', 'abc')],
    ...(['ac', 'a', 'ab', true] as const),
  ],
  [
    'a note that was taken back after it had reached the server, whose answer was lost',
    [{is: 'shown', event: event('a')}, entered('ab'), entered('a'), entered('ac'), read('ab', 'ac')],
    ...(['ac', 'ab', 'a', true] as const),
  ],
  [
    'the same for a note that the server had accepted before',
    [
      ...[{is: 'shown', event: event('a')} as const, entered('ab'), accepted('ab', 'ab')],
      ...[entered('a'), entered('ac'), read('a', 'ac')],
    ],
    ...(['ac', 'a', 'a', true] as const),
  ],
  [
    'its owner shows it live',
    [
      {is: 'shown', event: event('a')},
      {is: 'followed', event: event('ab')},
    ],
    'ab',
    'a',
    undefined,
    false,
  ],
])('%s', (_what, news, own, server, seen, unsent) => {
  const record = news.reduce<EventRecord | undefined>(after, undefined)!;
  expect([notesIn(record.own), notesIn(record.base), notesIn(record.seen), record.unsent]).toEqual([
    own,
    server,
    seen,
    unsent,
  ]);
});
