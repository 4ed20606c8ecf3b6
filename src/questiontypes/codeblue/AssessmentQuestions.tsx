/*
 * Draws the choices of a code's first questions as buttons and hands the value of the pressed one
 * to onButtonPress. The three question types share Assessment and differ only in their options:
 * positions for options from the protocol, true or false for a plain yes or no.
 */
import type {QuestionDefinition} from '@/scenariomodel/types';

import {testIdOf, type QuestionView} from '../contract';
import {CodeChoice} from '../controls/CodeChoice';
import {OptionButton} from '../controls/OptionButton';

interface Props<Value> {
  question: QuestionDefinition;
  options: readonly {text?: string; value: Value}[];
  onButtonPress(value: Value): void;
}

/** One of the first questions of a code. No answer is marked as chosen, because the next question follows at once. */
function Assessment<Value>({question, options, onButtonPress}: Props<Value>) {
  return (
    <CodeChoice testID={testIdOf(question)} text={question.text}>
      {options.map(({text = '', value}, position) => (
        <OptionButton
          key={position}
          text={text}
          testID={testIdOf(question, position)}
          onPress={() => onButtonPress(value)}
        />
      ))}
    </CodeChoice>
  );
}

/**
 * The value is the position in the protocol's list, so cutting the list at its end leaves the
 * other values unchanged: without the third option, 0 and 1 still mean the same. An empty entry
 * still gets a button, without text.
 */
const optionsOf = ({options = []}: QuestionDefinition) =>
  options.map((option, value) => ({text: option?.text, value}));

export const MultiChoiceSingleCBQuestion: QuestionView<'multiChoiceSingleCB'> = ({
  question,
  onButtonPress,
}) => <Assessment question={question} options={optionsOf(question)} onButtonPress={onButtonPress} />;

/** Asks for a child's pulse, which may be there but too slow. */
export const CbYesNoWithOptionQuestion: QuestionView<'cbYesNoWithOption'> = ({
  question,
  isPALS,
  onButtonPress,
}) => (
  <Assessment
    question={question}
    options={optionsOf(question).slice(0, isPALS ? 3 : 2)}
    onButtonPress={onButtonPress}
  />
);

const noOrYes = [
  {text: 'No', value: false},
  {text: 'Yes', value: true},
];

export const BooleanCBQuestion: QuestionView<'booleanCB'> = ({question, onButtonPress}) => (
  <Assessment question={question} options={noOrYes} onButtonPress={onButtonPress} />
);
