/** Which record of the patient answers a question, and with what. Changes nothing. */
import type {StoreState} from '@/core/store';
import {isLater} from '@/core/time';
import {enteredPALSWeight} from '@/protocols';
import {
  meaningOf,
  newestFirst,
  numberIn,
  PENDING,
  reportOf,
  type EmrReading,
  type Report,
} from '@/questiontypes/operations/emr';

import {ScenarioKeys} from '../keys';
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
  if (question.vital) return isOpen || !getVitalTime(state) ? fromVitals(state, question) : NOTHING;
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
  const set = getVitals(state);
  const flags = ofOtherSet(set[0]?.read_at, getVitalTime(state));
  // a blood pressure may be charted alone
  const pressures = question.name === 'HypotensionSevere' ? getBloodPressures(state).slice(-1) : [];
  const reading = [...set, ...pressures].find(({vitals_type_id}) => question.vital?.includes(vitals_type_id));
  if (reading) return {flags, link: reading, report: reportOf(question, reading)};
  return answerOf(state.scenario.answers, question.id) ? {flags, link: null} : {flags};
}

/** Read in grams, asked in kilograms. */
function fromWeight(state: StoreState, linked: EmrReading | undefined): Filling {
  const weight = linked ?? getLatestPatientWeight(state);
  const value = enteredPALSWeight(String(Math.round((numberIn(weight?.reading) ?? 0) / 1000)));
  return weight && value ? {link: weight, report: {value, time: weight.read_at}} : NOTHING;
}

/** Remembers the set of vitals that answers from now on; whoever had chosen one that is gone is told. */
function ofOtherSet(time: string | undefined, chosenTime: unknown): Filling['flags'] {
  if (!time || time === chosenTime) return undefined;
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

const SEVERITY = 'LactateSevere';

/**
 * The first lactate decides on the severity, a later one on the treatment. One that is worse than the first decides on
 * the severity, and is not measured again.
 */
function fromLactates(state: StoreState, question: QuestionDefinition): Filling {
  const [newest, before] = newestFirst(getLabsOf(state, question.lab ?? []), dateOf);
  const bandOf = (result?: EmrLab) => Number((result && reportOf(question, result)?.value) ?? -1);
  const first = state.scenario.steps.flatMap((step) => step.questions).find(({name}) => name === SEVERITY);
  const taken = first && answerOf(state.scenario.custom.vitals, first.id);
  const isRepeated = before && (!taken || isLater(newest?.LabDate, taken.LabDate));
  const worse = bandOf(newest) > bandOf(before) ? newest : before;
  const result = question.name === SEVERITY ? worse : isRepeated && newest;
  const report = result && reportOf(question, result);
  return report ? {link: result, report} : NOTHING;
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
