/** What the pages take from the medical record when they open. */
import {askAboutEvent} from '@/core/eventQuestion';
import type {Operation} from '@/core/store';
import {closeDialog, openDialogs} from '@/platform/dialogs';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {Outcomes} from '@/scenariomodel/outcomes';
import {updateCustom, updateStep, updateVital} from '@/scenariomodel/scenario/answering';
import {updateServer} from '@/scenariomodel/scenario/upload';
import type {QuestionDefinition} from '@/scenariomodel/types';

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
import {asksInSixHours, asksInThreeHours, isWeight, type Asks} from './asked';
import {reportSeverity} from './deciding';
import {isAnswered, isTreatmentLocked, outcomeOf, pageOf, Steps} from './event';
import {isNews, newestReadings, textOf, waitsForItsPage, type Newest} from './news';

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

const isOrder = ({order, med}: QuestionDefinition) => Boolean(order ?? med);

/** Orders of one page of the bundles, and the weight for a bolus. One that was entered stays. */
const fillBundle =
  (page: number, asks: Asks, take: TakeAnswers): Operation =>
  (dispatch, getState) => {
    const {scenario} = getState();
    const due = pageOf(scenario, Steps.TREATMENT, page).filter(
      (question) =>
        asks(question, scenario) &&
        (isOrder(question) || (isWeight(question) && !isAnswered(scenario, question))),
    );
    dispatch(fillFromRecord(due, take, true));
  };

/** Fluids are looked up also where the bolus takes their place. */
export const fillThreeHours = (): Operation =>
  fillBundle(
    0,
    (question, event) => isOrder(question) || asksInThreeHours(question, event),
    handleThreeHourAnswer,
  );

/** Drugs that support the pressure, and the weight for a bolus that is due only now. */
const fillLateTreatment = (): Operation => fillBundle(1, asksInSixHours, handleSixHourAnswer);

/** What was given for a severity that is known, also where nobody opens its page. */
export const fillTreatment = (): Operation => (dispatch, getState) => {
  const {scenario} = getState();
  const severity = outcomeOf(scenario, ScenarioKeys.STEP_THREE_OUTCOME);
  if (severity === Outcomes.PATIENT_HAS_NON_SEVERE_SEPSIS_ID) return void dispatch(fillFirstTreatment());
  if (severity !== undefined && !isTreatmentLocked(scenario))
    dispatch(fillBundle(0, isOrder, handleThreeHourAnswer));
};

export const fillSixHours = (): Operation => (dispatch, getState) => {
  const results = pageOf(getState().scenario, Steps.TREATMENT, 1).filter(({lab}) => lab);
  dispatch(fillFromRecord(results, handleSixHourAnswer));
  dispatch(fillLateTreatment());
};

/** A shock that an answer has shown calls for treatment that the record may know already. */
export const answerSixHours: TakeAnswers = (given) => (dispatch) => {
  dispatch(handleSixHourAnswer(given));
  if (given.some(({question}) => ['boolean', 'triQuestionLac'].includes(question.type)))
    dispatch(fillLateTreatment());
};

/** Who takes what is new for a step. */
const TAKES: readonly [step: number, take: TakeAnswers][] = [
  [Steps.SIRS, handleSirsTestAnswer],
  [Steps.SEVERITY, handleEvaluateSevSepAnser],
  [Steps.TREATMENT, answerSixHours],
];

/** Nobody is asked about them again. */
const settle =
  (readings: readonly Newest[]): Operation =>
  (dispatch, getState) => {
    const seen = getState().scenario.custom[ScenarioKeys.READINGS_SEEN];
    const marks = readings.map(({question, mark}) => [question.id, mark]);
    dispatch(updateCustom(ScenarioKeys.READINGS_SEEN, {...seen, ...Object.fromEntries(marks)}));
  };

/** Where no reading stands beside an answer, the refused one does from now on: no page takes it later. */
const refuseNews =
  (news: readonly Newest[]): Operation =>
  (dispatch) => {
    dispatch(settle(news));
    for (const {question, reading, linked} of news) if (!linked) dispatch(updateVital(question.id, reading));
    dispatch(updateServer());
  };

const takeNews =
  (news: readonly Newest[], isEvaluating: boolean): Operation =>
  (dispatch, getState) => {
    const {scenario: before} = getState();
    dispatch(settle(news));
    for (const {question, reading} of news) dispatch(updateVital(question.id, reading));
    for (const [step, take] of TAKES) {
      const given = news.filter((one) => one.step === step);
      if (given.length)
        dispatch(take(given.map(({question, value, time}) => ({question, value, time, fromRecord: true}))));
    }
    if (!isEvaluating) dispatch(reportSeverity(before));
    dispatch(fillTreatment());
  };

const TITLE = 'New Patient Data';

/** Asks whether what has come since replaces what was taken before, until somebody has answered. */
const askAboutNews =
  (isEvaluating: boolean): Operation =>
  (dispatch, getState) => {
    for (const asked of openDialogs()) if (asked.title === TITLE) closeDialog(asked);
    const {scenario} = getState();
    const newest = newestReadings(getState()).filter(
      (one) => (isEvaluating && one.step === Steps.SEVERITY) || !waitsForItsPage(scenario, one),
    );
    if (!newest.length) return;
    const seen = scenario.custom[ScenarioKeys.READINGS_SEEN];
    const news = newest.filter((one) => seen?.[one.question.id] !== one.mark && isNews(one));
    dispatch(settle(newest.filter((one) => !news.includes(one))));
    if (!news.length) return;
    const question = 'New patient data has been detected, select YES to update values.';
    // neither is a way out: a phone that locks presses none of them
    askAboutEvent(TITLE, `${question}\n\n${news.map(textOf).join(', ')}`, [
      {text: 'No', onPress: () => dispatch(refuseNews(news))},
      {text: 'Yes', onPress: () => dispatch(takeNews(news, isEvaluating))},
    ]);
  };

/**
 * On every page: the steps by what was just read, first results for signs of a severity that was evaluated before, and
 * the question about what is worse than before. The page of these signs (`isEvaluating`) also asks about better ones, and
 * the record system hears of another severity when somebody leaves it; of one that was found elsewhere it hears at once.
 */
export const fillEvaluated =
  (isEvaluating = false): Operation =>
  (dispatch, getState) => {
    dispatch(updateStep());
    const {scenario} = getState();
    const page = pageOf(scenario, Steps.SEVERITY, 0);
    if (page.some((question) => isAnswered(scenario, question))) {
      dispatch(fillFromRecord(page, handleEvaluateSevSepAnser));
      if (!isEvaluating) dispatch(reportSeverity(scenario));
    }
    dispatch(askAboutNews(isEvaluating));
  };
