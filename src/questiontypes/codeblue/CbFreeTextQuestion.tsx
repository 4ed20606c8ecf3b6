/*
 * Draws one row of a list of drugs and measurements in one of three forms. Without a dose, the
 * name, the last entries and the field share a line that may wrap. With a dose, the field stands
 * below the name, followed by the recommended dose and its parts, and a button opens more advice
 * if there is some. A pupil's note gets a text field of its own. TypedValue handles the typing in
 * the first two forms, and PupilNote reports through onButtonPress.
 */
import {View, type StyleProp, type TextStyle} from 'react-native';

import {showDialog} from '@/platform/dialogs';
import {createStyles} from '@/platform/sizes';
import {Questions} from '@/scenariomodel/keys';
import {InfoIcon} from '@/ui/icons/SvgIcons';
import {Text} from '@/ui/Text';
import {Card, Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

import {testIdOf, type QuestionView} from '../contract';
import {KeptText} from '../controls/KeptText';
import {QUESTION_WIDTH} from '../controls/questionWidth';
import {doseAdvice, pupilNote} from '../operations';
import {TypedValue} from './TypedValue';

/**
 * A value that can be entered repeatedly, such as a dose or a measurement. The last one stays beside the field, so that
 * nobody enters it again. For a child, the recommended dose is shown beside the drug.
 */
export const CbFreeTextQuestion: QuestionView<'cbFreeText'> = ({dose, last = [], ...props}) => {
  // The dose and the last entries are taken out of props, so TypedValue and PupilNote don't
  // receive them.
  const {question} = props;
  // A unit longer than six characters widens the field of a measurement from 168 to 240, while a
  // unit such as mmHg, with four, keeps it aligned with the fields above and below.
  const {text = '', unit = '', medcolor = Colors.navyBlue} = question;
  if (question.id === Questions.PUPIL_NOTE && !dose) return <PupilNote {...props} />;
  const label = <Text style={[styles.label, {color: medcolor}]}>{text}</Text>;
  if (!dose) {
    return (
      <View testID={testIdOf(question)} style={[styles.card, styles.line, styles.wrapping]}>
        <View style={styles.name}>
          {label}
          <Pieces texts={last} style={styles.last} />
        </View>
        <View style={[styles.value, unit.length > 6 && styles.longUnit]}>
          <TypedValue {...props} />
        </View>
      </View>
    );
  }
  const {calcResult, dosage, concentration} = dose;
  // The result may be one text or a list; flat makes both a list. A missing result joins to an
  // empty text, and then no recommendation is shown.
  const recommended = [calcResult].flat().join(' ');
  // Splits at the space after a comma and keeps the comma with the text before it: "Rec: 5 mg, 0.5
  // ml" becomes "Rec: 5 mg," and "0.5 ml", and a line can break only between such pieces if each
  // fits.
  const doses = recommended ? `Rec: ${recommended}`.split(/(?<=,)\s+/) : [];
  // Leaves out a missing dosage or concentration, so that the divider stands only between two
  // parts that exist.
  const parts = [dosage && `Dose: ${dosage}`, concentration && `Con: ${concentration}`].filter(Boolean);
  return (
    <View testID={testIdOf(question)} style={styles.card}>
      <View style={styles.line}>
        {label}
        <Pieces texts={last} style={styles.last} />
        {!!dose.moreInfo && (
          <Touchable
            aria-label={`More about ${text}`}
            testID={testIdOf(question, 'info')}
            onPress={() => showDialog(text, doseAdvice(question, dose), [{text: 'Close'}])}
            style={styles.info}
          >
            <InfoIcon width={22} height={22} />
          </Touchable>
        )}
      </View>
      <TypedValue {...props} />
      <Pieces texts={doses} style={styles.recommended} />
      <Pieces texts={parts} style={styles.part} divider=" | " />
    </View>
  );
};

/**
 * The divider follows each text except the last. An empty list draws nothing, not even an empty
 * row.
 */
interface PiecesProps {
  texts: readonly string[];
  divider?: string;
  style: StyleProp<TextStyle>;
}

/** Wraps a text so that an amount stays with its name, and the millilitres with their dose. */
const Pieces = ({texts, divider = ' ', style}: PiecesProps) =>
  texts.length > 0 && (
    <View style={styles.pieces}>
      {texts.map((text, place) => (
        <Text key={text} style={style}>
          {text}
          {place < texts.length - 1 && divider}
        </Text>
      ))}
    </View>
  );

/** A note on a pupil. The screen stores it with the pupil. */
const PupilNote: QuestionView<'cbFreeText'> = ({question, answer, group, onButtonPress}) => (
  <View style={styles.card}>
    <Text style={styles.label}>{question.text}</Text>
    <KeptText
      label={question.text ?? ''}
      testID={testIdOf(question)}
      place={`${testIdOf(question)} ${group}`}
      start={pupilNote(answer)}
      onEnter={(value) => onButtonPress({id: question.id, value})}
    />
  </View>
);

/**
 * The info button's negative margin takes back the card's padding on the right, so its touch area
 * is wide without moving the icon far inwards.
 */
const styles = createStyles({
  card: {
    ...Card,
    width: '100%',
    maxWidth: QUESTION_WIDTH,
    gap: Space.xs,
    paddingHorizontal: Space.m,
    paddingVertical: Space.s,
  },
  line: {flexDirection: 'row', alignItems: 'center', columnGap: Space.s},
  /** A long name gets its own line. */
  wrapping: {flexWrap: 'wrap'},
  name: {flexGrow: 1, flexShrink: 1},
  last: {...Type.note, fontVariant: ['tabular-nums'], color: Colors.mediumGrey},
  label: {...Type.body, flexGrow: 1, flexShrink: 1, fontWeight: '600', color: Colors.navyBlue},
  // aligns all fields of a list
  value: {width: 168, marginLeft: 'auto'},
  longUnit: {width: 240},
  info: {
    marginRight: -Space.m,
    width: Metrics.touchTarget,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
  },
  recommended: {...Type.body, fontWeight: '700', color: Colors.lightBlue},
  pieces: {flexDirection: 'row', flexWrap: 'wrap'},
  part: {...Type.note, color: Colors.mediumGrey},
});
