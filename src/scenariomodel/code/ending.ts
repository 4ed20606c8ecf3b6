/**
 * The end of a code. Somebody presses END, or everybody has left the code: then it ends by itself, and can still go on.
 * Both store the same of its clocks.
 */
import {readTime, utcText} from '@/core/time';
import {getQuestionComponentAnswer} from '@/questiontypes/operations';
import {listOf} from '@/questiontypes/operations/options';

import type {RecordOf, TimerMark} from '../answerForms';
import {CodeBlueModes, Questions, ScenarioKeys} from '../keys';
import {oldValues, withOld} from '../scenario/record';
import type {AnswerUser, Scenario, ScenarioAnswers} from '../types';
import {answerOf, modeOf, questionOf} from '../utils';
import {elapsedTimeText, pulselessSince, remainingTimeText} from './clocks';
import {stopsIn} from './device';

const {COMPRESSIONS, COMPRESSIONS_STOPPED, TIME_PULSELESS, UNSTABLE_TIME, CARE_TIME} = Questions;
const {ENDED_BY_ITSELF} = ScenarioKeys;

/** The cycle that runs, as it is once compressions were stopped. */
export function stoppedCycle(code: Pick<Scenario, 'steps' | 'answers'>, now: Date) {
  const cycle = answerOf(code.answers, COMPRESSIONS);
  if (!cycle?.running) return undefined;
  const {interval} = questionOf(code, COMPRESSIONS) ?? {};
  return {...cycle, display: remainingTimeText(cycle.startTime, interval, now), running: false};
}

export function endedPulselessTime(answers: ScenarioAnswers, time: string): TimerMark[] {
  const record = answerOf(answers, TIME_PULSELESS);
  const start = {answer: 'start', time: pulselessSince(record) ?? time} as const;
  return [...(record?.history ?? [start]), {answer: 'end', time}];
}

export function endedUnstableTime(answers: ScenarioAnswers, time: string): Partial<RecordOf<'totalTimer'>> {
  const {startTime = time, ...record} = answerOf(answers, UNSTABLE_TIME) ?? {};
  return {
    ...record,
    startTime,
    display: elapsedTimeText(startTime, readTime(time)!),
    running: false,
    end: time,
  };
}

/** The code as it has ended by itself, at a time in milliseconds. `beforeEnd` takes this back. */
export function endedAlone(
  code: Scenario,
  user: AnswerUser,
  lastEntry: number,
  endedAt = lastEntry,
): Scenario {
  const {answers, custom} = code;
  const end = new Date(Math.max(endedAt, lastEntry));
  const time = utcText(end);
  const after = {...answers};
  const enter = (id: number, value: unknown) => {
    const question = questionOf(code, id);
    const record = question && getQuestionComponentAnswer(question, value, user);
    if (record) Object.assign(after, {[id]: {...record, time, user}});
  };

  const cycle = stoppedCycle(code, end);
  if (cycle) after[COMPRESSIONS] = cycle;
  if (cycle) enter(COMPRESSIONS_STOPPED, [...stopsIn(answers), time]);
  enter(TIME_PULSELESS, endedPulselessTime(answers, time));
  if (modeOf(code) === CodeBlueModes.MODE_RESP_ARREST) enter(UNSTABLE_TIME, endedUnstableTime(answers, time));
  const care = answerOf(answers, CARE_TIME);
  if (modeOf(code) === CodeBlueModes.MODE_ROSC && care)
    enter(CARE_TIME, [...listOf(care.history), {answer: 'end', time}]);

  const flags = {...custom, CB_MODE: CodeBlueModes.MODE_FINALIZED, ROSC_SHOW_LOST_PULSE: false};
  const ended = {...code, preChargeDefib: false, answers: after, custom: flags};
  return {...ended, custom: {...flags, [ENDED_BY_ITSELF]: {lastEntry, undo: oldValues(code, ended)}}};
}

/** The code as it was before it ended by itself, with what was entered since. Any other event stays as it is. */
export function beforeEnd(event: Scenario): Scenario {
  const {[ENDED_BY_ITSELF]: end, ...custom} = event.custom;
  return end ? (withOld({...event, custom}, end.undo) as Scenario) : event;
}
