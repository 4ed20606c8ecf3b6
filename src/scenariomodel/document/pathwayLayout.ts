/*
 * Turns one event into an ordered list of titled sections with rows in them. The walk through the
 * protocol comes first: for each step, the questions that count are picked, their rows are made,
 * and entries that others have replaced are added at the end. Notes, summary and photos are then
 * appended, recorded outcomes are put in front, and the ownership history closes the list. Step
 * sections are created empty and filled in place, so a bundle section made in one step can still
 * receive rows from a later one.
 */
import {DocumentTexts} from '../constants';
import {ScenarioKeys} from '../keys';
import {againstFibrinolysis} from '../fibrinolysis';
import {orderOf} from '../heartAttackOrders';
import {outcomeIdToString, Outcomes} from '../outcomes';
import {isBolusGiven} from '../sepsisOrders';
import {againstOrder, isFollowedUp, isTooLate, isTpaOrdered, tpaOrder} from '../strokeDrug';
import type {OutcomeKey, ProtocolStep, QuestionDefinition, Scenario, ScenarioAnswers} from '../types';
import {replacedRows} from './marks';
import {keptEntries, notesOf, safeRows, section, summariesOf, summarySection} from './sections';
import type {DocumentEntry, DocumentSection} from './types';

/**
 * Compared letter for letter with the text of a step. The two bundle names below serve both as
 * section titles and as the values that a question's bundle must equal, so rewording one for
 * display would also stop its questions from being placed.
 */
const BUNDLE_STEP = 'Treatment Bundle Compliance';
const THREE_HOUR_BUNDLE = '3 Hour Treatment Bundle';
const SIX_HOUR_BUNDLE = '6 Hour Treatment Bundle';

/** The bolus belongs to the bundle while the patient is in shock, and once it was given. */
const FLUID_QUESTIONS = ['FluidInitiated', 'PatientWeight', 'FluidCalculation'];

/**
 * The rows of the Outcomes section follow this order; nothing here sorts them by time.
 */
const OUTCOME_KEYS = [
  ScenarioKeys.STEP_ONE_OUTCOME,
  ScenarioKeys.STEP_TWO_OUTCOME,
  ScenarioKeys.STEP_THREE_OUTCOME,
  ScenarioKeys.STEP_THREE_SECONDARY_OUTCOME,
  ScenarioKeys.STEP_FOUR_OUTCOME,
  ScenarioKeys.STEP_FOUR_SECONDARY_OUTCOME,
  ScenarioKeys.THREE_HOUR_BUNDLE_COMPLETE_OUTCOME,
  ScenarioKeys.SIX_HOUR_BUNDLE_COMPLETE_OUTCOME,
  ScenarioKeys.STEP_FIVE_OUTCOME,
];

/** The document of a sepsis, stroke or heart-attack event: a section for each step of the protocol. */
export function buildPathwayDocument(event: Scenario): DocumentSection[] {
  const {answers, transferHistory} = event;
  const sections = stepSections(event);

  const notes = notesOf(answers).map(({entry: {text, time, user}}) => ({text, time, user}));
  const summaries = summariesOf(answers).map(({entry: {text, time}}) => ({text, time}));
  const photos = keptEntries(answers[ScenarioKeys.CB_PHOTOS]?.photos).map(
    ({entry: {text, time, user, imageNumber}}) => ({
      text,
      time,
      user,
      answer: String(imageNumber),
      photo: true,
    }),
  );
  sections.push(section('Notes', notes), summarySection(summaries), section('Photos', photos));

  const outcomes = outcomesOf(event);
  // The only section here that is left out when it has no rows.
  if (outcomes.length) sections.unshift(section('Outcomes', outcomes));
  return [...sections, ownershipSection(transferHistory)];
}

function stepSections(event: Scenario): DocumentSection[] {
  const {steps, answers, custom} = event;
  const sections: DocumentSection[] = [];
  // Declared outside the loop because questions of later steps may belong to a bundle too. Until
  // the bundle step is reached it stays undefined, and a bundled question met before then gets no
  // row.
  let bundles: Record<string, DocumentSection> | undefined;

  steps.forEach((step, stepIndex) => {
    const isBundleStep = step.text === BUNDLE_STEP;
    if (isBundleStep) {
      bundles = {
        [THREE_HOUR_BUNDLE]: section(THREE_HOUR_BUNDLE, [], {stepIndex}),
        [SIX_HOUR_BUNDLE]: section(SIX_HOUR_BUNDLE, [], {stepIndex}),
      };
      sections.push(...Object.values(bundles));
    }
    // The bundle step has no section under its own name: its questions without a bundle, and its
    // replaced entries, go to the three-hour section.
    const own = isBundleStep ? bundles![THREE_HOUR_BUNDLE]! : section(step.text, [], {stepIndex});
    if (!isBundleStep) sections.push(own);

    for (const question of documentedQuestions(step, answers)) {
      const {bundle} = question;
      const isBundled = bundle === THREE_HOUR_BUNDLE || bundle === SIX_HOUR_BUNDLE;
      const target = isBundled ? bundles?.[bundle] : own;
      const leftOut =
        bundle === THREE_HOUR_BUNDLE && FLUID_QUESTIONS.includes(question.name) && !hasBolus(event);
      if (!target || leftOut) continue;
      // A last known normal time that was given would otherwise show no warning, since that row
      // warns by itself only when the answer is no.
      const forceWarning = question.name === 'LastKnownNormal' && isTooLate(event);
      const rows = safeRows(question, answers, {forceWarning, vitals: custom.vitals});
      target.data.push(...rows.map((row) => ({...row, key: question.name})));
    }
    // Two questions of a step may share an id. Without the set, each replaced entry of that id
    // would be added twice.
    const ids = new Set(step.questions.map(({id}) => id));
    own.data.push(...[...ids].flatMap((id) => replacedRows(answers, id)));
  });
  return sections;
}

/**
 * Holds without a bolus too: septic shock as the outcome of step three or four, or either
 * hypotension flag, is enough.
 */
const hasBolus = (event: Scenario): boolean =>
  isBolusGiven(event) ||
  [ScenarioKeys.STEP_THREE_OUTCOME, ScenarioKeys.STEP_FOUR_OUTCOME].some(
    (key) => event.answers[key]?.id === Outcomes.PATIENT_HAS_SEPTIC_SHOCK_ID,
  ) ||
  !!event.custom[ScenarioKeys.HYPOTENSION] ||
  !!event.custom[ScenarioKeys.PERSISTENT_HYPOTENSTION];

const PCI_PAGE = 3;
const FIBRINOLYSIS_PAGE = 4;

/**
 * The heart-attack orders of two pages share their ids. One tick stands for one order: that of the page which
 * the patient's treatment follows, never for both. Who got the clot-dissolving drug may go on to a catheter: what was
 * given with the drug keeps its name.
 */
function documentedQuestions(step: ProtocolStep, answers: ScenarioAnswers): QuestionDefinition[] {
  const isFibrinolysis =
    answers[ScenarioKeys.STEP_FOUR_OUTCOME]?.id === Outcomes.HEART_ATTACK_FIBRONLYTIC_CANDIDATE_ID ||
    answers[ScenarioKeys.STEP_FOUR_SECONDARY_OUTCOME] != null;
  const page = isFibrinolysis ? FIBRINOLYSIS_PAGE : PCI_PAGE;
  const byId = new Map<number, QuestionDefinition>();
  // The first eligible question with an id stays unless a later one is on the wanted page. With
  // one id on pages 3 and 4, page 4 replaces page 3 under fibrinolysis; otherwise page 3 stays. If
  // only one of them is eligible, it is kept whatever its page.
  for (const question of step.questions) {
    if (orderOf(question, answers) === undefined || !isFollowedUp(question, step, answers)) continue;
    if (!byId.has(question.id) || question.pageIndex === page) byId.set(question.id, question);
  }
  // Compares the objects, not the ids, so one question per id remains, in the order of the step.
  return step.questions.filter((question) => byId.get(question.id) === question);
}

/** Every outcome that is recorded: the times tell which came later. A drug comes with what speaks against it. */
function outcomesOf(event: Scenario): DocumentEntry[] {
  const outcome = (key: OutcomeKey) => event.answers[key] ?? undefined;
  const two = outcome(ScenarioKeys.STEP_TWO_OUTCOME);
  const three = outcome(ScenarioKeys.STEP_THREE_OUTCOME);

  const rows = OUTCOME_KEYS.flatMap((key): DocumentEntry[] => {
    const record = outcome(key);
    if (!record) return [];
    const text = outcomeIdToString(record.id);
    // Step four is dropped when it has the same id as step three, but step three is dropped when
    // it merely reads the same as step two: different ids can share one text.
    const repeatsThree = key === ScenarioKeys.STEP_FOUR_OUTCOME && three?.id === record.id;
    const repeatsTwo = key === ScenarioKeys.STEP_THREE_OUTCOME && !!two && outcomeIdToString(two.id) === text;
    if (repeatsThree || repeatsTwo) return [];
    const warning = key === ScenarioKeys.STEP_FOUR_SECONDARY_OUTCOME && againstFibrinolysis(event);
    return [{text, time: record.time, user: record.user, key, ...(warning && {warning})}];
  });
  if (!isTpaOrdered(event)) return rows;
  const {time, user} = tpaOrder(event) ?? {};
  return [...rows, {text: 'IV TPA ORDERED', time, user, warning: againstOrder(event)}];
}

function ownershipSection(transferHistory: Scenario['transferHistory']): DocumentSection {
  // Empty entries are dropped. One without a target user names the first owner instead of a claim.
  const rows = (transferHistory ?? []).filter(Boolean).map(({target_user_name, source_user_name, time}) => {
    const text = target_user_name
      ? `${target_user_name.trim()} claimed ownership.`
      : `${source_user_name} is the owner`;
    return {text, target_user_name, source_user_name, time};
  });
  return section(DocumentTexts.OWNERSHIP_HISTORY_TEXT, rows);
}
