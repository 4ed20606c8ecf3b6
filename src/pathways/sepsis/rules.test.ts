/*
 * Checks the decisions of the sepsis steps against tables of cases: SIRS, time zero, infection,
 * severity, both bundles and the notes on the steps home. `event` builds a plain event from the
 * real protocols, a rule gets it, and the outcomes, message or flags that it returns are compared;
 * nothing is dispatched. Several tables run for both protocols, since answers by hand and from the
 * medical record must lead to the same decision. Outcomes stand here as plain numbers, so a
 * changed id shows up as a failing case.
 */
import {sepsisProtocol} from '../../../server/protocols/sepsis';

import {SepsisEmrProtocol} from '@/protocols/sepsisEmr';
import {getQuestionComponentAnswer} from '@/questiontypes/operations';
import type {QuestionDefinition} from '@/scenariomodel/types';

import {decideSixHourBundle, decideThreeHourBundle} from './bundles';
import type {SepsisEvent} from './event';
import {asksAfterInfection} from './infectionResult';
import {decideInfection, decideSirs, readTimeZero} from './screening';
import {decideSeverity, isSeverityOpen, severityFlags} from './severity';
import {stepNotes} from './stepNotes';

/**
 * The second has to equal `CareScenarioIds.SEPSISEMRID`: `readTimeZero` returns undefined for
 * other types, and the time zero cases would fail.
 */
const [PLAIN, FED] = [1, 6];
type Inputs = Record<string, unknown>;

/** An event in which this was entered, by the names of the questions; outcomes by their numbers. */
function event(typeId: number, inputs: Inputs, custom: object = {}): SepsisEvent {
  const protocol = typeId === FED ? SepsisEmrProtocol : sepsisProtocol;
  const questions = protocol.steps.flatMap((step) => step.questions);
  // A misspelt name finds no question, and reading its id below throws, so a wrong case can't pass
  // unnoticed.
  const named = (name: string): QuestionDefinition => questions.find((question) => question.name === name)!;
  // Outcomes are stored under their own name, other inputs under the id of the question and in the
  // form its component would store. So `stepOneOutcome: 1` becomes `{id: 1}` under
  // `stepOneOutcome`.
  const answers = Object.entries(inputs).map(([name, value]) =>
    name.endsWith('Outcome')
      ? [name, {id: value}]
      : [named(name).id, getQuestionComponentAnswer(named(name), value)],
  );
  // The merge of `custom` is shallow: `vitals` given by a case replace those of the protocol as a
  // whole.
  return {
    typeId,
    steps: protocol.steps,
    answers: Object.fromEntries(answers),
    custom: {...protocol.custom, ...custom},
  };
}

/**
 * What is entered for the white cells: the first counts as a met criterion, the second as pending,
 * the third as neither.
 */
const [YES_CELLS, PENDING_CELLS, NORMAL_CELLS] = [0, 1, 2];
/**
 * The last answer is true in each case, yet `isCriterion` leaves it out. If it counted, one
 * criterion would already make two.
 */
const criteria = (Temperature: boolean, HeartRate: boolean, RespirationRate: boolean, WBCcount: number) => ({
  ...{Temperature, HeartRate, RespirationRate, WBCcount},
  LarkspurInitialSepsisId: true,
});

describe.each([
  ['by hand', PLAIN],
  ['from the medical record', FED],
])('SIRS, answered %s', (_, typeId) => {
  // Outcome 1 is SIRS, 3 is a possible one, 2 is none. With the pulse met and cells pending, one
  // criterion is met and the result is 3. With two met, pending cells no longer matter for the
  // outcome and only change the message. Pending cells alone meet nothing, so they give 2 and no
  // message.
  test.each<[string, Inputs, number, string]>([
    ['no criterion', criteria(false, false, false, NORMAL_CELLS), 2, ''],
    ['one criterion', criteria(true, false, false, NORMAL_CELLS), 2, ''],
    ['white cells alone', criteria(false, false, false, YES_CELLS), 2, ''],
    ['nothing but pending cells', criteria(false, false, false, PENDING_CELLS), 2, ''],
    [
      'one criterion, cells pending',
      criteria(false, true, false, PENDING_CELLS),
      3,
      'PATIENT MAY HAVE SIRS. WBC RESULTS PENDING.',
    ],
    ['one criterion and the white cells', criteria(false, true, false, YES_CELLS), 1, ''],
    ['two criteria', criteria(true, true, false, NORMAL_CELLS), 1, ''],
    [
      'two criteria, cells pending',
      criteria(true, false, true, PENDING_CELLS),
      1,
      'PATIENT HAS SIRS. WBC RESULTS PENDING.',
    ],
  ])('%s', (_case, inputs, outcome, message) => {
    // The events hold no outcome yet, so `changedOutcome` has one to write in each case.
    expect(decideSirs(event(typeId, inputs))).toEqual({
      flags: {wbcResultsPending: inputs.WBCcount === PENDING_CELLS},
      outcomes: [['stepOneOutcome', outcome]],
      message: [0, message],
    });
  });

  test('three criteria decide nothing, and an outcome that holds is not written again', () => {
    // Without the white cells three of four criteria are answered. Three are met, but `decideSirs`
    // waits for the fourth answer, and without an answer to the cells it leaves their flag out
    // too.
    const {WBCcount, ...three} = criteria(true, true, true, YES_CELLS);
    expect(decideSirs(event(typeId, three))).toEqual({flags: {}});
    expect(decideSirs(event(typeId, {...three, WBCcount, stepOneOutcome: 1})).outcomes).toEqual([]);
  });
});

describe('time zero', () => {
  const at = (hour: number) => `2024-03-05T${String(hour).padStart(2, '0')}:00:00Z`;
  // These have to be the ids of the four questions in the fed protocol, because hours and readings
  // are looked up by them.
  const [TEMPERATURE, PULSE, BREATHS, CELLS] = [1101, 1102, 1103, 1104];
  const vital = (reading: string, hour: number) => ({reading, read_at: at(hour)});
  /** Pressed at these hours. */
  function zero(typeId: number, inputs: Inputs, hours: Record<number, number> = {}, vitals: object = {}) {
    const {answers, ...rest} = event(typeId, inputs, {vitals});
    // Keys of an object are strings, hence `Number(id)`. An answer without an hour of its own
    // counts as pressed at 10.
    const timed = Object.entries(answers).map(([id, answer]) => [
      id,
      {...(answer as object), time: at(hours[Number(id)] ?? 10)},
    ]);
    // `readTimeZero` only asks whether there is a set at all, so the 98 at 7 o'clock decides
    // nothing.
    const set = [{vitals_type_id: 1, ...vital('98', 7)}];
    return readTimeZero({...rest, answers: Object.fromEntries(timed)}, set, []);
  }

  // Time zero is the second earliest of the times at which criteria were met. Findings at 10, 11
  // and 12 give 11, because the normal readings beside them don't count. A reading at 7 and a
  // finding at 11 give 11. Pending cells count as time 0, so 0 and 7 give 7. So do cells that were
  // counted at 12 with no normal count before them: the late result doesn't move time zero.
  test.each<[string, Inputs, Record<number, number>, object, number]>([
    [
      'by readings alone',
      criteria(true, true, false, NORMAL_CELLS),
      {},
      {[TEMPERATURE]: vital('102', 7), [PULSE]: vital('120', 7)},
      7,
    ],
    [
      'by hand, beside readings that say otherwise',
      criteria(true, true, true, NORMAL_CELLS),
      {[PULSE]: 11, [BREATHS]: 12},
      {[TEMPERATURE]: vital('98', 7), [PULSE]: vital('72', 7), [BREATHS]: vital('14', 7)},
      11,
    ],
    [
      'by a reading and a finding',
      criteria(true, true, false, NORMAL_CELLS),
      {[PULSE]: 11},
      {[TEMPERATURE]: vital('102', 7), [PULSE]: vital('72', 7)},
      11,
    ],
    [
      'while white cells are counted',
      criteria(true, false, false, PENDING_CELLS),
      {},
      {[TEMPERATURE]: vital('102', 7)},
      7,
    ],
    [
      'once they are counted',
      criteria(true, false, false, YES_CELLS),
      {},
      {[TEMPERATURE]: vital('102', 7), [CELLS]: {Value: '15', LabDate: at(12)}},
      7,
    ],
  ])('is when the answers were first enough: %s', (_, inputs, hours, vitals, hour) => {
    expect(zero(FED, inputs, hours, vitals)).toEqual(new Date(at(hour)));
  });

  test('is none without SIRS, and left alone where nothing can be said', () => {
    const sirs = criteria(true, true, false, NORMAL_CELLS);
    // Null means that all is answered and SIRS is not there, which differs from undefined, where
    // nothing can be said.
    expect(zero(FED, criteria(true, false, false, NORMAL_CELLS))).toBeNull();
    // One reason each for undefined: two answers of four, no set of vitals, an event by hand, and
    // no sign of an infection.
    expect(zero(FED, {Temperature: true, HeartRate: true})).toBeUndefined();
    expect(readTimeZero(event(FED, sirs), [], [])).toBeUndefined();
    expect(zero(PLAIN, sirs)).toBeUndefined();
    expect(zero(FED, {...sirs, NoneOfThesePresent: true})).toBeUndefined();
  });
});

/**
 * Null takes back an outcome that may be stored; the 1 is the index of the infection step.
 */
const evaluating = {outcomes: [['stepTwoOutcome', null]], message: [1, 'EVALUATION IN PROGRESS']};
// A sign needs a result of the first step to become sepsis, 4; that there is none gives 5, even
// while SIRS is only possible. In the last two cases a stored 4 is withdrawn, once because no sign
// is left and once because the first step has no result.
test.each<[string, Inputs, object]>([
  [
    'a sign',
    {GUInfectionPresent: [0], stepOneOutcome: 1},
    {outcomes: [['stepTwoOutcome', 4]], message: [1, '']},
  ],
  [
    'no sign',
    {NoneOfThesePresent: true, stepOneOutcome: 3},
    {outcomes: [['stepTwoOutcome', 5]], message: [1, '']},
  ],
  ['a sign that was taken back', {stepOneOutcome: 1, stepTwoOutcome: 4}, evaluating],
  ['a sign before SIRS is decided', {GUInfectionPresent: [0], stepTwoOutcome: 4}, evaluating],
])('infection: %s', (_, inputs, decision) => {
  expect(decideInfection(event(PLAIN, inputs))).toEqual(decision);
});

/**
 * Results of the first two steps, without which the severity isn't decided.
 */
const screened = {stepOneOutcome: 1, stepTwoOutcome: 4};
const noLabs = {labsUnavailable: true};
const [LOW, HIGH, VERY_HIGH] = [0, 1, 2];

describe.each([
  ['by hand', PLAIN],
  ['from the medical record', FED],
])('severity, answered %s', (_, typeId) => {
  /** As after the answers: first the flags, then the outcome. */
  const decide = (inputs: Inputs, custom = {}) => {
    const given = event(typeId, inputs, custom);
    // Computed flags are spread last, so they win over those a case passes in.
    return decideSeverity({...given, custom: {...given.custom, ...severityFlags(given).flags}});
  };
  // Outcome 12 is no severe sepsis, 7 is severe sepsis and 8 is shock. When labs are unavailable,
  // the blood pressure alone decides.
  test.each<[string, Inputs, object, number | null]>([
    ['low lactate', {HypotensionSevere: false, LactateSevere: LOW}, {}, 12],
    ['lactate of 2', {HypotensionSevere: false, LactateSevere: HIGH}, {}, 7],
    ['lactate of 4', {HypotensionSevere: false, LactateSevere: VERY_HIGH}, {}, 8],
    ['hypotension', {HypotensionSevere: true, LactateSevere: LOW}, {}, 7],
    ['a failing organ', {HypotensionSevere: false, LactateSevere: LOW, MentalSevere: true}, {}, 7],
    ['no labs, hypotension', {HypotensionSevere: true}, noLabs, 7],
    ['no labs, no sign', {HypotensionSevere: false}, noLabs, 12],
  ])('%s', (_case, inputs, custom, outcome) => {
    expect(decide({...screened, ...inputs}, custom)).toEqual({
      outcomes: [['stepThreeOutcome', outcome]],
      message: [2, ''],
    });
  });

  test('waits for blood pressure and lactate, and for the steps before', () => {
    // Hypotension would be enough for 7, but the lactate is missing, so even the stored 7 is taken
    // back.
    const half = {...screened, HypotensionSevere: true, stepThreeOutcome: 7};
    expect(decide(half)).toEqual({
      outcomes: [['stepThreeOutcome', null]],
      message: [2, 'SEPSIS EVALUATION IN PROGRESS'],
    });
    expect(isSeverityOpen(event(typeId, {...screened, LactateSevere: LOW}, noLabs))).toBe(true);
    // The second step has no result here, so nothing is written, not even null, and the severity
    // doesn't count as open.
    const early = {HypotensionSevere: true, LactateSevere: LOW, stepOneOutcome: 1};
    expect(decide(early)).toEqual({});
    expect([half, early].map((inputs) => isSeverityOpen(event(typeId, inputs)))).toEqual([true, false]);
  });

  // The third step stays at 7, and the shock is told by the fourth. Its stored 8 is written again
  // while a flag supports it, and becomes null once none does.
  test.each([
    [{persistentHypotension: true}, 8],
    [{remeasureLactate: VERY_HIGH}, 8],
    [{}, null],
  ])('a shock during treatment with %p', (custom, shock) => {
    const inputs = {...screened, HypotensionSevere: false, LactateSevere: HIGH, stepFourOutcome: 8};
    expect(decide(inputs, custom).outcomes).toEqual([
      ['stepThreeOutcome', 7],
      ['stepFourOutcome', shock],
    ]);
  });
});

const ZERO = '2024-03-05T10:00:00Z';
/**
 * Hours may be negative: `after(-20)` is 14:00 of the day before, and `after(3, 1)` is 13:00:01.
 */
const after = (hours: number, seconds = 0) =>
  new Date(new Date(ZERO).getTime() + (hours * 3600 + seconds) * 1000).toISOString();
const given = (time: string) => ({administered: true, administered_on: time});
/**
 * The keys are question ids. A case without fluids has to pass null, since undefined would bring
 * back the default, fluids given after one hour.
 */
const orders = (antibiotics: unknown, fluids: unknown = given(after(1))) => ({
  vitals: {4103: {LabDate: after(2)}, 4104: antibiotics, 4101: fluids},
});
const shock = {hypotension: true};
const complete = 'THREE HOUR BUNDLE COMPLETE';
const open = 'BUNDLE IN PROGRESS';

// The limit of three hours is inclusive: 3 h 0 s is in time and one second more is late. There is
// no lower limit. In shock, a weight together with the started bolus makes up for the missing
// fluid order.
test.each<[string, Inputs, object, boolean]>([
  ['at 3 h 0 s', {}, orders(given(after(3))), true],
  ['at 3 h 1 s', {}, orders(given(after(3, 1))), false],
  ['long before time zero', {}, orders(given(after(-20))), true],
  ['ordered and not given', {}, orders({administered: false, administered_on: after(1)}), false],
  ['no fluids', {}, orders(given(after(1)), null), false],
  ['shock, no weight', {}, {...shock, ...orders(given(after(1)), null)}, false],
  [
    'shock, weight and bolus',
    {PatientWeight: '70', FluidInitiated: true},
    {...shock, ...orders(given(after(1)), null)},
    true,
  ],
])('three-hour bundle of the medical record: %s', (_, inputs, custom, isComplete) => {
  const {outcomes, message} = decideThreeHourBundle(
    event(FED, {TimeZeroTimer: ZERO, IVFluidsCompleted: true, ...inputs}, custom),
  );
  // No outcome is stored beforehand, so an incomplete bundle has nothing to take back and the list
  // is empty.
  expect(outcomes).toEqual(isComplete ? [['threeHourBundleCompleteOutcome', 15]] : []);
  expect(message).toEqual([3, isComplete ? complete : open]);
});

const treated = {AdministerAntibioticsTreatment: true, IVFluidsInitiated: true};
// Cultures and antibiotics may be ticked under either of two names. Taking one back sets the
// stored 15 to null, while the message still tells of a six-hour bundle that holds. Without severe
// sepsis the treatment completes the bundle silently, and a 15 that is stored already isn't
// written again.
test.each<[string, Inputs, object, unknown[], string]>([
  ['all ticked', {...treated, BloodCulturesTreatment: true}, {}, [15], complete],
  [
    'what the severity step has',
    {ObtainCultures: true, AntobioticTherapy: true, IVFluidsInitiated: true},
    {},
    [15],
    complete,
  ],
  ['one taken back', {...treated, threeHourBundleCompleteOutcome: 15}, {}, [null], open],
  [
    'one taken back after the six-hour bundle',
    {...treated, threeHourBundleCompleteOutcome: 15, sixHourBundleCompleteOutcome: 16},
    {},
    [null],
    'SIX HOUR BUNDLE COMPLETE',
  ],
  ['no severe sepsis, treated', {stepThreeOutcome: 12}, {nonSevereSepsisCompleted: true}, [15], ''],
  [
    'no severe sepsis, treated before',
    {stepThreeOutcome: 12, threeHourBundleCompleteOutcome: 15},
    {nonSevereSepsisCompleted: true},
    [],
    '',
  ],
])('three-hour bundle by hand: %s', (_, inputs, custom, outcomes, message) => {
  const decision = decideThreeHourBundle(event(PLAIN, inputs, custom));
  expect(decision.outcomes).toEqual(outcomes.map((id) => ['threeHourBundleCompleteOutcome', id]));
  expect(decision.message).toEqual([3, message]);
});

/**
 * Both questions answered, with nothing that points to shock. Cases add to this or leave one out.
 */
const asked = {HypotensionDespiteTreatment: false, RemeasureLactateShockTreatment: LOW};
const veryHigh = {veryHighLactate: true};
const fluids = {IVFluidsCompleted: true};
describe.each([
  ['by hand', PLAIN],
  ['from the medical record', FED],
])('six-hour bundle, answered %s', (_, typeId) => {
  // A lactate has to be measured again only if it was high. Known shock needs the completed
  // fluids. Shock that shows in the new lactate, where 2 is very high, needs weight and bolus
  // besides the examination. With a very high first lactate one measurement is too few, and two
  // are enough.
  test.each<[string, Inputs, object, boolean]>([
    ['no shock', asked, {}, true],
    ['hypotension not asked', {RemeasureLactateShockTreatment: LOW}, {}, false],
    ['a low lactate, not measured again', {HypotensionDespiteTreatment: false}, {}, true],
    ['a high lactate, not measured again', {HypotensionDespiteTreatment: false}, {highLactate: true}, false],
    ['shock, fluids not asked', asked, shock, false],
    ['shock, fluids completed', {...asked, ...fluids}, shock, true],
    ['late shock without bolus', {...asked, RepeatExamTreatment: true}, {remeasureLactate: 2}, false],
    [
      'late shock with bolus and examination',
      {...asked, RepeatExamTreatment: true, PatientWeight: '70', FluidInitiated: true},
      {remeasureLactate: 2},
      true,
    ],
    ['one measurement', {...asked, ...fluids, MeasureCVPTreatment: true}, veryHigh, false],
    [
      'two measurements',
      {...asked, ...fluids, MeasureCVPTreatment: true, UltraSoundTreatment: true},
      veryHigh,
      true,
    ],
  ])('%s', (_case, inputs, custom, isComplete) => {
    expect(decideSixHourBundle(event(typeId, inputs, custom)).outcomes).toEqual(
      isComplete ? [['sixHourBundleCompleteOutcome', 16]] : [],
    );
  });
});

// Each case names the step, the stored messages by step, and the notes expected with their warning
// mark. Pending cells give a short text in place of the stored message, and only on the first
// step: the evaluation case has the same flag and doesn't mention them. Shock is announced when
// the fourth step found it after a 7, but not when the third step already had 8.
test.each<[string, number, Inputs, string[], boolean, [string, boolean][]]>([
  ['nothing yet', 0, {}, ['', '', '', ''], false, []],
  ['no SIRS', 0, {stepOneOutcome: 2}, [''], false, [['PATIENT DOES NOT HAVE SIRS', true]]],
  [
    'cells pending',
    0,
    {stepOneOutcome: 3},
    ['Patient may have SIRS. WBC results pending.'],
    true,
    [['1/3 SIRS - WBC PENDING', true]],
  ],
  [
    'an evaluation',
    1,
    {stepTwoOutcome: 4},
    ['', 'EVALUATION IN PROGRESS'],
    true,
    [['EVALUATION IN PROGRESS', false]],
  ],
  [
    'a late shock',
    3,
    {stepThreeOutcome: 7, stepFourOutcome: 8},
    ['', '', '', open],
    false,
    [
      ['PATIENT HAS SEPTIC SHOCK', true],
      [open, false],
    ],
  ],
  [
    'a shock that was known',
    3,
    {stepThreeOutcome: 8, stepFourOutcome: 8},
    ['', '', '', 'THREE AND SIX HOUR BUNDLES COMPLETE'],
    false,
    [['BUNDLES COMPLETE', false]],
  ],
])('the steps home says of %s', (_, step, inputs, stepMessages, wbcResultsPending, notes) => {
  const shown = stepNotes(event(PLAIN, inputs, {stepMessages, wbcResultsPending}), step);
  expect(shown.map(({text, isWarning}) => [text, isWarning])).toEqual(notes);
});

test('after an infection, a question without a name is asked like any other', () => {
  // The cast lets the name be missing, so the rule has to cope with undefined there.
  const question = {id: 9, type: 'boolean'} as QuestionDefinition;
  expect(asksAfterInfection(question, event(PLAIN, {}), [])).toBe(true);
});
