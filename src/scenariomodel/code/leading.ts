/** Decides who goes on with a code that was left: its owner, on the phone where they last chose to. */
import {codeHere, isRunningCode} from '@/core/codeHere';
import {isOwnedBy} from '@/core/owner';
import type {StoreState} from '@/core/store';
import {listOf} from '@/questiontypes/operations/options';

import {ScenarioKeys} from '../keys';
import {endOfCode} from '../outcomes';
import {latestTime} from '../scenario/joining';
import {recordOf} from '../events/records';
import type {Scenario, ScenarioAnswers} from '../types';

/** What its document offers the owner of a code: to lead it again, or to say how it ended where nobody has. */
export function wayOn(state: StoreState): 'resume' | 'outcome' | undefined {
  const {scenario, user} = state;
  const here = codeHere(state);
  if (!user.UserLoggedIn || !isOwnedBy(scenario, user.UserId)) return undefined;
  if (here === 'watching') return 'resume';
  if (here !== 'over' || scenario.status !== 'active') return undefined;
  // Until the server has confirmed that a code ended by itself, a colleague may still be leading it.
  if (recordOf(state, scenario.patient_scenario_id)?.phase) return undefined;
  return endOfCode(scenario.answers) === undefined ? 'outcome' : undefined;
}

const HOUR_MS = 3_600_000;

/** The user's code that goes on while the app was closed: the one with the latest entry, of the last hour. */
export function codeUnderWay({events, user}: StoreState, now: Date): Scenario | undefined {
  const [latest] = events.active
    .map(({scenario}) => scenario)
    .filter((event) => isRunningCode(event) && isOwnedBy(event, user.UserId))
    .sort((one, other) => latestTime(other.answers) - latestTime(one.answers));
  return latest && latestTime(latest.answers) > now.getTime() - HOUR_MS ? latest : undefined;
}

const resumptionsIn = (answers: ScenarioAnswers) => listOf(answers[ScenarioKeys.EVENT_RESUMPTIONS]);

const lastResumed = (answers: ScenarioAnswers, userId: number): number =>
  Math.max(0, ...resumptionsIn(answers).flatMap(({by, since}) => (by === userId ? since : [])));

/** Counts as later than all that this phone knows of, however slow its clock is. */
export function withResumption(answers: ScenarioAnswers, userId: number, now: Date): ScenarioAnswers {
  const since = Math.max(now.getTime(), lastResumed(answers, userId) + 1);
  return {...answers, [ScenarioKeys.EVENT_RESUMPTIONS]: [...resumptionsIn(answers), {by: userId, since}]};
}

/** Whether the user has resumed the code on another phone since this one had it as `here`. */
export const isResumedSince = (there: ScenarioAnswers, here: ScenarioAnswers, userId: number): boolean =>
  lastResumed(there, userId) > lastResumed(here, userId);
