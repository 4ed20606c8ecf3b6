/** What is struck out stays in the answers and in the document, and counts nowhere. */
import {isRecord} from '@/core/fromOutside';

import {ScenarioKeys} from '../keys';
import type {QuestionDefinition, Scenario, ScenarioAnswers, StrikeOuts} from '../types';
import {entryName, isEarlier, questionIdOf} from './marks';
import {rowsOfQuestion} from './phases';

/** Whether an answer is a list of entries. Any other is one entry, and answering it again makes another. */
function holdsEntries(record: unknown): boolean {
  if (!isRecord(record)) return false;
  const {history, subAnswers, answer} = record;
  return Boolean(history ?? subAnswers) || Array.isArray(answer) || holdsEntries(answer);
}

/**
 * The strike-outs after a question was answered. What was chosen or entered anew has none, also where it stands under
 * the id of what it replaces; the others move with their entries.
 */
export function strikeOutsAfter(
  question: QuestionDefinition,
  {steps, answers}: Pick<Scenario, 'steps' | 'answers'>,
  after: ScenarioAnswers,
): StrikeOuts | undefined {
  const marks = answers[ScenarioKeys.EVENT_DOC_DELETED_ENTRIES] ?? undefined;
  const own = Object.keys(marks ?? {}).filter((id) => questionIdOf(id) === question.id);
  // whoever edits what was done earlier moves its marks
  if (!own.length || isEarlier(question.id)) return marks;

  const [before, now] = [answers, after].map(
    (copy) =>
      new Map(
        rowsOfQuestion(question, {steps, answers: copy}).map(({row}) => [
          String(row.id),
          entryName(question, row),
        ]),
      ),
  ) as [Map<string, string>, Map<string, string>];
  const placeNow = (id: string): string | undefined => {
    if (!holdsEntries(after[question.id])) return undefined;
    const name = before.get(id);
    return now.get(id) === name ? id : [...now].find(([, other]) => other === name)?.[0];
  };
  const places = new Map(own.map((id) => [id, placeNow(id)]));
  if ([...places].every(([id, place]) => id === place)) return marks;
  return Object.fromEntries(
    Object.entries(marks!).flatMap(([id, mark]) => {
      const place = places.has(id) ? places.get(id) : id;
      return place === undefined ? [] : [[place, mark]];
    }),
  );
}
