/*
 * Renders sepsis pages against a full app store and checks what staff see, which dialogs open and
 * where buttons lead. `open` signs Ann in, puts an event into the store, adds a patient record if
 * one is given, and shows the page. The tests then read the page text, press rows or buttons, and
 * look at the state or at the collected routes. Most cases come in pairs that differ in one fact,
 * such as a patient with or without a record.
 */
import {Provider} from 'react-redux';

import {sepsisProtocol} from '../../../server/protocols/sepsis';

import {cancelDialogs, openDialogs} from '@/platform/dialogs';
import {SepsisEmrProtocol} from '@/protocols/sepsisEmr';
import {emptyPatient, startScenario} from '@/scenariomodel/scenario/state';
import type {ScenarioAnswers} from '@/scenariomodel/types';
import {createAppStore} from '@/shell/testing';
import {pageText, press, pressTestId, show} from '@/ui/testPage';

import type {PathwayPage} from '../StepScreen';
import {SepsisSteps} from './SepsisSteps';
import {severityPages} from './severityPages';
import {treatmentPages} from './treatmentPages';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

/**
 * `open` compares with PLAIN alone, so any other `typeId` gets the EMR protocol.
 */
const [PLAIN, FED] = [1, 6];
const ANN = 7;

/**
 * `answers` and `ownerId` are not picked out by `open`; they travel in its rest parameter and land
 * directly on the event.
 */
interface Given {
  typeId: number;
  emr_patient_id?: string;
  custom?: object;
  answers?: ScenarioAnswers;
  ownerId?: number;
  record?: object;
  isLoading?: boolean;
}

/** Shows a page of an event as Ann sees it. */
function open(Page: PathwayPage, {typeId, emr_patient_id = '', custom, record, isLoading, ...event}: Given) {
  const routes: string[] = [];
  const app = createAppStore((route) => routes.push(route));
  app.operations.setUserInfo(ANN, 'Ann', 'Lee', '', 'RN');
  app.operations.setUserLoggedIn(true);
  const protocol = typeId === PLAIN ? sepsisProtocol : SepsisEmrProtocol;
  // `event` is spread last so that a test can replace a default: `ownerId: 9` makes the event a
  // colleague's, and leaving it out makes it Ann's own.
  const fields = {patient_scenario_id: 'a', status: 'active', ownerId: ANN, steps: protocol.steps, ...event};
  const patient = {...emptyPatient, emr_patient_id};
  // Flags of the test win over those the protocol starts with.
  const flags = {...protocol.custom, ...custom};
  app.dispatch({
    type: 'SET_SCENARIO',
    payload: {...startScenario, ...fields, typeId, patient, custom: flags},
  });
  // An empty object is truthy, so `record: {}` stands for a record that was read, while leaving it
  // out stores none.
  if (record) app.operations.setFullPatient(record);
  app.operations.setLoadingPatient(Boolean(isLoading));
  show(
    <Provider store={app.store as never}>
      <Page />
    </Provider>,
  );
  return {...app, routes};
}
// Replaces the page with nothing, so that no page stays mounted into the next test.
afterEach(() => show(null));

test.each([
  ['an event without the record', PLAIN, 'SixHourBundle', ''],
  ['a patient of the record', FED, 'SixHourBundleEMR', '70001'],
  ['a patient who was typed by hand', FED, 'SixHourBundleEMR', ''],
] as const)('the vasopressors stand under their heading: %s', (_, typeId, name, emr_patient_id) => {
  open(treatmentPages[name], {typeId, emr_patient_id, custom: {persistentHypotension: true}, record: {}});
  // Only white space may stand between the two texts, so a heading above some other question fails
  // here.
  expect(pageText()).toMatch(/Vasopressors Initiated\s*Norepinephrine is first line/);
});

// In the last case Ann's phone holds no record either, yet nothing is ticked by hand: the owner,
// 9, is someone else.
test.each<[string, Partial<Given>, boolean]>([
  ['who was typed by hand', {}, true],
  ['whose record nobody can read', {emr_patient_id: '70007'}, true],
  ['whose record is being read', {emr_patient_id: '70001', isLoading: true}, false],
  ['whose record was read', {emr_patient_id: '70001', record: {}}, false],
  ['whose record the phone of a colleague reads', {emr_patient_id: '70001', ownerId: 9}, false],
])('the treatment of a patient %s', async (_, given, isTicked) => {
  const {getState} = open(treatmentPages.ThreeHourBundleEMR, {typeId: FED, ...given});
  expect(pageText().includes('Not Ordered')).toBe(!isTicked);
  if (!isTicked) return;
  // Each press is awaited, so the next one meets a store that already holds the answer before it.
  for (const id of [4103, 4104, 4101]) await pressTestId(`question-${id}-0`);
  expect(getState().scenario.answers.threeHourBundleCompleteOutcome?.id).toBe(15);
});

test.each([
  ['of an evaluated sepsis', {3102: {id: 3102, answer: false}}, 'PATIENT HAS SEVERE SEPSIS'],
  ['that nobody has evaluated', {}, ''],
])('the list of steps takes first results %s', (_, given, shown) => {
  // Both cases get the same result; they differ only in whether 3102 has an answer.
  const record = {
    labs: [{InternalAnalyteID: 6, Value: '2.4', LabDate: '2024-03-05T10:00:00Z'}],
  };
  const answers = {stepOneOutcome: {id: 1}, stepTwoOutcome: {id: 4}, ...given};
  open(SepsisSteps as PathwayPage, {typeId: FED, emr_patient_id: '70001', answers, record});
  // The `|$` alternative matches the empty end of the text, so a missing phrase gives '' and not
  // null.
  expect(pageText().match(/PATIENT HAS SEVERE SEPSIS|$/)?.[0]).toBe(shown);
});

test.each([
  ['the list of steps', SepsisSteps as PathwayPage],
  ['the treatment of three hours', treatmentPages.ThreeHourBundleEMR],
  ['the treatment of a shock', treatmentPages.SixHourSepticShockEMR],
])('%s asks about a pressure that is worse', (_, Page) => {
  // A dialog left by the case before would make the list below longer, and the match demands
  // exactly one.
  cancelDialogs();
  const answers = {3102: {id: 3102, answer: false, time: '2024-03-05T10:00:00Z'}};
  const record = {vitals: [{vitals_type_id: 5, reading: '78/40', read_at: '2024-03-05T11:00:00Z'}]};
  // The reading already used is 132/70 from 10:00. The record holds 78/40 from 11:00, which is
  // both later and lower, so the page has to ask.
  const custom = {
    vitals: {3102: {vitals_type_id: 5, reading: '132/70', read_at: '2024-03-05T10:00:00Z'}},
    VITAL_SET_TIME: '2024-03-05T10:00:00Z',
  };
  open(Page, {typeId: FED, emr_patient_id: '70001', answers, record, custom});
  expect(openDialogs()).toMatchObject([{message: expect.stringMatching(/\n\nBP 78\/40$/)}]);
});

describe('from a severe sepsis to its bundles', () => {
  const id = (outcome: number) => ({id: outcome});
  const answers = {
    ...{stepOneOutcome: id(1), stepTwoOutcome: id(4), stepThreeOutcome: id(7)},
    ...{3102: {id: 3102, answer: true}, 3103: {id: 3103, answer: 1}},
  };
  test.each([
    [PLAIN, 'SevereResult', 'Begin Treatment Bundle', 0, 'InfectionResult'],
    [PLAIN, 'SevereResult', 'Begin Treatment Bundle', 1, 'SepsisSteps'],
    [FED, 'EvaluateSevereSepsisEMR', 'Continue', 0, 'InfectionResultEMR'],
    [FED, 'EvaluateSevereSepsisEMR', 'Continue', 1, 'SepsisStepsEMR'],
  ] as const)('%i: "%s", "%s" with step 4 in state %i', async (typeId, name, button, state, next) => {
    // The last of the four button states belongs to step 4: with 0 the button leads on to the
    // infection result, with 1 back to the list of steps.
    const custom = {hypotension: true, highLactate: true, buttonStates: [3, 2, 3, state]};
    const {routes} = open(severityPages[name], {typeId, answers, custom});
    await press(button);
    expect(routes.at(-1)).toBe(next);
  });
});
