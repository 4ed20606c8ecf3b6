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
 * The entry of the answers that holds the new text, whole; none when what was edited has gone. `before` is what a note or
 * summary said when it was opened.
 */
export function written(
  answers: ScenarioAnswers,
  kind: DocumentActionKind,
  target: string | number | undefined,
  comment: WrittenComment,
  before?: string,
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
      const edited = comments.map((old, place) =>
        place === target ? {...old, text, edited: {time, user}} : old,
      );
      return comments[Number(target)] && {key: EVENT_COMMENTS, value: edited};
    }
    case 'ADD_NOTE':
    case 'EDIT_NOTE':
      return withText(answers, EVENT_NOTES, target, record, before);
    case 'ADD':
    case 'EDIT':
      return withText(answers, EVENT_LEAD_PROVIDER_SUMMARY, target, record, before);
  }
}

/** What the team writes for the whole code. */
const TEXTS = {[EVENT_NOTES]: 'notes', [EVENT_LEAD_PROVIDER_SUMMARY]: 'summaries'} as const;

/**
 * With the text in place of the one there, or at the end. Without a text, the one there goes. Another phone may have
 * changed the list since: then the one that still says what it said `before` is meant.
 */
function withText(
  answers: ScenarioAnswers,
  key: keyof typeof TEXTS,
  target: unknown,
  text?: object,
  before?: string,
): Entry {
  const list = (answers[key] as Record<string, readonly {text?: string}[]> | undefined)?.[TEXTS[key]] ?? [];
  const isThere = before === undefined || list[target as number]?.text === before;
  const found = isThere ? Number(target) : list.findIndex((one) => one?.text === before);
  const place = list[found] ? found : list.length;
  const texts = [...list.slice(0, place), ...(text ? [text] : []), ...list.slice(place + 1)];
  return {key, value: {[TEXTS[key]]: texts}};
}

/** A deleted note or summary leaves its list. Undefined for any other entry, which is struck out. */
export const withoutText = (answers: ScenarioAnswers, {type, index}: DocumentEntry): Entry | undefined =>
  type === EVENT_NOTES || type === EVENT_LEAD_PROVIDER_SUMMARY ? withText(answers, type, index) : undefined;
