import {askAboutEvent} from '@/core/eventQuestion';
import {dispatch, getState} from '@/core/runtime';
import type {StoreState} from '@/core/store';
import {orderInPlace} from '@/scenariomodel/heartAttackOrders';
import {answer} from '@/scenariomodel/scenario/answering';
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
export function storeOrAsk(question: QuestionDefinition, value: unknown, store: () => void): void {
  const {id, name} = question;
  const other = orderInPlace(question, getState().scenario.answers);
  if (other) return askToReplace(other, question, store);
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

/** Lovenox and a statin have the same number. What is replaced stays readable in the document. */
function askToReplace(other: QuestionDefinition, question: QuestionDefinition, store: () => void): void {
  const replace = () => {
    dispatch(answer(other, null));
    store();
  };
  askAboutEvent(
    `Replace ${other.name}?`,
    `Only one of these two orders can be kept: ${other.name} is taken back, and ${question.name} ordered.`,
    [
      {text: 'Cancel', style: 'cancel'},
      {text: 'Replace', style: 'destructive', onPress: replace},
    ],
    ({scenario}) => orderInPlace(question, scenario.answers) === other,
  );
}
