/*
 * Composes the sepsis bar from the boxes of `PatientStrip`. A tick each second has the store's
 * timers updated, and the clocks read their texts from there. The event's type decides the rest: a
 * fed event swaps the arrival clock for the outcome and lets Time Zero be set, unless the viewer
 * may only read.
 */
import {getReadOnly} from '@/core/owner';
import {operations} from '@/core/runtime';
import type {StoreState} from '@/core/store';
import {CareScenarioIds} from '@/scenariomodel/constants';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {getEventsOutcome, Outcomes} from '@/scenariomodel/outcomes';
import {answerOf, NO_TIME} from '@/scenariomodel/utils';
import type {OutcomeKey} from '@/scenariomodel/types';
import {useSelector} from '@/ui/useSelector';

import {
  ClockBox,
  OutcomeBox,
  PatientDetailsBox,
  PatientStrip,
  useEachSecond,
  type Tone,
} from './PatientStrip';

const isFed = ({scenario}: StoreState) => scenario.typeId === CareScenarioIds.SEPSISEMRID;
/**
 * Defined outside the component to keep its identity: `useEachSecond` has it among its effect
 * dependencies and would restart the interval on each render otherwise.
 */
const tick = () => operations().sepsisTick();

/** The patient, the clocks of sepsis, and what the medical record has come to. */
export function SepsisPatientBar() {
  // This depends on the user's connection, not on the event's type, so the record number can show
  // in an event that isn't fed.
  const byRecord = useSelector((state) => Boolean(state.user.EmrConnection));
  const fed = useSelector(isFed);
  const isWatched = useSelector(getReadOnly);
  useEachSecond(tick);
  return (
    <PatientStrip>
      <PatientDetailsBox byRecord={byRecord} />
      {!fed && <ClockBox label="Arrival:" time={sinceArrival} />}
      <ClockBox
        label="Time Zero:"
        time={sinceTimeZero}
        tone={timeZeroTone}
        hint="Set Time Zero"
        onPress={fed && !isWatched ? () => operations().askForTimeZero() : undefined}
      />
      {fed && <Outcome />}
    </PatientStrip>
  );
}

const sinceArrival = ({sepsisTimer}: StoreState) => sepsisTimer.TimeSinceArrivalDisplay;
const sinceTimeZero = ({sepsisTimer}: StoreState) => sepsisTimer.TimeSinceSeptic;

/** Red also while a patient with signs of infection has no time zero. */
export function timeZeroTone(state: StoreState): Tone {
  const {sepsisTimer, scenario} = state;
  const outcomeOf = (key: OutcomeKey) => answerOf(scenario.answers, key)?.id;
  // Before step one has an outcome the id is undefined and matches neither, so an unset time zero
  // raises no alert yet.
  const mayHaveSirs = [
    Outcomes.PATIENT_HAS_SIRS_ID,
    Outcomes.PATIENT_CURRENTLY_DOES_NOT_HAVE_SIRS_ID,
  ].includes(outcomeOf(ScenarioKeys.STEP_ONE_OUTCOME) as never);
  // All four must hold. An outcome of non-infectious SIRS in step two ends the alert even though
  // time zero is still unset.
  const isMissing =
    isFed(state) &&
    sepsisTimer.TimeSinceSeptic === NO_TIME &&
    mayHaveSirs &&
    outcomeOf(ScenarioKeys.STEP_TWO_OUTCOME) !== Outcomes.PATIENT_HAS_NON_INFECTIOUS_SIRS_ID;
  // Alert is tested first, so a warning shows red even when the timer is complete.
  if (sepsisTimer.TimerWarning || isMissing) return 'alert';
  return sepsisTimer.TimerComplete ? 'complete' : 'normal';
}

/** "PATIENT HAS SEVERE SEPSIS" is "SEVERE SEPSIS". */
export const shortOutcome = (outcome: string): string =>
  outcome
    .replace(/^.*PATIENT HAS /, '')
    .replace(/^.*PATIENT DOES NOT HAVE SIRS.*$/, 'NO SIRS')
    .replace(/^.*PATIENT (?=MAY )/, '');

const Outcome = () => (
  <OutcomeBox outcome={useSelector(({scenario}) => shortOutcome(getEventsOutcome(scenario)))} />
);
