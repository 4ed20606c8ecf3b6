/** What the pages take from the medical record when they open. */
import {askAboutEvent} from '@/core/eventQuestion';
import type {Operation, StoreState} from '@/core/store';
import {isLater} from '@/core/time';
import {meaningOf, newestFirst, reportOf, type EmrReading, type Report} from '@/questiontypes/operations/emr';
import {EmrPatientSelectors} from '@/scenariomodel/emr/selectors';
import {ScenarioKeys, StepButtonState} from '@/scenariomodel/keys';
import {Outcomes} from '@/scenariomodel/outcomes';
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
import {isAnswered, outcomeOf, pageOf, Steps} from './event';

const {getBloodPressures, getLabsOf, getLastCompleteSet} = EmrPatientSelectors;

const isPressure = ({name}: QuestionDefinition) => name === 'HypotensionSevere';

/** Takes what the record has for the first step. */
export const fillScreening = (): Operation => (dispatch, getState) => {
  // what was pressed before the patient was found may get its time from a reading that says the same
  dispatch(fillFromRecord(getState().scenario.steps[Steps.SIRS]?.questions ?? [], handleSirsTestAnswer));
  dispatch(checkTimeZeroAutoStart());
};

export const fillSeverity = (): Operation => (dispatch, getState) => {
  dispatch(fillFromRecord(pageOf(getState().scenario, Steps.SEVERITY, 0), handleEvaluateSevSepAnser));
  dispatch(catchUpOnSeverity());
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

/** What was given for a severity that is known, also where nobody opens its page. */
export const fillTreatment = (): Operation => (dispatch, getState) => {
  const {scenario} = getState();
  const severity = outcomeOf(scenario, ScenarioKeys.STEP_THREE_OUTCOME);
  if (severity === Outcomes.PATIENT_HAS_NON_SEVERE_SEPSIS_ID) return void dispatch(fillFirstTreatment());
  const isLocked = scenario.custom[ScenarioKeys.BUTTON_STATE]?.[Steps.TREATMENT] === StepButtonState.LOCKED;
  if (severity === undefined || isLocked) return;
  const orders = pageOf(scenario, Steps.TREATMENT, 0).filter(({order, med}) => order ?? med);
  dispatch(fillFromRecord(orders, handleThreeHourAnswer, true));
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

interface News {
  question: QuestionDefinition;
  reading: EmrReading;
  report: Report;
  take: TakeAnswers;
}

/** The questions that are compared with what has come since, and who takes their answers. */
const COMPARED: readonly [step: number, page: number, take: TakeAnswers][] = [
  [Steps.SIRS, 0, handleSirsTestAnswer],
  [Steps.SEVERITY, 0, handleEvaluateSevSepAnser],
  [Steps.TREATMENT, 1, answerSixHours],
];

/** The newest readings and results for questions that were looked at, whatever these rest on. */
const newestReadings = (state: StoreState): News[] =>
  COMPARED.flatMap(([step, page, take]) =>
    pageOf(state.scenario, step, page)
      .filter(
        (question) =>
          !isWeight(question) &&
          (isAnswered(state.scenario, question) || answerOf(state.scenario.custom.vitals, question.id)),
      )
      .flatMap((question) => newestFor(state, question) ?? [])
      .map((found) => ({...found, take})),
  );

/** Other vitals than the blood pressure come in sets. */
function newestFor(state: StoreState, question: QuestionDefinition): Omit<News, 'take'> | undefined {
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

const isOfSet = ({question}: News) => Boolean(question.vital) && !isPressure(question);

/** "Lactate 5.0" */
function textOf({question, reading}: News): string {
  const [name] = (question.text ?? '').split(/ [<>]/);
  const short = isPressure(question) ? 'BP' : question.type === 'triQuestionLac' ? 'Lactate' : name;
  return `${short} ${reading.reading ?? reading.Value}`;
}

/**
 * Asks whether what has come since replaces what was taken before: once about readings and results that are worse, and
 * about newer results that change a sign either way. Nothing replaces what was found after it.
 */
const askAboutNews =
  (isReported: boolean): Operation =>
  (dispatch, getState) => {
    const state = getState();
    const {answers, custom} = state.scenario;
    const seen = custom[ScenarioKeys.READINGS_SEEN];
    const newest = newestReadings(state);
    if (!newest.length) return;
    const times = newest.map(({question, report}) => [question.id, report.time]);
    dispatch(updateCustom(ScenarioKeys.READINGS_SEEN, {...seen, ...Object.fromEntries(times)}));

    const isOutdated = ({question, report}: News) =>
      isLater(answerOf(answers, question.id)?.time, report.time);
    // a sample that one of the lactates rests on is no news for the other
    const lactates = newest.flatMap(({question}) =>
      question.type === 'triQuestionLac' ? (answerOf(custom.vitals, question.id)?.LabDate ?? []) : [],
    );
    const isTaken = ({question, report}: News) =>
      question.type === 'triQuestionLac' && lactates.some((time) => !isLater(report.time, time));
    const isNews = (one: News) => {
      const {question, report} = one;
      const answer = answerOf(answers, question.id);
      if (seen?.[question.id] === report.time || isTaken(one)) return false;
      if (question.type !== 'emrLabResult') return meaningOf(question, report, answer) === 'answers';
      const isOther = report.value !== Boolean(answer);
      return (
        isOther && isLater(report.time, answerOf(custom.vitals, question.id)?.LabDate) && !isOutdated(one)
      );
    };
    const news = newest
      .filter(isNews)
      .filter(({reading}, place, all) => all.findIndex((one) => one.reading === reading) === place);
    if (!news.length) return;

    const replacing = newest.filter((one) => news.includes(one) || (news.some(isOfSet) && isOfSet(one)));
    const given = replacing.filter((one) => news.includes(one) || !isOutdated(one));
    const takeNews = () => {
      const {scenario: before} = getState();
      for (const {question, reading} of replacing) {
        dispatch(updateVital(question.id, reading));
        if (reading.read_at && !isPressure(question))
          dispatch(updateCustom(ScenarioKeys.VITAL_SET_TIME, reading.read_at));
      }
      for (const [, , take] of COMPARED) {
        const taken = given.filter((one) => one.take === take);
        if (taken.length)
          dispatch(take(taken.map(({question, report}) => ({question, ...report, fromRecord: true}))));
      }
      if (isReported) dispatch(reportSeverity(before));
      dispatch(fillTreatment());
    };
    const question = 'New patient data has been detected, select YES to update values.';
    askAboutEvent('New Patient Data', `${question}\n\n${given.map(textOf).join(', ')}`, [
      {text: 'Yes', onPress: takeNews},
      {text: 'No', style: 'cancel', onPress: () => dispatch(updateServer())},
    ]);
  };

/**
 * On every page: first results for signs of a severity that was evaluated before, and the question about what is worse
 * than before. `isReported`: the record system hears at once of another severity.
 */
export const fillEvaluated =
  ({isReported} = {isReported: true}): Operation =>
  (dispatch, getState) => {
    const {scenario} = getState();
    const page = pageOf(scenario, Steps.SEVERITY, 0);
    if (page.some((question) => isAnswered(scenario, question))) {
      dispatch(fillFromRecord(page, handleEvaluateSevSepAnser));
      if (isReported) dispatch(reportSeverity(scenario));
    }
    dispatch(askAboutNews(isReported));
  };
