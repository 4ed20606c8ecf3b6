/** What is written inside the document of a code, and where it is stored. */
import {utcText} from '@/core/time';
import type {WrittenComment} from '@/frame/CommentInput';
import {
  ADD_COMMENT,
  COMMENT_PLACEHOLDER_ADD,
  EDIT_COMMENT,
  EDIT_QUICK_COMMENT,
  NOTE_PLACEHOLDER,
  ScenarioKeys,
  SUMMARY_PLACEHOLDER,
} from '@/scenariomodel/keys';
import type {DocumentEntry} from '@/scenariomodel/document';
import {isSame} from '@/scenariomodel/scenario/joining';
import type {NoteKey, ScenarioAnswers} from '@/scenariomodel/types';

const {EVENT_DOC_COMMENTS, EVENT_COMMENTS, EVENT_NOTES, EVENT_LEAD_PROVIDER_SUMMARY} = ScenarioKeys;

export type DocumentActionKind =
  | typeof ADD_COMMENT
  | typeof EDIT_COMMENT
  | typeof EDIT_QUICK_COMMENT
  | 'ADD_NOTE'
  | 'EDIT_NOTE'
  /** Of the lead provider's summary. */
  | 'ADD'
  | 'EDIT';

/**
 * How rows and sections ask for the comment bar. The target is the id of the row to comment, or the place in its list of
 * what is edited.
 */
export type OnAction = (kind: DocumentActionKind, target?: string | number, startText?: string) => void;

export const placeholderOf = (kind: DocumentActionKind): string => {
  if (kind === ADD_COMMENT || kind === EDIT_QUICK_COMMENT) return COMMENT_PLACEHOLDER_ADD;
  return kind === 'ADD' ? SUMMARY_PLACEHOLDER : NOTE_PLACEHOLDER;
};

interface Entry {
  key: NoteKey;
  value: unknown;
}

/**
 * The entry of the answers that holds the new text, whole; none without a target. `opened` are the answers as they were
 * when the target was chosen.
 */
export function written(
  answers: ScenarioAnswers,
  kind: DocumentActionKind,
  target: string | number | undefined,
  comment: WrittenComment,
  opened = answers,
): Entry | undefined {
  const record = {text: comment.text, time: utcText(comment.time), user: comment.user};
  switch (kind) {
    case ADD_COMMENT:
    case EDIT_COMMENT: {
      if (target === undefined) return undefined;
      const comments = answers[EVENT_DOC_COMMENTS];
      return {
        key: EVENT_DOC_COMMENTS,
        value: {...comments, [target]: [...(comments?.[target] ?? []), record]},
      };
    }
    case EDIT_QUICK_COMMENT: {
      const {text, time, user} = record;
      const comments = answers[EVENT_COMMENTS] ?? [];
      const old = opened[EVENT_COMMENTS]?.[Number(target)];
      const edited = {...old, text, edited: {time, user}};
      return old && {key: EVENT_COMMENTS, value: replaced(comments, target, old, edited)};
    }
    case 'ADD_NOTE':
    case 'EDIT_NOTE':
      return withText(answers, EVENT_NOTES, target, record, opened);
    case 'ADD':
    case 'EDIT':
      return withText(answers, EVENT_LEAD_PROVIDER_SUMMARY, target, record, opened);
  }
}

/** What the team writes for the whole code. */
const TEXTS = {[EVENT_NOTES]: 'notes', [EVENT_LEAD_PROVIDER_SUMMARY]: 'summaries'} as const;

/**
 * With the text in place of the old one, or at the end. Without a text, the old one goes. Another phone may have changed
 * the list since it was opened: the one that still reads as it did is meant, wherever it stands.
 */
function replaced(list: readonly object[], target: unknown, old?: object, text?: object): object[] {
  const places = [target as number, ...list.keys()];
  const place = places.find((at) => old && isSame(list[at], old)) ?? list.length;
  return [...list.slice(0, place), ...(text ? [text] : []), ...list.slice(place + 1)];
}

function withText(
  answers: ScenarioAnswers,
  key: keyof typeof TEXTS,
  target: unknown,
  text?: object,
  opened = answers,
): Entry {
  const textsOf = (all: ScenarioAnswers) =>
    (all[key] as Record<string, readonly object[]> | undefined)?.[TEXTS[key]] ?? [];
  const texts = replaced(textsOf(answers), target, textsOf(opened)[target as number], text);
  return {key, value: {[TEXTS[key]]: texts}};
}

/** A deleted note or summary leaves its list. Undefined for any other entry, which is struck out. */
export const withoutText = (answers: ScenarioAnswers, {type, index}: DocumentEntry): Entry | undefined =>
  type === EVENT_NOTES || type === EVENT_LEAD_PROVIDER_SUMMARY ? withText(answers, type, index) : undefined;
