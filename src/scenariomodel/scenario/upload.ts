/** Uploads the open event: the whole event, after every change. */
import {sendSocketUpdate} from '@/core/live/sharing';
import {isOwnedBy, ownsEvent} from '@/core/owner';
import {logFailure} from '@/core/logger';
import {present} from '@/core/present';
import {
  isNoSuchEvent,
  isNotOwner,
  isShutOut,
  RequestQueue,
  type Precheck,
  type RequestResult,
} from '@/core/queue';
import {lookFirst, ScenarioApi} from '@/core/requests/scenarios';
import {dispatch, getState, operations} from '@/core/runtime';
import type {Operation} from '@/core/store';
import {randomUuid} from '@/platform/random';
import {syncScenario, updateEventScenario} from '@/scenariomodel/events/lists';
import {amendRecord, recordOf, setRecord, unsentRecord} from '@/scenariomodel/events/records';

import {withClockTexts} from '../code/clocks';
import {CareScenarioIds, FeatureNames} from '../constants';
import {transform} from '../records';
import type {Scenario} from '../types';
import {eventIsGone} from './deleted';
import type {Identity} from './patient';
import {after} from './record';
import {setScenarioVersion} from './setters';
import {isCreatedAs, receivedEvent} from './received';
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

/** This run of the app, as its uploads are named. */
let run = '';
let uploads = 0;

/**
 * The event as this phone has it now, with the name of its next upload. The record keeps it until the server's copy was
 * seen again: by the names in that copy the phone can tell whether it has arrived, and whether another phone has
 * replaced it.
 */
function nextUpload(localId: string): Scenario {
  run ||= randomUuid().slice(0, 8);
  const record = recordOf(getState(), localId)!;
  const {own, base} = record;
  const event = {...own, uploads: {...base?.uploads, [`${own.ownerId} ${run}`]: ++uploads}};
  dispatch(setRecord(localId, after(record, {is: 'sent', event})));
  return event;
}

/**
 * Creates an event on the server. The event keeps its local id. When this succeeds, the open event and the lists get
 * the server's id.
 *
 * If the answer is lost, `createdAs` tells which event the server has made. The server may still make a second one.
 * This phone can tell which of the two nobody uses, because that one never changes.
 */
export function createOnServer(localId: string, isRepeated = false) {
  let version = 0;
  const created = () => {
    const event = nextUpload(localId);
    const {typeId, initials, room, facility, patient} = event;
    version = event.version;
    const scenario = {...uploadOf(event), version, patient_scenario_id: 0, createdAs: localId};
    return {care_scenario_id: typeId, initials, room, facility, patient, scenario};
  };
  const request = ScenarioApi.create(localId, created, (row) => isCreatedAs(localId, row), isRepeated);
  request.isOutdated = () => !recordOf(getState(), localId); // dropped before anything was entered
  const {promise} = request;
  promise.then(
    ({status}) => {
      if (!status) return; // it was created before, and somebody may have changed it since
      dispatch(syncScenario(localId, version));
      dispatch(amendRecord(localId, {seenAt: Date.now()}));
    },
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

/** Joins the server's copy of an event just before a request about it, which may then be needless. */
export const joinFirst = (localId: string, isNeedless: () => boolean): Precheck =>
  lookFirst(localId, (there) => {
    const received = receivedEvent(there);
    if (received)
      operations().hearServer({...received, scenario: {...received.scenario, patient_scenario_id: localId}});
    return isNeedless();
  });

/**
 * The look before whatever goes out with this phone's copy of the event. If the server can't show its own for the second
 * time, it goes out without: another phone will miss what it has entered, and send it again.
 */
function lookBeforeSending(localId: string, toSend: typeof recordOf): Precheck {
  const record = () => toSend(getState(), localId);
  const isNeedless = () => !record() || record()!.phase !== undefined;
  return {
    ...joinFirst(localId, isNeedless),
    isWaived() {
      const {failedLooks = 0} = recordOf(getState(), localId) ?? {};
      dispatch(amendRecord(localId, {failedLooks: failedLooks + 1}));
      return failedLooks > 0 && !isNeedless();
    },
  };
}

const ownRecord: typeof recordOf = (state, localId) => {
  const record = recordOf(state, localId);
  return record && isOwnedBy(record.own, state.user.UserId) ? record : undefined;
};

/**
 * Tells the server who the patient is, and where. This may have to wait for hours, so it goes out with what holds then:
 * somebody may have corrected the patient elsewhere, or have taken the event over.
 */
export function sendPatient(localId: string): void {
  let sentPatient: Identity | undefined;
  const note = () => dispatch(amendRecord(localId, {sentPatient}));
  const {promise} = ScenarioApi.update(localId, lookBeforeSending(localId, ownRecord), () => {
    const {own, failedLooks} = recordOf(getState(), localId)!;
    const {initials, room, facility, patient} = own;
    sentPatient = {initials, room, facility, patient};
    // the answer may get lost; but a server that shows nothing may not take this either
    if (!failedLooks) note();
    return sentPatient;
  });
  promise.then(
    ({status}) => void (status && note()),
    () => undefined,
  );
}

/**
 * One turn in the queue: gets the server's copy, joins it, and sends the result. After a failure all of it is repeated.
 * So no upload removes what was entered on another phone.
 */
function upload(localId: string): Promise<RequestResult> {
  let version = 0;
  const request = ScenarioApi.scenarioUpdate(localId, lookBeforeSending(localId, unsentRecord), () => {
    const event = nextUpload(localId);
    version = event.version;
    return uploadOf(event);
  });
  // The creation may have failed. An upload would then name no event, and the server's "no such event" would count as a
  // deletion.
  request.isOutdated = () => !RequestQueue.getServerIdFromKmap(localId);
  return request.promise.then((result) => {
    if (result.status) dispatch(syncScenario(localId, version)); // otherwise nothing was sent
    return result;
  });
}

/**
 * Sends an event, or creates it if its creation was given up. Tells whether nothing went wrong. After a failure the
 * event waits for the next time, unless it was deleted.
 */
export function sendEvent(event: Scenario): Promise<boolean> {
  const isNew = wasNeverCreated(event);
  const {patient_scenario_id: localId} = event;
  return (isNew ? createOnServer(localId, true) : upload(localId)).then(
    () => {
      if (isNew) dispatch(sendRest(localId)); // the first upload follows the creation
      return true;
    },
    (failure: RequestResult) => {
      const action = isNew ? 'Failed to create inherited CB event' : 'Could not update scenario to server';
      logFailure(action, failure);
      if (isNoSuchEvent(failure)) dispatch(eventIsGone(localId));
      else if (isShutOut(failure)) dispatch(tellShutOut(localId));
      else if (!isNew && !isNotOwner(failure)) keepRefused(localId, failure);
      return false;
    },
  );
}

/** Sends what the server still lacks of an event. */
export function sendRest(localId: string): Operation {
  return (dispatch, getState) => {
    const {scenario: open, user} = getState();
    const isOpen = open.patient_scenario_id === localId && isOwnedBy(open, user.UserId);
    if (!unsentRecord(getState(), localId)) return;
    if (isOpen) dispatch(updateServer());
    else operations().syncLists(true);
  };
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
      void sendEvent(event);
      dispatch(showFollowers());
    }
    dispatch(updateEventScenario({...event, version}));
  };
}

/**
 * Shows the open code, as it is now, to users who follow it live. An owner who only reads it shows it even if nobody may
 * follow, because their other phone may lead.
 */
export function showFollowers(): Operation {
  return (dispatch, getState) => {
    const {scenario, user, app} = getState();
    const isFollowed =
      app.disableActiveTab || user.FeatureAccess.includes(FeatureNames.FEATURE_REAL_TIME_DOC);
    if (scenario.typeId === CareScenarioIds.CODEBLUEID && isFollowed && ownsEvent(getState()))
      dispatch(sendSocketUpdate(asFollowed(scenario)));
  };
}
