import {StyleSheet, View} from 'react-native';

import {Text} from '@/ui/Text';
import {Colors, Metrics} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

interface AnswerButtonProps {
  /** Shown in capitals. */
  text: string;
  onPress: () => void;
  /** The chosen answer takes no press. */
  isActive?: boolean;
  testID: string;
}

/** One answer out of two or three that share a row, and say by their fill which one holds. */
export function AnswerButton({text, onPress, isActive = false, testID}: AnswerButtonProps) {
  return (
    <Touchable
      role="radio"
      aria-checked={isActive}
      aria-label={text}
      testID={testID}
      disabled={isActive}
      onPress={onPress}
      style={styles.place}
    >
      <View style={[styles.button, isActive && styles.active]}>
        <Text style={[styles.text, isActive && styles.activeText]}>{text.toUpperCase()}</Text>
      </View>
    </Touchable>
  );
}

const {isWide, windowWidth, fontsizes, touchTarget} = Metrics;

const styles = StyleSheet.create({
  // as high as a thumb needs, also where the button in it is drawn lower
  place: {flex: 1, minHeight: touchTarget, justifyContent: 'center', opacity: 1},
  button: {
    minHeight: isWide ? 48 : 30,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 4,
    borderWidth: 1,
    borderColor: Colors.dividersLight,
    backgroundColor: Colors.lightGrey,
  },
  active: {borderColor: Colors.navigationBackground, backgroundColor: Colors.navigationBackground},
  text: {
    fontSize: isWide
      ? fontsizes.wideButton
      : windowWidth < 350
        ? fontsizes.narrowButton
        : fontsizes.mediumButton,
    fontWeight: '600',
    textAlign: 'center',
    color: Colors.navigationBackground,
  },
  activeText: {color: Colors.background},
});
