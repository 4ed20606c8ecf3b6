/*
 * Draws one drug according to the state it is given: nothing, an empty space, a final notice, a
 * locked button, a start button or a running countdown. Pressing a button calls onButtonPress, and
 * the view then waits for a new state from outside, as it keeps none itself. For a child, the
 * ready and running states go to PALSDoseCard instead. The countdown reads the start time and dose
 * count from the answer, and its clock and bar ask for the present time whenever they are read.
 */
import type {ComponentProps} from 'react';
import {StyleSheet, View} from 'react-native';

import {present} from '@/core/present';
import {createStyles, enlarged} from '@/platform/sizes';
import {remainingTimeText, timerSecondsLeft, timerShareLeft} from '@/scenariomodel/code/clocks';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {ClockText} from '@/ui/clocks';
import {Flashing} from '@/ui/Flashing';
import {Icon} from '@/ui/icons/Icon';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useClock} from '@/ui/useClock';

import {testIdOf, type QuestionView} from '../contract';
import {ProgressBar} from '../controls/ProgressBar';
import {drugLook} from './drugLook';
import {PALSDoseCard} from './PALSDoseCard';
import {childDoseHeight} from './places';

/** A drug of a code. A button gives the dose, and then the time until the next dose takes the button's place. */
export const MedTimerQuestion: QuestionView<'medTimer'> = (props) => {
  const {question, answer, state, next, disabled, isPALS, onButtonPress} = props;
  const {ground, text} = drugLook(question, isPALS);
  const {medication, lockedText, maxText} = question;
  // Wrapped so that the touch event isn't passed on as if it were an answer.
  const give = () => onButtonPress();
  // The same height is used for the empty space and for a child's box, so the drugs below don't
  // jump when an awaited one appears.
  const room = {minHeight: enlarged(childDoseHeight(question.id))};
  const box = [styles.box, isPALS && [styles.card, room], {backgroundColor: ground, borderColor: text}];
  const words = [styles.text, {color: text}, disabled && styles.disabledText];
  // Shared by the locked and the ready button, so both give the dose in the same way and look
  // alike when disabled.
  const button = {
    testID: testIdOf(question),
    disabled,
    onPress: give,
    style: [box, disabled && styles.disabled],
  };

  // The order matters. These first four states look the same way for adults and children, so they
  // must be settled before isPALS hands the rest to the card.
  if (state === 'hidden') return null;
  if (state === 'awaited') return <View style={room} />;
  if (state === 'allGiven') {
    return (
      <View testID={testIdOf(question)} style={box}>
        <Text style={[styles.text, styles.long, {color: text}]}>{`${medication}${maxText}`}</Text>
      </View>
    );
  }
  // The lock is only a look and a name: unless disabled, the button still gives the dose when
  // pressed.
  if (state === 'locked') {
    const name = `${lockedText}${medication}`;
    return (
      <Touchable aria-label={name} {...button}>
        <Text style={words}>{name}</Text>
        <Icon name="lock-closed" size={32} color={disabled ? DISABLED_TEXT : text} />
      </Touchable>
    );
  }
  if (isPALS) return <PALSDoseCard {...props} give={give} />;
  if (state === 'ready') {
    // The dose follows the drug's name directly, so its text brings its own space. If next is 2
    // and the drug has a secondDoseText, that text is shown; any other number, or none, shows
    // startText.
    const dose = `${medication}${doseText(question, next)}`;
    const start = <Text style={[words, styles.start]}>START</Text>;
    return (
      <Touchable aria-label={`${dose} START`} {...button}>
        <Text style={[words, styles.dose]}>{dose}</Text>
        {disabled ? start : <Flashing style={styles.flash}>{start}</Flashing>}
      </Touchable>
    );
  }
  // What remains for an adult is the running time. It is a plain View, so the drug can't be given
  // again from here.
  return (
    <View testID={testIdOf(question)} style={box}>
      <TimeToNext question={question} answer={answer} next={next} ground={ground} text={text} />
    </View>
  );
};

/**
 * Takes the question, answer and next dose from the outer view's props, so their types can't drift
 * apart.
 */
interface TimeToNextProps extends Pick<
  ComponentProps<typeof MedTimerQuestion>,
  'question' | 'answer' | 'next'
> {
  ground: string;
  text: string;
}

/** The time since the last dose, as a bar and as text. Shortly before the end it also names the next dose. */
function TimeToNext({question, answer, next, ground, text}: TimeToNextProps) {
  const {warningTime = 0} = question;
  // Without a warningTime the limit is 0, so the highlight waits until no seconds are left.
  const isEnding = useClock(() => timerSecondsLeft(question, answer, present()) <= warningTime);
  // Drops the first character of the dose text, which separates it from the drug's name. A text of
  // " 150 mg" gives ", Next =150 mg".
  const announced = isEnding && question.secondDoseText ? `, Next =${doseText(question, next).slice(1)}` : '';
  return (
    <>
      <ProgressBar
        progress={() => 1 - timerShareLeft(question, answer, present())}
        color={ground}
        style={styles.time}
      />
      <View style={styles.names}>
        <Text style={[styles.text, {color: text}]}>{question.medication}</Text>
        <Text numberOfLines={1} style={[styles.count, {color: text}]}>
          {`Doses: ${answer?.dosageCount}${announced}`}
        </Text>
      </View>
      <ClockText
        read={() => remainingTimeText(answer?.startTime, question.interval, present())}
        testID={testIdOf(question, 'time')}
        style={[styles.left, {color: text}, isEnding && styles.ending]}
      />
    </>
  );
}

/** The second dose of some drugs is smaller. */
const doseText = ({startText = '', secondDoseText}: QuestionDefinition, number = 1): string =>
  (number === 2 && secondDoseText) || startText;

const DISABLED_TEXT = Colors.darkGrey;

/**
 * The bar fills the whole box behind the texts, and overflow hidden cuts it to the rounded
 * corners. It grows as time passes: with three quarters of the interval left, it covers one
 * quarter.
 */
const styles = createStyles({
  box: {
    width: '100%',
    minHeight: 60,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: Space.s,
    paddingHorizontal: Space.m,
    borderRadius: 8,
    overflow: 'hidden',
  },
  card: {borderWidth: 2},
  disabled: {backgroundColor: Colors.dividersLight, borderColor: Colors.dividersLight, opacity: 1},
  text: {...Type.heading, fontSize: Metrics.windowWidth < 380 ? 18 : 20, fontWeight: '700'},
  long: {fontSize: 18},
  // a dose is never cut off: if it doesn't fit beside its drug, it moves below it
  dose: {flexShrink: 1},
  disabledText: {color: DISABLED_TEXT},
  start: {textDecorationLine: 'underline'},
  flash: {padding: Space.xs},
  time: StyleSheet.absoluteFill,
  names: {flexShrink: 1},
  count: {...Type.body, fontVariant: ['tabular-nums']},
  left: {...Type.display, fontSize: 28, lineHeight: 36, paddingHorizontal: Space.xs, borderRadius: 4},
  ending: {color: Colors.yellowHighlight, backgroundColor: Colors.navigationBackground},
});
