/**
 * Random patients with a stroke, a heart attack or sepsis. Their answers are given in any order, corrected and taken
 * back, also on two phones at once, while minutes pass. After each press the list of events must say what follows from
 * the answers that stand, and the phone must remind of what is due.
 * More patients: `SEED=100 DAYS=2000 npx jest randomCare`.
 */
import {sepsisProtocol} from '../../server/protocols/sepsis';
import {strokeProtocol} from '../../server/protocols/stroke';

import {plannedReminders} from '@/core/reminders';
import {navigate} from '@/core/runtime';
import type {EmrPatient} from '@/scenariomodel/emr/types';
import {hear} from '@/scenariomodel/events/lists';
import {getEventsOutcome} from '@/scenariomodel/outcomes';
import {answer} from '@/scenariomodel/scenario/answering';
import {setScenario} from '@/scenariomodel/scenario/load';
import {settle} from '@/scenariomodel/scenario/settle';
import type {QuestionDefinition, Scenario} from '@/scenariomodel/types';
import {randomNumbers} from '@/shell/randomNumbers';
import {createAppStore} from '@/shell/testing';

import * as heartAttack from './heartattack/screens';
import {infectionPages} from './sepsis/infectionPages';
import {screeningPages} from './sepsis/screeningPages';
import {severityPages} from './sepsis/severityPages';
import {treatmentPages} from './sepsis/treatmentPages';
import type {StepPage} from './StepScreen';
import * as stroke from './stroke/screens';

/** What a screen would do is done without drawing it. */
jest.mock('./StepScreen', () => ({stepScreen: (page: StepPage) => page}));
/** The reminders that the phone will show, and when. */
const mockReminders = new Map<string, {title: string; at: Date}>();
// Jest lifts this above the other code and lets the factory use an outer variable only if its name
// begins with "mock". The map is first touched when a reminder is set or cancelled, and by then it
// exists.
jest.mock('@/platform/reminders', () => ({
  // The id is the key, so planning a reminder again replaces it, and the map holds what the phone
  // would show at this moment.
  scheduleReminder: async ({id, title}: {id: string; title: string}, at: Date) =>
    void mockReminders.set(id, {title, at}),
  cancelReminder: async (id: string) => void mockReminders.delete(id),
}));

/**
 * The mocked stepScreen returns the page description itself, so these are pages by route name. A
 * route that is missing here leaves page undefined, which stands for the list of steps.
 */
const screens: Record<string, unknown> = {
  ...{...heartAttack, ...stroke},
  ...{...screeningPages, ...infectionPages, ...severityPages, ...treatmentPages},
};
/**
 * Seeds run upwards from here: SEED=100 with DAYS=2000 gives the patients 100 to 2099, and without
 * either it is 1 to 40.
 */
const FIRST_SEED = Number(process.env.SEED ?? 1);
const PATIENTS = Number(process.env.DAYS ?? 40);
const PRESSES = 60;
const NOW = new Date('2024-03-05T16:00:00Z').getTime();
const MINUTE = 60_000;
/**
 * Counted from the fixed NOW, not from the moving clock. A time entered as 200 minutes ago is
 * therefore 290 minutes old once 90 minutes have passed, and over the stroke limit of 270.
 */
const ago = (minutes: number) => new Date(NOW - minutes * MINUTE).toISOString();

/** What can be entered for a question. A time follows a yes, an estimate a no. */
function inputs({type, options = [], name}: QuestionDefinition, record: any): unknown[][] {
  // The outer list holds alternatives, of which one is drawn; each inner list holds the values
  // pressed one after the other, here a yes and then its time.
  const times = (...minutes: number[]) => minutes.map((each) => [true, ago(each)]);
  if (name === 'LastKnownNormal') return [[false], ...times(30, 200, 300)];
  // 700 minutes lie just within twelve hours and 800 beyond them, so both sides of the limit are
  // met.
  if (name === 'OnsetTime') return [[false, 0], [false, 1], [true], ...times(60, 700, 800)];
  if (type === 'boolSelectTime' || type === 'boolTimer') return [[ago(30)]];
  if (type.startsWith('criteria')) {
    const met = options.flatMap(({RequiredAnswer}, place) => (RequiredAnswer ? [place] : []));
    // The right choice stands here twice, to be drawn in half of the cases. The others are a wrong
    // choice and an empty one: with the options yes, yes, no, met is [0, 1] and the wrong choice
    // is [2].
    return [[met], [met], [met[0] === 0 ? [options.length - 1] : [0]], [[]]];
  }
  if (type.startsWith('boolean')) return [[true], [false]];
  if (type.startsWith('triQuestion')) return [[0], [1], [2]];
  // These are switches: what has a record is taken back, and what has none is set.
  if (['LabOrder', 'checkBox', 'emrLabResult'].includes(type)) return [[!record]];
  if (type === 'freeTextNumber') return [['70']];
  if (type === 'modalCheckBoxList' || type === 'dropDownMultiSelect') return [[[0]]];
  // A type that is not known here has no alternatives, and answerOne then presses nothing.
  return type.startsWith('drop') ? options.map((_, place) => [place]) : [];
}

/** What the medical record may have of a patient: readings that are well or bad, results and orders. */
function medicalRecord(id: string, oneOf: <Item>(list: readonly Item[]) => Item): EmrPatient {
  // One time is drawn for the whole record, so that its vitals, results and orders agree.
  const at = ago(oneOf([10, 40, 200]));
  const vital = (vitals_type_id: number, ...readings: string[]) => ({
    ...{vitals_type_id, read_at: at},
    reading: oneOf(readings),
  });
  const result = (type: number, ...values: string[]) => ({
    ...{LabID: type, InternalAnalyteID: type, LabDate: at},
    Value: oneOf(values),
  });
  const given = {administered: true, created_date: at, start_date: at, administered_on: at};
  return {
    askedFor: id,
    vitals: [
      ...[vital(1, '98.6', '103'), vital(2, '72', '132'), vital(4, '14', '30')],
      ...oneOf([[], [vital(5, '122/76', '78/42')]]),
    ],
    labs: oneOf([[], [result(9, '7.4', '21.6')], [result(9, '21.6'), result(6, '1.1', '2.4', '5.4')]]),
    iv_med_orders: oneOf([[], [{...given, InternalTypeID: 9}]]),
  };
}

function patient(seed: number, typeId: number, routes: readonly string[]) {
  // All chance comes from this one generator, so a seed gives the same patient again. An
  // additional draw anywhere changes everything that follows it.
  const random = randomNumbers(seed);
  // An empty list still draws once and gives undefined, which the callers take as nothing to
  // press.
  const oneOf = <Item>(list: readonly Item[]): Item | undefined => list[random(list.length || 1)];
  const presses: string[] = [];
  let page: StepPage | undefined;
  const app = createAppStore((route) => {
    page = screens[route] as StepPage | undefined;
    presses.push(route);
    // What a screen does on opening is done here, because no screen is drawn.
    if (page?.opens) app.dispatch(page.opens());
  });
  const event = () => app.getState().scenario;
  app.operations.setUserInfo(7, 'Ann', 'Lee', '', 'RN');
  app.operations.setUserLoggedIn(true);
  app.operations.setSepsisMetadata(sepsisProtocol);
  app.operations.setStrokeMetadata(strokeProtocol);
  app.operations.create({typeId, ownerId: 7});

  function tick(): void {
    app.operations[typeId === 2 ? 'tick' : typeId === 5 ? 'heartAttackTick' : 'sepsisTick']();
  }

  const readRecord = () => {
    // Without a patient number nothing is read. Here only "Patient named" gives one, and only to
    // events of kind 6.
    const id = event().patient?.emr_patient_id;
    if (id) app.operations.setFullPatient(medicalRecord(String(id), (list) => oneOf(list)!));
  };

  function answerOne(shown: StepPage): void {
    // A page without a step gets -1, finds no questions and leaves answerOne with nothing to do.
    const {step = -1, asks = () => true, answers = answer, follows, shownAs = (question) => question} = shown;
    const asked = event().steps[step]?.questions.filter((question) => asks(question, event())) ?? [];
    const question = oneOf(asked.filter(({type}) => type !== 'FreeText'));
    if (!question) return;
    // The input is chosen by the question as the page shows it, but the answer goes to the
    // question of the event.
    for (const value of oneOf(
      inputs(shownAs(question, event(), app.getState()), event().answers[question.id]),
    ) ?? []) {
      presses.push(`${question.name}: ${JSON.stringify(value)}`);
      app.dispatch(answers(question, value));
      if (follows) app.dispatch(follows());
    }
  }

  function press(): void {
    if (!random(20)) jest.advanceTimersByTime(30 * MINUTE);
    const place = random(routes.length);
    if (!page) {
      const isForCatheterOrDrug =
        routes[place] !== 'HeartAttackStepFour' || event().answers.stepThreeOutcome?.id === 50;
      // From the list of steps a step opens only if its button has a state other than zero; the
      // fourth step of a heart attack also needs outcome 50 of the third.
      if (event().custom.buttonStates?.[place] && isForCatheterOrDrug)
        navigate(routes[place] as 'StrokeStepOne');
    } else if (random(4)) answerOne(page);
    else if (page.isReady?.(app.getState()) ?? true) navigate(page.next);
    else page = undefined;
    // The clock runs after each press, so that a limit which has just passed is recorded before
    // the text is checked.
    tick();
  }

  /** The event is changed on another phone and, at the same time, here. */
  function pressOnTwoPhones(): void {
    const before = event();
    const copies = ['There:', 'Here:'].map((place) => {
      presses.push(place);
      // Both rounds start from the same event. Without this reset the second phone would go on
      // from the answers of the first.
      app.dispatch(hear(before.patient_scenario_id, {is: 'shown', event: before}));
      app.dispatch(setScenario(before));
      page = undefined;
      // The limit is drawn anew in each round, so there are between one and twelve presses, and
      // short series are more frequent.
      for (let count = 0; count < 1 + random(12); count++) press();
      page = undefined;
      return event();
    });
    // The store still holds the second copy here, and settle is given the first one to join with
    // it.
    app.dispatch(setScenario(app.dispatch(settle({scenario: copies[0]!}))));
    presses.push('Joined.');
    tick();
  }

  const interruptions: Record<string, () => void> = {
    'Two phones': pressOnTwoPhones,
    Restart() {
      // Only what survives JSON comes back, and the steps are emptied, as for an event that was
      // kept on the phone.
      const kept = JSON.parse(JSON.stringify({...event(), steps: []}));
      app.operations.resetScenario();
      app.operations.loadScenario(kept);
    },
    'Ended and taken up again'() {
      app.operations.archiveScenario(false);
      // 400 minutes are longer than the stroke limit of 270, so a limit may pass while the event
      // is archived.
      jest.advanceTimersByTime(oneOf([1, 60, 400])! * MINUTE);
      app.operations.reactivateScenario(false);
    },
    'Patient named'() {
      const patient = {emr_patient_id: oneOf(['70002', '70005'])};
      if (typeId === 6)
        app.operations.updateScenarioPatient(event().patient_scenario_id, '', '', '', patient);
    },
    'News in the medical record': () => undefined,
  };

  function interrupt(): void {
    const what = oneOf(Object.keys(interruptions))!;
    presses.push(`${what}:`);
    interruptions[what]!();
    // Each interruption ends on the list of steps, with the record read anew. That is why "News in
    // the medical record" needs no action of its own.
    page = undefined;
    readRecord();
    tick();
  }
  return {press: () => (random(12) ? press() : interrupt()), event, presses};
}

/** Whether the phone will remind of something else than the event asks for. */
function remindsWrongly(event: Scenario): boolean {
  const now = new Date();
  // Compared as sorted text, so neither the order of planning nor the ids count. What is already
  // due is left out on both sides, since the map keeps reminders after their time.
  const textOf = (reminders: {title: string; at: Date}[]) =>
    JSON.stringify(
      reminders
        .filter(({at}) => at > now)
        .map(({title, at}) => [title, at])
        .sort(),
    );
  return textOf([...mockReminders.values()]) !== textOf(plannedReminders(event, now));
}

const HOURS = 60; // in minutes
const minutesSince = (time: string) => (Date.now() - new Date(time).getTime()) / MINUTE;
/** The answers by the names of their questions. */
const named = ({steps, answers}: Scenario): Record<string, any> =>
  Object.fromEntries(
    steps.flatMap(({questions}) => questions.map(({id, name}) => [name, answers[id] ?? undefined])),
  );

/** What a list of events must not say, by the answers alone. */
type Wrong = Record<string, unknown>;

/**
 * Each key says what the list would wrongly claim, and a true value means that it does. The check
 * uses only the answers, not the outcomes that the program has stored.
 */
function wrongOfStroke(event: Scenario, text: string): Wrong {
  const {LastKnownNormal: normal, PlateletCount, INR, ...others} = named(event);
  const isTimed = Boolean(normal?.SelectionText);
  // Late means that nobody knows the last normal time, or that more than 270 minutes have passed;
  // exactly 270 are still in time.
  const isLate = normal?.answer === false || (isTimed && minutesSince(normal.SelectionText) > 4.5 * HOURS);
  const criteria = [others.StrokeLastedLessThan, others.InclusionCriteria, others.ExclusionCriteria];
  const isExcluded =
    [PlateletCount, INR].some((result) => result?.selectedIndex === 1) ||
    criteria.some((criterion) => criterion?.answer === false);
  // Once the drug is ordered, later answers no longer count against it; the text only has to go on
  // naming it.
  if (others.IVTPAOrdered) return {'not that the drug was ordered': !/IS AN IV|CONSIDER/.test(text)};
  return {
    'a candidate, although something speaks against it':
      /IS AN IV|CONSIDER/.test(text) && (isLate || isExcluded || !isTimed),
    'no candidate, although nothing speaks against it':
      / NOT /.test(text) && isTimed && !isLate && !isExcluded,
  };
}

function wrongOfHeartAttack({answers}: Scenario, text: string): Wrong {
  const [isStemi, inReach, isIncluded, isFine, isGiven] = [53110, 54110, 54310, 54320, 54020].map(
    (id) => answers[id]?.answer,
  );
  const onset = answers[51040];
  // With a time, twelve full hours are already over. Without one the estimate decides: index 0 is
  // within the limit, a higher one beyond it.
  const isOver = onset?.SelectionText
    ? minutesSince(onset.SelectionText) >= 12 * HOURS
    : onset?.answer === false && Number(onset.selectedIndex) > 0;
  const isMet = isIncluded && isFine;
  // Ruled out only when all three lists are answered; until then an unmet one is merely open.
  const isRuledOut = [54310, 54320, 54330].every((id) => answers[id]) && !isMet;
  if (isGiven) return {'not that the drug was given': !text.includes('INITIATED')};
  return {
    'symptoms of a pain that is there, and of one that is not': answers[51020] && answers[51030],
    'a candidate, although something speaks against it':
      text.includes('CANDIDATE') && (!isStemi || isOver || inReach || !isMet),
    'only a catheter, although the drug may help':
      text.includes('PCI') &&
      (!isStemi || (onset?.SelectionText && !isOver && inReach === false && !isRuledOut)),
    'nothing of the catheter': isStemi && (isOver || inReach) && !text.includes('PCI'),
  };
}

function wrongOfSepsis(event: Scenario, text: string): Wrong {
  const {HypotensionSevere: pressure, LactateSevere: lactate, ...others} = named(event);
  const isShock =
    lactate?.answer === 2 ||
    others.HypotensionDespiteTreatment?.answer === true ||
    others.RemeasureLactateShockTreatment?.answer === 2;
  const criteria = [others.Temperature, others.HeartRate, others.RespirationRate, others.WBCcount];
  // Vitals are met by true, the white cells by index 0. Temperature true, pulse false, breaths
  // true and index 2 make two, so "NOT HAVE" would be wrong. With exactly one met, neither this
  // check nor the one for severe sepsis objects.
  const met = criteria.filter((criterion) => [true, 0].includes(criterion?.answer)).length;
  const has = (...names: string[]) => names.some((name) => others[name]);
  return {
    'that there are no signs, beside signs':
      (others.NoneOfThesePresent && has('SkinInfectionPresent', 'GIInfectionPresent')) ||
      (others.NonePresentSevere && has('PlateletSevere', 'MentalSevere')) ||
      (others.NoneLab && has('LactateLab', 'CBCLab')),
    'a shock without its signs': text.includes('SHOCK') && !isShock,
    'no shock in spite of its signs': text.includes('SEVERE') && isShock,
    'a severe sepsis without SIRS': text.includes('SEVERE') && met === 0,
    'no SIRS in spite of its signs': text.includes('NOT HAVE') && met > 1,
    'nothing severe in spite of a low pressure':
      event.answers.stepThreeOutcome?.id === 12 && pressure?.answer,
  };
}

const SEPSIS = ['SirsTest', 'HasSirs', 'EvaluateSevereSepsis', 'ThreeHourBundle'];

test.each([
  ['a stroke', 2, wrongOfStroke, ['One', 'Two', 'Three', 'Four'].map((step) => `StrokeStep${step}`)],
  [
    'a heart attack',
    5,
    wrongOfHeartAttack,
    ['One', 'Two', 'Three', 'Four'].map((step) => `HeartAttackStep${step}`),
  ],
  ['sepsis', 1, wrongOfSepsis, SEPSIS],
  ['sepsis, as the medical record has it', 6, wrongOfSepsis, SEPSIS.map((route) => `${route}EMR`)],
])('the list of events never contradicts the answers of %s', (_, typeId, wrongOf, routes) => {
  for (let seed = FIRST_SEED; seed < FIRST_SEED + PATIENTS; seed++) {
    // The clock and the map outlive a patient, so both are set back before the next one.
    jest.useFakeTimers({now: NOW});
    mockReminders.clear();
    const {press, event, presses} = patient(seed, typeId, routes);
    for (let count = 0; count < PRESSES; count++) {
      press();
      const text = getEventsOutcome(event());
      const found = {...wrongOf(event(), text), 'other reminders': remindsWrongly(event())};
      const wrong = Object.entries(found).filter(([, isSo]) => isSo);
      // The message names the seed and all presses. Patient 17 comes back with SEED=17 and DAYS=1.
      if (wrong.length)
        throw new Error(
          `Patient ${seed}, "${text}": ${wrong.map(([what]) => what).join()}\n${presses.join('\n')}`,
        );
    }
  }
});
