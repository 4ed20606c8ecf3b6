import {operations} from '@/core/runtime';
import type {Operation} from '@/core/store';

import {PALS_WEIGHT_QUESTION_NUMBER, Questions, ScenarioKeys} from '../keys';
import {outcome, updateCustom} from '../scenario/answering';
import {storeAnswer} from '../scenario/setters';
import {answerOf} from '../utils';
import {setFullPatient} from './fullPatient';

const {STEP_ONE_OUTCOME, STEP_THREE_OUTCOME, TIME_ZERO_BY_HAND} = ScenarioKeys;
const {VITAL_SET_TIME, VITAL_WARNING_MESSAGE, PALS_WEIGHT_FROM_RECORD} = ScenarioKeys;

/**
 * The open event was another patient's: whatever was read of that record answers nothing any more. What somebody has
 * entered stays.
 */
export function forgetReadings(): Operation {
  return (dispatch, getState) => {
    dispatch(setFullPatient(null));
    const {answers, custom} = getState().scenario;
    forgetWeight();
    const read = Object.keys(custom.vitals ?? {}).filter((id) => answerOf(custom.vitals, id));
    if (!read.length) return;

    for (const id of read) dispatch(storeAnswer(id, null));
    if (!custom[TIME_ZERO_BY_HAND] && answerOf(answers, Questions.SEPSIS_TIME_ZERO))
      dispatch(storeAnswer(Questions.SEPSIS_TIME_ZERO, null));
    dispatch(updateCustom('vitals', {}));
    dispatch(updateCustom(VITAL_SET_TIME, null));
    dispatch(updateCustom(VITAL_WARNING_MESSAGE, ''));
    for (const step of [STEP_ONE_OUTCOME, STEP_THREE_OUTCOME]) dispatch(outcome(step, null));

    /** The doses of a running code can't do without a weight: it stands as an estimate until a better one comes. */
    function forgetWeight(): void {
      const weight = answerOf(answers, PALS_WEIGHT_QUESTION_NUMBER);
      if (!weight?.answer || weight.answer !== custom[PALS_WEIGHT_FROM_RECORD]) return;
      dispatch(updateCustom(PALS_WEIGHT_FROM_RECORD, ''));
      operations().enterWeight({...weight, answer: weight.answer, estimatedWeight: true});
    }
  };
}
