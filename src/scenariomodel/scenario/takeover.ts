/**
 * Events that this phone is taking over. Until the previous owner's latest entries have arrived, nothing of such an
 * event is uploaded: this phone's older copy would wipe them.
 */
const underWay = new Set<string>();

export const isTakingOver = (localId: string): boolean => underWay.has(localId);

export const beginTakeover = (localId: string): void => void underWay.add(localId);

export const endTakeover = (localId: string): void => void underWay.delete(localId);
