/** What the three columns of the time picker offer, in local time. The day list runs back from the latest day. */

export const DAYS_BACK = 3660;
const HOUR = 3_600_000;

/** 0 is the latest day itself. Calendar days, so that a day of 23 or 25 hours counts as one. */
export function daysBack(time: Date, latest: Date): number {
  const day = (date: Date) => Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / 86_400_000;
  return Math.min(DAYS_BACK - 1, Math.max(0, day(latest) - day(time)));
}

export function dayAt(back: number, latest: Date): Date {
  return new Date(latest.getFullYear(), latest.getMonth(), latest.getDate() - back);
}

/** The chosen time with one column changed, never past the latest. */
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
  // when clocks are set back an hour comes twice: the later one is meant, unless it is still to come
  const again = new Date(next.getTime() + HOUR);
  const isTwice = again.getHours() === next.getHours();
  return notAfter(isTwice && again <= latest ? again : next, latest);
}

export const notAfter = (time: Date, latest: Date): Date => (time > latest ? latest : time);
