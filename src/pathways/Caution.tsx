/*
 * Shows a warning icon beside bold text in a coloured box, with the alert role for screen readers.
 */
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Icon} from '@/ui/icons/Icon';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';

/** What has to be known before going on. Without a text it takes no room. */
export const Caution = ({text}: {text: string | false | null | undefined}) =>
  text ? (
    <View role="alert" style={styles.box}>
      <Icon name="warning" size={20} color={Colors.black} />
      <Text style={styles.text}>{text}</Text>
    </View>
  ) : null;

/**
 * flexShrink makes a long text wrap beside the icon; without it the text would run past the edge
 * of the box.
 */
const styles = createStyles({
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space.s,
    marginTop: Space.s,
    padding: Space.m,
    borderRadius: 4,
    backgroundColor: Colors.orangeBackground,
  },
  text: {...Type.body, flexShrink: 1, fontWeight: '700', color: Colors.black},
});
