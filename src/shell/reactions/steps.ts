/**
 * What a message from outside leads to, as data. The rules decide on a list of steps, and `runSteps` runs it. So the
 * rules can be read and tested without a store, a screen or a network.
 */
import {logFailure} from '@/core/logger';
import {dispatch, getState, navigate} from '@/core/runtime';
import type {Action, Operation, StoreState} from '@/core/store';
import {showDialog} from '@/platform/dialogs';

import type {OpenRoute} from '../routes';

export interface StepButton {
  text: string;
  then?: Step[];
}

/** An operation, or a function that makes an action. */
type Creator = (...given: any[]) => Operation<unknown> | Action;

export type Step =
  | {run: Creator; given: unknown[]}
  | {goTo: OpenRoute}
  | {tell: string; message: string; buttons: StepButton[]; hasPoint?: HasPoint};

/** Whether a waiting dialog still makes sense. If not, it closes by itself. */
type HasPoint = (state: StoreState) => boolean;

export const run = <Run extends Creator>(creator: Run, ...given: Parameters<Run>): Step => ({
  run: creator,
  given,
});

export const goTo = (route: OpenRoute): Step => ({goTo: route});

/** Shows a dialog that only its buttons close. It also closes by itself when it no longer makes sense. */
export const tell = (
  title: string,
  message: string,
  buttons: StepButton[] = [{text: 'OK'}],
  hasPoint?: HasPoint,
): Step => ({tell: title, message, buttons, hasPoint});

/** Runs all steps. If one fails, that is logged under `failed`, and the others still run. */
export function runSteps(steps: readonly Step[], failed: string): void {
  for (const step of steps) {
    try {
      take(step, failed);
    } catch (error) {
      logFailure(failed, error);
    }
  }
}

function take(step: Step, failed: string): void {
  if ('run' in step) dispatch(step.run(...step.given) as Operation<unknown>);
  else if ('goTo' in step) navigate(step.goTo);
  else {
    const buttons = step.buttons.map(({text, then}) => ({
      text,
      // beside an offer, the button that does nothing is the way out
      style: then || step.buttons.length === 1 ? undefined : ('cancel' as const),
      onPress: () => runSteps(then ?? [], failed),
    }));
    const {hasPoint = () => true} = step;
    showDialog(step.tell, step.message, buttons, {isOutdated: () => !hasPoint(getState())});
  }
}
