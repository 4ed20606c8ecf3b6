/** How severe a sepsis is. */
import {ScenarioKeys} from '@/scenariomodel/keys';
import {Outcomes} from '@/scenariomodel/outcomes';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

import type {Decision} from '../decision';
import {changedOutcome, isAnswered, isWithoutLabs, outcomeOf, pageOf, Steps, type SepsisEvent} from './event';

const {
  STEP_ONE_OUTCOME,
  STEP_TWO_OUTCOME,
  STEP_THREE_OUTCOME,
  STEP_FOUR_OUTCOME,
  HYPOTENSION,
  HIGH_LACTATE,
  VERY_HIGH_LACTATE,
  PERSISTENT_HYPOTENSTION,
  REMEASURE_LACTATE,
} = ScenarioKeys;
const {
  PATIENT_HAS_SEVERE_SEPSIS_ID: SEVERE,
  PATIENT_HAS_SEPTIC_SHOCK_ID: SHOCK,
  PATIENT_HAS_NON_SEVERE_SEPSIS_ID: NON_SEVERE,
} = Outcomes;

/** The bands of a lactate; 0 stands for a low one. */
export const [HIGH, VERY_HIGH] = [1, 2];

const isNoneRow = ({name}: QuestionDefinition) => name === 'NonePresentSevere';
const isTicked = ({type}: QuestionDefinition) => type === 'checkBox' || type === 'emrLabResult';

/** How many organs are failing. */
const failingOrgans = (event: SepsisEvent): number =>
  pageOf(event, Steps.SEVERITY, 0).filter(
    (question) => isTicked(question) && !isNoneRow(question) && isAnswered(event, question),
  ).length;

/** Failing organs, and that there are none. */
export const ruledOutSigns = (event: SepsisEvent, question: QuestionDefinition): QuestionDefinition[] =>
  isTicked(question)
    ? pageOf(event, Steps.SEVERITY, 0).filter(
        (other) => isTicked(other) && isNoneRow(other) !== isNoneRow(question) && isAnswered(event, other),
      )
    : [];

export function keySigns(event: SepsisEvent) {
  const find = (name: string): {answer: unknown} | undefined => {
    const question = pageOf(event, Steps.SEVERITY, 0).find((other) => other.name === name);
    return question && answerOf(event.answers, question.id);
  };
  return {pressure: find('HypotensionSevere'), lactate: find('LactateSevere')};
}

/** What the answers say of blood pressure and lactate. */
export function severityFlags(event: SepsisEvent): Decision {
  const {pressure, lactate} = keySigns(event);
  return {
    flags: {
      ...(pressure && {hypotension: Boolean(pressure.answer)}),
      ...(lactate && {
        veryHighLactate: lactate.answer === VERY_HIGH,
        highLactate: lactate.answer === HIGH,
      }),
    },
  };
}

/** Blood pressure and lactate are known. Where there are no labs, an earlier lactate alone says too little. */
export function isSeverityKnown(event: SepsisEvent): boolean {
  const {pressure, lactate} = keySigns(event);
  return Boolean(pressure && (lactate || isWithoutLabs(event)));
}

/** By the flags of the event: severe sepsis, septic shock or neither. */
export function severityOf(event: SepsisEvent): number {
  const {custom} = event;
  if (custom[VERY_HIGH_LACTATE]) return SHOCK;
  return failingOrgans(event) || custom[HYPOTENSION] || custom[HIGH_LACTATE] ? SEVERE : NON_SEVERE;
}

/** More signs are needed before anything can be said. */
export function isSeverityOpen(event: SepsisEvent): boolean {
  const {pressure, lactate} = keySigns(event);
  return !(pressure && lactate) && !(isSeverityKnown(event) && hasEarlierOutcomes(event));
}

export const hasEarlierOutcomes = (event: SepsisEvent) =>
  [STEP_ONE_OUTCOME, STEP_TWO_OUTCOME].every((key) => outcomeOf(event, key) !== undefined);

/** Nothing is decided before the first two steps have their outcomes. */
export function decideSeverity(event: SepsisEvent): Decision {
  if (isSeverityOpen(event)) {
    return {
      message: [Steps.SEVERITY, 'SEPSIS EVALUATION IN PROGRESS'],
      outcomes: changedOutcome(event, STEP_THREE_OUTCOME, null),
    };
  }
  const severity = severityOf(event);
  const outcomes = changedOutcome(event, STEP_THREE_OUTCOME, severity);
  if (!hasEarlierOutcomes(event) || !outcomes.length) return {};

  // treatment may have found a shock that still holds, also where a wrong tap has taken it back
  const {custom} = event;
  const isStillShock = custom[PERSISTENT_HYPOTENSTION] || custom[REMEASURE_LACTATE] === VERY_HIGH;
  const isShockInQuestion =
    severity === SEVERE && (isStillShock || outcomeOf(event, STEP_FOUR_OUTCOME) === SHOCK);
  return {
    message: [Steps.SEVERITY, ''],
    outcomes: isShockInQuestion ? [...outcomes, [STEP_FOUR_OUTCOME, isStillShock ? SHOCK : null]] : outcomes,
  };
}
