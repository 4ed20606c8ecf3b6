/**
 * What this phone knows about the copies of an event. There is one record for each event that is open, or of which the
 * server may lack something. Any news of the event goes through `after`, which makes the next record.
 */
import {operations} from '@/core/runtime';

import type {Scenario} from '../types';
import {isSame, joinedFields, latestTime} from './joining';
import {merge, type Before} from './merge';
import {patientAt, placeIn, whoIn, type Identity} from './patient';

export interface EventRecord {
  /** This phone's copy. */
  own: Scenario;
  /** The server's copy that this phone saw last: all of it is in `own`. Null if the server has never had the event. */
  base: Before | null;
  /**
   * The last upload since. It may have got lost on its way, or another phone may have replaced it at the same moment. So
   * it stays until the server's copy was seen again.
   */
  sent?: Before;
  /** The server has accepted it. */
  isAccepted?: boolean;
  /** An upload was repeated because its name was missing. If it is missing again, the server drops the names. */
  isSentAgain?: boolean;
  /** The patient, as sent alone since `base`. If the server's copy has another one than `base`, it has had this one. */
  sentPatient?: Identity;
  /** The server has not accepted all entries of `own`. */
  unsent: boolean;
  /** The user has ended, resumed or deleted the event, and the server has not agreed yet. */
  untold?: Untold;
  /** While this is set, nothing is uploaded before the server has been asked. */
  phase?: Phase;
  /** When this phone last saw the server's copy, in milliseconds. */
  seenAt?: number;
  /** The server has answered the last upload, but didn't accept it. */
  isRefused?: boolean;
  /** How often the server has failed to show its copy since it last did. */
  failedLooks?: number;
  /** The user knows that the code was ended elsewhere. It goes on here. */
  isEndKnown?: boolean;
}

export type Status = 'active' | 'complete' | 'deleted';

export interface Untold {
  status: Status;
  /** Whether to tell the team once the server agrees. */
  notify: boolean;
}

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
  /** By the code's clock, and not before the last entry that this phone knew then: a later one is from elsewhere. */
  leftAt: number;
}

export type RecordNews =
  /** Something was entered here. */
  | {is: 'entered'; event: Scenario}
  /** This is on its way to the server. */
  | {is: 'sent'; event: Scenario}
  /** The server, or the new owner, has everything up to a version. */
  | {is: 'accepted'; event?: undefined; version: number}
  /** The server's copy of an event that this user owns. `here` is the copy on the screen. */
  | {is: 'read'; event: Scenario; here: Scenario; at: number}
  /** An event as the server has it, or once had it. It was opened here, or somebody else owns it. */
  | {is: 'shown'; event: Scenario; at?: number}
  /** The owner has shown the event live. The server may not have all of it yet. */
  | {is: 'followed'; event: Scenario};

export function after(known: EventRecord | undefined, news: RecordNews): EventRecord {
  const record: EventRecord = known ?? {own: news.event!, base: {}, unsent: false};
  const {own, base, sent, sentPatient, untold} = record;
  const withStatus = (event: Scenario) => (untold ? {...event, status: untold.status} : event);
  switch (news.is) {
    case 'shown':
      return {own: withStatus(news.event), base: news.event, unsent: false, untold, seenAt: news.at};
    case 'followed':
      return {own: withStatus(news.event), base: base && inBoth(news.event, base), unsent: false, untold};
    case 'entered':
      return {...record, own: {...news.event, uploads: own.uploads}, unsent: true};
    case 'sent':
      return {...record, sent: news.event, isAccepted: false};
    case 'accepted': {
      const unsent = own.version > news.version;
      const isAccepted = sent?.version === news.version || record.isAccepted;
      return {...record, base: base ?? sent ?? {}, unsent, isAccepted, isRefused: false};
    }
    case 'read': {
      const {event: there, here, at} = news;
      const before = sharedCopy(record, there);
      const isReplaced = before !== (sent ?? base);
      const knownBy = (part: typeof whoIn) =>
        sentPatient && !isSame(part(there), part(before)) ? sentPatient : (before as Identity);
      const patient = patientAt(knownBy(whoIn), knownBy(placeIn));
      const joined = withStatus({...merge({...before, ...patient}, here, there), uploads: there.uploads});
      return {
        ...record,
        own: joined,
        base: {
          ...there,
          answers: shared({...there.answers}, {...joined.answers}),
          custom: shared(there.custom, joined.custom),
        },
        sent: undefined,
        sentPatient: undefined,
        unsent: record.unsent || isReplaced,
        isSentAgain: !there.uploads && (record.isSentAgain || isReplaced),
        failedLooks: 0,
        seenAt: at,
      };
    }
  }
}

/**
 * The latest copy that is contained in the server's: whatever the server's lacks of it was removed. If another phone has
 * replaced the last upload, that is the copy before it. If there is none, nothing counts as removed.
 */
export function sharedCopy({base, sent, isSentAgain}: EventRecord, there: Scenario): Before {
  const isIn = ({uploads = {}, answers}: Before) =>
    there.uploads
      ? Object.entries(uploads).every(([phone, number]) => there.uploads![phone]! >= number)
      : isSentAgain || !Object.keys(uploads).length || isSame(answers, there.answers);
  return [sent, base].find((copy) => copy && isIn(copy)) ?? {};
}

/**
 * What the server's copy has in common with one that may be older. If the user takes the event over as it is shown, the
 * rest was added by its owner, not removed here.
 */
function inBoth(shown: Scenario, base: Before): Before {
  const all = joinedFields(undefined, shown.answers, base.answers);
  const answers = joinedFields(all, shown.answers, base.answers);
  const older = latestTime(shown.answers) < latestTime(base.answers) ? shown : base;
  return {...older, answers, uploads: base.uploads};
}

/** What the server has accepted of the event, as far as this phone knows. */
export const acceptedCopy = ({base, sent, isAccepted}: EventRecord): Before =>
  (isAccepted && sent) || base || {};

/** The user of whatever was begun before anybody had signed in. The next user who signs in takes it. */
export const NOBODY = 0;

/** Includes the user, because two users of one phone may both have unsent work in the same event. */
export const nameOf = (userId: number, localId: string): string => `${userId}___${localId}`;

/** Whether something that the user has done in the event has not reached the server. */
export const isPending = ({unsent, untold}: EventRecord): boolean => unsent || untold !== undefined;

/** Whether the record must survive a restart, because the server may lack something of it. */
export const mayBeLacking = (record: EventRecord): boolean =>
  isPending(record) || record.base === null || record.sent !== undefined || record.phase !== undefined;

/** Adds what another run of the app had entered in the same event. It may have seen an older copy of the server's. */
export function withLeft(record: EventRecord, left: EventRecord): EventRecord {
  if (!mayBeLacking(record) && record.own.ownerId !== left.own.ownerId) return left;
  const {untold = left.untold, phase = left.phase} = record;
  const own = operations().concluded(merge(left.base ?? {}, record.own, left.own));
  return {...record, own, unsent: true, untold, phase};
}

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
  'uploads',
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
