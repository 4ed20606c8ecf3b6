/** What is struck out stays in the answers and in the document, and counts nowhere. */
import {isRecord} from '@/core/fromOutside';

import type {AccessChoice} from '../answerForms';
import {ScenarioKeys} from '../keys';
import {isSame} from '../scenario/joining';
import type {QuestionDefinition, ScenarioAnswers, StrikeOuts} from '../types';
import {entryName, isEarlier, questionIdOf, SEVERAL_CHOICES} from './marks';
import {rowsOfQuestion} from './phases';
import {answersThatStand, changePlaces, hasPlaces, withoutChoices, type OpenCode} from './standing';
import type {DeletedEntryMark, DocumentEntry} from './types';
import {milliseconds} from './window';

const {EVENT_DOC_COMMENTS, EVENT_DOC_DELETED_ENTRIES} = ScenarioKeys;

/** Whether an answer is a list of entries. Any other is one entry, and answering it again makes another. */
function holdsEntries(record: unknown): boolean {
  if (!isRecord(record)) return false;
  const {history, subAnswers, answer} = record;
  return Boolean(history ?? subAnswers) || Array.isArray(answer) || holdsEntries(answer);
}

/** Strikes out an entry whose place another one takes. No answer holds it any more, so its mark keeps the row. */
function replacedEntry(
  marks: StrikeOuts,
  {id, question_id, text, answer, time, user, deleted}: DocumentEntry,
  removed: DeletedEntryMark,
): {id: string; mark: DeletedEntryMark} {
  const name = `${id}-${time}`; // on two phones the same, so that the entry is there once
  return {
    id: name in marks ? `${name}-${removed.time}` : name,
    mark: {...(deleted ?? removed), row: {question_id, text, answer, time, user}},
  };
}

type RowMarks = Pick<ScenarioAnswers, typeof EVENT_DOC_COMMENTS | typeof EVENT_DOC_DELETED_ENTRIES>;

const SLIP = 60;
const secondsOf = (time: unknown) => Math.floor(milliseconds(time) / 1000);

/** What its author takes back within a minute was a slip, and leaves nothing. */
const isSlip = ({time, user}: Pick<DocumentEntry, 'time' | 'user'>, removed: DeletedEntryMark): boolean =>
  user?.id === removed.user?.id && secondsOf(removed.time) - secondsOf(time) < SLIP;

type Entries = ReadonlyMap<string, DocumentEntry>;

const entriesOf = (question: QuestionDefinition, code: OpenCode): Entries =>
  new Map(rowsOfQuestion(question, code).map(({row}) => [String(row.id), row]));

/** Single choices of sites and airways that the answer has replaced or removed, as rows of their own. */
function choicesGone(
  question: QuestionDefinition,
  {steps, answers}: OpenCode,
  after: ScenarioAnswers,
  removed: DeletedEntryMark,
  before: Entries,
): DocumentEntry[] {
  const stood: any = answersThatStand({steps, answers})[question.id];
  if (!hasPlaces(question, stood)) return [];
  const nameOf = (place: string, group: number, {value, time}: AccessChoice) =>
    [place, group, value, time].join();
  const now = new Set<string>();
  changePlaces(after[question.id]?.subAnswers, (place, name) =>
    withoutChoices(place, (choice, group) => !!now.add(nameOf(name, group, choice))),
  );
  const subAnswers = changePlaces(stood.subAnswers, (place, name) =>
    withoutChoices(place, (choice, group) => {
      const user = choice.user ?? place.user ?? stood.user;
      return now.has(nameOf(name, group, choice)) || isSlip({time: choice.time, user}, removed);
    }),
  );
  const gone = {...answers, [question.id]: {...stood, subAnswers}, [EVENT_DOC_DELETED_ENTRIES]: undefined};
  // the ids of a place's entries in one phase begin alike
  const placeOf = ({id}: DocumentEntry) =>
    String(id)
      .split('-', question.type === 'ivaccess' ? 4 : 3)
      .join();
  return rowsOfQuestion(question, {steps, answers: gone}).map(({row}) => {
    const entry = [...before.values()].findLast(
      (old) => placeOf(old) === placeOf(row) && milliseconds(old.time) <= milliseconds(row.time),
    );
    return {...row, id: entry?.id, text: entry?.text};
  });
}

/**
 * The strike-outs and comments after a question was answered. They move with their entries. Where the answer has
 * replaced or removed an entry, its mark keeps the row, and it stays readable. What was entered anew has neither.
 * `edited` is the place of an entry on the time before the code.
 */
export function rowMarksAfter(
  question: QuestionDefinition,
  {steps, answers}: OpenCode,
  after: ScenarioAnswers,
  removed: DeletedEntryMark,
  edited = -1,
): RowMarks {
  const isEditable = isEarlier(question.id);
  if (isEditable && edited < 0) return {};
  const marks = answers[EVENT_DOC_DELETED_ENTRIES] ?? {};
  const comments = answers[EVENT_DOC_COMMENTS] ?? {};
  const before = entriesOf(question, {steps, answers});
  const now = entriesOf(question, {steps, answers: after});
  const record = after[question.id];
  const isOfPlaces = SEVERAL_CHOICES.includes(question.type);

  /** Tells entries apart: the ids in a list move on. */
  const nameOf = (row: DocumentEntry): unknown => {
    if (isEditable) return row.index;
    return isOfPlaces ? `${row.time} ${row.user?.id}` : entryName(question, row);
  };
  /** None if the entry was replaced or removed. */
  const idNow = (id: string, old: DocumentEntry): string | undefined => {
    const isReplaced = isEditable
      ? Number(old.index ?? 0) === edited
      : !holdsEntries(record) && (old.deleted || !now.has(id));
    if (isReplaced) return undefined;
    const name = nameOf(old);
    const isThere = now.has(id) && nameOf(now.get(id)!) === name;
    return isThere ? id : [...now].find(([, row]) => nameOf(row) === name)?.[0];
  };
  const staysReadable = (id: string, old: DocumentEntry): boolean => {
    if (isEditable || old.deleted) return true;
    if (!isOfPlaces && !isSlip(old, removed)) return true; // the choices of places are kept one by one
    // what was corrected at once keeps its comments; in a list, another entry may have its id
    return Boolean(comments[id]) && (isOfPlaces || Array.isArray(record?.history) || !now.has(id));
  };

  // a mark on the whole question is on the entries that it had until now
  const isOutdated = (id: string) =>
    questionIdOf(id) === question.id &&
    !marks[id]?.row &&
    (id === String(question.id) || before.has(id) || now.has(id));
  const marksNow = Object.fromEntries(Object.entries(marks).filter(([id]) => !isOutdated(id)));
  const keepRow = (old: DocumentEntry): string => {
    const {id, mark} = replacedEntry(marks, old, removed);
    marksNow[id] = mark;
    return id;
  };
  const moves = new Map<string, string>();
  for (const [id, old] of before) {
    const place = idNow(id, old);
    if (place && old.deleted) marksNow[place] = old.deleted;
    if (place) moves.set(id, place);
    else if (staysReadable(id, old)) moves.set(id, keepRow(old));
  }
  choicesGone(question, {steps, answers}, after, removed, before).forEach(keepRow);
  const commentsNow = Object.fromEntries(
    Object.entries(comments).map(([id, written]) => [moves.get(id) ?? id, written]),
  );
  return {
    ...(!isSame(marksNow, marks) && {[EVENT_DOC_DELETED_ENTRIES]: marksNow}),
    ...(!isSame(commentsNow, comments) && {[EVENT_DOC_COMMENTS]: commentsNow}),
  };
}
