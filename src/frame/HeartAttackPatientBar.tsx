/*
 * Lines up the patient, two clocks and the score in one strip. The score and the clock times come
 * from the store, while useEachSecond is handed the tick of the heart attack operations.
 */
import {navigate, operations} from '@/core/runtime';
import type {StoreState} from '@/core/store';
import {useSelector} from '@/ui/useSelector';

import {ClockBox, PatientDetailsBox, PatientStrip, ScoreBox, useEachSecond} from './PatientStrip';

/**
 * Asks for the operations at each call, not once when the module loads.
 */
const tick = () => operations().heartAttackTick();

interface HeartAttackPatientBarProps {
  /** The score doesn't lead to its questions. */
  disablePreNih?: boolean;
}

/** The patient, the clocks of a heart attack, and its HEART score. */
export function HeartAttackPatientBar({disablePreNih = false}: HeartAttackPatientBarProps) {
  // A score that isn't stored yet counts as 0 and reads "0 Pts".
  const score = useSelector((state) => state.scenario.custom.heart_score ?? 0);
  useEachSecond(tick);
  return (
    <PatientStrip>
      <PatientDetailsBox byRecord={false} />
      <ClockBox label="Arrival:" time={sinceArrival} />
      <ClockBox label="Since Onset:" time={sinceOnset} />
      <ScoreBox
        label="Score:"
        score={`${score} Pts`}
        onPress={disablePreNih ? undefined : () => navigate('HeartAttackStepFive')}
      />
    </PatientStrip>
  );
}

/**
 * Defined outside the component, so ClockBox gets the same selector in each render.
 */
const sinceArrival = ({heartAttackTimer}: StoreState) => heartAttackTimer.HeartAttackDisplayTime;
const sinceOnset = ({heartAttackTimer}: StoreState) => heartAttackTimer.HeartAttackDisplayTimeOnset;
