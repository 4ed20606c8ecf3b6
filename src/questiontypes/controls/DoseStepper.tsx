/*
 * Lays out a name, a minus button, the count and a plus button, in one of two looks picked by
 * `isAED`. A press only calls `minusFunc` or `plusFunc`; the number changes when the parent passes
 * a new `doseCount`, which is then announced through the polite live region.
 */
import {View} from 'react-native';

import {Text} from '@/ui/Text';
import {Touchable} from '@/ui/Touchable';

import {DoseEntryStyles as styles} from './DoseEntryStyles';

interface DoseStepperProps {
  textName: string;
  doseCount: number;
  /**
   * The plus button is never disabled here, so an upper limit has to be kept by the parent.
   */
  plusFunc: () => void;
  minusFunc: () => void;
  /** Draws one bar. Its "-" also works at 0. */
  isAED?: boolean;
  /** The buttons add "-minus" and "-plus". */
  testID: string;
}

/** Counts something up and down. The parent keeps the count. */
export function DoseStepper({
  textName,
  doseCount,
  plusFunc,
  minusFunc,
  isAED = false,
  testID,
}: DoseStepperProps) {
  // At a count of 0 this is true for a row, which disables and fades its minus button, but false
  // for an AED bar. There `minusFunc` still runs and has to handle 0 itself.
  const atZero = !isAED && doseCount === 0;
  const sign = isAED ? styles.aedSign : styles.sign;
  const signText = isAED ? styles.aedDigits : styles.signText;
  return (
    <View testID={testID} style={isAED ? styles.aedBar : styles.row}>
      <Text style={isAED ? styles.aedLabel : styles.label}>{textName}</Text>
      <Touchable
        aria-label={`${textName}: one less`}
        testID={`${testID}-minus`}
        disabled={atZero}
        onPress={minusFunc}
        reach="none"
        style={[sign, atZero && styles.atZero]}
      >
        <Text style={signText}>−</Text>
      </Touchable>
      <View style={isAED ? undefined : styles.count}>
        <Text aria-live="polite" style={isAED ? styles.aedDigits : styles.countText}>
          {doseCount}
        </Text>
      </View>
      <Touchable
        aria-label={`${textName}: one more`}
        testID={`${testID}-plus`}
        onPress={plusFunc}
        reach="none"
        style={sign}
      >
        <Text style={signText}>+</Text>
      </Touchable>
    </View>
  );
}
