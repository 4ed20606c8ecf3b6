/**
 * What this phone knows of the copies of an event: one record for each event that is open, or that has something the
 * server may lack. Whatever is heard of the event becomes the next record by `after`.
 */
import type {Scenario} from '../types';
import {isSame} from './joining';
import {merge, type Before} from './merge';

export interface EventRecord {
  /** This phone's copy. */
  own: Scenario;
  /** The server's copy from which it has grown. Null: the server has never had the event. */
  base: Before | null;
  /** The one that was seen before uploads followed: another phone of the same user may have replaced them. */
  seen?: Before;
  /** The server has not accepted all of `own`. */
  unsent: boolean;
  /** Nothing goes up before the server has been asked. */
  phase?: Phase;
  /** When this phone last saw the server's copy, and when the server last accepted an upload, in milliseconds. */
  seenAt?: number;
  sentAt?: number;
  /** The server has answered the last upload, and not taken it. */
  isRefused?: boolean;
  /** Its user knows that the code, which goes on here, was ended elsewhere. */
  isEndKnown?: boolean;
}

const MINUTE = 60_000;

/** Whether somebody may have changed the event since. What this phone has then goes up only together with that. */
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

/** The phone was left for too long, and has ended its code. That counts once nobody has gone on with it elsewhere. */
export interface UnattendedEnd {
  is: 'left alone';
  leftAt: number;
  /** This phone had already heard of entries made since on another one. */
  goesOn?: boolean;
  /** The old values of what the end has changed. */
  undo: Before;
}

export type News =
  /** Something was entered here. */
  | {is: 'entered'; event: Scenario}
  /** The server has accepted the event up to a version, as it was sent. Without that only its status was told. */
  | {is: 'accepted'; own: Scenario; event?: Scenario; version: number; at: number}
  /** The server's copy of an event that this user leads; `here` is the one on display. */
  | {is: 'read'; event: Scenario; here: Scenario; at: number}
  /** An event that is as the server has it, or had it once: it was opened, or somebody else leads it. */
  | {is: 'shown'; event: Scenario; at?: number}
  /** Its owner has shown it live. The server may not have all of it yet. */
  | {is: 'followed'; event: Scenario};

export function after(known: EventRecord | undefined, news: News): EventRecord {
  if (news.is === 'shown') return {own: news.event, base: news.event, unsent: false, seenAt: news.at};
  const {base, seen, unsent} = known ?? {base: {}, unsent: false};
  if (news.is === 'entered') return {...known, own: news.event, base, unsent: true};
  if (news.is === 'followed') return {own: news.event, base, unsent: false};
  if (news.is === 'accepted') {
    const sent = news.event && {
      base: news.event,
      seen: seen ?? base ?? undefined,
      sentAt: news.at,
      isRefused: false,
    };
    return {base, ...known, own: news.own, ...sent, unsent: news.own.version > news.version};
  }
  const {event: there, here, at} = news;
  const whole = withReplaced(known, there);
  const own = merge(base ?? {}, here, whole);
  const mayLack = seen !== undefined || (unsent && base !== null);
  const sentAt = unsent ? at : (known?.sentAt ?? at); // an upload may have arrived without an answer
  // Another phone of this user relies on its older copy for a minute, and its upload may take another.
  const isLookedAfter = mayLack && at - sentAt < 2 * MINUTE && here.ownerId === there.ownerId;
  return {
    ...known,
    own,
    base: {...there, answers: shared(there.answers, own.answers), custom: shared(there.custom, own.custom)},
    seen: isLookedAfter ? (seen ?? base ?? undefined) : undefined,
    unsent: unsent || whole !== there,
    seenAt: at,
    sentAt,
  };
}

/** The server's copy with what this phone had sent, where another phone of the same user has replaced that. */
export function withReplaced(record: EventRecord | undefined, there: Scenario): Scenario {
  const {own, base: sent, seen} = record ?? {};
  // A new owner may have taken out what is missing.
  if (!own || !sent || !seen || !isSame(own.transferHistory, there.transferHistory)) return there;
  if (isSame(sent.answers, there.answers)) return there;
  const event = merge(seen, {...there, ...sent, ownerId: there.ownerId}, there);
  return isSame(event.answers, there.answers) ? there : event;
}

/** Whoever signs in next takes what was begun without a sign-in. */
export const NOBODY = 0;

/** Two users of one phone may both have something unsent in an event. */
export const nameOf = (userId: number, localId: string): string => `${userId}___${localId}`;

/** Whether it has to outlive a restart: the server may lack something of it. */
export const mayBeLacking = ({base, seen, unsent, phase}: EventRecord): boolean =>
  unsent || base === null || seen !== undefined || phase !== undefined;

/** One object where two copies have the same. */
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

/** The old values of whatever was changed since. With `withOld` they give the copy of then again. */
export function oldValues(then: Before, now: Scenario): Before {
  const parts = PARTS.filter((name) => then[name] !== now[name]).map((name) => [name, then[name] ?? null]);
  return {
    ...Object.fromEntries(parts),
    answers: oldOnes(then.answers, now.answers),
    custom: oldOnes(then.custom, now.custom),
  };
}

export const withOld = (event: Before, old: Before): Before => ({
  ...event,
  ...old,
  answers: {...event.answers, ...old.answers},
  custom: {...event.custom, ...old.custom},
});
