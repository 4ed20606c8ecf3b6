/*
 * Shows the tempo beside a slower and a faster button. It stores nothing: a press passes the
 * wanted tempo to onChange, and the number changes once the parent hands the new tempo back.
 */
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Icon} from '@/ui/icons/Icon';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

const MIN = 100;
const MAX = 120;
/**
 * The limits are tested before a step is made, and the result is not clamped, so the tempo has to
 * lie on a step between MIN and MAX. From 110, "Faster" asks for 120; at 120 that button is
 * disabled, while "Slower" asks for 110.
 */
const STEP = 10;

interface MetronomeTempoControlProps {
  /** Beats a minute. */
  tempo: number;
  onChange: (tempo: number) => void;
}

export function MetronomeTempoControl({tempo, onChange}: MetronomeTempoControlProps) {
  return (
    <View style={styles.row}>
      <Text style={styles.tempo} testID="tempo">
        {tempo}
      </Text>
      <Step name="Slower" icon="remove" disabled={tempo <= MIN} onPress={() => onChange(tempo - STEP)} />
      <Step name="Faster" icon="add" disabled={tempo >= MAX} onPress={() => onChange(tempo + STEP)} />
    </View>
  );
}

interface StepProps {
  name: string;
  icon: 'add' | 'remove';
  disabled: boolean;
  onPress: () => void;
}

/**
 * The button draws an icon without text, so the name is what a screen reader has to announce.
 */
function Step({name, icon, disabled, onPress}: StepProps) {
  return (
    <Touchable aria-label={name} disabled={disabled} onPress={onPress} style={styles.step}>
      <Icon name={icon} size={28} color={Colors.blueBase} />
    </Touchable>
  );
}

const styles = createStyles({
  row: {flexDirection: 'row', alignItems: 'center', gap: Space.s},
  tempo: {
    ...Type.display,
    minWidth: 44,
    marginRight: Space.s,
    fontSize: 22,
    lineHeight: 28,
    textAlign: 'right',
    color: Colors.navigationBackground,
  },
  step: {
    width: Metrics.touchTarget + Space.s,
    height: Metrics.touchTarget,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderRadius: 4,
    borderColor: Colors.lightBlueBackground,
    backgroundColor: Colors.white,
  },
});
