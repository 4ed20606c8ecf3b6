/*
 * Holds the state of the one open event and the table of actions that change it. An action's
 * payload goes into a single field, replaces the whole event, or is merged into answers or flags.
 * Protocol steps are taken only by an event of the matching type that has none yet; otherwise the
 * state is returned as it was.
 */
import {into, tableReducer} from '@/core/store';

import {CareScenarioIds} from '../constants';
import type {ProtocolDefinition, Scenario, ScenarioCustom, ScenarioPatient} from '../types';

export const emptyPatient: ScenarioPatient = {
  dob: null,
  first_name: '',
  last_name: '',
  initials: '',
  room: '',
  facility: '',
  facility_name: '',
  trans_facility_name: '',
  facility_entity_id: null,
  trans_facility_entity_id: null,
  emr_patient_id: '',
  emr_stay_id: null,
  gender_code: '',
};

/**
 * Serves both as the initial state and as the result of a reset, and tests spread it, so it must
 * not be changed in place.
 */
export const startScenario: Scenario = {
  patient_scenario_id: '',
  serverId: 0,
  typeId: 0,
  ownerId: 0,
  version: 1,
  status: '',
  initials: '',
  endCodeDispostion: {},
  room: '',
  facility: '',
  patient: emptyPatient,
  answers: {},
  steps: [],
  custom: {},
  document: [],
  transferHistory: [],
  isDebriefFinalized: false,
};

/**
 * The protocols of sepsis and stroke arrive with the user's record. An event that was opened earlier gets its steps
 * then.
 */
const stepsArrive =
  (typeId: number) =>
  (state: Scenario, protocol: Partial<ProtocolDefinition> | null): Scenario =>
    state.typeId === typeId && !state.steps.length && protocol?.steps
      ? {...state, steps: protocol.steps, custom: {...protocol.custom, ...state.custom}}
      : state;

/**
 * The cases written out here copy only what they change. Untouched parts stay the same objects,
 * which oldValues in serverCopy.ts needs, as it finds changes with `!==`.
 */
export const reducer = tableReducer(startScenario, {
  SET_SEPSIS_METADATA: stepsArrive(CareScenarioIds.SEPSISID),
  SET_STROKE_METADATA: stepsArrive(CareScenarioIds.STROKEID),
  RESET_SCENARIO: () => startScenario,
  SET_SCENARIO: (_, scenario: Scenario) => scenario,
  RESET_SCENARIO_PATIENT: (state) => ({...state, patient: emptyPatient}),
  SET_LOCAL_ID: into('patient_scenario_id'),
  SET_SERVER_ID: into('serverId'),
  SET_TYPE_ID: into('typeId'),
  SET_SCENARIO_VERSION: into('version'),
  SET_OWNER_ID: into('ownerId'),
  SET_STATUS: into('status'),
  // Sets the identity in one step, so that the event's own room and the patient's can't be seen
  // half changed.
  SET_PATIENT_INFO: (state, identity: Pick<Scenario, 'initials' | 'room' | 'facility' | 'patient'>) => ({
    ...state,
    ...identity,
  }),
  SET_STEPS: into('steps'),
  SET_CUSTOM: into('custom'),
  /** A cleared answer keeps its key, but has no value. */
  ANSWER: (state, {qid, answer}: {qid: string; answer: unknown}) => ({
    ...state,
    answers: {...state.answers, [qid]: answer ?? null},
  }),
  // Changes one flag and keeps the others: {CB_MODE: 2} with SHOW_EPINEPHRINE set to true holds
  // both.
  UPDATE_CUSTOM: (state, {name, value}: {name: keyof ScenarioCustom; value: unknown}) => ({
    ...state,
    custom: {...state.custom, [name]: value},
  }),
  SET_ANSWERS: into('answers'),
  SET_TRANSFER_HISTORY: into('transferHistory'),
  // Replaces the vitals as a whole; a caller that changes one has to pass the rest too.
  UPDATE_VITAL: (state, vitals: ScenarioCustom['vitals']) => ({...state, custom: {...state.custom, vitals}}),
  // The payload is an object with the field's name in it, not the bare value, because it is spread
  // over the event.
  SET_END_CODE_DISPOSITION_INFO: (state, info: Pick<Scenario, 'endCodeDispostion'>) => ({...state, ...info}),
  SET_PRECHARGE_DEFIB: into('preChargeDefib'),
});
