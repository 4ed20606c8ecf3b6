/*
 * Lets the user pick a time from scrolling columns of day, hour and minute. `TimePicker` holds the
 * one chosen `time`; each `Column` shows its part of it and reports a tapped value, which
 * `changed` turns into the next time, given the latest one allowed. The columns then scroll to the
 * new values. Nothing leaves the picker until "Confirm" passes `time` on.
 */
import {useEffect, useRef, useState} from 'react';
import {FlatList, View} from 'react-native';

import {formatTime, wholeMinute} from '@/core/time';
import {createStyles, enlarged, useWindow} from '@/platform/sizes';

import {DialogButtons} from './DialogButtons';
import {changed, dayAt, DAYS_BACK, daysBack, notAfter} from './pickerTimes';
import {Text} from './Text';
import {Colors, Space, Type} from './theme';
import {Touchable} from './Touchable';
import {useLowWindow} from './useLowWindow';

interface TimePickerProps {
  start: Date;
  latest: Date;
  onConfirm: (time: Date) => void;
  onCancel: () => void;
}

/**
 * Each value equals its index, and day 0 is the day of `latest`. The hours and minutes are cut
 * from the same list, so `DAYS_BACK` must be at least 60 for the minutes to be complete.
 */
const days = Array.from({length: DAYS_BACK}, (_, index) => index);
const hours = days.slice(0, 24);
const minutes = days.slice(0, 60);
const twoDigits = (value: number) => String(value).padStart(2, '0');

/** Three columns to tap in: day, hour and minute. Times after the latest one can't be chosen. */
export function TimePicker({start, latest: now, onConfirm, onCancel}: TimePickerProps) {
  const latest = wholeMinute(now);
  // `start` is read only on the first render; a later change of the prop doesn't move the choice.
  // It goes through `wholeMinute` like `latest`, so that both are compared in the same form.
  const [time, setTime] = useState(() => notAfter(wholeMinute(start), latest));
  const {height} = useWindow();
  const isLow = useLowWindow();
  // Between 3 and 5 rows, from the height left beside the other contents. A height of 480 in the
  // stacked layout gives (480 - 260) / 52 = 4.2, so 4 rows; 700 gives 8, which is held to 5.
  const rows = Math.min(5, Math.max(3, Math.floor((height - (isLow ? 136 : 260)) / ROW)));
  // A tap passes one part and the rest comes from `time`. The result need not have the requested
  // value, so the hour and minute columns try each value with `changed` first and offer it only if
  // it comes back unchanged.
  const change = (part: {back?: number; hour?: number; minute?: number}) =>
    setTime(changed(time, latest, part));

  return (
    <View style={isLow ? styles.sideBySide : styles.stacked}>
      <View style={[styles.columns, isLow && styles.beside]}>
        <Column
          name="Day"
          rows={rows}
          values={days}
          chosen={daysBack(time, latest)}
          text={(back) => dayText(back, latest)}
          onChoose={(back) => change({back})}
          wide
        />
        <Column
          name="Hour"
          rows={rows}
          values={hours}
          chosen={time.getHours()}
          text={twoDigits}
          isOffered={(hour) => changed(time, latest, {hour}).getHours() === hour}
          onChoose={(hour) => change({hour})}
        />
        <Column
          name="Minute"
          rows={rows}
          values={minutes}
          chosen={time.getMinutes()}
          text={twoDigits}
          isOffered={(minute) => changed(time, latest, {minute}).getMinutes() === minute}
          onChoose={(minute) => change({minute})}
        />
      </View>
      <View style={[styles.answer, isLow && styles.beside]}>
        <Text style={styles.chosen} testID="chosenTime" aria-live="polite">
          {formatTime(time, isLow ? 'ddd, MMM D, YYYY\nHH:mm' : 'ddd, MMM D, YYYY  HH:mm')}
        </Text>
        <DialogButtons
          buttons={[
            {text: 'Cancel', style: 'cancel', onPress: onCancel},
            {text: 'Confirm', onPress: () => onConfirm(time)},
          ]}
        />
      </View>
    </View>
  );
}

/**
 * The year appears only where it differs from that of `latest`, and then replaces the weekday.
 * With a latest day of January 3, 2025, one day back reads "Thu, Jan 2" and five days back "Dec
 * 29, 2024".
 */
function dayText(back: number, latest: Date): string {
  const day = dayAt(back, latest);
  if (day.getFullYear() !== latest.getFullYear()) return formatTime(day, 'MMM D, YYYY');
  return formatTime(day, 'ddd, MMM D');
}

interface ColumnProps {
  name: string;
  /** How many rows are visible at once. */
  rows: number;
  /**
   * Must count up from 0 without gaps, because `Column` uses the chosen value as a row index when
   * it scrolls.
   */
  values: number[];
  chosen: number;
  text: (value: number) => string;
  /** Whether the value can be chosen: not if its time is still to come, or left out when clocks are set forward. */
  isOffered?: (value: number) => boolean;
  onChoose: (value: number) => void;
  wide?: boolean;
}

function Column({name, rows, values, chosen, text, isOffered = () => true, onChoose, wide}: ColumnProps) {
  const list = useRef<FlatList<number>>(null);
  const shown = useRef(false);
  // The first visible row, chosen so that the selected one is near the middle. With 5 rows and 10
  // chosen it is 10 - 2 = 8; with 1 chosen it would be -1 and is held to 0.
  const first = Math.max(0, chosen - Math.floor((rows - 1) / 2));
  // The first run jumps to the place without animation, and later runs glide there. It also runs
  // when a new number of rows changes `first`.
  useEffect(() => {
    list.current?.scrollToOffset({offset: first * DRAWN_ROW, animated: shown.current});
    shown.current = true;
  }, [first]);

  return (
    <View role="radiogroup" aria-label={name} style={wide ? styles.wide : styles.narrow}>
      <Text style={styles.name}>{name}</Text>
      <FlatList
        ref={list}
        style={[styles.list, {height: rows * DRAWN_ROW}]}
        data={values}
        extraData={isOffered}
        keyExtractor={String}
        getItemLayout={(_, index) => ({length: DRAWN_ROW, offset: DRAWN_ROW * index, index})}
        initialScrollIndex={first}
        initialNumToRender={8}
        showsVerticalScrollIndicator={false}
        renderItem={({item}) => (
          <Touchable
            role="radio"
            aria-label={`${name} ${text(item)}`}
            aria-checked={item === chosen}
            disabled={!isOffered(item)}
            // Tab skips most of the long list. Only the neighbours of the chosen value can be reached, and pressing one
            // makes the next one reachable.
            tabIndex={Math.abs(item - chosen) <= 1 ? 0 : -1}
            onPress={() => onChoose(item)}
            style={[styles.row, item === chosen && styles.chosenRow]}
          >
            <Text
              style={[
                styles.value,
                item === chosen && styles.chosenValue,
                !isOffered(item) && styles.unavailable,
              ]}
            >
              {text(item)}
            </Text>
          </Touchable>
        )}
      />
    </View>
  );
}

/**
 * The plain height goes into `createStyles` and the row count. Offsets and the list height are set
 * outside of it and need the enlarged one. Both must describe the same row, or the list scrolls to
 * the wrong place.
 */
const ROW = 52;
const DRAWN_ROW = enlarged(ROW);

const styles = createStyles({
  chosen: {...Type.heading, color: Colors.blueBase, textAlign: 'center'},
  stacked: {gap: Space.l},
  sideBySide: {flexDirection: 'row', alignItems: 'center', gap: Space.xl},
  beside: {flex: 1},
  answer: {gap: Space.l},
  columns: {flexDirection: 'row', gap: Space.s},
  wide: {flex: 2.6},
  narrow: {flex: 1},
  name: {...Type.note, color: Colors.deepGrey, textAlign: 'center', marginBottom: Space.xs},
  list: {
    flexGrow: 0,
    borderRadius: 8,
    borderWidth: 1,
    borderColor: Colors.dividersLight,
  },
  row: {height: ROW, alignItems: 'center', justifyContent: 'center', borderRadius: 8},
  chosenRow: {backgroundColor: Colors.blueBase},
  value: {...Type.heading, fontWeight: '400', color: Colors.black},
  chosenValue: {color: Colors.white, fontWeight: '700'},
  unavailable: {color: Colors.dividersLight},
});
