/**
 * The questions and doses of the open code are its hospital's. They may arrive at any moment, and come into force
 * between two screens: never while somebody reads a dose or enters one.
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
import {updateCustom} from './answering';
import {setSteps} from './setters';

/** Such a code keeps the doses that it began with. */
export const treatsChild = (event: Scenario): boolean => isRunningCode(event) && isPALSCB(event.answers);

/** There are none before it is known who the patient is, and what a child weighs. */
const showsDoses = (event: Scenario): boolean =>
  isRunningCode(event) &&
  isPALSAnswered(event.answers) &&
  (!isPALSCB(event.answers) || getDosingWeight(event.answers) > 0);

/** Something of the hospital has come. */
export const hospitalChanged = (): Operation => (dispatch, getState) => {
  if (!showsDoses(getState().scenario)) dispatch(followHospital());
};

/** On each move to another screen. */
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

/** The colour of a child's tape belongs to the table of its doses. */
const correctBand = (): Operation => (dispatch, getState) => {
  const {scenario, user} = getState();
  const weight =
    treatsChild(scenario) && isOwnedBy(scenario, user.UserId) && getDosingWeight(scenario.answers);
  if (!weight) return;
  const isEstimated = Boolean(scenario.custom[ScenarioKeys.PALS_WEIGHT_ESTIMATED]);
  for (const [flag, value] of palsWeightFlags(weight, isEstimated)) dispatch(updateCustom(flag, value));
};
