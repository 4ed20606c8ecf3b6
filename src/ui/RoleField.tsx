import type {ReactNode} from 'react';

import {showActionSheet} from '@/platform/dialogs';
import {createStyles} from '@/platform/sizes';
import {userRoles} from '@/scenariomodel/constants';

import {Icon} from './icons/Icon';
import {Text} from './Text';
import {Colors, Space, Type} from './theme';
import {Touchable} from './Touchable';

/** Asks for a role, with the `present` one marked. Gives undefined if the list is closed without a choice. */
export async function askForRole(present: string): Promise<string | undefined> {
  return userRoles[await showActionSheet('Role', [...userRoles, 'Cancel'], userRoles.length, present)];
}

interface RoleFieldProps {
  /** Empty until one is chosen. */
  role: string;
  /** Should open the list with `askForRole`. */
  onPress: () => unknown;
  disabled?: boolean;
  /** Appears before the role. */
  left?: ReactNode;
}

/** A field of a form for a person's clinical title. */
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
  // looks like a `TextField`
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
