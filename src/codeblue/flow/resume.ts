/** Lets the owner lead a code again after leaving it, or after the phone has crashed. */
import {getCurrentScene} from '@/core/navigation';
import {sendSocketUpdate, socketSubscribe} from '@/core/live/sharing';
import {socketTypes} from '@/core/live/state';
import {notifyAllScenarioUsers} from '@/core/push/operations';
import {careTypeName, reactivatedNews} from '@/core/push/texts';
import {dispatch} from '@/core/runtime';
import type {Operation, StoreState} from '@/core/store';
import {beforeEnd} from '@/scenariomodel/code/ending';
import {mayResume} from '@/scenariomodel/code/leading';
import {letGo, recordOf} from '@/scenariomodel/events/records';
import {loadScenario, setScenario} from '@/scenariomodel/scenario/load';
import {checkOwner} from '@/scenariomodel/scenario/owner';
import type {ServerEvent} from '@/scenariomodel/scenario/received';
import {fetchEvent} from '@/scenariomodel/scenario/refresh';
import {settle} from '@/scenariomodel/scenario/settle';
import {asFollowed} from '@/scenariomodel/scenario/upload';
import type {Scenario} from '@/scenariomodel/types';

import {lead} from './handover';
import {showRhythmCheck} from './presentScreen';

/** A patient without a pulse can't wait longer than this for the server. */
const ANSWER_MS = 3000;

/**
 * Asks the server first: a colleague may have taken the code over, or another phone of the user may have new entries.
 * If the server doesn't answer, the user leads anyway, and the server is asked again.
 */
export function resumeCode(): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const {loadingEventGuid: load} = getState().app;
    const received = await askInTime(getState());
    const isShown = getCurrentScene() === 'DocumentView' && getState().app.loadingEventGuid === load;
    if (isShown) dispatch(goOnWith(received)); // otherwise the user has left the screen
  };
}

function goOnWith(received: ServerEvent | null | undefined): Operation {
  return (dispatch, getState) => {
    dispatch(takeBackEnd());
    if (received) dispatch(setScenario(dispatch(settle(received))));
    const {scenario: left} = getState();
    if (!mayResume(getState())) return dispatch(loadScenario(left));
    const scenario = beforeEnd(left);
    if (scenario !== left) tellTeam(scenario);

    dispatch(socketSubscribe(socketTypes.OWNER));
    dispatch(lead(scenario));
    showRhythmCheck(scenario);
    // This is sent even if nobody watches live, because another phone of the user may lead.
    dispatch(sendSocketUpdate(asFollowed(getState().scenario)));
    if (scenario.serverId) void dispatch(checkOwner());
  };
}

/** As long as nobody knows whether the code has ended, the server's copy says who goes on with it. */
function takeBackEnd(): Operation {
  return (dispatch, getState) => {
    const {scenario} = getState();
    const {patient_scenario_id: localId} = scenario;
    if (recordOf(getState(), localId)?.phase?.is !== 'left alone') return;
    dispatch(letGo(localId));
    dispatch(setScenario(beforeEnd(scenario)));
  };
}

/** Everybody was told that the code was over. */
function tellTeam({typeId, patient_scenario_id: localId}: Scenario): void {
  const {title, message} = reactivatedNews(careTypeName(typeId));
  dispatch(notifyAllScenarioUsers(title, message, 'EVENT_REACTIVE', localId));
}

async function askInTime({app, scenario}: StoreState): Promise<ServerEvent | null | undefined> {
  if (!scenario.serverId || !app.connected || app.tokenExpired) return null;
  const late = new Promise<null>((resolve) => setTimeout(resolve, ANSWER_MS, null));
  return Promise.race([fetchEvent(scenario.serverId), late]);
}
