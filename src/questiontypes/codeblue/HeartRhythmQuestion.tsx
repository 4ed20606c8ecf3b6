/*
 * Offers the rhythms of a question as buttons with a name and, where there is one, a picture.
 * Upright they form one column; sideways they wrap into two columns that use the full width. A
 * press goes through rhythmChosen with the option's position and the current cycle. No rhythm is
 * marked as chosen.
 */
import {Image, View, type StyleProp, type ViewStyle} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {Images, type ImageKey} from '@/ui/images';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useSideways} from '@/ui/useLowWindow';

import {testIdOf, type QuestionView} from '../contract';
import {CodeTitle} from '../controls/CodeTitle';
import {pressed} from '../controls/pressed';
import {QUESTION_WIDTH} from '../controls/questionWidth';
import {rhythmChosen} from '../operations';
import {rowHeight} from './places';

/** The rhythm on the monitor. Each press adds a rhythm to the code's history. */
export const HeartRhythmQuestion: QuestionView<'heartRhythm'> = (props) => {
  const {question, cycle} = props;
  // The cycle goes along with the position, so the operation knows during which cycle the rhythm
  // was seen.
  const choose = pressed(rhythmChosen, props);
  const isSideways = useSideways();
  return (
    <View testID={testIdOf(question)} style={[styles.question, isSideways && styles.wide]}>
      <CodeTitle text={question.text} />
      <View style={[styles.rhythms, isSideways && styles.twoColumns]}>
        {question.options?.map((option, position) => (
          <RhythmOptionButton
            key={position}
            buttonText={option?.text ?? ''}
            buttonImage={option?.image}
            testID={testIdOf(question, position)}
            buttonPress={() => choose({position, cycle})}
            style={isSideways && styles.half}
          />
        ))}
      </View>
    </View>
  );
};

/**
 * Describes one rhythm's button. The caller gives the width through style, since only it knows the
 * number of columns.
 */
interface RhythmOptionButtonProps {
  buttonText: string;
  /** The name of the rhythm's picture. */
  buttonImage?: string;
  buttonPress: () => void;
  testID: string;
  style?: StyleProp<ViewStyle>;
}

/**
 * The picture's name comes from the protocol, so it is looked up among the app's own images first.
 * An unknown name leaves a button with text alone, which works the same.
 */
const RhythmOptionButton = ({
  buttonText,
  buttonImage,
  buttonPress,
  testID,
  style,
}: RhythmOptionButtonProps) => (
  <Touchable aria-label={buttonText} testID={testID} onPress={buttonPress} style={[styles.rhythm, style]}>
    <Text style={styles.text}>{buttonText}</Text>
    {buttonImage && Object.hasOwn(Images, buttonImage) && (
      <Image source={Images[buttonImage as ImageKey]} resizeMode="stretch" style={styles.picture} />
    )}
  </Touchable>
);

/**
 * Two halves of 48% leave room for the gap between them and then grow to fill the row; with an odd
 * number of rhythms, the last one takes a whole row. The picture is 4 lower than the row because
 * the border takes 2 above and 2 below: in a row of 60 it is 56 high.
 */
const styles = createStyles({
  question: {width: '100%', maxWidth: QUESTION_WIDTH, alignSelf: 'center'},
  wide: {maxWidth: '100%'},
  rhythms: {gap: Space.s},
  twoColumns: {flexDirection: 'row', flexWrap: 'wrap'},
  half: {width: '48%', flexGrow: 1},
  rhythm: {
    minHeight: rowHeight,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: Space.s,
    paddingLeft: Space.m,
    borderRadius: 8,
    borderWidth: 2,
    borderColor: Colors.lightBlue,
    backgroundColor: Colors.white,
  },
  // keeps a name on one line; on narrow phones, all pictures shrink equally
  text: {...Type.heading, flex: 1, minWidth: 116, color: Colors.navyBlue},
  picture: {flexShrink: 1, width: 200, height: rowHeight - 4, borderRadius: 6},
});
