import type {StoreState} from '@/core/store';
import type {QuestionDefinition} from '@/scenariomodel/types';

const none: readonly QuestionDefinition[] = [];

/** The protocol's questions about the time before the app was in use. */
export const earlierQuestions = ({scenario}: StoreState): readonly QuestionDefinition[] =>
  scenario.steps[7]?.questions ?? none;
