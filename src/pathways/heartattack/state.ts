/*
 * Holds the two clocks of the open event, onset and arrival: when each started, whether it runs,
 * and the text shown for it. Opening an event builds them from its answers, actions start and stop
 * them, and ticks replace only the texts. An onset known only as an estimate has no running clock,
 * just a fixed text.
 */
import {tableReducer} from '@/core/store';
import {Questions} from '@/scenariomodel/keys';
import type {Scenario} from '@/scenariomodel/types';
import {answerOf, NO_TIME} from '@/scenariomodel/utils';

import {clocksOf} from '../clocks';
import {isOnsetOver12Hours} from './rules';

export interface HeartAttackTimerState {
  /** The open event, by its local id. */
  event: string;
  /** The time as it was answered; 0 while the clock stands. */
  Onset: string | 0;
  HeartAttackOnsetTimerRunning: boolean;
  /** Or ">12h" and "<12h", where nobody knows it better. */
  HeartAttackDisplayTimeOnset: string;
  /** Null until the onset is given. */
  HeartAttackOnsetGreaterThan12Hours: boolean | null;
  TimeArrival: string | 0;
  ArrivalTimerRunning: boolean;
  HeartAttackDisplayTime: string;
}

const start: HeartAttackTimerState = {
  event: '',
  Onset: 0,
  HeartAttackOnsetTimerRunning: false,
  HeartAttackDisplayTimeOnset: NO_TIME,
  HeartAttackOnsetGreaterThan12Hours: null,
  TimeArrival: 0,
  ArrivalTimerRunning: false,
  HeartAttackDisplayTime: NO_TIME,
};

/**
 * What a tick may replace. The start times stay out, so a tick cannot move a clock.
 */
export type HeartAttackTexts = Pick<
  HeartAttackTimerState,
  'HeartAttackDisplayTime' | 'HeartAttackDisplayTimeOnset' | 'HeartAttackOnsetGreaterThan12Hours'
>;

/**
 * Time and flag are set together, so that no clock runs without a start.
 */
const onsetFrom = (time: string) => ({Onset: time, HeartAttackOnsetTimerRunning: true});
const arrivalFrom = (time: string) => ({TimeArrival: time, ArrivalTimerRunning: true});

/** The clocks that an event's answers start. */
export function clocksFrom({patient_scenario_id: event, answers}: Scenario): HeartAttackTimerState {
  const onset = answerOf(answers, Questions.HEART_ATTACK_ONSET);
  const arrival = answerOf(answers, Questions.HEART_ATTACK_ARRIVAL);
  // An answer of no, or one without a time, spreads nothing, and that clock keeps the values of a
  // standing one.
  return {
    ...start,
    event,
    ...(onset?.answer && onset.SelectionText && onsetFrom(onset.SelectionText)),
    ...(arrival?.answer && arrival.selectionText && arrivalFrom(arrival.selectionText)),
  };
}

/** What is shown of an onset that nobody knows exactly. */
export const estimateText = (isOver: boolean | null): string =>
  isOver === null ? NO_TIME : isOver ? '>12h' : '<12h';

const estimated = (isOver: boolean | null) => ({
  HeartAttackOnsetGreaterThan12Hours: isOver,
  HeartAttackDisplayTimeOnset: estimateText(isOver),
});

/**
 * Names, for each start time, the texts that belong to it.
 */
function opened(state: HeartAttackTimerState, event: Scenario): HeartAttackTimerState {
  const clocks = clocksOf(clocksFrom(event), state, {
    Onset: ['HeartAttackDisplayTimeOnset', 'HeartAttackOnsetGreaterThan12Hours'],
    TimeArrival: ['HeartAttackDisplayTime'],
  });
  // Without a running clock the estimate fills the text: place 0 in the list gives "<12h", a
  // higher one ">12h", no choice NO_TIME.
  return clocks.HeartAttackOnsetTimerRunning ? clocks : {...clocks, ...estimated(isOnsetOver12Hours(event))};
}

export const reducer = tableReducer(start, {
  RESET_SCENARIO: () => start,
  SET_SCENARIO: opened,
  START_HEART_ATTACK_ARRIVAL_TIMER: (state, time: string) => ({...state, ...arrivalFrom(time)}),
  STOP_HEART_ATTACK_ARRIVAL_TIMER: (state) => ({
    ...state,
    TimeArrival: 0,
    ArrivalTimerRunning: false,
    HeartAttackDisplayTime: NO_TIME,
  }),
  START_HEART_ATTACK_ONSET_TIMER: (state, time: string) => ({...state, ...onsetFrom(time)}),
  // This clears the text as well, so an estimate has to be set after the stop, or it is lost.
  STOP_HEART_ATTACK_ONSET_TIMER: (state) => ({
    ...state,
    Onset: 0,
    HeartAttackOnsetTimerRunning: false,
    HeartAttackDisplayTimeOnset: NO_TIME,
  }),
  SET_ONSET_GREATER_THAN_12_HOURS: (state, isOver: boolean | null) => ({...state, ...estimated(isOver)}),
  HEART_ATTACK_TIMER_TICK: (state, texts: HeartAttackTexts) => ({...state, ...texts}),
});
