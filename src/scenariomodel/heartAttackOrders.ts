/** The orders of a heart attack. Several lines of the protocol can stand for the same, in words of their own. */
import {formatTime} from '@/core/time';
import {HeartAttackProtocol} from '@/protocols/heartAttack';

import type {AnswerRecord, QuestionDefinition, ScenarioAnswers} from './types';
import {answerOf} from './utils';

type Line = Pick<QuestionDefinition, 'id' | 'name'>;

export const HEART_ATTACK_QUESTIONS = HeartAttackProtocol.steps.flatMap(({questions}) => questions);

/** The other line that was ticked under this number, which has room for one order. Older records don't name theirs. */
export function orderInPlace({id, name}: Line, answers: ScenarioAnswers): QuestionDefinition | undefined {
  const ordered = answerOf(answers, id)?.name;
  return ordered === name
    ? undefined
    : HEART_ATTACK_QUESTIONS.find((line) => line.id === id && line.name === ordered);
}

/** The record belongs to the line that was ticked. */
export const orderOf = (line: Line, answers: ScenarioAnswers): AnswerRecord | undefined =>
  orderInPlace(line, answers) ? undefined : answerOf(answers, line.id);

/** What was ordered or answered on the other way of treatment is shown here as it stands there. */
export function lineOrdered(question: QuestionDefinition, answers: ScenarioAnswers): QuestionDefinition {
  const isSame = ({id, name, drug}: QuestionDefinition) =>
    drug === question.drug && (id === question.id || name === question.name);
  const lines = [question, ...HEART_ATTACK_QUESTIONS];
  return lines.find((line) => isSame(line) && orderOf(line, answers)) ?? question;
}

/** When a drug was ordered under another number, and as what. Empty when it wasn't. */
export const orderedElsewhere = ({id, drug}: QuestionDefinition, answers: ScenarioAnswers): string =>
  HEART_ATTACK_QUESTIONS.filter((line) => drug && line.drug === drug && line.id !== id)
    .flatMap((line) => {
      const record = orderOf(line, answers);
      return record ? `Already ordered ${formatTime(record.time, 'HH:mm')}: ${line.text}` : [];
    })
    .join('\n');
