import {useState} from 'react';
import {Pressable, StyleSheet, View} from 'react-native';

import {navigate} from '@/core/runtime';
import {hideKeyboard} from '@/platform/keyboard';
import {Button} from '@/ui/Button';
import {Icon} from '@/ui/icons/Icon';
import {Text} from '@/ui/Text';
import {ApplicationStyles, Colors, Metrics} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

import {emailOf, labelOf} from '../savedSignIns';

interface SavedAccountsProps {
  /** What the e-mail field holds. */
  email: string;
  onSelect: (email: string) => void;
}

/** The people who sign in on this phone, to choose from; hidden where there is no choice. */
export function SavedAccounts({email, onSelect}: SavedAccountsProps) {
  const saved = useSelector((state) => state.app.quickLogins);
  const [open, setOpen] = useState(false);
  if (saved.length < 2) return null;

  const triggerDropTray = () => {
    hideKeyboard();
    setOpen(!open);
  };
  const selectSavedUser = (chosen: string) => {
    setOpen(false);
    onSelect(chosen);
  };
  return (
    <View>
      <View style={styles.top}>
        <Pressable
          role="button"
          aria-label="Select a saved account"
          aria-expanded={open}
          onPress={triggerDropTray}
          style={({pressed}) => [styles.row, styles.select, pressed && styles.pressed]}
        >
          <Text style={styles.title}>Select a saved account</Text>
          <Icon name={open ? 'chevron-up' : 'chevron-down'} size={22} color={Colors.lightBlueBackground} />
        </Pressable>
        <Button
          kind="quiet"
          text="Manage Users"
          style={styles.manage}
          onPress={() => navigate('ManageUsers', {loginEmail: email})}
        />
      </View>
      {open && (
        <View style={[styles.tray, ApplicationStyles.shadow]}>
          {saved.map((entry) => (
            <Pressable
              key={emailOf(entry)}
              role="button"
              aria-label={labelOf(entry)}
              onPress={() => selectSavedUser(emailOf(entry))}
              style={({pressed}) => [styles.row, styles.entry, pressed && styles.pressed]}
            >
              <Text style={styles.name}>{labelOf(entry)}</Text>
            </Pressable>
          ))}
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  top: {flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between'},
  row: {minHeight: Metrics.touchTarget, flexDirection: 'row', alignItems: 'center', gap: 6},
  select: {flexShrink: 1},
  pressed: {opacity: 0.6},
  manage: {minHeight: Metrics.touchTarget, paddingHorizontal: 0},
  title: {flexShrink: 1, fontSize: 17, color: Colors.navigationBackground},
  tray: {borderRadius: 4, backgroundColor: Colors.white},
  entry: {
    minHeight: 54,
    paddingHorizontal: 14,
    backgroundColor: Colors.lighterGrey,
    borderBottomWidth: 1,
    borderBottomColor: Colors.white,
  },
  name: {flexShrink: 1, fontSize: 18, color: Colors.navigationBackground},
});
