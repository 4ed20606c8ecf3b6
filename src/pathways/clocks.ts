/** What the clocks of all pathways share: they count from times that are also answers of the open event. */
import {dispatch} from '@/core/runtime';
import {ownsEvent} from '@/core/owner';
import type {Action, StoreState} from '@/core/store';
import {readTime, wholeSeconds} from '@/core/time';
import {outcome} from '@/scenariomodel/scenario/answering';
import {durationText, NO_TIME} from '@/scenariomodel/utils';
import type {OutcomeChange} from '@/scenariomodel/types';

/** What a second makes of the clocks, and the outcomes that it records in the event. */
export interface Tick<Shown> {
  shown: Shown;
  outcomes: readonly OutcomeChange[];
}

/** NaN for a clock that doesn't run, or whose start can't be read: it passes no limit. */
export function secondsSince(start: unknown, now: Date): number {
  const from = start ? readTime(start) : null;
  return from ? wholeSeconds(now) - wholeSeconds(from) : NaN;
}

export const clockText = (seconds: number): string =>
  Number.isNaN(seconds) ? NO_TIME : durationText(seconds);

/** Only the owner's phone records what a clock decides. Everybody else sees it with the next refresh. */
export const mayRecord = (state: StoreState): boolean =>
  ownsEvent(state) && state.scenario.status === 'active';

/** Writes what has changed, so that nothing is drawn for a second that changes no text. */
export function show<Shown extends object>(
  {shown, outcomes}: Tick<Shown>,
  before: Shown,
  action: (shown: Shown) => Action,
): void {
  const names = Object.keys(shown) as (keyof Shown)[];
  if (names.some((name) => shown[name] !== before[name])) dispatch(action(shown));
  outcomes.forEach(([key, outcomeId]) => dispatch(outcome(key, outcomeId)));
}

/**
 * The clocks of an event that was opened or refreshed. What a clock shows stays while the same event counts from the
 * same start: `shownBy` names the fields that belong to each start.
 */
export function clocksOf<Clocks extends {event: string}>(
  opened: Clocks,
  before: Clocks,
  shownBy: {readonly [Start in keyof Clocks]?: readonly (keyof Clocks)[]},
): Clocks {
  if (opened.event !== before.event) return opened;
  const kept = (Object.keys(shownBy) as (keyof Clocks)[])
    .filter((start) => opened[start] === before[start])
    .flatMap((start) => shownBy[start] ?? []);
  return {...opened, ...Object.fromEntries(kept.map((field) => [field, before[field]]))};
}
