/*
 * Lays out a question's control and its score side by side. The control is passed in as children
 * and takes all the width that the circle leaves. The score is only shown here, so the caller
 * works it out.
 */
import type {ReactNode} from 'react';
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {Colors, Space} from '@/ui/theme';

import {testIdOf} from '../contract';
import {CheckCircle} from './CheckCircle';
import {QUESTION_WIDTH} from './questionWidth';

interface ScoredBoxProps {
  /**
   * A score of 0 gives a checked circle with "0", and null an unchecked one without text. A test
   * for truth would mix the two up.
   */
  question: QuestionDefinition;
  /** Null while there is no answer, because 0 is a score. */
  score: number | null;
  children: ReactNode;
}

/** A question with the score of its answer beside it. */
export const ScoredBox = ({question, score, children}: ScoredBoxProps) => (
  <View testID={testIdOf(question)} style={styles.question}>
    <View style={styles.choice}>{children}</View>
    <CheckCircle text={score === null ? '' : String(score)} checked={score !== null} size={40} />
  </View>
);

const styles = createStyles({
  question: {
    width: '100%',
    maxWidth: QUESTION_WIDTH,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space.m,
    padding: Space.m,
    borderRadius: 4,
    borderWidth: 1,
    borderColor: Colors.dividersLight,
    backgroundColor: Colors.white,
  },
  choice: {flex: 1},
});
