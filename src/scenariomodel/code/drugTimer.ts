/** What the compressions screen offers of a drug. */
import {getPALSWeightOrNull, isPALSCB} from '@/protocols/patient';

import {DRUG_FLAGS, Questions, ScenarioKeys, type Drug} from '../keys';
import type {Scenario} from '../types';
import {answerOf} from '../utils';
import {drugSecondsLeft} from './clocks';
import {drugGiven} from './doses';

/** A drug that is awaited has its room, and comes with the next cycle. */
export type DrugTimerState = 'hidden' | 'awaited' | 'locked' | 'allGiven' | 'ready' | 'running';

/** Compressions come first: before them neither drugs nor devices can be pressed. */
export const awaitsCompressions = ({answers, custom}: Pick<Scenario, 'answers' | 'custom'>): boolean =>
  !answerOf(answers, Questions.COMPRESSIONS) || Boolean(custom[ScenarioKeys.DISABLE_COMPRESSION_PAGE]);

/** A child's doses are shown once its weight is known and compressions run. */
export function drugTimerState(
  drug: Drug,
  code: Pick<Scenario, 'steps' | 'answers' | 'custom'>,
  now: Date,
): DrugTimerState {
  const {answers, custom} = code;
  const {shown, locked} = DRUG_FLAGS[drug];
  if (!custom[shown]) return 'hidden';
  if (isPALSCB(answers)) {
    if (!getPALSWeightOrNull(answers)) return 'hidden';
    if (awaitsCompressions(code)) return 'awaited';
  }
  if (!drugGiven(code, drug).next) return 'allGiven';
  if (custom[locked]) return 'locked';
  return drugSecondsLeft(code, drug, now) > 0 ? 'running' : 'ready';
}
