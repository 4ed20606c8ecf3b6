/*
 * Draws a bordered row with a text, an optional count and an optional arrow, and passes a press on
 * to `onPress`. The count is compared with undefined, so a count of 0 still appears. Colour and
 * weight follow `isAnswered` alone, never the count: the caller has to keep the two in step. It
 * holds no state.
 */
import {createStyles} from '@/platform/sizes';
import {Icon} from '@/ui/icons/Icon';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

import {QUESTION_WIDTH} from './questionWidth';

interface GroupButtonProps {
  /**
   * Also the label for screen readers, where the count follows after a comma: "Drugs" with a count
   * of 2 is read as "Drugs, 2".
   */
  text: string;
  /** Whether something in the group is answered. */
  isAnswered?: boolean;
  /** The total of the group's answers. */
  count?: number;
  /**
   * Only adds the icon. The press works the same without it.
   */
  showsArrow?: boolean;
  onPress: () => void;
  testID: string;
}

/** Opens a group of interventions. */
export const GroupButton = ({text, isAnswered, count, showsArrow, onPress, testID}: GroupButtonProps) => (
  <Touchable
    aria-label={count === undefined ? text : `${text}, ${count}`}
    testID={testID}
    onPress={onPress}
    reach="none"
    style={[styles.button, isAnswered && styles.answered]}
  >
    <Text style={[styles.text, isAnswered && styles.answeredText]}>{text}</Text>
    {count !== undefined && <Text style={styles.count}>{count}</Text>}
    {showsArrow && <Icon name="chevron-forward" size={22} color={Colors.lightBlue} />}
  </Touchable>
);

const styles = createStyles({
  button: {
    width: '100%',
    maxWidth: QUESTION_WIDTH,
    minHeight: 54,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space.m,
    paddingHorizontal: Space.l,
    paddingVertical: Space.s,
    borderRadius: 4,
    borderWidth: 1,
    borderColor: '#88D3E5',
    backgroundColor: Colors.white,
  },
  answered: {backgroundColor: Colors.selectedInterventionButton},
  text: {...Type.body, flex: 1, color: Colors.navigationBackground},
  answeredText: {fontWeight: '700'},
  count: {
    ...Type.heading,
    fontWeight: '700',
    fontVariant: ['tabular-nums'],
    color: Colors.navigationBackground,
  },
});
