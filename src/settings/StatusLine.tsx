import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {StatusText} from '@/ui/StatusText';
import {Space, Type} from '@/ui/theme';

export interface Status {
  text: string;
  isGood?: boolean;
}

/** Under the title of a form: what became of it. */
export const StatusLine = ({status}: {status?: Status}) => (
  <View role="alert" style={styles.place}>
    {status && <StatusText isGood={status.isGood}>{status.text}</StatusText>}
  </View>
);

// there before the text, so that no field moves under a finger
const styles = createStyles({
  place: {minHeight: 2 * Type.body.lineHeight, justifyContent: 'center', marginVertical: -Space.s},
});
