/** Writes what the rules of sepsis have come to. */
import type {Operation} from '@/core/store';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {outcome, setFlags, updateCustom, updateStep} from '@/scenariomodel/scenario/answering';
import {sendRedoxEMRDoc} from '@/scenariomodel/scenario/redox';
import {updateServer} from '@/scenariomodel/scenario/upload';

import type {Decision} from '../decision';
import {decideSixHourBundle, decideThreeHourBundle} from './bundles';
import {outcomeOf, type SepsisEvent} from './event';

const {STEP_MESSAGES, STEP_THREE_OUTCOME} = ScenarioKeys;

export const carryOut =
  (decide: (event: SepsisEvent) => Decision): Operation =>
  (dispatch, getState) => {
    const {flags = {}, message, outcomes = []} = decide(getState().scenario);
    dispatch(setFlags(flags));
    // a hospital's protocol may have no lines for the steps: a single text would take the place of all
    if (message && Array.isArray(getState().scenario.custom[STEP_MESSAGES]))
      dispatch(updateCustom(STEP_MESSAGES, message[1], message[0]));
    outcomes.forEach(([key, outcomeId]) => dispatch(outcome(key, outcomeId)));
  };

/** The steps also follow the flags of the event, which nobody has counted yet. */
export const finish = (): Operation => (dispatch) => {
  dispatch(updateStep());
  dispatch(updateServer());
};

const completion = (decide: typeof decideThreeHourBundle) => (): Operation => (dispatch) => {
  dispatch(carryOut(decide));
  dispatch(finish());
};
export const updateThreeHourCompletion = completion(decideThreeHourBundle);
export const updateSixHourCompletion = completion(decideSixHourBundle);

/** The record system hears of another severity than the one that it had before. */
export const reportSeverity =
  (before: SepsisEvent): Operation =>
  (dispatch, getState) => {
    const now = outcomeOf(getState().scenario, STEP_THREE_OUTCOME);
    if (now !== undefined && now !== outcomeOf(before, STEP_THREE_OUTCOME)) dispatch(sendRedoxEMRDoc());
  };
