import {getCurrentScene, getEmrPatientNav} from '@/core/navigation';
import {ownsEvent} from '@/core/owner';
import type {RequestResult} from '@/core/queue';
import {ScenarioApi} from '@/core/requests/scenarios';
import type {Operation} from '@/core/store';

import {CareScenarioIds} from '../constants';
import {setFullPatient} from './fullPatient';
import {setLoadingPatient} from './setters';
import {tellNoPatient, warnOfConnection} from './warning';

const LOOK_AGAIN = 5000;

/**
 * Fetches the open event's patient again, then shows the screen again with the new readings. Users who have moved on
 * stay where they are. If nobody asked for it, only the steps are shown again.
 */
export const getEmrPatient =
  (isAsked = true): Operation =>
  (dispatch, getState) => {
    const {patient_scenario_id: localId, patient} = getState().scenario;
    const patientId = patient?.emr_patient_id;
    if (!patientId) return;
    const screen = getCurrentScene();
    const showsSteps = () => getCurrentScene().endsWith('EMR');
    const isOpen = () => getState().scenario.patient_scenario_id === localId;

    const isOther = () => getState().scenario.patient?.emr_patient_id !== patientId;

    let hasWarned = false;
    const warn = () => {
      clearInterval(looking);
      if (!hasWarned && isOpen()) warnOfConnection();
      hasWarned = true;
    };
    const looking = setInterval(() => {
      if (!isOpen()) clearInterval(looking);
      else if (getState().app.badConnection || isOther()) warn();
    }, LOOK_AGAIN);

    dispatch(setLoadingPatient(true));
    const finish = (patient?: unknown, isCancelled = false) => {
      clearInterval(looking);
      if (!isOpen()) return;
      dispatch(setLoadingPatient(false));
      if (isOther()) return void dispatch(followPatient());
      if (isCancelled) return;
      if (!patient) return tellNoPatient();
      dispatch(setFullPatient(patient));
      if (isAsked ? getCurrentScene() === screen : showsSteps()) getEmrPatientNav();
    };
    ScenarioApi.getEmrPatient(patientId, warn).promise.then(
      ({ok, data}) => finish(ok && data),
      // another patient is asked for in the same event
      ({problem}: RequestResult) => finish(undefined, problem === 'CANCEL_ERROR'),
    );
  };

/** The patient was named or corrected on another phone: whoever leads the event needs that one's readings. */
export const followPatient = (): Operation => (dispatch, getState) => {
  const {scenario, emr} = getState();
  const isFed = scenario.typeId === CareScenarioIds.SEPSISEMRID && scenario.status === 'active';
  if (isFed && ownsEvent(getState()) && !emr.fullPatient && !emr.loadingPatient)
    dispatch(getEmrPatient(false));
};
