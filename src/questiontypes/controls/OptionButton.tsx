import {StyleSheet} from 'react-native';

import {Text} from '@/ui/Text';
import {Colors, Metrics, Space} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

import {QUESTION_WIDTH} from './questionWidth';

interface OptionButtonProps {
  text: string;
  onPress: () => unknown;
  disabled?: boolean;
  /** The one thing to do next, among others. */
  filled?: boolean;
  testID: string;
}

/** One of the main choices of a code, in letters that are read at arm's length. */
export const OptionButton = ({text, onPress, disabled, filled, testID}: OptionButtonProps) => (
  <Touchable
    aria-label={text}
    testID={testID}
    disabled={disabled}
    onPress={onPress}
    style={[styles.button, filled && styles.filled]}
  >
    <Text style={[styles.text, filled && styles.filledText]}>{text}</Text>
  </Touchable>
);

const {windowWidth, windowHeight} = Metrics;
const isSmall = windowWidth < 350 || windowHeight < 641;

const styles = StyleSheet.create({
  button: {
    width: '100%',
    maxWidth: QUESTION_WIDTH,
    minHeight: isSmall ? 56 : 72,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: Space.s,
    paddingVertical: Space.s,
    borderRadius: 8,
    borderWidth: 2,
    borderColor: Colors.lightBlue,
    backgroundColor: Colors.white,
  },
  filled: {backgroundColor: Colors.lightBlue},
  text: {fontSize: isSmall ? 18 : 24, fontWeight: '500', textAlign: 'center', color: Colors.lightBlue},
  filledText: {color: Colors.white},
});
