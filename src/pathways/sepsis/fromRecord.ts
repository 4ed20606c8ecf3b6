/** What the pages of severity and treatment take from the medical record when they open. */
import {setStepThreeEntered} from '@/core/app/setters';
import {askAboutEvent} from '@/core/eventQuestion';
import type {Operation, StoreState} from '@/core/store';
import {readTime} from '@/core/time';
import {fillingOf} from '@/scenariomodel/emr/filling';
import type {EmrLab} from '@/scenariomodel/emr/types';
import type {Scenario} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

import {mayRecord} from '../clocks';
import {
  answerFirstTreatment,
  catchUpOnSeverity,
  fillFromRecord,
  handleEvaluateSevSepAnser,
  handleSixHourAnswer,
  handleThreeHourAnswer,
  type TakeAnswers,
} from './answering';
import {asksForSeverity, asksInSixHours, asksInThreeHours, isVasopressor, isWeight} from './asked';
import {isAnswered, pageOf, Steps, type SepsisEvent} from './event';

const signs = (event: SepsisEvent) =>
  pageOf(event, Steps.SEVERITY, 0).filter(({type}) => type === 'emrLabResult');

/** Whether the record has a newer result than the one that was kept for a sign. */
const hasNewResult = (state: StoreState, kept: Scenario['custom']['vitals']): boolean =>
  signs(state.scenario).some((question) => {
    const [before, newest] = [answerOf(kept, question.id), fillingOf(state, question, true).link].map(
      (result) => readTime((result as EmrLab | undefined)?.LabDate),
    );
    return before && newest && newest > before;
  });

/** Takes what the record has, and asks once whether newer results replace those that were taken before. */
export const fillSeverity = (): Operation => (dispatch, getState) => {
  const {scenario} = getState();
  const asked = pageOf(scenario, Steps.SEVERITY, 0).filter((question) => asksForSeverity(question, scenario));
  dispatch(fillFromRecord(asked, handleEvaluateSevSepAnser));
  dispatch(catchUpOnSeverity());
  if (getState().app.stepThreeEntered) return;
  dispatch(setStepThreeEntered(true));
  if (!mayRecord(getState()) || !hasNewResult(getState(), scenario.custom.vitals)) return;

  const takeNewest = () => dispatch(fillFromRecord(signs(scenario), handleEvaluateSevSepAnser, true));
  askAboutEvent('New Patient Data', 'New patient data has been detected, select YES to update values.', [
    {text: 'Yes', onPress: takeNewest},
    {text: 'No', style: 'cancel'},
  ]);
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
