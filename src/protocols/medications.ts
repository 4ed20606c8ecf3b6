/** Doses of a running code: they depend on the device and the route as well as on the weight. */
import {utcText} from '@/core/time';
import type {DoseEntry, RecordOf} from '@/scenariomodel/answerForms';
import {Questions, ScenarioKeys} from '@/scenariomodel/keys';
import type {AnswerUser, QuestionDefinition, Scenario, ScenarioAnswers} from '@/scenariomodel/types';

import {calcDosage} from './activeTable';
import {wholeDose} from './dosage';
import {ADULT_WEIGHT} from './joules';
import {getDosingWeight} from './patient';
import type {PALSDoseResult, Weight} from './types';

const TELEMETRY = 2;

/** While the telemetry of a neonate analyses, epinephrine has doses of its own where the table holds them. */
export function telemetryCalc(
  questionId: number,
  calcName: string | number,
  weight: Weight,
  answers: ScenarioAnswers | null | undefined,
): PALSDoseResult {
  const device = answers?.[Questions.DEVICE];
  const isTelemetry = Boolean(device?.analyze) && device?.answer === TELEMETRY;
  if (isTelemetry && (questionId === Questions.EPINEPHRINE || questionId === Questions.EPINEPHRINE_IV_IO)) {
    const dose = calcDosage(`${calcName}_telemetry`, weight);
    if (dose.calcResult.length > 0) return dose;
  }
  return calcDosage(calcName, weight);
}

/**
 * What to recommend beside a drug, or nothing: without a weight, in an adult code, where the table has neither dose
 * nor note, and for drugs whose strength or unit in this protocol is not the one that the table doses.
 */
export function recommendedDose(
  {id, noWeightDose}: QuestionDefinition,
  answers: ScenarioAnswers | null | undefined,
): PALSDoseResult | null {
  const weight = getDosingWeight(answers);
  if (noWeightDose || weight === 0) return null;
  const dose = telemetryCalc(id, id, weight, answers);
  return dose.calcResult.length > 0 || dose.moreInfo ? dose : null;
}

/** "true" where a hospital gives epinephrine before the first rhythm is known, else nothing. */
export const earlyEpinephrineText = (): string => String(calcDosage('early_epi', ADULT_WEIGHT).calcResult);

type Code = Pick<Scenario, 'answers' | 'custom'>;

/** The dose of a drug timer by weight and route, and how the route reads behind it. */
export function medTimerDose(
  questionId: number,
  {answers, custom}: Code,
): PALSDoseResult & {routeLabel: string} {
  const [suffix, routeLabel] = custom[ScenarioKeys.PALS_EPI_IVIO] ? ['_ivio', '(IV/IO)'] : ['_ett', '(ETT)'];
  const hasRoutes = questionId !== Questions.AMIODARONE;
  const calcName = hasRoutes ? `${questionId}${suffix}` : questionId;
  const dose = telemetryCalc(questionId, calcName, getDosingWeight(answers), answers);
  return {...dose, routeLabel: hasRoutes ? routeLabel : ''};
}

/** The dose of this `number` in an adult code. */
export function adultDose({name}: Pick<QuestionDefinition, 'name'>, number: number): string {
  if (name === 'epinephrine') return '1 mg';
  if (name === 'amiodarone') return number === 2 ? '150 mg' : '300 mg';
  return '';
}

/** The record of a drug timer in a pediatric code: its next dose starts now. */
export function answerPALSMedTimer(
  question: QuestionDefinition,
  history: readonly DoseEntry[],
  user: AnswerUser | undefined,
  scenario: Code,
): RecordOf<'medTimer'> {
  const {calcResult, dosage: dosageLabel, routeLabel} = medTimerDose(question.id, scenario);
  const startTime = utcText();
  const dosageCount = history.length + 1;
  const dose = {dosage: wholeDose(calcResult), dosageLabel, routeLabel};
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
