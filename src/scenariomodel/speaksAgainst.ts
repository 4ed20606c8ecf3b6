/** What speaks against a treatment that was begun, in the words of the questions. */
import {criteriaOf} from '@/questiontypes/operations/criteria';
import {chosenOptions} from '@/questiontypes/operations/options';

import type {RecordOf} from './answerForms';
import type {QuestionDefinition} from './types';

export const said = (text = '', answer = 'No') => `${text}${text.endsWith('?') ? '' : ':'} ${answer}`;

/** What is present and mustn't be. Where something is missing, only that. */
export function unmet(question: QuestionDefinition, record: Partial<RecordOf<'criteriaModal'>>): string {
  const present = chosenOptions(criteriaOf(question), record.selectedIndexes).filter(
    ({RequiredAnswer}) => !RequiredAnswer,
  );
  return present.map(({text}) => text).join(', ') || question.NoMeetText || 'No';
}

/** Empty when nothing does. */
export const listed = (treatment: string, found: readonly string[]): string =>
  found.length ? [`Speaks against ${treatment}:`, ...found].join('\n') : '';
