/**
 * What this phone knows about the copies of an event. There is one record for each event that is open, or of which the
 * server may lack something. Any news of the event goes through `after`, which makes the next record.
 */
import type {Scenario} from '../types';
import {isSame, latestTime} from './joining';
import {merge, type Before} from './merge';
import {isOtherPatient} from './otherPatient';

export interface EventRecord {
  /** This phone's copy. */
  own: Scenario;
  /** The server's copy that `own` started from. Null if the server has never had the event. */
  base: Before | null;
  /**
   * The server's copy that was seen before the latest uploads. Another phone of the same user may have replaced these.
   */
  seen?: Before;
  /** The server has not accepted all entries of `own`. */
  unsent: boolean;
  /** What `own` was since `base`. The server may have one of these, although its answer was lost. */
  earlier?: readonly Scenario[];
  /** The user has ended, resumed or deleted the event, and the server has not agreed yet. */
  untold?: Untold;
  /** While this is set, nothing is uploaded before the server has been asked. */
  phase?: Phase;
  /** When this phone last saw the server's copy, and when the server last accepted an upload, in milliseconds. */
  seenAt?: number;
  sentAt?: number;
  /** The server has answered the last upload, but didn't accept it. */
  isRefused?: boolean;
  /** The user knows that the code was ended elsewhere. It goes on here. */
  isEndKnown?: boolean;
}

export type Status = 'active' | 'complete' | 'deleted';

export interface Untold {
  status: Status;
  /** Whether to tell the team once the server agrees. */
  notify: boolean;
  /** The server refuses it, because somebody else owns the event. Whose it is now is being asked. */
  isRefused?: boolean;
}

const MINUTE = 60_000;

/**
 * Whether somebody may have changed the event since. If so, the server's copy is fetched and joined before the next
 * upload.
 */
export const mayBeOutdated = ({seenAt = 0}: Partial<EventRecord> = {}): boolean =>
  Math.abs(Date.now() - seenAt) >= MINUTE;

export type Phase = Takeover | UnattendedEnd;

/** The user is taking the event over, and the server has not answered yet. */
export interface Takeover {
  is: 'taken over';
  /** The event as this phone had it at that moment. */
  event: Scenario;
  ownerBefore: number;
}

/**
 * The phone was left alone for too long, and has ended its code. This end counts only if nobody has gone on with the
 * code elsewhere.
 */
export interface UnattendedEnd {
  is: 'left alone';
  leftAt: number;
  /** This phone had already heard that another one has made entries since. */
  goesOn?: boolean;
}

export type News =
  /** Something was entered here. */
  | {is: 'entered'; event: Scenario}
  /**
   * The server has accepted the event, as it was sent, up to a version. Without `event` it has only accepted the
   * status.
   */
  | {is: 'accepted'; own: Scenario; event?: Scenario; version: number; at: number}
  /** The server's copy of an event that this user owns. `here` is the copy on the screen. */
  | {is: 'read'; event: Scenario; here: Scenario; at: number}
  /** An event as the server has it, or once had it. It was opened here, or somebody else owns it. */
  | {is: 'shown'; event: Scenario; at?: number}
  /** The owner has shown the event live. The server may not have all of it yet. */
  | {is: 'followed'; event: Scenario};

export function after(known: EventRecord | undefined, news: News): EventRecord {
  const {base, seen, unsent, untold} = known ?? {base: {}, unsent: false};
  const withStatus = (event: Scenario) => (untold ? {...event, status: untold.status} : event);
  if (news.is === 'shown') {
    const shown = {base: news.event, unsent: false, seenAt: news.at};
    return untold?.isRefused ? {...shown, own: news.event} : {...shown, own: withStatus(news.event), untold};
  }
  if (news.is === 'entered') {
    const isKept = known && unsent && !isOtherPatient(known.own, news.event);
    const earlier = isKept ? [...(known.earlier ?? []), known.own] : undefined;
    return {...known, own: news.event, base, unsent: true, earlier};
  }
  if (news.is === 'followed') return {own: withStatus(news.event), base, unsent: false, untold};
  if (news.is === 'accepted') {
    const sent = news.event && {
      base: news.event,
      earlier: undefined,
      seen: seen ?? base ?? undefined,
      sentAt: news.at,
      isRefused: false,
    };
    return {base, ...known, own: news.own, ...sent, unsent: news.own.version > news.version};
  }
  const {event: there, here, at} = news;
  const sent = known?.earlier?.findLast((copy) => isSentAs(there, copy));
  const whole = sent ? there : withReplaced(known, there);
  const before = sent ? {...base, answers: sent.answers, custom: sent.custom} : base;
  const own = withStatus(merge(before ?? {}, here, whole));
  const mayLack = seen !== undefined || (unsent && base !== null);
  const sentAt = unsent ? at : (known?.sentAt ?? at); // an earlier upload may have arrived although its answer was lost
  // Another phone of this user may work with its older copy for a minute, and its upload may take another minute.
  const isLookedAfter = mayLack && at - sentAt < 2 * MINUTE && here.ownerId === there.ownerId;
  return {
    ...known,
    own,
    base: {
      ...there,
      answers: shared({...there.answers}, {...own.answers}),
      custom: shared(there.custom, own.custom),
    },
    seen: isLookedAfter ? (seen ?? base ?? undefined) : undefined,
    unsent: unsent || whole !== there,
    seenAt: at,
    sentAt,
  };
}

/**
 * Whether the server has this earlier copy. Then no other phone has entered anything since, and what was taken back here
 * must not return as an entry of another phone. The times are compared first, because that is fast.
 */
const isSentAs = (there: Scenario, {answers, custom}: Scenario): boolean =>
  latestTime(answers) === latestTime(there.answers) &&
  isSame([answers, custom], [there.answers, there.custom]);

/**
 * Gives the server's copy. If another phone of the same user has replaced what this phone had sent, that is added
 * again.
 */
export function withReplaced(record: EventRecord | undefined, there: Scenario): Scenario {
  const {own, base: sent, seen} = record ?? {};
  // Entries may be missing because a new owner has removed them.
  if (!own || !sent || !seen || !isSame(own.transferHistory, there.transferHistory)) return there;
  if (isSame(sent.answers, there.answers)) return there;
  const event = merge(seen, {...there, ...sent, ownerId: there.ownerId}, there);
  return isSame(event.answers, there.answers) ? there : event;
}

/** The user of whatever was begun before anybody had signed in. The next user who signs in takes it. */
export const NOBODY = 0;

/** Includes the user, because two users of one phone may both have unsent work in the same event. */
export const nameOf = (userId: number, localId: string): string => `${userId}___${localId}`;

/** Whether something that the user has done in the event has not reached the server. */
export const isPending = ({unsent, untold}: EventRecord): boolean => unsent || untold !== undefined;

/** Whether the record must survive a restart, because the server may lack something of it. */
export const mayBeLacking = (record: EventRecord): boolean =>
  isPending(record) || record.base === null || record.seen !== undefined || record.phase !== undefined;

/** Uses one object where both copies have the same value. */
const shared = (there: Record<string, unknown>, own: Record<string, unknown>) =>
  Object.fromEntries(
    Object.entries(there).map(([name, value]) => [name, isSame(value, own[name]) ? own[name] : value]),
  );

// ---- Of two copies that are mostly the same, one is kept as what the other has otherwise ----

const PARTS = [
  'status',
  'initials',
  'room',
  'facility',
  'patient',
  'endCodeDispostion',
  'transferHistory',
  'isDebriefFinalized',
  'preChargeDefib',
] as const;

function oldOnes(then: Record<string, unknown> = {}, now: Record<string, unknown> = {}) {
  const changed = Object.keys({...then, ...now}).filter((name) => then[name] !== now[name]);
  return Object.fromEntries(changed.map((name) => [name, then[name] ?? null]));
}

/** Gives the old values of whatever has changed since. `withOld` puts them back, which gives the earlier copy. */
export function oldValues(then: Before, now: Scenario): Before {
  const parts = PARTS.filter((name) => then[name] !== now[name]).map((name) => [name, then[name] ?? null]);
  return {
    ...Object.fromEntries(parts),
    answers: oldOnes({...then.answers}, {...now.answers}),
    custom: oldOnes(then.custom, now.custom),
  };
}

export const withOld = (event: Before, old: Before): Before => ({
  ...event,
  ...old,
  answers: {...event.answers, ...old.answers},
  custom: {...event.custom, ...old.custom},
});
