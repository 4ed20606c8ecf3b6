/** What "no SIRS" and "none of these are present" clear, and how a wrong tap is taken back. */
import type {Operation} from '@/core/store';
import {readTime} from '@/core/time';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {answerAll} from '@/scenariomodel/scenario/answering';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

import {isAnswered, pageOf, Steps, timeZeroOf, type SepsisEvent} from './event';
import {setTimeZero} from './operations';

const WRONG_TAP_MILLISECONDS = 5 * 60_000;

const drawnLactate = (event: SepsisEvent) =>
  pageOf(event, Steps.INFECTION, 1).filter(
    (question) => question.name === 'DrawSTATLactate' && isAnswered(event, question),
  );

/** Remembers time zero, and a lactate that was drawn, for a while. */
const keep =
  (lactate: readonly QuestionDefinition[]): Operation =>
  (dispatch, getState) => {
    const event = getState().scenario;
    const payload = {
      patientId: event.patient?.emr_patient_id,
      until: Date.now() + WRONG_TAP_MILLISECONDS,
      lactate: lactate.map((question) => ({
        question,
        value: true,
        time: answerOf(event.answers, question.id)?.time,
      })),
      time: readTime(timeZeroOf(event)) ?? undefined,
      byHand: Boolean(event.custom[ScenarioKeys.TIME_ZERO_BY_HAND]),
    };
    dispatch({type: 'SET_SEPSIS_CLEARED', payload});
  };

export const withoutInfection = (): Operation => (dispatch, getState) => {
  const event = getState().scenario;
  const lactate = drawnLactate(event);
  const time = timeZeroOf(event);
  if (!lactate.length && !time) return;
  dispatch(keep(lactate));
  if (lactate.length) dispatch(answerAll(lactate.map((question) => ({question, value: false}))));
  if (time) dispatch(setTimeZero(null, {byHand: true}));
};

/** A time zero that was set by hand stays. */
export const withoutSirs = (): Operation => (dispatch, getState) => {
  const event = getState().scenario;
  if (!timeZeroOf(event) || event.custom[ScenarioKeys.TIME_ZERO_BY_HAND]) return;
  dispatch(keep([]));
  dispatch(setTimeZero(null, {byHand: false}));
};

/** Whoever puts it right within minutes has tapped the wrong row: the treatment counts from where it did. */
export const takeBackWrongTap = (): Operation => (dispatch, getState) => {
  const {sepsisTimer, scenario} = getState();
  const {cleared} = sepsisTimer;
  if (!cleared) return;
  dispatch({type: 'SET_SEPSIS_CLEARED', payload: undefined});
  if (cleared.patientId !== scenario.patient?.emr_patient_id || Date.now() > cleared.until) return;
  if (cleared.lactate.length) dispatch(answerAll(cleared.lactate));
  if (cleared.time) dispatch(setTimeZero(cleared.time, {byHand: cleared.byHand}));
};
