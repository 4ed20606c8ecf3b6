/*
 * Draws `texts` as equal segments of one bar and identifies each by its position, which is
 * compared with `chosen` for the fill and handed to `onChoose` on a press. The bar keeps no state,
 * so a new choice shows only after the parent passes it back.
 */
import {View, type StyleProp, type ViewStyle} from 'react-native';

import {createStyles} from '@/platform/sizes';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

import {testIdOf} from '../contract';

interface ChoiceBarProps {
  /**
   * Supplies the default label and the test IDs. The segments come from `texts`, not from the
   * question's own options.
   */
  question: QuestionDefinition;
  /** What the bar chooses. The default is the question's text. */
  label?: string;
  /**
   * Each text is also the React key of its segment, so the texts of one bar must differ.
   */
  texts: readonly string[];
  /** The position of the chosen option. */
  chosen: number | null;
  /**
   * Also runs for the segment that is already chosen, so the parent decides what a second press
   * means.
   */
  onChoose: (position: number) => void;
  style?: StyleProp<ViewStyle>;
}

/** A few short options in one bar. The chosen one is filled. */
export const ChoiceBar = ({
  question,
  label = question.text,
  texts,
  chosen,
  onChoose,
  style,
}: ChoiceBarProps) => (
  <View role="radiogroup" aria-label={label} style={[styles.bar, style]}>
    {texts.map((text, position) => (
      <Touchable
        key={text}
        role="radio"
        aria-checked={chosen === position}
        aria-label={text}
        testID={testIdOf(question, position)}
        onPress={() => onChoose(position)}
        reach="none"
        keepsFocus
        style={[styles.choice, position > 0 && styles.next, chosen === position && styles.chosen]}
      >
        <Text style={[styles.text, chosen === position && styles.chosenText]}>{text}</Text>
      </Touchable>
    ))}
  </View>
);

/**
 * `overflow: 'hidden'` clips the square segments to the bar's rounded corners. `next` draws a
 * divider on the left of each segment but the first, so three options get two dividers.
 */
const styles = createStyles({
  bar: {
    flexDirection: 'row',
    overflow: 'hidden',
    borderRadius: 4,
    borderWidth: 1,
    borderColor: Colors.navigationBackground,
    backgroundColor: Colors.white,
  },
  choice: {
    flex: 1,
    minWidth: Metrics.touchTarget,
    minHeight: Metrics.touchTarget,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: Space.xs,
  },
  next: {borderLeftWidth: 1, borderColor: Colors.navigationBackground},
  chosen: {backgroundColor: Colors.navigationBackground},
  text: {...Type.body, fontWeight: '600', color: Colors.navigationBackground},
  chosenText: {color: Colors.white},
});
