import {Questions, type CodeTimer} from '../keys';
import type {QuestionDefinition, ScenarioAnswers} from '../types';
import {answerOf, isTotalTimeEnded} from '../utils';
import {NO_TIME, remainingTimeText, timerSecondsLeft} from './clocks';
import {codeTimer} from './doses';
import {isUnderDoseLimit} from './drugRules';

type MiniTimerState = 'resting' | 'running' | 'ending' | 'due';

const recordOf = (answers: ScenarioAnswers, id: number) => codeTimer(answers, id as CodeTimer);

/** A drug is due when its time is over, the code still runs, and the patient may have more of it. */
export function miniTimerState(
  question: QuestionDefinition,
  answers: ScenarioAnswers,
  now: Date,
): MiniTimerState {
  const record = recordOf(answers, question.id);
  if (record?.running)
    return timerSecondsLeft(question, record, now) <= (question.warningTime ?? 0) ? 'ending' : 'running';
  const isOver = isTotalTimeEnded(answerOf(answers, Questions.TIME_PULSELESS));
  const isDue =
    question.type === 'medTimer' && record?.dosageCount && isUnderDoseLimit(question, record, answers);
  return isDue && !isOver ? 'due' : 'resting';
}

export function miniTimerText(question: QuestionDefinition, answers: ScenarioAnswers, now: Date): string {
  const state = miniTimerState(question, answers, now);
  if (state === 'due' || state === 'resting') return state === 'due' ? 'DUE' : NO_TIME;
  return remainingTimeText(recordOf(answers, question.id)?.startTime, question.interval, now);
}

export const miniTimerCount = (answers: ScenarioAnswers, id: number): number =>
  recordOf(answers, id)?.dosageCount ?? 0;
