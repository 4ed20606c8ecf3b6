/*
 * Plays short stories of news through `after` and compares what the record says at the end. A note
 * is one letter and stands for an answer of that name, so 'ab' is an event with the answers a and
 * b. The upload numbers tell whose uploads a copy contains, and from them `after` concludes
 * whether a missing note was removed or merely replaced.
 */
import {after, mayBeLacking, type EventRecord, type RecordNews} from './record';
import {startScenario} from './state';
import type {Scenario} from '../types';

/** An event with these notes, and the numbers of the uploads that are in it: this phone's and another one's. */
const event = (notes: string, ours = 0, others = 0): Scenario => ({
  ...startScenario,
  patient_scenario_id: 'a',
  answers: Object.fromEntries([...notes].map((name) => [name, {answer: name}])),
  ...((ours || others) && {uploads: {ours, others}}),
});
/**
 * The order of the letters counts too: in 'acb' the server's notes come first, then the one that
 * was kept from here.
 */
const notesIn = (copy?: {answers?: object} | null) => copy && Object.keys(copy.answers ?? {}).join('');

const opened = (...copy: Parameters<typeof event>): RecordNews => ({is: 'shown', event: event(...copy)});
/**
 * The default version is the one that `accepted` names, so nothing is unsent after it. A note
 * entered with version 2 stays unsent, since 2 > 1.
 */
const entered = (notes: string, version = 1): RecordNews => ({
  is: 'entered',
  event: {...event(notes), version},
});
const sent = (...copy: Parameters<typeof event>): RecordNews => ({is: 'sent', event: event(...copy)});
const accepted: RecordNews = {is: 'accepted', version: 1};
/** The server's copy, which is joined with this phone's. */
const read = (...copy: Parameters<typeof event>) => ({is: 'read', event: event(...copy), at: 0}) as const;

// In 'another phone has replaced it at the same moment', the last upload has ours = 1 but the
// server's copy only 0. So the copy before it, 'a', is the shared one: b counts as added here, c
// as added there, which gives 'acb', to be sent again. With read('a', 1, 1) the upload is
// contained, so the missing b was removed. Without any names the answers themselves are compared,
// and after one repeated upload the server's copy is believed.
test.each<[string, (RecordNews | ReturnType<typeof read>)[], own: string, unsent: boolean, mayLack: boolean]>(
  [
    ['opened', [opened('a')], 'a', false, false],
    ['a note', [opened('a'), entered('ab')], 'ab', true, true],
    [
      'a note that the server has accepted, and may lose again',
      [opened('a'), entered('ab'), sent('ab', 1), accepted],
      ...(['ab', false, true] as const),
    ],
    [
      'it is safe on the server',
      [opened('a'), entered('ab'), sent('ab', 1), accepted, read('ab', 1)],
      ...(['ab', false, false] as const),
    ],
    [
      'one more note meanwhile',
      [opened('a'), entered('ab'), sent('ab', 1), entered('abc', 2), accepted],
      ...(['abc', true, true] as const),
    ],
    [
      'another phone has replaced it at the same moment',
      [opened('a'), entered('ab'), sent('ab', 1), accepted, read('ac', 0, 1)],
      ...(['acb', true, true] as const),
    ],
    [
      'another phone has replaced it, and the one before it, which was safe',
      [
        ...[opened('a'), entered('ab'), sent('ab', 1), accepted, read('ab', 1)],
        ...[entered('abc'), sent('abc', 2), accepted, read('ad', 0, 1)],
      ],
      ...(['adbc', true, true] as const),
    ],
    [
      'another phone has replaced what a third one had entered',
      [opened('ab', 0, 1), read('a', 0, 0)],
      ...(['ab', true, true] as const),
    ],
    [
      'a note that another phone has taken out, after it had seen it',
      [opened('a'), entered('ab'), sent('ab', 1), accepted, read('a', 1, 1)],
      ...(['a', false, false] as const),
    ],
    [
      'a note that was taken out elsewhere, and one here',
      [opened('ab'), entered('abc'), read('a', 0, 1)],
      ...(['ac', true, true] as const),
    ],
    [
      'a note that was taken back after it had reached the server, whose answer was lost',
      [opened('a'), entered('ab'), sent('ab', 1), entered('a'), read('ab', 1)],
      ...(['a', true, true] as const),
    ],
    [
      'the same on a server that drops the names',
      [opened('a'), entered('ab'), sent('ab', 1), accepted, entered('a'), read('ab')],
      ...(['a', true, true] as const),
    ],
    [
      'such a server is sent once more what another phone has replaced',
      [opened('a'), entered('ab'), sent('ab', 1), accepted, read('a')],
      ...(['ab', true, true] as const),
    ],
    [
      'but only once',
      [
        ...[opened('a'), entered('ab'), sent('ab', 1), accepted, read('a')],
        ...[sent('ab', 2), accepted, read('a')],
      ],
      ...(['a', false, false] as const),
    ],
    [
      'taken over as an older phone of its owner has shown it live',
      [opened('ab'), {is: 'followed', event: event('a')}, entered('ac'), read('ab')],
      ...(['abc', true, true] as const),
    ],
    ['its owner shows it live', [opened('a'), {is: 'followed', event: event('ab')}], 'ab', false, false],
  ],
)('%s', (_what, news, own, unsent, mayLack) => {
  // The first news must carry an event, because `after` starts the record from it. A read gets the
  // record's own copy as the one on the screen, so it can't come first.
  const record = news.reduce<EventRecord | undefined>(
    (known, one) => after(known, one.is === 'read' ? {...one, here: known!.own} : one),
    undefined,
  )!;
  // `mayBeLacking` can be true while nothing is unsent: an accepted upload stays in `sent` until
  // the server's copy is read.
  expect([notesIn(record.own), record.unsent, mayBeLacking(record)]).toEqual([own, unsent, mayLack]);
});

test('an event that is opened again keeps what another phone replaces after that', () => {
  const known = [entered('ab'), sent('ab', 1), accepted].reduce(after, after(undefined, opened('a')));
  const {own} = after(known, {...read('ab', 1), here: event('ab')});
  // The joined copy carries the server's upload numbers, here ours = 1, and by opening it they
  // become part of the new `base`. If they were dropped, the next read would count `base` as
  // contained and take b for removed.
  const reopened = after(undefined, {is: 'shown', event: own});
  expect(notesIn(after(reopened, {...read('ac', 0, 1), here: own}).own)).toBe('acb');
});
