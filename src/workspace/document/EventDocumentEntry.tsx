import {memo} from 'react';

import {navigate, operations} from '@/core/runtime';
import {EntryRow, type RowAction} from '@/frame/EntryRow';
import type {Stamp} from '@/frame/useStamp';
import type {DocumentEntry, EntryComment} from '@/scenariomodel/document';
import {ADD_COMMENT, EDIT_QUICK_COMMENT, Questions, ScenarioKeys} from '@/scenariomodel/keys';
import type {PhotoRecord} from '@/scenariomodel/photos';

import {EventDocumentEntryPhoto} from './EventDocumentEntryPhoto';
import type {OnAction} from './writing';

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
      stamps={[
        item.user ? stamp(item.time, item.user) : '',
        item.edited ? `${stamp(time, user)} (Last Edited)` : '',
      ]}
      answer={item.answer}
      isDeleted={!!item.deleted}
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

function actionsOf({item, onAction, isOver}: EntryProps): RowAction[] {
  const id = String(item.id);
  const counts = id.startsWith('timepulseless') && !isOver;
  const isQuickComment = item.type === ScenarioKeys.EVENT_COMMENTS;
  const actions: (RowAction | false)[] = [
    !isQuickComment &&
      !counts && {text: 'Add Comment', icon: 'chatbubble-outline', onPress: () => onAction(ADD_COMMENT, id)},
    isQuickComment && {
      text: 'Edit Comment',
      icon: 'pencil',
      onPress: () => onAction(EDIT_QUICK_COMMENT, item.index, item.text),
    },
    !item.deleted &&
      !counts &&
      !id.startsWith('totals') && {
        text: 'Delete',
        icon: 'trash-outline',
        onPress: () => operations().handleDeleteEntry({...item, id}),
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
