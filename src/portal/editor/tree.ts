/** The tree of a definition while it is edited. */
import {timeUuid} from '@/platform/random';

import {findAction, findNode} from '../definition/lookup';
import type {CareScenarioAction, CareScenarioDefinition, CareScenarioNode} from '../definition/types';
import type {EditorState} from './state';

type Nodes = readonly CareScenarioNode[];

export const genNode = (type: number, title: string, weight = 0, parent_id?: string): CareScenarioNode => ({
  id: timeUuid(),
  parent_id,
  value_id: 0,
  title,
  weight,
  type,
  actions: [],
  nodes: [],
  props: [],
});

export const editorChildNodes = (ids: readonly string[], nodes: Nodes): CareScenarioNode[] =>
  ids.flatMap((id) => findNode(id, nodes) ?? []);

export const childNodes = (id: string, nodes: Nodes): CareScenarioNode[] =>
  editorChildNodes(findNode(id, nodes)?.nodes ?? [], nodes);

export const childActions = (
  actions: readonly CareScenarioAction[],
  node: CareScenarioNode,
): CareScenarioAction[] => node.actions.flatMap((id) => findAction(id, actions) ?? []);

/** The definition as it is saved: each child once, and under the first node that lists it. */
export function buildScenarioRecord({
  id,
  name,
  version,
  nodes,
  actions,
}: EditorState): CareScenarioDefinition {
  const parents = new Map<string, string>();
  for (const node of nodes) {
    for (const child of node.nodes) if (!parents.has(child)) parents.set(child, node.id);
  }
  const saved = nodes.map((node) => ({
    ...node,
    parent_id: parents.get(node.id) ?? '',
    nodes: [...new Set(node.nodes)],
  }));
  return {id, name, version, scenario: {nodes: saved, actions}};
}
