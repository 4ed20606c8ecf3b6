/*
 * Lets the user pick one of the saved accounts from a tray that opens over the sign-in fields. The
 * list comes from the store, and whether the tray is open is kept here. A choice closes the tray
 * and reports the address to the parent, which owns the e-mail field. Manage Users leads to a page
 * of its own and takes along what the field holds.
 */
import {useState} from 'react';
import {ScrollView, View} from 'react-native';

import {navigate} from '@/core/runtime';
import {hideKeyboard} from '@/platform/keyboard';
import {createStyles} from '@/platform/sizes';
import {Button} from '@/ui/Button';
import {Icon} from '@/ui/icons/Icon';
import {Text} from '@/ui/Text';
import {ApplicationStyles, Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useSelector} from '@/ui/useSelector';

import {emailOf, labelOf} from '../savedSignIns';

interface SavedAccountsProps {
  /** What the e-mail field holds. */
  email: string;
  /**
   * Gets the plain address of the entry, not the label that is shown in the list.
   */
  onSelect: (email: string) => void;
}

/** The people who sign in on this phone, to choose from; hidden where there is no choice. */
export function SavedAccounts({email, onSelect}: SavedAccountsProps) {
  const saved = useSelector((state) => state.app.quickLogins);
  const [open, setOpen] = useState(false);
  // A single saved account counts as no choice. This return has to stay below the hooks, because
  // React needs them called in the same order on each render, also when the list grows from one
  // entry to two.
  if (saved.length < 2) return null;

  // Puts the keyboard away first, as it could cover part of the tray.
  const triggerDropTray = () => {
    hideKeyboard();
    setOpen(!open);
  };
  // The tray is closed here because the parent has no hold on its state. PasswordLogin answers the
  // choice by moving the focus to the password.
  const selectSavedUser = (chosen: string) => {
    setOpen(false);
    onSelect(chosen);
  };
  // In the tray, "handled" lets a tap choose an entry even while the keyboard is up; by default
  // that first tap would just close the keyboard.
  return (
    <View style={styles.accounts}>
      <View style={styles.top}>
        <Touchable
          aria-label="Select a saved account"
          aria-expanded={open}
          onPress={triggerDropTray}
          style={[styles.row, styles.select]}
        >
          <Text style={styles.title}>Select a saved account</Text>
          <Icon name={open ? 'chevron-up' : 'chevron-down'} size={22} color={Colors.lightBlueBackground} />
        </Touchable>
        <Button
          kind="link"
          text="Manage Users"
          onPress={() => navigate('ManageUsers', {loginEmail: email})}
        />
      </View>
      {open && (
        <ScrollView keyboardShouldPersistTaps="handled" style={[styles.tray, ApplicationStyles.shadow]}>
          {saved.map((entry) => (
            <Touchable
              key={emailOf(entry)}
              aria-label={labelOf(entry)}
              onPress={() => selectSavedUser(emailOf(entry))}
              style={[styles.row, styles.entry]}
            >
              <Text style={styles.name}>{labelOf(entry)}</Text>
            </Touchable>
          ))}
        </ScrollView>
      )}
    </View>
  );
}

/**
 * The tray hangs one touch target below the top, which is the least height of the row that opens
 * it. At 240 high, with entries of at least 54, it shows four in full (216) and part of a fifth,
 * and scrolls for the rest.
 */
const styles = createStyles({
  top: {flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: Space.s},
  row: {minHeight: Metrics.touchTarget, flexDirection: 'row', alignItems: 'center', gap: Space.xs},
  select: {flexShrink: 1},
  title: {...Type.note, flexShrink: 1, color: Colors.navigationBackground},
  accounts: {zIndex: 1}, // over the status, which keeps its room also while it is empty
  // lies over the fields, so that they stay where they are
  tray: {
    position: 'absolute',
    top: Metrics.touchTarget,
    left: 0,
    right: 0,
    zIndex: 1,
    maxHeight: 240,
    borderRadius: 4,
    backgroundColor: Colors.white,
  },
  entry: {
    minHeight: 54,
    paddingHorizontal: Space.m,
    backgroundColor: Colors.lighterGrey,
    borderBottomWidth: 1,
    borderBottomColor: Colors.white,
  },
  name: {...Type.body, flexShrink: 1, color: Colors.navigationBackground},
});
