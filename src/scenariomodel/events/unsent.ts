/** What the phone holds and the server has not: it outlives every reload, restart and change of user. */
import {isOwnedBy} from '@/core/owner';
import {merge} from '@/scenariomodel/scenario/merge';
import {baseOf, oldValues} from '@/scenariomodel/scenario/serverCopy';

import type {EventListEntry} from './state';

type KnowsEvent = (localId: string) => boolean;

export const belongsTo = ({scenario}: EventListEntry, userId: number) => isOwnedBy(scenario, userId);

const isNew = ({scenario}: EventListEntry, serverKnows: KnowsEvent) =>
  !scenario.serverId && !serverKnows(scenario.patient_scenario_id);

const idOf = ({scenario}: EventListEntry): string => scenario.patient_scenario_id;

/** The entries that wait to be sent in this user's name, by their events' local ids. */
const waitingFor = (entries: readonly EventListEntry[], userId: number) =>
  new Map(
    entries.filter((entry) => entry.pending && belongsTo(entry, userId)).map((entry) => [idOf(entry), entry]),
  );

/** Sent, but another phone of the user may replace it yet: the next look at the server's copy tells. */
const toLookAfter = (entries: readonly EventListEntry[], userId: number) =>
  new Map(
    entries
      .filter((entry) => entry.lastSeen && belongsTo(entry, userId))
      .map((entry) => [idOf(entry), entry]),
  );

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

/**
 * The server's list with the phone's unsent work in it: events that were never created, if they are the user's or
 * nobody's, and the phone's copy of the user's own events that still wait to be sent. These stay where the user has
 * put them, whatever the server thinks: its answer may be older than the end of an event.
 */
export function withUnsent(
  fromServer: readonly EventListEntry[],
  onPhone: readonly EventListEntry[],
  inOtherList: readonly EventListEntry[],
  userId: number,
  serverKnows: KnowsEvent,
  unsentStatus: (localId: string) => string | undefined = () => undefined,
): EventListEntry[] {
  const isElsewhere = (row: EventListEntry) => {
    const status = unsentStatus(idOf(row));
    return (
      status !== undefined && (status === 'deleted' || (status === 'active') !== (row.status === 'active'))
    );
  };
  const waiting = waitingFor(onPhone, userId);
  const moved = waitingFor(inOtherList, userId);
  const rows = fromServer.filter(
    (row) => !isElsewhere(row) && !(belongsTo(row, userId) && moved.has(idOf(row))),
  );
  const listed = new Set(rows.map(idOf));
  const sent = toLookAfter(onPhone, userId);
  const sentElsewhere = toLookAfter(inOtherList, userId);
  const onlyHere = onPhone.filter(
    (entry) =>
      !listed.has(idOf(entry)) &&
      (waiting.has(idOf(entry)) ||
        (sent.has(idOf(entry)) && !sentElsewhere.has(idOf(entry))) ||
        unsentStatus(idOf(entry)) !== undefined ||
        (isNew(entry, serverKnows) && (belongsTo(entry, userId) || !entry.scenario.ownerId))),
  );
  const withOwn = rows.map((row): EventListEntry => {
    const id = idOf(row);
    const own =
      waiting.get(id) ?? (belongsTo(row, userId) ? (sent.get(id) ?? sentElsewhere.get(id)) : undefined);
    return own ? joined(row, own) : {...row, pending: false};
  });
  return [...onlyHere, ...withOwn];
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
export function withKept(
  entries: readonly EventListEntry[],
  kept: readonly EventListEntry[],
): EventListEntry[] {
  const byId = new Map(kept.map((entry) => [idOf(entry), entry]));
  const known = new Set(entries.map(idOf));
  const withOwn = entries.map((entry) => {
    const own = byId.get(idOf(entry));
    if (!own) return entry;
    return entry.pending ? both(entry, own) : joined(entry, own);
  });
  return [...kept.filter((entry) => !known.has(idOf(entry))), ...withOwn];
}

/** Splits a list for a new user: what stays in it, and what is set aside for its owners. */
export function forNewUser(
  entries: readonly EventListEntry[],
  userId: number,
): {stays: EventListEntry[]; aside: EventListEntry[]} {
  const unsent = entries.filter(({pending, scenario}) => pending || !scenario.serverId);
  const isNobodys = ({scenario}: EventListEntry) => !scenario.ownerId && !scenario.serverId;
  const stays = unsent.filter((entry) => belongsTo(entry, userId) || isNobodys(entry));
  const aside = unsent.filter((entry) => entry.scenario.ownerId > 0 && !belongsTo(entry, userId));
  return {stays, aside};
}
