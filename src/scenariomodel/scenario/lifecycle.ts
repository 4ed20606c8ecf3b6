/** The life of an event: it is created, completed, resumed or deleted. */
import {resetHistory} from '@/core/app/operations';
import {
  setCBQuickLaunched,
  setDisableActiveTab,
  setEventSeenAt,
  setHideFooter,
  setLoadingEventGuid,
  setQuickLaunchedFrom,
} from '@/core/app/setters';
import {socketSubscribe} from '@/core/live/sharing';
import {logFailure} from '@/core/logger';
import {socketTypes} from '@/core/live/state';
import {canReopen, getCurrentScene} from '@/core/navigation';
import {logEventLaunchAnalytics} from '@/core/push/helpers';
import {RequestQueue} from '@/core/queue';
import {dispatch, navigate, operations} from '@/core/runtime';
import type {Operation} from '@/core/store';
import {utcText} from '@/core/time';
import {randomUuid} from '@/platform/random';
import {setFullPatient, setLoadingPatient} from '@/scenariomodel/emr/operations';
import {addEvent} from '@/scenariomodel/events/lists';
import {loadActive} from '@/scenariomodel/events/loading';
import {setCreatingScenario, setNewScenarioType} from '@/scenariomodel/events/setters';

import {CareScenarioIds} from '../constants';
import {changeStatus} from '../events/statuses';
import {INITIAL_ASSESSMENT_STEP_NUMBER} from '../keys';
import type {Scenario, ScenarioPatient} from '../types';
import {answerOf} from '../utils';
import {answer, setPatientInfo} from './answering';
import {loadScenario} from './load';
import {withInitials} from './patient';
import {withProtocol} from './protocol';
import {setServerId} from './setters';
import {startScenario} from './state';
import {createOnServer, sendPatient, sendRest, updateServer} from './upload';

type GivenPatient = Partial<ScenarioPatient> | null | undefined;

interface NewEvent {
  typeId: number;
  ownerId: number;
  /** Taken from the patient's name if missing. */
  initials?: string;
  room?: string;
  facility?: string;
  patient?: GivenPatient;
  /** The code was started before anybody signed in. */
  quickLaunch?: boolean;
}

/** Creates an event and opens it. */
export function create({
  typeId,
  ownerId,
  room = '',
  facility = '',
  quickLaunch,
  ...given
}: NewEvent): Operation {
  return (dispatch, getState) => {
    const {initials, patient} = withInitials(given.initials ?? '', given.patient);
    const isCode = typeId === CareScenarioIds.CODEBLUEID;
    const localId = randomUuid();

    logEventLaunchAnalytics(typeId, typeId);
    dispatch(setCreatingScenario(true));
    dispatch(setEventSeenAt(utcText(new Date())));
    dispatch(setLoadingEventGuid(localId)); // an event that is still loading must not replace this one
    dispatch(resetHistory());
    if (!(typeId === CareScenarioIds.SEPSISEMRID && patient?.emr_patient_id)) dispatch(setFullPatient(null));
    dispatch(setLoadingPatient(false)); // a patient that is still loading belongs to the event before
    dispatch(setHideFooter(false));
    dispatch(setDisableActiveTab(false));
    dispatch(setNewScenarioType(0));

    const started = {
      ...startScenario,
      ...{patient_scenario_id: localId, typeId, ownerId, status: 'active'},
      ...{initials, room, facility, patient: patient as Scenario['patient']},
    };
    const event = withProtocol(started, getState());
    dispatch({type: 'SET_SCENARIO', payload: event});
    if (isCode) dispatch(socketSubscribe(socketTypes.OWNER));

    const created = createOnServer(localId);
    dispatch(addEvent(event, quickLaunch));
    if (isCode) dispatch(noteLaunch());

    created.then((result) => {
      if (!result.data) return creationFailed(result);
      if (getState().scenario.patient_scenario_id === localId) {
        dispatch(setServerId(result.data.patient_scenario_id));
        dispatch(updateServer());
      } else dispatch(sendRest(localId));
      dispatch(setCreatingScenario(false));
      dispatch(loadActive());
    }, creationFailed);
  };
}

function creationFailed(failure: unknown): void {
  logFailure('Could not create new scenario', failure);
  dispatch(setCreatingScenario(false));
}

/** The first question of a code records when the app was opened. */
function noteLaunch(): Operation {
  return (dispatch, getState) => {
    const {steps, answers} = getState().scenario;
    const launched = steps[INITIAL_ASSESSMENT_STEP_NUMBER]?.questions[0];
    if (launched && !answerOf(answers, launched.id)) dispatch(answer(launched, new Date()));
  };
}

/** Starts a code before anybody has signed in. It stays on the phone until somebody does. */
export function cbQuickLaunch(event: NewEvent): Operation {
  return (dispatch) => {
    dispatch(openWithoutSignIn());
    dispatch(create({...event, quickLaunch: true}));
    navigate('CBPathway');
  };
}

/** Goes on with such a code that was left. */
export function resumeQuickCode(code: Scenario): Operation {
  return (dispatch) => {
    dispatch(openWithoutSignIn());
    dispatch(loadScenario(code));
    void operations().resumeCode();
  };
}

function openWithoutSignIn(): Operation {
  return (dispatch) => {
    RequestQueue.pause();
    const from = getCurrentScene();
    if (canReopen(from)) dispatch(setQuickLaunchedFrom(from));
    dispatch(setCBQuickLaunched(true));
    operations().setEmrConnection(false);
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
    if (getState().scenario.patient_scenario_id !== localId) return;
    const {initials, patient} = withInitials(givenInitials, givenPatient);
    sendPatient(localId);
    dispatch(setPatientInfo(initials, room, facility, patient));
  };
}

/** Removes an event that was entered in error from the lists. */
export function deleteScenario(localId: string, leave = true): Operation {
  return (dispatch) => {
    dispatch(changeStatus(localId, 'deleted', false));
    if (leave) navigate('EventsMain');
  };
}

export function archiveScenario(notify = true): Operation {
  return (dispatch, getState) => {
    const {typeId, patient_scenario_id: localId, steps, answers} = getState().scenario;
    if (typeId === CareScenarioIds.CODEBLUEID) {
      const totalTime = answerOf(answers, steps[INITIAL_ASSESSMENT_STEP_NUMBER]?.questions[3]?.id ?? 0);
      if (totalTime && !totalTime.end) operations().endCode(false);
    }
    dispatch(updateServer()); // unsent entries go out first
    dispatch(changeStatus(localId, 'complete', notify));
    navigate('EventsMain');
  };
}

export function reactivateScenario(notify = true): Operation {
  return (dispatch, getState) => {
    dispatch(changeStatus(getState().scenario.patient_scenario_id, 'active', notify));
    dispatch(loadScenario(getState().scenario));
  };
}
