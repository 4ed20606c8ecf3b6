/** Answers that grow: the same question is answered again and again, and every entry stays. */
import {utcMillisText, utcText} from '@/core/time';
import type {
  EarlierDose,
  EarlierEntries,
  HistoryEntry,
  InputOf,
  RhythmEntry,
  Stored,
} from '@/scenariomodel/answerForms';
import type {AnswerUser, QuestionDefinition, Scenario} from '@/scenariomodel/types';

import {listOf, optionAt} from './options';

type ItemOf<List> = List extends readonly (infer Item)[] ? Item : never;

/** What the lists of a record hold. */
export type EntryOf<Stored> = ItemOf<Stored[keyof Stored & ('history' | 'answer')]>;

/**
 * The entries of a record. Questions 901, 906 and 907 keep theirs in `history` on one side of the protocol
 * and in `answer` on the other, and answers stay when a code turns from adult to pediatric.
 */
export function entriesOf<Stored extends object>(record: Stored | null | undefined): EntryOf<Stored>[] {
  const {history, answer}: {history?: unknown; answer?: unknown} = record ?? {};
  return listOf<EntryOf<Stored>>(history ?? answer).filter(
    (entry) => entry !== null && typeof entry === 'object',
  );
}

/**
 * What an entry says. Doses differ between the sides: "0.1 mg IO" is a `value`, "150 mg" a `dosage` whose
 * `value` is the option's position.
 */
export const valueOf = ({value, dosage}: {value?: unknown; dosage?: string}): unknown =>
  typeof value === 'string' ? value : (dosage ?? value);

/** What was done before the app was in use. */
type EarlierRecord = EarlierEntries<EarlierDose> | null | undefined;

/** The entries in the form of the types that keep a value and a text with each. */
export function historyOf(question: QuestionDefinition, record: EarlierRecord): HistoryEntry[] {
  return entriesOf(record).map((entry) => ({
    ...entry,
    value: valueOf(entry),
    text: entry.text ?? question.text,
  }));
}

/** Entries without a user get the one who answers; the others stay with whoever made them. */
export function withUser<Entry extends {user?: AnswerUser}>(
  entries: readonly Entry[],
  user?: AnswerUser,
): Entry[] {
  return entries.map((entry) => (entry.user || !user ? entry : {...entry, user}));
}

/**
 * What the pre-documentation types report on a choice or a keystroke: the stored entries and one new one.
 * It always builds on what is stored, so typing "1", "15", "150" ends as one entry.
 */
export function withNewEntry(
  question: QuestionDefinition,
  record: EarlierRecord,
  value: unknown,
  now: Date,
  fields: object = {},
): HistoryEntry[] {
  const entry = {value, ...fields, text: question.text, time: utcText(now)};
  return [...historyOf(question, record), entry];
}

/** A press on an option of `multiChoiceMultiCB`. All entries take the time and the user of this press. */
export function toggledChoices(
  record: Stored<'multiChoiceMultiCB'>,
  position: number,
  now: Date,
): InputOf<'multiChoiceMultiCB'> {
  const time = utcMillisText(now);
  const before = entriesOf(record);
  const kept = before.filter((entry) => entry.value !== position).map(({value}) => ({value, time}));
  return kept.length < before.length ? kept : [...kept, {value: position, time}];
}

/** One step of a counter, up or down; the count never goes below 0. Nothing means that nothing changes. */
export function counterStep(
  record: Stored<'interCounter'>,
  step: 1 | -1,
  now: Date,
): InputOf<'interCounter'> | null {
  const count = record?.value ?? 0;
  if (count + step < 0) return null;
  return {value: count + step, history: [...entriesOf(record), {value: step, time: utcMillisText(now)}]};
}

/** A chosen rhythm. The live question also keeps the compression cycle in which it was seen. */
export function rhythmChosen(
  record: Stored<'heartRhythm'>,
  position: number,
  now: Date,
  cycle?: number,
): InputOf<'heartRhythm'> {
  const entry: RhythmEntry = {value: position, time: utcMillisText(now)};
  if (cycle !== undefined) entry.cycle = cycle;
  return {history: [...entriesOf(record), entry]};
}

/** The number of the running compression cycle, 0 before the first. */
export function compressionCycle({steps, answers}: Pick<Scenario, 'steps' | 'answers'>): number {
  const timer = steps[1]?.questions[0];
  return (timer && answers[timer.id]?.dosageCount) ?? 0;
}

/** A dose of `dosageSelect`, chosen from the question's list. */
export function withChosenDose(
  question: QuestionDefinition,
  record: Stored<'dosageSelect'>,
  position: number,
  now: Date,
): EarlierDose[] {
  const option = optionAt(question.options, position);
  const dose = {value: position, dosage: option?.text, answer_id: option?.id, time: utcText(now)};
  return [...entriesOf(record), dose];
}

/** A typed dose in mg of `preCodeFreeTextDosage`. */
export const withTypedDose = (
  question: QuestionDefinition,
  record: EarlierRecord,
  dosage: string,
  route: string,
  now: Date,
): HistoryEntry[] => withNewEntry(question, record, `${dosage} mg ${route}`, now, {dosage, route});

/** The entry that an editor changes, or nothing for a new one. */
export const editedEntry = (record: EarlierRecord, editIndex: number): EarlierDose | undefined =>
  optionAt(listOf<EarlierDose>(record?.history ?? record?.answer), editIndex);
