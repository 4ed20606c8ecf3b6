/** What the server has to say about who owns the open event. */
import {logFailure} from '@/core/logger';
import type {RequestResult} from '@/core/queue';
import {ScenarioApi} from '@/core/requests/scenarios';
import {getState, operations} from '@/core/runtime';
import type {Operation} from '@/core/store';

const CLAIMS = 3;

/**
 * Tells the server that this user has taken the open event over. The owner until now has let go of it: without the
 * server's consent nobody could document.
 */
export function claimOpenEvent(claims = CLAIMS): Operation {
  return (dispatch, getState) => {
    const {patient_scenario_id: localId} = getState().scenario;
    ScenarioApi.takeOwnership(localId).promise.catch((failure: RequestResult) => {
      logFailure('Could not take ownership of scenario:', failure);
      const {scenario, user} = getState();
      const isOwn = scenario.patient_scenario_id === localId && scenario.ownerId === user.UserId;
      if (claims <= 1 || failure.problem !== 'SERVER_ERROR' || !isOwn) return;
      dispatch(claimOpenEvent(claims - 1));
      operations().updateServer(); // takes the place of the upload that would now go out before the claim
    });
  };
}

const OWNER_QUESTIONS = 5;
const OWNER_QUESTION_EVERY = 2000;

/** The event whose owner the server is being asked for: one question at a time. */
let askingFor = '';
let questionsLeft = 0;

export const forgetQuestion = (): void => void (askingFor = '');

/**
 * Somebody else sends updates of the open event. They count once the server names another owner. A new owner's
 * own word to the server may still be on its way, so it is asked a few times.
 */
export function checkOwner(): Operation<Promise<void>> {
  return async (_dispatch, getState) => {
    const {patient_scenario_id: localId, ownerId: known} = getState().scenario;
    questionsLeft = OWNER_QUESTIONS;
    if (askingFor === localId) return;
    askingFor = localId;
    const isOpen = () => {
      const {scenario, user} = getState();
      return user.UserLoggedIn && scenario.patient_scenario_id === localId && scenario.ownerId === known;
    };
    try {
      while (questionsLeft-- > 0 && isOpen()) {
        const {data} = await ScenarioApi.getOwnerId(localId).promise;
        const owner = Number(data?.owner_id);
        if (owner && owner !== Number(known)) return void (isOpen() && ownerChanged(owner));
        await new Promise((resolve) => setTimeout(resolve, OWNER_QUESTION_EVERY));
      }
    } catch (failure) {
      logFailure('Could not get the owner of the event:', failure);
    } finally {
      if (askingFor === localId) askingFor = '';
    }
  };
}

function ownerChanged(owner: number): void {
  const {scenario, user} = getState();
  if (scenario.ownerId === user.UserId) {
    operations().handleOwnerChange({payload: {patient_scenario_id: scenario.serverId}});
  } else {
    operations().setOwnerId(owner);
    operations().updateScenarioAnswers();
  }
}
