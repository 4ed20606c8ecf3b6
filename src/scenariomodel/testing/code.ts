/** A resuscitation to test with: two cycles with doses and shocks, then return of circulation. */
import {getInitialCB} from '@/protocols';

import {startScenario} from '../scenario/state';
import type {AnswerUser, Scenario, ScenarioAnswers} from '../types';

export const ann: AnswerUser = {id: 7, email: 'ann@north.example', name: 'Ann Lee', title: 'RN'};
export const bob: AnswerUser = {id: 8, email: 'bob@north.example', name: 'Bob Ray', title: 'MD'};

/** A time of the test day: "10:01:35" is 2024-03-05T10:01:35Z. */
export const at = (clock: string): string => `2024-03-05T${clock}Z`;

/**
 * `fields` comes last, so an entry may name another `user` than Ann.
 */
export const record = (id: number, type: string, fields: object) => ({id, type, user: ann, ...fields});

/**
 * The keys are the ids of the questions, and each record repeats its own. The code starts at
 * 10:00:00, with two entries from shortly before. At 10:04:30 timer 103 ends and 700 starts, which
 * is the moment circulation returns. Bob gives the drug and the shock, some entries have no user
 * of their own, one time has milliseconds and one staff name is empty, so that readers of the
 * answers meet these forms too.
 */
export const twoCycles: ScenarioAnswers = {
  99: record(99, 'hiddenTime', {answer: at('09:59:50'), time: at('09:59:50')}),
  102: record(102, 'booleanCB', {answer: false, time: at('10:00:00')}),
  103: record(103, 'multiTotalTimer', {
    history: [
      {answer: 'start', time: at('10:00:05')},
      {answer: 'end', time: at('10:04:30')},
    ],
  }),
  200: record(200, 'compressionTimer', {
    dosageCount: 2,
    history: [
      {value: 1, startTime: at('10:01:35'), cprInProgress: false, user: ann},
      {value: 2, startTime: at('10:03:35'), cprInProgress: false, user: ann},
    ],
  }),
  201: record(201, 'selectDevice', {
    history: [{answer: 1, deviceTime: at('10:02:00'), analyze: at('10:02:10'), user: ann}],
  }),
  202: record(202, 'medTimer', {
    dosageCount: 1,
    history: [{value: 1, startTime: at('10:02:30'), user: bob}],
  }),
  300: record(300, 'heartRhythm', {history: [{value: 0, cycle: 1, time: at('10:03:00.400')}]}),
  301: record(301, 'shockSequence', {
    answer: 1,
    history: [
      {value: 200, text: 'Charge Defibrillator', time: at('10:03:05')},
      {value: 200, text: 'Clear and Deliver Shock', time: at('10:03:10'), user: bob},
    ],
  }),
  500: record(500, 'cbOutcome', {answer: 0, history: [{answer: 0, time: at('10:30:00')}]}),
  501: record(501, 'cbStaff', {answer: ['Dr Hale', '', 'Ann Lee'], time: at('10:31:00')}),
  700: record(700, 'multiTotalTimer', {history: [{answer: 'start', time: at('10:04:30')}]}),
  1001: record(1001, 'radioBoolean', {answer: false, time: at('09:59:55')}),
};

/**
 * The steps are those of the real protocol. Given `answers` replace the two cycles as a whole:
 * `codeBlue({202: null})` has no other answer.
 */
export const codeBlue = (answers: ScenarioAnswers = twoCycles): Scenario => ({
  ...startScenario,
  typeId: 3,
  status: 'active',
  steps: getInitialCB(undefined, false).steps,
  answers,
});

/** A drug that was started so many times, the last time so many seconds before `now`. */
export const doses = (count: number, secondsAgo = 600, now = Date.now()) => ({
  history: Array.from({length: count}, (_, place) => ({
    value: place + 1,
    startTime: new Date(now - (secondsAgo + 180 * (count - place - 1)) * 1000).toISOString(),
  })),
});

/**
 * `secondsIn(90)` is "2024-03-05T10:01:30.000Z". Unlike `at`, it writes milliseconds.
 */
const START = Date.parse(at('10:00:00'));
/** A time so many seconds into the test day's code. */
export const secondsIn = (seconds: number): string => new Date(START + seconds * 1000).toISOString();

/** A code that goes on: a cycle for every ten entries, doses, shocks, rhythms and comments in between. */
export function longCode(entries: number): ScenarioAnswers {
  // One item for every `step` entries, at 12 s an entry: a step of 10 gives one every 120 s, a
  // step of 5 one every 60 s. A remainder is cut off, so fewer than 5 entries give empty lists.
  const every = (step: number, build: (place: number, time: string) => object) =>
    Array.from({length: Math.floor(entries / step)}, (_, place) =>
      build(place, secondsIn(place * step * 12)),
    );
  // The shares of the six lists add up to the whole: 100 entries make 10 cycles, 10 doses and 20
  // each of rhythms, shocks, free texts and comments. Timer 103 has a start and no end, which
  // keeps the code going. Items of several lists fall on the same second.
  return {
    102: record(102, 'booleanCB', {answer: false, time: secondsIn(0)}),
    103: record(103, 'multiTotalTimer', {history: [{answer: 'start', time: secondsIn(0)}]}),
    200: record(200, 'compressionTimer', {
      history: every(10, (place, startTime) => ({value: place + 1, startTime})),
    }),
    202: record(202, 'medTimer', {history: every(10, (place, startTime) => ({value: place + 1, startTime}))}),
    300: record(300, 'heartRhythm', {history: every(5, (_place, time) => ({value: 2, time}))}),
    301: record(301, 'shockSequence', {
      history: every(5, (_place, time) => ({value: 200, text: 'Clear and Deliver Shock', time})),
    }),
    40600: record(40600, 'cbFreeText', {history: every(5, (_place, time) => ({value: '50', time}))}),
    EVENT_COMMENTS: every(5, (place, time) => ({text: `Comment ${place}`, time})),
  };
}
