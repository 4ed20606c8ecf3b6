/** Questions about the open event. Each one returns its answer from `dispatch` and changes nothing. */
import {ownsEvent} from '@/core/owner';
import type {Operation} from '@/core/store';

import {CareScenarioIds} from '../constants';
import {answersThatStand} from '../document/standing';
import {ENDCODE_QUESTION_IDS, Questions} from '../keys';
import type {Scenario, ScenarioPatient} from '../types';
import {answerOf} from '../utils';

const PRE_CODE_STEP = 7;

/** What was struck out is missing again. */
const ofCode = (check: (event: Scenario) => boolean) => (): Operation<boolean> => (_, getState) => {
  // Any other type of event gives false, whatever its answers are. The check gets a copy, so the
  // stored answers keep what was struck out.
  const event = getState().scenario;
  return event.typeId === CareScenarioIds.CODEBLUEID && check({...event, answers: answersThatStand(event)});
};

export const isUserOwner = (): Operation<boolean> => (_, getState) => ownsEvent(getState());

/**
 * One real name in the list is enough: ['', null] gives false, ['', 'x'] gives true.
 */
export const isStaffInfoPresent = ofCode(({answers}) => {
  const names = answerOf(answers, Questions.STAFF)?.answer;
  return Array.isArray(names) && names.some((name) => name !== '' && name != null);
});

/**
 * A single standing answer in that step already gives true. Without such a step the result is
 * false.
 */
export const isPreDocComplete = ofCode(
  ({answers, steps}) => steps[PRE_CODE_STEP]?.questions.some(({id}) => answerOf(answers, id)) ?? false,
);

/**
 * Compares with '' instead of testing for truth, so an answer of 0 or false counts as present.
 */
export const isEndCodeDispositionInfoPresent = ofCode(({answers}) =>
  ENDCODE_QUESTION_IDS.some((id) => (answerOf(answers, id)?.answer ?? '') !== ''),
);

const NAMING_TEXTS = ['emr_patient_id', 'first_name', 'last_name', 'room', 'area', 'bed'] as const;

/**
 * Texts of spaces alone don't count: a room of '  ' identifies nobody, while a bed of '3' is
 * enough.
 */
export function identifiesPatient(patient: Partial<ScenarioPatient> | null | undefined): boolean {
  if (!patient) return false;
  const {dob, facility_entity_id, trans_facility_entity_id} = patient;
  return (
    Boolean(dob || facility_entity_id || trans_facility_entity_id) ||
    NAMING_TEXTS.some((name) => String(patient[name] ?? '').trim() !== '')
  );
}

export const isPatientInfoPresent = (): Operation<boolean> => (_, getState) =>
  identifiesPatient(getState().scenario.patient);
