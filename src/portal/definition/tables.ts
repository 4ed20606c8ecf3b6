/** What an editor offers: which nodes go into which, what their actions may work on, and when those run. */
import {ActionKind, CriteriaType, NodeType} from './types';

const {
  NTNOTYPE,
  NTCARESCENARIO,
  NTPAGE,
  NTACCUMULATOR,
  NTSINGLECHOICE,
  NTMULTIPLECHOICE,
  NTANSWER,
  NTDATE,
  NTTEXT,
  NTBUTTON,
  NTTIMER,
  NTLABEL,
  NTMODAL,
  NTSECTION,
  NTYESNO,
  NTOUTCOMEGROUP,
  NTOUTCOME,
} = NodeType;

/**
 * What a page may hold, and a section too, so sections can lie within sections. Pages, answers and
 * outcomes are left out: a page goes into the care scenario, an outcome into its group, and an
 * answer appears in no list of children.
 */
const onPage = [
  NTACCUMULATOR,
  NTBUTTON,
  NTDATE,
  NTLABEL,
  NTMODAL,
  NTMULTIPLECHOICE,
  NTOUTCOMEGROUP,
  NTSECTION,
  NTSINGLECHOICE,
  NTTEXT,
  NTTIMER,
  NTYESNO,
];
/**
 * Derived from `onPage`, so a type added there can go into a modal as well, unless it is left out
 * here. Of the 12 types 10 remain.
 */
const inModal = onPage.filter((type) => type !== NTMODAL && type !== NTTIMER);

/**
 * `has` is searched for the two words: 'actions, answers' sets both flags, an empty text neither.
 * A misspelt word would leave its flag false without any error.
 */
const node = (type: number, name: string, childNodes: readonly number[], has: string) => ({
  type,
  name,
  childNodes,
  hasActions: has.includes('actions'),
  hasAnswers: has.includes('answers'),
});

/** By name. */
export const nodeTypes = [
  node(NTACCUMULATOR, 'Accumulator', [], 'actions'),
  node(NTANSWER, 'Answer', [], ''),
  node(NTBUTTON, 'Button', [], 'actions'),
  node(NTCARESCENARIO, 'Care Scenario', [NTPAGE], ''),
  node(NTDATE, 'Date Entry', [], 'actions'),
  node(NTLABEL, 'Label', [], ''),
  node(NTMODAL, 'Modal', inModal, ''),
  node(NTMULTIPLECHOICE, 'Multiple Choice', [], 'actions, answers'),
  node(NTNOTYPE, 'None', [], ''),
  node(NTOUTCOME, 'Outcome', [], ''),
  node(NTOUTCOMEGROUP, 'Outcome Group', [NTOUTCOME], ''),
  node(NTPAGE, 'Page', onPage, 'actions'),
  node(NTSECTION, 'Section', onPage, ''),
  node(NTSINGLECHOICE, 'Single Choice', [], 'actions, answers'),
  node(NTTEXT, 'Text Entry', [], 'actions'),
  node(NTTIMER, 'Timer', [], 'actions'),
  node(NTYESNO, 'Yes / No', [], 'actions, answers'),
];

/**
 * `targets` are types of nodes, not ids. An action named without any gets an empty array, so it
 * has nothing to choose as its target.
 */
const action = (type: number, name: string, ...targets: number[]) => ({type, name, targets});

/**
 * In the order of the numbers in `ActionKind`. The target types tell which nodes fit: a jump takes
 * a page, the three timer actions take a timer, while an exit or a notice takes none.
 */
export const actionTypes = [
  action(ActionKind.ATNOACTION, 'No Action'),
  action(ActionKind.ATJUMP, 'Jump to Page', NTPAGE),
  action(ActionKind.ATHIDE, 'Hide Modal', NTMODAL),
  action(ActionKind.ATSHOW, 'Show Modal', NTMODAL),
  action(ActionKind.ATSTARTTIMER, 'Start Timer', NTTIMER),
  action(ActionKind.ATSTOPTIMER, 'Stop timer', NTTIMER),
  action(ActionKind.ATPAUSETIMER, 'Pause Timer', NTTIMER),
  action(ActionKind.ATEXIT, 'Exit Scenario'),
  action(ActionKind.ATOUTCOME, 'Set Outcome', NTOUTCOME),
  action(ActionKind.ATACCUMULATOR, 'Set Accumulator', NTACCUMULATOR),
  action(ActionKind.ATREPEAT, 'Repeat pages', NTPAGE),
  action(ActionKind.ATNOTICE, 'Send Notice'),
];

/** A range can't be chosen. */
export const criteriaTypes = [
  {type: CriteriaType.CTNOCRITERIA, name: 'No Criteria'},
  {type: CriteriaType.CTEQUAL, name: 'Equals'},
  {type: CriteriaType.CTLESS, name: 'Less than'},
  {type: CriteriaType.CTLESSOREQUAL, name: 'Less than or equal'},
  {type: CriteriaType.CTGREATER, name: 'Greater than'},
  {type: CriteriaType.CTGREATEROREQUAL, name: 'Greater than or equal'},
];
