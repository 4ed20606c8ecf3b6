/**
 * Handles an open event that its owner has ended on another phone. A code that runs here goes on: nobody can end it
 * from another phone. Any other event is over, with everything that was entered.
 */
import {leadsCode} from '@/core/codeHere';
import {showsNoEvent} from '@/core/navigation';
import {careTypeName} from '@/core/push/texts';
import type {StoreState} from '@/core/store';

import {CareScenarioIds} from '../constants';
import {CODE_TIMERS, Questions} from '../keys';
import type {Scenario} from '../types';
import {answerOf, isTotalTimeEnded} from '../utils';
import {isSame} from './joining';
import type {UserNews} from './settle';

/** The questions that record a start and an end. */
const SPANS = [Questions.TIME_PULSELESS, Questions.UNSTABLE_TIME, Questions.CARE_TIME] as const;

const runningSpans = ({answers}: Scenario) =>
  SPANS.filter((id) => answerOf(answers, id) && !isTotalTimeEnded(answerOf(answers, id)));

/** Whether the server's copy of the event is over while somebody still works on it here. */
export function isEndedElsewhere(event: Scenario, state: StoreState): boolean {
  const {scenario: open} = state;
  if (open.status !== 'active' || showsNoEvent()) return false;
  if (open.typeId !== CareScenarioIds.CODEBLUEID) return event.status !== 'active';
  const running = runningSpans(open);
  const isLedHere = running.length > 0 && leadsCode(state);
  if (!isLedHere || event.status !== 'active') return isLedHere;
  const there = runningSpans(event);
  // if the other phone has recorded a lost pulse, that ended the care after ROSC, not the code
  return !there.includes(Questions.TIME_PULSELESS) && running.some((id) => !there.includes(id));
}

/**
 * Joins the entries of both phones, and keeps the clocks and the mode of the code that runs here. The outcome that was
 * entered with the other end doesn't count: the team is asked again how the code ends.
 */
export function goingOn(event: Scenario, open: Scenario): Scenario {
  const answers = {...event.answers};
  for (const id of SPANS) answers[id] = open.answers[id];
  answers[Questions.OUTCOME] = open.answers[Questions.OUTCOME];
  for (const id of CODE_TIMERS) if (isSame(answers[id], open.answers[id])) answers[id] = open.answers[id];
  return {...event, answers, custom: open.custom, status: open.status};
}

export function endNews({typeId}: Scenario): UserNews {
  const event = `This ${careTypeName(typeId)} event was ended on another phone.`;
  return typeId === CareScenarioIds.CODEBLUEID
    ? {title: 'Event Ended', message: `${event} It goes on here until you press END.`}
    : {
        title: 'Event Archived',
        message: `${event} What you entered is kept in it. Switching to archive view.`,
      };
}
