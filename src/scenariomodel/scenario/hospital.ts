/**
 * The open code uses its hospital's questions and doses. These may arrive at any moment, but take effect only when the
 * screen changes: never while somebody reads or enters a dose.
 */
import {isRunningCode} from '@/core/codeHere';
import {isOwnedBy} from '@/core/owner';
import type {Operation} from '@/core/store';
import {
  getDosingWeight,
  getInitialCB,
  isPALSAnswered,
  isPALSCB,
  pals_json_map,
  palsWeightFlags,
  setPALSJSON,
} from '@/protocols';

import {CareScenarioIds} from '../constants';
import {ScenarioKeys} from '../keys';
import type {Scenario} from '../types';
import {setFlags} from './answering';
import {setSteps} from './setters';

/** Whether the open code treats a child. It keeps the doses that it began with. */
export const treatsChild = (event: Scenario): boolean => isRunningCode(event) && isPALSCB(event.answers);

/** Doses are shown only once it is known who the patient is and, for a child, the weight. */
const showsDoses = (event: Scenario): boolean =>
  isRunningCode(event) &&
  isPALSAnswered(event.answers) &&
  (!isPALSCB(event.answers) || getDosingWeight(event.answers) > 0);

/** Runs when new data of the hospital has arrived. */
export const hospitalChanged = (): Operation => (dispatch, getState) => {
  if (!showsDoses(getState().scenario)) dispatch(followHospital());
};

/** Runs whenever another screen opens. */
export function followHospital(): Operation {
  return (dispatch, getState) => {
    dispatch(followDoseTable());
    const {scenario} = getState();
    const {steps} = getInitialCB(getState(), isPALSCB(scenario.answers));
    if (scenario.typeId === CareScenarioIds.CODEBLUEID && scenario.steps !== steps) dispatch(setSteps(steps));
  };
}

export function followDoseTable(): Operation {
  return (dispatch, getState) => {
    const {scenario, user} = getState();
    const before = pals_json_map.master;
    setPALSJSON(user.CodeDoses[scenario.patient_scenario_id] ?? user.PALSMetadata);
    if (pals_json_map.master !== before) dispatch(correctBand());
  };
}

/** Sets the colour of the child's tape again, because it depends on the table of doses. */
const correctBand = (): Operation => (dispatch, getState) => {
  const {scenario, user} = getState();
  const weight =
    treatsChild(scenario) && isOwnedBy(scenario, user.UserId) && getDosingWeight(scenario.answers);
  if (!weight) return;
  const isEstimated = Boolean(scenario.custom[ScenarioKeys.PALS_WEIGHT_ESTIMATED]);
  dispatch(setFlags(palsWeightFlags(weight, isEstimated)));
};
