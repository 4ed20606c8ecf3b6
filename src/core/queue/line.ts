/** The requests that wait, in their order, and the places where users have signed out between them. */
import type {Item} from './item';
import type {QueuedRequest, RequestResult} from './types';

/** Stands in the line where a user signed out. */
const SIGNED_OUT = 'signed out';
type Place = Item | typeof SIGNED_OUT;

const UPDATE = '/patient/scenario/value';
const QUERY = '/patient/scenario/query';
const TAKE = '/patient/scenario/take';
/** Reads a patient's medical record. */
const PATIENT = 'external/patient';
const CANCELLED: RequestResult = {ok: false, problem: 'CANCEL_ERROR'};

/** Loads a list of events. */
export const isList = ({request}: Item): boolean => request.endPoint === QUERY;

const isItem = (place: Place): place is Item => place !== SIGNED_OUT;
const isSuperseded = (place: Place) => isItem(place) && place.superseded;

export type Line = ReturnType<typeof createLine>;

export function createLine() {
  let places: Place[] = [];
  const items = () => places.filter(isItem);

  function remove(gone: Item): void {
    const place = places.indexOf(gone);
    if (place >= 0) places.splice(place, 1);
  }

  function cancel(which: (item: Item) => boolean, result = CANCELLED): void {
    for (const item of items().filter(which)) {
      remove(item);
      item.cancel.abort();
      item.reject(result);
    }
  }

  return {
    items,
    remove,
    cancel,
    has: (item: Item): boolean => places.includes(item),

    join(item: Item): void {
      places.push(item);
    },
    /** Goes to the front, but stays behind requests of the last user, unless those can't go out anyway. */
    joinInFront(item: Item, ofAll: boolean): void {
      places.splice(ofAll ? 0 : places.lastIndexOf(SIGNED_OUT) + 1, 0, item);
    },
    /** Gives whether there are any. */
    bringToFront(which: (item: Item) => boolean): boolean {
      const chosen: Place[] = items().filter(which);
      places = [...chosen, ...places.filter((place) => !chosen.includes(place))];
      return chosen.length > 0;
    },

    /** The first that may go, past those that wait for something. Lists, which can be large, come last. */
    first(mayGo: (item: Item) => boolean): Item | undefined {
      const ready = items().filter((item) => !item.superseded && mayGo(item));
      return ready.find((item) => !isList(item)) ?? ready[0];
    },
    /**
     * A later status of an event must not be overtaken by an earlier one that is repeated, and who is still taking an
     * event over can't change it yet.
     */
    isHeldBack(item: Item): boolean {
      const {event, request} = item;
      if (!event || request.method === 'GET') return false;
      const before = items().slice(0, items().indexOf(item));
      return before.some(
        (other) =>
          other.resting && other.event === event && (request.lasting || other.request.endPoint === TAKE),
      );
    },
    /** Finished requests leave the head of the line. Callers of outdated ones are told that all went well. */
    clearHead(): void {
      while (places.length && (places[0] === SIGNED_OUT || isSuperseded(places[0]!))) {
        const done = places.shift()!;
        if (isItem(done)) done.resolve({ok: true});
      }
    },

    /** An upload holds the whole event and a query the whole list: only the newest one matters. */
    supersede({endPoint, payload}: QueuedRequest): void {
      const id = payload?.patient_scenario_id;
      const isOlder = ({request}: Item) =>
        request.endPoint === endPoint && (endPoint === QUERY || request.payload?.patient_scenario_id === id);
      if (endPoint !== QUERY && !(endPoint === UPDATE && id)) return;
      for (const item of items().filter(isOlder)) item.superseded = true;
    },
    dropSuperseded(): void {
      places = places.filter((place) => !isSuperseded(place));
    },
    /** Who has gone on to another patient doesn't wait for a slow answer about the one before. */
    leavePatient({endPoint, payload}: QueuedRequest): void {
      const isOfOther = ({request}: Item) =>
        request.endPoint === PATIENT && request.payload?.patient_id !== payload?.patient_id;
      if (endPoint === PATIENT) cancel(isOfOther);
    },

    signOut(dropAll: boolean): void {
      const stays = (place: Place) => !dropAll || (isItem(place) && place.request.bearer !== undefined);
      places = [...places.filter(stays), SIGNED_OUT];
    },
    /** Whether its user has signed out since. A sign-in may have overtaken the sign-out of the user before. */
    endedBySignOut: (item: Item): boolean =>
      !places.includes(item) || (!item.priority && places.lastIndexOf(SIGNED_OUT) > places.indexOf(item)),

    clear(): void {
      places = [];
    },
  };
}
