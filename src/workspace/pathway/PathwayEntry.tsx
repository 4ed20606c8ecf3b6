/*
 * Draws one row of a pathway document: text and description on the left, an answer or a photo on
 * the right, below them who entered it and when, a deletion mark, a warning and the comments. The
 * parent decides whether the comments are unfolded, so the row holds no state of its own. A photo
 * row carries just the number of its picture, and the record behind it is read from the store. The
 * comparison handed to memo decides whether a new row object leads to a new drawing.
 */
import {memo} from 'react';
import {View} from 'react-native';

import {drawnAnswer} from '@/frame/EntryRow';
import {createStyles} from '@/platform/sizes';
import type {DocumentEntry} from '@/scenariomodel/document';
import {ScenarioKeys} from '@/scenariomodel/keys';
import type {AnswerUser} from '@/scenariomodel/types';
import {getInitials} from '@/scenariomodel/utils';
import {Button} from '@/ui/Button';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

import {PhotoThumbnail} from '../photos/PhotoThumbnail';

interface PathwayEntryProps {
  row: DocumentEntry;
  showsComments: boolean;
  /** Unfolds the comments on a row, or folds them. */
  onComments: (id: string) => void;
}

/** One entry of the document of a pathway. Its times are texts already. It is drawn anew only when it reads differently. */
export const PathwayEntry = memo(function PathwayEntry({row, showsComments, onComments}: PathwayEntryProps) {
  const {id, text, description, answer, vital, warning, time, user, deleted, photo} = row;
  // With an empty list neither the link nor the unfolded part draws anything, even if
  // showsComments is true.
  const comments = row.comments ?? [];
  // Stays empty for a row that is not deleted, and React Native skips empty values in a style
  // array. The vital text and the warning are not struck out.
  const struck = deleted && styles.struck;
  return (
    <View style={styles.row}>
      <View style={styles.entry}>
        <View style={styles.left}>
          <Text style={[styles.text, struck]}>{text}</Text>
          {!!description && <Text style={[styles.note, struck]}>{description}</Text>}
        </View>
        {photo ? (
          <Photo imageNumber={Number(answer)} title={text} />
        ) : (
          !!answer && (
            <View style={styles.right}>
              <Text style={[styles.answer, struck]}>{drawnAnswer(answer)}</Text>
              {!!vital && <Text style={styles.vital}>{vital}</Text>}
            </View>
          )
        )}
      </View>
      <Stamp time={time} user={user} style={struck} />
      <Stamp time={deleted?.time} user={deleted?.user} style={styles.alert} label="Deleted " />
      {!!warning && <Text style={[styles.note, styles.alert]}>{warning}</Text>}
      {id !== undefined && comments.length > 0 && (
        <Button
          kind="link"
          text={`${comments.length} ${comments.length === 1 ? 'Comment' : 'Comments'}`}
          onPress={() => onComments(String(id))}
          style={styles.link}
        />
      )}
      {showsComments &&
        comments.map((comment, place) => (
          <View key={place} style={styles.comment}>
            <Text style={styles.text}>{comment.text}</Text>
            <Stamp time={comment.time} user={comment.user} />
          </View>
        ))}
    </View>
  );
}, readsTheSame);

function readsTheSame(before: PathwayEntryProps, now: PathwayEntryProps): boolean {
  // Rows are compared by content, so a rebuilt but equal row costs no drawing. A new onComments
  // alone does not count: the row goes on calling the one from its last drawing, so the handler
  // must not rely on values that change between drawings.
  return before.showsComments === now.showsComments && JSON.stringify(before.row) === JSON.stringify(now.row);
}

interface StampProps {
  time?: string;
  user?: AnswerUser;
  /**
   * May be empty, because the row passes on struck as it is.
   */
  style?: object | null;
  label?: string;
}

/**
 * Without a time there is no stamp at all, which is how the "Deleted " line stays away from rows
 * that were not deleted. The initials bring their own " by " along, so no separator is added here.
 */
const Stamp = ({time, user, style, label = ''}: StampProps) =>
  time ? <Text style={[styles.note, style]}>{label + time + getInitials(user)}</Text> : null;

function Photo({imageNumber, title}: {imageNumber: number; title?: string}) {
  // A component of its own, so that the store is read for photo rows only; a hook may not be
  // called conditionally inside the row. The row's answer is the place in the list: "0" finds the
  // first photo.
  const photo = useSelector(({scenario}) => scenario.answers[ScenarioKeys.CB_PHOTOS]?.photos?.[imageNumber]);
  return <PhotoThumbnail photo={photo} imageNumber={imageNumber} label={title} style={styles.picture} />;
}

const styles = createStyles({
  row: {
    paddingHorizontal: Space.m,
    paddingVertical: Space.s,
    backgroundColor: Colors.white,
    borderBottomWidth: 1,
    borderBottomColor: Colors.lightGrey,
  },
  entry: {flexDirection: 'row', gap: Space.s},
  left: {flex: 1, minWidth: 0},
  right: {maxWidth: '62%', alignItems: 'flex-end'},
  text: {...Type.body, color: Colors.navigationBackground},
  note: {...Type.note, color: Colors.mediumGrey},
  // the width breaks words that are longer than the column
  answer: {
    ...Type.body,
    maxWidth: '100%',
    fontWeight: '600',
    textAlign: 'right',
    color: Colors.blueBase,
  },
  vital: {...Type.note, textAlign: 'right', color: Colors.navigationBackground},
  struck: {textDecorationLine: 'line-through', textDecorationColor: Colors.redBackground},
  alert: {color: Colors.redBackground},
  link: {alignSelf: 'flex-start'},
  comment: {padding: Space.m, backgroundColor: Colors.cycleDark},
  picture: {width: 75, height: 100},
});
