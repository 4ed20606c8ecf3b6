/**
 * Handles an open event that its owner has ended on another phone. A code that runs here goes on: nobody can end it
 * from another phone. Any other event is over, with everything that was entered.
 */
import {leadsCode} from '@/core/codeHere';
import {showsNoEvent} from '@/core/navigation';
import {careTypeName} from '@/core/push/texts';
import type {StoreState} from '@/core/store';

import {afterJoining} from '../code/drugRules';
import {CareScenarioIds} from '../constants';
import type {Scenario} from '../types';
import {runningSpans, stageOf} from './merge';
import type {UserNews} from './settle';

/** Whether the server's copy of the event is over while somebody still works on it here. */
export function isEndedElsewhere(event: Scenario, state: StoreState): boolean {
  const {scenario: open} = state;
  if (open.status !== 'active' || showsNoEvent()) return false;
  if (open.typeId !== CareScenarioIds.CODEBLUEID) return event.status !== 'active';
  if (!leadsCode(state) || !runningSpans(open).length) return false;
  return event.status !== 'active' || !runningSpans(event).length;
}

/**
 * Joins the entries of both phones, and keeps the clocks, the cycle and the mode of the code that runs here. The outcome
 * that was entered with the other end doesn't count: the team is asked again how the code ends.
 */
export const goingOn = (event: Scenario, open: Scenario): Scenario => ({
  ...event,
  answers: {...event.answers, ...stageOf(open, event.answers)},
  custom: {...open.custom, ...afterJoining({...event, custom: open.custom})},
  status: open.status,
});

export function endNews({typeId}: Scenario): UserNews {
  const event = `This ${careTypeName(typeId)} event was ended on another phone.`;
  return typeId === CareScenarioIds.CODEBLUEID
    ? {title: 'Event Ended', message: `${event} It goes on here until you press END.`}
    : {
        title: 'Event Archived',
        message: `${event} What you entered is kept in it. Switching to archive view.`,
      };
}
