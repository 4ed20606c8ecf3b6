/*
 * Draws a question's options as buttons that wrap over several lines, for both single and multiple
 * choice. The `role` only changes what is announced; the rule of how many may be chosen is left to
 * the parent, which answers `isChosen` for each option and updates its own state in `onPress`.
 */
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import type {QuestionDefinition, QuestionOption} from '@/scenariomodel/types';
import {Text} from '@/ui/Text';
import {Card, Colors, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

import {testIdOf} from '../contract';
import {QUESTION_WIDTH} from './questionWidth';

interface ChoiceCardProps {
  question: QuestionDefinition;
  /** Use `radio` if only one option can be chosen. */
  role: 'radio' | 'checkbox';
  /**
   * Is asked about the option itself, while `onPress` reports a position, so a parent that stores
   * positions has to translate between the two.
   */
  isChosen: (option: QuestionOption) => boolean;
  onPress: (position: number) => void;
}

/** A short question in a code, with its options side by side. Chosen ones are filled. */
export const ChoiceCard = ({question, role, isChosen, onPress}: ChoiceCardProps) => (
  <View
    role={role === 'radio' ? 'radiogroup' : 'group'}
    aria-label={question.text}
    testID={testIdOf(question)}
    style={styles.card}
  >
    {!!question.text && <Text style={styles.question}>{question.text}</Text>}
    <View style={styles.options}>
      {question.options?.map((option: QuestionOption | null, position) => {
        // A null option or one without text draws nothing but still uses up its position. With the
        // options A, null and C, the buttons report 0 and 2, which remain valid indexes into
        // `question.options`.
        if (!option?.text) return null;
        const chosen = isChosen(option);
        return (
          <Touchable
            key={position}
            role={role}
            aria-checked={chosen}
            aria-label={option.text}
            testID={testIdOf(question, position)}
            onPress={() => onPress(position)}
            reach="none"
            style={[styles.option, chosen && styles.chosen]}
          >
            <Text style={[styles.text, chosen && styles.chosenText]}>{option.text}</Text>
          </Touchable>
        );
      })}
    </View>
  </View>
);

/**
 * Stands above the styles because they read it while the module loads. It fills chosen options and
 * colours the text of the others.
 */
const CHOSEN = '#217AA9';

/**
 * With a basis of 40%, two options fit on a line and a third would need 120%, so it wraps.
 * `flexGrow` then stretches the options to fill their line.
 */
const styles = createStyles({
  card: {...Card, width: '100%', maxWidth: QUESTION_WIDTH, gap: Space.s, padding: Space.m},
  question: {...Type.body, fontWeight: '600', color: Colors.navyBlue},
  options: {flexDirection: 'row', flexWrap: 'wrap', gap: Space.s},
  option: {
    flexGrow: 1,
    flexBasis: '40%',
    minHeight: 54,
    alignItems: 'center',
    justifyContent: 'center',
    padding: Space.s,
    borderRadius: 4,
    borderWidth: 2,
    borderColor: Colors.lightBlue,
    backgroundColor: Colors.white,
  },
  chosen: {borderColor: CHOSEN, backgroundColor: CHOSEN},
  text: {...Type.body, fontWeight: '600', textAlign: 'center', color: CHOSEN},
  chosenText: {color: Colors.white},
});
