import {tableReducer} from '@/core/store';
import {Questions} from '@/scenariomodel/keys';
import type {Scenario} from '@/scenariomodel/types';
import {answerOf, NO_TIME} from '@/scenariomodel/utils';

import {clocksOf} from '../clocks';

export interface StrokeTimerState {
  /** The open event, by its local id. */
  event: string;
  /** The time as it was answered; 0 while the clock stands. */
  TimeArrival: string | 0;
  ArrivalTimerRunning: boolean;
  DisplayTime: string;
  /** Half an hour has passed and something of the third step is still open. */
  ArrivalMediumWarn: boolean;
  LastNormal: string | 0;
  NormalTimerRunning: boolean;
  DisplayTimeNormal: string;
  /** Half an hour before the windows of 3 and of 4.5 hours close. */
  NormalMediumWarn: boolean;
  NormalLongWarn: boolean;
  /** A candidate got the drug. */
  TimerComplete: boolean;
}

const start: StrokeTimerState = {
  event: '',
  TimeArrival: 0,
  ArrivalTimerRunning: false,
  DisplayTime: NO_TIME,
  ArrivalMediumWarn: false,
  LastNormal: 0,
  NormalTimerRunning: false,
  DisplayTimeNormal: NO_TIME,
  NormalMediumWarn: false,
  NormalLongWarn: false,
  TimerComplete: false,
};

export type StrokeTexts = Omit<
  StrokeTimerState,
  'event' | 'TimeArrival' | 'ArrivalTimerRunning' | 'LastNormal' | 'NormalTimerRunning'
>;

const arrivalFrom = (time: string) => ({TimeArrival: time, ArrivalTimerRunning: true});
const normalFrom = (time: string) => ({LastNormal: time, NormalTimerRunning: true});

/** The clocks that an event's answers start. */
function stored({patient_scenario_id: event, answers}: Scenario): StrokeTimerState {
  const normal = answerOf(answers, Questions.STROKE_LAST_NORMAL);
  const arrival = answerOf(answers, Questions.STROKE_ARRIVAL);
  return {
    ...start,
    event,
    ...(normal?.answer && normal.SelectionText && normalFrom(normal.SelectionText)),
    ...(arrival?.answer && arrival.selectionText && arrivalFrom(arrival.selectionText)),
  };
}

export const reducer = tableReducer(start, {
  RESET_SCENARIO: () => start,
  SET_SCENARIO: (state, event: Scenario): StrokeTimerState =>
    clocksOf(stored(event), state, {
      TimeArrival: ['DisplayTime', 'ArrivalMediumWarn'],
      LastNormal: ['DisplayTimeNormal', 'NormalMediumWarn', 'NormalLongWarn', 'TimerComplete'],
    }),
  START_ARRIVAL_TIMER: (state, time: string) => ({...state, ...arrivalFrom(time)}),
  STOP_ARRIVAL_TIMER: (state) => ({
    ...state,
    TimeArrival: 0,
    ArrivalTimerRunning: false,
    DisplayTime: NO_TIME,
  }),
  START_NORMAL_TIMER: (state, time: string) => ({...state, ...normalFrom(time)}),
  STOP_NORMAL_TIMER: (state) => ({
    ...state,
    LastNormal: 0,
    NormalTimerRunning: false,
    DisplayTimeNormal: NO_TIME,
  }),
  STROKE_TIMER_TICK: (state, texts: StrokeTexts) => ({...state, ...texts}),
});
