/** What "none of these are present" clears, and how a wrong tap on it is taken back. */
import type {Operation} from '@/core/store';
import {readTime} from '@/core/time';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {answerAll, type Entered} from '@/scenariomodel/scenario/answering';
import type {Scenario} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

import {isAnswered, pageOf, Steps, timeZeroOf, type SepsisEvent} from './event';
import {setTimeZero} from './operations';

const WRONG_TAP_MILLISECONDS = 5 * 60_000;

/** What was cleared, of which event and patient. */
let cleared: {of: string; until: number; lactate: Entered[]; time?: Date; byHand: boolean} | undefined;

const nameOf = ({patient_scenario_id: localId, patient}: Scenario) =>
  [localId, patient?.emr_patient_id].join('|');

const drawnLactate = (event: SepsisEvent) =>
  pageOf(event, Steps.INFECTION, 1).filter(
    (question) => question.name === 'DrawSTATLactate' && isAnswered(event, question),
  );

export const withoutInfection = (): Operation => (dispatch, getState) => {
  const event = getState().scenario;
  const lactate = drawnLactate(event);
  const time = readTime(timeZeroOf(event)) ?? undefined;
  if (!lactate.length && !time) return;
  cleared = {
    of: nameOf(event),
    until: Date.now() + WRONG_TAP_MILLISECONDS,
    lactate: lactate.map((question) => ({
      question,
      value: true,
      time: answerOf(event.answers, question.id)?.time,
    })),
    time,
    byHand: Boolean(event.custom[ScenarioKeys.TIME_ZERO_BY_HAND]),
  };
  if (lactate.length) dispatch(answerAll(lactate.map((question) => ({question, value: false}))));
  if (time) dispatch(setTimeZero(null, {byHand: true}));
};

/** Whoever names a sign right after has tapped the wrong row: the treatment counts from where it did. */
export const takeBackWrongTap = (): Operation => (dispatch, getState) => {
  const last = cleared;
  cleared = undefined;
  if (!last || last.of !== nameOf(getState().scenario) || Date.now() > last.until) return;
  if (last.lactate.length) dispatch(answerAll(last.lactate));
  if (last.time) dispatch(setTimeZero(last.time, {byHand: last.byHand}));
};
