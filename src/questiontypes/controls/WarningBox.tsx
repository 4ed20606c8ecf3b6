import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';

/** Says what an answer means for the patient. Protocols may leave it out. */
export const WarningBox = ({text}: {text: string | undefined}) =>
  !!text && (
    <View role="alert" style={styles.box}>
      <Text style={styles.text}>{text}</Text>
    </View>
  );

const styles = createStyles({
  box: {marginTop: Space.s, padding: Space.m, borderRadius: 4, backgroundColor: Colors.redBackground},
  text: {...Type.body, fontWeight: '700', color: Colors.white},
});
