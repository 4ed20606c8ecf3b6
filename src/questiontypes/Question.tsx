import {memo, useCallback, type ComponentType} from 'react';

import type {QuestionDefinition} from '@/scenariomodel/types';

import {codeBlueViews} from './codeblue';
import type {AnyBesides, AnyInputs} from './contract';
import {medicalRecordViews} from './medicalRecord';
import {pathwayViews} from './pathways';

const views = {...pathwayViews, ...medicalRecordViews, ...codeBlueViews};

type AnyView = ComponentType<{question: QuestionDefinition; answer: unknown; onButtonPress: unknown}>;

/** Gives the view of a question type. Protocols also come from the server, so any type may occur. */
export const viewOf = (type: string): AnyView | null =>
  Object.hasOwn(views, type) ? ((views[type as keyof typeof views] ?? null) as AnyView | null) : null;

interface Props extends AnyInputs {
  question: QuestionDefinition;
  /** The stored answer. */
  answer: object | null | undefined;
  /** Use the same function for all questions of a page. While it doesn't change, only changed questions are redrawn. */
  onAnswer(question: QuestionDefinition, value: unknown, besides?: AnyBesides): void;
}

/** Shows a question with the view of its type. If the app has no view for it, nothing is shown. */
export const Question = memo(function Question({question, answer, onAnswer, ...inputs}: Props) {
  const onButtonPress = useCallback(
    (value: unknown, besides?: AnyBesides) => onAnswer(question, value, besides),
    [question, onAnswer],
  );
  const View = viewOf(question.type);
  if (!View) return null;
  // The key keeps two questions of the same type from sharing state when one replaces the other.
  const key = `${question.id}-${question.type}`;
  return <View key={key} {...inputs} question={question} answer={answer} onButtonPress={onButtonPress} />;
});
