/**
 * Entries that the Interventions screen has collected but not saved yet. They are kept in memory, for the open event
 * only.
 */
import type {PupilEntry} from '@/scenariomodel/answerForms';
import type {QuestionDefinition} from '@/scenariomodel/types';

export interface NeuroCollectorEntry {
  /** The group or question that the entry belongs to. */
  parentId: number;
  id: number;
  time: string;
  type: string;
  answer: any;
  /** What was noted on a pupil when it was last added. */
  added?: PupilEntry['subAnswers'];
}

type Group = {name: string};

let entries: readonly NeuroCollectorEntry[] = [];
let patient = '';
const listeners = new Set<() => void>();

/** Every change makes a new list, with new objects for the changed entries. */
function replace(list: readonly NeuroCollectorEntry[]): void {
  entries = list;
  listeners.forEach((listener) => listener());
}

export const collectedEntries = () => entries;

export function onCollectorChange(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/**
 * Starts collecting for an event. Entries for one patient are never saved for the next. If the same event is opened
 * again, it keeps its entries.
 */
export function collectFor(localId: string): void {
  if (!localId || localId === patient) return;
  patient = localId;
  replace([]);
}

/** Stores a collected entry. Each parent has only one chosen tile, so another tile replaces it. */
export function updateNeurologicalFunctions(given: NeuroCollectorEntry): void {
  const {parentId, id, time, type, answer, added} = given;
  const found = entries.find(
    (entry) => entry.parentId === parentId && (type === 'navTile' || entry.id === id),
  );
  const isAdded = added && {added};
  if (found)
    replace(entries.map((entry) => (entry === found ? {...entry, answer, time, ...isAdded} : entry)));
  else replace([...entries, {parentId, id, time, type, answer, ...isAdded}]);
}

const inGroup = ({name}: Group, questions: readonly QuestionDefinition[]) =>
  questions.filter(({groups}) => Array.isArray(groups) && groups.includes(name));

export const getNeurologicalFunctionsData = ({
  parentId,
  id,
}: Pick<NeuroCollectorEntry, 'parentId' | 'id'>): NeuroCollectorEntry | undefined =>
  entries.find((entry) => entry.parentId === parentId && entry.id === id);

/** Everything that was entered for the questions of a group. */
export const getSectionData = (
  group: Group,
  questions: readonly QuestionDefinition[],
): NeuroCollectorEntry[] => getEntriesWithParentIds(inGroup(group, questions).map(({id}) => id));

/** Adds up the scores of a group. The screen stores the score of each chosen answer in the question's `count`. */
export const getSectionSum = (group: Group, questions: readonly QuestionDefinition[]): number =>
  inGroup(group, questions).reduce((sum, {count}) => sum + (count || 0), 0);

export const getPupillarySectionData = ({id}: {id: number}): NeuroCollectorEntry[] => getEntriesWithIds([id]);

export const getPupillaryCollectionData = ({id}: {id: number}): NeuroCollectorEntry[] =>
  getEntriesWithParentIds([id]);

export const getEntriesWithParentIds = (ids: readonly number[]): NeuroCollectorEntry[] =>
  entries.filter(({parentId}) => ids.includes(parentId));

export const getEntriesWithIds = (ids: readonly number[]): NeuroCollectorEntry[] =>
  entries.filter(({id}) => ids.includes(id));

/** Whether the entry answers one of these questions. */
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
