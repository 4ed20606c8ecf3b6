/**
 * A hospital's protocol is the default and a short list of changes. A change that doesn't hit exactly one target
 * fails: a slip stops the tests, and never quietly gives a hospital the default.
 */
import {Questions} from '@/scenariomodel/keys';
import type {QuestionDefinition, QuestionOption} from '@/scenariomodel/types';

/**
 * `accessRows` casts options to this type without a check, so the data must really have this
 * shape.
 */
interface AccessRow {
  text: string;
  options: string[];
  answerIds: number[];
  [field: string]: unknown;
}

/**
 * `after` is the id of a question, not a position. Changes apply in order, so a later one can name
 * a question that an earlier one inserted.
 */
export type ProtocolChange =
  | {change: 'remove'; id: number}
  | {change: 'insert'; after: number; question: QuestionDefinition}
  | {change: 'move'; id: number; after: number}
  | {change: 'set'; id: number; fields: Record<string, unknown>}
  | {change: 'addOptions'; id: number; options: QuestionOption[]}
  /** Rows of choices under a kind of vascular access. */
  | {change: 'accessRow'; kind: string; row: string; fields: Record<string, unknown>}
  | {change: 'addAccessRow'; kind: string; row: AccessRow};

/** A step that may still be changed. */
export interface DraftStep {
  text: string;
  questions: QuestionDefinition[];
}

function theOnly<T>(found: T[], what: string): T {
  if (found.length !== 1) throw new Error(`A protocol has ${found.length} times ${what}`);
  return found[0]!;
}

/**
 * Looks through all steps. `questions` is the step's own array, so callers can splice it, but
 * `index` holds only until the next splice.
 */
function placeOf(steps: DraftStep[], id: number) {
  const places = steps.flatMap(({questions}) =>
    questions.flatMap((question, index) => (question.id === id ? [{questions, index, question}] : [])),
  );
  return theOnly(places, `question ${id}`);
}

function remove(steps: DraftStep[], id: number): QuestionDefinition {
  const {questions, index, question} = placeOf(steps, id);
  questions.splice(index, 1);
  return question;
}

function insert(steps: DraftStep[], after: number, question: QuestionDefinition): void {
  const {questions, index} = placeOf(steps, after);
  questions.splice(index + 1, 0, question);
  // Looks the new question up again just for the check: if its id was already in the protocol,
  // there are now two and this throws.
  placeOf(steps, question.id);
}

/**
 * Returns the array inside the draft, not a copy: what is pushed to it lands in the protocol.
 */
function accessRows(steps: DraftStep[], kind: string): AccessRow[] {
  const kinds = placeOf(steps, Questions.VASCULAR_ACCESS).question.options ?? [];
  return theOnly(
    kinds.filter(({text}) => text === kind),
    `the access "${kind}"`,
  ).options as AccessRow[];
}

/**
 * Changes the draft in place and puts the inserted questions and rows in as they are. Callers must
 * therefore pass copies of both, as `variant` does, since it freezes the result.
 */
export function applyChange(steps: DraftStep[], change: ProtocolChange): void {
  switch (change.change) {
    case 'remove':
      remove(steps, change.id);
      return;
    case 'insert':
      insert(steps, change.after, change.question);
      return;
    case 'move':
      // The removal runs first, so the target is looked up in the shortened list: with 1, 2, 3,
      // moving 1 after 3 gives 2, 3, 1. Moving a question after itself throws, as it is already
      // gone.
      insert(steps, change.after, remove(steps, change.id));
      return;
    case 'set': {
      const {question} = placeOf(steps, change.id);
      // Only a field that the question already has can be set, so a misspelt name throws. Nothing
      // is assigned before all names are checked.
      const unknown = Object.keys(change.fields).find((field) => !(field in question));
      if (unknown) throw new Error(`Question ${change.id} has no "${unknown}" to change`);
      Object.assign(question, change.fields);
      return;
    }
    case 'addOptions': {
      const {question} = placeOf(steps, change.id);
      question.options = [...(question.options ?? []), ...change.options];
      return;
    }
    case 'accessRow': {
      const rows = accessRows(steps, change.kind).filter(({text}) => text === change.row);
      // Rows are matched by their exact text; none or two with that text throw.
      Object.assign(theOnly(rows, `the row "${change.row}" of "${change.kind}"`), change.fields);
      return;
    }
    case 'addAccessRow':
      accessRows(steps, change.kind).push(change.row);
  }
}
