/*
 * Checks what an event comes to when its answers come from several phones that didn't know of each
 * other. One group of tests stores answers singly and then runs concluded over the result. Another
 * lets two copies grow from one common event in the same store and joins them through settle.
 * Answers are dispatched by the name of their question, mostly without a pathway's own handlers,
 * so flags, outcomes and ruled out answers have to come from the conclusions. The fake clock moves
 * on before each answer, which decides whose answer is the later one.
 */
import {sepsisProtocol} from '../../server/protocols/sepsis';
import {strokeProtocol} from '../../server/protocols/stroke';

import {Logger} from '@/core/logger';
import {hear} from '@/scenariomodel/events/lists';
import {againstFibrinolysis} from '@/scenariomodel/fibrinolysis';
import {getEventsOutcome} from '@/scenariomodel/outcomes';
import {answer} from '@/scenariomodel/scenario/answering';
import {setScenario} from '@/scenariomodel/scenario/load';
import {settle} from '@/scenariomodel/scenario/settle';
import {againstOrder} from '@/scenariomodel/strokeDrug';
import {createAppStore} from '@/shell/testing';

import {handleEvaluateSevSepAnser} from './sepsis/answering';

/**
 * The fake clock starts here, and advancing the timers moves Date along with it.
 */
const NOW = new Date('2024-03-05T16:00:00Z');
const [SEPSIS, STROKE, HEART_ATTACK] = [1, 2, 5];
/**
 * Common ground of the sepsis cases, which are spread from it and differ in what they add about an
 * infection and organ failure.
 */
const SIRS = {Temperature: true, HeartRate: true, RespirationRate: false, WBCcount: 2};

beforeEach(() => jest.useFakeTimers({now: NOW}));
afterEach(() => jest.useRealTimers());

/** Stores answers one after the other, as if no phone had known them all. */
function concluded(typeId: number, answers: Record<string, unknown>) {
  // A new store for each case, so no answer or protocol is carried over. The protocols have to be
  // set before the event is created, because its questions are looked up right afterwards.
  const {operations, dispatch, getState} = createAppStore();
  operations.setSepsisMetadata(sepsisProtocol);
  operations.setStrokeMetadata(strokeProtocol);
  operations.create({typeId, ownerId: 7});
  const questions = getState().scenario.steps.flatMap((step) => step.questions);
  // Object.entries keeps the order in which the names are written, so the order in a case is the
  // order of entry. The first two cases differ in nothing else: "none" before the infection, and
  // after it.
  for (const [name, value] of Object.entries(answers)) {
    // Without this step all answers would carry the same time, and none would be the later one.
    jest.advanceTimersByTime(1000);
    dispatch(
      answer(
        questions.find((question) => question.name === name)!,
        value,
      ),
    );
  }
  // Works on the event as stored and returns the result without storing it.
  const event = operations.concluded(getState().scenario);
  // An answer that was ruled out is null, while a "no" is still a record. HypotensionSevere: false
  // therefore counts as kept.
  const isAnswered = (name: string) => Boolean(event.answers[questions.find((one) => one.name === name)!.id]);
  return {text: getEventsOutcome(event), kept: Object.keys(answers).filter(isAnswered)};
}

// Each case gives the type, the expected text, the answers in order of entry and, where a rule
// takes one back, the name of that answer. "None of these" is such an answer once a sign has been
// ticked, whichever came first.
test.each([
  [
    SEPSIS,
    'PATIENT HAS SEPSIS',
    {...SIRS, NoneOfThesePresent: true, GIInfectionPresent: [0]},
    'NoneOfThesePresent',
  ],
  [
    SEPSIS,
    'PATIENT HAS SEPSIS',
    {...SIRS, GIInfectionPresent: [0], NoneOfThesePresent: true},
    'NoneOfThesePresent',
  ],
  [SEPSIS, 'PATIENT HAS NON-INFECTIOUS SIRS', {...SIRS, NoneOfThesePresent: true}],
  [
    SEPSIS,
    'PATIENT HAS SEVERE SEPSIS',
    {
      ...{...SIRS, GIInfectionPresent: [0], HypotensionSevere: false, LactateSevere: 0},
      ...{PlateletSevere: true, NonePresentSevere: true},
    },
    'NonePresentSevere',
  ],
  [
    SEPSIS,
    'PATIENT HAS SEPTIC SHOCK',
    {...SIRS, GIInfectionPresent: [0], HypotensionSevere: false, LactateSevere: 2},
  ],
  [STROKE, 'PATIENT IS NOT AN IV TPA CANDIDATE', {LastKnownNormal: false, CBC: true}],
  [STROKE, 'CONSIDER IV TPA', {LastKnownNormal: false, IVTPAOrdered: true}],
  [HEART_ATTACK, 'STEMI-PCI ONLY', {'PCI Capable': true, ECGSTElevation: true}],
  [
    HEART_ATTACK,
    'STEMI-FIBRONLYTIC THERAPY INITIATED',
    {FibrInitiated: true, 'PCI Capable': true, ECGSTElevation: true},
  ],
  [
    HEART_ATTACK,
    'NO SYMPTOMS',
    {TypicalSymptoms: [0], CardiacChestPain: false, OtherSymptoms: [7]},
    'TypicalSymptoms',
  ],
])(
  'the answers of two phones to an event of type %i come to "%s"',
  (typeId, text, answers, ruledOut = '') => {
    // Without a fourth value ruledOut is '', which equals no name, so every answer has to be kept.
    // This catches a rule that clears too much as well as one that clears too little.
    expect(concluded(typeId, answers)).toEqual({
      text,
      kept: Object.keys(answers).filter((name) => name !== ruledOut),
    });
  },
);

/** Each phone starts with the same event, and enters its own. Gives the event as the first one then joins it. */
function joinedFrom(typeId: number, common: Entered[], first: Entered[], second: Entered[]) {
  // One store plays both phones in turn. The user is set because answers and outcomes are recorded
  // in a user's name.
  const {operations, dispatch, getState} = createAppStore();
  operations.setUserInfo(7, 'Ann', 'Lee', '', 'RN');
  operations.setSepsisMetadata(sepsisProtocol);
  operations.setStrokeMetadata(strokeProtocol);
  operations.create({typeId, ownerId: 7});
  const questions = getState().scenario.steps.flatMap((step) => step.questions);
  const questionOf = (name: string) => questions.find((question) => question.name === name)!;
  const enter = (entered: Entered[]) => {
    for (const [name, value] of entered) {
      jest.advanceTimersByTime(1000);
      dispatch(answer(questionOf(name), value));
    }
    return getState().scenario;
  };
  const before = enter(common);
  // Each phone starts again from the common event, so the second knows nothing of the first. The
  // clock isn't set back: whatever the second phone enters is later than all that the first one
  // did.
  const [here, there] = [first, second].map((entered) => {
    dispatch(hear(before.patient_scenario_id, {is: 'shown', event: before}));
    dispatch(setScenario(before));
    return enter(entered);
  });
  // The common event has to be in place again before the join, as what it held tells an item that
  // one phone unticked from one that the other added. The first phone's copy is then the open
  // event, and the second's goes to settle.
  dispatch(hear(before.patient_scenario_id, {is: 'shown', event: before}));
  dispatch(setScenario(here!));
  const event = dispatch(settle({scenario: there} as never));
  return {event, recordOf: (name: string) => event.answers[questionOf(name).id]};
}
/**
 * Pairs instead of an object, so that a phone's entries can be put together as lists and may be
 * empty.
 */
type Entered = [name: string, value: unknown];

// The three lists are what both had, what the first phone made of it and what the second did. For
// "one unticked, one added", [0] became [] here and [0, 1] there: 0 was removed, 1 is new, and [1]
// is left. Where [0, 1] became [0] and [1], each phone removed what the other kept, so no answer
// is left. In the joined lists the later phone's items come first, as in [1, 0], and a typed name
// has the index -1.
test.each<[what: string, typeId: number, name: string, lists: unknown[][], joined: object | null]>([
  [
    'a contraindication stands beside "none"',
    STROKE,
    'ExclusionCriteria',
    [[], [0], [2]],
    {selectedIndexes: [0], answer: false},
  ],
  ['contraindications of both', STROKE, 'ExclusionCriteria', [[], [0], [1]], {selectedIndexes: [1, 0]}],
  [
    'one unticked, one added',
    STROKE,
    'ExclusionCriteria',
    [[0], [], [0, 1]],
    {selectedIndexes: [1], answer: false},
  ],
  ['each has unticked one', STROKE, 'ExclusionCriteria', [[0, 1], [0], [1]], null],
  [
    'what is required, half on each',
    STROKE,
    'InclusionCriteria',
    [[], [0], [1]],
    {selectedIndexes: [1, 0], answer: true},
  ],
  [
    'an additional criterion',
    STROKE,
    'RealtiveExclusionCriteria',
    [[], [3], [2]],
    {selectedIndexes: [3], answer: false},
  ],
  [
    'people who were called',
    STROKE,
    'NeurologistConsult',
    [[0], [0, 'Dr. Ash'], [0, 'Dr. Elm']],
    {selectedIndexes: [0, -1, -1], names: ['Other', 'Dr. Elm', 'Dr. Ash']},
  ],
  ['signs of an infection', SEPSIS, 'GIInfectionPresent', [[], [0], [1]], {selectedIndexes: [1, 0]}],
  ['symptoms beside "none"', HEART_ATTACK, 'OtherSymptoms', [[], [1], [7]], {selectedIndexes: [1]}],
  ['instability beside "none"', HEART_ATTACK, 'Step3Checklist', [[], [3], [5]], {selectedIndexes: [3]}],
  ['risk factors beside "none"', HEART_ATTACK, 'RiskFactorsModal', [[], [6], [7]], {selectedIndexes: [6]}],
  [
    'reasons of a no',
    SEPSIS,
    'IVFluidsCompleted',
    [[0], [0, 1], [2]],
    {answer: false, selectedIndexes: [2, 1]},
  ],
  [
    'a yes after a no with reasons',
    SEPSIS,
    'IVFluidsCompleted',
    [[], [1], true as never],
    {answer: true, selectedIndexes: []},
  ],
])('of lists that two phones have ticked, both count: %s', (_, typeId, name, lists, joined) => {
  // The common list is entered as an answer too, even when it is empty.
  const [common, first, second] = lists.map((value): Entered[] => [[name, value]]) as [
    Entered[],
    Entered[],
    Entered[],
  ];
  const {recordOf} = joinedFrom(typeId, common, first, second);
  // toMatchObject compares only the fields that a case names, but arrays in full, including their
  // order. It takes no null, hence the second branch.
  if (joined) expect(recordOf(name)).toMatchObject(joined);
  else expect(recordOf(name)).toBeNull();
});

// The first phone ticks a contraindication, the second ticks "none" and orders the drug. The order
// must stand after the join, and the contraindication must still be named against it.
test.each<[typeId: number, text: string, against: string, first: Entered[], second: Entered[]]>([
  [
    STROKE,
    'CONSIDER IV TPA',
    'Exclusion Criteria: Intracranial hemorrhage',
    [['ExclusionCriteria', [0]]],
    [
      ['ExclusionCriteria', [2]],
      ['IVTPAOrdered', true],
    ],
  ],
  [
    HEART_ATTACK,
    'STEMI-FIBRONLYTIC THERAPY INITIATED',
    'Any prior intracranial hemorrhage',
    [['ExclusionCriteria', [0]]],
    [
      ['ExclusionCriteria', [7]],
      ['FibrInitiated', true],
    ],
  ],
])('what one phone has ticked speaks against the drug that the other one orders', (...given) => {
  const [typeId, text, against, first, second] = given;
  // Both copies of the heart attack share an ECG with ST elevation, which the expected STEMI
  // outcome builds on.
  const common: Entered[] = typeId === HEART_ATTACK ? [['ECGSTElevation', true]] : [];
  const {event} = joinedFrom(typeId, common, first, second);
  expect(getEventsOutcome(event)).toBe(text);
  expect(typeId === STROKE ? againstOrder(event) : againstFibrinolysis(event)).toContain(against);
});

test('two copies that are joined leave a decision on the drug as it was made, whatever the scale says', () => {
  const {operations, getState} = createAppStore();
  operations.setStrokeMetadata(strokeProtocol);
  operations.create({typeId: STROKE, ownerId: 7});
  // An hour before the fake clock. toBe asks for this very record, so one that was written anew
  // with the same id would fail.
  const decision = {id: 10, time: '2024-03-05T15:00:00Z'};
  const event = {...getState().scenario, answers: {stepFourOutcome: decision}};
  expect(operations.concluded(event).answers.stepFourOutcome).toBe(decision);
});

// Each copy knows of one pending value only, so neither could have set both flags. They have to be
// worked out from the joined answers.
test('laboratory values that one phone each has entered as pending are both flagged', () => {
  const {event} = joinedFrom(STROKE, [], [['PlateletCount', 2]], [['INR', 2]]);
  expect(event.custom).toMatchObject({plateletWarning: true, inrWarning: true, relativeWarning: false});
});

test('a pressure that two phones have answered differently is treated as the later answer says', () => {
  const {operations, dispatch, getState} = createAppStore();
  const event = () => getState().scenario;
  operations.setUserInfo(7, 'Ann', 'Lee', '', 'RN');
  operations.setSepsisMetadata(sepsisProtocol);
  operations.create({typeId: SEPSIS, ownerId: 7});
  const before = event();
  const question = before.steps[2]!.questions.find(({name}) => name === 'HypotensionSevere')!;
  // The pathway's handler is used here, so each copy carries its own hypotension flag besides the
  // answer. The order is the reverse of joinedFrom: the copy from elsewhere is answered first, and
  // the later one simply stays open for settle.
  const [there, here] = [true, false].map((value) => {
    jest.advanceTimersByTime(1000);
    dispatch(hear(before.patient_scenario_id, {is: 'shown', event: before}));
    dispatch(setScenario(before));
    dispatch(handleEvaluateSevSepAnser([{question, value}]));
    return event();
  });
  const joined = dispatch(settle({scenario: there} as never));
  expect(joined.answers[question.id]).toEqual(here!.answers[question.id]);
  // The flag has to follow the answer that won. The earlier copy's "yes" must not leave its
  // treatment behind.
  expect(joined.custom.hypotension).toBe(false);
});

test.each([SEPSIS, STROKE, HEART_ATTACK])(
  'an event of type %i opens even if its protocol can not be read',
  (typeId) => {
    const logged = jest.spyOn(Logger, 'logError').mockReturnValue(undefined);
    const {operations, getState} = createAppStore();
    operations.create({typeId, ownerId: 7});
    // One step without questions: the list isn't empty, so concluded doesn't fetch the protocol,
    // and the rules fail on the step itself.
    const event = {...getState().scenario, steps: [{text: ''}] as never};
    // The same object comes back, with nothing half decided. The first rule that throws ends the
    // run, hence a single entry in the log.
    expect(operations.concluded(event)).toBe(event);
    expect(logged).toHaveBeenCalledTimes(1);
    logged.mockRestore();
  },
);
