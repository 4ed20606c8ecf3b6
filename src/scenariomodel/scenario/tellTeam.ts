import {logFailure, Logger} from '@/core/logger';
import {ScenarioApi} from '@/core/requests/scenarios';

/** Makes the team's other phones fetch the event again. */
export function tellTeam(localId: string): void {
  ScenarioApi.silentNotifyAllScenarioUsers('EVENT_CHANGE', localId).promise.then(
    () => Logger.logDebug('Succesfully sent update to all scenario users'),
    (failure) => logFailure('Could not send update to all scenario users', failure),
  );
}
