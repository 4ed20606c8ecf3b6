import {getReadOnly} from '@/core/owner';
import {RequestQueue} from '@/core/queue';
import {LocalNoticeScheduler} from '@/core/reminders';
import {ScenarioSelectors} from '@/core/selectors';
import {setter, type Operation} from '@/core/store';
import {longDateText, readTime} from '@/core/time';
import {askForTime} from '@/platform/dialogs';
import {Questions, ScenarioKeys} from '@/scenariomodel/keys';
import {answerAll, setScenarioNotifications, updateCustom} from '@/scenariomodel/scenario/answering';
import {tellTeam} from '@/scenariomodel/scenario/tellTeam';
import {answerOf} from '@/scenariomodel/utils';

import {show} from '../clocks';
import {isTreatmentBegun} from './bundles';
import {tickSepsis} from './clocks';
import {updateThreeHourCompletion} from './deciding';

export const startSepsisArrivalTimer = setter('START_SEPSIS_ARRIVAL_TIMER');
export const stopSepsisArrivalTimer = () => ({type: 'STOP_SEPSIS_ARRIVAL_TIMER'}) as const;

/** Once a second, while the patient bar is on display. */
export const sepsisTick = (): Operation => (_, getState) => {
  const {sepsisTimer, scenario} = getState();
  show(tickSepsis(sepsisTimer, scenario, new Date()), sepsisTimer, setter('SEPSIS_TIMER_TICK'));
};

/** The reminders counted from another time zero. `setScenarioNotifications` plans those that hold now. */
function cancelReminders(localId: string): void {
  const serverId = RequestQueue.getServerIdFromKmap(localId);
  LocalNoticeScheduler.removeCancelNoticeId(serverId, 'SEPSIS_THREE_HOUR_NOTICE');
  LocalNoticeScheduler.removeCancelNoticeId(serverId, 'SEPSIS_SIX_HOUR_NOTICE');
}

export const startTimeZeroTimer =
  (time: string): Operation =>
  (dispatch, getState) => {
    dispatch({type: 'START_TIMEZERO_TIMER', payload: time});
    const {patient_scenario_id: localId, answers} = getState().scenario;
    cancelReminders(localId);
    const bundles = [
      ScenarioKeys.THREE_HOUR_BUNDLE_COMPLETE_OUTCOME,
      ScenarioKeys.SIX_HOUR_BUNDLE_COMPLETE_OUTCOME,
    ];
    if (!bundles.every((key) => answerOf(answers, key))) tellTeam(localId);
  };

export const stopTimeZeroTimer = (): Operation => (dispatch, getState) => {
  cancelReminders(getState().scenario.patient_scenario_id);
  dispatch({type: 'STOP_TIMEZERO_TIMER'});
};

/**
 * Stores a new time zero, or none, and lets clock and reminders follow it. One that was chosen by hand stays until it
 * is cleared by hand: readings of the record system don't replace it.
 */
export const setTimeZero =
  (time: Date | null, {byHand}: {byHand: boolean}): Operation =>
  (dispatch, getState) => {
    const state = getState();
    const question = ScenarioSelectors.getQuestion(state, Questions.SEPSIS_TIME_ZERO) ?? {
      id: Questions.SEPSIS_TIME_ZERO,
      type: 'boolTimer',
    };
    const stored = readTime(answerOf(state.scenario.answers, Questions.SEPSIS_TIME_ZERO)?.answer);
    const isUnchanged = stored?.getTime() === time?.getTime();
    if (!byHand && (isUnchanged || state.scenario.custom[ScenarioKeys.TIME_ZERO_BY_HAND])) return;

    const text = time && longDateText(time, true);
    if (byHand) dispatch(updateCustom(ScenarioKeys.TIME_ZERO_BY_HAND, time !== null));
    dispatch(answerAll([{question, value: text ?? '', fromRecord: !byHand}]));
    // by it the orders of the medical record are in time, or late
    if (text && isTreatmentBegun(getState().scenario)) dispatch(updateThreeHourCompletion());
    dispatch(text ? startTimeZeroTimer(text) : stopTimeZeroTimer());
    dispatch(sepsisTick()); // the bar says at once what the clock counts from
    dispatch(setScenarioNotifications());
  };

/** Asks for the time zero of an event that the record system feeds. */
export const askForTimeZero = (): Operation<Promise<void>> => async (dispatch, getState) => {
  const {answers, patient_scenario_id: localId} = getState().scenario;
  const stored = readTime(answerOf(answers, Questions.SEPSIS_TIME_ZERO)?.answer);
  // the event may get a new owner, or another one may open
  const isOutdated = () => getState().scenario.patient_scenario_id !== localId || getReadOnly(getState());
  const time = await askForTime('Time Zero', stored, isOutdated);
  if (time && !isOutdated()) dispatch(setTimeZero(time, {byHand: true}));
};
