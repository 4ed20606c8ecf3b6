/*
 * Checks which reminders an event gets and what they say, with times reckoned from one fixed
 * `now`. The builders for sepsis, stroke and heart attack turn minutes before `now` into a start
 * time among the answers, and `planned` turns the resulting times back into minutes ahead. A row
 * of the table thus reads as an event and the slots still to come. The last test looks at title
 * and body instead.
 */
import {longDateText, utcText} from '@/core/time';

import {plannedReminders} from './planned';

const now = new Date('2024-03-05T16:00:00Z');
const minutes = (count: number) => new Date(now.getTime() + count * 60_000);

const event = (typeId: number, answers: Record<string, unknown>, custom = {}, status = 'active') => ({
  typeId,
  status,
  answers,
  custom,
  initials: 'A Bra',
  room: '12',
});

/** What is planned, with the minutes from now. */
const planned = (given: ReturnType<typeof event>) =>
  plannedReminders(given, now).map(({slot, at}) => [slot, (at.getTime() - now.getTime()) / 60_000]);

const sepsis = (startedBefore: number, outcomes: object = {stepThreeOutcome: {id: 7}}) =>
  event(1, {2164: {answer: utcText(minutes(-startedBefore))}, ...outcomes});
/**
 * Passing `undefined` for the outcomes keeps the default, so the row with tPA ordered differs from
 * the plain stroke in `custom` alone.
 */
const stroke = (startedBefore: number, outcomes: object = {stepOneOutcome: {id: 10}}, custom = {}) =>
  event(2, {5104: {SelectionText: longDateText(minutes(-startedBefore), true)}, ...outcomes}, custom);
/**
 * The field is `selectionText` here but `SelectionText` for a stroke, so both spellings have to be
 * read. These reminders need no outcome.
 */
const heartAttack = (arrivedBefore: number, answers: object = {}) =>
  event(5, {51050: {selectionText: longDateText(minutes(-arrivedBefore))}, ...answers});

const THREE = 'SEPSIS_THREE_HOUR_NOTICE';
const SIX = 'SEPSIS_SIX_HOUR_NOTICE';
/**
 * With id 9 first and id 10 half an hour later a stroke has reminders; with 11 first and 9 a
 * quarter of an hour later it has none.
 */
const early = {id: 9, time: '2024-03-05T15:00:00Z'};
const late = {id: 10, time: '2024-03-05T15:30:00Z'};

// The first sepsis reminder is due 150 minutes after the start and the second 330, so a start 120
// minutes ago leaves 30 and 210. At exactly 150 the first is gone, because a reminder must lie
// after `now`. For a stroke it is 150 and 240 minutes, hence 40 left after 200.
test.each<[string, ReturnType<typeof event>, [string, number][]]>([
  [
    'sepsis after 2 hours',
    sepsis(120),
    [
      [THREE, 30],
      [SIX, 210],
    ],
  ],
  ['sepsis after 4 hours', sepsis(240), [[SIX, 90]]],
  ['sepsis after 6 hours', sepsis(360), []],
  ['sepsis at the very moment of its reminder', sepsis(150), [[SIX, 180]]],
  ['no outcome yet', sepsis(0, {}), []],
  ['only SIRS so far', sepsis(0, {stepOneOutcome: {id: 1}}), []],
  ['an older outcome does not count', sepsis(0, {stepOneOutcome: {id: 7}, stepTwoOutcome: {id: 5}}), []],
  ['sepsis that is not severe', sepsis(0, {stepThreeOutcome: {id: 12}}), [[THREE, 150]]],
  [
    'the first bundle done',
    sepsis(0, {stepThreeOutcome: {id: 7}, threeHourBundleCompleteOutcome: {id: 15}}),
    [[SIX, 330]],
  ],
  [
    'sepsis fed from the record',
    {...sepsis(120), typeId: 6},
    [
      [THREE, 30],
      [SIX, 210],
    ],
  ],
  ['a start that is no time', event(1, {2164: {answer: 'soon'}, stepThreeOutcome: {id: 7}}), []],
  [
    'stroke',
    stroke(60),
    [
      ['STROKE_NORMAL_NOTICE', 90],
      ['STROKE_FOUR_HOUR_NOTICE', 180],
    ],
  ],
  ['stroke with tPA ordered', stroke(60, undefined, {tpaOrdered: true}), []],
  ['no candidate for tPA', stroke(60, {stepFourOutcome: {id: 9}}), []],
  [
    'a candidate at last',
    stroke(200, {stepOneOutcome: early, stepFourOutcome: late}),
    [['STROKE_FOUR_HOUR_NOTICE', 40]],
  ],
  [
    'no longer a candidate',
    stroke(60, {
      stepOneOutcome: {...late, id: 11},
      stepFourOutcome: {...late, time: '2024-03-05T15:45:00Z', id: 9},
    }),
    [],
  ],
  [
    'heart attack after 45 minutes',
    heartAttack(45),
    [
      ['HEART_ATTACK_60_MINUTE', 15],
      ['HEART_ATTACK_90_MINUTE', 45],
    ],
  ],
  ['a code', event(3, {}), []],
  [
    'a catheter under way',
    heartAttack(75, {54017: {answer: true}, 54022: {answer: true}}),
    [['HEART_ATTACK_90_MINUTE', 15]],
  ],
  ['an event that is over', {...heartAttack(0), status: 'complete'}, []],
])('%s', (_name, given, expected) => expect(planned(given)).toEqual(expected));

test('the texts name the room and the patient when they are known', () => {
  // These events start at `now`, so no slot has dropped out for its time before `[0]` is taken.
  const first = [
    sepsis(0),
    {...stroke(0), room: ''},
    heartAttack(0),
    {...heartAttack(0), room: ''},
    {...heartAttack(0), initials: '', room: ''},
  ].map((given) => plannedReminders(given, now)[0]!);
  // An empty room or empty initials take their words along: no "in room" is left without a number.
  expect(first.map(({title, body}) => [title, body])).toEqual([
    [
      'Sepsis 3 Hour Bundle Approaching',
      'Sepsis patient is 30 minutes away from 3 Hour Bundle in room 12. Select to view pending interventions.',
    ],
    [
      'Stroke 3 Hour Window Approaching',
      'Stroke patient is 30 minutes away from 3 hour window. Select to view pending interventions.',
    ],
    ['Heart Attack 30 minute window approaching', 'Heart Attack A Bra in room 12. Select to open event.'],
    ['Heart Attack 30 minute window approaching', 'Heart Attack A Bra. Select to open event.'],
    ['Heart Attack 30 minute window approaching', 'Heart Attack. Select to open event.'],
  ]);
});
