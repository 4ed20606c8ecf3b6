/** The answers of a run, and what follows from one. */
import {findAction, findNode} from '../definition/lookup';
import {
  ActionKind,
  CriteriaType,
  NodeType,
  type CareScenarioAction,
  type CareScenarioNode,
} from '../definition/types';

export interface CareScenarioAnswer {
  /** Of the node. */
  id: string;
  /** 0 for the reading of a timer, which so stands beside the answer of the timer's own node. */
  parent_id: string | number | undefined;
  value: unknown;
  weight?: number;
  /** When a timer began, in milliseconds since 1970, and what makes it tick. */
  time?: number;
  timer?: ReturnType<typeof setInterval>;
}

type Answers = readonly CareScenarioAnswer[];
type Key = Pick<CareScenarioAnswer, 'id' | 'parent_id'>;

export const isSameAnswer =
  ({id, parent_id}: Key) =>
  (other: Key): boolean =>
    other.id === id && other.parent_id === parent_id;

export const findAnswer = (id: string, parent_id: Key['parent_id'], answers: Answers): number =>
  answers.findIndex(isSameAnswer({id, parent_id}));

export const findAnswerByID = (id: string, answers: Answers): number =>
  answers.findIndex((answer) => answer.id === id);

export const findAnswerByParent = (parent_id: Key['parent_id'], answers: Answers): number[] =>
  answers.flatMap((answer, place) => (answer.parent_id === parent_id ? [place] : []));

export const filterData = <T extends {id: unknown}>(id: T['id'], list: readonly T[]): T | null =>
  list.find((entry) => entry.id === id) ?? null;

/** The answers that go when an option is chosen: itself when it was chosen before, else those beside it. */
export function applySiblingRules(
  node: CareScenarioNode,
  nodes: readonly CareScenarioNode[],
  before: Answers,
): Key[] {
  const question = findNode(node.parent_id, nodes);
  if (node.type !== NodeType.NTANSWER || !question) return [];
  if (before.some(isSameAnswer(node as Key))) return [node as Key];
  const takesOne = question.type === NodeType.NTSINGLECHOICE || question.type === NodeType.NTYESNO;
  return takesOne ? before.filter(({parent_id}) => parent_id === node.parent_id) : [];
}

/** The answers above a node, with its weight carried up to the root. Links that form a loop end at the first repeat. */
export function propagateWeight(
  node: CareScenarioNode,
  nodes: readonly CareScenarioNode[],
  answers: Answers,
): CareScenarioAnswer[] {
  const carried: CareScenarioAnswer[] = [];
  if (!node.weight) return carried;
  const visited = new Set([node.id]);
  let child = node;
  let {weight} = node;
  for (;;) {
    const parent = findNode(child.parent_id, nodes);
    if (!parent || visited.has(parent.id)) return carried;
    visited.add(parent.id);
    const {id, parent_id} = parent;
    const answer = answers.find(isSameAnswer({id, parent_id}));
    if (answer) weight = (answer.weight ?? 0) + child.weight;
    carried.push(answer ? {...answer, weight} : {id, parent_id, value: 0, weight});
    child = parent;
  }
}

export function meetsCriterion(type: number, criteria: number, weight: number | undefined): boolean {
  if (type === CriteriaType.CTNOCRITERIA) return true;
  if (weight === undefined) return false;
  if (type === CriteriaType.CTEQUAL) return weight === criteria;
  if (type === CriteriaType.CTLESS) return weight < criteria;
  if (type === CriteriaType.CTLESSOREQUAL) return weight <= criteria;
  if (type === CriteriaType.CTGREATER) return weight > criteria;
  return type === CriteriaType.CTGREATEROREQUAL && weight >= criteria;
}

/** The action that an answer sets off: the first one whose criterion it meets. A few kinds never run here. */
export const actionFor = (
  node: CareScenarioNode,
  actions: readonly CareScenarioAction[],
  {weight}: CareScenarioAnswer,
): CareScenarioAction | undefined =>
  node.actions
    .map((id) => findAction(id, actions))
    .find(
      (action): action is CareScenarioAction =>
        action !== null &&
        action.action_type >= ActionKind.ATNOACTION &&
        action.action_type <= ActionKind.ATEXIT &&
        meetsCriterion(action.criteria_type, action.criteria, weight),
    );
