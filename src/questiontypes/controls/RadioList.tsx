import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {Space} from '@/ui/theme';

import {testIdOf} from '../contract';
import {optionAt} from '../operations';
import {QUESTION_WIDTH} from './questionWidth';
import {RadioRow} from './RadioRow';

export interface RadioListProps {
  question: QuestionDefinition;
  /** The default is the texts of the question's options. */
  texts?: readonly string[];
  /** The position of the chosen one. */
  chosen: unknown;
  onChoose: (position: number) => void;
  /** The default is the question's own. A list that is only a part of the question needs another one. */
  testID?: string;
}

/** One choice from a few options that are all visible. */
export const RadioList = ({
  question,
  texts = question.options?.map((_, position) => optionAt(question.options, position)?.text ?? ''),
  chosen,
  onChoose,
  testID = testIdOf(question),
}: RadioListProps) => (
  <View role="radiogroup" aria-label={question.text} testID={testID} style={styles.options}>
    {texts?.map((text, position) => (
      <RadioRow
        key={position}
        text={text}
        testID={testIdOf(question, position)}
        selected={chosen === position}
        onPress={() => onChoose(position)}
      />
    ))}
  </View>
);

const styles = createStyles({options: {width: '100%', maxWidth: QUESTION_WIDTH, gap: Space.s}});
