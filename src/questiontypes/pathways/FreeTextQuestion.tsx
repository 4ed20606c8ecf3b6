import {useState} from 'react';
import {StyleSheet} from 'react-native';

import {TextField} from '@/ui/TextField';

import {testIdOf, type QuestionView} from '../contract';
import {QUESTION_WIDTH} from '../controls/questionWidth';

/** A text of some lines. Each change is reported. */
export const FreeTextQuestion: QuestionView<'freeText'> = ({
  question,
  answer,
  placeholder = 'Enter alternate diagnosis',
  onButtonPress,
}) => {
  const [text, setText] = useState(answer?.answer || '');
  const change = (changed: string) => {
    onButtonPress(changed);
    setText(changed);
  };
  return (
    <TextField
      testID={testIdOf(question)}
      value={text}
      onChangeText={change}
      placeholder={placeholder}
      autoCorrect={false}
      returnKeyType="next"
      multiline
      style={styles.field}
    />
  );
};

/** The note of a step. */
export const FreeTextNoteQuestion: QuestionView<'FreeText'> = (props) => (
  <FreeTextQuestion {...props} placeholder="Note" />
);

const styles = StyleSheet.create({
  field: {width: '100%', maxWidth: QUESTION_WIDTH, minHeight: 96},
});
