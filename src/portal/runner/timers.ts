/** The timers of a run. Each shows in the answers how long ago it began. */
import {setter, type Operation} from '@/core/store';
import {readTime} from '@/core/time';

import {findAnswerByID, type CareScenarioAnswer} from './answers';

const SECOND = 1000;
const MINUTE = 60 * SECOND;
const HOUR = 60 * MINUTE;

const readingOf = (id: string, answers: readonly CareScenarioAnswer[]): CareScenarioAnswer | undefined =>
  answers[findAnswerByID(id, answers)];

/** Starts it anew. Without a start it only ends. */
export function startNodeTimer(startText: unknown, id: string): Operation {
  return (dispatch, getState) => {
    const earlier = readingOf(id, getState().activecs.answers);
    if (earlier) {
      clearInterval(earlier.timer);
      dispatch(setter('REMOVE_ANSWER')(earlier));
    }
    if (!startText) return;
    const time = readTime(startText)?.getTime();
    const timer = setInterval(() => dispatch(tickNodeTimer(id)), SECOND);
    dispatch(setter('ADD_ANSWER')({id, parent_id: 0, value: '', time, timer}));
  };
}

function tickNodeTimer(id: string): Operation {
  return (dispatch, getState) => {
    const reading = readingOf(id, getState().activecs.answers);
    if (!reading) return;
    const now = Date.now();
    dispatch(setter('UPDATE_ANSWER')({...reading, value: formatElapsed(reading.time || now, now)}));
  };
}

/** Its last reading stays. */
export function stopNodeTimer(id: string): Operation {
  return (_, getState) => clearInterval(readingOf(id, getState().activecs.answers)?.timer);
}

/** "1h : 0m : 0s". A start later in the day was yesterday's; the first second has no text. */
export function formatElapsed(start: number, now: number): string | undefined {
  const end = new Date(now);
  if (now < start) end.setDate(end.getDate() + 1);
  const passed = end.getTime() - start;
  const hours = Math.floor(passed / HOUR);
  const minutes = Math.floor((passed % HOUR) / MINUTE);
  const seconds = Math.floor((passed % MINUTE) / SECOND);
  if (hours > 0) return `${hours}h : ${minutes}m : ${seconds}s`;
  if (minutes > 0) return `${minutes}m : ${seconds}s`;
  return seconds > 0 ? `${seconds}s` : undefined;
}
