/*
 * Draws a row with a text and a switch, and keeps no state of its own. A press hands the opposite
 * of `on` to `onChange`, and the switch moves only when the parent renders the row again with the
 * new value.
 */
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';

import {Text} from './Text';
import {Colors, Metrics, Space, Type} from './theme';
import {Touchable} from './Touchable';

interface SwitchRowProps {
  text: string;
  on: boolean;
  onChange: (on: boolean) => void;
}

/** A setting with a switch. A tap anywhere in the row changes it. */
export function SwitchRow({text, on, onChange}: SwitchRowProps) {
  return (
    <Touchable
      role="switch"
      aria-checked={on}
      aria-label={text}
      onPress={() => onChange(!on)}
      style={styles.row}
    >
      <Text style={styles.text}>{text}</Text>
      <View style={[styles.track, on && styles.on]}>
        <View style={styles.thumb} />
      </View>
    </Touchable>
  );
}

/**
 * The thumb moves by alignment alone: in a track of 56 with padding 4, a thumb of 24 starts at 4
 * when off and at 56 - 4 - 24 = 28 when on.
 */
const styles = createStyles({
  row: {minHeight: Metrics.touchTarget, flexDirection: 'row', alignItems: 'center', gap: Space.m},
  text: {...Type.body, flex: 1, color: Colors.navigationBackground},
  track: {width: 56, height: 32, padding: 4, borderRadius: 16, backgroundColor: Colors.mediumGrey},
  on: {alignItems: 'flex-end', backgroundColor: Colors.lightBlueBackground},
  thumb: {width: 24, height: 24, borderRadius: 12, backgroundColor: Colors.white},
});
