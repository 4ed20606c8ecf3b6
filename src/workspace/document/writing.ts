/** What is written inside the document of a code, and where it is stored. */
import {utcText} from '@/core/time';
import type {WrittenComment} from '@/frame/CommentInput';
import type {Stamp} from '@/scenariomodel/answerForms';
import {WRITTEN, writtenRows} from '@/scenariomodel/document/codeBlueLayout';
import {replacedEntry} from '@/scenariomodel/document/strikeOuts';
import {
  ADD_COMMENT,
  COMMENT_PLACEHOLDER_ADD,
  EDIT_COMMENT,
  EDIT_QUICK_COMMENT,
  NOTE_PLACEHOLDER,
  ScenarioKeys,
  SUMMARY_PLACEHOLDER,
} from '@/scenariomodel/keys';
import type {ScenarioAnswers} from '@/scenariomodel/types';

const {EVENT_DOC_COMMENTS, EVENT_DOC_DELETED_ENTRIES, EVENT_COMMENTS} = ScenarioKeys;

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

/** The part of the answers that changes with the new text; nothing when what was edited has gone, or reads the same. */
export function written(
  answers: ScenarioAnswers,
  kind: DocumentActionKind,
  target: string | number | undefined,
  comment: WrittenComment,
): ScenarioAnswers | undefined {
  const record = {text: comment.text, time: utcText(comment.time), user: comment.user};
  switch (kind) {
    case ADD_COMMENT:
    case EDIT_COMMENT: {
      if (target === undefined) return undefined;
      const comments = answers[EVENT_DOC_COMMENTS];
      return {[EVENT_DOC_COMMENTS]: {...comments, [target]: [...(comments?.[target] ?? []), record]}};
    }
    case EDIT_QUICK_COMMENT: {
      const {text, time, user} = record;
      const comments = answers[EVENT_COMMENTS] ?? [];
      const edited = comments.map((old, place) =>
        place === target ? {...old, text, edited: {time, user}} : old,
      );
      return comments[Number(target)] && {[EVENT_COMMENTS]: edited};
    }
    case 'ADD_NOTE':
    case 'EDIT_NOTE':
      return withText(answers, 'notes', target, record);
    case 'ADD':
    case 'EDIT':
      return withText(answers, 'summaries', target, record);
  }
}

/** With the text at the end of its list, or in place of an earlier one, which stays readable. */
function withText(
  answers: ScenarioAnswers,
  list: keyof typeof WRITTEN,
  target: string | number | undefined,
  record: Stamp & {text: string},
): ScenarioAnswers | undefined {
  const texts = (answers[WRITTEN[list]] as Record<string, readonly object[]> | undefined)?.[list] ?? [];
  const old = target !== undefined && writtenRows(answers, list).find(({index}) => index === target);
  if (!old) return {[WRITTEN[list]]: {[list]: [...texts, record]}};
  if (old.text === record.text) return undefined;
  const {time, user} = record;
  const marks = answers[EVENT_DOC_DELETED_ENTRIES] ?? {};
  const {id, mark} = replacedEntry(marks, old, {time, user});
  return {
    [WRITTEN[list]]: {[list]: texts.map((text, place) => (place === target ? record : text))},
    [EVENT_DOC_DELETED_ENTRIES]: {...marks, [id]: mark},
  };
}
