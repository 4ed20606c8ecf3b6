import type {ReactNode} from 'react';
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';

import {testIdOf} from '../contract';
import type {EmrMark} from '../operations';
import {QUESTION_WIDTH} from './questionWidth';
import {wrapping} from './wrapping';

interface EmrRowProps {
  question: QuestionDefinition;
  mark: EmrMark;
  description?: string;
  /** The reading or result that stands beside the answer, one line for each part. */
  values?: readonly (string | number | null | undefined)[];
  /** Shows the values as a warning. */
  isWorrying?: boolean;
  /** The buttons. */
  children?: ReactNode;
}

/** A question that the medical record answers, with its state, text, reading and buttons. */
export const EmrRow = ({question, mark, description, values = [], isWorrying, children}: EmrRowProps) => (
  <View role="group" aria-label={question.text} testID={testIdOf(question)} style={styles.row}>
    <EmrDot mark={mark} />
    <View style={EmrStyles.texts}>
      <View style={EmrStyles.question}>
        <Text style={styles.text}>{wrapping(question.text)}</Text>
        {!!description && <Text style={styles.description}>{wrapping(description)}</Text>}
      </View>
      <View style={EmrStyles.values}>
        {values.map((value, line) => (
          <Text key={line} style={[styles.value, isWorrying && styles.worrying]}>
            {value}
          </Text>
        ))}
      </View>
    </View>
    {children}
  </View>
);

const marks = {grey: Colors.emrGrey, red: Colors.emrRed, green: Colors.emrGreen};

const EmrDot = ({mark}: {mark: EmrMark}) => <View style={[styles.dot, {backgroundColor: marks[mark]}]} />;

/** The question and what the record says are in two columns. If words wouldn't fit, they are one below the other. */
export const EmrStyles = createStyles(
  Metrics.isWide
    ? {
        texts: {flex: 1, flexDirection: 'row', alignItems: 'center', gap: Space.m},
        question: {flex: 1},
        values: {alignItems: 'flex-end'},
      }
    : {texts: {flex: 1}, question: {}, values: {}},
);

const styles = createStyles({
  row: {
    width: '100%',
    maxWidth: QUESTION_WIDTH,
    minHeight: Metrics.touchTarget,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space.s,
  },
  dot: {width: 16, height: 16, borderRadius: 8},
  text: {...Type.body, color: Colors.deepGrey},
  description: {...Type.note, color: Colors.deepGrey},
  // keeps the line free until the value arrives
  value: {
    ...Type.body,
    minHeight: Type.body.lineHeight,
    fontWeight: '600',
    fontVariant: ['tabular-nums'],
    color: Colors.darkGrey,
  },
  worrying: {color: Colors.redBackground},
});
