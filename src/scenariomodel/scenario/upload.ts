/** The way of the open event to the server: whole, after every change. */
import {sendSocketUpdate} from '@/core/live/sharing';
import {ownsEvent} from '@/core/owner';
import {logFailure} from '@/core/logger';
import {isNoSuchEvent, isNotOwner, isShutOut, OUTDATED, RequestQueue, type RequestResult} from '@/core/queue';
import {ScenarioApi} from '@/core/requests/scenarios';
import {dispatch, getState, operations} from '@/core/runtime';
import type {Operation} from '@/core/store';
import {syncScenario, updateEventScenario} from '@/scenariomodel/events/lists';
import {amendRecord, recordOf} from '@/scenariomodel/events/records';

import {withClockTexts} from '../code/clocks';
import {CareScenarioIds, FeatureNames} from '../constants';
import {transform} from '../records';
import type {Scenario} from '../types';
import {eventIsGone} from './deleted';
import {mayBeOutdated} from './record';
import {setScenarioVersion} from './setters';
import {isCreatedAs} from './received';
import {tellShutOut} from './settle';

/** What is sent of an event. The steps belong to the protocol, and two fields to this phone alone. */
function uploadOf(event: Scenario): Record<string, unknown> {
  const {steps, serverId: _serverId, version: _version, ...record} = withClockTexts(event, new Date());
  // A copy that came from the server has no steps, and brought its rows along.
  const document = steps?.length ? transform(event.typeId, steps, event.answers, event) : record.document;
  return {...record, document};
}

/** As followers of a code receive it. */
export function asFollowed(event: Scenario): Omit<Scenario, 'steps'> {
  const {steps: _steps, ...record} = withClockTexts(event, new Date());
  return record;
}

/**
 * Neither does the server have this event, nor is it on its way there: its creation was given up. Uploads would
 * name no event, so it has to be created first.
 */
export const wasNeverCreated = ({serverId, patient_scenario_id: localId}: Scenario): boolean =>
  !serverId && !RequestQueue.getServerIdFromKmap(localId) && !RequestQueue.isCreating(localId);

/**
 * Creates an event under the local id that it has. Once it succeeds, open event and lists know the server's id.
 *
 * When the answer is lost, `createdAs` tells which event the server has made. It may still make a second one: this phone
 * then finds the one that nobody uses, which is as it was created.
 */
export function createOnServer(event: Scenario, isRepeated = false) {
  const localId = event.patient_scenario_id;
  const created = {
    care_scenario_id: event.typeId,
    initials: event.initials,
    room: event.room,
    facility: event.facility,
    patient: event.patient,
    scenario: {
      ...uploadOf(event),
      version: event.version,
      patient_scenario_id: 0,
      createdAs: localId,
    },
  };
  const {promise} = ScenarioApi.create(localId, created, (row) => isCreatedAs(localId, row), isRepeated);
  promise.then(
    // without a status somebody may have gone on with it
    ({status}) => status && dispatch(amendRecord(localId, {seenAt: Date.now()})),
    (failure: RequestResult) => keepRefused(localId, failure),
  );
  return promise;
}

/** The server has answered and not taken what was entered. The lists hold it; it goes up again, and the user is told. */
function keepRefused(localId: string, failure: RequestResult): void {
  if (!failure.status) return;
  RequestQueue.tryLater(failure);
  dispatch(amendRecord(localId, {isRefused: true}));
}

/** Whether the server made this event in answer to a request that it had answered before, and nobody has changed it. */
export function isDouble({createdAs, serverId, version}: Scenario & {createdAs?: unknown}): boolean {
  const inUse = typeof createdAs === 'string' ? RequestQueue.getServerIdFromKmap(createdAs) : 0;
  return inUse > 0 && inUse !== serverId && version !== undefined;
}

function upload(event: Scenario): Promise<RequestResult> {
  const {patient_scenario_id: localId} = event;
  const request = ScenarioApi.scenarioUpdate(localId, () => uploadOf(event));
  // Behind a creation that has failed it would name no event: the server's "no such event" would count as a deletion.
  request.isOutdated = () =>
    !RequestQueue.getServerIdFromKmap(localId) || mayBeOutdated(recordOf(getState(), localId));
  return request.promise;
}

/**
 * Sends an event, or creates it where that was given up. Gives whether the server has accepted it.
 *
 * After a failure the event waits for the next time, unless it is deleted. Where somebody may have gone on with it
 * elsewhere, the server's copy comes first, and then both go up as one.
 */
export function sendEvent(event: Scenario, version: number): Promise<boolean> {
  const isNew = wasNeverCreated(event);
  const {patient_scenario_id: localId} = event;
  const askFirst = () => {
    const serverId = RequestQueue.getServerIdFromKmap(localId);
    if (serverId) void operations().askServer(serverId); // else it is created the next time
    return false;
  };
  const isCreated = RequestQueue.getServerIdFromKmap(localId) > 0;
  if (isCreated && mayBeOutdated(recordOf(getState(), localId))) return Promise.resolve(askFirst());
  const request = isNew ? createOnServer(event, true) : upload(event);
  return request.then(
    ({status}) => {
      // Where a newer upload took its place, the server has not seen it.
      if (status) {
        dispatch(syncScenario(localId, version, event));
        RequestQueue.lookAgain();
      }
      // Its first upload follows.
      if (isNew && getState().scenario.patient_scenario_id === localId) dispatch(updateServer());
      else if (isNew && !status) return askFirst();
      return true;
    },
    (failure: RequestResult) => {
      const action = isNew ? 'Failed to create inherited CB event' : 'Could not update scenario to server';
      logFailure(action, failure);
      if (isNoSuchEvent(failure)) dispatch(eventIsGone(localId));
      else if (isShutOut(failure)) dispatch(tellShutOut(localId));
      else if (!isNew && !isNotOwner(failure)) keepRefused(localId, failure);
      return !isNew && failure.data === OUTDATED ? askFirst() : false;
    },
  );
}

/** Sends the open event, and keeps it in the list of events until the server has it. */
export function updateServer(): Operation {
  return (dispatch, getState) => {
    const event = getState().scenario;
    const localId = event.patient_scenario_id;
    if (!localId || event.status === 'deleted') return; // nothing is open, or its user has just deleted it
    const version = (event.version || 0) + 1;
    dispatch(setScenarioVersion(version));
    if (!recordOf(getState(), localId)?.phase) {
      void sendEvent(event, version);
      dispatch(showFollowers());
    }
    dispatch(updateEventScenario({...event, version}));
  };
}

/** The open code as it is now, for whoever follows it live. */
export function showFollowers(): Operation {
  return (dispatch, getState) => {
    const {scenario, user} = getState();
    const isFollowed = user.FeatureAccess.includes(FeatureNames.FEATURE_REAL_TIME_DOC);
    if (scenario.typeId === CareScenarioIds.CODEBLUEID && isFollowed && ownsEvent(getState()))
      dispatch(sendSocketUpdate(asFollowed(scenario)));
  };
}
