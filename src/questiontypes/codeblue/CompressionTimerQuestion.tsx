/*
 * Shows either a button that starts a cycle of compressions or, while the answer is running, a
 * ring that empties with the time left. The press only reports the number of the new cycle; the
 * ring appears once an answer marked as running comes back through the props. Both forms use the
 * same size and styles, which ringOf prepares for an upright and a low window.
 */
import {View} from 'react-native';

import {present} from '@/core/present';
import {Beating} from '@/platform/Beating';
import {createStyles} from '@/platform/sizes';
import {remainingTimeText, timerShareLeft} from '@/scenariomodel/code/clocks';
import {ClockText} from '@/ui/clocks';
import {StartCompressionsIcon} from '@/ui/icons/SvgIcons';
import {Text} from '@/ui/Text';
import {Colors, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useLowWindow} from '@/ui/useLowWindow';

import {testIdOf, type QuestionView} from '../contract';
import {ProgressRing} from '../controls/ProgressRing';
import {compressionRing, lowRing} from './places';

/** The cycle of compressions. A button starts it, and a ring with its time takes the button's place. */
export const CompressionTimerQuestion: QuestionView<'compressionTimer'> = ({
  question,
  answer,
  isSmall = false,
  onButtonPress,
}) => {
  // The count includes the running cycle. Without an answer it is 0, so the button says Cycle 1
  // and reports 1, and the ring for a count of 1 says Cycle 1 too.
  const count = answer?.dosageCount ?? 0;
  // The hook must stay first: if isSmall came before it, a true value would skip the hook, and
  // React needs the same hooks on each render.
  const {size, styles} = useLowWindow() || isSmall ? low : upright;
  // The ring and the clock get functions instead of values, so each reading takes the present time
  // anew.
  if (answer?.running) {
    return (
      <View testID={testIdOf(question)} style={styles.place}>
        <ProgressRing
          size={size}
          width={size / 10}
          color={Colors.orangeBackground}
          backgroundColor={Colors.timerDarkGrey}
          progress={() => timerShareLeft(question, answer, present())}
        >
          <ClockText
            read={() => remainingTimeText(answer.startTime, question.interval, present())}
            testID={testIdOf(question, 'time')}
            numberOfLines={1}
            style={styles.time}
          />
          <Text style={styles.runs}>Compressions</Text>
          <Text style={styles.cycle}>{`Cycle ${count}`}</Text>
        </ProgressRing>
      </View>
    );
  }
  return (
    <Touchable
      aria-label={`Start Compressions, Cycle ${count + 1}`}
      testID={testIdOf(question, 'start')}
      onPress={() => onButtonPress(count + 1)}
      style={styles.place}
    >
      <Beating scale={0.95} duration={1200} style={styles.button}>
        <StartCompressionsIcon />
        <Text style={styles.start}>{'Start\nCompressions'}</Text>
        <Text style={[styles.cycle, styles.onOrange]}>{`Cycle ${count + 1}`}</Text>
      </Beating>
    </Touchable>
  );
};

/**
 * Builds the styles for one diameter, with the texts in proportion to it.
 */
function ringOf(size: number) {
  // The text sizes are meant for a diameter of 200, and a line is 1.25 times as high as its text.
  // A text of 32 stays 32 with a line of 40 there; at a diameter of 150 it becomes 24 with a line
  // of 30.
  const scaled = (text: number) => ({fontSize: (text * size) / 200, lineHeight: (text * size) / 160});
  const styles = createStyles({
    place: {width: size, height: size, alignSelf: 'center', borderRadius: size / 2},
    button: {
      flex: 1,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: size / 2,
      borderWidth: 13,
      borderColor: Colors.darkGrey,
      backgroundColor: '#F19122',
    },
    time: {...Type.display, ...scaled(32), color: Colors.navigationBackground},
    runs: {...scaled(15), fontWeight: '600', color: Colors.navigationBackground},
    start: {...scaled(18), fontWeight: '700', textAlign: 'center', color: Colors.borderColor},
    cycle: {
      ...scaled(16),
      fontWeight: '600',
      fontVariant: ['tabular-nums'],
      color: Colors.navigationBackground,
    },
    onOrange: {color: Colors.borderColor},
  });
  return {size, styles};
}

/**
 * Both sets are made once, so a render only picks one of them.
 */
const upright = ringOf(compressionRing);
const low = ringOf(lowRing);
