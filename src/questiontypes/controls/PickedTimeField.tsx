import {readTime} from '@/core/time';
import {createStyles} from '@/platform/sizes';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {DateTimeField} from '@/ui/DateTimeField';
import {Colors, Space, Type} from '@/ui/theme';

import {testIdOf} from '../contract';
import {pickedTime, pickedTimeText} from '../operations';
import {QUESTION_WIDTH} from './questionWidth';

interface PickedTimeFieldProps {
  question: QuestionDefinition;
  /** The stored answer with the time. */
  answer: Parameters<typeof pickedTimeText>[0];
  placeholder: string;
  /** Gets the time in its stored form. */
  onPick: (time: string) => void;
}

/** Shows when something happened. A press opens the time picker, which offers no future times. */
export function PickedTimeField({question, answer, placeholder, onPick}: PickedTimeFieldProps) {
  const time = readTime(pickedTimeText(answer));
  return (
    <DateTimeField
      value={time}
      format={'MMMM Do YYYY, h:mm\u00a0a'} // keeps the time together if the text needs two lines
      placeholder={placeholder}
      label={question.text}
      testID={testIdOf(question, 'time')}
      onChange={(picked) => onPick(pickedTime(question, null, picked, new Date())!)}
      style={[styles.field, time && styles.set]}
      textStyle={time ? styles.text : styles.placeholder}
    />
  );
}

const styles = createStyles({
  field: {
    width: '100%',
    maxWidth: QUESTION_WIDTH,
    minHeight: 50,
    paddingHorizontal: Space.m,
    borderWidth: 0,
    backgroundColor: Colors.lightBlueBackground,
  },
  set: {backgroundColor: Colors.navigationBackground},
  text: {color: Colors.white},
  placeholder: {...Type.onBlue, color: Colors.white},
});
