/** A sepsis that is answered page by page, while the medical record gets newer data. */
import {Provider} from 'react-redux';

import {closeDialog, openDialogs} from '@/platform/dialogs';
import {createAppStore} from '@/shell/testing';
import {show} from '@/ui/testPage';

import type {StepPage} from '../StepScreen';
import {timeZeroOf} from './event';
import {infectionPages} from './infectionPages';
import {screeningPages} from './screeningPages';
import {SepsisSteps} from './SepsisSteps';
import {severityPages} from './severityPages';
import {treatmentPages} from './treatmentPages';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);
/** What a page would do is done without drawing it. */
jest.mock('../StepScreen', () => ({stepScreen: (page: StepPage) => page}));
/**
 * Keyed by route with its ending, such as SirsTestEMR. SepsisSteps has no entry, which is how open
 * knows that it must draw it.
 */
const pages: Record<string, unknown> = {
  ...{...screeningPages, ...infectionPages, ...severityPages, ...treatmentPages},
};

/**
 * UTC keeps the expected times the same in whatever time zone the tests run: at(9, 30) is half
 * past nine.
 */
const at = (hour: number, minute = 0) => new Date(Date.UTC(2024, 2, 5, hour, minute)).toISOString();
/**
 * One set of four readings that share a time. The keys 1, 2, 4 and 5 become the type ids, and the
 * pressure is normal unless a test gives one.
 */
const vitals = (hour: number, temperature: string, pulse: string, breaths: string, pressure = '124/76') =>
  Object.entries({1: temperature, 2: pulse, 4: breaths, 5: pressure}).map(([type, reading]) => ({
    ...{vitals_type_id: Number(type), reading},
    read_at: at(hour),
  }));
/**
 * The id is made of the time, so result(LACTATE, '3.1', 10, 5) gets "10,5". Results of one time
 * share an id and differ by their analyte.
 */
const result = (InternalAnalyteID: number, Value: string, ...time: [hour: number, minute?: number]) => ({
  ...{LabID: time.join(), InternalAnalyteID, Value},
  LabDate: at(...time),
});
const [CREATININE, LACTATE, WHITE_CELLS] = [4, 6, 9];
/**
 * Answers of the lactate questions: in the tests below a result of 1.8 is taken as LOW and one of
 * 4.4 as VERY_HIGH.
 */
const [LOW, HIGH, VERY_HIGH] = [0, 1, 2];

beforeEach(() => jest.useFakeTimers({now: new Date(at(9, 30))}));
afterEach(() => jest.useRealTimers());

/** A patient whose record has these readings and results at half past nine. */
function patient(...record: object[]) {
  const app = createAppStore();
  app.operations.setUserInfo(7, 'Ann', 'Lee', '', 'RN');
  app.operations.setUserLoggedIn(true);
  app.operations.create({typeId: 6, ownerId: 7, patient: {emr_patient_id: '70001'}});
  const event = () => app.getState().scenario;
  const named = (name: string) =>
    event()
      .steps.flatMap(({questions}) => questions)
      .find((question) => question.name === name)!;
  /** The record has more, some time later. */
  const refresh = (time: string, ...newer: object[]) => {
    // The clock moves first, so that the data arrives at the new time. Older entries stay in the
    // record and are sent again with the newer ones; the field they carry sorts them into vitals
    // or labs.
    jest.setSystemTime(new Date(time));
    record.push(...newer);
    app.operations.setFullPatient({
      vitals: record.filter((one) => 'reading' in one),
      labs: record.filter((one) => 'Value' in one),
    });
  };
  refresh(at(9, 30));

  let page: StepPage;
  /** Opens a page and answers its question, if it has one. Tells what was asked about. */
  function open(route: string, choice: 'Yes' | 'No' = 'Yes'): string | undefined {
    // After SepsisSteps there is no current page, so enter and choose need another route to be
    // opened first.
    page = pages[`${route}EMR`] as StepPage;
    if (page) app.dispatch(page.opens!());
    else show(<Provider store={app.store as never}>{<SepsisSteps />}</Provider>);
    show(null);
    const [asked]: any[] = openDialogs();
    if (asked) closeDialog(asked, asked.buttons.find(({text}: {text: string}) => text === choice).onPress);
    // The readings stand on the last line of the message, so a test sees exactly which ones were
    // asked about. Undefined means that no question came up.
    return asked?.message.split('\n').at(-1);
  }
  return {
    refresh,
    open,
    /** Answers questions of the page. */
    enter: (answers: Record<string, unknown>) =>
      Object.entries(answers).forEach(([name, value]) => app.dispatch(page.answers!(named(name), value))),
    choose: (name: string, reading: object) => app.dispatch(page.chooses!(named(name), reading)),
    answersTo: (...names: string[]) => names.map((name) => event().answers[named(name).id]?.answer),
    timeZero: () => timeZeroOf(event()) && new Date(timeZeroOf(event())!).toISOString(),
    // Outcome ids of the four steps in their order, undefined for a step that has none yet.
    outcomes: () =>
      ['One', 'Two', 'Three', 'Four'].map(
        (step) => event().answers[`step${step}Outcome` as 'stepOneOutcome']?.id,
      ),
    note: () => event().custom.stepMessages?.[3],
  };
}

const CRITERIA = ['Temperature', 'HeartRate', 'RespirationRate'];
const LACTATES = ['LactateSevere', 'RemeasureLactateShockTreatment'];

/** Answers the first steps. The lactate was heard on the phone. */
function withSepsis(app: ReturnType<typeof patient>, lactate: number): void {
  // The pages are opened in the order of the protocol, because each rests on answers of those
  // before. The clock is set to ten before the lactate is typed, which makes that answer later
  // than the results of nine o'clock.
  app.open('SirsTest');
  app.open('HasSirs');
  app.enter({SkinInfectionPresent: [1]});
  app.open('InfectionResult');
  app.enter({DrawSTATLactate: true});
  app.open('EvaluateSevereSepsis');
  jest.setSystemTime(new Date(at(10)));
  app.enter({LactateSevere: lactate});
  app.open('SepsisSteps');
}

test('one vital sign that is worse changes no other, nor time zero', () => {
  const app = patient(...vitals(9, '103', '120', '16'), result(WHITE_CELLS, '8', 9));
  app.open('SirsTest');
  app.refresh(at(11), ...vitals(11, '98.6', '80', '26'));
  // Temperature and pulse are normal by now, yet they stay met: only the breathing, from 16 to 26,
  // is worse than its answer. Accepting it leaves time zero at nine.
  expect(app.open('SepsisSteps')).toBe('Respiration Rate 26');
  expect([app.answersTo(...CRITERIA), app.outcomes()[0], app.timeZero()]).toEqual([
    [true, true, true],
    ...[1, at(9)],
  ]);
  expect([app.open('SirsTest'), app.answersTo(...CRITERIA)]).toEqual([undefined, [true, true, true]]);
});

describe('in a treated shock a white-cell count that was pending', () => {
  // Only the pulse of 96 is met at nine, and the white cells have no result. At 14:00 the pulse is
  // higher but was met already, so the temperature alone is asked about.
  const shock = () => {
    const app = patient(...vitals(9, '98.6', '96', '16'));
    withSepsis(app, VERY_HIGH);
    expect([app.outcomes(), app.timeZero()]).toEqual([[3, 4, 8, undefined], at(9)]);
    app.refresh(at(14), ...vitals(14, '102.2', '118', '16'));
    expect(app.open('ThreeHourBundle')).toBe('Temperature 102.2');
    return app;
  };

  test('and is normal leaves time zero', () => {
    const app = shock();
    app.refresh(at(15), result(WHITE_CELLS, '7.4', 15));
    // The page of the question takes a first result without asking. The answer goes from 1,
    // pending, to 2, normal, while the infection and the shock keep their outcomes 4 and 8.
    expect([app.open('SirsTest'), app.answersTo('WBCcount')]).toEqual([undefined, [2]]);
    expect([app.outcomes().slice(0, 3), app.timeZero()]).toEqual([[1, 4, 8], at(9)]);
  });

  test.each([
    ['normal', '7.4', undefined, 1],
    ['abnormal', '17', 'WBC 17', 0],
  ])('and is %s: %s', (_, count, asked, answer) => {
    // Each route gets a new patient, as an answered question would mark the result as seen for the
    // next route. A normal count waits for its own page and leaves the answer at 1; a count of 17
    // is asked about on all four.
    for (const route of ['SepsisSteps', 'EvaluateSevereSepsis', 'ThreeHourBundle', 'SixHourBundle']) {
      const app = shock();
      app.refresh(at(15), result(WHITE_CELLS, count, 15));
      expect([app.open(route), app.answersTo('WBCcount')]).toEqual([asked, [answer]]);
    }
  });
});

test('before an infection was found, SIRS that comes after a normal white-cell count has its own time zero', () => {
  const app = patient(...vitals(9, '98.6', '96', '16'));
  app.open('SirsTest');
  expect(app.timeZero()).toBe(at(9));
  app.refresh(at(14), result(WHITE_CELLS, '7.4', 10));
  app.open('SirsTest');
  // With no infection found, the normal count ends the first suspicion and takes its time zero of
  // nine along. The two signs met at 14:00 then start a new one, instead of bringing nine o'clock
  // back.
  expect([app.outcomes()[0], app.timeZero()]).toEqual([2, undefined]);
  app.refresh(at(14, 2), ...vitals(14, '102.2', '118', '16'));
  app.open('SirsTest');
  expect([app.outcomes()[0], app.timeZero()]).toEqual([1, at(14)]);
});

describe('the repeated lactate', () => {
  const SEPSIS = [...vitals(9, '103', '120', '16'), result(WHITE_CELLS, '8', 9)];

  test('is not the first sample, which was typed before the record had it', () => {
    const app = patient(...SEPSIS);
    withSepsis(app, HIGH);
    // Drawn at 10:05, five minutes after the value was typed, this is still the first sample and
    // must not answer the repeated question.
    app.refresh(at(10, 30), result(LACTATE, '3.1', 10, 5));
    app.open('ThreeHourBundle');
    app.open('SixHourBundle');
    app.enter({HypotensionDespiteTreatment: false});
    expect([app.answersTo(...LACTATES), app.note()]).toEqual([[HIGH, undefined], 'BUNDLE IN PROGRESS']);
    // A value that can't be read as a number answers nothing, so the bundle stays in progress
    // until the 1.8 of 13:00 fills the open question without a dialog.
    app.refresh(at(13), result(LACTATE, 'clotted', 12));
    expect([app.open('SixHourBundle'), app.answersTo(...LACTATES)]).toEqual([undefined, [HIGH, undefined]]);
    app.refresh(at(14), result(LACTATE, '1.8', 13));
    expect([app.open('SixHourBundle'), app.answersTo(...LACTATES)]).toEqual([undefined, [HIGH, LOW]]);
    expect(app.note()).toBe('SIX HOUR BUNDLE COMPLETE');
  });

  test('is asked about if it is worse, also where it is alone in the record', () => {
    const app = patient(...SEPSIS);
    withSepsis(app, HIGH);
    app.refresh(at(13), result(LACTATE, '4.4', 12));
    // With no repeated answer yet, the result is compared with the typed first one. 4.4 is worse
    // than HIGH, and accepting it answers the repeated question while the first keeps its value.
    expect([app.open('SepsisSteps'), app.answersTo(...LACTATES)]).toEqual(['Lactate 4.4', [HIGH, VERY_HIGH]]);
  });

  test('that was typed stays, with its shock, when a later first one is chosen', () => {
    const app = patient(...SEPSIS, result(LACTATE, '2.4', 9));
    withSepsis(app, HIGH);
    app.open('SixHourBundle');
    app.enter({RemeasureLactateShockTreatment: VERY_HIGH});
    // The fourth step gets its 8 from the repeated lactate that was typed. Choosing the 3.2 of
    // 12:00 for the first question afterwards must not touch it.
    expect(app.outcomes()).toEqual([1, 4, 7, 8]);
    const later = result(LACTATE, '3.2', 12);
    app.refresh(at(13), later);
    app.open('EvaluateSevereSepsis');
    app.choose('LactateSevere', later);
    expect([app.answersTo(...LACTATES), app.outcomes()]).toEqual([
      [HIGH, VERY_HIGH],
      [1, 4, 7, 8],
    ]);
  });
});

test('an organ that recovers is asked about only where the severity is evaluated, one that fails everywhere', () => {
  const app = patient(
    ...[...vitals(9, '103', '120', '16'), result(WHITE_CELLS, '8', 9)],
    ...[result(CREATININE, '2.6', 9), result(LACTATE, '1.2', 9)],
  );
  withSepsis(app, LOW);
  expect(app.outcomes()[2]).toBe(7);
  app.refresh(at(12), result(CREATININE, '1.4', 11));
  // One patient goes through all four routes here, which also shows that a result waiting for its
  // page isn't marked as seen: the evaluation can still ask about 1.4 afterwards.
  for (const route of ['SepsisSteps', 'SirsTest', 'ThreeHourBundle', 'SixHourBundle'])
    expect([app.open(route), app.outcomes()[2]]).toEqual([undefined, 7]);
  expect([app.open('EvaluateSevereSepsis'), app.outcomes()[2]]).toEqual(['Creatinine 1.4', 12]);
  // A worse creatinine doesn't wait for its page: 2.9 is asked about on the steps, and the
  // severity returns from 12 to 7.
  app.refresh(at(13), result(CREATININE, '2.9', 13));
  expect([app.open('SepsisSteps'), app.outcomes()[2]]).toEqual(['Creatinine 2.9', 7]);
});
