/** The clot-dissolving drug of a stroke: whether it was ordered, and which answers speak against it. */
import {readTime, wholeSeconds} from '@/core/time';
import {optionAt} from '@/questiontypes/operations/options';

import {Questions, ScenarioKeys} from './keys';
import {listed, said, unmet} from './speaksAgainst';
import type {AnswerRecord, ProtocolStep, QuestionDefinition, Scenario, ScenarioAnswers} from './types';
import {answerOf, durationText} from './utils';

type StrokeEvent = Pick<Scenario, 'answers' | 'custom' | 'steps'>;

const TREATMENT = 3; // the place of the fourth step
/** The drug helps for this long, counted from when the patient was last well. */
const LIMIT_SECONDS = 270 * 60;

/** From then on, further criteria speak against it. */
const THREE_HOURS = 3 * 3600;

/** When the patient was last well. Null while nobody knows. */
export function lastNormalTime(answers: ScenarioAnswers): Date | null {
  const lastNormal = answerOf(answers, Questions.STROKE_LAST_NORMAL);
  return lastNormal?.answer ? readTime(lastNormal.SelectionText) : null;
}

/** How long that was ago at some time. 0 while nobody knows. */
function secondsUntil(time: Date | null, {answers}: StrokeEvent): number {
  const from = lastNormalTime(answers);
  return from && time ? wholeSeconds(time) - wholeSeconds(from) : 0;
}

/** The first second in which it comes too late. */
export function endOfTpaWindow(answers: ScenarioAnswers): Date | null {
  const from = lastNormalTime(answers);
  return from && new Date((wholeSeconds(from) + LIMIT_SECONDS + 1) * 1000);
}

export const isTpaOrdered = ({custom}: Partial<Pick<Scenario, 'custom'>>): boolean =>
  Boolean(custom?.[ScenarioKeys.TPA_ORDERED]);

const treatmentQuestions = ({steps}: StrokeEvent) => steps[TREATMENT]?.questions ?? [];

/** "Between 3 and 4.5 hours?" */
export const isFollowUp = ({name}: QuestionDefinition): boolean => name === 'StrokeLastedBetween';

/** It is asked only after a yes to the question before it, which may be corrected. */
export function isFollowedUp(
  question: QuestionDefinition,
  {questions}: ProtocolStep,
  answers: ScenarioAnswers,
) {
  const before = isFollowUp(question) && questions[questions.indexOf(question) - 1];
  return !before || answerOf(answers, before.id)?.answer === true;
}

/** When it was ordered, and by whom. */
export function tpaOrder(event: StrokeEvent): AnswerRecord | undefined {
  const question = treatmentQuestions(event).find(({name}) => name === 'IVTPAOrdered');
  return question && isTpaOrdered(event) ? answerOf(event.answers, question.id) : undefined;
}

const orderTime = (event: StrokeEvent) => readTime(tpaOrder(event)?.time);

/** Laboratory values, and whatever else the first page of the treatment step warns of. */
export const resultsAgainst = (event: StrokeEvent): string[] =>
  treatmentQuestions(event).flatMap((question) => {
    const record = question.PageIndex === 0 && answerOf(event.answers, question.id);
    if (!record || !record.warning) return [];
    return said(question.text, optionAt(question.options, record.selectedIndex)?.text ?? 'Yes');
  });

const DECISIVE = ['StrokeLastedLessThan', 'InclusionCriteria', 'ExclusionCriteria'];

export const criteriaAgainst = (event: StrokeEvent): string[] =>
  treatmentQuestions(event).flatMap((question) => {
    if (question.PageIndex !== 1 || !DECISIVE.includes(question.name)) return [];
    const record = answerOf(event.answers, question.id);
    return record?.answer === false ? said(question.text, unmet(question, record)) : [];
  });

/** That nobody knows when the patient was last well, or that this was too long before the order. */
function timeAgainst(event: StrokeEvent): string[] {
  const lastNormal = answerOf(event.answers, Questions.STROKE_LAST_NORMAL);
  const question = event.steps[0]?.questions.find(({id}) => id === Questions.STROKE_LAST_NORMAL);
  if (lastNormal?.answer === false)
    return [said(question?.text, optionAt(question?.options, lastNormal.selectedIndex)?.text)];
  const seconds = secondsUntil(orderTime(event), event);
  return seconds > LIMIT_SECONDS ? [said(question?.text, `${durationText(seconds)} before the order`)] : [];
}

/** "Between 3 and 4.5 hours?" was answered with no, but at this time it is so: further criteria are to be asked. */
export function isThirdHourOver(event: StrokeEvent, time: Date | null): boolean {
  const step = event.steps[TREATMENT];
  const question = step?.questions.find(isFollowUp);
  if (!question || answerOf(event.answers, question.id)?.answer !== false) return false;
  const seconds = secondsUntil(time, event);
  return isFollowedUp(question, step!, event.answers) && seconds >= THREE_HOURS && seconds <= LIMIT_SECONDS;
}

function thirdHourAgainst(event: StrokeEvent): string[] {
  const ordered = orderTime(event);
  const question = treatmentQuestions(event).find(isFollowUp);
  return isThirdHourOver(event, ordered)
    ? [said(question?.text, `No, but ordered after ${durationText(secondsUntil(ordered, event))}`)]
    : [];
}

/** Whether the patient can't get the drug because of the time. What passes after the order doesn't count. */
export const isTooLate = (event: StrokeEvent): boolean =>
  isTpaOrdered(event)
    ? timeAgainst(event).length > 0
    : answerOf(event.answers, ScenarioKeys.STEP_ONE_OUTCOME) !== undefined;

/** What speaks against the drug, ordered or not, in the words of the questions. Empty when nothing does. */
export const againstTpa = (event: StrokeEvent): string =>
  listed('IV TPA', [
    ...timeAgainst(event),
    ...thirdHourAgainst(event),
    ...resultsAgainst(event),
    ...criteriaAgainst(event),
  ]);

export const againstOrder = (event: StrokeEvent): string => (isTpaOrdered(event) ? againstTpa(event) : '');
