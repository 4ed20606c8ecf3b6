/**
 * What a message from outside asks for, as data: the rules decide on a list of steps, `runSteps` carries it out.
 * So the rules can be read and tested without a store, a screen or a network.
 */
import {showDialog} from '@/platform/dialogs';
import type {BoundOperations} from '@/shell/operations';
import type {RouteKey} from '@/shell/routes';

import {navigate, operations} from './runtime';

export interface StepButton {
  text: string;
  then?: Step[];
}

export type Step =
  | {run: keyof BoundOperations; given: unknown[]}
  | {goTo: RouteKey}
  | {tell: string; message: string; buttons: StepButton[]};

type Given<Operation> = Operation extends (...given: infer All) => unknown ? All : never;

/** Calls an operation of the app. */
export const run = <Name extends keyof BoundOperations>(
  name: Name,
  ...given: Given<BoundOperations[Name]>
): Step => ({run: name, given});

export const goTo = (route: RouteKey): Step => ({goTo: route});

/** Shows a dialog that only its buttons close. */
export const tell = (title: string, message: string, buttons: StepButton[] = [{text: 'OK'}]): Step => ({
  tell: title,
  message,
  buttons,
});

export function runSteps(steps: readonly Step[]): void {
  for (const step of steps) {
    if ('run' in step) (operations()[step.run] as (...given: unknown[]) => unknown)(...step.given);
    else if ('goTo' in step) navigate(step.goTo);
    else showDialog(step.tell, step.message, step.buttons.map(toDialogButton));
  }
}

const toDialogButton = ({text, then}: StepButton) => ({text, onPress: () => runSteps(then ?? [])});
