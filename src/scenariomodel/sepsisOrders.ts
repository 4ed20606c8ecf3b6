/** Treatment of a sepsis that is ticked by hand, also where the medical record knows of orders itself. */
import type {AnswerRecord, QuestionDefinition, Scenario} from './types';
import {answerOf} from './utils';

type SepsisEvent = Pick<Scenario, 'answers' | 'custom' | 'steps'>;

/** Asked for on two pages, for a severe sepsis and for any other one. Given on one of them, it is ticked on both. */
const TWINS = [
  ['ObtainCultures', 'BloodCulturesTreatment'],
  ['AntobioticTherapy', 'AdministerAntibioticsTreatment'],
];

function withTwin({steps}: SepsisEvent, question: QuestionDefinition): QuestionDefinition[] {
  const names = TWINS.find((pair) => pair.includes(question.name));
  if (!names) return [question];
  return steps.flatMap((step) => step.questions).filter(({name}) => names.includes(name));
}

/** The questions that hold an entry by hand for the same treatment. What the record has answered rests on an order. */
export const tickedByHand = (event: SepsisEvent, question: QuestionDefinition): QuestionDefinition[] =>
  withTwin(event, question).filter(
    ({id}) => answerOf(event.answers, id) && !answerOf(event.custom.vitals, id),
  );

/** For a shock. It was given, also where the pressure has recovered. */
export const isBolusGiven = ({steps, answers}: Pick<Scenario, 'answers' | 'steps'>): boolean =>
  steps.some(({questions}) =>
    questions.some(({id, name}) => name === 'FluidInitiated' && answerOf(answers, id)),
  );

export function entryByHand(event: SepsisEvent, question: QuestionDefinition): AnswerRecord | undefined {
  const [ticked] = tickedByHand(event, question);
  return ticked && answerOf(event.answers, ticked.id);
}
