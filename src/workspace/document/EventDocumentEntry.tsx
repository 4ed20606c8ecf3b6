import {memo} from 'react';

import {dispatch, getState, navigate, operations} from '@/core/runtime';
import {EntryRow, type RowAction} from '@/frame/EntryRow';
import type {Stamp} from '@/frame/useStamp';
import type {DocumentEntry, EntryComment} from '@/scenariomodel/document';
import {ADD_COMMENT, EDIT_QUICK_COMMENT, Questions, ScenarioKeys} from '@/scenariomodel/keys';
import type {PhotoRecord} from '@/scenariomodel/photos';
import {updateNotes} from '@/scenariomodel/scenario/answering';
import {maySave} from '@/scenariomodel/scenario/asking';

import {EventDocumentEntryPhoto} from './EventDocumentEntryPhoto';
import {withoutText, type DocumentActionKind, type OnAction} from './writing';

export interface EntryProps {
  item: DocumentEntry;
  onAction: OnAction;
  /** Under the id of the row, as they are stored. */
  comments: readonly EntryComment[] | null;
  isReadOnly: boolean;
  /** The code is over, or its event is closed: nothing in it counts on. */
  isOver: boolean;
  /** Rhythms may have a photo by now. */
  hasPhotos: boolean;
  photo?: PhotoRecord;
  /** Given by the section: hundreds of rows asking the store themselves would be felt. */
  stamp: Stamp;
}

/** One entry of a code's document. It is drawn anew only when it reads differently. */
export const EventDocumentEntry = memo(function EventDocumentEntry(props: EntryProps) {
  const {item, comments, isReadOnly, hasPhotos, photo, stamp} = props;
  const {time, user} = (item.edited ?? {}) as Partial<DocumentEntry>;
  const photoId = hasPhotos && item.question_id === Questions.RHYTHM && item.image_number;
  const openPhoto = () => photoId && navigate('CBPhoto', {photoId, title: `${item.text} ${item.answer}`});
  return (
    <EntryRow
      text={item.text}
      stamps={[stamp(item.time, item.user), item.edited ? `${stamp(time, user)} (Last Edited)` : '']}
      answer={item.answer}
      isDeleted={!!item.deleted}
      deletedBy={item.deleted ? stamp(item.deleted.time, item.deleted.user) : undefined}
      comments={comments}
      actions={isReadOnly ? [] : actionsOf(props)}
      onPhoto={photoId && !isReadOnly ? openPhoto : undefined}
    >
      {photoId && photo && !photo.deleted && (
        <EventDocumentEntryPhoto photo={photo} imageNumber={photoId} onPress={openPhoto} />
      )}
    </EntryRow>
  );
}, readsTheSame);

/** Each change of the event gives new entries, which mostly say the same. */
export function readsTheSame({item, ...props}: EntryProps, {item: nextItem, ...next}: EntryProps): boolean {
  const names = Object.keys(next) as (keyof typeof next)[];
  return (
    names.every((name) => props[name] === next[name]) && JSON.stringify(item) === JSON.stringify(nextItem)
  );
}

/** What the team has written is edited; anything else can be commented. */
const EDITS: Partial<Record<string, {text: string; kind: DocumentActionKind}>> = {
  [ScenarioKeys.EVENT_COMMENTS]: {text: 'Edit Comment', kind: EDIT_QUICK_COMMENT},
  [ScenarioKeys.EVENT_NOTES]: {text: 'Edit Note', kind: 'EDIT_NOTE'},
  [ScenarioKeys.EVENT_LEAD_PROVIDER_SUMMARY]: {text: 'Edit Summary', kind: 'EDIT'},
};

function actionsOf({item, onAction, isOver}: EntryProps): RowAction[] {
  const id = String(item.id);
  const counts = id.startsWith('timepulseless') && !isOver;
  const edit = EDITS[item.type ?? ''];
  const actions: (RowAction | false)[] = [
    !edit &&
      !counts && {text: 'Add Comment', icon: 'chatbubble-outline', onPress: () => onAction(ADD_COMMENT, id)},
    !!edit && {
      text: edit.text,
      icon: 'pencil',
      onPress: () => onAction(edit.kind, item.index, item.text),
    },
    !item.deleted &&
      !counts &&
      !id.startsWith('totals') && {
        text: 'Delete',
        icon: 'trash-outline',
        onPress: () => remove(item, id),
      },
    !!item.deleted &&
      !item.replaced && {
        text: 'Restore',
        icon: 'arrow-undo',
        onPress: () => operations().handleRestoreEntry({id}),
      },
  ];
  return actions.filter((action) => action !== false);
}

function remove(item: DocumentEntry, id: string): void {
  const entry = withoutText(getState().scenario.answers, item);
  if (!entry) operations().handleDeleteEntry({...item, id});
  else if (maySave()) dispatch(updateNotes(entry.key, entry.value));
}
