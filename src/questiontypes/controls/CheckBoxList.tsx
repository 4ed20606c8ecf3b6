import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import type {QuestionDefinition, QuestionOption} from '@/scenariomodel/types';
import {Space} from '@/ui/theme';

import {testIdOf} from '../contract';
import {CheckBoxRow, type CheckBoxRowProps} from './CheckBoxRow';

export interface CheckBoxListProps {
  question: QuestionDefinition;
  /** The default is the question's options. Some questions have a second list. */
  options?: readonly QuestionOption[];
  /** The position of the first option, if this list continues another one. */
  from?: number;
  /** The chosen positions. */
  chosen: readonly unknown[] | undefined;
  onPress: (position: number) => void;
  /** Only one of them can be chosen. */
  single?: boolean;
  /** Adds something to an option's row. */
  more?: (option: QuestionOption, position: number) => Partial<CheckBoxRowProps>;
}

/** The options of a question, one below the other. Usually they are in a `ModalList`. */
export const CheckBoxList = ({
  question,
  options = question.options,
  from = 0,
  chosen = [],
  onPress,
  single = false,
  more,
}: CheckBoxListProps) => (
  <View role={single ? 'radiogroup' : 'group'} aria-label={question.text} style={styles.rows}>
    {options?.map((option: QuestionOption | null, place) => {
      const position = from + place;
      return (
        <CheckBoxRow
          key={position}
          role={single ? 'radio' : 'checkbox'}
          checkText={option?.text ?? ''}
          checkState={chosen.includes(position)}
          checkFunction={() => onPress(position)}
          testID={testIdOf(question, position)}
          {...(option && more?.(option, position))}
        />
      );
    })}
  </View>
);

const styles = createStyles({rows: {width: '100%', gap: Space.s}});
