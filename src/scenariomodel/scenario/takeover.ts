import type {Scenario} from '../types';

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

/** Events of which nothing is to go up before the server has said something else. A restart ends that. */
const heldBack = new Set<string>();

export function holdBack(localId: string): () => void {
  heldBack.add(localId);
  return () => void heldBack.delete(localId);
}
