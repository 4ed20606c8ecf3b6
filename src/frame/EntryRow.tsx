import {useState, type ReactNode} from 'react';
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import type {EntryComment} from '@/scenariomodel/document';
import {Icon, type IconName} from '@/ui/icons/Icon';
import {CameraIcon} from '@/ui/icons/SvgIcons';
import {useComesIntoSight} from '@/ui/sight';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

import {useStamp} from './useStamp';

export interface RowAction {
  text: string;
  icon: IconName;
  onPress: () => void;
}

interface EntryRowProps {
  /** What happened, or what was written. */
  text?: string;
  /** When and by whom; further lines tell of changes. Empty ones are left out. */
  stamps?: readonly string[];
  answer?: string | null;
  /** What is struck out stays readable. */
  isDeleted?: boolean;
  /** When and by whom it was struck out. */
  deletedBy?: string;
  /** Written under the row as they are stored. */
  comments?: readonly EntryComment[] | null;
  /** What a press on the row offers. Without any it can't be pressed. */
  actions?: readonly RowAction[];
  /** Makes the text a link to the photo of the entry. */
  onPhoto?: () => void;
  /** Stands under the row: its photo. */
  children?: ReactNode;
}

/** An answer of several lines, each without the blanks that would push it away from the right edge. */
const answerLines = (answer: unknown): string =>
  String(answer ?? '')
    .trim()
    .replace(/\s*\n\s*/g, '\n');

/** As it is drawn: no line ends between a number and its unit, or a time and its zone. */
export const drawnAnswer = (answer: unknown): string =>
  answerLines(answer).replace(/(\d) (?=[a-z%]{1,4}(?!\w))/gi, '$1\u00a0');

/**
 * One entry of a document: an answer, a dose given earlier, a note. Who may only look gets no `actions`:
 *
 *     <EntryRow text={note.text} stamps={[stamp(note.time, note.user)]} actions={[{text: 'Delete', icon: 'trash-outline', onPress}]} />
 */
export function EntryRow({
  text = '',
  stamps = [],
  answer,
  isDeleted = false,
  deletedBy,
  comments,
  actions = [],
  onPhoto,
  children,
}: EntryRowProps) {
  const [isOpen, setOpen] = useState(false);
  const struck = isDeleted && styles.struck;
  const isPressable = actions.length > 0;
  const lines = stamps.filter(Boolean);
  const said = answerLines(answer);
  return (
    <View style={styles.row}>
      <Touchable
        aria-label={[text, said, ...lines, isDeleted && 'deleted', deletedBy].filter(Boolean).join(', ')}
        aria-expanded={isPressable ? isOpen : undefined}
        disabled={!isPressable}
        reach="none"
        onPress={() => setOpen(!isOpen)}
        style={styles.entry}
      >
        <View style={styles.reading}>
          <View style={styles.first}>
            <Text style={[styles.text, struck]}>{text}</Text>
            {onPhoto && <CameraIcon />}
            {!!said && <Text style={[styles.answer, struck]}>{drawnAnswer(answer)}</Text>}
          </View>
          {lines.map((line) => (
            <Text key={line} style={[styles.stamp, struck]}>
              {line}
            </Text>
          ))}
          {!!deletedBy && <Text style={styles.stamp}>Deleted {deletedBy}</Text>}
        </View>
        {isPressable && (
          <Icon name={isOpen ? 'chevron-down' : 'chevron-back'} size={20} color={Colors.mediumGrey} />
        )}
      </Touchable>
      {onPhoto && (
        <Touchable
          role="link"
          aria-label={`Photo of ${text}`}
          reach="none"
          onPress={onPhoto}
          style={styles.photoLink}
        />
      )}
      {isOpen && isPressable && <Actions actions={actions} />}
      {!!comments?.length && (
        <View style={styles.comments}>
          {comments.map((comment, place) => (
            <CommentLine key={place} comment={comment} />
          ))}
        </View>
      )}
      {children}
    </View>
  );
}

const Actions = ({actions}: {actions: readonly RowAction[]}) => (
  <View ref={useComesIntoSight()} style={styles.actions}>
    {actions.map(({text, icon, onPress}) => (
      <Touchable key={text} aria-label={text} reach="none" onPress={onPress} style={styles.action}>
        <Icon name={icon} size={20} color={Colors.lightBlue} />
        <Text style={styles.actionText}>{text}</Text>
      </Touchable>
    ))}
  </View>
);

function CommentLine({comment}: {comment: EntryComment}) {
  const stamp = useStamp();
  return (
    <View>
      <Text style={styles.comment}>{comment.text}</Text>
      <Text style={styles.stamp}>{stamp(comment.time, comment.user)}</Text>
    </View>
  );
}

const styles = createStyles({
  row: {paddingHorizontal: Space.m, borderTopWidth: 1, borderTopColor: Colors.lightGrey},
  entry: {
    minHeight: Metrics.touchTarget,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space.s,
    paddingVertical: Space.s,
    opacity: 1, // also where it can't be pressed: it is there to be read
  },
  reading: {flex: 1, minWidth: 0},
  first: {flexDirection: 'row', alignItems: 'flex-start', gap: Space.s},
  // over the text and its camera: a link in a button is none to a screen reader
  photoLink: {position: 'absolute', left: 0, top: 0, width: '55%', height: 36},
  text: {...Type.body, flexShrink: 1, color: Colors.navigationBackground},
  stamp: {...Type.note, color: Colors.black, opacity: 0.6},
  answer: {
    ...Type.body,
    flexGrow: 1,
    flexShrink: 0,
    maxWidth: '55%',
    marginLeft: 'auto',
    fontWeight: '600',
    textAlign: 'right',
    color: Colors.lightBlue,
  },
  struck: {textDecorationLine: 'line-through'},
  actions: {flexDirection: 'row', flexWrap: 'wrap', gap: Space.l, paddingBottom: Space.s},
  action: {minHeight: Metrics.touchTarget, flexDirection: 'row', alignItems: 'center', gap: Space.xs},
  actionText: {...Type.body, fontWeight: '600', color: Colors.lightBlue},
  comments: {
    gap: Space.s,
    marginBottom: Space.m,
    padding: Space.m,
    borderRadius: 4,
    backgroundColor: Colors.cycleDark,
  },
  comment: {...Type.body, color: Colors.navigationBackground},
});
