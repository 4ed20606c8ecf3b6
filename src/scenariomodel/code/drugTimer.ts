/** What the compressions screen offers of a drug. */
import {getPALSWeightOrNull, isPALSCB} from '@/protocols/patient';

import {Questions, ScenarioKeys, type Drug} from '../keys';
import type {QuestionDefinition, Scenario} from '../types';
import {answerOf} from '../utils';
import {drugGiven} from './doses';
import {isUnderDoseLimit} from './drugRules';

type Code = Pick<Scenario, 'answers' | 'custom'>;

/** A drug that is awaited has its room, and comes with the next cycle. */
export type DrugTimerState = 'hidden' | 'awaited' | 'locked' | 'allGiven' | 'ready' | 'running';

const flagsOf = (id: number) =>
  id === Questions.AMIODARONE
    ? {shown: ScenarioKeys.SHOW_AMIODARONE, locked: ScenarioKeys.AMIODARONE_LOCKED}
    : {shown: ScenarioKeys.SHOW_EPINEPHRINE, locked: ScenarioKeys.EPINEPHRINE_LOCKED};

/** Compressions come first: before them neither drugs nor devices can be pressed. */
export const awaitsCompressions = ({answers, custom}: Code): boolean =>
  !answerOf(answers, Questions.COMPRESSIONS) || Boolean(custom[ScenarioKeys.DISABLE_COMPRESSION_PAGE]);

/** A child's doses are shown once its weight is known and compressions run. */
export function drugTimerState(question: QuestionDefinition, code: Code): DrugTimerState {
  const {answers, custom} = code;
  const {shown, locked} = flagsOf(question.id);
  if (!custom[shown]) return 'hidden';
  if (isPALSCB(answers)) {
    if (!getPALSWeightOrNull(answers)) return 'hidden';
    if (awaitsCompressions(code)) return 'awaited';
  }
  const record = drugGiven(answers, question.id as Drug);
  if (!isUnderDoseLimit(question, record, answers)) return 'allGiven';
  if (custom[locked]) return 'locked';
  return record?.running ? 'running' : 'ready';
}
