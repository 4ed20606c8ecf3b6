/**
 * Which drugs a code offers, and which of them are locked: epinephrine not before the second shock, amiodarone after
 * the third shock and one epinephrine, unless somebody unlocks them. Each rule gives the flags that an event sets.
 */
import {readTime} from '@/core/time';
import {isPALSCB} from '@/protocols/patient';

import {answersThatStand} from '../document/standing';
import {DRUG_FLAGS, Questions, Rhythms, ScenarioKeys, type Drug} from '../keys';
import {isShock} from '../scenario/joining';
import type {Scenario, ScenarioAnswers, ScenarioCustom} from '../types';
import {answerOf} from '../utils';
import {drugSecondsLeft} from './clocks';
import {isAnalysing} from './device';
import {drugGiven, shocksInCode} from './doses';
import {heardAnew} from './sounds';

type Code = Pick<Scenario, 'steps' | 'answers' | 'custom'>;

export const isShockable = (rhythm: number): boolean => rhythm === Rhythms.VFIB || rhythm === Rhythms.VTACH;

/** The last rhythm can be shocked, and nothing was decided on it yet. */
export function awaitsShock(answers: ScenarioAnswers): boolean {
  const rhythm = answerOf(answers, Questions.RHYTHM)?.history?.at(-1);
  const shock = answerOf(answers, Questions.SHOCKS)?.history?.findLast(isShock);
  return isShockable(rhythm?.value ?? Rhythms.HAS_PULSE) && isBefore(shock?.time, rhythm?.time);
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

/** How many shocks and doses the patient has had. */
const given = (code: Code) => ({
  shocks: shocksInCode(code).length,
  epinephrine: drugGiven(code, Questions.EPINEPHRINE).dosageCount,
  amiodarone: drugGiven(code, Questions.AMIODARONE).dosageCount,
});

function isAmiodaroneLocked(code: Code): boolean {
  const {shocks, epinephrine, amiodarone} = given(code);
  return (shocks < 3 || epinephrine < 1) && amiodarone < 1;
}

const lastRhythm = (code: Code): number | undefined =>
  answersThatStand(code)[Questions.RHYTHM]?.history?.at(-1)?.value;

export function afterRhythm(rhythm: number, code: Scenario): ScenarioCustom {
  const chosen = {[ScenarioKeys.ONLY_COMPRESSIONS]: true, [ScenarioKeys.SHOW_INTERVENTIONS]: true};
  if (rhythm === Rhythms.HAS_PULSE) return chosen;
  const {shocks, epinephrine} = given(code);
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
    [ScenarioKeys.AMIODARONE_LOCKED]: isAmiodaroneLocked(code),
    [ScenarioKeys.DISABLE_CHARGE_DEFIB]: Boolean(code.preChargeDefib),
  };
}

/** With a step of the shock sequence. */
export const afterShockStep = (code: Code): ScenarioCustom => ({
  [ScenarioKeys.EPINEPHRINE_LOCKED]:
    Boolean(code.custom[ScenarioKeys.EPINEPHRINE_LOCKED]) && given(code).shocks < 2,
  [ScenarioKeys.AMIODARONE_LOCKED]: isAmiodaroneLocked(code),
});

/** A shock of the AED was counted, or taken back. */
export function afterAedCount(code: Code): ScenarioCustom {
  const {shocks, epinephrine} = given(code);
  if (shocks >= 2) return {[ScenarioKeys.EPINEPHRINE_LOCKED]: false};
  return epinephrine ? {} : {[ScenarioKeys.EPINEPHRINE_LOCKED]: true};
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

/** A dose is started; `code` is as it was before. Its prompts may be heard again, and it may open amiodarone. */
export function atDose(drug: Drug, code: Code): ScenarioCustom {
  const {shocks, epinephrine} = given(code);
  const rhythm = lastRhythm(code);
  const isLocked = Boolean(code.custom[ScenarioKeys.AMIODARONE_LOCKED]);
  return {
    ...heardAnew(drug),
    ...(rhythm != null && rhythm < Rhythms.PEA && {[ScenarioKeys.SHOW_AMIODARONE]: true}),
    ...(drug === Questions.EPINEPHRINE &&
      !epinephrine && {[ScenarioKeys.AMIODARONE_LOCKED]: isLocked && shocks < 3}),
  };
}

/** The entries of two phones were joined: together they may open drugs. They never lock one that somebody has unlocked. */
export function afterJoining(code: Code): ScenarioCustom {
  const {custom} = code;
  const {shocks, epinephrine} = given(code);
  const isForAmiodarone =
    custom[ScenarioKeys.SHOW_EPINEPHRINE] &&
    epinephrine > 0 &&
    isShockable(lastRhythm(code) ?? Rhythms.HAS_PULSE);
  return {
    ...(isForAmiodarone && {[ScenarioKeys.SHOW_AMIODARONE]: true}),
    [ScenarioKeys.EPINEPHRINE_LOCKED]:
      Boolean(custom[ScenarioKeys.EPINEPHRINE_LOCKED]) && shocks < 2 && epinephrine < 1,
    [ScenarioKeys.AMIODARONE_LOCKED]:
      Boolean(custom[ScenarioKeys.AMIODARONE_LOCKED]) && isAmiodaroneLocked(code),
  };
}

/** The user has read why a drug is locked, and gives it all the same. */
export const unlocked = (drug: Drug): ScenarioCustom => ({[DRUG_FLAGS[drug].locked]: false});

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
export function earlyEpinephrine(code: Code, now: Date): ScenarioCustom {
  const {answers, custom} = code;
  if (isPALSCB(answers) && !custom[ScenarioKeys.SHOW_EPINEPHRINE])
    return {[ScenarioKeys.SHOW_EPINEPHRINE]: true, [ScenarioKeys.EPINEPHRINE_LOCKED]: true};
  const isRunning = drugSecondsLeft(code, Questions.EPINEPHRINE, now) > 0;
  return custom[ScenarioKeys.SHOW_AVAILABLE_DEVICES] && !isRunning
    ? {[ScenarioKeys.SHOW_EPINEPHRINE]: true}
    : {};
}
