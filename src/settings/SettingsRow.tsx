import {Pressable, StyleSheet, View} from 'react-native';

import {Icon} from '@/ui/icons/Icon';
import {Text} from '@/ui/Text';
import {Colors, Metrics} from '@/ui/theme';

import type {MenuRow} from './menuRows';

export function SettingsRow({option, subText, locked, onPress}: MenuRow & {onPress: () => void}) {
  return (
    <Pressable
      role="button"
      aria-label={option.name}
      aria-disabled={locked}
      disabled={locked}
      onPress={() => onPress()}
      style={({pressed}) => [styles.row, pressed && styles.pressed]}
    >
      <View style={styles.icon}>{option.icon(locked ? styles.greyIcon : styles.blueIcon)}</View>
      <View style={styles.texts}>
        <Text style={[styles.label, locked && styles.grey]}>{option.name}</Text>
        {!!subText && <Text style={[styles.subText, !option.enabled && styles.grey]}>{subText}</Text>}
      </View>
      {locked && <Icon name="lock-closed" size={22} color={Colors.greyTitle} />}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 72,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 15,
    paddingVertical: Metrics.isWide ? 20 : 12,
    borderBottomWidth: 1,
    borderBottomColor: Colors.dividersLight,
  },
  pressed: {opacity: 0.6},
  icon: {width: 32, alignItems: 'center'},
  blueIcon: {color: Colors.lightBlueBackground},
  greyIcon: {color: Colors.greyTitle},
  texts: {flex: 1, gap: 2},
  label: {fontSize: 18, fontWeight: '600', color: Colors.navigationBackground},
  subText: {fontSize: 14, color: Colors.mediumGrey},
  grey: {color: Colors.greyTitle},
});
