/*
 * Checks which page follows, which questions are asked and what the notes say, given nothing but
 * an event's answers. Functions that need the whole state get it from stateWith, which loads the
 * answers into a new store; the others take a plain object. No clock is started and no answering
 * operation runs, so each result has to follow from what is stored. The tables pair answers with
 * the expected page or text, and several of their rows settle which of two conditions wins.
 */
import {HeartAttackProtocol} from '@/protocols/heartAttack';
import {isNone} from '@/questiontypes/operations/criteria';
import {startScenario} from '@/scenariomodel/scenario/state';
import type {ScenarioAnswers} from '@/scenariomodel/types';
import {createAppStore} from '@/shell/testing';

import {
  afterFindings,
  afterReach,
  areFindingsComplete,
  areSymptomsComplete,
  asksForFinding,
  isForEverybody,
  isForFibrinolysis,
  isRiskWithoutFindings,
  lateNote,
  NO_RELATIVE_EXCLUSION,
  NO_SYMPTOM,
  onsetNote,
  Pages,
  relativeNote,
  STABLE,
  treatmentNote,
  treatmentRoute,
} from './routing';
import {areCriteriaComplete} from './rules';

/**
 * One pair of objects serves all tables, so a function under test must not change the answers it
 * gets.
 */
const [YES, NO] = [{answer: true}, {answer: false}];
const signs = (...selectedIndexes: number[]) => ({selectedIndexes});
/**
 * The arguments follow the order of the questions. One that is left out stays undefined, which
 * counts as not answered.
 */
const findings = (ecg?: object, depression?: object, troponin?: object, checklist?: object) => ({
  53110: ecg,
  53120: depression,
  53130: troponin,
  53140: checklist,
});
const NEGATIVE = findings(NO, NO, NO);
/**
 * Empty objects suffice, as a question of the score counts as answered when there is an entry for
 * it; null stands for one taken back.
 */
const SCORE = {55110: {}, 55120: {}, 55130: {}, 55141: {}};

/** A phone with the event open; the onset is over 12 hours ago, under, or not known. */
function stateWith(answers: object, isOver: boolean | null = null, counts: number[] = []) {
  const app = createAppStore();
  // The onset is given as an estimate, option 1 for over 12 hours and 0 for under. With null the
  // question stays unanswered.
  const onset = isOver === null ? {} : {51040: {answer: false, selectedIndex: isOver ? 1 : 0}};
  // The answers are spread after the onset, so a 51040 among them replaces the estimate made from
  // isOver.
  const event = {...startScenario, ...HeartAttackProtocol, typeId: 5, answers: {...onset, ...answers}};
  app.dispatch({
    type: 'SET_SCENARIO',
    payload: {...event, custom: {...event.custom, completionCounts: counts}},
  });
  // A snapshot: the store is dropped, and its heart attack clock has never run.
  return app.getState();
}

// These places are constants in the routing, while the texts stand in the protocol. An option
// inserted before one of them would shift it and make another answer mean "none".
test.each([
  ['OtherSymptoms', NO_SYMPTOM],
  ['Step3Checklist', STABLE],
  ['RealtiveExclusionCriteria', NO_RELATIVE_EXCLUSION],
])('in the list %s, the option at place %i says that there are none', (name, place) => {
  const questions = HeartAttackProtocol.steps.flatMap((step) => step.questions);
  const question = questions.find((each) => each.name === name)!;
  expect(question.options?.[place]?.text).toMatch(/^None/);
  expect(isNone(question, place)).toBe(true);
});

// The order of precedence shows where two outcomes meet: a NON-STEMI goes before the catheter, and
// an open finding before a low risk. A low risk needs the whole score answered, while 57 and 58
// lead on without its answers. An id that is no known risk gives no page at all.
test.each([
  ['a STEMI', {stepThreeOutcome: {id: 50}}, 'HeartAttackStepFour'],
  ['a STEMI for the catheter', {stepThreeSecondaryOutcome: {id: 52}, ...NEGATIVE}, 'HeartAttackStepFour'],
  [
    'a NON-STEMI first of all',
    {stepThreeOutcome: {id: 51}, stepThreeSecondaryOutcome: {id: 52}},
    'HeartAttackNonStemi',
  ],
  ['an unanswered finding', {...findings(NO, NO), stepFiveOutcome: {id: 59}}, 'HeartAttackStepFour'],
  ['no score', NEGATIVE, 'HeartAttackRunScore'],
  ['a cleared score', {...NEGATIVE, stepFiveOutcome: null}, 'HeartAttackRunScore'],
  ['a low risk', {...NEGATIVE, ...SCORE, stepFiveOutcome: {id: 59}}, 'HeartAttackLowProb'],
  ['half a score', {...NEGATIVE, ...SCORE, 55141: null, stepFiveOutcome: {id: 59}}, 'HeartAttackRunScore'],
  ['an intermediate risk', {...NEGATIVE, stepFiveOutcome: {id: 58}}, 'HeartAttackNonStemi'],
  ['a high risk', {...NEGATIVE, stepFiveOutcome: {id: 57}}, 'HeartAttackNonStemi'],
  ['an unknown risk', {...NEGATIVE, stepFiveOutcome: {id: 99}}, undefined],
])('the treatment of %s', (_, answers, route) => {
  expect(treatmentRoute(answers)).toBe(route);
});

test('no order stands out that a patient may not need, and none beside the drug in whose place it is given', () => {
  const orders = HeartAttackProtocol.steps.flatMap(({questions}) => questions);
  // Lists the orders of one page that not everybody needs, in the order of the protocol; an empty
  // array drops the rest from the list.
  const notAwaited = (page: number, answers: ScenarioAnswers) =>
    orders.flatMap((order) =>
      order.pageIndex === page && !isForEverybody(order, {answers}) ? order.name : [],
    );
  // With no answers, just the orders that depend on the patient remain. The cases after it add a
  // drug already ordered, which takes its alternative off the list of what is awaited.
  expect(notAwaited(Pages.ORDERS, {})).toEqual(['Oxygen', 'Morphine']);
  expect(notAwaited(Pages.FIBRINOLYSIS, {})).toEqual(['Lovenox']);
  expect(notAwaited(Pages.FIBRINOLYSIS, {54014: {}})).toEqual(['UFHeparin', 'Lovenox']);
  // The same id 54014 does not replace the heparin when the stored answer carries the name Statin,
  // so the id alone is not enough to tell.
  expect(notAwaited(Pages.FIBRINOLYSIS, {54014: {name: 'Statin'}})).toEqual(['Lovenox']);
  expect(notAwaited(Pages.PCI, {54014: {}})).toEqual(['UFHepLovenox']);
  expect(notAwaited(Pages.NON_STEMI, {54013: {}, 54525: {}})).toEqual(['AntiCoagNonStemi']);
});

// Which of the four questions are asked, whether one may go on, and whether to the HEART score.
test.each([
  [findings(), '1', false, false],
  [findings(YES), '1', true, false],
  [findings(NO), '12', false, false],
  [findings(NO, YES), '124', false, false],
  [findings(NO, YES, undefined, signs(5)), '124', true, false],
  [findings(NO, NO), '123', false, false],
  [findings(NO, NO, YES), '1234', false, false],
  [findings(NO, NO, YES, signs(2)), '1234', true, false],
  [NEGATIVE, '123', true, true],
  [findings(undefined, NO, NO), '123', false, false],
  [findings(YES, NO, YES), '1234', true, false],
])('findings %j', (answers, asked, goesOn, isNegative) => {
  // Places count from 1 and are joined to a string: "124" means that the third question is
  // skipped, as happens once the second is answered with yes.
  const state = stateWith(answers);
  const questions = HeartAttackProtocol.steps[2]!.questions;
  const places = questions.flatMap((question, place) =>
    asksForFinding(question, state.scenario) ? [place + 1] : [],
  );
  expect(places.join('')).toBe(asked);
  // A yes to the first question is enough to go on, even where the checklist is asked for and
  // still empty. A yes further down needs the checklist too.
  expect(areFindingsComplete(state)).toBe(goesOn);
  // Three times no leads to the score; unfinished findings lead to the steps just as positive ones
  // do.
  expect(afterFindings(state)).toBe(isNegative ? 'HeartAttackStepFive' : 'HeartAttackSteps');
});

test.each([
  [NO, false, 'HeartAttackFibrCriteria'],
  [NO, true, 'HeartAttackPCIOnly'],
  [NO, null, 'HeartAttackPCIOnly'],
  [YES, false, 'HeartAttackPCIOnly'],
  [undefined, false, 'HeartAttackPCIOnly'],
])('a catheter in reach: %j, over 12 hours: %j', (reach, isOver, route) => {
  // The drug needs both a clear no to the catheter and an onset known to be under 12 hours.
  // Whatever is unknown leads to the catheter page.
  expect(afterReach(stateWith({54110: reach}, isOver))).toBe(route);
});

test('an onset that was only estimated counts after the event was opened again', () => {
  // The estimate sits in the answers themselves, as after loading a stored event, so the second
  // argument of stateWith can stay null.
  const since = (selectedIndex: number) => ({54110: NO, 51040: {answer: false, selectedIndex}});
  expect([0, 1, 2, -1].map((option) => afterReach(stateWith(since(option))))).toEqual([
    'HeartAttackFibrCriteria',
    'HeartAttackPCIOnly',
    'HeartAttackPCIOnly',
    'HeartAttackPCIOnly',
  ]);
  // Option 0 must not be mistaken for a missing answer, while -1 is one: with the same count of 4,
  // the first is complete and the second is not.
  expect([0, -1].map((option) => areSymptomsComplete(stateWith(since(option), null, [4])))).toEqual([
    true,
    false,
  ]);
  // The count has to match exactly; 5 is as incomplete as 3.
  expect([3, 4, 5].map((count) => areSymptomsComplete(stateWith({}, false, [count])))).toEqual([
    false,
    true,
    false,
  ]);
});

test.each([
  [YES, YES, false, true],
  [YES, YES, true, false],
  [YES, YES, null, false],
  [NO, YES, false, false],
  [YES, NO, false, false],
])('inclusion %j, exclusion %j, over 12 hours %j', (inclusion, exclusion, isOver, isCandidate) => {
  // A relative exclusion is chosen in every row, and the first row is still a candidate: it calls
  // for a note but does not decide.
  const answers = {54310: inclusion, 54320: exclusion, 54330: {answer: false, selectedIndexes: [3]}};
  const state = stateWith(answers, isOver);
  expect(isForFibrinolysis(state)).toBe(isCandidate);
  // Complete means answered, not met, so this holds for the rows that are turned down as well.
  expect(areCriteriaComplete(answers)).toBe(true);
  expect(areCriteriaComplete({...answers, 54330: null})).toBe(false);
  expect(relativeNote(state)).toBe('Relative Exclusions Present');
  // Option 14 is the one that says none, so a chosen option does not by itself bring up the note.
  expect(relativeNote(stateWith({54330: signs(14)}))).toBe('');
});

test.each([
  [{stepOneOutcome: {id: 60}, stepFourOutcome: {id: 54}}, true, 'NO SYMPTOMS'],
  [{stepFourOutcome: {id: 54}}, false, 'FIBRONLYTIC CANDIDATE'],
  [{stepFourOutcome: {id: 54}}, true, 'Chest pain has lasted more than 12 hours.'],
  [{stepFourOutcome: {id: 54}}, null, 'Onset timer not running! Assuming greater than 12 hours for onset.'],
  [{stepFourOutcome: {id: 54}, stepFourSecondaryOutcome: {id: 62}}, false, 'FIBRONLYTIC THERAPY INITIATED'],
  [{stepThreeOutcome: {id: 50}}, true, ''],
])('the list of steps says of the treatment %j, over 12 hours %j', (answers, isOver, text) => {
  // No symptoms go before all else. For a candidate the onset has the say: over 12 hours or
  // unknown, its text takes the place of the candidate's. A STEMI alone says nothing.
  expect(treatmentNote(stateWith(answers, isOver))).toBe(text);
});

test('what is said of the onset', () => {
  // The third count is 0 here, and as long as it is, even a known onset is not mentioned; with 1
  // below, the text appears.
  expect(onsetNote(stateWith({}, true, [4, 1, 0]))).toBe('');
  expect([false, true, null].map((isOver) => onsetNote(stateWith({}, isOver, [4, 1, 1])))).toEqual([
    'Chest pain has lasted less than 12 hours.',
    'Chest pain has lasted more than 12 hours.',
    'Onset timer not running! Assuming greater than 12 hours for onset.',
  ]);
  // This note does not wait for any step to be completed, but falls silent once the therapy has
  // been initiated.
  expect(lateNote(stateWith({}, true))).toBe('Chest pain has lasted more than 12 hours.');
  expect(lateNote(stateWith({stepFourSecondaryOutcome: {id: 62}}, true))).toBe('');
});

test.each([
  [NEGATIVE, 57, true],
  [NEGATIVE, 58, true],
  [NEGATIVE, 59, false],
  [findings(undefined, NO, NO), 57, false],
])('findings %j at the risk %i', (answers, id, isTaken) => {
  // Two things must hold: a risk of 57 or 58, and findings that were all answered with no. In the
  // last row the first finding is open, so a high risk does not count yet.
  expect(isRiskWithoutFindings({answers: {...answers, stepFiveOutcome: {id}}})).toBe(isTaken);
});
