/*
 * Composes the stroke bar: patient, two clocks and the score before treatment. `useEachSecond`
 * drives the timers in the store, from which the small selectors below take texts and tones. The
 * bar also hosts the patient page, which a flag in the store opens.
 */
import {navigate, operations} from '@/core/runtime';
import type {StoreState} from '@/core/store';
import {PRE_TREATMENT, strokeScale} from '@/scenariomodel/strokeScale';
import {useSelector} from '@/ui/useSelector';

import {PatientInfoModal} from './PatientInfoModal';
import {ClockBox, PatientDetailsBox, PatientStrip, ScoreBox, useEachSecond, type Tone} from './PatientStrip';

/**
 * One function for all renders, since a new one each time would restart the interval in
 * `useEachSecond`.
 */
const tick = () => operations().tick();

interface StrokePatientBarProps {
  /** The score doesn't lead to its questions. */
  disablePreNih?: boolean;
  /** Whoever is asked for the patient has to name initials or a room. */
  patientInfoRequired?: boolean;
}

/** The patient, the clocks of a stroke, and how severe it was before treatment. */
export function StrokePatientBar({
  disablePreNih = false,
  patientInfoRequired = false,
}: StrokePatientBarProps) {
  const byRecord = useSelector((state) => Boolean(state.user.EmrConnection));
  const score = useSelector(({scenario}) => strokeScale(scenario, PRE_TREATMENT));
  // The page is mounted only while this is set, so each opening copies its fields afresh from the
  // scenario.
  const isAsked = useSelector((state) => state.events.patientModalVisible);
  useEachSecond(tick);
  return (
    <PatientStrip>
      <PatientDetailsBox byRecord={byRecord} />
      <ClockBox label="Arrival:" time={sinceArrival} tone={arrivalTone} />
      <ClockBox label="Last Normal:" time={sinceNormal} tone={normalTone} />
      <ScoreBox
        label="PreNIH:"
        score={`${score}Pts`}
        onPress={disablePreNih ? undefined : () => navigate('StrokeStepTwo')}
      />
      {isAsked && <PatientInfoModal isRequired={patientInfoRequired} />}
    </PatientStrip>
  );
}

const sinceArrival = ({timer}: StoreState) => timer.DisplayTime;
const sinceNormal = ({timer}: StoreState) => timer.DisplayTimeNormal;
const arrivalTone = ({timer}: StoreState): Tone => (timer.ArrivalMediumWarn ? 'alert' : 'normal');
/**
 * Complete outranks the warning here: with both flags set the clock is green, not red.
 */
const normalTone = ({timer}: StoreState): Tone =>
  timer.TimerComplete ? 'complete' : timer.NormalMediumWarn ? 'alert' : 'normal';
