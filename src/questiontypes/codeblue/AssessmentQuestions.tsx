import {StyleSheet, View} from 'react-native';

import type {QuestionDefinition} from '@/scenariomodel/types';
import {Space} from '@/ui/theme';

import {testIdOf, type QuestionView} from '../contract';
import {CodeTitle} from '../controls/CodeTitle';
import {OptionButton} from '../controls/OptionButton';

interface Props<Value> {
  question: QuestionDefinition;
  options: readonly {text?: string; value: Value}[];
  onButtonPress(value: Value): void;
}

/** The first questions of a code. The next one follows a press at once, so no answer is marked. */
function Assessment<Value>({question, options, onButtonPress}: Props<Value>) {
  return (
    <View testID={testIdOf(question)} style={styles.question}>
      <CodeTitle text={question.text} />
      {options.map(({text = '', value}, position) => (
        <OptionButton
          key={position}
          text={text}
          testID={testIdOf(question, position)}
          onPress={() => onButtonPress(value)}
        />
      ))}
    </View>
  );
}

const optionsOf = ({options = []}: QuestionDefinition) =>
  options.map((option, value) => ({text: option?.text, value}));

export const MultiChoiceSingleCBQuestion: QuestionView<'multiChoiceSingleCB'> = ({
  question,
  onButtonPress,
}) => <Assessment question={question} options={optionsOf(question)} onButtonPress={onButtonPress} />;

/** A child's pulse may be there and still too slow. */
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

const styles = StyleSheet.create({question: {width: '100%', alignItems: 'center', gap: Space.m}});
