import {memo, useCallback, type ComponentType} from 'react';

import type {QuestionDefinition} from '@/scenariomodel/types';

import {codeBlueViews} from './codeblue';
import type {AnyBesides, AnyInputs} from './contract';
import {medicalRecordViews} from './medicalRecord';
import {pathwayViews} from './pathways';

const views = {...pathwayViews, ...medicalRecordViews, ...codeBlueViews};

type AnyView = ComponentType<{question: QuestionDefinition; answer: unknown; onButtonPress: unknown}>;

/** Protocols also come from the server, with any type in them. */
export const viewOf = (type: string): AnyView | null =>
  Object.hasOwn(views, type) ? ((views[type as keyof typeof views] ?? null) as AnyView | null) : null;

interface Props extends AnyInputs {
  question: QuestionDefinition;
  /** The record stored for the question. */
  answer: object | null | undefined;
  /** One function for all questions of a page: as long as it stays the same, only what changed is drawn again. */
  onAnswer(question: QuestionDefinition, value: unknown, besides?: AnyBesides): void;
}

/** Shows a question of a protocol by its type, or nothing where the app has no view for it. */
export const Question = memo(function Question({question, answer, onAnswer, ...inputs}: Props) {
  const onButtonPress = useCallback(
    (value: unknown, besides?: AnyBesides) => onAnswer(question, value, besides),
    [question, onAnswer],
  );
  const View = viewOf(question.type);
  if (!View) return null;
  // two questions of one type that follow each other on the same place share nothing
  const key = `${question.id}-${question.type}`;
  return <View key={key} {...inputs} question={question} answer={answer} onButtonPress={onButtonPress} />;
});
