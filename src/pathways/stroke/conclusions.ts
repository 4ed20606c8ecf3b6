/*
 * Derives from a stroke's stored answers what follows from them: dropped symptoms, warning flags
 * and the outcomes of steps one and four. Each rule reads the event and returns only its changes,
 * an empty object meaning none. The exported list fixes their order.
 */
import {Questions, ScenarioKeys} from '@/scenariomodel/keys';
import {Outcomes} from '@/scenariomodel/outcomes';
import {endOfTpaWindow, isTpaOrdered} from '@/scenariomodel/strokeDrug';
import {answerOf} from '@/scenariomodel/utils';

import type {Decide} from '../decision';
import {
  byScale,
  flagsOfAnswer,
  IN_PROGRESS,
  isCandidate,
  isOutdated,
  outdatedSymptoms,
  TREATMENT,
} from './rules';

const {STEP_ONE_OUTCOME, STEP_FOUR_OUTCOME} = ScenarioKeys;

const symptoms: Decide = (event) => ({ruledOut: outdatedSymptoms(event)});

const flags: Decide = (event) => {
  const found = (event.steps[TREATMENT]?.questions ?? []).map((question) => {
    const record = answerOf(event.answers, question.id);
    if (question.name === 'IVTPAOrdered') return {tpaOrdered: Boolean(record)};
    if (!record) return {};
    return flagsOfAnswer(question, record.selectedIndexes ?? record.selectedIndex ?? record.answer, event);
  });
  // Starts with all warnings down, so one whose answer is gone is lowered again. The findings are
  // laid over it, and a later question wins over an earlier one.
  const none = {plateletWarning: false, inrWarning: false, relativeWarning: false};
  return {flags: Object.assign(none, ...found)};
};

/** Nobody knows when the patient was last well, or it was too long ago. */
const lastNormal: Decide = ({answers}) => {
  const record = answerOf(answers, Questions.STROKE_LAST_NORMAL);
  if (!record || (record.answer && !record.SelectionText)) return {};
  const end = endOfTpaWindow(answers);
  // A no needs no time. With a yes, the very end of the window is already too late, and before it
  // null takes an earlier verdict back.
  const isTooLate = !record.answer || (end !== null && end <= new Date());
  return {outcomes: [[STEP_ONE_OUTCOME, isTooLate ? Outcomes.PATIENT_IS_NOT_AN_IV_TPA_CANDIDATE_ID : null]]};
};

/** Who got the drug was a candidate. Otherwise a decision that no longer holds is open again. */
const drug: Decide = (event) => {
  // Looked at first: an outdated decision is reopened before the order is considered.
  if (isOutdated(event))
    return {flags: {treatmentMessage: IN_PROGRESS}, outcomes: [[STEP_FOUR_OUTCOME, null]]};
  return isTpaOrdered(event) && !isCandidate(event) ? {outcomes: [[STEP_FOUR_OUTCOME, byScale(event)]]} : {};
};

export const conclusionsOfStroke: readonly Decide[] = [symptoms, flags, lastNormal, drug];
