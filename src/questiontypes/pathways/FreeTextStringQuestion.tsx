/*
 * Asks for one name of a list, where each name is a question of its own. The first one also
 * carries the heading. The entered text is reported through onButtonPress.
 */
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';

import {testIdOf, type QuestionView} from '../contract';
import {KeptText} from '../controls/KeptText';
import {QUESTION_WIDTH} from '../controls/questionWidth';

/** A list of names. The next field appears when the one before has a name. */
export const FreeTextStringQuestion: QuestionView<'freeTextString'> = ({
  question,
  answer,
  onButtonPress,
  doShowSelf = question.doShowSelf,
}) => {
  const {firstOne} = question;
  const name = answer?.answer || '';
  // A later field stays hidden until doShowSelf is set, but one that holds a name is shown
  // regardless, so that a stored name can't disappear from view.
  if (!firstOne && !doShowSelf && !name) return null;
  return (
    <View style={styles.question}>
      {firstOne && <Text style={styles.text}>{question.text}</Text>}
      <KeptText
        label={question.text ?? ''}
        testID={testIdOf(question)}
        place={testIdOf(question)}
        start={name}
        onEnter={(text) => onButtonPress(text)}
        placeholder="Name"
        maxLength={undefined}
      />
    </View>
  );
};

const styles = createStyles({
  question: {width: '100%', maxWidth: QUESTION_WIDTH, gap: Space.xs},
  text: {...Type.body, color: Colors.mediumGrey},
});
