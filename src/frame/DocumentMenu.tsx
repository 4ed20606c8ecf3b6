import {StyleSheet, View} from 'react-native';

import {HamburgerCloseIcon} from '@/ui/icons/SvgIcons';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

/** What can be done with the document of an event that is over. */
export function DocumentMenu({onClose}: {onClose: () => void}) {
  return (
    <View style={styles.row}>
      <Text accessibilityRole="header" style={styles.title}>
        Document Menu
      </Text>
      <Touchable aria-label="Close" onPress={onClose} style={styles.close}>
        <HamburgerCloseIcon />
      </Touchable>
    </View>
  );
}

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', paddingLeft: Space.l, paddingVertical: Space.s},
  title: {...Type.heading, flex: 1, color: Colors.navigationBackground},
  close: {
    width: Metrics.touchTarget,
    height: Metrics.touchTarget,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
