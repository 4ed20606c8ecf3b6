/** Decides who goes on with a code that was left, and until when. */
import {codeHere, isRunningCode, leadsCode} from '@/core/codeHere';
import {isOwnedBy} from '@/core/owner';
import type {StoreState} from '@/core/store';
import {readTime} from '@/core/time';
import {listOf} from '@/questiontypes/operations/options';
import type {OpenRoute} from '@/shell/routes';

import {nobodysCodes, recordOf} from '../events/records';
import {PALS_QUESTION_NUMBER, Questions, ScenarioKeys} from '../keys';
import {endOfCode} from '../outcomes';
import {latestTime} from '../scenario/joining';
import {seenAt} from '../scenario/load';
import {isSocketUser} from '../teams/handoff';
import type {Scenario, ScenarioAnswers} from '../types';
import {beforeEnd} from './ending';

const {ENDED_BY_ITSELF, EVENT_RESUMPTIONS} = ScenarioKeys;
const {APP_LAUNCHED, OUTCOME, TIME_PULSELESS} = Questions;

const HOUR_MS = 3_600_000;

/**
 * The code to which a PIN, a sign-in or RRT CODE leads back: the one with the latest entry. Users get their own. Without
 * a sign-in there is only a code that was begun without one; all others stay behind the PIN.
 */
export function codeLeft(state: StoreState, now: Date): Scenario | undefined {
  const {events, user} = state;
  const codes = user.UserLoggedIn
    ? events.active.map(({scenario}) => scenario).filter((event) => isOwnedBy(event, user.UserId))
    : nobodysCodes(state).map(({own}) => own);
  const left = codes
    .filter((event) => canGoOn(event, now))
    .sort((one, other) => lastEntry(other) - lastEntry(one));
  return left.find(hasEntries) ?? left[0];
}

/** A code runs until somebody ends it. If its phone was left alone, it has ended, and can still go on for a while. */
const canGoOn = (event: Scenario, now: Date): boolean =>
  isRunningCode(beforeEnd(event)) && !isDecided(event) && isRecent(event, now);

/** Whether somebody has said how the code ended after it had ended by itself. */
const isDecided = ({answers, custom}: Scenario): boolean =>
  custom[ENDED_BY_ITSELF] !== undefined && latestTime(answers[OUTCOME]) > latestTime(answers[TIME_PULSELESS]);

/** For an hour after the last entry by hand a code waits for whoever has left it. */
const isRecent = (event: Scenario, now: Date): boolean => lastEntry(event) > now.getTime() - HOUR_MS;

/** Whether a code still runs although nobody has come back to it in that hour. Odd ones have no time to go by. */
export const isGivenUp = (event: Scenario, now: Date): boolean =>
  isRunningCode(event) && hasEntries(event) && lastEntry(event) > 0 && !isRecent(event, now);

/**
 * The time that the clocks of a code show on this phone. They stand at the last entry if the server has had no other for
 * an hour: there the owner's phone will end the code. They go on while it is led here, or its owner is connected.
 */
export function clockTime(event: Scenario, state: StoreState, now: Date): Date {
  const isOpen = event.patient_scenario_id === state.scenario.patient_scenario_id;
  const isLed = isOpen && (leadsCode(state) || isSocketUser(state, Number(event.ownerId)));
  const seen = readTime(seenAt(event, state));
  return !isLed && seen && isGivenUp(event, seen) ? new Date(lastEntry(event)) : now;
}

export const lastEntry = ({answers, custom}: Scenario): number =>
  custom[ENDED_BY_ITSELF]?.lastEntry ??
  Math.max(latestTime(answers), ...resumptionsIn(answers).map(({since}) => since));

/** What the app stores by itself, and the choice with which every code begins. */
const BEFORE_CARE: readonly string[] = [APP_LAUNCHED, PALS_QUESTION_NUMBER, EVENT_RESUMPTIONS].map(String);

/** Without any, somebody has only looked, or pressed the wrong button. */
export const hasEntries = ({answers, initials}: Scenario): boolean =>
  Boolean(initials) ||
  Object.entries(answers).some(([id, answer]) => answer != null && !BEFORE_CARE.includes(id));

/** Where the way back leads as long as RRT CODE may have been a slip: to the sign-in on which it was pressed. */
export const wayBackFromSlip = ({scenario, user, app}: StoreState): OpenRoute | undefined =>
  app.cbQuickLaunched && !user.UserLoggedIn && !hasEntries(scenario) ? app.quickLaunchedFrom : undefined;

/** Whether this user may lead the open code again, which was left or has ended by itself. */
export function mayResume(state: StoreState, now = new Date()): boolean {
  const {scenario, user, app} = state;
  if (user.UserLoggedIn ? !isOwnedBy(scenario, user.UserId) : !app.cbQuickLaunched) return false;
  const here = codeHere(state);
  return here === 'watching' || (here === 'over' && canGoOn(scenario, now));
}

/** Whether the open code has ended by itself, and its owner can say how. */
export function lacksOutcome(state: StoreState): boolean {
  const {scenario, user} = state;
  if (!user.UserLoggedIn || !isOwnedBy(scenario, user.UserId)) return false;
  if (codeHere(state) !== 'over' || scenario.status !== 'active') return false;
  // Until the server has confirmed that a code ended by itself, a colleague may still be leading it.
  if (recordOf(state, scenario.patient_scenario_id)?.phase) return false;
  return endOfCode(scenario.answers) === undefined;
}

const resumptionsIn = (answers: ScenarioAnswers) => listOf(answers[EVENT_RESUMPTIONS]);

const lastResumed = (answers: ScenarioAnswers, userId: number): number =>
  Math.max(0, ...resumptionsIn(answers).flatMap(({by, since}) => (by === userId ? since : [])));

/** Counts as later than all that this phone knows of, however slow its clock is. */
export function withResumption(answers: ScenarioAnswers, userId: number, now: Date): ScenarioAnswers {
  const before = resumptionsIn(answers);
  const since = Math.max(now.getTime(), ...before.map((earlier) => earlier.since + 1));
  return {...answers, [EVENT_RESUMPTIONS]: [...before, {by: userId, since}]};
}

/** Whether the user has resumed the code on another phone since this one had it as `here`. */
export const isResumedSince = (there: ScenarioAnswers, here: ScenarioAnswers, userId: number): boolean =>
  lastResumed(there, userId) > lastResumed(here, userId);
