/*
 * Checks the states, counts, flags and outcomes to clear that `stepProgress` works out for sepsis,
 * stroke and heart attack, and that a code gets null. Small protocols hold a few questions per
 * step, with the ids, names, types and pages that the rules look at. Each case goes through
 * `progressOf`, which builds an event from answered ids and outcome ids. States are compared as
 * plain numbers: 0 is locked, 1 open, 2 in progress and 3 complete. Cases share the protocols and
 * the starting flags, so `stepProgress` must not change what it is given.
 */
import {CareScenarioIds} from './constants';
import {stepProgress} from './progress';
import {startScenario} from './scenario/state';
import type {ProtocolStep} from './types';

const {SEPSISID, SEPSISEMRID, STROKEID, HEARTATTACKID, CODEBLUEID} = CareScenarioIds;

/**
 * What `more` holds comes last and wins, so it can replace the name or the type as well as add a
 * page.
 */
const question = (id: number, more = {}) => ({id, name: `Q${id}`, type: 'boolean', ...more});
const step = (...questions: ReturnType<typeof question>[]): ProtocolStep => ({text: '', questions});

const SEPSIS = [
  step(question(1), question(2), question(3), question(4)),
  step(
    question(11, {pageIndex: 0}),
    question(12, {pageIndex: 1, name: 'DrawSTATLactate'}),
    question(13, {pageIndex: 1, name: 'TimeZeroTimer'}),
  ),
  step(
    question(21, {pageIndex: 0}),
    question(22, {pageIndex: 0, type: 'triQuestion'}),
    question(23, {pageIndex: 1}),
    question(24, {pageIndex: 1}),
  ),
  step(question(31), question(32)),
];
/**
 * Step three differs from `SEPSIS` because for this scenario the signs are picked by the types
 * 'booleanEMRCalc' and 'triQuestionLac', and the orders by the names of the two treatments.
 */
const SEPSIS_EMR = [
  ...SEPSIS.slice(0, 2),
  step(
    question(21, {pageIndex: 0, type: 'booleanEMRCalc'}),
    question(22, {pageIndex: 0, type: 'triQuestionLac'}),
    question(23, {pageIndex: 1, name: 'ObtainCultures'}),
    question(24, {pageIndex: 1, name: 'AntobioticTherapy'}),
  ),
  SEPSIS[3]!,
];
/**
 * Question 43 lies on pages 3 and 4, so one answer finishes either. No case answers 44, which
 * shows that 'TertiaryCareModal' holds no page open.
 */
const STROKE = [
  step(question(1), question(5106)),
  step(question(2)),
  step(question(3)),
  step(
    question(42, {PageIndex: [2]}),
    question(43, {PageIndex: [3, 4]}),
    question(44, {PageIndex: [2], name: 'TertiaryCareModal'}),
  ),
  step(question(51)),
];
/**
 * The fourth step has eight questions and a maximum of eight: with all of them answered the plain
 * count says complete, and the rules for the treatment have to correct it.
 */
const HEART_ATTACK = [
  step(question(1)),
  step(question(2)),
  step(question(3)),
  {
    ...step(...[54110, 54011, 54012, 54013, 54014, 54015, 54020, 54510].map((id) => question(id))),
    maxCompletionCount: 8,
  },
  step(question(5)),
];

/** Answered questions by id; outcomes as "stepOneOutcome: id". */
function progressOf(
  typeId: number,
  steps: ProtocolStep[],
  answered: number[],
  outcomes: Record<string, number> = {},
  custom: Record<string, unknown> = {},
) {
  const answers = {
    ...Object.fromEntries(answered.map((id) => [id, {id, answer: true}])),
    ...Object.fromEntries(Object.entries(outcomes).map(([key, id]) => [key, {id}])),
    2: answered.includes(2) ? {id: 2} : null, // cleared, which is as good as never answered
  };
  // The `!` is for the type checker alone. At run time the null of a code still comes through, and
  // the last test relies on that.
  const event = {...startScenario, typeId, steps, answers, custom};
  return stepProgress(event)!;
}

/**
 * Step one is full at four answers and step three at two. Sepsis reads these maxima from the flags
 * of the event; the steps above carry none.
 */
const sepsisStart = {
  completionCounts: [0, 0, 0, 0],
  maxCompletionCounts: [4, 1, 2, 10],
  buttonStates: [1, 1, 1, 0],
  nonSevereSepsisCompleted: false,
};
const [one, two, three] = ['stepOneOutcome', 'stepTwoOutcome', 'stepThreeOutcome'] as const;
const bundles = {threeHourBundleCompleteOutcome: 15, sixHourBundleCompleteOutcome: 16};

// In 'severe sepsis opens treatment', 12 and 13 give the lactate and time zero, so with outcome 4
// step two becomes 3. Answers 21 and 22 are both signs and reach the maximum of 2, so outcome 7
// makes step three 3, and step four goes from 0 to 1.
test.each<[string, number[], Record<string, number>, Record<string, unknown>, number[], string[]]>([
  ['nothing answered', [], {}, {}, [1, 1, 1, 0], []],
  ['one sign', [1], {}, {}, [2, 1, 1, 0], []],
  ['SIRS is complete', [1, 2, 3, 4], {[one]: 1}, {}, [3, 1, 1, 0], []],
  ['SIRS waits for white cells', [1, 2, 3, 4], {[one]: 1}, {wbcResultsPending: true}, [2, 1, 1, 0], []],
  ['no SIRS ends it', [1], {[one]: 2, [two]: 4, [three]: 7}, {}, [3, 2, 1, 0], [two, three]],
  ['no infection ends it', [11], {[one]: 1, [two]: 5, [three]: 7}, {}, [1, 3, 0, 0], [three]],
  ['sepsis without lactate', [11, 13], {[two]: 4}, {}, [1, 2, 1, 0], []],
  ['sepsis with lactate and time zero', [12, 13], {[two]: 4}, {}, [1, 3, 1, 0], []],
  ['lactate level unavailable', [12, 13], {[two]: 4}, {lacLevelUnavailable: true}, [1, 2, 1, 0], []],
  ['severe sepsis opens treatment', [12, 13, 21, 22], {[two]: 4, [three]: 7}, {}, [1, 3, 3, 1], []],
  ['treatment under way', [12, 13, 21, 22, 31], {[two]: 4, [three]: 8}, {}, [1, 3, 3, 2], []],
  ['both bundles complete', [31], {[three]: 7, ...bundles}, {}, [1, 1, 1, 3], []],
  ['non-severe sepsis needs no bundle', [21, 22, 23, 24], {[three]: 12, ...bundles}, {}, [1, 1, 3, 0], []],
  ['non-severe sepsis half done', [21, 22, 23], {[three]: 12}, {}, [1, 1, 2, 0], []],
])('sepsis: %s', (_, answered, outcomes, custom, states, cleared) => {
  const progress = progressOf(SEPSISID, SEPSIS, answered, outcomes, {...sepsisStart, ...custom});
  expect(progress.states).toEqual(states);
  expect(progress.outcomesToClear).toEqual(cleared);
});

test('sepsis: the flag for non-severe sepsis is set when both pages are done', () => {
  expect(progressOf(SEPSISID, SEPSIS, [21, 22, 23, 24], {[three]: 12}, sepsisStart).flags).toEqual({
    nonSevereSepsisCompleted: true,
  });
});

test('sepsis from the medical record: orders count as treatment, the clock only when it was answered', () => {
  // Reading 1 has a `vitals_type_id`, so answer 13 to the timer isn't counted and step two stays
  // at 0. Entries 23 and 24 make up both treatments, though neither question was answered.
  const vitals = {1: {vitals_type_id: 1}, 23: {Value: 'x'}, 24: {administered: true}};
  const custom = {...sepsisStart, buttonStates: [1, 2, 1, 0], vitals};
  const progress = progressOf(SEPSISEMRID, SEPSIS_EMR, [13, 21, 22], {[three]: 12}, custom);
  expect(progress.counts).toEqual([0, 0, 2, 0]);
  expect(progress.states).toEqual([1, 2, 3, 0]);
  expect(progressOf(SEPSISEMRID, SEPSIS_EMR, [], {}, custom).states[1]).toBe(1);
});

const strokeStart = {buttonStates: [1, 1, 1, 0, 0], completionCounts: [0, 0, 0, 0, 0]};
const four = 'stepFourOutcome';
const inProgress = {treatmentMessage: 'Treatment in progress'};

// In 'decided in step one' the outcome of step one sends the patient to page 4, where 43 is
// answered. By outcome 11 alone it would be page 2, where 42 is still open, and the state would be
// 2.
test.each<[string, number[], Record<string, number>, number[], object]>([
  ['a question of several pages does not count', [5106, 2, 3], {}, [1, 2, 2, 0, 0], {}],
  ['three steps open the others', [1, 2, 3], {}, [2, 2, 2, 1, 1], {}],
  ['treatment without a decision', [1, 2, 3, 42], {}, [2, 2, 2, 2, 1], inProgress],
  ['tPA considered, page done', [1, 2, 3, 42], {[four]: 11}, [2, 2, 2, 3, 1], {}],
  ['tPA candidate, page open', [1, 2, 3, 42], {[four]: 10}, [2, 2, 2, 2, 1], {}],
  ['no candidate, page done', [1, 2, 3, 43], {[four]: 9}, [2, 2, 2, 3, 1], {}],
  ['decided in step one', [1, 2, 3, 43], {[one]: 9, [four]: 11}, [2, 2, 2, 3, 1], {}],
])('stroke: %s', (_, answered, outcomes, states, flags) => {
  const progress = progressOf(STROKEID, STROKE, answered, outcomes, strokeStart);
  expect(progress.states).toEqual(states);
  expect(progress.flags).toEqual(flags);
});

const orders = [54110, 54011, 54012, 54013, 54014];

// The case with all orders for a STEMI has eight answers, the maximum of the step, and yet expects
// 2: none of them completes the treatment of a NON-STEMI.
test.each<[string, number[], Record<string, number>, number]>([
  ['no decision', [54110], {}, 0],
  ['NON-STEMI', [], {[three]: 51}, 1],
  ['NON-STEMI with an order', [54510], {[three]: 51}, 2],
  ['NON-STEMI after all orders for a STEMI', [...orders, 54015, 54020, 54510], {[three]: 51}, 2],
  ['STEMI, all orders', [...orders, 54015], {[three]: 50}, 3],
  ['STEMI, one order open', orders, {[three]: 50}, 2],
  ['fibrinolysis begun', [...orders, 54020], {[three]: 50, [four]: 54}, 3],
  ['fibrinolysis, heparin', [54110, 54011, 54012, 54013, 54020], {[three]: 50, [four]: 54}, 3],
  ['fibrinolysis, Lovenox', [54110, 54011, 54012, 54014, 54020], {[three]: 50, [four]: 54}, 3],
  ['fibrinolysis, neither', [54110, 54011, 54012, 54020], {[three]: 50, [four]: 54}, 2],
  ['fibrinolysis begun for no candidate', [...orders, 54020], {[three]: 50, [four]: 55}, 2],
  ['PCI only', [...orders, 54015], {stepThreeSecondaryOutcome: 52}, 3],
])('heart attack: treatment with %s', (_, answered, outcomes, state) => {
  const custom = {buttonStates: [1, 1, 1, 0, 1]};
  expect(progressOf(HEARTATTACKID, HEART_ATTACK, answered, outcomes, custom).states[3]).toBe(state);
});

test('a code has no steps to complete', () => {
  expect(progressOf(CODEBLUEID, SEPSIS, [1])).toBeNull();
});
