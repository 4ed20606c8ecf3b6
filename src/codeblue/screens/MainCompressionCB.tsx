import {useEffect, useState} from 'react';
import {View} from 'react-native';
import {shallowEqual} from 'react-redux';

import {present} from '@/core/present';
import {dispatch, navigate} from '@/core/runtime';
import {createStyles, enlarged} from '@/platform/sizes';
import {earlyEpinephrineText, isPALSCB} from '@/protocols';
import {CodeScreen} from '@/frame/CodeScreen';
import {InterventionsButton} from '@/frame/CodeActionButton';
import {WeightEntry} from '@/frame/WeightEntry';
import {
  drugsRoom,
  isCrowded as isPhoneCrowded,
  isFullWithDevice,
  isLow as isPhoneLow,
  phaseRoom,
} from '@/questiontypes/codeblue/places';
import {earlyEpinephrine} from '@/scenariomodel/code/drugRules';
import {Questions, ScenarioKeys} from '@/scenariomodel/keys';
import {setFlags} from '@/scenariomodel/scenario/answering';
import {answerOf} from '@/scenariomodel/utils';
import {Settling} from '@/ui/Settling';
import {Space} from '@/ui/theme';
import {useLowWindow, useSideways} from '@/ui/useLowWindow';
import {useSelector} from '@/ui/useSelector';

import {AudioButton} from './AudioButton';
import {awaitsWeight, CompressionTimer, DeviceChoice, DrugTimer, isDeviceChosen} from './CodeTimers';

const {EPINEPHRINE, AMIODARONE, COMPRESSIONS} = Questions;

/** The main screen for a patient without a pulse: cycles, drugs and the device. */
export function MainCompressionCB() {
  const isOnlyCycle = useSelector(({scenario}) => Boolean(scenario.custom[ScenarioKeys.ONLY_COMPRESSIONS]));
  const hasRhythm = useSelector(({scenario}) => Boolean(scenario.custom[ScenarioKeys.SHOW_INTERVENTIONS]));
  const isRunning = useSelector(({scenario}) => Boolean(answerOf(scenario.answers, COMPRESSIONS)?.running));
  const isPALS = useSelector(({scenario}) => isPALSCB(scenario.answers));
  const patient = isPALS ? 'child' : 'adult';
  const room = drugsRoom[patient];
  const isLow = useLowWindow();
  const isSideways = useSideways(); // the cycle is then beside the drugs
  const hasDevice = useSelector(isDeviceChosen);
  // a pulse that is lost again leaves both drugs, and asks for the device
  const hasDrugs = useSelector(({scenario}) => Boolean(scenario.custom[ScenarioKeys.SHOW_AMIODARONE]));
  const isFull = hasDrugs && !hasDevice && (isLow || isFullWithDevice[patient]);
  // on a small phone, a child's drugs leave no room below them
  const isCrowded = isPALS && hasDevice && (isLow || isPhoneCrowded);
  const interventions = isCrowded ? (
    <View style={styles.row}>
      <View style={styles.half}>
        <DeviceChoice isLow />
      </View>
      <View style={styles.half}>
        <InterventionsButton />
      </View>
    </View>
  ) : (
    <InterventionsButton />
  );
  const cycle = (
    <View style={[styles.cycle, isOnlyCycle && !isSideways && styles.next]}>
      <CompressionTimer isSmall={isFull} />
      {isRunning && (
        <View style={styles.audio}>
          <AudioButton />
        </View>
      )}
    </View>
  );
  return (
    <CodeScreen
      name="Compressions"
      page="MainCompressionCB"
      isFull={isPhoneLow}
      backTarget={isOnlyCycle ? correctRhythm : undefined}
      actions={
        (isSideways || (hasRhythm && !isOnlyCycle)) && (
          <>
            {hasRhythm && !isOnlyCycle && interventions}
            {isSideways && cycle /* lowest, where the bars cut nothing off */}
          </>
        )
      }
    >
      {!isSideways && cycle}
      {/* a double tap on the cycle's button must not give the drug that replaces it */}
      <Settling
        after={String(isOnlyCycle)}
        style={[
          styles.others,
          hasRhythm && {minHeight: enlarged(room)},
          (isSideways || isOnlyCycle) && styles.beside,
        ]}
      >
        {!isOnlyCycle && (
          <DrugsAndDevice
            isRunning={isRunning}
            hasDevice={!(isCrowded && hasRhythm)}
            isFull={isFull}
            isDeviceFirst={isFull && (isLow || isPhoneLow)}
          />
        )}
      </Settling>
    </CodeScreen>
  );
}

const correctRhythm = () => navigate('RhythmAndShockCB', {replaceLastRhythm: true});

interface DrugsAndDeviceProps {
  isRunning: boolean;
  hasDevice: boolean;
  isFull: boolean;
  /** The device comes first when there is no room for everything, because the analysis is next. */
  isDeviceFirst: boolean;
}

function DrugsAndDevice({isRunning, hasDevice, isFull, isDeviceFirst}: DrugsAndDeviceProps) {
  const isEarly = useEarlyEpinephrine();
  const isWeightMissing = useSelector(awaitsWeight);
  if (isWeightMissing) return isRunning && <WeightEntry inFocus />;
  const isLast = isEarly || isDeviceFirst;
  const drugs = (
    <View style={styles.drugs}>
      <DrugTimer id={EPINEPHRINE} />
      <DrugTimer id={AMIODARONE} />
    </View>
  );
  return (
    <>
      {!isLast && drugs}
      {hasDevice && <DeviceChoice isLow={isFull} />}
      {isLast && drugs}
    </>
  );
}

/** Whether the hospital gives epinephrine before the first rhythm is known. */
function useEarlyEpinephrine(): boolean {
  const [isEarly] = useState(() => earlyEpinephrineText() === 'true');
  const offered = useSelector(
    ({scenario}) => (isEarly ? earlyEpinephrine(scenario, present()) : null),
    shallowEqual,
  );
  useEffect(() => {
    if (offered) dispatch(setFlags(offered));
  }, [offered]);
  return isEarly;
}

const styles = createStyles({
  // The timer is placed from the bottom, so it stays in place when the bar above it disappears, or when drugs and
  // device appear.
  cycle: {flexGrow: 1, justifyContent: 'flex-end'},
  audio: {position: 'absolute', right: 0, top: 0},
  /** As high as the choice of the device. */
  others: {minHeight: 242, justifyContent: 'space-between', gap: Space.s},
  /** In the place where the shock was given. */
  next: {marginBottom: phaseRoom},
  /** Needs no fixed height, because nothing is above it. */
  beside: {minHeight: 0, marginTop: 'auto'},
  drugs: {gap: Space.s},
  row: {flexDirection: 'row', alignItems: 'center', gap: Space.s},
  half: {flex: 1},
});
