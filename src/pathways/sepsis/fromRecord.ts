/** What the pages take from the medical record when they open. */
import {setStepThreeEntered} from '@/core/app/setters';
import {askAboutEvent} from '@/core/eventQuestion';
import type {Operation, StoreState} from '@/core/store';
import {readTime} from '@/core/time';
import {meaningOf, newestFirst, reportOf, type EmrReading, type Report} from '@/questiontypes/operations/emr';
import {EmrPatientSelectors} from '@/scenariomodel/emr/selectors';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {updateCustom, updateVital} from '@/scenariomodel/scenario/answering';
import {updateServer} from '@/scenariomodel/scenario/upload';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

import {
  answerFirstTreatment,
  catchUpOnSeverity,
  checkTimeZeroAutoStart,
  fillFromRecord,
  handleEvaluateSevSepAnser,
  handleSirsTestAnswer,
  handleSixHourAnswer,
  handleThreeHourAnswer,
  type TakeAnswers,
} from './answering';
import {asksInSixHours, asksInThreeHours, isVasopressor, isWeight} from './asked';
import {reportSeverity} from './deciding';
import {isAnswered, pageOf, Steps} from './event';

const {getBloodPressures, getLabsOf, getLastCompleteSet} = EmrPatientSelectors;

const isLater = (time: unknown, before: unknown): boolean => {
  const [one, other] = [readTime(time), readTime(before)];
  return Boolean(one && other && one > other);
};

const isPressure = ({name}: QuestionDefinition) => name === 'HypotensionSevere';

interface News {
  question: QuestionDefinition;
  reading: EmrReading;
  report: Report;
}

/** The newest reading or result that can answer the question, whatever that rests on. Other vitals come in sets. */
function newestFor(state: StoreState, question: QuestionDefinition): News | undefined {
  const {vital, lab = []} = question;
  const vitals = isPressure(question) ? getBloodPressures(state) : getLastCompleteSet(state);
  const readings: readonly EmrReading[] = vital
    ? vitals.filter(({vitals_type_id}) => vital.includes(vitals_type_id))
    : getLabsOf(state, lab);
  for (const reading of newestFirst(readings, ({read_at, LabDate}) => read_at ?? LabDate)) {
    const report = reportOf(question, reading);
    if (report) return {question, reading, report};
  }
  return undefined;
}

/**
 * Asks whether what has come since replaces what was taken before: once about readings and results that are worse, and
 * after each refresh about any newer result for a sign. Nothing replaces what was found after it.
 */
const askAboutNews =
  (questions: readonly QuestionDefinition[], take: TakeAnswers): Operation =>
  (dispatch, getState) => {
    const state = getState();
    const {answers, custom} = state.scenario;
    const seen = custom[ScenarioKeys.READINGS_SEEN];
    const newest = questions.flatMap((question) => newestFor(state, question) ?? []);
    const times = newest.map(({question, report}) => [question.id, report.time]);
    dispatch(updateCustom(ScenarioKeys.READINGS_SEEN, {...seen, ...Object.fromEntries(times)}));

    const isOutdated = ({question, report}: News) =>
      isLater(answerOf(answers, question.id)?.time, report.time);
    const isNews = (one: News) => {
      const {question, report} = one;
      const taken = answerOf(custom.vitals, question.id);
      if (question.type === 'emrLabResult')
        return !state.app.stepThreeEntered && isLater(report.time, taken?.LabDate) && !isOutdated(one);
      const isWorse = meaningOf(question, report, answerOf(answers, question.id)) === 'answers';
      return isWorse && seen?.[question.id] !== report.time;
    };
    const news = newest.filter(isNews);
    if (!news.length) return;

    const hasVitals = news.some(({question}) => question.vital);
    const takeNews = () => {
      const replacing = newest.filter((one) => news.includes(one) || (hasVitals && one.question.vital));
      for (const {question, reading} of replacing) {
        dispatch(updateVital(question.id, reading));
        if (reading.read_at && !isPressure(question))
          dispatch(updateCustom(ScenarioKeys.VITAL_SET_TIME, reading.read_at));
      }
      const given = replacing.filter((one) => news.includes(one) || !isOutdated(one));
      dispatch(take(given.map(({question, report}) => ({question, ...report, fromRecord: true}))));
    };
    askAboutEvent('New Patient Data', 'New patient data has been detected, select YES to update values.', [
      {text: 'Yes', onPress: takeNews},
      {text: 'No', style: 'cancel', onPress: () => dispatch(updateServer())},
    ]);
  };

/** Takes what the record has for the first step. */
export const fillScreening = (): Operation => (dispatch, getState) => {
  // what was pressed before the patient was found may get its time from a reading that says the same
  dispatch(fillFromRecord(getState().scenario.steps[Steps.SIRS]?.questions ?? [], handleSirsTestAnswer));
  dispatch(checkTimeZeroAutoStart());
  dispatch(askAboutNews(pageOf(getState().scenario, Steps.SIRS, 0), handleSirsTestAnswer));
};

export const fillSeverity = (): Operation => (dispatch, getState) => {
  const page = pageOf(getState().scenario, Steps.SEVERITY, 0);
  dispatch(fillFromRecord(page, handleEvaluateSevSepAnser));
  dispatch(catchUpOnSeverity());
  dispatch(askAboutNews(page, handleEvaluateSevSepAnser));
  dispatch(setStepThreeEntered(true));
};

/** First results for signs of a severity that was evaluated before. The list of steps asks nothing. */
export const fillEvaluated = (): Operation => (dispatch, getState) => {
  const {scenario} = getState();
  const page = pageOf(scenario, Steps.SEVERITY, 0);
  if (!page.some((question) => isAnswered(scenario, question))) return;
  dispatch(fillFromRecord(page, handleEvaluateSevSepAnser));
  dispatch(reportSeverity(scenario));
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
  // without a second lactate the newest is the first one
  const {vitals} = getState().scenario.custom;
  const measured = lactate.filter(({id}) => answerOf(vitals, id));
  dispatch(askAboutNews(measured, answerSixHours));
  dispatch(fillLateTreatment());
};

/** A shock that an answer has shown calls for treatment that the record may know already. */
export const answerSixHours: TakeAnswers = (given) => (dispatch) => {
  dispatch(handleSixHourAnswer(given));
  if (given.some(({question}) => ['boolean', 'triQuestionLac'].includes(question.type)))
    dispatch(fillLateTreatment());
};
