import {Logger} from '@/core/logger';

import {attempt} from './attempt';
import type {RouteKey, SceneInputs} from './routes';

interface Scene {
  key: RouteKey;
  inputs: SceneInputs;
  /** Counts the screens shown so far. If a screen is opened again while it shows, it stays and gets its new inputs. */
  visit: number;
}

export interface Move {
  /** The screen before this one. */
  from: RouteKey;
  to: RouteKey;
  inputs: SceneInputs;
}

interface NavigatorRules {
  /** Whether this screen may be shown now. */
  allows(route: RouteKey): boolean;
  /** Runs before the screen changes. */
  onMove(move: Move): void;
  /** Runs when the screen has been opened. It may move on to another screen, and then only that one is drawn. */
  onEntry(move: Move): void;
}

export type Navigator = ReturnType<typeof createNavigator>;

/**
 * Shows one screen at a time. Every move replaces the screen, and the only way back is the one that a screen offers.
 */
export function createNavigator(rules: NavigatorRules) {
  let shown: Scene | undefined;
  const listeners = new Set<() => void>();

  function show(key: RouteKey, inputs: SceneInputs): void {
    const visit = shown ? shown.visit + (shown.key === key ? 0 : 1) : 1;
    shown = {key, inputs, visit};
  }

  return {
    /** Undefined while the app starts. */
    current: (): Scene | undefined => shown,

    start(first: RouteKey): void {
      show(first, {});
      listeners.forEach((listener) => listener());
    },

    go(to: RouteKey, inputs: SceneInputs = {}): void {
      if (!shown) return Logger.logDebug(`No screen yet: ${to} is not opened`);
      if (!rules.allows(to)) return Logger.logDebug(`The app is locked: ${to} is not opened`);
      const move = {from: shown.key, to, inputs};
      attempt('what a move leaves behind', () => rules.onMove(move));
      show(to, inputs);
      attempt('what happens on entry', () => rules.onEntry(move));
      listeners.forEach((listener) => listener());
    },

    subscribe(listener: () => void): () => void {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
}
