import {readTime} from '@/core/time';

/** The time that a section of a code covers, in milliseconds. */
export interface TimeWindow {
  from: number;
  to: number;
}

export const EVER: TimeWindow = {from: -Infinity, to: Infinity};

/** Which end of the window belongs to it. */
export type Edge = 'start' | 'end';

export const milliseconds = (time: unknown): number => readTime(time)?.getTime() ?? NaN;

export const isWithin = (time: number, {from, to}: TimeWindow, edge: Edge): boolean =>
  edge === 'start' ? from <= time && time < to : from < time && time <= to;

interface Placed<Entry> {
  entry: Entry;
  position: number;
  time: number;
}

/**
 * Entries by time; empty places are passed over. Answers never change in place, so a history is put in order once, not
 * once per section.
 */
const sorted = new WeakMap<readonly unknown[], Placed<any>[]>();

function byTime<Entry>(entries: readonly Entry[], timeOf: (entry: Entry) => unknown): Placed<Entry>[] {
  let placed = sorted.get(entries);
  if (!placed) {
    placed = entries
      .map((entry, position) => ({entry, position, time: entry ? milliseconds(timeOf(entry)) : NaN}))
      .filter(({time}) => !Number.isNaN(time))
      .sort((one, other) => one.time - other.time);
    sorted.set(entries, placed);
  }
  return placed;
}

/** The first place whose time is at (or, with `after`, beyond) the given one. */
function firstFrom(placed: readonly Placed<unknown>[], time: number, after: boolean): number {
  let low = 0;
  let high = placed.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    const earlier = after ? placed[middle]!.time <= time : placed[middle]!.time < time;
    if (earlier) low = middle + 1;
    else high = middle;
  }
  return low;
}

/** The entries of a history that lie in a window, in the order in which they were written. */
export function entriesWithin<Entry>(
  entries: readonly Entry[],
  window: TimeWindow,
  edge: Edge,
  timeOf: (entry: Entry) => unknown,
): Placed<Entry>[] {
  const placed = byTime(entries, timeOf);
  const after = edge === 'end';
  return placed
    .slice(firstFrom(placed, window.from, after), firstFrom(placed, window.to, after))
    .sort((one, other) => one.position - other.position);
}
