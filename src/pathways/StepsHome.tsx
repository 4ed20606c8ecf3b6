/*
 * Draws the home screen of a pathway from a table of rows: a line for each step, with its texts
 * and a button that navigates to the step's screen. Until the event has steps, a loading status or
 * a message stands there instead. Progress flows one way, from the store through stateOf into both
 * the mark on the next step and the look of the buttons. Nothing is kept or written here; a row
 * shows what the store and its table entry give.
 */
import type {ReactNode} from 'react';
import {View} from 'react-native';

import {navigate} from '@/core/runtime';
import type {StoreState} from '@/core/store';
import {EventListStatus} from '@/frame/EventListStatus';
import {PathwayScreen} from '@/frame/PathwayScreen';
import {createStyles} from '@/platform/sizes';
import {ListStatus} from '@/scenariomodel/constants';
import {ScenarioKeys, StepButtonState} from '@/scenariomodel/keys';
import {lacksProtocol} from '@/scenariomodel/scenario/protocol';
import type {NavigationTarget} from '@/shell/routes';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useSelector} from '@/ui/useSelector';

import {MarkedRow, NextMark} from './nextMark';

export interface StepRow {
  /** "Step 1"; a step without a number has none. */
  number?: string;
  /**
   * Also the React key of the row and part of the button's label, so it has to be unique within a
   * table.
   */
  name: string;
  /** Stands behind the name, in the colour of warnings. */
  score?(state: StoreState): number;
  /** A component for the line below: a `StepNote`. */
  note?(): ReactNode;
  /** How far the step is, where that isn't what the event has stored. */
  progress?(state: StoreState): number | undefined;
  /** It can't be opened, however far it is. */
  isLocked?(state: StoreState): boolean;
  /** This patient doesn't need it, or not yet: it can be opened, but doesn't stand out as the next step. */
  isOptional?(state: StoreState): boolean;
  /**
   * Replaces the test id that is otherwise built from place and state, and so changes as the step
   * goes on.
   */
  buttonId?: string;
  opens: NavigationTarget;
}

const {LOCKED, OPEN, IN_PROGRESS, COMPLETE} = StepButtonState;

/**
 * The row's own progress wins; only null or undefined falls through to the stored list, so a 0
 * counts. That list is read by place: the rows have to stand in its order, and inserting one
 * shifts the states of those below.
 */
const stateOf = (all: StoreState, {progress}: StepRow, place: number): unknown =>
  progress?.(all) ?? all.scenario.custom[ScenarioKeys.BUTTON_STATE]?.[place];

/** The steps of an event, each with the button that opens it. Some protocols come with the user's record. */
export function StepsHome({rows}: {rows: readonly StepRow[]}) {
  const hasProtocol = useSelector(({scenario}) => scenario.steps.length > 0);
  // Asked only while there are no steps: an event that has its protocol goes on showing it.
  const isUnusable = useSelector((all) => !hasProtocol && lacksProtocol(all, all.scenario.typeId));
  // The first row that is open, unlocked and needed. A step in progress is passed over: for in
  // progress, open, open the result is 1. With no such row it is -1, which equals no place, so
  // nothing is marked.
  const next = useSelector((all) =>
    rows.findIndex(
      (row, place) => stateOf(all, row, place) === OPEN && !row.isLocked?.(all) && !row.isOptional?.(all),
    ),
  );
  return (
    <PathwayScreen name="Steps" backTarget="EventsMain">
      {hasProtocol ? (
        <View>
          {rows.map((row, place) => (
            <Row key={row.name} row={row} place={place} isNext={place === next} />
          ))}
        </View>
      ) : isUnusable ? (
        <Text role="alert" style={styles.unusable}>
          {"Your hospital's protocol can't be used.\nWhat was entered is kept."}
        </Text>
      ) : (
        <EventListStatus count={0} status={ListStatus.STATUS_LOADING} />
      )}
    </PathwayScreen>
  );
}

function Row({row, place, isNext}: {row: StepRow; place: number; isNext: boolean}) {
  const {number, name, note: Note, opens} = row;
  // Undefined hides the score, while 0 points are shown.
  const points = useSelector((all) => row.score?.(all));
  const state = useSelector((all) => stateOf(all, row, place));
  // Either the state or the row's own rule locks it. A completed step that its row locks still
  // says "Completed", but turns grey and takes no press.
  const isLocked = useSelector((all) => state === LOCKED || Boolean(row.isLocked?.(all)));
  return (
    <View style={[styles.row, isNext && NextMark]}>
      <View style={styles.texts}>
        {number && <Text style={styles.number}>{number}</Text>}
        <Text style={styles.name}>
          {name}
          {points !== undefined && ':\u00a0'}
          {points !== undefined && <Text style={styles.score}>{points}</Text>}
        </Text>
        {Note && <Note />}
      </View>
      <StepButton
        name={name}
        testID={row.buttonId ?? `${place + 1}stepbutton${state}`}
        state={state}
        isLocked={isLocked}
        onPress={() => navigate(opens)}
      />
    </View>
  );
}

/** What was found out in a step, or what it waits for. */
export const StepNote = ({text, isWarning}: {text: string; isWarning: boolean}) =>
  text ? <Text style={[styles.note, isWarning && styles.warning]}>{text}</Text> : null;

interface StepButtonProps {
  name: string;
  testID: string;
  state: unknown;
  isLocked: boolean;
  onPress: () => unknown;
}

const looks = new Map<unknown, {text: string; colour: string}>([
  [LOCKED, {text: 'Start', colour: Colors.dividersLight}],
  [OPEN, {text: 'Start', colour: Colors.lightBlueBackground}],
  [IN_PROGRESS, {text: 'Pending', colour: Colors.lightBlueBackground}],
  [COMPLETE, {text: 'Completed', colour: Colors.navigationBackground}],
]);

function StepButton({name, testID, state, isLocked, onPress}: StepButtonProps) {
  // With no state, or one that the table doesn't know, the row stands without a button and can't
  // be opened from here.
  const look = looks.get(state);
  if (!look) return null;
  return (
    <Touchable
      aria-label={`${look.text}: ${name}`}
      testID={testID}
      disabled={isLocked}
      onPress={onPress}
      style={[styles.button, {backgroundColor: isLocked ? Colors.dividersLight : look.colour}]}
    >
      <Text style={[styles.buttonText, isLocked && styles.locked]}>{look.text}</Text>
    </Touchable>
  );
}

const styles = createStyles({
  unusable: {...Type.body, padding: Space.l, textAlign: 'center', color: Colors.navigationBackground},
  row: {
    ...MarkedRow,
    minHeight: 80,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space.m,
    paddingVertical: Space.s,
  },
  texts: {flex: 1, gap: 2},
  number: {...Type.note, color: Colors.mediumGrey},
  name: {
    ...Type.body,
    fontWeight: '600',
    color: Colors.navigationBackground,
  },
  score: {color: Colors.redBackground},
  note: {...Type.note, fontWeight: '700', color: Colors.navigationBackground},
  warning: {color: Colors.redBackground},
  button: {
    width: 120,
    minHeight: Metrics.touchTarget,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 8,
  },
  buttonText: {...Type.onBlue, color: Colors.white},
  locked: {color: Colors.deepGrey},
});
