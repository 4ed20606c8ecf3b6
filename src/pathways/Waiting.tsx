import {StyleSheet, View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {useComesIntoSight} from '@/ui/sight';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

interface WaitingProps {
  /** What the button will say. */
  text: string;
  missing?: string;
  /** Leads to what is missing. */
  onPress: () => void;
}

/** In the place of the button that leads on, until everything is there that it needs. */
export const Waiting = ({text, missing = 'an answer', onPress}: WaitingProps) => (
  <Touchable aria-label={`${text}: still missing is ${missing}`} onPress={onPress} style={styles.button}>
    <Text style={styles.text}>{text.toUpperCase()}</Text>
    <Text numberOfLines={1} style={styles.missing}>
      Missing: {missing}
    </Text>
  </Touchable>
);

/** On the question that somebody wanted to go on without. */
export const MissingMark = () => <View ref={useComesIntoSight()} style={styles.mark} />;

const styles = createStyles({
  mark: {
    ...StyleSheet.absoluteFill,
    left: -4, // on the mark of the next question
    pointerEvents: 'none',
    borderLeftWidth: 4,
    borderLeftColor: Colors.orangeBackground,
  },
  button: {
    height: 54,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: Space.s, // most questions fit
    borderRadius: 4,
    backgroundColor: Colors.lightBlueDisabled,
  },
  text: {...Type.note, fontWeight: '700', letterSpacing: 0.5, color: Colors.navigationBackground},
  missing: {...Type.note, color: Colors.navigationBackground},
});
