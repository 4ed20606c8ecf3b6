import {FacilityApi} from '@/core/requests/facility';
import {setter, type Operation} from '@/core/store';
import {ReportLoadStatus} from '@/scenariomodel/constants';

import {findNode, treeOf, withOwnId} from '../definition/lookup';
import type {CareScenarioAction, CareScenarioTree, ListedDefinition} from '../definition/types';
import {removeFirst} from '../lists';
import {load} from '../load';
import {buildScenarioRecord, genNode} from './tree';

export const setScenarioName = setter('SET_SCENARIO_NAME');
/** The open event takes the same action. */
export const setScenarioVersion = setter('SET_SCENARIO_VERSION');
export const setScenarioID = setter('SET_SCENARIO_ID');
export const addSNode = setter('ADD_SNODE');
export const updateSNode = setter('UPDATE_SNODE');
export const _removeSNode = setter('REMOVE_SNODE');
export const setSNodes = setter('SET_SNODES');
export const _addSAction = setter('ADD_SACTION');
export const _removeSAction = setter('REMOVE_SACTION');
export const updateSAction = setter('UPDATE_SACTION');
export const setSActions = setter('SET_SACTIONS');
export const showEditor = () => ({type: 'SHOW_EDITOR'}) as const;
export const hideEditor = () => ({type: 'HIDE_EDITOR'}) as const;
export const setEditorNode = setter('SET_EDITOR_NODE');
export const setEditorParentID = setter('SET_PARENT_ID');
export const setJSON = setter('SET_JSON');
export const setJSONVisible = setter('SET_JSON_VISIBLE');
export const setSaveStatus = setter('SET_SAVE_STATUS');
export const setScenarioList = setter('SET_SCENARIO_LIST');
export const addScenarioList = setter('ADD_SCENARIO_LIST');

/** Puts the edited node into the tree. */
export function commitEditorNode(): Operation {
  return (dispatch, getState) => {
    const {nodes, editorNode, editorParentID} = getState().cseditor;
    dispatch(findNode(editorNode.id, nodes) ? updateSNode(editorNode) : addSNode(editorNode));
    const parent = findNode(editorParentID, nodes);
    if (parent) dispatch(updateSNode({...parent, nodes: [...parent.nodes, editorNode.id]}));
  };
}

/** Changes places with its neighbour. */
export function moveSNode(parentId: string, childId: string, direction: 'up' | 'down'): Operation {
  return (dispatch, getState) => {
    const parent = findNode(parentId, getState().cseditor.nodes);
    const from = parent?.nodes.indexOf(childId) ?? -1;
    const to = direction === 'up' ? from - 1 : from + 1;
    const neighbour = parent?.nodes[to];
    if (!parent || from < 0 || neighbour === undefined) return;
    const nodes = [...parent.nodes];
    nodes[to] = childId;
    nodes[from] = neighbour;
    dispatch(updateSNode({...parent, nodes}));
  };
}

/** What stood under it stays, without a parent. */
export function removeSNode(nodeId: string): Operation {
  return (dispatch, getState) => {
    const {nodes} = getState().cseditor;
    dispatch(_removeSNode(nodeId));
    for (const parent of nodes.filter((node) => node.nodes.includes(nodeId))) {
      dispatch(updateSNode({...parent, nodes: removeFirst(parent.nodes, (id) => id === nodeId)}));
    }
  };
}

/** Removes a child of the edited node, named by its id or its place. */
export function removeSNodeEditor(child: string | number): Operation {
  return (dispatch, getState) => {
    const {editorNode} = getState().cseditor;
    const id = typeof child === 'number' ? editorNode.nodes[child] : child;
    if (id === undefined) return;
    dispatch(removeSNode(id));
    dispatch(setEditorNode({...editorNode, nodes: editorNode.nodes.filter((other) => other !== id)}));
  };
}

/** A new child of the edited node, which gets it in the tree once it is committed. */
export function newSNodeEditor(type: number, title: string, weight = 0): Operation {
  return (dispatch, getState) => {
    const {editorNode} = getState().cseditor;
    const node = genNode(type, title, weight, editorNode.id);
    dispatch(addSNode(node));
    dispatch(setEditorNode({...editorNode, nodes: [...editorNode.nodes, node.id]}));
  };
}

export const newSNode = (type: number, title: string, weight = 0, parentId?: string) =>
  addSNode(genNode(type, title, weight, parentId));

export function addSAction(_: unknown, action: CareScenarioAction): Operation {
  return (dispatch, getState) => {
    const {editorNode} = getState().cseditor;
    dispatch(_addSAction(action));
    dispatch(setEditorNode({...editorNode, actions: [...editorNode.actions, action.id]}));
  };
}

export function removeSAction(actionId: string): Operation {
  return (dispatch, getState) => {
    const {editorNode} = getState().cseditor;
    dispatch(_removeSAction(actionId));
    if (!editorNode.actions.includes(actionId)) return;
    const actions = removeFirst(editorNode.actions, (id) => id === actionId);
    dispatch(setEditorNode({...editorNode, actions}));
  };
}

export function showJSON(): Operation {
  return (dispatch, getState) => {
    dispatch(setJSON(JSON.stringify(buildScenarioRecord(getState().cseditor), null, 2)));
    dispatch(setJSONVisible(true));
  };
}

const edit =
  (id: number, name: string, version: number, {nodes, actions}: CareScenarioTree): Operation =>
  (dispatch) => {
    dispatch(setScenarioID(id));
    dispatch(setScenarioName(name));
    dispatch(setScenarioVersion(version));
    dispatch(setSNodes(nodes));
    dispatch(setSActions(actions));
  };

export const newScenario = () => edit(0, 'New Scenario', 1, {nodes: [], actions: []});

/** Takes a listed definition up for editing. One without a tree, or with one that can't be read, changes nothing. */
export function setScenario(definitionId: number): Operation {
  return (dispatch, getState) => {
    const item = getState().cseditor.list.find(({id}) => id === definitionId);
    const tree = item && readableTree(item);
    if (tree) dispatch(edit(item.id, item.name, item.version, tree));
  };
}

function readableTree(item: ListedDefinition): CareScenarioTree | undefined {
  try {
    return treeOf(item);
  } catch {
    return undefined;
  }
}

export function saveScenario(): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const record = buildScenarioRecord(getState().cseditor);
    await dispatch(
      load<ListedDefinition>(() => FacilityApi.saveScenario(record), {
        loading: [setSaveStatus(ReportLoadStatus.LOADING)],
        done: (saved) => [
          addScenarioList(saved),
          setSaveStatus(ReportLoadStatus.SUCCESS),
          setScenarioID(saved.id),
        ],
        failed: () => [setSaveStatus(ReportLoadStatus.FAIL)],
      }),
    );
    if (getState().cseditor.saveStatus === ReportLoadStatus.SUCCESS) await dispatch(getScenarios());
  };
}

export const getScenarios = () =>
  load<ListedDefinition[]>(FacilityApi.getScenarios, {
    done: (items) => [setScenarioList(items.map(withOwnId))],
  });
