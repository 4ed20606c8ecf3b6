/** The span of a report, and what each of its requests says about it. */
import type {Operation} from '@/core/store';
import {formatTime, wholeSeconds} from '@/core/time';
import {ReportRange} from '@/scenariomodel/constants';

import type {AnalyticsState} from './state';

/**
 * In seconds, like the dates in the state.
 */
const DAY = 24 * 60 * 60;

/** An end that would come before the new start moves with it. */
export function setStartDate(time: Date): Operation {
  return (dispatch, getState) => {
    const payload = wholeSeconds(time);
    // With a span from 100 to 200, a start of 300 first moves the end to 300. In this order the
    // start doesn't lie after the end even between the two actions.
    if (getState().analytics.endDate < payload) dispatch({type: 'SET_END_DATE', payload});
    dispatch({type: 'SET_START_DATE', payload});
  };
}

/**
 * The mirror of `setStartDate`: with a span from 100 to 200, an end of 50 pulls the start back to
 * 50 first.
 */
export function setEndDate(time: Date): Operation {
  return (dispatch, getState) => {
    const payload = wholeSeconds(time);
    if (getState().analytics.startDate > payload) dispatch({type: 'SET_START_DATE', payload});
    dispatch({type: 'SET_END_DATE', payload});
  };
}

export function updateDateType(type: number): Operation {
  return (dispatch, getState) => {
    dispatch({type: 'SET_DATE_TYPE', payload: type});
    const {startDate, endDate} = getState().analytics;
    const now = wholeSeconds(new Date());
    // This type sets the span itself, to the 24 hours up to now. The others keep the dates, except
    // that a date range lying backwards shrinks to its start.
    if (type === ReportRange.TODAY8HR) {
      dispatch({type: 'SET_START_DATE', payload: now - DAY});
      dispatch({type: 'SET_END_DATE', payload: now});
    } else if (type === ReportRange.DATERANGE && endDate < startDate) {
      dispatch({type: 'SET_END_DATE', payload: startDate});
    }
  };
}

/**
 * Only whole days are sent, so the time of day in the state is lost here. `now` serves for the
 * offset alone, which counts minutes and is positive west of Greenwich.
 */
export function requestFor(analytics: AnalyticsState, now: Date) {
  const day = (seconds: number) => formatTime(seconds * 1000, 'YYYY-MM-DD');
  return {
    care_scenario_id: analytics.targetScenario,
    entity_id: analytics.targetEntity,
    subEntities: analytics.subEntities,
    start: day(analytics.startDate),
    end: day(analytics.endDate),
    tzoffset: now.getTimezoneOffset(),
    eightHour: analytics.dateType === ReportRange.TODAY8HR,
    twentyFourHour: analytics.dateType === ReportRange.TODAY24HR,
  };
}
