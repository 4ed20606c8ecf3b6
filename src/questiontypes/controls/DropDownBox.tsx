import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {Icon} from '@/ui/icons/Icon';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

import {testIdOf} from '../contract';
import {OptionFrame} from './OptionFrame';
import {QUESTION_WIDTH} from './questionWidth';

export interface DropDownBoxProps {
  question: QuestionDefinition;
  /** Shown above the box. The default is the question's text. */
  title?: string;
  /** The text of the choice. */
  text: string | null | undefined;
  /** Shown if nothing is chosen. */
  placeholder?: string;
  /** Cuts off a long text instead of adding a second line. */
  oneLine?: boolean;
  onPress: () => void;
}

/**
 * A title with the current choice below it. A press on either opens the list. The box always has room for two lines.
 */
export function DropDownBox({
  question,
  title = question.text ?? '',
  text,
  placeholder = 'Not Selected',
  oneLine = false,
  onPress,
}: DropDownBoxProps) {
  return (
    <Touchable
      aria-label={`${title}: ${text || placeholder}`}
      testID={testIdOf(question, 'list')}
      onPress={onPress}
      reach="none"
      style={styles.field}
    >
      <Text style={styles.title}>{title}</Text>
      <View style={[styles.box, !!text && styles.chosenBox]}>
        <Text numberOfLines={oneLine ? 1 : undefined} style={[styles.text, !!text && styles.chosen]}>
          {text || placeholder}
        </Text>
        <Icon name="chevron-down" size={20} color={Colors.navigationBackground} />
      </View>
    </Touchable>
  );
}

const styles = createStyles({
  field: {width: '100%', maxWidth: QUESTION_WIDTH, gap: Space.xs},
  title: {...Type.body, color: Colors.navigationBackground},
  box: {...OptionFrame, minHeight: 58, gap: Space.s, paddingVertical: Space.xs},
  chosenBox: {borderColor: Colors.navigationBackground},
  text: {...Type.body, flex: 1, color: Colors.navigationBackground},
  chosen: {fontWeight: '600', color: Colors.lightBlueBackground},
});
