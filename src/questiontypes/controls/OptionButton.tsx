/*
 * Draws a large button whose size depends on the screen in two ways. `isSmall` is worked out once,
 * when the module loads, and sets the base styles. `useLowWindow` is asked at each render, and its
 * styles are laid over the base. `filled` comes last and changes only colours and weight, so it
 * combines with either size.
 */
import {createStyles} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useLowWindow} from '@/ui/useLowWindow';

import {QUESTION_WIDTH} from './questionWidth';

interface OptionButtonProps {
  text: string;
  /**
   * The result is typed as unknown because nothing here uses it, so a handler that returns a
   * promise fits too.
   */
  onPress: () => unknown;
  disabled?: boolean;
  /** Marks the most likely next step among several. */
  filled?: boolean;
  testID: string;
}

/** One of the main choices in a code. Its letters can be read at arm's length. */
export function OptionButton({text, onPress, disabled, filled, testID}: OptionButtonProps) {
  const isLow = useLowWindow();
  return (
    <Touchable
      aria-label={text}
      testID={testID}
      disabled={disabled}
      onPress={onPress}
      style={[styles.button, isLow && styles.low, filled && styles.filled]}
    >
      <Text style={[styles.text, isLow && styles.lowText, filled && styles.filledText]}>{text}</Text>
    </Touchable>
  );
}

const {windowWidth, windowHeight} = Metrics;
/**
 * One short side is enough: 340 by 700 is small and gets letters of 19 and a height of at least
 * 56, while 350 by 641 is not and gets 24 and 72.
 */
const isSmall = windowWidth < 350 || windowHeight < 641;

const styles = createStyles({
  button: {
    width: '100%',
    flexShrink: 1,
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
  low: {minHeight: 72, paddingHorizontal: Space.xs},
  filled: {backgroundColor: Colors.lightBlue},
  text: {fontSize: isSmall ? 19 : 24, fontWeight: '500', textAlign: 'center', color: Colors.lightBlue},
  lowText: {fontSize: 16, fontWeight: '600'},
  filledText: {fontWeight: '700', color: Colors.white},
});
