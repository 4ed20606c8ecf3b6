import {useEffect, useState} from 'react';
import {Animated, View} from 'react-native';

import {useNativeDriver} from '@/platform/animation';
import {createStyles} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {TextField, type TextFieldProps} from '@/ui/TextField';
import {Colors, Space, Type} from '@/ui/theme';
import {useFocused} from '@/ui/useFocused';

import {valueFault} from '../operations';

interface Fading {
  text?: string;
  ms: number;
}

interface ValueFieldProps extends TextFieldProps {
  value: string;
  unit?: string;
  /** Why the value isn't taken, if that doesn't follow from its unit. */
  fault?: string;
  /** The last entry. It fades out over the field, which is empty again. */
  fading?: Fading;
}

/**
 * A field for a number in large digits. The unit follows directly, so both are read as one. Why a number isn't taken
 * stands below once the field is left: "0" may become "0.5".
 */
export function ValueField({unit, fading, placeholder, style, fault: given, ...field}: ValueFieldProps) {
  const [isInUse, handlers] = useFocused(field);
  const fault = isInUse ? '' : (given ?? valueFault({unit}, field.value));
  return (
    <View style={style}>
      <TextField
        {...field}
        {...handlers}
        placeholder={fading ? '' : placeholder}
        textStyle={[styles.value, !!unit && styles.beforeUnit]}
        right={unit ? <Text style={styles.unit}>{unit}</Text> : undefined}
      />
      {!!fault && (
        <Text aria-live="polite" style={styles.fault}>
          {fault}
        </Text>
      )}
      {fading && <FadingValue {...fading} unit={unit} />}
    </View>
  );
}

function FadingValue({text, ms, unit}: Fading & {unit?: string}) {
  const [opacity] = useState(() => new Animated.Value(1));
  useEffect(() => {
    const fade = Animated.timing(opacity, {toValue: 0, duration: ms, useNativeDriver});
    fade.start();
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
  fault: {...Type.note, color: Colors.redBackground},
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
