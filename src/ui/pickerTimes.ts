/** What the three columns of the time picker offer, in local time. The list of days runs back from the latest day. */

export const DAYS_BACK = 3660;
const HOUR = 3_600_000;

/** Counts calendar days before the latest day. A day of 23 or 25 hours counts as one. */
export function daysBack(time: Date, latest: Date): number {
  const day = (date: Date) => Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / 86_400_000;
  return Math.min(DAYS_BACK - 1, Math.max(0, day(latest) - day(time)));
}

export function dayAt(back: number, latest: Date): Date {
  return new Date(latest.getFullYear(), latest.getMonth(), latest.getDate() - back);
}

/** Changes one column of the chosen time. The result is never after the latest time. */
export function changed(
  time: Date,
  latest: Date,
  {back, hour, minute}: {back?: number; hour?: number; minute?: number},
): Date {
  const day = back === undefined ? time : dayAt(back, latest);
  const next = new Date(
    day.getFullYear(),
    day.getMonth(),
    day.getDate(),
    hour ?? time.getHours(),
    minute ?? time.getMinutes(),
  );
  // When the clocks go back, one hour comes twice. The later one is meant, unless it is still in the future.
  const again = new Date(next.getTime() + HOUR);
  const isTwice = again.getHours() === next.getHours();
  return notAfter(isTwice && again <= latest ? again : next, latest);
}

export const notAfter = (time: Date, latest: Date): Date => (time > latest ? latest : time);
