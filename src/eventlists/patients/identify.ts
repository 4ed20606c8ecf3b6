/** Who the patient of an event is: stored with the open event, or with a new one that begins here. */
import {answerInTime} from '@/core/answerInTime';
import {setLastPatientRoute, setLoadingEventGuid} from '@/core/app/setters';
import {logFailure} from '@/core/logger';
import {canReopen, getCurrentScene} from '@/core/navigation';
import {ownsEvent} from '@/core/owner';
import type {RequestResult} from '@/core/queue';
import {ScenarioApi} from '@/core/requests/scenarios';
import {dispatch, getState, navigate} from '@/core/runtime';
import {pathways} from '@/frame/eventFrame';
import {showDialog} from '@/platform/dialogs';
import {randomUuid} from '@/platform/random';
import {resetPatient} from '@/questiontypes/operations/questionHelpers';
import {CareScenarioIds, noPatient} from '@/scenariomodel/constants';
import {setFullPatient, setListStatus} from '@/scenariomodel/emr/operations';
import type {EmrSearchHit} from '@/scenariomodel/emr/types';
import {NO_PATIENT_INFORMATION} from '@/scenariomodel/emr/warning';
import {PATIENT_INFO_REQUIRED} from '@/scenariomodel/keys';
import {create, updateScenarioPatient} from '@/scenariomodel/scenario/lifecycle';
import {resetScenarioPatient} from '@/scenariomodel/scenario/setters';
import type {Scenario, ScenarioPatient} from '@/scenariomodel/types';
import type {NavigationTarget, RouteKey} from '@/shell/routes';

import {patientOf} from './searchHit';
import {forgetTyped} from './typed';

/** With what the screen was opened. */
export interface Identifying {
  /** The kind of care of the event that begins here; 0 for the patient of the open event. */
  careScenarioID: number;
  goToPage?: NavigationTarget;
  patientInfoRequired: boolean;
}

type Patient = Partial<ScenarioPatient>;

/** To the screen from which the patient's details were opened: that of the code while one runs. */
export function goBack(): void {
  forgetTyped();
  const before = getState().app.lastPatientRoute as RouteKey | '';
  navigate(canReopen(before) ? before : 'EventsMain');
}

export function goOn({goToPage}: Identifying): void {
  const {app, scenario} = getState();
  if (!goToPage || app.lastPatientRoute === stepsOfSepsis(scenario)) return goBack();
  forgetTyped();
  navigate(goToPage);
}

const stepsOfSepsis = ({typeId}: Scenario) =>
  [CareScenarioIds.SEPSISID, CareScenarioIds.SEPSISEMRID].some((id) => id === typeId)
    ? pathways[typeId]?.steps
    : undefined;

/** Counts the patients that were named. An answer about an earlier one comes too late, and is ignored. */
let named = 0;

function store({careScenarioID}: Identifying, patient?: Patient): void {
  named++;
  const {user, scenario} = getState();
  const [room, facility] = [patient?.room ?? '', patient?.facility_name ?? ''];
  if (careScenarioID) {
    const start = {typeId: careScenarioID, ownerId: user.UserId, room, facility};
    dispatch(create({...start, patient: patient ?? noPatient}));
  } else if (patient) {
    dispatch(updateScenarioPatient(scenario.patient_scenario_id, '', room, facility, patient));
  } else {
    const {patient_scenario_id: localId, initials} = scenario;
    dispatch(updateScenarioPatient(localId, initials, scenario.room, scenario.facility, scenario.patient));
  }
}

/** Stores the patient of the form and goes on. Without one the event keeps the patient that it has, or has none. */
export function finish(visit: Identifying, patient?: Patient): void {
  if (!patient && visit.patientInfoRequired) showDialog('', PATIENT_INFO_REQUIRED);
  store(visit, patient);
  goOn(visit);
}

const LONGEST_WAIT_S = 30;

/**
 * Takes a patient of the record system, with the whole record. A running code doesn't wait for it: users who have gone
 * back find the patient there later, and hear of no failure. A new event only begins for users who have waited.
 */
export function choosePatient(visit: Identifying, hit: EmrSearchHit): void {
  const load = randomUuid();
  const choice = ++named;
  const {patient_scenario_id: localId} = getState().scenario;
  dispatch(setLoadingEventGuid(load));
  forgetTyped();
  navigate('LoadingView');

  const waits = () => getCurrentScene() === 'LoadingView' && getState().app.loadingEventGuid === load;
  const arrive = (record: unknown, error = '') => {
    const isAwaited = waits();
    const isOpen = getState().scenario.patient_scenario_id === localId && ownsEvent(getState());
    if (choice !== named || !(visit.careScenarioID ? isAwaited : isOpen)) return;
    dispatch(setFullPatient(record, hit.patient_id));
    store(visit, patientOf(hit));
    if (!isAwaited) return;
    if (error) showDialog('', error);
    goOn(visit);
  };
  const failed = (failure: RequestResult) => {
    if (failure.problem === 'CANCEL_ERROR') return; // its user has signed out
    logFailure('Could not get the patient from the record system', failure);
    dispatch(setListStatus('ERROR'));
    arrive(null, hasNoStays(failure) ? '' : NO_PATIENT_INFORMATION);
  };
  const asked = ScenarioApi.getEmrPatient(hit.patient_id!).promise;
  asked.then((result) => (result.ok ? arrive(result.data) : failed(result)), failed);
  const goOnWithout = () => waits() && arrive(null, NO_PATIENT_INFORMATION);
  answerInTime(asked, LONGEST_WAIT_S).then((answer) => answer === 'none' && goOnWithout(), ignored);
}

/** It is heard by who has asked. */
const ignored = () => undefined;

/**
 * Takes the patient off the open event, with all that was read of the record. The pages of a sepsis say what its patient
 * has: from here on the details lead to its steps.
 */
export function resetIdentity(): void {
  const steps = stepsOfSepsis(getState().scenario);
  if (steps) dispatch(setLastPatientRoute(steps));
  named++;
  forgetTyped();
  resetPatient({
    scenarioId: getState().scenario.patient_scenario_id,
    updateScenarioPatient: (...given) => dispatch(updateScenarioPatient(...given)),
    resetScenarioPatient: () => dispatch(resetScenarioPatient()),
  });
}

/** Such a patient is known, but has no readings. */
const hasNoStays = ({data}: RequestResult) =>
  typeof data === 'string' && data.includes('GetPatient: No stays for patient');
