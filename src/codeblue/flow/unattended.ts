/**
 * The end of a code whose phone was left for too long. Somebody may have gone on with the code elsewhere, so the end
 * stays on this phone until the server has said that nobody did.
 */
import {setDisableActiveTab} from '@/core/app/setters';
import {socketUnsubscribe} from '@/core/live/sharing';
import {ScenarioApi} from '@/core/requests/scenarios';
import type {Operation} from '@/core/store';
import {updateEventScenario} from '@/scenariomodel/events/lists';
import {syncLists} from '@/scenariomodel/events/sync';
import {CodeBlueModes, ScenarioKeys} from '@/scenariomodel/keys';
import {isOwnedBy} from '@/core/owner';
import {latestTime} from '@/scenariomodel/scenario/joining';
import {setScenario} from '@/scenariomodel/scenario/load';
import {pendingEntry} from '@/scenariomodel/scenario/pending';
import {withProtocol} from '@/scenariomodel/scenario/protocol';
import {fetchEvent} from '@/scenariomodel/scenario/refresh';
import {settle} from '@/scenariomodel/scenario/settle';
import {oldValues, withOld} from '@/scenariomodel/scenario/serverCopy';
import {holdBack, isTakingOver, letGo, type UnattendedEnd} from '@/scenariomodel/scenario/takeover';
import {updateServer} from '@/scenariomodel/scenario/upload';
import type {Scenario} from '@/scenariomodel/types';

import {startCBTimers, stopRespArrestTotalTimer, stopTotalTimer} from '../timers/operations';
import {saveCollected, setMode, stopCodeBlue, stopRosc} from './operations';

/** Gives whether the code is over: false when it goes on elsewhere, or while nobody can say. */
export function stopCodeBlueWhenTimeout(leaveSocket = false): Operation<Promise<boolean>> {
  return (dispatch, getState) => {
    const {scenario: before, app} = getState();
    const {patient_scenario_id: localId} = before;
    const mode = before.custom[ScenarioKeys.CB_MODE];
    holdBack(localId);

    saveCollected();
    dispatch(stopCodeBlue());
    dispatch(stopTotalTimer());
    if (mode === CodeBlueModes.MODE_RESP_ARREST) dispatch(stopRespArrestTotalTimer());
    if (mode === CodeBlueModes.MODE_ROSC) dispatch(stopRosc());
    if (leaveSocket) dispatch(socketUnsubscribe());
    dispatch(setMode(CodeBlueModes.MODE_FINALIZED));

    const end = {leftAt: app.backgroundTimestamp ?? Date.now(), undo: oldValues(before, getState().scenario)};
    holdBack(localId, end);
    dispatch(updateServer()); // as far as the list of events
    return dispatch(askForEnd(localId, end));
  };
}

/** Asks again, when the app ended before the server had answered. */
export const confirmEnd =
  (localId: string, end: UnattendedEnd): Operation<Promise<boolean>> =>
  (dispatch) => {
    if (isTakingOver(localId)) return Promise.resolve(false); // it is being asked
    holdBack(localId, end);
    return dispatch(askForEnd(localId, end));
  };

function askForEnd(localId: string, {leftAt, undo}: UnattendedEnd): Operation<Promise<boolean>> {
  return async (dispatch, getState) => {
    const ofEvent = () => {
      const {scenario} = getState();
      const isOpen = scenario.patient_scenario_id === localId;
      return {isOpen, now: isOpen ? scenario : pendingEntry(getState(), localId)?.scenario};
    };
    const serverId = ofEvent().now?.serverId ?? 0;
    const ask = () => fetchEvent(serverId, ScenarioApi.awaitScenario);
    let received = serverId ? await ask() : null;
    if (serverId && received === null && getState().app.tokenExpired) received = await ask(); // after the next sign-in
    letGo(localId);
    if (serverId && !received) return false; // the server has no such event for this user

    const {isOpen, now} = ofEvent();
    if (!now) return false;
    const {ownerId} = now;
    const there = received?.scenario;
    const goesOn = there !== undefined && (!isOwnedBy(there, ownerId) || latestTime(there.answers) > leftAt);
    const here = goesOn ? (withOld(now, undo) as Scenario) : now; // what was entered since the end stays
    dispatch(updateEventScenario(here));
    if (isOpen) dispatch(setScenario(here));

    const event = received ? dispatch(settle(received)) : here;
    const isOwn = isOwnedBy(event, ownerId);
    if (!isOpen) {
      if (isOwn) dispatch(syncLists(true));
      return !goesOn;
    }
    dispatch(setScenario(withProtocol(event, getState())));
    if (isOwn) dispatch(updateServer());
    if (goesOn) {
      dispatch(setDisableActiveTab(true)); // this phone watches
      dispatch(startCBTimers(true));
    }
    return !goesOn;
  };
}
