/**
 * A guided procedure as a hospital defines it: a tree of pages, questions and answers, and the actions that an
 * answer sets off. The names are those of the stored records.
 */
export interface CareScenarioNode {
  id: string;
  /** Empty for a node that no other lists among its children. */
  parent_id?: string;
  value_id?: number;
  title: string;
  weight: number;
  type: number;
  /** Ids, in the order in which they are tried. */
  actions: string[];
  /** Ids of its children, in order. */
  nodes: string[];
  props?: unknown[];
}

export interface CareScenarioAction {
  id: string;
  action_type: number;
  criteria_type: number;
  /** What the weight of the answer is compared with. */
  criteria: number;
  /** The page, modal or timer that it works on. */
  target: string;
}

export interface CareScenarioTree {
  nodes: CareScenarioNode[];
  actions: CareScenarioAction[];
}

export interface CareScenarioDefinition {
  /** 0 until the server has stored it. */
  id: number;
  name: string;
  version: number;
  scenario: CareScenarioTree;
}

/** A definition as the server lists it: its tree is JSON text, which the list of the runner has read already. */
export interface ListedDefinition {
  id: number;
  care_scenario_id: number;
  name: string;
  version: number;
  scenario?: string | CareScenarioTree;
}

export const NodeType = {
  NTNOTYPE: 1,
  NTCARESCENARIO: 2,
  NTPAGE: 3,
  NTACCUMULATOR: 4,
  NTSINGLECHOICE: 5,
  NTMULTIPLECHOICE: 6,
  NTANSWER: 7,
  NTDATE: 8,
  NTTEXT: 9,
  NTBUTTON: 10,
  NTTIMER: 11,
  NTLABEL: 12,
  NTMODAL: 13,
  NTSECTION: 14,
  NTYESNO: 15,
  NTOUTCOMEGROUP: 16,
  NTOUTCOME: 17,
} as const;

export const ActionKind = {
  ATNOACTION: 1,
  ATJUMP: 2,
  ATHIDE: 3,
  ATSHOW: 4,
  ATSTARTTIMER: 5,
  ATSTOPTIMER: 6,
  ATPAUSETIMER: 7,
  ATEXIT: 8,
  ATOUTCOME: 9,
  ATACCUMULATOR: 10,
  ATREPEAT: 11,
  ATNOTICE: 12,
} as const;

export const CriteriaType = {
  CTNOCRITERIA: 1,
  CTEQUAL: 2,
  CTLESS: 3,
  CTLESSOREQUAL: 4,
  CTGREATER: 5,
  CTGREATEROREQUAL: 6,
  CTRANGE: 7,
} as const;
