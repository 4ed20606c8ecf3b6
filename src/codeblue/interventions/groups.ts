/**
 * The tree of interventions: which groups are offered now, what each group contains, and where its back button leads.
 */
import {isChoice, listOf, offeredSubGroups, type CodeNow} from '@/questiontypes/operations';
import type {AccessPlace} from '@/scenariomodel/answerForms';
import {MEDS, NEUROLOGICAL, VITALS} from '@/scenariomodel/constants';
import {CodeBlueModes, Questions} from '@/scenariomodel/keys';
import type {
  ProtocolStep,
  QuestionDefinition,
  QuestionGroup,
  Scenario,
  ScenarioAnswers,
} from '@/scenariomodel/types';
import {answerOf, modeOf} from '@/scenariomodel/utils';

const STEP = 3;
const NO_STEP: ProtocolStep = {text: '', questions: [], groups: []};

export const interventionsOf = ({steps}: Pick<Scenario, 'steps'>): ProtocolStep => steps[STEP] ?? NO_STEP;

/** Questions on vascular access and airways name their only group as a text, not a list. */
const isIn = ({groups}: QuestionDefinition, group: string): boolean => groups?.includes(group) ?? false;

const isAnyAnswered = (
  group: string,
  questions: readonly QuestionDefinition[],
  answers: ScenarioAnswers,
): boolean => questions.some((question) => hasEntry(answers[question.id]) && isIn(question, group));

/** If all sites or airways were struck out, an answer without entries remains. */
const hasEntry = (record: {answer?: unknown} | null | undefined) => !!record && record.answer !== false;

/** Whether something was entered in the group, or in a group directly below it. */
export const getGroupActive = (
  {name, groups}: QuestionGroup,
  questions: readonly QuestionDefinition[],
  answers: ScenarioAnswers,
): boolean =>
  [name, ...listOf(groups).map((group) => group.name)].some((group) =>
    isAnyAnswered(group, questions, answers),
  );

/** The same for groups that are opened by questions of this group. */
export const getSubGroupActive = (
  {name}: QuestionGroup,
  questions: readonly QuestionDefinition[],
  answers: ScenarioAnswers,
): boolean =>
  questions.some(
    (question) =>
      question.type === 'cbExpandableButton' &&
      isIn(question, name) &&
      isAnyAnswered(question.name, questions, answers),
  );

const BAG_AND_MASK = 0;

/**
 * The state of the patient that decides on the offered groups. With a mask, other ventilator settings are offered than
 * with a tube.
 */
export function codeNow(code: Pick<Scenario, 'answers' | 'custom'>): CodeNow {
  const airways = listOf<AccessPlace>(answerOf(code.answers, Questions.AIRWAYS)?.subAnswers);
  const kinds = airways.flatMap(({0: kind}) => (isChoice(kind) ? (kind.value ?? []) : []));
  return {
    cbMode: modeOf(code),
    getShowBipap: () => kinds.includes(BAG_AND_MASK),
    getShowVent: () => kinds.some((kind) => kind !== BAG_AND_MASK),
  };
}

const AIRWAYS = 'Airways/Vent Settings';

export interface OfferedGroup {
  group: QuestionGroup;
  /** The name of the group to show. */
  opens: string;
}

/** The list that the screen begins with. It shows airways alone until there is something to set. */
export function offeredGroups({groups}: ProtocolStep, now: CodeNow): OfferedGroup[] {
  const hasSettings = now.cbMode !== CodeBlueModes.MODE_CB && (now.getShowBipap() || now.getShowVent());
  return offeredSubGroups({groups}, now).map((group) => {
    const airways = group.name === AIRWAYS && !hasSettings && group.groups?.[0];
    return {group, opens: airways ? airways.name : group.name};
  });
}

/** A group of the tree, or a group that a question opens. */
export interface ShownGroup extends QuestionGroup {
  text: string;
  subTitle?: string;
}

export function shownGroup(name: string, {groups, questions}: ProtocolStep): ShownGroup | undefined {
  const group = listOf<QuestionGroup>(groups)
    .flatMap((top) => [top, ...listOf(top.groups)])
    .find((one) => one.name === name);
  if (group) return {...group, text: name};
  const question = questions.find((one) => one.name === name);
  return question && {name, text: question.text ?? name, subTitle: question.subTitle};
}

/** The questions of a group, in the order in which teams look for them. */
export function questionsOf({name, sort}: ShownGroup, questions: readonly QuestionDefinition[]) {
  const own = questions.filter((question) => isIn(question, name));
  return sort ? sorted(own) : own;
}

function sorted(questions: QuestionDefinition[]): QuestionDefinition[] {
  const first = questions.filter(({excludeFromSort}) => excludeFromSort);
  const others = questions.filter(({excludeFromSort}) => !excludeFromSort).sort(byName);
  const list = [...first, ...others];
  // doses into a vein come before doses into the airway
  const epinephrine = list.findIndex(({name}) => name.includes(MEDS.EPI_IV_IO));
  if (epinephrine > 0) list.splice(epinephrine - 1, 0, ...list.splice(epinephrine, 1));
  return list;
}

function byName(one: QuestionDefinition, other: QuestionDefinition): number {
  const ignoresCase = one.ignoreCaseForSorting || other.ignoreCaseForSorting;
  const nameOf = ({name}: QuestionDefinition) => (ignoresCase ? name.toUpperCase() : name);
  const [a, b] = [nameOf(one), nameOf(other)];
  return a < b ? -1 : a > b ? 1 : 0;
}

interface WayBack {
  text: string;
  /** Undefined leads back to the first list. */
  to?: string;
}

const {HEARTRHYTHM_GROUP, NEUROLOGICAL_GROUP} = VITALS;
const {LEFT_PUPIL, RIGHT_PUPIL, PUPILLARY_RESPONSE, ...NEUROLOGICAL_VIEWS} = NEUROLOGICAL;

const waysBack: (WayBack & {from: readonly string[]})[] = [
  {
    from: [
      MEDS.ANALGESIA_NMB,
      MEDS.TITRATABLE_INFUSIONS,
      MEDS.OTHER,
      MEDS.PRIMARY_RESUSCITATION,
      MEDS.SEDATIVES,
      MEDS.RSI,
    ],
    text: 'Return to Medications',
    to: 'Meds',
  },
  {from: [HEARTRHYTHM_GROUP, NEUROLOGICAL_GROUP], text: 'Return to Vitals', to: 'Vitals'},
  {
    from: [PUPILLARY_RESPONSE, ...Object.values(NEUROLOGICAL_VIEWS)],
    text: 'Return to Neurological Function',
    to: NEUROLOGICAL_GROUP,
  },
  {from: [LEFT_PUPIL, RIGHT_PUPIL], text: 'Return to Pupillary Response', to: PUPILLARY_RESPONSE},
];

export const wayBack = (group: string): WayBack =>
  waysBack.find(({from}) => from.includes(group)) ?? {text: 'Return to Interventions'};
