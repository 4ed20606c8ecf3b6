/*
 * Searches the flat lists of a definition, where nodes and actions refer to each other by id, and
 * reads the tree out of a listed definition. A search for one item gives the first match, or null.
 */
import type {CareScenarioAction, CareScenarioNode, CareScenarioTree, ListedDefinition} from './types';

type Nodes = readonly CareScenarioNode[];

export const findNode = (id: string | undefined, nodes: Nodes): CareScenarioNode | null =>
  nodes.find((node) => node.id === id) ?? null;

export const findAction = (id: string, actions: readonly CareScenarioAction[]): CareScenarioAction | null =>
  actions.find((action) => action.id === id) ?? null;

export const findFirst = (type: number, nodes: Nodes): CareScenarioNode | null =>
  nodes.find((node) => node.type === type) ?? null;

/**
 * Keeps the order of the list; without a match the result is an empty array.
 */
export const findAll = (type: number, nodes: Nodes): CareScenarioNode[] =>
  nodes.filter((node) => node.type === type);

export const CareScenarioLookup = {findNode, findAction, findFirst, findAll};

/** The tree of a listed definition. Text that is no JSON throws. */
export function treeOf({scenario}: ListedDefinition): CareScenarioTree | undefined {
  // Empty text counts as no tree, because `JSON.parse` would throw on it.
  if (typeof scenario === 'string') return scenario ? JSON.parse(scenario) : undefined;
  return scenario;
}

/**
 * A copy; the listed item keeps its former `id`.
 */
export const withOwnId = (item: ListedDefinition): ListedDefinition => ({...item, id: item.care_scenario_id});
