/** What "none of these are present" clears, and how a wrong tap on it is taken back. */
import type {Operation} from '@/core/store';
import {readTime} from '@/core/time';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {answerAll} from '@/scenariomodel/scenario/answering';
import type {Scenario} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

import {isAnswered, pageOf, Steps, timeZeroOf, type SepsisEvent} from './event';
import {setTimeZero} from './operations';

const WRONG_TAP_MILLISECONDS = 5 * 60_000;

/** The event before its time zero and its lactate were cleared. */
let before: {event: Scenario; until: number} | undefined;

const drawnLactate = (event: SepsisEvent) =>
  pageOf(event, Steps.INFECTION, 1).filter(
    (question) => question.name === 'DrawSTATLactate' && isAnswered(event, question),
  );

export const withoutInfection = (): Operation => (dispatch, getState) => {
  const event = getState().scenario;
  const lactate = drawnLactate(event);
  const time = timeZeroOf(event);
  if (!lactate.length && !time) return;
  before = {event, until: Date.now() + WRONG_TAP_MILLISECONDS};
  if (lactate.length) dispatch(answerAll(lactate.map((question) => ({question, value: false}))));
  if (time) dispatch(setTimeZero(null, {byHand: true}));
};

/** Whoever names a sign right after has tapped the wrong row: the treatment counts from where it did. */
export const takeBackWrongTap = (): Operation => (dispatch, getState) => {
  const {event, until = 0} = before ?? {};
  before = undefined;
  if (event?.patient_scenario_id !== getState().scenario.patient_scenario_id || Date.now() > until) return;
  const lactate = drawnLactate(event).map((question) => ({
    question,
    value: true,
    time: answerOf(event.answers, question.id)?.time,
  }));
  if (lactate.length) dispatch(answerAll(lactate));
  const time = readTime(timeZeroOf(event));
  if (time) dispatch(setTimeZero(time, {byHand: Boolean(event.custom[ScenarioKeys.TIME_ZERO_BY_HAND])}));
};
