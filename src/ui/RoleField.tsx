import type {ReactNode} from 'react';

import {showActionSheet} from '@/platform/dialogs';
import {createStyles} from '@/platform/sizes';
import {userRoles} from '@/scenariomodel/constants';

import {Icon} from './icons/Icon';
import {Text} from './Text';
import {Colors, Space, Type} from './theme';
import {Touchable} from './Touchable';

/** Nothing when the list is closed without a choice. `present` is marked in it. */
export async function askForRole(present: string): Promise<string | undefined> {
  return userRoles[await showActionSheet('Role', [...userRoles, 'Cancel'], userRoles.length, present)];
}

interface RoleFieldProps {
  /** Empty until one is chosen. */
  role: string;
  /** Opens the list: `askForRole`. */
  onPress: () => unknown;
  disabled?: boolean;
  /** Stands before the role. */
  left?: ReactNode;
}

/** The clinical title of a person, among the fields of a form. */
export function RoleField({role, onPress, disabled, left}: RoleFieldProps) {
  return (
    <Touchable
      aria-label={`Role: ${role || 'not chosen'}`}
      disabled={disabled}
      onPress={onPress}
      reach="none"
      style={styles.field}
    >
      {left}
      <Text style={[styles.text, role !== '' && styles.chosen]}>{role || 'Role'}</Text>
      <Icon name="chevron-down" size={20} color={Colors.navigationBackground} />
    </Touchable>
  );
}

const styles = createStyles({
  // as a `TextField` looks
  field: {
    minHeight: 54,
    flexDirection: 'row',
    alignItems: 'center',
    paddingRight: Space.m,
    borderRadius: 4,
    borderWidth: 2,
    borderColor: Colors.dividersLight,
    backgroundColor: Colors.white,
  },
  text: {...Type.body, flex: 1, paddingHorizontal: Space.m, color: Colors.mediumGrey},
  chosen: {color: Colors.navigationBackground},
});
