import {askAboutEvent} from '@/core/eventQuestion';
import {getState} from '@/core/runtime';
import type {StoreState} from '@/core/store';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

/** The drugs that dissolve clots, by the questions that record them. */
const DRUGS = new Map([
  ['IVTPAOrdered', 'IV TPA'],
  ['FibrInitiated', 'Fibrinolytic'],
]);

/**
 * Asks before an answer takes the order of such a drug back: who doesn't see it may order a second dose. A drug that is
 * ordered already keeps its time.
 */
export function storeOrAsk({id, name}: QuestionDefinition, value: unknown, store: () => void): void {
  const drug = DRUGS.get(name);
  const isOrdered = ({scenario}: StoreState) => {
    const record = answerOf(scenario.answers, id);
    return Boolean(record) && record.answer !== false;
  };
  if (!drug || !isOrdered(getState())) return store();
  if (value) return;
  askAboutEvent(
    `Take Back ${drug}?`,
    'The team will no longer see that it was ordered, and may order it again.',
    [
      {text: 'Cancel', style: 'cancel'},
      {text: 'Take Back', style: 'destructive', onPress: store},
    ],
    isOrdered,
  );
}
