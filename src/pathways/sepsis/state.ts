/*
 * Holds the state of two clocks, one from arrival and one from time zero, for the open event.
 * Loading an event derives both from its answers; the start and stop actions then change one clock
 * each, and ticks bring the texts to show. A clock's start time and its running flag are set in
 * the same step, so they cannot drift apart.
 */
import {tableReducer} from '@/core/store';
import {readTime} from '@/core/time';
import {pickedTimeText} from '@/questiontypes/operations';
import {Questions} from '@/scenariomodel/keys';
import type {Entered} from '@/scenariomodel/scenario/answering';
import type {Scenario} from '@/scenariomodel/types';
import {answerOf, NO_TIME} from '@/scenariomodel/utils';

import {clocksOf} from '../clocks';

/** What "none of these are present" has cleared. It comes back if that was a wrong tap. */
interface Cleared {
  patientId: unknown;
  until: number;
  lactate: Entered[];
  time?: Date;
  byHand: boolean;
}

export interface SepsisTimerState {
  /** The open event, by its local id. */
  event: string;
  /** Milliseconds since 1970; 0 while the clock stands. */
  TimeArrival: number;
  ArrivalIsRunning: boolean;
  TimeSinceArrivalDisplay: string;
  TimeZero: number;
  TimerIsRunning: boolean;
  TimeSinceSeptic: string;
  /** A bundle is nearly due, or late. */
  TimerWarning: boolean;
  /** The bundle that is due was completed in time. */
  TimerComplete: boolean;
  cleared: Cleared | undefined;
}

const start: SepsisTimerState = {
  event: '',
  TimeArrival: 0,
  ArrivalIsRunning: false,
  TimeSinceArrivalDisplay: NO_TIME,
  TimeZero: 0,
  TimerIsRunning: false,
  TimeSinceSeptic: NO_TIME,
  TimerWarning: false,
  TimerComplete: false,
  cleared: undefined,
};

/**
 * What a tick may write. Start times and running flags are left out, so the type keeps a tick from
 * moving a clock.
 */
export type SepsisTexts = Pick<
  SepsisTimerState,
  'TimeSinceArrivalDisplay' | 'TimeSinceSeptic' | 'TimerWarning' | 'TimerComplete'
>;

/**
 * A time that cannot be read becomes NaN, which stays distinct from the 0 of a clock that stands.
 */
const runFrom = (time: string) => readTime(time)?.getTime() ?? NaN;
const arrivalFrom = (time: string) => ({TimeArrival: runFrom(time), ArrivalIsRunning: true});
const zeroFrom = (time: string) => ({TimeZero: runFrom(time), TimerIsRunning: true});

/** The clocks that an event's answers start. */
function stored({patient_scenario_id: event, answers}: Scenario): SepsisTimerState {
  // An answer that is missing or empty spreads nothing, so that clock keeps the standing values of
  // start.
  const timeZero = answerOf(answers, Questions.SEPSIS_TIME_ZERO)?.answer;
  const arrival = pickedTimeText(answerOf(answers, Questions.SEPSIS_ARRIVAL));
  return {...start, event, ...(timeZero && zeroFrom(timeZero)), ...(arrival && arrivalFrom(arrival))};
}

export const reducer = tableReducer(start, {
  RESET_SCENARIO: () => start,
  // The answers hold no display texts, so stored() resets them. The table names, for each key, the
  // fields that hang on it, and the previous state is passed along as their source.
  SET_SCENARIO: (state, event: Scenario): SepsisTimerState =>
    clocksOf(stored(event), state, {
      event: ['cleared'],
      TimeArrival: ['TimeSinceArrivalDisplay'],
      TimeZero: ['TimeSinceSeptic', 'TimerWarning', 'TimerComplete'],
    }),
  START_SEPSIS_ARRIVAL_TIMER: (state, time: string) => ({...state, ...arrivalFrom(time)}),
  STOP_SEPSIS_ARRIVAL_TIMER: (state) => ({
    ...state,
    TimeArrival: 0,
    ArrivalIsRunning: false,
    TimeSinceArrivalDisplay: NO_TIME,
  }),
  START_TIMEZERO_TIMER: (state, time: string) => ({...state, ...zeroFrom(time)}),
  // Warning and completion are measured from time zero and go with it; the arrival clock runs on.
  STOP_TIMEZERO_TIMER: (state) => ({
    ...state,
    TimeZero: 0,
    TimerIsRunning: false,
    TimeSinceSeptic: NO_TIME,
    TimerWarning: false,
    TimerComplete: false,
  }),
  SET_SEPSIS_CLEARED: (state, cleared: Cleared | undefined) => ({...state, cleared}),
  SEPSIS_TIMER_TICK: (state, texts: SepsisTexts) => ({...state, ...texts}),
});
