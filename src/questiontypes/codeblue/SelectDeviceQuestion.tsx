/*
 * Lets the user choose the device, tick a charge made in advance and start the analysis. Before
 * the analysis, the whole card is shown, and "Analyze Now" sends the device together with the time
 * of the charge. Afterwards only the charge box remains, and only while the cycle is ending. The
 * tick is kept by useCharge and passed to onPreCharge at each press, so that the outside knows of
 * it too.
 */
import {useState} from 'react';
import {View} from 'react-native';

import {present} from '@/core/present';
import {createStyles} from '@/platform/sizes';
import {Button} from '@/ui/Button';
import {Flashing} from '@/ui/Flashing';
import {asGroupTitle} from '@/ui/headings';
import {Text} from '@/ui/Text';
import {Card, Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {trans} from '@/ui/translations';

import {testIdOf, type QuestionView} from '../contract';
import {CheckCircle} from '../controls/CheckCircle';
import {pressed} from '../controls/pressed';
import {analysisStarted, chargedInAdvance, chosenDevice, deviceChosen} from '../operations';

/** Asks which device is at the patient, and starts its analysis. */
export const SelectDeviceQuestion: QuestionView<'selectDevice'> = (props) => {
  const {question, answer, disabled, analysed, cycle, preCharged, isLow, onPreCharge, onButtonPress} = props;
  // A device counts as chosen on screen only after a press in this view. chosenDevice may already
  // name one, but it isn't highlighted and "Analyze Now" stays disabled until the user confirms it
  // by pressing.
  const [isPressed, setPressed] = useState(false);
  const charge = useCharge(preCharged, cycle === 'resting');
  const device = chosenDevice(question, answer);

  const report = pressed(chargedInAdvance, props);
  const toggleCharge = () => {
    // toggle returns the new value because charge.isOn still holds the old one until the next
    // render.
    const isCharged = charge.toggle();
    onPreCharge(isCharged);
    // Before the analysis, the charge travels with the analysis itself, so a separate report is
    // needed only afterwards.
    if (analysed) report(isCharged);
  };
  const chargeText = (
    <Text style={[styles.chargeText, isLow && styles.lowText]}>{question.preChargeDefib?.text}</Text>
  );
  // Stays undefined for a question without preChargeDefib, so no box is drawn in either place. The
  // label flashes only while the box isn't ticked.
  const box = question.preChargeDefib && (
    <Touchable
      role="checkbox"
      aria-checked={charge.isOn || preCharged}
      aria-label={question.preChargeDefib.text}
      testID={testIdOf(question, 'charge')}
      disabled={disabled}
      onPress={toggleCharge}
      reach="none"
      style={[styles.charge, isLow && styles.half]}
    >
      <CheckCircle checked={charge.isOn || preCharged} imageSize={28} opaqueImage />
      {charge.isOn || preCharged ? (
        chargeText
      ) : (
        <Flashing delay={2000} ground={Colors.yellowHighlight} style={styles.chargeLabel}>
          {chargeText}
        </Flashing>
      )}
    </Touchable>
  );
  // Must stand below the hooks, since React needs them called in the same order at every render.
  if (analysed) return cycle === 'ending' ? box : null;

  const analyze = () => {
    // The charge time is null if the box isn't ticked. When no value comes back, nothing is sent
    // and the card stays as it is.
    const value = analysisStarted(question, answer, {charged: charge.time}, present());
    if (value) onButtonPress(value, {isAnalyzeNow: true});
  };
  const choose = pressed(deviceChosen, props);
  return (
    <View
      testID={testIdOf(question)}
      style={[styles.card, isLow && styles.lowCard, disabled && styles.disabled]}
    >
      {!isLow && (
        <Text {...asGroupTitle} style={styles.title}>
          {trans('deviceAtt')}
        </Text>
      )}
      <View role="radiogroup" aria-label={trans('deviceAtt')} style={styles.devices}>
        {question.options?.map((option, position) => (
          <DeviceButton
            key={position}
            text={option?.text ?? ''}
            testID={testIdOf(question, position)}
            isChosen={isPressed && position === device}
            disabled={disabled}
            onPress={() => {
              // Remembers the press even if the device is the one already named by the answer, as
              // this is what enables "Analyze Now".
              setPressed(true);
              choose(position);
            }}
          />
        ))}
      </View>
      {question.options?.[device]?.showAnalyze && (
        <View style={isLow ? styles.row : styles.column}>
          {box}
          <Button
            text="Analyze Now"
            testID={testIdOf(question, 'analyze')}
            disabled={disabled || !isPressed}
            onPress={analyze}
            style={isLow && styles.half}
          />
        </View>
      )}
    </View>
  );
};

/**
 * The box for a charge in advance, with the time when it was ticked. The tick disappears when the cycle ends, but the
 * code remembers the charge.
 */
function useCharge(initial: boolean, isCycleOver: boolean) {
  // A charge known from before has no time of its own, so it is kept as null within the tick. A
  // null tick, by contrast, means no charge. The initial value counts only when the view mounts.
  const [tick, setTick] = useState<{time: Date | null} | null>(initial ? {time: null} : null);
  const [wasOver, setWasOver] = useState(isCycleOver);
  // Compares with the last render, so the tick is cleared once, on entering the resting phase, and
  // not on leaving it. Setting state during render makes React render again before showing the old
  // tick. Updating wasOver first is what ends the repetition.
  if (wasOver !== isCycleOver) {
    setWasOver(isCycleOver);
    if (isCycleOver) setTick(null);
  }
  // For a tick without a time, the moment of reading is used. With no tick, the time stays null.
  return {
    isOn: tick !== null,
    time: tick && (tick.time ?? present()),
    toggle: () => {
      setTick(tick ? null : {time: present()});
      return !tick;
    },
  };
}

interface DeviceButtonProps {
  text: string;
  isChosen: boolean;
  disabled: boolean;
  onPress: () => void;
  testID: string;
}

/**
 * Splits a note in brackets from the name to show it smaller on a second line: "AED (automatic)"
 * gives "AED" and "(automatic)". Without brackets there is no match, and the whole text becomes
 * the name. The label for screen readers keeps the full text.
 */
function DeviceButton({text, isChosen, disabled, onPress, testID}: DeviceButtonProps) {
  const [, name = text, note] = /^([^(]*)(\([^)]*\))/.exec(text) ?? [];
  return (
    <Touchable
      role="radio"
      aria-checked={isChosen}
      aria-label={text}
      testID={testID}
      disabled={disabled}
      onPress={onPress}
      reach="none"
      style={[styles.device, isChosen && styles.chosen]}
    >
      <Text style={[styles.deviceText, isChosen && styles.chosenText]}>{name.trim()}</Text>
      {note && <Text style={[styles.deviceNote, isChosen && styles.chosenText]}>{note}</Text>}
    </Touchable>
  );
}

/**
 * On a low screen, the title is left out, the minimum height is dropped, and the charge box shares
 * a row with the button, each taking half.
 */
const styles = createStyles({
  card: {
    ...Card,
    width: '100%',
    minHeight: 230,
    justifyContent: 'space-between',
    gap: Space.s,
    padding: Space.m,
  },
  lowCard: {minHeight: 0, gap: Space.xs, paddingVertical: Space.s},
  disabled: {opacity: 0.4},
  title: {...Type.heading, textAlign: 'center', color: Colors.navigationBackground},
  devices: {flexDirection: 'row', gap: Space.s},
  device: {
    flex: 1,
    minHeight: 56,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderRadius: 4,
    borderColor: Colors.lightBlue,
    backgroundColor: Colors.white,
    opacity: 1,
  },
  chosen: {backgroundColor: Colors.navigationBackground, borderColor: Colors.navigationBackground},
  deviceText: {
    ...(Metrics.windowWidth < 380 ? Type.note : Type.body),
    fontWeight: '700',
    color: Colors.navigationBackground,
  },
  deviceNote: {...Type.label, fontSize: 11, color: Colors.navigationBackground},
  chosenText: {color: Colors.white},
  column: {gap: Space.s},
  row: {flexDirection: 'row', gap: Space.s},
  half: {flex: 1, paddingHorizontal: 0},
  charge: {
    minHeight: Metrics.touchTarget,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: Space.s,
    opacity: 1,
  },
  chargeLabel: {flexShrink: 1, paddingHorizontal: 2},
  chargeText: {flexShrink: 1, ...Type.heading, fontSize: 18, color: Colors.navigationBackground},
  lowText: {...Type.note, fontWeight: '700'},
});
