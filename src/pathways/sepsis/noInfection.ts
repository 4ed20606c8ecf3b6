/** What "none of these are present" clears, and how a wrong tap on it is taken back. */
import type {Operation} from '@/core/store';
import {readTime} from '@/core/time';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {answerAll} from '@/scenariomodel/scenario/answering';
import {answerOf} from '@/scenariomodel/utils';

import {isAnswered, pageOf, Steps, timeZeroOf, type SepsisEvent} from './event';
import {setTimeZero} from './operations';

const WRONG_TAP_MILLISECONDS = 5 * 60_000;

const drawnLactate = (event: SepsisEvent) =>
  pageOf(event, Steps.INFECTION, 1).filter(
    (question) => question.name === 'DrawSTATLactate' && isAnswered(event, question),
  );

export const withoutInfection = (): Operation => (dispatch, getState) => {
  const event = getState().scenario;
  const lactate = drawnLactate(event);
  const time = readTime(timeZeroOf(event)) ?? undefined;
  // With nothing to clear, what an earlier tap has put aside stays as it is and isn't replaced by
  // an empty entry.
  if (!lactate.length && !time) return;
  // Taken from the event as it was before the clearing below. The lactate keeps its own time and
  // time zero its mark of being set by hand, so both can come back unchanged.
  const cleared = {
    patientId: event.patient?.emr_patient_id,
    until: Date.now() + WRONG_TAP_MILLISECONDS,
    lactate: lactate.map((question) => ({
      question,
      value: true,
      time: answerOf(event.answers, question.id)?.time,
    })),
    time,
    byHand: Boolean(event.custom[ScenarioKeys.TIME_ZERO_BY_HAND]),
  };
  dispatch({type: 'SET_SEPSIS_CLEARED', payload: cleared});
  if (lactate.length) dispatch(answerAll(lactate.map((question) => ({question, value: false}))));
  if (time) dispatch(setTimeZero(null, {byHand: true}));
};

/** Whoever names a sign right after has tapped the wrong row: the treatment counts from where it did. */
export const takeBackWrongTap = (): Operation => (dispatch, getState) => {
  const {sepsisTimer, scenario} = getState();
  const {cleared} = sepsisTimer;
  if (!cleared) return;
  // Forgotten before the checks, so it is used at most once, and an entry of another patient or
  // one that is too old is dropped as well.
  dispatch({type: 'SET_SEPSIS_CLEARED', payload: undefined});
  if (cleared.patientId !== scenario.patient?.emr_patient_id || Date.now() > cleared.until) return;
  if (cleared.lactate.length) dispatch(answerAll(cleared.lactate));
  // Clearing had marked time zero as set by hand; the mark from before is restored with the time.
  if (cleared.time) dispatch(setTimeZero(cleared.time, {byHand: cleared.byHand}));
};
