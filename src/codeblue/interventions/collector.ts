/**
 * Entries that the Interventions screen has collected and not yet saved into the event: in memory only, for the event
 * that is open.
 */
import type {QuestionDefinition} from '@/scenariomodel/types';

export interface NeuroCollectorEntry {
  /** The group or question that the entry belongs to. */
  parentId: number;
  id: number;
  time: string;
  type: string;
  answer: any;
}

type Group = {name: string};

let entries: readonly NeuroCollectorEntry[] = [];
let patient = '';
const listeners = new Set<() => void>();

/** Each change makes a new list, and new entries for the changed ones. */
function replace(list: readonly NeuroCollectorEntry[]): void {
  entries = list;
  listeners.forEach((listener) => listener());
}

export const collectedEntries = () => entries;

export function onCollectorChange(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** What was entered for one patient is never saved for the next. An event that is opened again keeps its entries. */
export function collectFor(localId: string): void {
  if (!localId || localId === patient) return;
  patient = localId;
  replace([]);
}

/** A tile is one choice for its parent, whichever tile it is. */
export function updateNeurologicalFunctions(given: NeuroCollectorEntry): void {
  const {parentId, id, time, type, answer} = given;
  const found = entries.find(
    (entry) => entry.parentId === parentId && (type === 'navTile' || entry.id === id),
  );
  if (found) replace(entries.map((entry) => (entry === found ? {...entry, answer, time} : entry)));
  else replace([...entries, {parentId, id, time, type, answer}]);
}

const inGroup = ({name}: Group, questions: readonly QuestionDefinition[]) =>
  questions.filter(({groups}) => Array.isArray(groups) && groups.includes(name));

export const getNeurologicalFunctionsData = ({
  parentId,
  id,
}: Pick<NeuroCollectorEntry, 'parentId' | 'id'>): NeuroCollectorEntry | undefined =>
  entries.find((entry) => entry.parentId === parentId && entry.id === id);

/** What was entered for the questions of a group. */
export const getSectionData = (
  group: Group,
  questions: readonly QuestionDefinition[],
): NeuroCollectorEntry[] => getEntriesWithParentIds(inGroup(group, questions).map(({id}) => id));

/** The screen sets each question's `count` to the score of what was chosen. */
export const getSectionSum = (group: Group, questions: readonly QuestionDefinition[]): number =>
  inGroup(group, questions).reduce((sum, {count}) => sum + (count || 0), 0);

export const getPupillarySectionData = ({id}: {id: number}): NeuroCollectorEntry[] => getEntriesWithIds([id]);

export const getPupillaryCollectionData = ({id}: {id: number}): NeuroCollectorEntry[] =>
  getEntriesWithParentIds([id]);

export const getEntriesWithParentIds = (ids: readonly number[]): NeuroCollectorEntry[] =>
  entries.filter(({parentId}) => ids.includes(parentId));

export const getEntriesWithIds = (ids: readonly number[]): NeuroCollectorEntry[] =>
  entries.filter(({id}) => ids.includes(id));

/** Whether the entry holds an answer to one of these questions. */
export function hasSubAnswersEntriesWithIds(ids: readonly number[], id: number): boolean {
  const [entry] = getEntriesWithIds([id]);
  return Object.keys(entry?.answer?.subAnswers ?? {}).some((key) => ids.includes(Number(key)));
}

export function deletePupillaryCollectionData(id: number, parentId: number): void {
  replace(entries.filter((entry) => entry.id !== id || entry.parentId !== parentId));
}

export function clearNeurologicalData(): void {
  replace([]);
}
