/*
 * Builds the actions that change single parts of the open event. Their type strings have to match
 * the keys of the reducer's table in state.ts, where the change itself is made.
 */
import {setter, type Action} from '@/core/store';

export const resetScenario = () => ({type: 'RESET_SCENARIO'}) as const;
/**
 * Empties only the `patient` object; the event's own initials, room and facility stay.
 */
export const resetScenarioPatient = () => ({type: 'RESET_SCENARIO_PATIENT'}) as const;
export const setLocalId = setter('SET_LOCAL_ID');
export const setServerId = setter('SET_SERVER_ID');
export const setTypeId = setter('SET_TYPE_ID');
export const setScenarioVersion = setter('SET_SCENARIO_VERSION');
export const setOwnerId = setter('SET_OWNER_ID');
export const setStatus = setter('SET_STATUS');
export const setSteps = setter('SET_STEPS');
export const setCustom = setter('SET_CUSTOM');
export const setAnswers = setter('SET_ANSWERS');
export const setTransferHistory = setter('SET_TRANSFER_HISTORY');
export const setPreChargeDefib = setter('SET_PRECHARGE_DEFIB');

/** Stores a record as it is. No time or user is added, and nothing is uploaded. */
export const storeAnswer = (id: string | number, answer: unknown): Action<'ANSWER'> => ({
  type: 'ANSWER',
  payload: {qid: String(id), answer},
});
