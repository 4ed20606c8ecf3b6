/** An event as the flat list of rows that the server keeps, built anew for every upload. */
import {logFailure} from '@/core/logger';
import {readingsOf, stepsWithAllAnswers} from '@/protocols';
import {questionTypeOperations} from '@/questiontypes/operations';

import {CareScenarioIds} from '../constants';
import {ScenarioKeys} from '../keys';
import {Outcomes} from '../outcomes';
import type {
  BackendRecord,
  OutcomeKey,
  OutcomeRecord,
  ProtocolStep,
  QuestionDefinition,
  Scenario,
  ScenarioAnswers,
} from '../types';
import {codeBlueMetrics, type CodeBlueMetrics} from './metrics';

export {getStartingTimestamp} from './metrics';

export interface BackendOutcomeRecord {
  user_id?: number;
  outcome_id: number;
  time?: string;
}

type ServerRecord = BackendRecord | BackendOutcomeRecord | CodeBlueMetrics;

/** What happened before a code was documented. Its rows go out under the questions of the running code. */
const BEFORE_CODE_STEP = 7;

const {STEP_ONE_OUTCOME, STEP_TWO_OUTCOME, STEP_THREE_OUTCOME, STEP_FOUR_OUTCOME} = ScenarioKeys;
const ALL_STEPS = [STEP_ONE_OUTCOME, STEP_TWO_OUTCOME, STEP_THREE_OUTCOME, STEP_FOUR_OUTCOME];

/** The outcomes of which the furthest is sent, by kind of care. */
const LEADING_OUTCOMES: Readonly<Record<number, readonly OutcomeKey[]>> = {
  [CareScenarioIds.SEPSISID]: ALL_STEPS,
  [CareScenarioIds.SEPSISEMRID]: ALL_STEPS,
  [CareScenarioIds.STROKEID]: [STEP_ONE_OUTCOME, STEP_FOUR_OUTCOME],
  [CareScenarioIds.HEARTATTACKID]: ALL_STEPS,
};

const BUNDLE_OUTCOMES = [
  ScenarioKeys.THREE_HOUR_BUNDLE_COMPLETE_OUTCOME,
  ScenarioKeys.SIX_HOUR_BUNDLE_COMPLETE_OUTCOME,
];

/** The numbers grow with what was found. Only a heart attack without symptoms has a high one from the beginning. */
const findingOf = ({id}: OutcomeRecord): number => (id === Outcomes.HEART_ATTACK_NO_SYMPTOMS_ID ? 0 : id);

function outcomeRecords(typeId: number, answers: ScenarioAnswers, ownerId?: number): BackendOutcomeRecord[] {
  const recorded = (keys: readonly OutcomeKey[]) => keys.flatMap((key) => answers[key] ?? []);
  const leading = recorded(LEADING_OUTCOMES[typeId] ?? []).sort(
    (one, other) => findingOf(other) - findingOf(one),
  );
  return [...leading.slice(0, 1), ...recorded(BUNDLE_OUTCOMES)].map(({id, user, time}) => ({
    user_id: user?.id ?? ownerId, // older versions stored some outcomes without a user
    outcome_id: id,
    time,
  }));
}

/** The rows of one answer. An answer that no longer fits its question never stops the upload of the others. */
function questionRecords(
  question: QuestionDefinition,
  answers: ScenarioAnswers,
  scenario?: Scenario,
): BackendRecord[] {
  if (!Object.hasOwn(answers, question.id) || answers[question.id] == null) return [];
  try {
    return readingsOf(question, answers[question.id]).flatMap<BackendRecord>(
      (reading) =>
        questionTypeOperations(reading.question.type)?.backendTransform?.(
          reading.question,
          reading.record,
          scenario,
        ) ?? [],
    );
  } catch (error) {
    logFailure(`Could not build the server rows of question ${question.id}`, error);
    return [];
  }
}

/** Orders of two pages may share an id, and with it one answer: one tick is one row. */
const oncePerAnswer = (questions: readonly QuestionDefinition[]): QuestionDefinition[] => [
  ...new Map(questions.map((question) => [question.id, question])).values(),
];

export function transform(
  typeId: number,
  loaded: readonly ProtocolStep[],
  answers: ScenarioAnswers,
  scenario?: Scenario,
): ServerRecord[] {
  const isCode = typeId === CareScenarioIds.CODEBLUEID;
  const steps = isCode ? stepsWithAllAnswers(loaded, answers) : loaded;
  const stepRecords = steps.flatMap(({questions}, place) =>
    place === BEFORE_CODE_STEP
      ? []
      : oncePerAnswer(questions)
          .flatMap((question) => questionRecords(question, answers, scenario))
          .map((row) => ({...row, step: place + 1})),
  );
  const beforeCode = (isCode && steps[BEFORE_CODE_STEP]?.questions) || [];
  const beforeRecords = beforeCode.flatMap((question) =>
    questionRecords(question, answers, scenario).map((row) => ({
      ...row,
      question_id: question.analyticsId,
      step: BEFORE_CODE_STEP + 1,
    })),
  );
  return [
    ...outcomeRecords(typeId, answers, scenario?.ownerId),
    ...stepRecords,
    ...beforeRecords,
    ...codeBlueMetrics(typeId, steps, answers),
  ];
}

export const ScenarioBackendTransform = {transform};
