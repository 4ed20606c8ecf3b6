/** A moment as a zone's clocks and calendars show it, in patterns such as "M/D/Y HH:mm z". */

export const MONTH_NAMES =
  'January February March April May June July August September October November December'.split(' ');
export const DAY_NAMES = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'];

interface Zone {
  /** Minutes ahead of UTC. */
  offset: number;
  /** "CST", "CDT". */
  name: string;
}

/** Zones change their offset at a quarter of an hour at the earliest, so one question serves all of it. */
const QUARTER = 15 * 60 * 1000;
const MOST_KEPT = 2000;

const clocks = new Map<string, Intl.DateTimeFormat>();
const known = new Map<string, Zone>();

function clockOf(zone: string): Intl.DateTimeFormat {
  let clock = clocks.get(zone);
  if (!clock) {
    clock = new Intl.DateTimeFormat('en-US', {
      timeZone: zone,
      hourCycle: 'h23',
      year: 'numeric',
      month: 'numeric',
      day: 'numeric',
      hour: 'numeric',
      minute: 'numeric',
      timeZoneName: 'short',
    });
    clocks.set(zone, clock);
  }
  return clock;
}

function zoneAt(time: number, zone: string): Zone {
  const quarter = Math.floor(time / QUARTER) * QUARTER;
  const key = `${zone} ${quarter}`;
  let found = known.get(key);
  if (!found) {
    const parts = Object.fromEntries(
      clockOf(zone)
        .formatToParts(quarter)
        .map(({type, value}) => [type, value]),
    );
    const [year, month, day, hour, minute] = ['year', 'month', 'day', 'hour', 'minute'].map((part) =>
      Number(parts[part]),
    );
    const shown = Date.UTC(year!, month! - 1, day, hour! % 24, minute); // some phones call midnight 24
    found = {offset: (shown - quarter) / 60_000, name: parts.timeZoneName ?? ''};
    if (known.size >= MOST_KEPT) known.clear();
    known.set(key, found);
  }
  return found;
}

export const two = (value: number): string => String(value).padStart(2, '0');

function ordinal(day: number): string {
  const ending = day % 100 > 10 && day % 100 < 14 ? 'th' : (['th', 'st', 'nd', 'rd'][day % 10] ?? 'th');
  return `${day}${ending}`;
}

/** `time` here is shifted into the zone, so that its UTC fields are those of the zone. */
const TOKENS: Record<string, (time: Date, zone: Zone) => string | number> = {
  YYYY: (time) => time.getUTCFullYear(),
  Y: (time) => time.getUTCFullYear(),
  MMMM: (time) => MONTH_NAMES[time.getUTCMonth()]!,
  MMM: (time) => MONTH_NAMES[time.getUTCMonth()]!.slice(0, 3),
  MM: (time) => two(time.getUTCMonth() + 1),
  M: (time) => time.getUTCMonth() + 1,
  Do: (time) => ordinal(time.getUTCDate()),
  DD: (time) => two(time.getUTCDate()),
  D: (time) => time.getUTCDate(),
  ddd: (time) => DAY_NAMES[time.getUTCDay()]!,
  HH: (time) => two(time.getUTCHours()),
  H: (time) => time.getUTCHours(),
  h: (time) => time.getUTCHours() % 12 || 12,
  mm: (time) => two(time.getUTCMinutes()),
  ss: (time) => two(time.getUTCSeconds()),
  A: (time) => (time.getUTCHours() < 12 ? 'AM' : 'PM'),
  a: (time) => (time.getUTCHours() < 12 ? 'am' : 'pm'),
  z: (_time, zone) => zone.name,
};

const PATTERN = new RegExp(Object.keys(TOKENS).join('|'), 'g');

export function timeInZone(time: Date, pattern: string, zone: string): string {
  const there = zoneAt(time.getTime(), zone);
  const shifted = new Date(time.getTime() + there.offset * 60_000);
  return pattern.replace(PATTERN, (token) => String(TOKENS[token]!(shifted, there)));
}
