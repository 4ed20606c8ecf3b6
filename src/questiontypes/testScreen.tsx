/** A screen with one question of a code, for tests of views. */
import {useState} from 'react';

import {initialCB} from '@/protocols';
import type {QuestionDefinition} from '@/scenariomodel/types';

import type {AnyInputs} from './contract';
import {getQuestionComponentAnswer} from './operations';
import {Question} from './Question';
import {openSampleEvent} from './samples/sampleEvent';

export const questionOf = (id: number, isPALS = false, protocol = initialCB): QuestionDefinition =>
  protocol(isPALS)
    .steps.flatMap(({questions}) => questions)
    .find((question) => question.id === id)!;

interface ScreenProps {
  question: QuestionDefinition;
  /** The stored answer at the start. */
  start?: object;
  inputs?: AnyInputs;
}

beforeEach(openSampleEvent);

/** Gets what the questions report, and what a press sets in addition. */
export const onAnswer = jest.fn();

/** Shows a question and stores what it reports, as a screen does. */
export function Screen({question, start, inputs}: ScreenProps) {
  const [answer, setAnswer] = useState<object | null | undefined>(start);
  return (
    <Question
      {...inputs}
      question={question}
      answer={answer}
      onAnswer={(_, value, besides) => {
        onAnswer(value, besides);
        setAnswer(getQuestionComponentAnswer(question, value));
      }}
    />
  );
}
