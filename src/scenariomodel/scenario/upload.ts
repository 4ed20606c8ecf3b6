/** Uploads the open event: the whole event, after every change. */
import {sendSocketUpdate} from '@/core/live/sharing';
import {ownsEvent} from '@/core/owner';
import {logFailure} from '@/core/logger';
import {present} from '@/core/present';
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

/** What is uploaded of an event. The steps belong to the protocol, and two fields to this phone alone. */
function uploadOf(event: Scenario): Record<string, unknown> {
  const {steps, serverId: _serverId, version: _version, ...record} = withClockTexts(event, present());
  // A copy from the server has no steps, but brought its rows along.
  const document = steps?.length ? transform(event.typeId, steps, event.answers, event) : record.document;
  return {...record, document};
}

/** The event as followers of a code receive it. */
export function asFollowed(event: Scenario): Omit<Scenario, 'steps'> {
  const {steps: _steps, ...record} = withClockTexts(event, present());
  return record;
}

/**
 * Whether the event's creation was given up: the server doesn't have it, and it isn't on its way there. It must be
 * created before it can be uploaded.
 */
export const wasNeverCreated = ({serverId, patient_scenario_id: localId}: Scenario): boolean =>
  !serverId && !RequestQueue.getServerIdFromKmap(localId) && !RequestQueue.isCreating(localId);

/**
 * Creates an event on the server. The event keeps its local id. When this succeeds, the open event and the lists get
 * the server's id.
 *
 * If the answer is lost, `createdAs` tells which event the server has made. The server may still make a second one.
 * This phone can tell which of the two nobody uses, because that one never changes.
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
    // without a status there was no answer, and somebody may have changed the event
    ({status}) => status && dispatch(amendRecord(localId, {seenAt: Date.now()})),
    (failure: RequestResult) => keepRefused(localId, failure),
  );
  return promise;
}

/**
 * Runs when the server has answered but didn't accept the entries. They stay in the lists and are sent again, and the
 * user is told.
 */
function keepRefused(localId: string, failure: RequestResult): void {
  if (!failure.status) return;
  RequestQueue.tryLater(failure);
  dispatch(amendRecord(localId, {isRefused: true}));
}

/** Whether the server has made this event a second time for the same request, and nobody has changed it. */
export function isDouble({createdAs, serverId, version}: Scenario & {createdAs?: unknown}): boolean {
  const inUse = typeof createdAs === 'string' ? RequestQueue.getServerIdFromKmap(createdAs) : 0;
  return inUse > 0 && inUse !== serverId && version !== undefined;
}

function upload(event: Scenario): Promise<RequestResult> {
  const {patient_scenario_id: localId} = event;
  const request = ScenarioApi.scenarioUpdate(localId, () => uploadOf(event));
  // The creation may have failed. An upload would then name no event, and the server's "no such event" would count as a
  // deletion.
  request.isOutdated = () =>
    !RequestQueue.getServerIdFromKmap(localId) || mayBeOutdated(recordOf(getState(), localId));
  return request.promise;
}

/**
 * Sends an event, or creates it if its creation was given up. Tells whether the server has accepted it.
 *
 * After a failure the event waits for the next time, unless it was deleted. If somebody may have changed it elsewhere,
 * the server's copy is fetched first, and both are uploaded as one.
 */
export function sendEvent(event: Scenario, version: number): Promise<boolean> {
  const isNew = wasNeverCreated(event);
  const {patient_scenario_id: localId} = event;
  const askFirst = () => {
    const serverId = RequestQueue.getServerIdFromKmap(localId);
    if (serverId) void operations().askServer(serverId); // otherwise the next try creates it
    return false;
  };
  const isCreated = RequestQueue.getServerIdFromKmap(localId) > 0;
  if (isCreated && mayBeOutdated(recordOf(getState(), localId))) return Promise.resolve(askFirst());
  const request = isNew ? createOnServer(event, true) : upload(event);
  return request.then(
    ({status}) => {
      // Without a status a newer upload has replaced this one, and the server hasn't seen it.
      if (status) {
        dispatch(syncScenario(localId, version, event));
        RequestQueue.lookAgain();
      }
      // The first upload follows the creation.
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

/** Uploads the open event, and keeps it in the list of events until the server has it. */
export function updateServer(): Operation {
  return (dispatch, getState) => {
    const event = getState().scenario;
    const localId = event.patient_scenario_id;
    if (!localId || event.status === 'deleted') return; // no event is open, or the user has just deleted it
    const version = (event.version || 0) + 1;
    dispatch(setScenarioVersion(version));
    if (!recordOf(getState(), localId)?.phase) {
      void sendEvent(event, version);
      dispatch(showFollowers());
    }
    dispatch(updateEventScenario({...event, version}));
  };
}

/** Shows the open code, as it is now, to users who follow it live. */
export function showFollowers(): Operation {
  return (dispatch, getState) => {
    const {scenario, user} = getState();
    const isFollowed = user.FeatureAccess.includes(FeatureNames.FEATURE_REAL_TIME_DOC);
    if (scenario.typeId === CareScenarioIds.CODEBLUEID && isFollowed && ownsEvent(getState()))
      dispatch(sendSocketUpdate(asFollowed(scenario)));
  };
}
