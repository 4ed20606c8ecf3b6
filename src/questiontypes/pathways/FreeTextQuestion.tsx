/*
 * Edits a text of several lines that is held entirely in the answer: each change goes out through
 * onButtonPress and comes back as the value. The placeholder doubles as the name of the field,
 * drawn as a label once there is text to hide it.
 */
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {TextField} from '@/ui/TextField';
import {Colors, Space, Type} from '@/ui/theme';

import {testIdOf, type QuestionView} from '../contract';
import {QUESTION_WIDTH} from '../controls/questionWidth';

/** A text of several lines, with its name above it. Each change is reported. */
export const FreeTextQuestion: QuestionView<'freeText'> = ({
  question,
  answer,
  placeholder = 'Enter alternate diagnosis',
  onButtonPress,
}) => {
  const text = answer?.answer || '';
  return (
    <View style={styles.question}>
      <TextField
        testID={testIdOf(question)}
        value={text}
        onChangeText={onButtonPress}
        placeholder={placeholder}
        autoCorrect={false}
        returnKeyType="next"
        multiline
        style={styles.field}
        textStyle={styles.text}
      />
      {!!text && (
        <Text aria-hidden style={styles.label}>
          {placeholder}
        </Text>
      )}
    </View>
  );
};

/** The note of a step. */
export const FreeTextNoteQuestion: QuestionView<'FreeText'> = (props) => (
  <FreeTextQuestion {...props} placeholder="Note" />
);

/**
 * The label lies over the top of the field, so the text starts one label line lower. Its white
 * background keeps scrolled text from showing through, and without pointer events a press on it
 * reaches the field.
 */
const styles = createStyles({
  question: {width: '100%', maxWidth: QUESTION_WIDTH},
  field: {minHeight: 104},
  text: {paddingTop: Space.m + Type.label.lineHeight},
  label: {
    ...Type.label,
    position: 'absolute',
    inset: 2, // the width of the frame
    bottom: 'auto',
    paddingTop: Space.s,
    paddingHorizontal: Space.m,
    color: Colors.mediumGrey,
    backgroundColor: Colors.white,
    pointerEvents: 'none',
  },
});
