/*
 * Draws a radio button whose look and behaviour both follow from `isActive`: the chosen one is
 * filled, reported as checked and disabled, so `onPress` can run only for an answer that isn't
 * chosen yet. It keeps no state, and the fill moves when the parent passes new props.
 */
import {createStyles} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {Colors, Metrics} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

interface AnswerButtonProps {
  /** Shown in capitals. */
  text: string;
  onPress: () => void;
  /** The chosen answer can't be pressed. */
  isActive?: boolean;
  testID: string;
}

/** One of two or three answers in a row. The chosen one is filled. */
export function AnswerButton({text, onPress, isActive = false, testID}: AnswerButtonProps) {
  return (
    <Touchable
      role="radio"
      aria-checked={isActive}
      aria-label={text}
      testID={testID}
      disabled={isActive}
      onPress={onPress}
      reach="none"
      style={[styles.button, isActive && styles.active]}
    >
      <Text style={[styles.text, isActive && styles.activeText]}>{text.toUpperCase()}</Text>
    </Touchable>
  );
}

/**
 * Read once when the module loads, so the text size below is fixed from then on: a width of 349
 * gives `narrowButton`, 350 gives `mediumButton`.
 */
const {windowWidth, fontsizes, touchTarget} = Metrics;

const styles = createStyles({
  button: {
    flex: 1,
    minHeight: touchTarget,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 4,
    borderWidth: 1,
    borderColor: Colors.dividersLight,
    backgroundColor: Colors.lightGrey,
  },
  active: {
    opacity: 1,
    borderColor: Colors.navigationBackground,
    backgroundColor: Colors.navigationBackground,
  },
  text: {
    fontSize: windowWidth < 350 ? fontsizes.narrowButton : fontsizes.mediumButton,
    fontWeight: '600',
    textAlign: 'center',
    color: Colors.navigationBackground,
  },
  activeText: {color: Colors.background},
});
