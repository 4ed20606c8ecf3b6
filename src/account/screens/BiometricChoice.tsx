/*
 * Offers the choice to sign in by finger or face as a labelled switch with notes under it.
 * BiometricSwitch only draws what it is given, while BiometricChoice reads the sensor from the
 * store and decides whether the switch can be used. The choice itself lives with the caller, who
 * hands it in as chosen and hears of a change through onChange.
 */
import {Switch, View} from 'react-native';

import {platformKind} from '@/platform/device';
import {createStyles} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

import {SensorSymbol} from './BiometricButton';

/** While the phone has no sensor that works. */
export const TOUCH_ID_MISSING =
  'Touch ID is not enabled. Touch ID must be enabled on the device before it can be available.';

interface BiometricSwitchProps {
  /** Which symbol stands before the text. */
  sensor: string;
  label?: string;
  disabled: boolean;
  on?: boolean;
  onChange?: (on: boolean) => void;
  /** Texts about it. */
  notes?: readonly string[];
}

export function BiometricSwitch({
  sensor,
  label = sensor === 'Touch ID' ? 'Enable Touch ID®' : 'Enable Face ID®',
  disabled,
  on = false,
  onChange,
  notes = [],
}: BiometricSwitchProps) {
  // A disabled switch stands at off whatever the caller passes: on = true with disabled = true
  // draws off, though the caller's value stays as it is. The notes serve as their own keys, so two
  // equal texts in one list would clash.
  return (
    <View style={styles.column}>
      <View style={styles.row}>
        <SensorSymbol sensor={sensor} />
        <Text style={styles.label}>{label}</Text>
        <Switch aria-label={label} disabled={disabled} value={on && !disabled} onValueChange={onChange} />
      </View>
      {notes.map((note) => (
        <Text key={note} style={styles.note}>
          {note}
        </Text>
      ))}
    </View>
  );
}

interface BiometricChoiceProps {
  chosen: boolean;
  onChange: (chosen: boolean) => void;
}

/** Whether a fingerprint or the face may replace the PIN and the password. Android phones don't offer this. */
export function BiometricChoice({chosen, onChange}: BiometricChoiceProps) {
  const sensor = useSelector((state) => state.user.TouchIdAvailable);
  // The store holds a sensor's name, an empty string or 'ERROR', and the last two both count as no
  // working sensor.
  const works = sensor !== '' && sensor !== 'ERROR';
  // Elsewhere the row stays without a working sensor, but disabled and with the note that says
  // why.
  if (platformKind() === 'android' && !works) return null;
  return (
    <BiometricSwitch
      sensor={sensor}
      disabled={!works}
      on={chosen}
      onChange={onChange}
      notes={works ? [] : [TOUCH_ID_MISSING]}
    />
  );
}

const styles = createStyles({
  column: {gap: Space.m},
  row: {minHeight: Metrics.touchTarget, flexDirection: 'row', alignItems: 'center', gap: Space.m},
  label: {...Type.body, flex: 1, color: Colors.navigationBackground},
  note: {...Type.note, color: Colors.mediumGrey},
});
