/*
 * Starts and stops the two stroke clocks of the timer state and renews what they display. A
 * started last-normal clock is followed by word to the team, and a stopped one is preceded by the
 * removal of the event's notices. The tick works out new clock values from the state and the
 * current time and hands them on for the reducer.
 */
import {LocalNoticeScheduler} from '@/core/reminders';
import {setter, type Operation} from '@/core/store';
import {tellTeam} from '@/scenariomodel/scenario/tellTeam';

import {mayRecord, show} from '../clocks';
import {tickStroke} from './clocks';

export const startArrivalTimer = setter('START_ARRIVAL_TIMER');
export const stopArrivalTimer = () => ({type: 'STOP_ARRIVAL_TIMER'}) as const;

export const startNormalTimer =
  (time: string): Operation =>
  (dispatch, getState) => {
    // The reducer keeps this time as LastNormal and marks the clock as running.
    dispatch({type: 'START_NORMAL_TIMER', payload: time});
    tellTeam(getState().scenario.patient_scenario_id);
  };

export const stopNormalTimer = (): Operation => (dispatch, getState) => {
  LocalNoticeScheduler.removeCancelScenarioNotices(getState().scenario.serverId);
  dispatch({type: 'STOP_NORMAL_TIMER'});
};

/** Once a second, while the patient bar is on display. */
export const tick = (): Operation => (_, getState) => {
  const state = getState();
  const next = tickStroke(state.timer, state.scenario, new Date(), mayRecord(state));
  show(next, state.timer, setter('STROKE_TIMER_TICK'));
};

/** Nothing takes this action; both pathways have one under this name. */
export const setLastNormalNoticeId = (noticeId: string) =>
  ({type: 'SET_LAST_NORMAL_NOTICE_ID', payload: noticeId}) as const;
