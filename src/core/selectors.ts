/** Named reads of the open event and the signed-in user. */
import {createSelector} from 'reselect';

import type {
  AnswerUser,
  ProtocolStep,
  QuestionDefinition,
  Scenario,
  ScenarioAnswers,
} from '@/scenariomodel/types';

import {getReadOnly} from './owner';
import {CareTypeIds} from './storageKeys';
import type {StoreState} from './store';

const MODE_FINALIZED = 4;

const getScenarioId = (state: StoreState): string => state.scenario.patient_scenario_id;
const getTypeId = (state: StoreState): number => state.scenario.typeId;
const getAnswers = (state: StoreState): ScenarioAnswers => state.scenario.answers;
const getSteps = (state: StoreState): readonly ProtocolStep[] => state.scenario.steps;
const getOwnerId = (state: StoreState): number => state.scenario.ownerId;
const getCbMode = (state: StoreState): number | undefined => state.scenario.custom?.CB_MODE;
const getUserId = (state: StoreState): number => state.user.UserId;

/** The first question with this id, as a copy. Null when the event has no steps. */
function getQuestion(state: StoreState, id: string | number): QuestionDefinition | null | undefined {
  const steps = getSteps(state);
  if (!steps) return null;
  const found = steps
    .flatMap(({questions}) => questions)
    .find((question) => String(question.id) === String(id));
  return found && {...found};
}

/** Whether the total time of a code has an end; null without a protocol that measures it. */
export function totalTimeEnded(steps: readonly ProtocolStep[], answers: ScenarioAnswers): boolean | null {
  const totalTime = steps?.[0]?.questions[3];
  return totalTime?.id ? Boolean(answers?.[totalTime.id]?.end) : null;
}

/** Whether a code is over; null when nothing tells. */
export function isFinished({typeId, custom, steps, answers}: Scenario): boolean | null {
  if (typeId !== CareTypeIds.CODE_BLUE_CARE_TYPE_ID) return false;
  const mode = custom?.CB_MODE;
  return mode != null ? mode === MODE_FINALIZED : totalTimeEnded(steps, answers);
}

/** The stroke scale summed over one step; null for events that are no stroke. */
const nihScore = (step: number) =>
  createSelector([getAnswers, getSteps, getTypeId], (answers, steps, typeId): number | null => {
    if (typeId !== CareTypeIds.STROKE_CARE_TYPE_ID) return null;
    const scores = steps?.[step]?.questions.map((question): number => {
      const chosen = answers?.[question.id]?.selectedIndex;
      return chosen > 0 ? (question.options?.[chosen]?.score ?? 0) : 0;
    });
    return (scores ?? []).reduce((sum, score) => sum + score, 0);
  });

export const ScenarioSelectors = {
  getScenarioId,
  getTypeId,
  getAnswers,
  getSteps,
  getOwnerId,
  getCbMode,
  getReadOnly,
  getAnswer: (state: StoreState, id: keyof ScenarioAnswers) => getAnswers(state)?.[id],
  getQuestion,
  getFinishedCB: ({scenario}: StoreState) => isFinished(scenario),
  getPreNih: nihScore(1),
  getPostNih: nihScore(4),
};

const getUserState = (state: StoreState) => state.user;

export const UserSelectors = {
  getUserState,
  getUserId,
  /** The stamp on whatever this user enters. */
  getUserAnswerObject: createSelector(
    [getUserState],
    ({UserId, CurrentUser, FirstName, LastName, Title}): AnswerUser => ({
      id: UserId,
      email: CurrentUser,
      name: `${FirstName || ''} ${LastName || ''}`.trim(),
      title: Title,
    }),
  ),
};
