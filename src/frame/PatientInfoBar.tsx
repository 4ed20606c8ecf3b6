/*
 * Shows initials, room and facility side by side, and makes the bar a button for the owner on the
 * document screen. The same columns feed the visible texts and the spoken label, so a change to
 * them reaches both.
 */
import {View} from 'react-native';

import {getCurrentScene} from '@/core/navigation';
import {navigate} from '@/core/runtime';
import {ownsEvent} from '@/core/owner';
import {createStyles} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useSelector} from '@/ui/useSelector';

interface PatientInfoBarProps {
  patientInitials: string;
  roomNumber: string;
  facility: string;
}

/** The patient of an event that is over. On its document the owner can correct the details. */
export function PatientInfoBar({patientInitials, roomNumber, facility}: PatientInfoBarProps) {
  const isOwner = useSelector(ownsEvent);
  // The keys serve as captions, and an object keeps the order in which they are written, so this
  // line also sets the order on screen.
  const columns = Object.entries({Patient: patientInitials, Room: roomNumber, Facility: facility});
  const texts = columns.map(([label, value]) => (
    <Text key={label} numberOfLines={3} style={styles.text}>
      <Text style={styles.label}>{label}</Text>: {value}{' '}
    </Text>
  ));
  // The screen is asked for only when the user is the owner.
  if (!isOwner || getCurrentScene() !== 'DocumentView') return <View style={styles.bar}>{texts}</View>;
  // One label stands for the three texts, such as "Patient: AB, Room: 4, Facility: North".
  return (
    <Touchable
      aria-label={columns.map((column) => column.join(': ')).join(', ')}
      testID="PatientInfoBar"
      onPress={() => navigate('PatientInfo', {goToPage: 'DocumentView'})}
      style={styles.bar}
    >
      {texts}
    </Touchable>
  );
}

const styles = createStyles({
  bar: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space.s,
    paddingHorizontal: Space.l,
    backgroundColor: Colors.white,
    borderBottomWidth: 1,
    borderBottomColor: Colors.dividersLight,
  },
  text: {...Type.note, flex: 1, textAlign: 'center', color: Colors.navigationBackground},
  label: {fontWeight: '700'},
});
