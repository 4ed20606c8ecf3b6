/*
 * Checks the clocks of the sepsis, stroke and heart attack pathways against one fixed moment,
 * mostly at the second where a limit is passed and right beside it. A typical case builds the
 * action that opens an event, lets the pathway's reducer start its clocks from the answers, and
 * hands these to the tick function with NOW. The tick returns what is shown and, for stroke and
 * heart attack, also the outcomes to be written, as pairs of key and value. The time is passed in,
 * so no case has to wait.
 */
import {CareScenarioIds} from '@/scenariomodel/constants';
import {Questions, ScenarioKeys} from '@/scenariomodel/keys';
import {startScenario} from '@/scenariomodel/scenario/state';
import type {Scenario, ScenarioAnswers} from '@/scenariomodel/types';

import {tickHeartAttack} from './heartattack/clocks';
import {reducer as heartAttackReducer} from './heartattack/state';
import {bundleState, elapsedText, tickSepsis} from './sepsis/clocks';
import {reducer as sepsisReducer} from './sepsis/state';
import {tickStroke} from './stroke/clocks';
import {reducer as strokeReducer} from './stroke/state';

const NOW = new Date('2024-03-05T16:00:00.000Z');
const MINUTE = 60;
const HOUR = 60 * MINUTE;
/**
 * Seconds before NOW as an ISO text; a negative number lies ahead, so ago(-60) is 16:01:00.
 */
const ago = (seconds: number) => new Date(NOW.getTime() - seconds * 1000).toISOString();
const opened = (answers: object): {type: string; payload: Scenario} => ({
  type: 'SET_SCENARIO',
  payload: {
    ...startScenario,
    patient_scenario_id: 'a',
    status: 'active',
    answers: answers as ScenarioAnswers,
  },
});
/**
 * Turns {stepOneOutcome: 9} into {stepOneOutcome: {id: 9, time: NOW}}, the form in which outcomes
 * lie among the answers.
 */
const outcomes = (ids: Record<string, number>) =>
  Object.fromEntries(Object.entries(ids).map(([key, id]) => [key, {id, time: ago(0)}]));

describe('sepsis', () => {
  // The larger unit takes over one second early: 3598 s still reads in minutes and seconds, 3599 s
  // already as 0h : 59m, and likewise 86399 s as 0d : 23h.
  test.each([
    [-5, '-5s'], // a monitor's clock may be ahead
    [59, '59s'],
    [60, '1m : 00s'],
    [65, '1m : 05s'],
    [3598, '59m : 58s'],
    [3599, '0h : 59m'],
    [3600, '1h : 0m'],
    [86398, '23h : 59m'],
    [86399, '0d : 23h'],
    [86400, '1d : 0h'],
    [NaN, '-- : --'],
  ])('%i s read "%s"', (seconds, text) => {
    expect(elapsedText(seconds)).toBe(text);
  });

  const three = {threeHourBundleCompleteOutcome: 15};
  const six = {sixHourBundleCompleteOutcome: 16};
  const nonSevere = {stepThreeOutcome: 12};
  // A warning comes after 9000 s (2.5 h) while the first bundle is open, and after 19800 s (5.5 h)
  // while the second is. The first shows as complete before 10800 s (3 h), the second after that
  // and up to 21600 s (6 h). With the second alone done, both flags stand at 12000 s.
  test.each<[string, number, Record<string, number>, object, string]>([
    ['nothing done', 9000, {}, {}, ''],
    ['nothing done', 9001, {}, {}, 'warning'],
    ['the first bundle done', 10799, three, {}, 'complete'],
    ['the first bundle done', 10800, three, {}, ''],
    ['the first bundle done', 19800, three, {}, ''],
    ['the first bundle done', 19801, three, {}, 'warning'],
    ['both done', 10800, {...three, ...six}, {}, ''],
    ['both done', 10801, {...three, ...six}, {}, 'complete'],
    ['both done', 21600, {...three, ...six}, {}, 'complete'],
    ['both done', 21601, {...three, ...six}, {}, ''],
    ['only the second done', 12000, six, {}, 'warning complete'],
    ['sepsis that is not severe', 9001, nonSevere, {}, 'warning'],
    ['its treatment done', 10799, nonSevere, {nonSevereSepsisCompleted: true}, 'complete'],
    ['its treatment done', 20000, nonSevere, {nonSevereSepsisCompleted: true}, ''],
    ['no time zero', NaN, three, {}, ''],
    ['no SIRS', 20000, {stepOneOutcome: 2}, {}, ''],
    ['no infection', 20000, {stepOneOutcome: 1, stepTwoOutcome: 5}, {}, ''],
  ])('the time zero clock with %s after %i s', (_, seconds, ids, custom, expected) => {
    const state = bundleState(seconds, {answers: outcomes(ids), custom});
    const flags = [state.TimerWarning && 'warning', state.TimerComplete && 'complete'];
    expect(flags.filter(Boolean).join(' ')).toBe(expected);
  });

  // The arrival is read in two forms: a yes with its time in selectionText, or the time itself as
  // the answer. Without a time the clock stays empty.
  test.each([
    ['a time', {answer: true, selectionText: ago(65)}, '1m : 05s'],
    ['a time of the plain type', {answer: ago(65)}, '1m : 05s'],
    ['yes without a time', {answer: true, selectionText: ''}, '-- : --'],
    ['no', {answer: false, selectionText: ''}, '-- : --'],
  ])('arrival answered with %s', (_, arrival, text) => {
    const event = opened({
      [Questions.SEPSIS_ARRIVAL]: arrival,
      [Questions.SEPSIS_TIME_ZERO]: {answer: ago(30.4)},
    });
    const clocks = sepsisReducer(undefined, event);
    expect(tickSepsis(clocks, event.payload, NOW).shown).toMatchObject({
      TimeSinceArrivalDisplay: text,
      TimeSinceSeptic: '30s',
    });
  });
});

describe('stroke', () => {
  const steps = [{}, {}, {questions: [{id: 1}, {id: 2}, {id: 3, type: 'FreeText'}]}] as never;
  /** Arrived and last known normal so long ago. */
  function after(
    {arrival, normal}: {arrival?: number; normal?: number},
    {answers = {}, custom = {}, own = true}: {answers?: object; custom?: object; own?: boolean} = {},
  ) {
    const {payload, type} = opened({
      ...answers,
      [Questions.STROKE_ARRIVAL]: arrival && {answer: true, selectionText: ago(arrival)},
      [Questions.STROKE_LAST_NORMAL]: normal && {answer: true, SelectionText: ago(normal)},
    });
    const event = {...payload, typeId: CareScenarioIds.STROKEID, steps, custom};
    return tickStroke(strokeReducer(undefined, {type, payload: event}), event, NOW, own);
  }
  const answered = {1: {answer: true}, 2: {answer: false}};

  // The warning needs more than 30 minutes, so 1801 s, and an open question in the third step. A
  // null leaves a question open, a no closes it, and the free text with id 3 isn't waited for.
  test.each([
    [30 * MINUTE, {}, false],
    [30 * MINUTE + 1, {}, true],
    [30 * MINUTE + 1, {1: {answer: true}, 2: null}, true],
    [30 * MINUTE + 1, answered, false],
  ])('%i s after the arrival', (arrival, answers, warns) => {
    expect(after({arrival}, {answers}).shown.ArrivalMediumWarn).toBe(warns);
  });

  const treated = {custom: {tpaOrdered: true}, answers: outcomes({stepFourOutcome: 10})};
  // Each limit is passed a second after it: 9000 s shows no flag, 9001 s medium, 14401 s medium
  // and long. Outcome 9 in the first or fourth step silences both. The order with outcome 10 in
  // the fourth step turns them into complete; the order alone doesn't.
  test.each<[number, string, string, Parameters<typeof after>[1]?]>([
    [59, '0m:59s', ''],
    [61 * MINUTE, '1h:01m', ''],
    [150 * MINUTE, '2h:30m', ''],
    [150 * MINUTE + 1, '2h:30m', 'medium'],
    [240 * MINUTE, '4h:00m', 'medium'],
    [240 * MINUTE + 1, '4h:00m', 'medium long'],
    [26 * HOUR, '1d:02h', 'medium long'],
    [250 * MINUTE, '4h:10m', '', {answers: outcomes({stepFourOutcome: 9})}],
    [250 * MINUTE, '4h:10m', '', {answers: outcomes({stepOneOutcome: 9})}],
    [260 * MINUTE, '4h:20m', 'complete', treated],
    [260 * MINUTE, '4h:20m', 'medium long', {custom: {tpaOrdered: true}}],
  ])('%i s after the patient was last normal: %s %s', (normal, text, expected, event = {}) => {
    const {shown} = after({normal}, event);
    const flags = [
      shown.NormalMediumWarn && 'medium',
      shown.NormalLongWarn && 'long',
      shown.TimerComplete && 'complete',
    ];
    expect([shown.DisplayTimeNormal, flags.filter(Boolean).join(' ')]).toEqual([text, expected]);
  });

  const notACandidate = [[ScenarioKeys.STEP_ONE_OUTCOME, 9]];
  // 16200 s is still in time, 16201 s writes outcome 9 for the first step. Where 9 is already
  // stored it isn't written again, and without own the tick returns nothing to write.
  test.each<[string, number, Parameters<typeof after>[1], unknown[]]>([
    ['in time', 270 * MINUTE, {}, []],
    ['a second late', 270 * MINUTE + 1, {}, notACandidate],
    ['late, although treated', 271 * MINUTE, treated, notACandidate],
    ['late, and known to be', 271 * MINUTE, {answers: outcomes({stepOneOutcome: 9})}, []],
    ['late, on the phone of somebody who watches', 271 * MINUTE, {own: false}, []],
  ])('after 270 minutes nobody is a candidate any more: %s', (_, normal, event, expected) => {
    expect(after({normal}, event).outcomes).toEqual(expected);
  });

  test('a time that can’t be read passes no limit', () => {
    const clocks = strokeReducer(undefined, {type: 'START_NORMAL_TIMER', payload: 'soon'});
    const {shown, outcomes: written} = tickStroke(clocks, startScenario, NOW, true);
    expect([shown.DisplayTimeNormal, shown.NormalMediumWarn, written]).toEqual(['-- : --', false, []]);
  });
});

describe('heart attack', () => {
  const LIMIT = 12 * HOUR;
  // The argument before is the limit flag as an earlier tick left it, null where none has decided
  // yet. It replaces whatever the reducer sets.
  function after(onset: number, answers: object, before: boolean | null = null, own = true) {
    const event = opened({
      ...answers,
      [Questions.HEART_ATTACK_ONSET]: {answer: true, SelectionText: ago(onset)},
    });
    const clocks = {...heartAttackReducer(undefined, event), HeartAttackOnsetGreaterThan12Hours: before};
    return tickHeartAttack(clocks, event.payload, NOW, own);
  }
  const stemi = outcomes({stepThreeOutcome: 50});
  const pciOnly = outcomes({stepThreeOutcome: 50, stepThreeSecondaryOutcome: 52});
  const notForDrug = {54310: {answer: false}, 54320: {answer: true}, 54330: {answer: true}};
  const secondary = ScenarioKeys.STEP_THREE_SECONDARY_OUTCOME;

  // Unlike the stroke limit, this one counts as passed at exactly 43200 s. What is written depends
  // on the stored outcome, not on the flag turning: with the flag already true, a STEMI without 52
  // still gets it. Below the limit 52 is cleared with null, unless another answer accounts for it,
  // such as 54310 with no or 54110 with yes. An onset ahead of NOW leaves the flag at null.
  test.each<[string, number, boolean | null, object, boolean | null, unknown[]]>([
    ['a STEMI a second before', LIMIT - 1, false, stemi, false, []],
    ['a STEMI at the limit', LIMIT, false, stemi, true, [[secondary, 52]]],
    ['the second after', LIMIT + 1, true, pciOnly, true, []],
    ['an estimate was over the limit, and so is the time', LIMIT + 1, true, stemi, true, [[secondary, 52]]],
    ['opened again after the limit', LIMIT + 1, null, stemi, true, [[secondary, 52]]],
    ['opened again, noticed before', LIMIT + 1, null, pciOnly, true, []],
    ['opened again, not for the drug', HOUR, null, {...pciOnly, ...notForDrug}, false, []],
    ['known only now', HOUR, null, pciOnly, false, [[secondary, null]]],
    ['opened again, decided by the HEART score', LIMIT + 1, null, outcomes({stepThreeOutcome: 51}), true, []],
    ['a corrected onset', HOUR, true, pciOnly, false, [[secondary, null]]],
    ['corrected, with a catheter in reach', HOUR, true, {...pciOnly, 54110: {answer: true}}, false, []],
    ['an onset in the future', -60, null, stemi, null, []],
  ])('the limit of 12 hours: %s', (_, onset, before, answers, flag, written) => {
    const {shown, outcomes: found} = after(onset, answers, before);
    expect([shown.HeartAttackOnsetGreaterThan12Hours, found]).toEqual([flag, written]);
  });

  test('who watches sees the time and decides nothing; the next owner’s phone does', () => {
    const {shown, outcomes: written} = after(LIMIT, stemi, null, false);
    expect(shown).toMatchObject({
      HeartAttackDisplayTimeOnset: '12h:00m',
      HeartAttackOnsetGreaterThan12Hours: null,
    });
    expect(written).toEqual([]);
  });
});

test('a refresh resets no clock, another event all of them', () => {
  const answers = {
    [Questions.HEART_ATTACK_ARRIVAL]: {answer: true, selectionText: ago(65)},
    [Questions.HEART_ATTACK_ONSET]: {answer: false, selectedIndex: 1},
  };
  const event = opened(answers);
  let clocks = heartAttackReducer(undefined, event);
  clocks = heartAttackReducer(clocks, {
    type: 'HEART_ATTACK_TIMER_TICK',
    payload: tickHeartAttack(clocks, event.payload, NOW, true).shown,
  });
  const texts = {HeartAttackDisplayTime: '1m:05s', HeartAttackDisplayTimeOnset: '>12h'};
  expect(clocks).toMatchObject(texts);
  // The copied answers are a new object with equal content, so what the tick filled in has to
  // survive a change of identity alone.
  expect(heartAttackReducer(clocks, opened({...answers}))).toEqual(clocks);

  // A changed answer counts even under the same event id: index 0 turns the estimate from >12h to
  // <12h and sets the flag to false.
  const chosenOtherwise = {...answers, [Questions.HEART_ATTACK_ONSET]: {answer: false, selectedIndex: 0}};
  expect(heartAttackReducer(clocks, opened(chosenOtherwise))).toMatchObject({
    HeartAttackDisplayTimeOnset: '<12h',
    HeartAttackOnsetGreaterThan12Hours: false,
  });

  // The arrival text came from the tick and falls back to the empty clock. The onset reads >12h
  // again because it follows from the stored choice.
  const other = {...event, payload: {...event.payload, patient_scenario_id: 'b'}};
  expect(heartAttackReducer(clocks, other)).toMatchObject({
    HeartAttackDisplayTime: '-- : --',
    HeartAttackDisplayTimeOnset: '>12h',
  });
});
