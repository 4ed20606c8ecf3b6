/** What a sepsis comes to by what was pressed and typed, after the readings of another patient have gone. */
import type {Operation} from '@/core/store';
import {ScenarioKeys} from '@/scenariomodel/keys';
import type {QuestionDefinition, ScenarioCustom} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

import {decideShock, remainsShock, treatmentFlag} from './bundles';
import {carryOut, finish, updateSixHourCompletion, updateThreeHourCompletion} from './deciding';
import {isAnswered, outcomeOf, pageOf, Steps, type Decision, type SepsisEvent} from './event';
import {decideInfection, decideSirs, signsOf} from './screening';
import {decideSeverity, severityFlags} from './severity';

/**
 * `Boolean` turns an answer of false into a flag of false, where leaving the flag out would say
 * nothing about it.
 */
function flagOf(step: number, question: QuestionDefinition, answer: unknown): ScenarioCustom {
  if (question.name === 'NoneLab') return {labsUnavailable: Boolean(answer)};
  if (question.name === 'LacLevelUnavailable') return {lacLevelUnavailable: Boolean(answer)};
  if (question.name === 'ObtainCultures') return {bloodCulturesObtained: Boolean(answer)};
  return step === Steps.TREATMENT ? treatmentFlag(question, answer) : {};
}

/**
 * Flags are merged in the order of the steps, so where two questions give the same flag, the later
 * one wins. A question without a record adds none.
 */
function flagsOfAnswers({steps, answers}: SepsisEvent): Decision {
  const flags = steps.flatMap(({questions}, step) =>
    questions.map((question) => {
      const record = answerOf(answers, question.id);
      return record ? flagOf(step, question, record.answer) : {};
    }),
  );
  return {flags: Object.assign({}, ...flags)};
}

/** Steps that nobody has begun stay as they are. No answer is changed. */
export const concludeAnew = (): Operation => (dispatch, getState) => {
  // Read afresh at each use, since a dispatch below may change the scenario that the next decision
  // rests on.
  const event = () => getState().scenario;
  const isBegun = (step: number) =>
    pageOf(event(), step, 0).some((question) => isAnswered(event(), question));
  dispatch(carryOut(flagsOfAnswers));
  dispatch(carryOut(decideSirs));
  // While nobody has looked for signs, `signsOf` is undefined, and `decideInfection` would set the
  // outcome to null and report an evaluation in progress.
  if (signsOf(event())) dispatch(carryOut(decideInfection));
  // The flags go first, as the severity is decided by them.
  dispatch(carryOut(severityFlags));
  if (isBegun(Steps.SEVERITY)) dispatch(carryOut(decideSeverity));
  if (outcomeOf(event(), ScenarioKeys.STEP_THREE_OUTCOME) !== undefined) {
    dispatch(updateThreeHourCompletion());
    dispatch(updateSixHourCompletion());
    if (remainsShock(event())) dispatch(carryOut(decideShock));
  }
  dispatch(finish());
};
