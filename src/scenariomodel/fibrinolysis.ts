/** The clot-dissolving drug of a heart attack: whether it was given, and which answers speak against it. */
import {formatTime, readTime, wholeSeconds} from '@/core/time';
import {HeartAttackProtocol} from '@/protocols/heartAttack';
import {optionAt} from '@/questiontypes/operations/options';

import {Questions, ScenarioKeys} from './keys';
import {listed, said, unmet} from './speaksAgainst';
import type {AnswerRecord, QuestionDefinition, Scenario, ScenarioAnswers} from './types';
import {answerOf, durationText} from './utils';

type HeartAttack = Pick<Scenario, 'answers' | 'steps'>;

/** The drug helps for this long, counted from the onset. */
export const FIBRINOLYSIS_SECONDS = 12 * 3600;

/** "Exact onset unknown but less than 12 hours" */
const WITHIN_LIMIT = 0;

/** When the heart attack began at the latest: an estimate was true when it was entered. Null where nobody knows. */
function onsetOf(answers: ScenarioAnswers): Date | null {
  const onset = answerOf(answers, Questions.HEART_ATTACK_ONSET);
  if (onset?.answer) return readTime(onset.SelectionText);
  return onset?.selectedIndex === WITHIN_LIMIT ? readTime(onset.time) : null;
}

/** The first second in which it comes too late. Null where nobody knows the onset. */
export function endOfFibrinolysis(answers: ScenarioAnswers): Date | null {
  const from = onsetOf(answers);
  return from && new Date((wholeSeconds(from) + FIBRINOLYSIS_SECONDS) * 1000);
}

export const isFibrinolysisGiven = ({answers}: Pick<Scenario, 'answers'>): boolean =>
  answerOf(answers, ScenarioKeys.STEP_FOUR_SECONDARY_OUTCOME) !== undefined;

const LOVENOX = {id: Questions.LOVENOX_FOR_HEPARIN, name: 'Lovenox'};

const PROTOCOL_QUESTIONS = HeartAttackProtocol.steps.flatMap(({questions}) => questions);
const isLineOf = (id: number, name: unknown) => (line: QuestionDefinition) =>
  line.id === id && line.name === name;

/**
 * What was ordered for the catheter counts as well with the clot-dissolving drug, and the reverse: both ways of treatment
 * use the same numbers. The record belongs to the line that was ticked. Older records don't say which one that was.
 */
export function orderOf(
  {id, name}: Pick<QuestionDefinition, 'id' | 'name'>,
  answers: ScenarioAnswers,
): AnswerRecord | undefined {
  const record = answerOf(answers, id);
  return record?.name !== name && PROTOCOL_QUESTIONS.some(isLineOf(id, record?.name)) ? undefined : record;
}

/** The same drug has a number of its own on each way of treatment. Lovenox counts with heparin. */
const SAME_DRUG: readonly (readonly number[])[] = [
  [52020, 54210, 54011, 54510, 54530], // aspirin
  [54220, 54012, 54515, 54531], // P2Y12 inhibitors
  [54230, 54013, 54520, 54532], // heparin
  [54014, 54525, 54534], // statins
  [54015, 54527, 54535], // beta blockers
];
const drugOf = ({id, name}: QuestionDefinition) =>
  SAME_DRUG.find((ids) => ids.includes(name === LOVENOX.name ? 54013 : id));

/** The line that was ticked under the question's number, which has room for one order: it may be another one. */
export function lineInPlace({id}: QuestionDefinition, {steps, answers}: HeartAttack) {
  const isOrdered = isLineOf(id, answerOf(answers, id)?.name);
  return steps.flatMap(({questions}) => questions).find(isOrdered);
}

/** The same drug is shown on the other way of treatment in the words that were ordered. */
export function lineOrdered(question: QuestionDefinition, event: HeartAttack): QuestionDefinition {
  const line = lineInPlace(question, event);
  return line && drugOf(line) === drugOf(question) ? line : question;
}

/** When a drug was ordered under another number, and as what. Empty when it wasn't. */
export function orderedElsewhere(question: QuestionDefinition, answers: ScenarioAnswers): string {
  const drug = drugOf(question);
  if (!drug) return '';
  const others = PROTOCOL_QUESTIONS.filter((other) => other.id !== question.id && drugOf(other) === drug);
  return others
    .flatMap(({id, name, text}) => {
      const record = answerOf(answers, id);
      return record && (record.name ?? name) === name
        ? `Already ordered ${formatTime(record.time, 'HH:mm')}: ${text}`
        : [];
    })
    .join('\n');
}

export const hasLovenox = (answers: ScenarioAnswers): boolean => orderOf(LOVENOX, answers) !== undefined;

const questionOf = ({steps}: HeartAttack, id: number) =>
  steps.flatMap(({questions}) => questions).find((question) => question.id === id);

/** That the onset lay too long before the drug, as an estimate or by its time. */
function onsetAgainst(event: HeartAttack): string[] {
  const onset = answerOf(event.answers, Questions.HEART_ATTACK_ONSET);
  const question = questionOf(event, Questions.HEART_ATTACK_ONSET);
  if (onset?.answer === false && Number(onset.selectedIndex) > WITHIN_LIMIT)
    return [said(question?.text, optionAt(question?.options, onset.selectedIndex)?.text)];
  const given = answerOf(event.answers, ScenarioKeys.STEP_FOUR_SECONDARY_OUTCOME)?.time;
  const [from, until] = [onsetOf(event.answers), readTime(given)];
  const seconds = from && until ? wholeSeconds(until) - wholeSeconds(from) : 0;
  return seconds >= FIBRINOLYSIS_SECONDS
    ? [said(question?.text, `${durationText(seconds)} before the drug`)]
    : [];
}

/** What speaks against a drug that was given. The time that has passed since doesn't count. */
export const againstFibrinolysis = (event: HeartAttack): string =>
  isFibrinolysisGiven(event) ? findingsAgainstFibrinolysis(event) : '';

/** The same also before it is given. */
export function findingsAgainstFibrinolysis(event: HeartAttack): string {
  const elevation = answerOf(event.answers, Questions.ST_ELEVATION);
  const criteria = [Questions.FIBRINOLYSIS_INCLUSION, Questions.FIBRINOLYSIS_EXCLUSION].flatMap((id) => {
    const [question, record] = [questionOf(event, id), answerOf(event.answers, id)];
    return question && record?.answer === false ? said(question.text, unmet(question, record)) : [];
  });
  return listed('the fibrinolytic', [
    ...onsetAgainst(event),
    ...(elevation?.answer === false ? [said(questionOf(event, Questions.ST_ELEVATION)?.text)] : []),
    ...criteria,
  ]);
}
