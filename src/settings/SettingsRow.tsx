/*
 * Draws one row of the settings menu: icon, name, an optional second line and, if the row is
 * locked, a padlock. The content comes from a `MenuRow`, and the caller adds what a press does.
 * `locked` alone switches the whole row: it disables the press, turns icon and name grey and shows
 * the padlock.
 */
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Icon} from '@/ui/icons/Icon';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

import type {MenuRow} from './menuRows';

/**
 * `option.icon` is a function that receives a style, so the row picks the colour and the menu only
 * the picture. For a screen reader name and second line become one label: 'Profile' and 'Ann Lee'
 * read as "Profile, Ann Lee", and without a second line the filter avoids a trailing comma.
 * `!!subText` keeps an empty text from landing directly in the View, since React Native wants text
 * inside a Text.
 */
export function SettingsRow({option, subText, locked, onPress}: MenuRow & {onPress: () => void}) {
  return (
    <Touchable
      aria-label={[option.name, subText].filter(Boolean).join(', ')}
      disabled={locked}
      onPress={onPress}
      style={[styles.row, locked && styles.locked]}
    >
      <View style={styles.icon}>{option.icon(locked ? styles.greyIcon : styles.blueIcon)}</View>
      <View style={styles.texts}>
        <Text style={[styles.label, locked && styles.grey]}>{option.name}</Text>
        {!!subText && <Text style={styles.subText}>{subText}</Text>}
      </View>
      {locked && <Icon name="lock-closed" size={22} color={Colors.greyTitle} />}
    </Touchable>
  );
}

/**
 * In a style array the later entry wins, so `grey` has to follow `label`, of which it replaces
 * just the colour, and `locked` has to follow `row`.
 */
const styles = createStyles({
  row: {
    minHeight: 72,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space.l,
    paddingVertical: Space.m,
    borderBottomWidth: 1,
    borderBottomColor: Colors.dividersLight,
  },
  locked: {opacity: 1}, // its greys say so already, and can be read
  icon: {width: 32, alignItems: 'center'},
  blueIcon: {color: Colors.lightBlueBackground},
  greyIcon: {color: Colors.greyTitle},
  texts: {flex: 1},
  label: {...Type.body, fontWeight: '600', color: Colors.navigationBackground},
  subText: {...Type.note, color: Colors.mediumGrey},
  grey: {color: Colors.mediumGrey},
});
