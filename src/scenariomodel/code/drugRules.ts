/**
 * Which drugs a code offers, and which of them are locked: epinephrine not before the second shock, amiodarone after
 * the third shock and one epinephrine, unless somebody unlocks them. Each rule gives the flags that an event sets.
 */
import {readTime} from '@/core/time';
import {isPALSCB} from '@/protocols/patient';

import type {Stored} from '../answerForms';
import {Questions, ScenarioKeys, type CodeTimer, type Drug} from '../keys';
import {isShock} from '../scenario/joining';
import type {QuestionDefinition, Scenario, ScenarioAnswers, ScenarioCustom} from '../types';
import {answerOf} from '../utils';
import {isAnalysing} from './device';

type Code = Pick<Scenario, 'answers' | 'custom'>;

/** Positions of the rhythms in their question. */
export const Rhythms = {HAS_PULSE: 0, VFIB: 1, VTACH: 2, PEA: 3, ASYSTOLE: 4, SLOW_PULSE: 5} as const;

export const isShockable = (rhythm: number): boolean => rhythm === Rhythms.VFIB || rhythm === Rhythms.VTACH;

/** The last rhythm can be shocked, and nothing was decided on it yet. */
export function awaitsShock(answers: ScenarioAnswers): boolean {
  const rhythm = answerOf(answers, Questions.RHYTHM)?.history?.at(-1);
  const shock = answerOf(answers, Questions.SHOCKS)?.history?.findLast(isShock);
  const isDecided = (readTime(shock?.time) ?? 0) >= (readTime(rhythm?.time) ?? 0);
  return isShockable(rhythm?.value ?? Rhythms.HAS_PULSE) && !isDecided;
}

/** The defibrillator is charged for that shock, and its energy was entered. */
export function awaitsDelivery(answers: ScenarioAnswers): boolean {
  const rhythm = answerOf(answers, Questions.RHYTHM)?.history?.at(-1);
  const energy = answerOf(answers, Questions.SHOCKS)?.history?.at(-1);
  return awaitsShock(answers) && energy?.value !== undefined && !isBefore(energy.time, rhythm?.time);
}

/** Steps of a shock are stored to the second, rhythms more exactly. */
const isBefore = (one?: string, other?: string): boolean => secondOf(one) < secondOf(other);
const secondOf = (time?: string): number => Math.floor((readTime(time)?.getTime() ?? 0) / 1000);

const countOf = (answers: ScenarioAnswers, id: CodeTimer) => answerOf(answers, id)?.dosageCount ?? 0;

/** How many shocks and doses the patient has had. */
const given = (answers: ScenarioAnswers) => ({
  shocks: answerOf(answers, Questions.SHOCKS)?.answer ?? 0,
  epinephrine: countOf(answers, Questions.EPINEPHRINE),
  amiodarone: countOf(answers, Questions.AMIODARONE),
});

/**
 * Whether one more dose or cycle is allowed. Children have a limit of their own. If the protocol gives none for them,
 * no further dose is allowed.
 */
export function isUnderDoseLimit(
  {maxDosage, maxDosagePals}: Partial<QuestionDefinition>,
  record: Stored<'medTimer' | 'compressionTimer'>,
  answers: ScenarioAnswers,
): boolean {
  if (!maxDosage) return true;
  const limit = isPALSCB(answers) ? maxDosagePals : maxDosage;
  return (record?.dosageCount ?? 0) < (limit ?? 0);
}

function isAmiodaroneLocked(answers: ScenarioAnswers): boolean {
  const {shocks, epinephrine, amiodarone} = given(answers);
  return (shocks < 3 || epinephrine < 1) && amiodarone < 1;
}

export function afterRhythm(rhythm: number, {answers, preChargeDefib}: Scenario): ScenarioCustom {
  const chosen = {[ScenarioKeys.ONLY_COMPRESSIONS]: true, [ScenarioKeys.SHOW_INTERVENTIONS]: true};
  if (rhythm === Rhythms.HAS_PULSE) return chosen;
  const {shocks, epinephrine} = given(answers);
  if (!isShockable(rhythm)) {
    return {
      ...chosen,
      [ScenarioKeys.SHOW_AMIODARONE]: false,
      [ScenarioKeys.SHOW_EPINEPHRINE]: true,
      [ScenarioKeys.EPINEPHRINE_LOCKED]: false,
    };
  }
  return {
    ...chosen,
    [ScenarioKeys.SHOW_AMIODARONE]: epinephrine >= 1,
    [ScenarioKeys.SHOW_EPINEPHRINE]: true,
    [ScenarioKeys.EPINEPHRINE_LOCKED]: shocks < 2 && epinephrine < 1,
    [ScenarioKeys.AMIODARONE_LOCKED]: isAmiodaroneLocked(answers),
    [ScenarioKeys.DISABLE_CHARGE_DEFIB]: Boolean(preChargeDefib),
  };
}

/** With a step of the shock sequence. */
export const afterShockStep = ({answers, custom}: Code): ScenarioCustom => ({
  [ScenarioKeys.EPINEPHRINE_LOCKED]:
    Boolean(custom[ScenarioKeys.EPINEPHRINE_LOCKED]) && given(answers).shocks < 2,
  [ScenarioKeys.AMIODARONE_LOCKED]: isAmiodaroneLocked(answers),
});

/** A shock of the AED was counted, or taken back. */
export function afterAedCount(shocks: number, answers: ScenarioAnswers): ScenarioCustom {
  if (shocks >= 2) return {[ScenarioKeys.EPINEPHRINE_LOCKED]: false};
  return answerOf(answers, Questions.EPINEPHRINE) ? {} : {[ScenarioKeys.EPINEPHRINE_LOCKED]: true};
}

/** The compression timer was started. */
export function atCycleStart({answers, custom}: Code): ScenarioCustom {
  const isResumed =
    !custom[ScenarioKeys.SHOW_EPINEPHRINE] &&
    !isAnalysing(answers) &&
    answerOf(answers, Questions.OUTCOME) !== undefined;
  return {
    [ScenarioKeys.DISABLE_COMPRESSION_PAGE]: false,
    [ScenarioKeys.ONLY_COMPRESSIONS]: false,
    // the cycle before may have been stopped right after its warning
    [ScenarioKeys.TEN_SEC_WARNING_AUDIO_RUNNING]: false,
    [ScenarioKeys.TEN_SEC_WARNING_AUDIO_RENDERED]: false,
    [ScenarioKeys.CHECK_PULSE]: false, // a code that changed hands in the middle of one has seen no rhythm chosen
    ...(isResumed && {[ScenarioKeys.SHOW_AMIODARONE]: true, [ScenarioKeys.SHOW_EPINEPHRINE]: true}),
  };
}

/** Somebody has seen that the cycle is over. */
export const atCycleEnd = (isDeviceAnalysing: boolean, isEpinephrineEarly: boolean): ScenarioCustom => ({
  ...(isDeviceAnalysing && {[ScenarioKeys.CHECK_PULSE]: true}),
  ...(!isDeviceAnalysing &&
    !isEpinephrineEarly && {
      [ScenarioKeys.SHOW_EPINEPHRINE]: false,
      [ScenarioKeys.SHOW_AMIODARONE]: false,
    }),
  [ScenarioKeys.TEN_SEC_WARNING_AUDIO_RUNNING]: false,
  [ScenarioKeys.TEN_SEC_WARNING_AUDIO_RENDERED]: false,
  [ScenarioKeys.STOP_COMPRESSIONS]: false,
});

/** A dose is given; `answers` are those before it. Its prompts may be heard again. */
export function atDose(drug: Drug, {answers, custom}: Code): ScenarioCustom {
  if (drug === Questions.AMIODARONE) {
    return {
      [ScenarioKeys.AMIO_AUDIO_RUNNING]: false,
      [ScenarioKeys.GIVE_AMIO_AUDIO_RENDERED]: false,
      [ScenarioKeys.PREP_AMIO_AUDIO_RENDERED]: false,
    };
  }
  const rhythm = answerOf(answers, Questions.RHYTHM)?.history?.at(-1)?.value;
  const isFirst = !answerOf(answers, Questions.EPINEPHRINE);
  return {
    [ScenarioKeys.EPI_AUDIO_RUNNING]: false,
    [ScenarioKeys.GIVE_EPI_AUDIO_RENDERED]: false,
    [ScenarioKeys.PREP_EPI_AUDIO_RENDERED]: false,
    ...(isFirst && {
      [ScenarioKeys.AMIODARONE_LOCKED]:
        Boolean(custom[ScenarioKeys.AMIODARONE_LOCKED]) && given(answers).shocks < 3,
    }),
    ...(rhythm != null && rhythm < Rhythms.PEA && {[ScenarioKeys.SHOW_AMIODARONE]: true}),
  };
}

/** The user has read why a drug is locked, and gives it all the same. */
export const unlocked = (drug: Drug): ScenarioCustom => ({
  [drug === Questions.AMIODARONE ? ScenarioKeys.AMIODARONE_LOCKED : ScenarioKeys.EPINEPHRINE_LOCKED]: false,
});

/** The pulse is lost again after a return of circulation. */
export const afterLostPulse: ScenarioCustom = {
  [ScenarioKeys.SHOW_INTERVENTIONS]: false,
  [ScenarioKeys.SHOW_AVAILABLE_DEVICES]: true,
  [ScenarioKeys.DEVICE_SELECTED]: false,
  [ScenarioKeys.ONLY_COMPRESSIONS]: false,
  [ScenarioKeys.SHOW_EPINEPHRINE]: true,
  [ScenarioKeys.SHOW_AMIODARONE]: true,
  [ScenarioKeys.AMIODARONE_LOCKED]: true,
  [ScenarioKeys.DISABLE_COMPRESSION_PAGE]: true,
};

/** Some hospitals give epinephrine before the first rhythm is known: what the compressions screen then offers. */
export function earlyEpinephrine({answers, custom}: Code): ScenarioCustom {
  if (isPALSCB(answers) && !custom[ScenarioKeys.SHOW_EPINEPHRINE])
    return {[ScenarioKeys.SHOW_EPINEPHRINE]: true, [ScenarioKeys.EPINEPHRINE_LOCKED]: true};
  const isRunning = answerOf(answers, Questions.EPINEPHRINE)?.running;
  return custom[ScenarioKeys.SHOW_AVAILABLE_DEVICES] && !isRunning
    ? {[ScenarioKeys.SHOW_EPINEPHRINE]: true}
    : {};
}
