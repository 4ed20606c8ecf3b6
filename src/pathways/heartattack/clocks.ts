/** The two clocks of a heart attack. After 12 hours only a catheter helps. */
import type {Scenario} from '@/scenariomodel/types';

import {clockText, secondsSince, type Tick} from '../clocks';
import {catheterOutcome, isOver12Hours, storedOnsetOption} from './rules';
import type {HeartAttackTexts, HeartAttackTimerState} from './state';

export function tickHeartAttack(
  clocks: HeartAttackTimerState,
  {answers}: Pick<Scenario, 'answers'>,
  now: Date,
  mayRecord: boolean,
): Tick<HeartAttackTexts> {
  const {HeartAttackOnsetGreaterThan12Hours: before, HeartAttackOnsetTimerRunning: isTimed} = clocks;
  const onset = secondsSince(isTimed && clocks.Onset, now);
  // Who only watches leaves the limit to be noticed later, should the event become theirs.
  const isEstimateOver = !isTimed && storedOnsetOption(answers, now) === true;
  const isOver = mayRecord ? isEstimateOver || isOver12Hours(onset) : null;
  return {
    shown: {
      HeartAttackDisplayTime: clockText(secondsSince(clocks.ArrivalTimerRunning && clocks.TimeArrival, now)),
      HeartAttackDisplayTimeOnset: isTimed
        ? clockText(onset)
        : isEstimateOver
          ? '>12h'
          : clocks.HeartAttackDisplayTimeOnset,
      HeartAttackOnsetGreaterThan12Hours: isOver ?? before,
    },
    outcomes: isOver === null ? [] : catheterOutcome(answers, isOver),
  };
}
