import {ScenarioKeys} from '@/scenariomodel/keys';
import {outcomeRecord} from '@/scenariomodel/outcomes';
import {withProgress} from '@/scenariomodel/progress';
import type {
  AnswerUser,
  OutcomeChange,
  QuestionDefinition,
  Scenario,
  ScenarioCustom,
} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

/** What a rule of a pathway comes to. Only what changes. */
export interface Decision {
  flags?: ScenarioCustom;
  outcomes?: readonly OutcomeChange[];
  /** Questions whose answers no longer hold. */
  ruledOut?: readonly QuestionDefinition[];
  /** The line of a step on the steps home; empty text lets its outcome stand there. */
  message?: readonly [step: number, text: string];
}

export type Decide = (event: Scenario) => Decision;

/** The event after a decision. An outcome that holds already keeps its time. */
export function withDecision(event: Scenario, decision: Decision, user: AnswerUser): Scenario {
  const {flags, message, outcomes = [], ruledOut = []} = decision;
  const answers = {...event.answers, ...Object.fromEntries(ruledOut.map(({id}) => [id, null]))};
  for (const [key, id] of outcomes)
    if ((answerOf(answers, key)?.id ?? null) !== id)
      answers[key] = outcomeRecord({...event, answers}, key, id, user);
  // a hospital's protocol may have no lines for the steps
  const lines = event.custom[ScenarioKeys.STEP_MESSAGES];
  const stepMessages =
    message && Array.isArray(lines)
      ? lines.map((line, step) => (step === message[0] ? message[1] : line))
      : lines;
  return withProgress({
    ...event,
    answers,
    custom: {...event.custom, ...flags, ...(stepMessages && {stepMessages})},
  });
}
