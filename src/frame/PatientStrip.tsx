/** What the patient bars of the pathways are made of: boxes side by side, who the patient is in the first. */
import {useEffect, useLayoutEffect, type ReactNode} from 'react';
import {View} from 'react-native';

import {eachSecond} from '@/core/eachSecond';
import {canReopen, getCurrentScene} from '@/core/navigation';
import {navigate} from '@/core/runtime';
import type {StoreState} from '@/core/store';
import {createStyles} from '@/platform/sizes';
import {Icon, type IconName} from '@/ui/icons/Icon';
import {EditButtonIcon} from '@/ui/icons/SvgIcons';
import {Text} from '@/ui/Text';
import {AtLeftEdge, Colors, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useSelector} from '@/ui/useSelector';

import {medicalRecordNumber} from './patientTexts';

export const PatientStrip = ({children}: {children: ReactNode}) => (
  <View testID="PatientStrip" style={styles.strip}>
    {children}
  </View>
);

/** Clocks go on while their bar is on display; they catch up as soon as it is. */
export function useEachSecond(tick: () => void): void {
  const answers = useSelector(({scenario}) => scenario.answers);
  // one of them may have started a clock, here or on the owner's phone: it never shows that none runs
  useLayoutEffect(() => {
    tick();
  }, [tick, answers]);
  useEffect(() => eachSecond(tick), [tick]);
}

interface BoxProps {
  label: string;
  /** Makes the box a button that says this. */
  hint?: string;
  onPress?: () => unknown;
  /** The least width: room for the longest text that the box can show. So changing texts move nothing beside them. */
  width?: number;
  children: ReactNode;
}

/** Four boxes fit beside each other on a phone of 360 points. On a smaller one the patient gives way, never a clock. */
const Widths = {patient: 109, clock: 80, longLabel: 98, score: 61, outcome: 128} as const;

function Box({hint, onPress, width = Widths.clock, children}: Omit<BoxProps, 'label'>) {
  const style = [styles.box, {flexBasis: width, flexShrink: width === Widths.patient ? 1 : 0}];
  if (!onPress || !hint) return <View style={style}>{children}</View>;
  return (
    <Touchable aria-label={hint} reach="none" onPress={onPress} style={style}>
      {children}
    </Touchable>
  );
}

/** The patient by record number, or by initials and room where there is none. A press leads to the details and back. */
export function PatientDetailsBox({byRecord}: {byRecord: boolean}) {
  const initials = useSelector((state) => state.scenario.initials);
  const room = useSelector((state) => state.scenario.room);
  const record = useSelector(({scenario}) => medicalRecordNumber(scenario.patient));
  const [name, value, below] = byRecord && record ? ['MRN:', record, initials] : ['Patient', initials, room];
  return (
    <Box width={Widths.patient} hint={`${name} ${value} ${below}`} onPress={editPatient}>
      <View style={styles.name}>
        <Text style={styles.patient}>{name}</Text>
        <View style={[styles.row, styles.beside]}>
          <Text numberOfLines={1} style={styles.patient}>
            {value}
          </Text>
          <EditButtonIcon />
        </View>
      </View>
      <Text numberOfLines={1} style={styles.below}>
        {below}
      </Text>
    </Box>
  );
}

function editPatient(): void {
  const here = getCurrentScene();
  if (canReopen(here)) navigate('PatientInfo', {goToPage: here});
}

export type Tone = 'alert' | 'complete' | 'normal';

/** Colour is never the only sign. */
const tones: Record<Tone, {colour: string; icon?: IconName}> = {
  alert: {colour: Colors.redBackground, icon: 'alert-circle'},
  complete: {colour: Colors.greenBackground, icon: 'checkmark-circle'},
  normal: {colour: Colors.navigationBackground},
};

interface ClockBoxProps extends Omit<BoxProps, 'children' | 'width'> {
  time: (state: StoreState) => string;
  tone?: (state: StoreState) => Tone;
}

const alwaysNormal = (): Tone => 'normal';

export function ClockBox({label, time, tone = alwaysNormal, ...press}: ClockBoxProps) {
  const {colour, icon} = tones[useSelector(tone)];
  const mayWarn = tone !== alwaysNormal; // with a symbol beside the label
  const isLong = (mayWarn && label.length > 10) || press.onPress !== undefined;
  // a button hides its texts from a screen reader
  const said = useSelector((state) => press.hint && `${press.hint}, ${time(state)}`);
  return (
    <Box {...press} hint={said} width={isLong ? Widths.longLabel : Widths.clock}>
      <View style={styles.row}>
        {press.onPress && <EditButtonIcon />}
        {icon && <Icon name={icon} size={12} color={colour} />}
        <Text numberOfLines={1} style={[styles.label, {color: colour}]}>
          {label}
        </Text>
      </View>
      <Time read={time} colour={colour} />
    </Box>
  );
}

/** All that a second draws anew. */
function Time({read, colour}: {read: (state: StoreState) => string; colour: string}) {
  return (
    <Text numberOfLines={1} style={[styles.time, {color: colour}]}>
      {useSelector(read)}
    </Text>
  );
}

/** A score, which leads to its questions. */
export function ScoreBox({label, score, onPress}: {label: string; score: string; onPress?: () => unknown}) {
  return (
    <Box width={Widths.score} hint={`${label} ${score}`} onPress={onPress}>
      <Text numberOfLines={1} style={styles.label}>
        {label}
      </Text>
      <Text numberOfLines={1} style={styles.time}>
        {score}
      </Text>
    </Box>
  );
}

const LONG_OUTCOME = 14;

export const OutcomeBox = ({outcome}: {outcome: string}) => (
  <Box width={Widths.outcome}>
    <View style={styles.lastBox}>
      <Text style={styles.label}>Outcome:</Text>
      <Text style={[styles.outcome, outcome.length > LONG_OUTCOME && styles.longOutcome]}>{outcome}</Text>
    </View>
  </Box>
);

const styles = createStyles({
  strip: {
    minHeight: 60,
    flexDirection: 'row',
    alignItems: 'stretch',
    paddingLeft: Space.m,
    backgroundColor: Colors.white,
    borderBottomWidth: 1,
    borderBottomColor: Colors.dividersLight,
  },
  box: {flexGrow: 1, minWidth: 0, justifyContent: 'center', paddingHorizontal: Space.xs},
  row: {flexDirection: 'row', alignItems: 'center', gap: 2},
  /** A long number goes below its name, with the pencil. */
  name: {flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: Space.xs},
  beside: {gap: Space.xs},
  patient: {...Type.label, flexShrink: 1, fontWeight: '700', color: Colors.navigationBackground},
  below: {...Type.label, ...AtLeftEdge, color: Colors.navigationBackground},
  label: {...Type.label, flexShrink: 1, color: Colors.navigationBackground},
  time: {
    fontSize: 15,
    lineHeight: 22,
    fontWeight: '700',
    fontVariant: ['tabular-nums'],
    color: Colors.navigationBackground,
  },
  /** As far from the edge as the patient is from the other. */
  lastBox: {paddingRight: Space.m},
  outcome: {fontSize: 13, lineHeight: 18, fontWeight: '700', color: Colors.redBackground},
  longOutcome: {fontSize: 11, lineHeight: 14},
});
