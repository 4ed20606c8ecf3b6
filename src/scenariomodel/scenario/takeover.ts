import type {Scenario} from '../types';
import type {Before} from './merge';

/** A request to take an event over that the server has not answered yet. */
export interface Takeover {
  /** The event as this phone had it at that moment. */
  event: Scenario;
  ownerBefore: number;
}

/**
 * Events that this phone is taking over. Until the previous owner's latest entries have arrived, nothing of such an
 * event is uploaded: this phone's older copy would wipe them. The list of events keeps the take-over across a
 * restart, with whatever was entered since.
 */
const underWay = new Map<string, Takeover>();

export const takeoverOf = (localId: string): Takeover | undefined => underWay.get(localId);

export const isTakingOver = (localId: string): boolean => underWay.has(localId) || heldBack.has(localId);

export const beginTakeover = (takeover: Takeover): void =>
  void underWay.set(takeover.event.patient_scenario_id, takeover);

export const endTakeover = (localId: string): void => void underWay.delete(localId);

/** The end of a code whose phone was left for too long. It counts once nobody has gone on with the code elsewhere. */
export interface UnattendedEnd {
  leftAt: number;
  /** This phone had already heard of entries made since on another one. */
  goesOn?: boolean;
  /** The old values of what it has changed. */
  undo: Before;
}

/** Nothing of such a code is to go up before the server has been asked. The list of events keeps the end as well. */
const heldBack = new Map<string, UnattendedEnd | undefined>();

export const unattendedEndOf = (localId: string): UnattendedEnd | undefined => heldBack.get(localId);

export const holdBack = (localId: string, end?: UnattendedEnd): void => void heldBack.set(localId, end);

export const letGo = (localId: string): void => void heldBack.delete(localId);
