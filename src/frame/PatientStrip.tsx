/** What the patient bars of the pathways are made of: boxes side by side, who the patient is in the first. */
import {useEffect, type ReactNode} from 'react';
import {StyleSheet, View} from 'react-native';

import {canReopen, getCurrentScene} from '@/core/navigation';
import {navigate} from '@/core/runtime';
import type {StoreState} from '@/core/store';
import {Icon, type IconName} from '@/ui/icons/Icon';
import {EditButtonIcon} from '@/ui/icons/SvgIcons';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useSelector} from '@/ui/useSelector';

export const PatientStrip = ({children}: {children: ReactNode}) => (
  <View testID="PatientStrip" style={styles.strip}>
    {children}
  </View>
);

/** Clocks go on while their bar is on display; they catch up as soon as it is. */
export function useEachSecond(tick: () => void): void {
  useEffect(() => {
    tick();
    const timer = setInterval(tick, 1000);
    return () => clearInterval(timer);
  }, [tick]);
}

interface BoxProps {
  label: string;
  /** Makes the box a button that says this. */
  hint?: string;
  onPress?: () => unknown;
  wide?: boolean;
  children: ReactNode;
}

function Box({hint, onPress, wide, children}: Omit<BoxProps, 'label'>) {
  const style = [styles.box, wide && styles.wideBox];
  if (!onPress || !hint) return <View style={style}>{children}</View>;
  return (
    <Touchable aria-label={hint} reach="none" onPress={onPress} style={style}>
      {children}
    </Touchable>
  );
}

/** The patient by record number or by initials and room. A press leads to the details and back. */
export function PatientDetailsBox({byRecord}: {byRecord: boolean}) {
  const initials = useSelector((state) => state.scenario.initials);
  const room = useSelector((state) => state.scenario.room);
  const record = useSelector((state) => state.scenario.patient?.emr_patient_id) ?? '';
  const [first, second] = byRecord ? [`MRN: ${record}`, initials] : [`Patient ${initials}`, room];
  return (
    <Box wide hint={`${first} ${second}`.trim()} onPress={editPatient}>
      <View style={styles.row}>
        <Text numberOfLines={1} style={styles.patient}>
          {first}
        </Text>
        <EditButtonIcon />
      </View>
      <Text numberOfLines={1} style={styles.second}>
        {second}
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

interface ClockBoxProps extends Omit<BoxProps, 'children' | 'wide'> {
  time: (state: StoreState) => string;
  tone?: (state: StoreState) => Tone;
}

const alwaysNormal = (): Tone => 'normal';

export function ClockBox({label, time, tone = alwaysNormal, ...press}: ClockBoxProps) {
  const {colour, icon} = tones[useSelector(tone)];
  return (
    <Box {...press}>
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
    <Box hint={`${label} ${score}`} onPress={onPress}>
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
  <Box wide>
    <Text style={styles.label}>Outcome:</Text>
    <Text style={[styles.outcome, outcome.length > LONG_OUTCOME && styles.longOutcome]}>{outcome}</Text>
  </Box>
);

const styles = StyleSheet.create({
  strip: {
    minHeight: 60,
    flexDirection: 'row',
    alignItems: 'stretch',
    paddingHorizontal: Space.s,
    backgroundColor: Colors.white,
    borderBottomWidth: 1,
    borderBottomColor: Colors.dividersLight,
  },
  box: {flex: 1, minWidth: 0, justifyContent: 'center', paddingHorizontal: Space.xs},
  wideBox: {flex: 1.25},
  row: {flexDirection: 'row', alignItems: 'center', gap: Space.xs},
  patient: {...Type.note, flexShrink: 1, fontWeight: '700', color: Colors.navigationBackground},
  second: {...Type.note, color: Colors.navigationBackground},
  label: {...Type.label, flexShrink: 1, color: Colors.navigationBackground},
  time: {...Type.body, fontWeight: '700', fontVariant: ['tabular-nums'], color: Colors.navigationBackground},
  outcome: {...Type.note, fontWeight: '700', color: Colors.redBackground},
  longOutcome: {...Type.label},
});
