import {StyleSheet, Switch, View} from 'react-native';

import {platformKind} from '@/platform/device';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

import {SensorSymbol} from './BiometricButton';

interface BiometricChoiceProps {
  chosen: boolean;
  onChange: (chosen: boolean) => void;
}

/** Whether a finger or the face may stand for the PIN and the password. Android phones aren't offered it. */
export function BiometricChoice({chosen, onChange}: BiometricChoiceProps) {
  const sensor = useSelector((state) => state.user.TouchIdAvailable);
  const works = sensor !== '' && sensor !== 'ERROR';
  if (platformKind() === 'android' && !works) return null;
  const label = sensor === 'Touch ID' ? 'Enable Touch ID®' : 'Enable Face ID®';
  return (
    <View>
      <View style={styles.row}>
        <SensorSymbol sensor={sensor} />
        <Text style={styles.label}>{label}</Text>
        <Switch aria-label={label} disabled={!works} value={works && chosen} onValueChange={onChange} />
      </View>
      {!works && (
        <Text style={styles.why}>
          Touch ID is not enabled. Touch ID must be enabled on the device before it can be available.
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {minHeight: Metrics.touchTarget, flexDirection: 'row', alignItems: 'center', gap: Space.m},
  label: {...Type.body, flex: 1, color: Colors.navigationBackground},
  why: {...Type.note, color: Colors.mediumGrey},
});
