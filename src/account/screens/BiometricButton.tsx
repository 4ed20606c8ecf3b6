/*
 * Draws the control that starts a biometric sign-in and the symbol for the sensor, which other
 * screens can also use alone. Whether the control appears is read from two user values in the
 * store, and what a press does is left to the caller's onPress. The sensor's name runs through
 * everything here: it picks the symbol and makes up the spoken label, and the visible text if that
 * is asked for.
 */
import {Image} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Icon} from '@/ui/icons/Icon';
import {Images} from '@/ui/images';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useSelector} from '@/ui/useSelector';

interface BiometricButtonProps {
  onPress: () => unknown;
  /** With the name of the sensor beside the symbol. */
  named?: boolean;
}

/** Asks for the finger or the face. Nothing where the phone has no sensor or the user hasn't chosen it. */
export function BiometricButton({onPress, named}: BiometricButtonProps) {
  const sensor = useSelector((state) => state.user.TouchIdAvailable);
  const enabled = useSelector((state) => state.user.TouchIdEnabled);
  // Both have to hold: the user's choice and one of the two known names. An empty name or 'ERROR'
  // draws nothing even while the choice is still on.
  if (!enabled || (sensor !== 'Touch ID' && sensor !== 'Face ID')) return null;
  const name = `Use ${sensor}®`;
  return (
    <Touchable aria-label={name} onPress={onPress} style={styles.button}>
      {named && <Text style={styles.text}>{name}</Text>}
      <SensorSymbol sensor={sensor} />
    </Touchable>
  );
}

/**
 * Any name but 'Touch ID' gets the face, an empty one too.
 */
export function SensorSymbol({sensor}: {sensor: string}) {
  return sensor === 'Touch ID' ? (
    <Icon name="finger-print" size={34} color={Colors.pinkBackground} />
  ) : (
    <Image source={Images.faceId} style={styles.face} />
  );
}

const styles = createStyles({
  button: {
    minWidth: Metrics.touchTarget,
    minHeight: Metrics.touchTarget,
    flexDirection: 'row',
    gap: Space.s,
    alignItems: 'center',
    justifyContent: 'center',
  },
  text: {...Type.body, fontWeight: '700', color: Colors.blueBase},
  face: {width: 40, height: 40, resizeMode: 'contain'},
});
