/** Which record of the patient answers a question, and with what. Changes nothing. */
import type {StoreState} from '@/core/store';
import {isLater} from '@/core/time';
import {
  meaningOf,
  newestFirst,
  numberIn,
  PENDING,
  readingFor,
  reportOf,
  type EmrReading,
  type Report,
} from '@/questiontypes/operations/emr';

import {ScenarioKeys} from '../keys';
import {Outcomes} from '../outcomes';
import {entryByHand} from '../sepsisOrders';
import type {QuestionDefinition, Scenario, ScenarioCustom} from '../types';
import {answerOf} from '../utils';
import {EmrPatientSelectors, oldestOf} from './selectors';
import type {EmrLab} from './types';

interface Filling {
  /** The record that the question rests on from now on; null for none. Without the field it stays as it is. */
  link?: EmrReading | null;
  flags?: ScenarioCustom;
  report?: Report;
}

const {
  getBloodPressures,
  getFullPatient,
  getLabsOf,
  getLatestLab,
  getLatestLabOrder,
  getLatestMed,
  getLatestPatientWeight,
  getVitals,
  getVitalTime,
} = EmrPatientSelectors;

const NOTHING: Filling = {};

const SET_IS_GONE = 'Previously selected vitals are no longer available. Please select a new set of vitals.';

/**
 * Fills the question from the first kind of record that it names. `force` also replaces the record that it used so far,
 * and what was pressed.
 */
export function fillingOf(state: StoreState, question: QuestionDefinition, force = false): Filling {
  const filling = found(state, question, force);
  const record = answerOf(state.scenario.answers, question.id);
  const isTaken = force || meaningOf(question, filling.report, record) === 'answers';
  return isTaken ? filling : {...filling, report: undefined};
}

/** Questions that offer all readings: the chosen one stands. */
const WITH_A_CHOICE: readonly string[] = ['booleanEMRCalc', 'triQuestionPending', 'triQuestionLac'];

function found(state: StoreState, question: QuestionDefinition, force: boolean): Filling {
  const linked = linkedTo(state.scenario, question);
  if (force && linked && WITH_A_CHOICE.includes(question.type)) return {report: reportOf(question, linked)};
  const isOpen = force || !linked;
  if (question.name === 'PatientWeight') return isOpen ? fromWeight(state, linked) : NOTHING;
  if (question.vital) return isOpen ? fromVitals(state, question) : NOTHING;
  if (question.type === 'triQuestionLac') return isOpen ? fromLactates(state, question) : NOTHING;
  if (question.lab) return isOpen ? fromResults(state, question) : NOTHING;
  if (entryByHand(state.scenario, question)) return NOTHING;
  if (question.order) return fromOrders(state, question, linked);
  if (question.med) return isOpen ? fromMedications(state, question, linked) : NOTHING;
  return NOTHING;
}

const WHITE_COUNT = 'WBCcount';
const isUnreadable = ({Value}: EmrReading) => numberIn(Value) === null;

/** White cells that can't be read count as none: another sample follows. */
function linkedTo({custom}: Scenario, {id, name}: QuestionDefinition): EmrReading | undefined {
  const linked = answerOf(custom.vitals, id);
  return linked && name === WHITE_COUNT && isUnreadable(linked) ? undefined : linked;
}

function fromVitals(state: StoreState, question: QuestionDefinition): Filling {
  // a blood pressure may be charted alone: it chooses no set
  const isPressure = question.name === 'HypotensionSevere';
  const readings = [...getVitals(state), ...(isPressure ? getBloodPressures(state).slice(-1) : [])];
  const reading = readings.find(({vitals_type_id}) => question.vital?.includes(vitals_type_id));
  if (!reading) return answerOf(state.scenario.answers, question.id) ? {link: null} : NOTHING;
  const flags = isPressure ? undefined : ofOtherSet(reading.read_at, getVitalTime(state));
  return {flags, link: reading, report: reportOf(question, reading)};
}

/** Read in grams, asked in kilograms. */
function fromWeight(state: StoreState, linked: EmrReading | undefined): Filling {
  const weight = linked ?? getLatestPatientWeight(state);
  const kilograms = Math.round((numberIn(weight?.reading) ?? 0) / 1000);
  if (!weight || kilograms <= 0) return NOTHING;
  return {link: weight, report: {value: String(kilograms), time: weight.read_at}};
}

/** Remembers the set of vitals that answers from now on; whoever had chosen one that is gone is told. */
function ofOtherSet(time: string, chosenTime: unknown): Filling['flags'] {
  if (time === chosenTime) return undefined;
  return {
    [ScenarioKeys.VITAL_SET_TIME]: time,
    ...(chosenTime ? {[ScenarioKeys.VITAL_WARNING_MESSAGE]: SET_IS_GONE} : {}),
  };
}

function fromResults(state: StoreState, question: QuestionDefinition): Filling {
  const result = oldestOf(
    latest(question.lab, (id) => getLatestLab(state, id)),
    dateOf,
  );
  // "hemolyzed" is no finding, and no sign of health either: the team reads it and answers
  const report = result && reportOf(question, result);
  const pending = question.name === WHITE_COUNT ? {value: PENDING} : undefined;
  return {...(result && {link: result}), report: report ?? pending};
}

const dateOf = ({LabDate}: EmrLab) => LabDate;

const latest = <Item>(ids: readonly number[] = [], find: (id: number) => Item | null): Item[] =>
  ids.map(find).filter((found) => found !== null);

/** What readings answer, the newest first. */
export const readable = (question: QuestionDefinition, readings: readonly EmrReading[]) =>
  newestFirst(
    readings.flatMap((link) => {
      const report = reportOf(question, link);
      return report ? {link, report} : [];
    }),
    ({report}) => report.time,
  );

const FIRST_LACTATE = 'LactateSevere';
const SEVERE: readonly unknown[] = [
  Outcomes.PATIENT_HAS_SEVERE_SEPSIS_ID,
  Outcomes.PATIENT_HAS_SEPTIC_SHOCK_ID,
];

/**
 * The results that a question about the lactate is for. All of them decide on the severity until a sepsis is severe.
 * From then on the first one stays, and each later one shows what the treatment does.
 */
export function lactatesFor(state: StoreState, {name, lab = []}: QuestionDefinition): EmrLab[] {
  const {steps, answers, custom} = state.scenario;
  const asked = steps.flatMap(({questions}) => questions).filter(({type}) => type === 'triQuestionLac');
  const [first, repeat] = asked.map(({id}) => answerOf(answers, id));
  const result = first && readingFor(asked[0]!, first, answerOf(custom.vitals, asked[0]!.id));
  const isSevere = SEVERE.includes(answerOf(answers, ScenarioKeys.STEP_THREE_OUTCOME)?.id);
  const isRepeat = ({LabDate}: EmrLab) =>
    isLater(LabDate, result?.LabDate ?? first?.time) &&
    (isSevere || (repeat !== undefined && !isLater(LabDate, repeat.time)));
  return getLabsOf(state, lab).filter((lactate) => isRepeat(lactate) === (name !== FIRST_LACTATE));
}

/** Of the last two that decide on the severity the worse one counts. A result that is alone in the record is no repeat. */
function fromLactates(state: StoreState, question: QuestionDefinition): Filling {
  const [newest = NOTHING, before] = readable(question, lactatesFor(state, question));
  if (question.name !== FIRST_LACTATE)
    return readable(question, getLabsOf(state, question.lab ?? [])).length > 1 ? newest : NOTHING;
  return before && Number(newest.report?.value) <= Number(before.report.value) ? before : newest;
}

const CULTURES = ['BloodCulturesTreatment', 'ObtainCultures'];

/** An order that has disappeared from the record was given all the same. */
function fromOrders(
  state: StoreState,
  question: QuestionDefinition,
  linked: EmrReading | undefined,
): Filling {
  const order =
    oldestOf(
      latest(question.order, (id) => getLatestLabOrder(state, id)),
      dateOf,
    ) ?? linked;
  return {
    ...(order && {link: order}),
    ...(question.name === 'LactateLab' && {flags: {[ScenarioKeys.LACTATE_ORDERED]: Boolean(order)}}),
    ...(CULTURES.includes(question.name) && {report: {value: Boolean(order), time: order?.LabDate}}),
  };
}

/** A drug that was given stays given when it leaves the record. A record that can't be read says nothing. */
function fromMedications(
  state: StoreState,
  question: QuestionDefinition,
  linked: EmrReading | undefined,
): Filling {
  const first = oldestOf(
    latest(question.med, (id) => getLatestMed(state, id)),
    ({created_date}) => created_date,
  );
  if (!first) return linked?.administered || !getFullPatient(state) ? NOTHING : {report: {value: false}};
  return {link: first, report: {value: true, time: first.start_date || first.created_date}};
}
