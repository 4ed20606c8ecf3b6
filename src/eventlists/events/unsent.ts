/** What the phone holds and the server has not: it outlives every reload, restart and change of user. */
import type {EventListEntry} from './state';

type KnowsEvent = (localId: string) => boolean;

const belongsTo = ({scenario}: EventListEntry, userId: number) => Number(scenario.ownerId) === Number(userId);

const isNew = ({scenario}: EventListEntry, serverKnows: KnowsEvent) =>
  !scenario.serverId && !serverKnows(scenario.patient_scenario_id);

/**
 * The server's list with the phone's unsent work in it: events that were never created, if they are the user's or
 * nobody's, and the phone's copy of the user's own events that still wait to be sent.
 */
export function withUnsent(
  fromServer: readonly EventListEntry[],
  onPhone: readonly EventListEntry[],
  userId: number,
  serverKnows: KnowsEvent,
): EventListEntry[] {
  const neverCreated = onPhone.filter(
    (entry) => isNew(entry, serverKnows) && (belongsTo(entry, userId) || !entry.scenario.ownerId),
  );
  const waiting = new Map(
    onPhone
      .filter((entry) => entry.pending && belongsTo(entry, userId))
      .map((entry) => [entry.scenario.patient_scenario_id, entry]),
  );
  const joined = fromServer.map((entry): EventListEntry => {
    const own = belongsTo(entry, userId) && waiting.get(entry.scenario.patient_scenario_id);
    if (!own) return {...entry, pending: false};
    const {serverId, status} = entry.scenario;
    return {...entry, pending: true, scenario: {...own.scenario, serverId, status}};
  });
  return [...neverCreated, ...joined];
}

/** Splits a list for a new user: what stays in it, and what is set aside for its owners. */
export function forNewUser(
  entries: readonly EventListEntry[],
  userId: number,
): {stays: EventListEntry[]; aside: EventListEntry[]} {
  const unsent = entries.filter(({pending, scenario}) => pending || !scenario.serverId);
  const isOthers = (entry: EventListEntry) => entry.scenario.ownerId > 0 && !belongsTo(entry, userId);
  return {stays: unsent.filter((entry) => !isOthers(entry)), aside: unsent.filter(isOthers)};
}
