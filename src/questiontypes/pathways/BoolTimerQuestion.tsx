/*
 * Shows one time picker whose label and placeholder depend on the question's name. The picked time
 * goes straight to onButtonPress.
 */
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';

import type {QuestionView} from '../contract';
import {PickedTimeField} from '../controls/PickedTimeField';

/** Asks when a clock of sepsis starts. */
export const BoolTimerQuestion: QuestionView<'boolTimer'> = ({question, answer, onButtonPress}) => {
  const {name, text = ''} = question;
  const isTimeZero = name === 'TimeZeroTimer';
  // A TimeZeroTimer puts its text in the placeholder, followed by "Not Set". An ArrivalTimer shows
  // its text as label and placeholder. Any other name gives null, so no label is drawn.
  const label = isTimeZero ? 'Time Zero' : name === 'ArrivalTimer' ? text : null;
  return (
    <View style={styles.question}>
      {label !== null && <Text style={styles.label}>{label}</Text>}
      <PickedTimeField
        question={question}
        answer={answer}
        placeholder={isTimeZero ? `${text} Not Set` : text}
        onPick={onButtonPress}
      />
    </View>
  );
};

const styles = createStyles({
  question: {width: '100%', gap: Space.xs},
  label: {...Type.body, color: Colors.mediumGrey},
});
