/*
 * Works out the state, text and count of a small timer. All three read the same record through
 * timerOf, from the compressions answer or the doses of a drug, and the text follows from the
 * state.
 */
import {Questions, type Drug} from '../keys';
import type {QuestionDefinition, Scenario} from '../types';
import {answerOf, durationText} from '../utils';
import {NO_TIME, timerSecondsLeft} from './clocks';
import {drugGiven} from './doses';

type Code = Pick<Scenario, 'steps' | 'answers'>;
type MiniTimerState = 'resting' | 'running' | 'ending' | 'due';

/**
 * Any id but that of compressions is taken for a drug, so callers must pass no others.
 */
const timerOf = (code: Code, id: number) =>
  id === Questions.COMPRESSIONS ? answerOf(code.answers, id) : drugGiven(code, id as Drug);

/** A drug is due when its time is over, the code still runs, and the patient may have more of it. */
export function miniTimerState(question: QuestionDefinition, code: Code, now: Date): MiniTimerState {
  const timer = timerOf(code, question.id);
  if (!timer?.running) return 'resting';
  const left = timerSecondsLeft(question, timer, now);
  // Has to come before the warning check, which no time left would also meet. A cycle that still
  // runs at zero stays 'ending'.
  if (left <= 0 && question.type === 'medTimer') return 'due';
  return left <= (question.warningTime ?? 0) ? 'ending' : 'running';
}

export function miniTimerText(question: QuestionDefinition, code: Code, now: Date): string {
  const state = miniTimerState(question, code, now);
  if (state === 'due' || state === 'resting') return state === 'due' ? 'DUE' : NO_TIME;
  return durationText(timerSecondsLeft(question, timerOf(code, question.id), now));
}

export const miniTimerCount = (code: Code, id: number): number => timerOf(code, id)?.dosageCount ?? 0;
