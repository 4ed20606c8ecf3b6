/**
 * How lower floors reach what stands above them: at start the shell hands over the store, the merged table of
 * operations and the navigator. Types come by `import type`, which leaves no import behind.
 */
import type {Inputs, RouteKey, SceneInputs} from '@/shell/routes';

import type {Calls} from './calls';
import type {AppStore, Dispatch, StoreState} from './store';

interface Runtime {
  store: AppStore;
  operations: Calls;
  navigate(route: RouteKey, inputs?: SceneInputs): void;
  /** What is on display; nothing while the app starts. */
  screen?(): {key: RouteKey; title: string} | undefined;
}

let runtime: Runtime | undefined;

/** Called once at start, and by tests that bring a store of their own. */
export function setRuntime(parts: Runtime): void {
  runtime = parts;
}

function current(): Runtime {
  if (!runtime) throw new Error('The app has not started: setRuntime comes first.');
  return runtime;
}

export const getState = (): StoreState => current().store.getState();

/** Runs an operation or sends an action, as the store itself does. */
export const dispatch: Dispatch = (given: any): any => current().store.dispatch(given);

/** What can't be imported, already bound to the store. */
export const operations = (): Calls => current().operations;

/** Opens a screen in place of the one on display, or follows the way that a screen was handed. */
export function navigate<Target extends RouteKey | (() => unknown)>(
  target: Target,
  ...[inputs]: Inputs<Target>
): void {
  if (typeof target === 'function') target();
  else current().navigate(target, inputs);
}

/** The screen on display, with its title; nothing while the app starts. */
export const screenShown = (): {key: RouteKey; title: string} | undefined => current().screen?.();
