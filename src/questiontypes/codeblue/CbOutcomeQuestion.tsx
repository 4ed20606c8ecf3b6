/*
 * Shows a title, the time without a pulse and a filled button for each way the code can end. A
 * press reports the option's position, not its text, so the order of the options in the protocol
 * carries the meaning.
 */
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';

import {testIdOf, type QuestionView} from '../contract';
import {CodeTitle} from '../controls/CodeTitle';
import {OptionButton} from '../controls/OptionButton';
import {isLow} from './places';

/** Asks how the code has ended, and shows the time without a pulse. */
export const CbOutcomeQuestion: QuestionView<'cbOutcome'> = ({question, pulselessTime, onButtonPress}) => (
  <View testID={testIdOf(question)} style={styles.question}>
    <CodeTitle text={question.text} />
    <Text style={styles.time}>
      {question.subText}
      {pulselessTime}
    </Text>
    {question.options?.map((option, position) => (
      <OptionButton
        key={position}
        filled
        text={option?.text ?? ''}
        testID={testIdOf(question, position)}
        onPress={() => onButtonPress(position)}
      />
    ))}
  </View>
);

/**
 * The gap is chosen once, when this module loads, and doesn't follow a later change of the window.
 */
const styles = createStyles({
  question: {width: '100%', alignItems: 'center', gap: isLow ? Space.m : Space.xl},
  time: {...Type.heading, fontWeight: '700', textAlign: 'center', color: Colors.navyBlue},
});
