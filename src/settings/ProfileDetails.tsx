/*
 * Shows the user's profile for reading, and leads from there to editing it. The names and the role
 * come from the `profile` that is passed in, the e-mail address and the organization from the user
 * part of the store. While the store marks the account as unverified, a warning with a link button
 * stands between the rows and the edit button. The component keeps no state of its own: both
 * buttons just call what the parent handed over.
 */
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Button} from '@/ui/Button';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

import type {UserProfile} from './profile';

interface ProfileDetailsProps {
  profile: UserProfile;
  onEdit: () => void;
  /**
   * Goes to the button as it is, so whatever it returns reaches the button and not this component.
   */
  onResend: () => unknown;
}

export function ProfileDetails({profile, onEdit, onResend}: ProfileDetailsProps) {
  const {CurrentUser, Organization, UnverifiedEntityUser} = useSelector(({user}) => user);
  // Pairs of label and value, shown in this order. The label also serves as the React key, so two
  // rows must not share one. A row whose value is missing still appears, with its label alone.
  const rows = [
    ['First Name', profile.firstName],
    ['Last Name', profile.lastName],
    ['Email Address', CurrentUser],
    ['Role', profile.role],
    ['Organization', Organization],
  ];
  return (
    <>
      <View>
        {rows.map(([label, value]) => (
          <View key={label} style={styles.row}>
            <Text style={styles.label}>{label}</Text>
            <Text style={styles.value}>{value}</Text>
          </View>
        ))}
      </View>
      {UnverifiedEntityUser && (
        <View>
          <Text style={styles.unverified}>Account Not Verified</Text>
          <Text style={styles.warning}>
            Your account has not been verified. Please check your email to verify your account or click below
            to resend the link
          </Text>
          <Button kind="link" text="Resend Verification Link" onPress={onResend} style={styles.resend} />
        </View>
      )}
      <Button text="Edit Profile" onPress={onEdit} />
    </>
  );
}

/**
 * The fixed width of `label` lines the values up in a column. `flex: 1` with `minWidth: 0` lets a
 * long value, such as an e-mail address, shrink to the space that is left and wrap instead of
 * pushing past the edge. `minHeight` rather than a fixed height lets the row grow with it.
 */
const styles = createStyles({
  row: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space.m,
    paddingVertical: Space.s,
    borderBottomWidth: 1,
    borderBottomColor: Colors.dividersLight,
  },
  label: {...Type.note, width: 104, color: Colors.mediumGrey},
  value: {...Type.body, flex: 1, minWidth: 0, color: Colors.navigationBackground},
  unverified: {...Type.heading, color: Colors.redHighlight},
  warning: {...Type.body, color: Colors.redBackground},
  resend: {alignSelf: 'flex-start'},
});
