import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Colors} from '@/ui/theme';

/** Green for somebody whose phone follows the event right now. Its place stays. */
export const ConnectedDot = ({isConnected}: {isConnected: boolean}) => (
  <View
    testID={isConnected ? 'Connected' : undefined}
    style={[styles.dot, isConnected && styles.connected]}
  />
);

const styles = createStyles({
  dot: {width: 10, height: 10, borderRadius: 5},
  connected: {backgroundColor: Colors.greenAction},
});
