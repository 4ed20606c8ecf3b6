import type {Scenario} from './types';
import {answerOf} from './utils';

/** How severe a stroke is: the points of all chosen options of a step, also those of first ones. */
export function strokeScale({steps, answers}: Pick<Scenario, 'steps' | 'answers'>, step: number): number {
  const points = steps[step]?.questions.map(({id, type, options}): number =>
    type === 'FreeText' ? 0 : Number(options?.[answerOf(answers, id)?.selectedIndex]?.score) || 0,
  );
  return (points ?? []).reduce((sum, score) => sum + score, 0);
}

/** The place of the step that is answered before treatment. */
export const PRE_TREATMENT = 1;
