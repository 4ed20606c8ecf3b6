/** What the pages take from the medical record when they open. */
import {setStepThreeEntered} from '@/core/app/setters';
import {askAboutEvent} from '@/core/eventQuestion';
import type {Operation, StoreState} from '@/core/store';
import {readTime} from '@/core/time';
import {bloodPressure, meaningOf, reportOf} from '@/questiontypes/operations/emr';
import {fillingOf} from '@/scenariomodel/emr/filling';
import {EmrPatientSelectors} from '@/scenariomodel/emr/selectors';
import type {EmrVital} from '@/scenariomodel/emr/types';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {updateCustom, updateVital} from '@/scenariomodel/scenario/answering';
import {updateServer} from '@/scenariomodel/scenario/upload';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

import {
  answerFirstTreatment,
  catchUpOnSeverity,
  checkTimeZeroAutoStart,
  chooseVitals,
  fillFromRecord,
  handleEvaluateSevSepAnser,
  handleSirsTestAnswer,
  handleSixHourAnswer,
  handleThreeHourAnswer,
  type TakeAnswers,
} from './answering';
import {asksForSeverity, asksInSixHours, asksInThreeHours, isVasopressor, isWeight} from './asked';
import {isAnswered, pageOf, Steps, type SepsisEvent} from './event';

const {getBloodPressures, getLastCompleteSet, getVitalTime} = EmrPatientSelectors;

const isLater = (time: unknown, before: unknown): boolean => {
  const [one, other] = [readTime(time), readTime(before)];
  return Boolean(one && other && one > other);
};

/** What was taken before is replaced only if somebody wants it. */
const askForUpdate =
  (takeNewest: Operation): Operation =>
  (dispatch) =>
    askAboutEvent('New Patient Data', 'New patient data has been detected, select YES to update values.', [
      {text: 'Yes', onPress: () => dispatch(takeNewest)},
      {text: 'No', style: 'cancel', onPress: () => dispatch(updateServer())},
    ]);

/**
 * Remembers the newest reading of a step, and tells whether it has come since the step was last opened. So nobody is
 * asked twice about one, nor about one that was there when an older one was chosen.
 */
const hasCome =
  (step: number, {read_at}: EmrVital): Operation<boolean> =>
  (dispatch, getState) => {
    const seen = getState().scenario.custom[ScenarioKeys.READINGS_SEEN];
    if (seen?.[step] === read_at) return false;
    dispatch(updateCustom(ScenarioKeys.READINGS_SEEN, {...seen, [step]: read_at}));
    return isLater(read_at, seen?.[step] ?? getVitalTime(getState()));
  };

/** Whether the reading shows what the answer denies, and may replace it. */
const isNewlyMet = ({answers}: SepsisEvent, question: QuestionDefinition, reading: EmrVital): boolean => {
  const report = reportOf(question, reading);
  return report?.value === true && meaningOf(question, report, answerOf(answers, question.id)) === 'answers';
};

/** Takes what the record has, and asks once whether newer vitals that are worse replace the chosen ones. */
export const fillScreening = (): Operation => (dispatch, getState) => {
  // what was pressed before the patient was found may get its time from a reading that says the same
  dispatch(fillFromRecord(getState().scenario.steps[Steps.SIRS]?.questions ?? [], handleSirsTestAnswer));
  dispatch(checkTimeZeroAutoStart());

  const {scenario} = getState();
  const set = getLastCompleteSet(getState());
  const [first] = set;
  if (!first || !dispatch(hasCome(Steps.SIRS, first))) return;
  const isWorse = pageOf(scenario, Steps.SIRS, 0).some((question) =>
    set.some(
      (reading) =>
        question.vital?.includes(reading.vitals_type_id) && isNewlyMet(scenario, question, reading),
    ),
  );
  if (isWorse) dispatch(askForUpdate(chooseVitals(first.read_at)));
};

const isPressure = ({name}: QuestionDefinition) => name === 'HypotensionSevere';

/** The newest blood pressure, if it has come since and is lower than the one that was taken. */
const lowerPressure = (): Operation<EmrVital | undefined> => (dispatch, getState) => {
  const {scenario} = getState();
  const question = pageOf(scenario, Steps.SEVERITY, 0).find(isPressure);
  const newest = getBloodPressures(getState()).at(-1);
  if (!question || !newest || !dispatch(hasCome(Steps.SEVERITY, newest))) return undefined;
  const [now, before] = [newest, answerOf(scenario.custom.vitals, question.id)].map(
    (pressure) => bloodPressure(pressure?.reading).systolic ?? NaN,
  );
  return now! < before! || isNewlyMet(scenario, question, newest) ? newest : undefined;
};

/** Whether the record has a newer result than the one that was taken for a sign. */
const hasNewResult = (state: StoreState, question: QuestionDefinition): boolean =>
  question.type === 'emrLabResult' &&
  isLater(
    fillingOf(state, question, true).link?.LabDate,
    answerOf(state.scenario.custom.vitals, question.id)?.LabDate,
  );

/** Takes what the record has, and asks once whether newer results replace those that were taken before. */
export const fillSeverity = (): Operation => (dispatch, getState) => {
  const {scenario, app} = getState();
  const page = pageOf(scenario, Steps.SEVERITY, 0);
  const asked = page.filter((question) => asksForSeverity(question, scenario));
  dispatch(fillFromRecord(asked, handleEvaluateSevSepAnser));
  dispatch(catchUpOnSeverity());
  dispatch(setStepThreeEntered(true));

  const pressure = dispatch(lowerPressure());
  const newer = page.filter((question) =>
    isPressure(question) ? pressure : !app.stepThreeEntered && hasNewResult(getState(), question),
  );
  if (!newer.length) return;
  const takeNewest = () => {
    newer.filter(isPressure).forEach(({id}) => dispatch(updateVital(id, pressure!)));
    dispatch(fillFromRecord(newer, handleEvaluateSevSepAnser, true));
  };
  dispatch(askForUpdate(takeNewest));
};

export const fillFirstTreatment = (): Operation => (dispatch, getState) => {
  const asked = pageOf(getState().scenario, Steps.SEVERITY, 1);
  dispatch(fillFromRecord(asked, answerFirstTreatment, true));
};

/** Fluids are looked up also where the bolus takes their place; a weight that was entered stays. */
export const fillThreeHours = (): Operation => (dispatch, getState) => {
  const {scenario} = getState();
  const filled = pageOf(scenario, Steps.TREATMENT, 0).filter(
    (question) =>
      question.name === 'IVFluidsInitiated' ||
      (asksInThreeHours(question, scenario) && !(isWeight(question) && isAnswered(scenario, question))),
  );
  dispatch(fillFromRecord(filled, handleThreeHourAnswer, true));
};

/** Drugs that support the pressure, and the weight for a bolus that is due only now. */
const fillLateTreatment = (): Operation => (dispatch, getState) => {
  const {scenario} = getState();
  const due = pageOf(scenario, Steps.TREATMENT, 1).filter(
    (question) =>
      asksInSixHours(question, scenario) &&
      (isVasopressor(question) || (isWeight(question) && !isAnswered(scenario, question))),
  );
  dispatch(fillFromRecord(due, handleSixHourAnswer, true));
};

export const fillSixHours = (): Operation => (dispatch, getState) => {
  const lactate = pageOf(getState().scenario, Steps.TREATMENT, 1).filter(
    ({type}) => type === 'triQuestionLac',
  );
  dispatch(fillFromRecord(lactate, handleSixHourAnswer));
  dispatch(fillLateTreatment());
};

/** A shock that an answer has shown calls for treatment that the record may know already. */
export const answerSixHours: TakeAnswers = (given) => (dispatch) => {
  dispatch(handleSixHourAnswer(given));
  if (given.some(({question}) => ['boolean', 'triQuestionLac'].includes(question.type)))
    dispatch(fillLateTreatment());
};
