/*
 * Checks the rules for the clot-dissolving drug against the real stroke protocol of the server, so
 * a renamed or reordered question there can fail these tests. The helper event() turns readable
 * inputs into stored answers, and most tables spread small changes over one complete, eligible
 * patient. From there they follow the path of the screens: what is asked, what is complete, which
 * flags and warnings arise, and where the decision leads.
 */
import {strokeProtocol} from '../../../server/protocols/stroke';

import {getQuestionComponentAnswer} from '@/questiontypes/operations';
import type {QuestionDefinition} from '@/scenariomodel/types';

import {
  afterEligibility,
  afterOptions,
  areOptionsComplete,
  asksForEligibility,
  asksInFirstStep,
  flagsOfAnswer,
  isEligibilityComplete,
  reopensDecision,
  thirdHourNote,
  timeWarning,
  treatmentNote,
  type StrokeEvent,
} from './rules';

const {steps} = strokeProtocol;
const questions = steps.flatMap((step) => step.questions);
/**
 * The first question of that name in any step is taken. An unknown name gives undefined despite
 * the assertion and fails where its id is read.
 */
const named = (name: string): QuestionDefinition => questions.find((question) => question.name === name)!;

type Inputs = Record<string, unknown>;

/** An event in which this was entered, by the names of the questions; outcomes by their numbers. */
function event(inputs: Inputs = {}, custom: object = {}): StrokeEvent {
  // Outcomes are stored under their own name as an object with an id, answers under the id of
  // their question. A null is kept as it is, so that a case can wipe an answer of the eligible
  // patient: LastKnownNormal: null counts as not asked.
  const answers = Object.entries(inputs).map(([name, value]) =>
    name.endsWith('Outcome')
      ? [name, {id: value}]
      : [named(name).id, value === null ? value : getQuestionComponentAnswer(named(name), value)],
  );
  return {steps, custom, answers: Object.fromEntries(answers)};
}

/**
 * Counted from here, the third hour is over at 19:00 and the window of 4.5 hours at 20:30.
 */
const TIME = '2024-03-05T16:00:00Z';
const NONE = [2]; // "None of the above" of each list
/**
 * Every deciding question is answered in favour of the drug, and 3 + 2 points reach exactly the 5
 * from which a patient is a candidate. Lowering PreArm to 1 gives 4 and tips the result to
 * "consider".
 */
const eligible: Inputs = {
  LastKnownNormal: TIME,
  PreConsciousness: 3,
  PreArm: 2,
  StrokeLastedLessThan: true,
  StrokeLastedBetween: false,
  InclusionCriteria: [0, 1],
  ExclusionCriteria: NONE,
  RealtiveExclusionCriteria: NONE,
};

/**
 * The team is told only if the stored outcome is neither 10 nor 11, so cases with an earlier
 * candidate override tellsTeam.
 */
const candidate = {opens: 'IVTPAcandidate', outcome: 10, tellsTeam: true};
const consider = {opens: 'IVTPAconsider', outcome: 11, tellsTeam: true};
/**
 * An exclusion returns before the team is considered, hence no tellsTeam here.
 */
const excluded = {opens: 'NonIVTPA', outcome: 9};
const waits = {opens: 'StrokeSteps', waits: true};
// The rows also fix the order of the checks. Time that is over comes first and records no outcome,
// an exclusion comes next and records 9, and only then is the last normal time required, so an
// excluded patient doesn't wait for it. An order for the drug skips the first two checks and
// leaves the choice to the points.
test.each<[string, Inputs, object, object]>([
  ['5 points', {}, {}, candidate],
  ['4 points', {PreArm: 1}, {}, consider],
  ['relative exclusions', {RealtiveExclusionCriteria: [0]}, {}, candidate],
  ['a candidate from before', {stepFourOutcome: 11}, {}, {...candidate, tellsTeam: false}],
  ['a candidate of fewer points', {stepFourOutcome: 10, PreArm: 1}, {}, {...consider, tellsTeam: false}],
  ['an exclusion that was corrected', {stepFourOutcome: 9}, {}, candidate],
  ['a stroke that lasted longer', {StrokeLastedLessThan: false}, {}, excluded],
  ['one inclusion criterion missing', {InclusionCriteria: [0]}, {}, excluded],
  ['an exclusion criterion', {ExclusionCriteria: [1]}, {}, excluded],
  ['an exclusion, the drug ordered', {ExclusionCriteria: [1]}, {tpaOrdered: true}, candidate],
  ['the time over', {stepOneOutcome: 9}, {}, {opens: 'NonIVTPA'}],
  ['the time over, the drug ordered', {stepOneOutcome: 9}, {tpaOrdered: true}, candidate],
  ['last normal not asked', {LastKnownNormal: null}, {}, waits],
  ['last normal yes, without its time', {LastKnownNormal: true}, {}, waits],
  ['an exclusion, and no last normal', {LastKnownNormal: null, ExclusionCriteria: [0]}, {}, excluded],
])('eligibility with %s', (_, inputs, custom, decision) => {
  expect(afterEligibility(event({...eligible, ...inputs}, custom))).toEqual(decision);
});

test('the first option of the scale counts with its points', () => {
  const scored = named('PreGaze');
  // Option 0 gets a point of its own here, to show that an answer with index 0 isn't taken for a
  // missing one.
  const withPoint = {...scored, options: [{text: 'Normal', score: 1}]};
  const {answers, custom} = event({...eligible, PreArm: 1, PreGaze: 0});
  // The steps are copied because the protocol is shared by all tests; changing the question in
  // place would alter the scores of the others.
  const changed = steps.map((step) => ({
    ...step,
    questions: step.questions.map((question) => (question === scored ? withPoint : question)),
  }));
  // 3 + 1 + 1 makes 5, so the outcome is 10. Were the option with index 0 skipped, 4 points would
  // give 11.
  expect(afterEligibility({answers, custom, steps: changed}).outcome).toBe(10);
});

// These events start empty, without the eligible patient, since only laboratory values, the time
// and an order matter here. INR: 2 is a result that is still pending, and it doesn't speak against
// the drug.
test.each<[string, Inputs, object, object]>([
  ['fine results', {PlateletCount: 0, INR: 2}, {}, {opens: 'IVTPA'}],
  ['a warning', {PlateletCount: 0, INR: 1}, {}, excluded],
  ['a warning, the drug ordered', {PlateletCount: 1, INR: 0}, {tpaOrdered: true}, {opens: 'IVTPA'}],
  ['the time over', {PlateletCount: 1, INR: 0, stepOneOutcome: 9}, {}, {opens: 'NonIVTPA'}],
])('treatment options with %s', (_, inputs, custom, decision) => {
  expect(afterOptions(event(inputs, custom))).toEqual(decision);
});

/**
 * The questions of all steps are filtered in the order of the protocol, so the lists expected
 * below depend on that order too.
 */
const shown = (given: StrokeEvent, asks: typeof asksInFirstStep) =>
  questions.filter((question) => asks(question, given)).map(({name}) => name);

test('other symptoms are asked after three times no', () => {
  const no = {FacialDroop: false, ArmDrift: false};
  const asked = (inputs: Inputs) => shown(event(inputs), asksInFirstStep).includes('OtherSymptoms');
  // The first case leaves the third symptom unanswered, which isn't a no; one yes is enough to
  // hide the question as well.
  expect([no, {...no, AbnormalSpeech: true}, {...no, AbnormalSpeech: false}].map(asked)).toEqual([
    false,
    false,
    true,
  ]);
});

test('what eligibility asks, and when it has all it needs', () => {
  const always = [
    'StrokeLastedLessThan',
    'InclusionCriteria',
    'ExclusionCriteria',
    'RealtiveExclusionCriteria',
    'NeurologistConsult',
  ];
  // A no to the whole window hides the follow-up question on 3 to 4.5 hours, and without the flag
  // no other diagnosis is asked.
  expect(shown(event({StrokeLastedLessThan: false}), asksForEligibility)).toEqual(always);
  const more = shown(event({StrokeLastedLessThan: true}, {ischemicFreeText: true}), asksForEligibility);
  expect(more.filter((name) => !always.includes(name))).toEqual([
    'StrokeLastedBetween',
    'AlternateDiagnosis',
  ]);

  const complete = (inputs: Inputs) => isEligibilityComplete(event({...eligible, ...inputs}));
  expect(complete({})).toBe(true);
  // The missing follow-up answer holds nothing up here, because the no before it means that it
  // isn't asked.
  expect(complete({StrokeLastedBetween: null, StrokeLastedLessThan: false})).toBe(true);
  // An emptied list of criteria is no answer, unlike "None of the above".
  expect(complete({RealtiveExclusionCriteria: []})).toBe(false);
});

test('a hospital may ask more on eligibility: it is shown and awaited, notes aren’t; the outcome rests on neither', () => {
  const more = {id: 5901, name: 'CodeStatus', type: 'boolean', text: 'DNR?', PageIndex: 1};
  const note = {id: 5902, name: 'FreeTextStepFour', type: 'FreeText', PageIndex: 1};
  const given = event({...eligible, stepFourOutcome: 10});
  // Place 3 is the treatment step, and PageIndex 1 puts both added questions on its eligibility
  // page.
  const asking = {
    ...given,
    steps: steps.map((step, place) =>
      place === 3 ? {...step, questions: [...step.questions, more, note]} : step,
    ),
  };
  expect([more, note].map((question) => asksForEligibility(question, asking))).toEqual([true, false]);
  expect(isEligibilityComplete(asking)).toBe(false);
  // The answer is entered by id, because event() knows only questions of the protocol. A no is
  // enough: completeness asks whether there is an answer, not which.
  const answered = {...asking, answers: {...asking.answers, 5901: {answer: false}}};
  expect(isEligibilityComplete(answered)).toBe(true);
  expect(afterEligibility(answered).outcome).toBe(10);
  // The added question isn't among the deciding ones, so it can't reopen the decision. Nor does
  // its missing answer count when a deciding criterion is changed.
  expect(
    [more, named('ExclusionCriteria')].map((question) => reopensDecision(question, [2], asking)),
  ).toEqual([false, false]);
});

// The third hour is inclusive: 19:00:00 warns, one second earlier doesn't. The later rows each
// take away one condition: the follow-up must be asked, the drug not ordered and the patient not
// yet ruled out by time.
test.each<[string, Inputs, string, object, boolean]>([
  ['no before the third hour', {}, '18:59:59', {}, false],
  ['no from the third hour on', {}, '19:00:00', {}, true],
  ['yes', {StrokeLastedBetween: true}, '19:00:00', {}, false],
  ['no, the drug ordered', {}, '19:00:00', {tpaOrdered: true}, false],
  ['no to the whole window', {StrokeLastedLessThan: false}, '19:00:00', {}, false],
  ['no, too late for the drug', {stepOneOutcome: 9}, '20:31:00', {}, false],
])('between 3 and 4.5 hours? %s', (_, inputs, clock, custom, warns) => {
  const given = event({...eligible, ...inputs}, custom);
  const now = new Date(`2024-03-05T${clock}Z`);
  const warning = 'This contradicts the last known normal time.';
  // The follow-up borrows its warning from the question before it in the protocol.
  expect(timeWarning(named('StrokeLastedBetween'), given, now)).toBe(warns ? warning : undefined);
  expect(thirdHourNote(given, now)).toBe(warns ? `Between 3 and 4.5 hours? No.\n${warning}` : '');
});

// The event holds the answers from before the input. That is why the last open answer still leaves
// the decision open, while changing one of a complete set doesn't. The value -1 and an empty list
// take an answer back and open it again, but only for questions on which the decision rests.
test.each<[string, Inputs, string, unknown, boolean]>([
  ['the last open option', {PlateletCount: 0}, 'INR', 0, true],
  ['a changed option', {PlateletCount: 0, INR: 0}, 'INR', 1, false],
  ['an option taken back', {PlateletCount: 0, INR: 0}, 'INR', -1, true],
  ['a criterion', eligible, 'ExclusionCriteria', [0], false],
  ['the last open criterion', {...eligible, InclusionCriteria: null}, 'ExclusionCriteria', [2], true],
  ['criteria taken back', eligible, 'ExclusionCriteria', [], true],
  ['a consult', eligible, 'NeurologistConsult', [0], false],
  ['a consult taken back', eligible, 'NeurologistConsult', [], false],
  ['another diagnosis', eligible, 'AlternateDiagnosis', 'Migraine', false],
])('%s: whether the decision is open again', (_, inputs, name, value, isOpen) => {
  expect(reopensDecision(named(name), value, event(inputs))).toBe(isOpen);
});

const CONTRADICTS = 'showTimeContradictWarning';
const LATE_OPTIONS = 'showAdditionalRelativeOptions';
// The first flag is set when the answer equals "too late": a no while the time isn't over, or a
// yes once outcome 9 is stored. The late options need a yes to both questions, whichever is
// answered last. Laboratory values warn from option 2 on, so 1 gives false and 2 gives true.
test.each<[string, unknown, Inputs, object]>([
  ['StrokeLastedLessThan', true, {}, {[CONTRADICTS]: false, [LATE_OPTIONS]: false}],
  ['StrokeLastedLessThan', false, {}, {[CONTRADICTS]: true, [LATE_OPTIONS]: false}],
  ['StrokeLastedLessThan', true, {stepOneOutcome: 9}, {[CONTRADICTS]: true, [LATE_OPTIONS]: false}],
  ['StrokeLastedLessThan', false, {stepOneOutcome: 9}, {[CONTRADICTS]: false, [LATE_OPTIONS]: false}],
  ['StrokeLastedLessThan', true, {StrokeLastedBetween: true}, {[CONTRADICTS]: false, [LATE_OPTIONS]: true}],
  ['StrokeLastedBetween', true, {}, {[LATE_OPTIONS]: true}],
  ['InclusionCriteria', [1, 0], {}, {ischemicFreeText: false}],
  ['InclusionCriteria', [1], {}, {ischemicFreeText: true}],
  ['InclusionCriteria', [], {}, {ischemicFreeText: true}],
  ['ExclusionCriteria', [0], {}, {}],
  ['RealtiveExclusionCriteria', [0], {}, {relativeWarning: true}],
  ['RealtiveExclusionCriteria', NONE, {}, {relativeWarning: false}],
  ['RealtiveExclusionCriteria', [], {}, {relativeWarning: false}],
  ['PlateletCount', 1, {}, {plateletWarning: false}],
  ['INR', 2, {}, {inrWarning: true}],
])('%s answered with %j after %j', (name, value, inputs, flags) => {
  expect(flagsOfAnswer(named(name), value, event(inputs))).toEqual(flags);
});

// The warning is worked out from the stored answer and the first step's outcome; the row with the
// flag set to true shows that the flag has no say. An unanswered question contradicts nothing, and
// after an order outcome 9 no longer makes a yes wrong.
test.each<[boolean | null, Inputs, object, boolean]>([
  [null, {}, {}, false],
  [true, {}, {}, false],
  [false, {}, {}, true],
  [true, {stepOneOutcome: 9}, {}, true],
  [false, {stepOneOutcome: 9}, {[CONTRADICTS]: true}, false],
  [true, {stepOneOutcome: 9}, {tpaOrdered: true}, false],
])('"less than 4.5 hours" answered with %j contradicts %j, %j: %s', (answer, inputs, custom, isWrong) => {
  const question = named('StrokeLastedLessThan');
  const warning = timeWarning(
    question,
    event({StrokeLastedLessThan: answer, ...inputs}, custom),
    new Date(TIME),
  );
  expect(warning).toBe(isWrong ? question.warningText : undefined);
});

test('the options wait for every laboratory value', () => {
  // Option 2 means that the value is pending, yet it counts as answered. Only the INR without any
  // answer holds the options up.
  expect(areOptionsComplete(event({PlateletCount: 2}))).toBe(false);
  expect(areOptionsComplete(event({PlateletCount: 2, INR: 2}))).toBe(true);
});

// The outcome of the first step outranks that of the treatment step, and both outrank the stored
// message. A stored "waiting" is replaced once the last normal time is known; a yes without its
// time doesn't suffice.
test.each<[Inputs, string, string, boolean]>([
  [{stepOneOutcome: 9, stepFourOutcome: 10}, '', 'NOT AN IV TPA CANDIDATE', true],
  [{stepFourOutcome: 11}, 'Treatment in progress', 'CONSIDER IV TPA', true],
  [{}, 'Treatment in progress', 'TREATMENT IN PROGRESS', false],
  [{}, 'Waiting on Last Known Normal', 'WAITING ON LAST KNOWN NORMAL', true],
  [{LastKnownNormal: true}, 'Waiting on Last Known Normal', 'WAITING ON LAST KNOWN NORMAL', true],
  [{LastKnownNormal: TIME}, 'Waiting on Last Known Normal', 'TREATMENT IN PROGRESS', false],
  [{}, '', '', false],
])('with %j and "%s" the list of steps says "%s"', (inputs, treatmentMessage, text, isWarning) => {
  expect(treatmentNote(event(inputs, {treatmentMessage}))).toEqual({text, isWarning});
});
