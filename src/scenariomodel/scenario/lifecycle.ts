/** The life of an event: created, completed, taken up again, deleted. */
import {logFailure, Logger} from '@/core/logger';
import {socketTypes} from '@/core/live/state';
import {logEventLaunchAnalytics} from '@/core/push/helpers';
import {RequestQueue, type RequestResult} from '@/core/queue';
import {LocalNoticeScheduler} from '@/core/reminders';
import {ScenarioApi} from '@/core/requests/scenarios';
import {navigate, operations} from '@/core/runtime';
import type {Operation} from '@/core/store';
import {showDialog} from '@/platform/dialogs';
import {keepScreenAwake, letScreenSleep} from '@/platform/keepAwake';
import {randomUuid} from '@/platform/random';

import {CareScenarioIds} from '../constants';
import {INITIAL_ASSESSMENT_STEP_NUMBER} from '../keys';
import type {Scenario, ScenarioPatient} from '../types';
import {answerOf, careIdToString} from '../utils';
import {answer, setPatientInfo} from './answering';
import {loadScenario} from './load';
import {withInitials} from './patient';
import {pendingEntry} from './pending';
import {withProtocol} from './protocol';
import {setScenarioVersion, setServerId, setStatus} from './setters';
import {startScenario} from './state';
import {createOnServer, updateServer} from './upload';

type GivenPatient = Partial<ScenarioPatient> | null | undefined;

/** Starts a new event and makes it the open one. */
export function create(
  typeId: number,
  givenInitials: string,
  room: string,
  facility: string,
  ownerId: number,
  givenPatient?: GivenPatient,
  quickLaunch = false,
): Operation {
  return (dispatch, getState) => {
    const {initials, patient} = withInitials(givenInitials, givenPatient);
    const isCode = typeId === CareScenarioIds.CODEBLUEID;
    const localId = randomUuid();

    logEventLaunchAnalytics(typeId, typeId);
    operations().setCreatingScenario(true);
    operations().setLoadingEventGuid(localId); // an event that still loads no longer takes its place
    operations().resetHistory();
    operations().setStepThreeEntered(false);
    if (!(typeId === CareScenarioIds.SEPSISEMRID && patient?.emr_patient_id))
      operations().setFullPatient(null);
    operations().setHideFooter(false);
    operations().setDisableActiveTab(false);
    operations().setNewScenarioType(0);

    const started = {
      ...startScenario,
      ...{patient_scenario_id: localId, typeId, ownerId, status: 'active'},
      ...{initials, room, facility, patient: patient as Scenario['patient']},
    };
    const event = withProtocol(started, getState());
    dispatch({type: 'SET_SCENARIO', payload: event});
    (isCode ? keepScreenAwake : letScreenSleep)();
    if (isCode) operations().socketSubscribe(socketTypes.OWNER);

    const created = createOnServer(event);
    operations().addEvent(event, quickLaunch);
    if (isCode) dispatch(noteLaunch());

    created.then(
      (result) => {
        if (!result.data) return creationFailed('Could not create new senario', result);
        if (getState().scenario.patient_scenario_id === localId) {
          dispatch(setServerId(result.data.patient_scenario_id));
          operations().updateEventScenario(getState().scenario, false);
          dispatch(updateServer());
        } else operations().syncScenario(localId, event.version);
        operations().setCreatingScenario(false);
        operations().loadActive(true, getState().events.active);
      },
      (failure) => creationFailed('Could not create new scenario', failure),
    );
  };
}

function creationFailed(text: string, failure: unknown): void {
  logFailure(text, failure);
  operations().setCreatingScenario(false);
}

/** The first question of a code says when the app was at hand. */
function noteLaunch(): Operation {
  return (dispatch, getState) => {
    const {steps, answers} = getState().scenario;
    const launched = steps[INITIAL_ASSESSMENT_STEP_NUMBER]?.questions[0];
    if (launched && !answerOf(answers, launched.id)) dispatch(answer(launched, new Date()));
  };
}

/** Starts a code before anybody has signed in. Until then it stays on the phone. */
export function cbQuickLaunch(
  typeId: number,
  initials: string,
  room: string,
  facility: string,
  ownerId: number,
  patient?: GivenPatient,
  quickLaunch = true,
): Operation {
  return (dispatch) => {
    RequestQueue.pause();
    operations().setCBQuickLaunched(true);
    operations().setEmrConnection(false);
    dispatch(create(typeId, initials, room, facility, ownerId, patient, quickLaunch));
    navigate('CBPathway');
  };
}

export function updateScenarioPatient(
  localId: string,
  givenInitials: string,
  room: string,
  facility: string,
  givenPatient: GivenPatient,
): Operation {
  return (dispatch, getState) => {
    const {initials, patient} = withInitials(givenInitials, givenPatient);
    ScenarioApi.update(localId, initials, room, facility, patient);
    if (getState().scenario.patient_scenario_id === localId)
      dispatch(setPatientInfo(initials, room, facility, patient));
  };
}

const cancelReminders = (localId: string) =>
  LocalNoticeScheduler.removeCancelScenarioNotices(RequestQueue.getServerIdFromKmap(localId));

/** Entered in error: the event leaves the lists. */
export function deleteScenario(localId: string, leave = true): Operation {
  return (dispatch) => {
    ScenarioApi.setStatus(localId, 'deleted').promise.then(
      () => cancelReminders(localId),
      (failure: RequestResult) => {
        if (failure.problem === 'CLIENT_ERROR' && failure.status === 401) operations().setTokenExpired(true);
        showDialog('Failed to delete event', 'Could not delete event.');
        logFailure('Send Queue call error:', failure);
      },
    );
    dispatch(setStatus('deleted'));
    operations().updateEventLists();
    if (leave) navigate('EventsMain');
  };
}

/** A code is called otherwise here than in lists and documents. */
const careWord = (typeId: number) =>
  typeId === CareScenarioIds.CODEBLUEID ? 'Code Blue' : careIdToString(typeId);

export function archiveScenario(notify = true): Operation {
  return (dispatch, getState) => {
    const {typeId, patient_scenario_id: localId, steps, answers} = getState().scenario;
    if (typeId === CareScenarioIds.CODEBLUEID) {
      const totalTime = answerOf(answers, steps[INITIAL_ASSESSMENT_STEP_NUMBER]?.questions[3]?.id ?? '');
      if (totalTime && !totalTime.end) operations().endCode(false);
    }
    // Whatever the server has not accepted yet goes ahead, and marks the event as sent: its new status can't.
    dispatch(updateServer());

    const failed = (failure: unknown) => logFailure(`Could not archive scenario: ${localId}`, failure);
    ScenarioApi.setStatus(localId, 'complete').promise.then(() => {
      if (!notify) return;
      cancelReminders(localId);
      const word = careWord(typeId);
      operations().notifyAllScenarioUsers(
        `${word} Event Completed`,
        `${word} event is completed.`,
        'EVENT_ARCHIVE',
        localId,
      );
    }, failed);

    dispatch(setStatus('complete'));
    operations().updateEventLists();
    navigate('EventsMain');
  };
}

export function reactivateScenario(notify = true): Operation {
  return (dispatch, getState) => {
    const {typeId, patient_scenario_id: localId} = getState().scenario;
    const version = (getState().scenario.version || 0) + 1;
    const hadUnsent = pendingEntry(getState(), localId) !== undefined;
    dispatch(setScenarioVersion(version));
    const failed = () => {
      Logger.logError(`Could not active stroke event ${localId}`);
      showDialog('Failed to Active Event', 'Could not reactivate event.');
    };
    ScenarioApi.setStatus(localId, 'active').promise.then(() => {
      if (!notify) return;
      operations().notifyAllScenarioUsers(
        'Event Reactived',
        `This ${careWord(typeId)} event has been reactived. Switching to active view.`,
        'EVENT_REACTIVE',
        localId,
      );
      if (!hadUnsent) operations().syncScenario(localId, version);
    }, failed);

    dispatch(setStatus('active'));
    dispatch(loadScenario(getState().scenario));
    operations().updateEventLists();
  };
}
