import {setter, type Operation, type StoreState} from '@/core/store';

import {findNode} from '../definition/lookup';
import {ActionKind, type CareScenarioNode, type CareScenarioTree} from '../definition/types';
import {actionFor, applySiblingRules, isSameAnswer, propagateWeight} from './answers';
import {startNodeTimer, stopNodeTimer} from './timers';

export const _setScenarioPage = setter('SET_SCENARIO_PAGE');
export const setScenarioModalVisible = setter('SET_SCENARIO_MODAL_VISIBLE');
export const _addAnswer = setter('ADD_ANSWER');
export const _updateAnswer = setter('UPDATE_ANSWER');
export const removeAnswer = setter('REMOVE_ANSWER');
export const pushPageHx = setter('PUSH_PAGE_HX');
export const popPageHx = () => ({type: 'POP_PAGE_HX'}) as const;
export const clearPageHx = () => ({type: 'CLEAR_PAGE_HX'}) as const;
export const setInitials = setter('SET_INITIALS');
export const setRoom = setter('SET_ROOM');
export const setFacility = setter('SET_FACILITY');

/** The definition that runs. Mostly the title of a screen stands in its place: then nothing does. */
function runningTree({portalscenario: {current}}: StoreState): CareScenarioTree | undefined {
  const tree = typeof current === 'string' ? undefined : current?.scenario;
  return typeof tree === 'object' && tree.nodes ? tree : undefined;
}

/** Answers a node. Choosing an option again takes it back. */
export function setAnswer(nodeId: string, value: unknown, weight?: number): Operation {
  return (dispatch, getState) => {
    const tree = runningTree(getState());
    const node = tree && findNode(nodeId, tree.nodes);
    if (!node) return;
    const before = getState().activecs.answers;
    dispatch(_updateAnswer({id: nodeId, parent_id: node.parent_id, value, weight}));
    for (const gone of applySiblingRules(node, tree.nodes, before)) dispatch(removeAnswer(gone));
    for (const carried of propagateWeight(node, tree.nodes, getState().activecs.answers)) {
      dispatch(_updateAnswer(carried));
    }
    dispatch(runNodeActions(node, tree));
  };
}

function runNodeActions(node: CareScenarioNode, {actions}: CareScenarioTree): Operation {
  return (dispatch, getState) => {
    const {id, parent_id} = node;
    const answer = getState().activecs.answers.find(isSameAnswer({id, parent_id}));
    const action = answer && actionFor(node, actions ?? [], answer);
    if (!action) return;
    const {action_type, target} = action;
    if (action_type === ActionKind.ATJUMP) dispatch(setScenarioPage(target));
    if (action_type === ActionKind.ATHIDE) dispatch(setScenarioModalVisible(''));
    if (action_type === ActionKind.ATSHOW) dispatch(setScenarioModalVisible(target));
    if (action_type === ActionKind.ATSTARTTIMER) dispatch(startNodeTimer(answer.value, target));
    if (action_type === ActionKind.ATSTOPTIMER) dispatch(stopNodeTimer(target));
  };
}

export function setScenarioPage(pageId: string): Operation {
  return (dispatch, getState) => {
    const {page} = getState().activecs;
    if (page) dispatch(pushPageHx(page));
    dispatch(_setScenarioPage(pageId));
  };
}

export function goBack(): Operation {
  return (dispatch, getState) => {
    const last = getState().activecs.pageHistory.at(-1);
    if (last === undefined) return;
    dispatch(_setScenarioPage(last));
    dispatch(popPageHx());
  };
}
