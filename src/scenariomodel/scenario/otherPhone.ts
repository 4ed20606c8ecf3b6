/** Of one user's phones the one on which a code was last resumed leads it. Any other returns to its document. */
import {tellOfEvent} from '@/core/eventNews';
import {readEvent, type SocketMessage} from '@/core/live/messages';
import {showsNoEvent} from '@/core/navigation';
import type {Operation, StoreState} from '@/core/store';

import {isResumedSince} from '../code/leading';
import {CareScenarioIds} from '../constants';
import type {Scenario} from '../types';
import {forgetServerCopies} from './agreement';
import {loadScenario} from './load';

/** Whether the open code, which this phone leads, was resumed on another one: `there` is a newer copy of it. */
export const isResumedElsewhere = (
  there: Pick<Scenario, 'answers'>,
  {scenario, user, app}: StoreState,
): boolean =>
  scenario.typeId === CareScenarioIds.CODEBLUEID &&
  !app.disableActiveTab &&
  !showsNoEvent() &&
  isResumedSince(there.answers, scenario.answers, user.UserId);

export function leaveToOtherPhone(event: Scenario): Operation {
  return (dispatch) => {
    tellOfEvent(
      'Resumed on Another Phone',
      'You have resumed this resuscitation on another phone. Switching to read only view.',
    );
    dispatch(loadScenario(event));
  };
}

/** What another phone of this user has shown live. */
export function followOwnPhone(message: SocketMessage): Operation {
  return (dispatch, getState) => {
    const {scenario} = getState();
    if (!isResumedElsewhere(readEvent(message), getState())) return;
    forgetServerCopies(scenario.patient_scenario_id); // what is unsent here goes up together with that phone's entries
    dispatch(leaveToOtherPhone(scenario));
  };
}
