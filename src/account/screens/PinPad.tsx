/*
 * Lays out a numeric pad of twelve keys, three to a row. DigitKey adds the digit and its letters
 * to Key, which draws and handles the press for the digits as well as for Clear and the caller's
 * own key. The pad remembers nothing: presses go straight to the caller, which gathers the digits
 * and limits their number.
 */
import type {ReactNode} from 'react';
import {View} from 'react-native';

import {createStyles, enlarged, isTablet} from '@/platform/sizes';
import {Icon} from '@/ui/icons/Icon';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

/**
 * The index plus one is the digit: ABC at index 1 belongs to 2, WXYZ at index 8 to 9. The strings
 * double as React keys, so no two may be equal.
 */
const LETTERS = ['', 'ABC', 'DEF', 'GHI', 'JKL', 'MNO', 'PQRS', 'TUV', 'WXYZ'];

interface PinPadProps {
  onDigit: (digit: string) => void;
  /** Takes back everything that was entered. */
  onClear: () => void;
  /** The key at the lower right. */
  last: {text: string; icon: 'flash' | 'close'; onPress: () => unknown};
}

/** The keys for a PIN. The phone's own keyboard never sees it. */
export function PinPad({onDigit, onClear, last}: PinPadProps) {
  // The order of the keys is their position, since they wrap after three: 1 to 9 fill the first
  // three rows, then come Clear, 0 and the caller's key.
  return (
    <View style={styles.pad}>
      <View style={styles.keys}>
        {LETTERS.map((letters, place) => (
          <DigitKey key={letters} digit={String(place + 1)} letters={letters} onDigit={onDigit} />
        ))}
        <Key label="Clear" onPress={onClear}>
          <Icon name="backspace-outline" size={28} color={Colors.blueBackground} />
        </Key>
        <DigitKey digit="0" onDigit={onDigit} />
        <Key label={last.text} onPress={last.onPress} isAction>
          <Icon name={last.icon} size={24} color={Colors.lightBlueBackground} />
          <Text style={styles.action}>{last.text}</Text>
        </Key>
      </View>
    </View>
  );
}

interface DigitKeyProps {
  digit: string;
  letters?: string;
  onDigit: (digit: string) => void;
}

/**
 * The 0 key passes no letters and shows its digit alone.
 */
function DigitKey({digit, letters, onDigit}: DigitKeyProps) {
  return (
    <Key label={digit} onPress={() => onDigit(digit)}>
      <Text style={styles.digit}>{digit}</Text>
      {letters ? <Text style={styles.letters}>{letters}</Text> : null}
    </Key>
  );
}

interface KeyProps {
  /**
   * The spoken name. Clear shows just an icon, so without this a screen reader would have nothing
   * to say.
   */
  label: string;
  onPress: () => unknown;
  isAction?: boolean;
  children: ReactNode;
}

/**
 * The slot takes a third of the width, and its padding makes the gaps. Margins between the slots
 * would push the third key onto the next row.
 */
function Key({label, onPress, isAction, children}: KeyProps) {
  return (
    <View style={styles.slot}>
      <Touchable
        aria-label={label}
        onPress={onPress}
        style={[styles.key, isAction && styles.actionKey]}
        pressedStyle={styles.pressed}
      >
        {children}
      </Touchable>
    </View>
  );
}

/**
 * On a tablet the size is divided by the enlargement. With a factor of 1.25 the value is 80, and
 * enlarging that by the same factor gives 100 again.
 */
const ROW_HEIGHT = isTablet ? 100 / enlarged(1) : 60;
/**
 * Four rows: 240 where a row is 60. The key area takes this as its fixed height, so another row of
 * keys needs a larger factor here.
 */
export const PIN_PAD_HEIGHT = 4 * ROW_HEIGHT;

const styles = createStyles({
  pad: {alignItems: 'center', backgroundColor: Colors.keyboardGrey},
  keys: {
    width: '100%',
    maxWidth: Metrics.columnWidth,
    height: PIN_PAD_HEIGHT,
    flexDirection: 'row',
    flexWrap: 'wrap',
  },
  slot: {width: '33.33%', height: ROW_HEIGHT, padding: 3},
  key: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 6,
    backgroundColor: Colors.white,
  },
  actionKey: {borderWidth: 2, borderColor: Colors.lightBlueBackground},
  pressed: {backgroundColor: Colors.dividersLight},
  digit: {...Type.title, color: Colors.navigationBackground},
  letters: {...Type.label, letterSpacing: 2, color: Colors.mediumGrey},
  action: {...Type.label, fontWeight: '700', color: Colors.blueBase},
});
