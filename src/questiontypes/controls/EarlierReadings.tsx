/*
 * Shows the time of the reading in use as a line that unfolds into a list of all readings. The
 * component is generic: it knows nothing of a reading's fields and gets time, lines, colour and
 * choice from the functions passed in. Its only state is whether the list is open; the choice
 * belongs to the parent, which receives it through `onChoose` and passes it back in `chosen` and
 * `isChosen`.
 */
import {useState} from 'react';
import {View} from 'react-native';

import {formatTime} from '@/core/time';
import {createStyles} from '@/platform/sizes';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {Icon} from '@/ui/icons/Icon';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

import {testIdOf} from '../contract';
import {newestFirst} from '../operations';
import {QUESTION_WIDTH} from './questionWidth';

/** The format for times from the medical record. */
export const EMR_TIME = 'MMM D, YYYY H:mm';

interface EarlierReadingsProps<Reading> {
  question: QuestionDefinition;
  readings: readonly Reading[];
  /** The reading that the answer uses. */
  chosen: Partial<Reading> | null | undefined;
  /** Shown instead of a time if there is no reading: "No Value Selected". */
  placeholder: string;
  /**
   * Takes a partial reading because `chosen` may be incomplete, and may return undefined. It
   * supplies both the times shown and the order of the list.
   */
  timeOf: (reading: Partial<Reading>) => string | undefined;
  /**
   * The lines of one reading are used as React keys, so they must differ from each other. They are
   * also joined after the time in the row's label.
   */
  linesOf: (reading: Reading) => readonly string[];
  /** Whether to show a reading in red. */
  isWorrying: (reading: Reading) => boolean;
  /**
   * Marks rows in the list, while `chosen` only supplies the time in the closed line. The parent
   * has to keep the two in agreement.
   */
  isChosen: (reading: Reading) => boolean;
  onChoose: (reading: Reading) => void;
}

/** The time of the chosen reading. A press lists all readings, newest first, and another one can be chosen. */
export function EarlierReadings<Reading>({
  question,
  readings,
  chosen,
  placeholder,
  timeOf,
  linesOf,
  isWorrying,
  isChosen,
  onChoose,
}: EarlierReadingsProps<Reading>) {
  // Has to stay above the early return, since React needs the same hooks in the same order on each
  // render, even when the readings arrive later.
  const [isOpen, setOpen] = useState(false);
  // Without readings nothing is drawn at all, not even the placeholder. That appears only if there
  // are readings but none is chosen.
  if (!readings.length) return null;
  const shown = chosen ? formatTime(timeOf(chosen), EMR_TIME) : placeholder;
  return (
    <View style={styles.readings}>
      <Touchable
        aria-label={`${question.text}: ${shown}`}
        aria-expanded={isOpen}
        testID={testIdOf(question, 'readings')}
        onPress={() => setOpen(!isOpen)}
        reach="none"
        style={styles.line}
      >
        <Text style={styles.time}>{shown}</Text>
        <Icon name={isOpen ? 'caret-forward' : 'caret-back'} size={16} color={Colors.navigationBackground} />
      </Touchable>
      {isOpen && (
        <View role="radiogroup" aria-label={question.text}>
          <View style={styles.head}>
            <Text style={styles.title}>Time</Text>
            <Text style={styles.title}>Value</Text>
          </View>
          {newestFirst(readings, timeOf).map((reading, place) => {
            const time = formatTime(timeOf(reading), EMR_TIME);
            // Fetched once for each row, because both the label and the visible lines use it.
            const lines = linesOf(reading);
            return (
              <Touchable
                key={place}
                role="radio"
                aria-checked={isChosen(reading)}
                aria-label={[time, ...lines].join(', ')}
                testID={testIdOf(question, `reading-${place}`)}
                onPress={() => {
                  // Closes the list and then hands over the reading instead of its place. The
                  // place counts in the sorted list, so it may not be the index of the same
                  // reading in `readings`.
                  setOpen(false);
                  onChoose(reading);
                }}
                reach="none"
                style={[styles.row, isChosen(reading) && styles.chosen]}
              >
                <Text style={styles.time}>{time}</Text>
                <View>
                  {lines.map((line) => (
                    <Text key={line} style={[styles.value, isWorrying(reading) && styles.worrying]}>
                      {line}
                    </Text>
                  ))}
                </View>
              </Touchable>
            );
          })}
        </View>
      )}
    </View>
  );
}

/**
 * Shared by the closed line, the column heads and the rows. `line` sets its horizontal padding
 * back to 0 after the spread, so its text starts at the edge.
 */
const row = {flexDirection: 'row', alignItems: 'center', gap: Space.s, paddingHorizontal: Space.m} as const;

/**
 * Each row has a transparent border 2 wide, so choosing one only changes the border's colour and
 * doesn't move its content.
 */
const styles = createStyles({
  readings: {width: '100%', maxWidth: QUESTION_WIDTH},
  line: {...row, minHeight: Metrics.touchTarget, paddingHorizontal: 0},
  head: {...row, justifyContent: 'space-between', paddingVertical: Space.xs},
  title: {...Type.note, fontWeight: '600', color: Colors.mediumGrey},
  row: {
    ...row,
    minHeight: Metrics.touchTarget,
    justifyContent: 'space-between',
    borderRadius: 4,
    borderWidth: 2,
    borderColor: Colors.transparent,
  },
  chosen: {borderColor: Colors.lightBlueBackground},
  time: {...Type.note, fontVariant: ['tabular-nums'], color: Colors.navigationBackground},
  value: {...Type.body, fontWeight: '600', textAlign: 'right', color: Colors.navigationBackground},
  worrying: {color: Colors.redBackground},
});
