/** The two clocks of a heart attack. After 12 hours only a catheter helps. */
import type {Scenario} from '@/scenariomodel/types';

import {clockText, secondsSince, type Tick} from '../clocks';
import {catheterOutcome, isOnsetOver12Hours} from './rules';
import {estimateText, type HeartAttackTexts, type HeartAttackTimerState} from './state';

export function tickHeartAttack(
  clocks: HeartAttackTimerState,
  {answers}: Pick<Scenario, 'answers'>,
  now: Date,
  mayRecord: boolean,
): Tick<HeartAttackTexts> {
  const {HeartAttackOnsetGreaterThan12Hours: before, HeartAttackOnsetTimerRunning: isTimed} = clocks;
  const onset = secondsSince(isTimed && clocks.Onset, now);
  const isOver = isOnsetOver12Hours({answers}, now);
  // Who only watches leaves the limit to be noticed later, should the event become theirs.
  const decides = mayRecord && isOver !== null && !(onset <= 0);
  return {
    shown: {
      HeartAttackDisplayTime: clockText(secondsSince(clocks.ArrivalTimerRunning && clocks.TimeArrival, now)),
      HeartAttackDisplayTimeOnset: isTimed ? clockText(onset) : estimateText(isOver),
      HeartAttackOnsetGreaterThan12Hours: decides ? isOver : before,
    },
    outcomes: decides ? catheterOutcome(answers, isOver) : [],
  };
}
