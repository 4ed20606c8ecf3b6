/*
 * Draws a prominent flash button and ties it to the start of a quick code. FlashButton handles the
 * looks and leaves label and action to its caller; RRTCodeButton fills in both and dispatches
 * startQuickCode when pressed.
 */
import {startQuickCode} from '@/account/user/quickLaunch';
import {dispatch} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import {Icon} from '@/ui/icons/Icon';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

interface FlashButtonProps {
  text: string;
  /**
   * The result is ignored, so a handler may simply return what a dispatch gives back.
   */
  onPress: () => unknown;
  /** Not beside another button. */
  alone?: boolean;
}

/** Starts a code at once: beside every sign-in, and found without reading. */
export function FlashButton({text, onPress, alone}: FlashButtonProps) {
  // The alone style comes second and so wins where both set a value: the minimum width becomes 240
  // instead of 116.
  return (
    <Touchable aria-label={text} onPress={onPress} style={[styles.button, alone && styles.alone]}>
      <Icon name="flash" size={24} color={Colors.lightBlueBackground} />
      <Text style={styles.text}>{text}</Text>
    </Touchable>
  );
}

/** A code before anybody has signed in. */
export function RRTCodeButton({alone}: {alone?: boolean}) {
  // The action is created on the press, not while drawing, and takes no user or address.
  return <FlashButton text="RRT CODE" onPress={() => dispatch(startQuickCode())} alone={alone} />;
}

const styles = createStyles({
  button: {
    minWidth: 116,
    minHeight: 54,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: Space.s,
    borderRadius: 4,
    borderWidth: 2,
    borderColor: Colors.lightBlueBackground,
    backgroundColor: Colors.white,
  },
  alone: {minWidth: 240, alignSelf: 'center', marginVertical: Space.xs},
  text: {...Type.note, color: Colors.blueBase, fontWeight: '700'},
});
