/*
 * Works the conclusions about a sepsis event out again from its stored answers, without needing to
 * know which answer came last. The list at the end holds the decisions in order: contradictory
 * answers are ruled out first, then flags are derived from the answers, then come the outcomes.
 * The decisions on the bundles and on shock read those flags and the outcome on severity, so they
 * stand after both.
 */
import {ScenarioKeys} from '@/scenariomodel/keys';
import {Outcomes} from '@/scenariomodel/outcomes';
import type {OutcomeKey, QuestionDefinition, Scenario, ScenarioCustom} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

import type {Decide} from '../decision';
import {
  decideShock,
  decideSixHourBundle,
  decideThreeHourBundle,
  remainsShock,
  treatmentFlag,
} from './bundles';
import {isAnswered, outcomeOf, pageOf, Steps} from './event';
import {afterOrder, decideInfection, decideSirs, ruledOut, signsOf} from './screening';
import {decideSeverity, ruledOutSigns, severityFlags} from './severity';

const {STEP_TWO_OUTCOME, STEP_THREE_OUTCOME, STEP_FOUR_OUTCOME} = ScenarioKeys;

function flagOf(step: number, question: QuestionDefinition, answer: unknown): ScenarioCustom {
  switch (question.name) {
    case 'NoneLab':
      // Without a tick only labsUnavailable is written, as false; lactateOrdered keeps its value.
      return {labsUnavailable: Boolean(answer), ...(Boolean(answer) && {lactateOrdered: false})};
    case 'LactateLab':
      return answer ? {lactateOrdered: true} : {};
    case 'LacLevelUnavailable':
      return {lacLevelUnavailable: Boolean(answer)};
    case 'ObtainCultures':
      return answer ? {bloodCulturesObtained: true} : {};
    default:
      // An unanswered question must not write a flag, since treatmentFlag would turn undefined
      // into false or -1. A null answer does pass: for a triQuestion it gives remeasureLactate -1.
      return step === Steps.TREATMENT && answer !== undefined ? treatmentFlag(question, answer) : {};
  }
}

const flagsOfAnswers: Decide = ({steps, answers}) => {
  const flags = steps.flatMap(({questions}, step) =>
    questions.map((question) => flagOf(step, question, answerOf(answers, question.id)?.answer)),
  );
  // Where two questions write the same flag, the later one in step and page order wins.
  return {flags: Object.assign({}, ...flags)};
};

/** Two phones may have said at the same time that something is there, and that nothing is: then it is there. */
const exclude =
  (
    step: number,
    page: number,
    ruledOutBy: (event: Scenario, given: QuestionDefinition) => QuestionDefinition[],
  ): Decide =>
  (event) => {
    // Skipping the "None" questions makes the rule one-sided: a finding can rule them out, never
    // the reverse.
    const found = pageOf(event, step, page).filter(
      (question) => isAnswered(event, question) && !question.name.startsWith('None'),
    );
    return {ruledOut: found.flatMap((question) => ruledOutBy(event, question))};
  };

const has = (event: Scenario, key: OutcomeKey) => outcomeOf(event, key) !== undefined;

/** Steps that nobody has begun stay as they are. */
const when =
  (isDue: (event: Scenario) => boolean, decide: Decide): Decide =>
  (event) =>
    isDue(event) ? decide(event) : {};

const isSeverityBegun = (event: Scenario) =>
  pageOf(event, Steps.SEVERITY, 0).some((question) => isAnswered(event, question));
/**
 * Asks for a stored outcome, unlike the function of the same name that answering.ts calls before
 * there is one.
 */
const isSeverityKnown = (event: Scenario) => has(event, STEP_THREE_OUTCOME);

/**
 * Shock is also decided again where its outcome is already stored, so that it can be taken back.
 */
export const conclusionsOfSepsis: readonly Decide[] = [
  exclude(Steps.SIRS, 1, (event, order) => afterOrder(event, order, true).ruledOut),
  exclude(Steps.INFECTION, 0, ruledOut),
  exclude(Steps.SEVERITY, 0, ruledOutSigns),
  flagsOfAnswers,
  decideSirs,
  when(
    (event) =>
      signsOf(event) !== undefined || outcomeOf(event, STEP_TWO_OUTCOME) === Outcomes.PATIENT_HAS_SEPSIS_ID,
    decideInfection,
  ),
  severityFlags,
  when(isSeverityBegun, decideSeverity),
  when(isSeverityKnown, decideThreeHourBundle),
  when(isSeverityKnown, decideSixHourBundle),
  when(
    (event) => isSeverityKnown(event) && (has(event, STEP_FOUR_OUTCOME) || remainsShock(event)),
    decideShock,
  ),
];
