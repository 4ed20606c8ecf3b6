/**
 * Entries that the Interventions screen has collected and not yet saved into the event. One list for the whole app,
 * in memory only. The entries themselves are handed out: the screen changes their answers in place.
 */
export interface NeuroCollectorEntry {
  /** The group or question that the entry belongs to. */
  parentId: number;
  id: number;
  time: string;
  type: string;
  answer: any;
}

let entries: NeuroCollectorEntry[] = [];

/** A tile is one choice for its parent, whichever tile it is. */
export function updateNeurologicalFunctions(given: NeuroCollectorEntry): void {
  const {parentId, id, time, type, answer} = given;
  const found = entries.find(
    (entry) => entry.parentId === parentId && (type === 'navTile' || entry.id === id),
  );
  if (found) Object.assign(found, {answer, time});
  else entries.push({parentId, id, time, type, answer});
}

export const getPupillaryCollectionData = ({id}: {id: number}): NeuroCollectorEntry[] =>
  entries.filter((entry) => entry.parentId === id);

export function deletePupillaryCollectionData(id: number, parentId: number): void {
  entries = entries.filter((entry) => entry.id !== id || entry.parentId !== parentId);
}

export function clearNeurologicalData(): void {
  entries = [];
}
