/** Doses of a running code: they depend on the device and the route as well as on the weight. */
import {utcText} from '@/core/time';
import {ScenarioKeys} from '@/scenariomodel/keys';
import type {
  AnswerRecord,
  AnswerUser,
  QuestionDefinition,
  Scenario,
  ScenarioAnswers,
} from '@/scenariomodel/types';

import {calcDosage} from './activeTable';
import {getDosingWeight} from './patient';
import type {PALSDoseResult, Weight} from './types';

const DEVICE = 201;
const TELEMETRY = 2;
const EPINEPHRINE_TIMER = 202;
const AMIODARONE_TIMER = 203;
const EPINEPHRINE_IV_IO = 41703;

/** While the telemetry of a neonate analyses, epinephrine has doses of its own where the table holds them. */
export function telemetryCalc(
  questionId: number,
  calcName: string | number,
  weight: Weight,
  answers: ScenarioAnswers | null | undefined,
): PALSDoseResult {
  const device = answers?.[DEVICE];
  const isTelemetry = Boolean(device?.analyze) && device.answer === TELEMETRY;
  if (isTelemetry && (questionId === EPINEPHRINE_TIMER || questionId === EPINEPHRINE_IV_IO)) {
    const dose = calcDosage(`${calcName}_telemetry`, weight);
    if (dose.calcResult.length > 0) return dose;
  }
  return calcDosage(calcName, weight);
}

/** The name of a drug timer's calculation, and how the route reads behind the dose. */
export function medTimerCalculation(
  questionId: number,
  isIVIO: boolean,
): {calcName: string; routeLabel: string} {
  if (questionId === AMIODARONE_TIMER) return {calcName: String(AMIODARONE_TIMER), routeLabel: ''};
  return isIVIO
    ? {calcName: `${questionId}_ivio`, routeLabel: '(IV/IO)'}
    : {calcName: `${questionId}_ett`, routeLabel: '(ETT)'};
}

/** The record of a drug timer in a pediatric code: its next dose starts now. */
export function answerPALSMedTimer(
  question: QuestionDefinition,
  history: readonly object[],
  user: AnswerUser | undefined,
  scenario: Pick<Scenario, 'answers' | 'custom'>,
): AnswerRecord {
  const {calcName, routeLabel} = medTimerCalculation(
    question.id,
    scenario.custom[ScenarioKeys.PALS_EPI_IVIO],
  );
  const weight = getDosingWeight(scenario.answers);
  const {calcResult, dosage: dosageLabel} = telemetryCalc(question.id, calcName, weight, scenario.answers);
  const startTime = utcText();
  const dosageCount = history.length + 1;
  const dose = {dosage: calcResult, dosageLabel, routeLabel};
  return {
    id: question.id,
    type: question.type,
    running: true,
    ...dose,
    dosageCount,
    startTime,
    display: '3m:00s',
    history: [...history, {value: dosageCount, ...dose, startTime, user}],
  };
}
