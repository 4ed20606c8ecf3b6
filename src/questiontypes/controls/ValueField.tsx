/*
 * Shows a number field with its unit, and for a while the entry that was just stored, fading out
 * above the emptied field. The caller owns the value and decides when `fading` comes and goes. The
 * fault is worked out from the value and unit, but a `fault` among the other props replaces it,
 * because they are spread later. While an entry fades, the placeholder is left out, so the two
 * texts do not overlap.
 */
import {useEffect, useState} from 'react';
import {Animated, View} from 'react-native';

import {useNativeDriver} from '@/platform/animation';
import {createStyles} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {TextField, type TextFieldProps} from '@/ui/TextField';
import {Colors, Space, Type} from '@/ui/theme';

import {valueFault} from '../operations';

interface Fading {
  text?: string;
  ms: number;
}

interface ValueFieldProps extends TextFieldProps {
  value: string;
  unit?: string;
  /** The last entry. It fades out over the field, which is empty again. */
  fading?: Fading;
}

/** A field for a number in large digits. The unit follows directly, so both are read as one. */
export const ValueField = ({unit, fading, placeholder, style, ...field}: ValueFieldProps) => (
  <View style={style}>
    <TextField
      fault={valueFault({unit}, field.value)}
      {...field}
      placeholder={fading ? '' : placeholder}
      textStyle={[styles.value, !!unit && styles.beforeUnit]}
      right={unit ? <Text style={styles.unit}>{unit}</Text> : undefined}
    />
    {fading && <FadingValue {...fading} unit={unit} />}
  </View>
);

/**
 * Lies over the field without taking presses. Its own unit is invisible and only keeps the room,
 * so the digits fade where they were typed, beside the field's real unit.
 */
function FadingValue({text, ms, unit}: Fading & {unit?: string}) {
  // Created once and kept, so that a new render during the fade goes on from the current opacity.
  const [opacity] = useState(() => new Animated.Value(1));
  useEffect(() => {
    const fade = Animated.timing(opacity, {toValue: 0, duration: ms, useNativeDriver});
    fade.start();
    // Stops the animation on unmount or when `ms` changes. A new text alone does not start it
    // again: for that the component has to be mounted anew.
    return () => fade.stop();
  }, [opacity, ms]);
  return (
    <Animated.View aria-hidden style={[styles.fading, {opacity}]}>
      <Text style={[styles.value, styles.faded, !!unit && styles.beforeUnit]}>{text}</Text>
      {!!unit && <Text style={[styles.unit, styles.room]}>{unit}</Text>}
    </Animated.View>
  );
}

const styles = createStyles({
  value: {...Type.heading, fontVariant: ['tabular-nums']},
  beforeUnit: {textAlign: 'right', paddingRight: Space.s},
  unit: {...Type.heading, alignSelf: 'center', paddingRight: Space.m, color: Colors.navyBlue},
  fading: {
    position: 'absolute',
    inset: 2, // the width of the frame
    flexDirection: 'row',
    alignItems: 'center',
    pointerEvents: 'none',
  },
  faded: {flex: 1, paddingHorizontal: Space.m, color: Colors.navigationBackground},
  room: {opacity: 0},
});
