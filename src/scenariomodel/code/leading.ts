/** Decides who goes on with a code that was left: its owner, on the phone where they last chose to. */
import {isOwnedBy} from '@/core/owner';
import {ScenarioSelectors} from '@/core/selectors';
import type {StoreState} from '@/core/store';
import {listOf} from '@/questiontypes/operations/options';

import {CareScenarioIds} from '../constants';
import {CodeBlueModes, Questions, ScenarioKeys} from '../keys';
import {latestTime} from '../scenario/joining';
import {recordOf} from '../events/records';
import type {Scenario, ScenarioAnswers} from '../types';
import {answerOf} from '../utils';

type Code = Pick<Scenario, 'typeId' | 'status' | 'ownerId'>;

/** 0 is nobody's id: a code from before the sign-in is nobody's until it is claimed. */
const isRunningOf = ({typeId, status, ownerId}: Code, userId: number): boolean =>
  typeId === CareScenarioIds.CODEBLUEID && status === 'active' && userId > 0 && isOwnedBy({ownerId}, userId);

/** What its document offers the owner of a code: to lead it again, or to say how it ended where nobody has. */
export function wayOn(state: StoreState): 'resume' | 'outcome' | undefined {
  const {scenario, user, app} = state;
  if (!user.UserLoggedIn || !isRunningOf(scenario, user.UserId)) return undefined;
  if (!ScenarioSelectors.getFinishedCB(state)) return app.disableActiveTab ? 'resume' : undefined;
  // Until the server has confirmed that a code ended by itself, a colleague may still be leading it.
  if (recordOf(state, scenario.patient_scenario_id)?.phase) return undefined;
  return answerOf(scenario.answers, Questions.OUTCOME)?.answer == null ? 'outcome' : undefined;
}

const HOUR_MS = 3_600_000;

/** The user's code that goes on while the app was closed: the one with the latest entry, of the last hour. */
export function codeUnderWay({events, user}: StoreState, now: Date): Scenario | undefined {
  const [latest] = events.active
    .map(({scenario}) => scenario)
    .filter(
      (event) =>
        isRunningOf(event, user.UserId) &&
        event.custom[ScenarioKeys.CB_MODE] !== CodeBlueModes.MODE_FINALIZED,
    )
    .sort((one, other) => latestTime(other.answers) - latestTime(one.answers));
  return latest && latestTime(latest.answers) > now.getTime() - HOUR_MS ? latest : undefined;
}

/** That a user has resumed a code. It is no entry of the document, so its time has another name. */
interface Resumption {
  by: number;
  /** In milliseconds. */
  since: number;
}

const resumptionsIn = (answers: ScenarioAnswers) =>
  listOf<Resumption>(answers[ScenarioKeys.EVENT_RESUMPTIONS]);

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
