/*
 * Draws a rounded radio tile with a text and its score, and reports a press without any value. The
 * tile doesn't remember being chosen: currentValue comes from outside and counts as false when it
 * isn't given. The label joins text and score, so a screen reader speaks both.
 */
import {createStyles} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

import {testIdOf, type QuestionView} from '../contract';
import {QUESTION_WIDTH} from '../controls/questionWidth';
import {RadioDot} from '../controls/RadioRow';

/** A response of the patient with its score. The screen knows which response of the group is chosen. */
export const NavTileQuestion: QuestionView<'navTile'> = ({question, currentValue = false, onButtonPress}) => (
  <Touchable
    role="radio"
    aria-checked={currentValue}
    aria-label={`${question.text}, ${question.value}`}
    testID={testIdOf(question)}
    onPress={() => onButtonPress()}
    reach="none"
    style={[styles.tile, currentValue && styles.chosen]}
  >
    <RadioDot selected={currentValue} />
    <Text style={styles.text}>{question.text}</Text>
    <Text style={styles.score}>{question.value}</Text>
  </Touchable>
);

/**
 * The radius is half the minimum height, 27 of 54, which makes the ends half circles. Text that
 * wraps can make the tile taller, and the ends then become flatter.
 */
const styles = createStyles({
  tile: {
    width: '100%',
    maxWidth: QUESTION_WIDTH,
    minHeight: 54,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space.m,
    paddingHorizontal: Space.xl,
    paddingVertical: Space.xs,
    borderRadius: 27,
    borderWidth: 2,
    borderColor: Colors.lightBlueBackground,
    backgroundColor: Colors.white,
  },
  chosen: {backgroundColor: Colors.selectedInterventionButton},
  text: {...Type.body, flex: 1, color: Colors.navigationBackground},
  score: {...Type.heading, fontWeight: '700', color: Colors.navigationBackground},
});
