/** The two clocks of a stroke, and the end of the time in which clot-dissolving treatment helps. */
import {ScenarioKeys} from '@/scenariomodel/keys';
import {dueOutcome, Outcomes} from '@/scenariomodel/outcomes';
import type {OutcomeKey, Scenario} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

import {clockText, secondsSince, type Tick} from '../clocks';
import type {StrokeTexts, StrokeTimerState} from './state';

/**
 * `CANDIDATES` is typed as unknown so that `includes` accepts an outcome id that may be undefined.
 */
const {PATIENT_IS_NOT_AN_IV_TPA_CANDIDATE_ID, PATIENT_IS_AN_IV_TPA_CANDIDATE_ID, CONSIDER_IV_TPA_ID} =
  Outcomes;
const CANDIDATES: readonly unknown[] = [PATIENT_IS_AN_IV_TPA_CANDIDATE_ID, CONSIDER_IV_TPA_ID];
const ORDERS = 2; // the place of the third step

type StrokeEvent = Pick<Scenario, 'typeId' | 'status' | 'answers' | 'custom' | 'steps'>;

/** Notes have a screen of their own, and may stay empty. */
const isOrderOpen = ({steps, answers}: StrokeEvent): boolean =>
  Boolean(steps[ORDERS]?.questions.some(({id, type}) => type !== 'FreeText' && !answerOf(answers, id)));

/**
 * Works out one tick without changing anything: the texts and warnings to show, and the outcomes
 * to record. The caller passes the time and says whether this device may record.
 */
export function tickStroke(
  clocks: StrokeTimerState,
  event: StrokeEvent,
  now: Date,
  mayRecord: boolean,
): Tick<StrokeTexts> {
  const {answers, custom} = event;
  // A stopped clock hands on `false` in place of its start time, so an old time that is still
  // stored is not counted.
  const arrival = secondsSince(clocks.ArrivalTimerRunning && clocks.TimeArrival, now);
  const normal = secondsSince(clocks.NormalTimerRunning && clocks.LastNormal, now);
  // Strictly later: at 150 minutes, 9000 seconds give no warning yet, 9001 do.
  const isLaterThan = (seconds: number, minutes: number) => seconds > minutes * 60;
  const idOf = (key: OutcomeKey) => answerOf(answers, key)?.id;

  const [first, fourth] = [ScenarioKeys.STEP_ONE_OUTCOME, ScenarioKeys.STEP_FOUR_OUTCOME].map(idOf);
  const isRuledOut = [first, fourth].includes(PATIENT_IS_NOT_AN_IV_TPA_CANDIDATE_ID);
  // The order alone is not enough; the fourth step must also have ended in one of the two
  // candidate outcomes.
  const isTreated = Boolean(custom[ScenarioKeys.TPA_ORDERED]) && CANDIDATES.includes(fourth);
  // Warnings about the last normal time end once the drug is ordered for a candidate, or once
  // either step has ruled the patient out.
  const warnsAfter = (minutes: number) => isLaterThan(normal, minutes) && !isTreated && !isRuledOut;
  // Left undefined when this device may not record, which gives an empty list of outcomes.
  const due = mayRecord ? dueOutcome(event, now) : undefined;
  return {
    shown: {
      DisplayTime: clockText(arrival),
      ArrivalMediumWarn: isLaterThan(arrival, 30) && isOrderOpen(event),
      DisplayTimeNormal: clockText(normal),
      NormalMediumWarn: warnsAfter(150),
      NormalLongWarn: warnsAfter(240),
      TimerComplete: clocks.NormalTimerRunning && isTreated,
    },
    outcomes: due ? [due.change] : [],
  };
}
