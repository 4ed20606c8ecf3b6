import {present} from '@/core/present';
import type {QuestionDefinition} from '@/scenariomodel/types';

interface Pressable<Stored, Value> {
  question: QuestionDefinition;
  answer?: Stored;
  onButtonPress(value: Value): void;
}

/** Makes the function that a control calls when it is pressed. It reports the result of the rule, if there is one. */
export const pressed =
  <Stored, Press, Value>(
    rule: (question: QuestionDefinition, record: Stored, press: Press, now: Date) => Value | null,
    {question, answer, onButtonPress}: Pressable<Stored, Value>,
  ) =>
  (press: Press, now = present()): void => {
    const value = rule(question, answer as Stored, press, now);
    if (value !== null) onButtonPress(value);
  };
