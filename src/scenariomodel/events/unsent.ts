/** What the phone holds and the server has not: it outlives every reload, restart and change of user. */
import {isOwnedBy} from '@/core/owner';
import {merge} from '@/scenariomodel/scenario/merge';
import {baseOf, oldValues} from '@/scenariomodel/scenario/serverCopy';

import type {EventListEntry} from './state';

type Entries = readonly EventListEntry[];

export const belongsTo = ({scenario}: EventListEntry, userId: number) => isOwnedBy(scenario, userId);

const idOf = ({scenario}: EventListEntry): string => scenario.patient_scenario_id;

const byId = (entries: Entries) => new Map(entries.map((entry) => [idOf(entry), entry]));

/** A row of the server with what the phone has not sent yet, or was not seen there since. */
function joined(row: EventListEntry, own: EventListEntry): EventListEntry {
  const {serverId, status} = row.scenario;
  const {pending, takeover, unattended, before, lastSeen} = own;
  return {
    ...row,
    pending,
    takeover,
    unattended,
    before,
    lastSeen,
    scenario: {...own.scenario, serverId, status},
  };
}

/** What the phone knows beside the server's answer. */
export interface PhoneLists {
  userId: number;
  /** The list that is loaded, as it was until now, and the other one: active or archived. */
  listed: Entries;
  inOtherList: Entries;
  serverKnows(localId: string): boolean;
  /** What the user has made of an event, as long as the server has not confirmed it. */
  unsentStatus(localId: string): string | undefined;
}

/**
 * The server's list with the phone's unsent work in it: events that were never created, if they are the user's or
 * nobody's, and the phone's copy of the user's own events that still wait to be sent. These stay where the user has
 * put them, whatever the server thinks: its answer may be older than the end of an event.
 */
export function withUnsent(fromServer: Entries, phone: PhoneLists): EventListEntry[] {
  const {userId, listed, inOtherList, serverKnows, unsentStatus} = phone;
  const own = (entries: Entries) => entries.filter((entry) => belongsTo(entry, userId));
  const waiting = (entries: Entries) => byId(own(entries).filter(({pending}) => pending));
  /** Sent, but another phone of the user may replace it yet: the next look at the server's copy tells. */
  const lookedAfter = (entries: Entries) => byId(own(entries).filter(({lastSeen}) => lastSeen));
  const [waitsHere, waitsThere] = [waiting(listed), waiting(inOtherList)];
  const [sentHere, sentThere] = [lookedAfter(listed), lookedAfter(inOtherList)];

  const hasLeft = (row: EventListEntry): boolean => {
    const status = unsentStatus(idOf(row));
    const isActive = row.status === 'active';
    if (status && (status === 'deleted' || (status === 'active') !== isActive)) return true;
    return belongsTo(row, userId) && waitsThere.has(idOf(row));
  };
  const staysWithoutRow = (entry: EventListEntry): boolean => {
    const id = idOf(entry);
    const isNew = !entry.scenario.serverId && !serverKnows(id);
    return (
      waitsHere.has(id) ||
      (sentHere.has(id) && !sentThere.has(id)) ||
      unsentStatus(id) !== undefined ||
      (isNew && (belongsTo(entry, userId) || !entry.scenario.ownerId))
    );
  };
  const withOwnWork = (row: EventListEntry): EventListEntry => {
    const id = idOf(row);
    const sent = belongsTo(row, userId) ? (sentHere.get(id) ?? sentThere.get(id)) : undefined;
    const work = waitsHere.get(id) ?? sent;
    return work ? joined(row, work) : {...row, pending: false};
  };

  const rows = fromServer.filter((row) => !hasLeft(row));
  const hasRow = byId(rows);
  const onlyHere = listed.filter((entry) => !hasRow.has(idOf(entry)) && staysWithoutRow(entry));
  return [...onlyHere, ...rows.map(withOwnWork)];
}

/** Two copies that both hold unsent work of the same user. */
function both(entry: EventListEntry, own: EventListEntry): EventListEntry {
  const scenario = merge(baseOf(own), entry.scenario, own.scenario);
  return {
    ...entry,
    takeover: entry.takeover ?? own.takeover,
    unattended: entry.unattended ?? own.unattended,
    before: oldValues(baseOf(entry), scenario),
    scenario,
  };
}

/** Puts back what was kept for a user while somebody else used the phone. */
export function withKept(entries: Entries, kept: Entries): EventListEntry[] {
  const [known, back] = [byId(entries), byId(kept)];
  const withOwn = entries.map((entry) => {
    const own = back.get(idOf(entry));
    if (!own) return entry;
    return entry.pending ? both(entry, own) : joined(entry, own);
  });
  return [...kept.filter((entry) => !known.has(idOf(entry))), ...withOwn];
}

/** Splits a list for a new user: what stays in it, and what is set aside for its owners. */
export function forNewUser(
  entries: Entries,
  userId: number,
): {stays: EventListEntry[]; aside: EventListEntry[]} {
  const unsent = entries.filter(({pending, scenario}) => pending || !scenario.serverId);
  const isNobodys = ({scenario}: EventListEntry) => !scenario.ownerId && !scenario.serverId;
  const stays = unsent.filter((entry) => belongsTo(entry, userId) || isNobodys(entry));
  const aside = unsent.filter((entry) => entry.scenario.ownerId > 0 && !belongsTo(entry, userId));
  return {stays, aside};
}
