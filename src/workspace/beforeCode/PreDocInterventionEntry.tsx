/*
 * Draws one earlier entry as a row and opens the editor for it inside that row. "Edit" only sets
 * local state, and the editor's `onComplete` clears it again, whether something was saved or not.
 * `readsTheSame` keeps the row from being drawn anew while its item has the same JSON and its
 * other props are identical.
 */
import {memo, useState} from 'react';

import {getState} from '@/core/runtime';
import {EntryRow} from '@/frame/EntryRow';
import {DATETIME_FORMATS} from '@/scenariomodel/constants';
import {withAnswerAsText} from '@/scenariomodel/document/sharing';
import {ADD_COMMENT} from '@/scenariomodel/keys';

import {readsTheSame, type EntryProps} from '../document/EventDocumentEntry';
import {earlierQuestions} from './earlierQuestions';
import {PreDocInterventionEditor} from './PreDocInterventionEditor';

/** What was done before the app was in use, with the way to change it. */
export const PreDocInterventionEntry = memo(function PreDocInterventionEntry({
  item,
  onAction,
  comments,
  isReadOnly,
  stamp,
}: EntryProps) {
  const [isEditing, setEditing] = useState(false);
  const {text, answer} = withAnswerAsText(item);
  // Serves the entry and its deletion alike. Without a user there is no stamp, only an empty text.
  const stampOf = ({time, user}: Pick<typeof item, 'time' | 'user'>) =>
    user ? stamp(time, user, DATETIME_FORMATS.MDY_HHMM_Z) : '';
  // A replaced entry can still be commented but no longer edited. A deleted one that wasn't
  // replaced keeps "Edit", since its editor holds "Restore".
  return (
    <EntryRow
      text={text}
      stamps={[stampOf(item)]}
      answer={answer}
      isDeleted={!!item.deleted}
      deletedBy={item.deleted ? stampOf(item.deleted) : undefined}
      comments={comments}
      actions={
        isReadOnly
          ? []
          : [
              {
                text: 'Add Comment',
                icon: 'chatbubble-outline',
                onPress: () => onAction(ADD_COMMENT, String(item.id)),
              },
              ...(item.replaced
                ? []
                : [{text: 'Edit', icon: 'pencil', onPress: () => setEditing(true)} as const]),
            ]
      }
    >
      {isEditing && (
        <PreDocInterventionEditor
          selectedQuestionIndex={earlierQuestions(getState()).findIndex(({id}) => id === item.question_id)}
          editEntry={item}
          editIndex={Number(item.index ?? 0)}
          onComplete={() => setEditing(false)}
        />
      )}
    </EntryRow>
  );
}, readsTheSame);
