/*
 * Shocks are entered in one of two ways: as a plain count, or as a cycle of steps that ends in a
 * report. In the cycle, a press goes with the current state to pressShock, and the state that
 * comes back decides what is drawn next: the chooser for the energy or one large button for the
 * phase. Until a press yields a report, the state is also kept under a place built from the
 * question, the cycle number and the length of the history, so that a fresh mount can take it up
 * again.
 */
import {useState, type ReactNode} from 'react';
import {View, type StyleProp, type ViewStyle} from 'react-native';

import {present} from '@/core/present';
import {createStyles, enlarged, useWindow} from '@/platform/sizes';
import {keepUnfinished, unfinishedAt} from '@/scenariomodel/unfinished';
import {useComesIntoSight} from '@/ui/sight';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useLowWindow, useSideways} from '@/ui/useLowWindow';

import {testIdOf, type QuestionView} from '../contract';
import {DoseStepper} from '../controls/DoseStepper';
import {pressed} from '../controls/pressed';
import {Settling} from '@/ui/Settling';
import {
  choosesJoules,
  countShock,
  optionAt,
  pressShock,
  startShockCycle,
  typedEnergy,
  type ShockCycle,
  type ShockPress,
} from '../operations';
import {JoulesChooser} from './JoulesChooser';
import {isLow, phaseButtonSize, phaseRoom, sidewaysPhaseButton} from './places';

/**
 * The shocks of a code. They are entered step by step. An AED leads the team itself, so its shocks are only counted.
 */
export const ShockSequenceQuestion: QuestionView<'shockSequence'> = ({shockCounterDisplay, ...props}) =>
  shockCounterDisplay ? <ShockCounter {...props} /> : <LiveShockCycle {...props} />;

/**
 * There is no state of its own here: the number shown comes from the stored answer, or is 0
 * without one, and a press sends +1 or -1 through countShock.
 */
const ShockCounter: QuestionView<'shockSequence'> = (props) => {
  const count = pressed(countShock, props);
  return (
    <DoseStepper
      isAED
      textName="Shock Delivered"
      testID={testIdOf(props.question)}
      doseCount={props.answer?.answer ?? 0}
      plusFunc={() => count(1)}
      minusFunc={() => count(-1)}
    />
  );
};

const LiveShockCycle: QuestionView<'shockSequence'> = ({
  question,
  answer,
  isPALS,
  weight,
  charged,
  isReady,
  cycle: cycleNumber,
  onButtonPress,
}) => {
  const isSideways = useSideways();
  const isSmall = useLowWindow();
  // The window is read in every render, also when the size isn't used, because hooks have to run
  // in the same order before the early return for the energies.
  const smallSize = enlarged(sidewaysPhaseButton(useWindow().height));
  // The key makes each charge start without a chosen energy. Otherwise the energy of an earlier cycle would still be
  // marked.
  const place = testIdOf(question, `${cycleNumber}-${answer?.history?.length ?? 0}`);
  // The function runs at the mount alone. A later change of charged or isReady therefore doesn't
  // restart a cycle by itself.
  const [cycle, setCycle] = useState(
    () => unfinishedAt<ShockCycle>(place)?.value ?? startShockCycle(charged, isReady),
  );
  const press = (shockPress: ShockPress) => {
    // A press without an outcome changes nothing: no new state, nothing kept, no report.
    const outcome = pressShock(question, answer, {cycle, press: shockPress}, present());
    if (!outcome) return;
    setCycle(outcome.cycle);
    const text = typedEnergy(question, outcome.cycle);
    // A report ends the entry, so null takes the place of what was kept. The place is still that
    // of this render, even if the report then makes the history longer.
    keepUnfinished(place, outcome.report ? null : {value: outcome.cycle, text});
    // The second argument carries what changes besides the answer, such as charged: true after
    // "Return to Compressions".
    if (outcome.report) onButtonPress(outcome.report, outcome.besides);
  };
  if (choosesJoules(cycle)) {
    return (
      <Step key="energies">
        <JoulesChooser question={question} cycle={cycle} isPALS={isPALS} weight={weight} press={press} />
      </Step>
    );
  }
  const phase = optionAt(question.options, cycle.step);
  // The step is the key, so React mounts a new Step when it changes, and Settling begins anew for
  // the next button. With a constant key, a double tap could reach the following step.
  return (
    <Step key={cycle.step} style={isSideways && styles.beside}>
      <Touchable
        aria-label={phase?.text ?? ''}
        testID={testIdOf(question, cycle.step)}
        onPress={() => press({press: 'phase'})}
        style={[
          styles.phase,
          isSideways && styles.lowest,
          isSmall && {width: smallSize, height: smallSize},
          phase?.style,
        ]}
      >
        <Text style={[styles.text, isSmall && styles.lowText, cycle.step === 0 && styles.chargeText]}>
          {phase?.text}
        </Text>
      </Touchable>
    </Step>
  );
};

/** A step of the shock. All steps are where the thumb is, and each ignores a double tap on the step before it. */
function Step({style, children}: {style?: StyleProp<ViewStyle>; children: ReactNode}) {
  return (
    <Settling after="shown" style={style}>
      <View ref={useComesIntoSight()}>{children}</View>
    </Settling>
  );
}

/**
 * Later entries of a style list win: lowest has to follow phase to remove its margin, and
 * chargeText has to follow text to replace the white.
 */
const styles = createStyles({
  phase: {
    alignSelf: 'center',
    width: phaseButtonSize,
    height: phaseButtonSize,
    marginBottom: phaseRoom,
    alignItems: 'center',
    justifyContent: 'center',
    padding: Space.s,
    borderRadius: phaseButtonSize / 2,
  },
  /** On the side where the next cycle starts. */
  beside: {alignSelf: 'flex-end', width: '45%'},
  lowest: {marginBottom: 0},
  text: {...(isLow ? Type.heading : Type.title), fontWeight: '700', textAlign: 'center', color: Colors.white},
  lowText: Type.heading,
  // white can't be read on orange
  chargeText: {color: Colors.navigationBackground},
});
