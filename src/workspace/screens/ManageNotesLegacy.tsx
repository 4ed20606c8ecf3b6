/*
 * Lists, adds, edits, deletes and recovers the notes of an event in one screen with four views. A
 * note is known by its place in the stored list, which is why deleting only sets a flag and
 * nothing is taken out. The details and the editor build the changed note and hand it to save,
 * which asks maySave, stores the whole list and goes back to the list view.
 */
import {useState} from 'react';
import {View} from 'react-native';

import {getReadOnly} from '@/core/owner';
import {dispatch, getState, navigate} from '@/core/runtime';
import {utcLongText} from '@/core/time';
import {PathwayScreen} from '@/frame/PathwayScreen';
import {useStamp} from '@/frame/useStamp';
import {createStyles} from '@/platform/sizes';
import {useUnfinished} from '@/questiontypes/controls/useUnfinished';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {updateNotes} from '@/scenariomodel/scenario/answering';
import {maySave} from '@/scenariomodel/scenario/asking';
import type {AnswerUser} from '@/scenariomodel/types';
import {Button} from '@/ui/Button';
import {FullButton} from '@/ui/FullButton';
import {Icon} from '@/ui/icons/Icon';
import {Text} from '@/ui/Text';
import {TextField} from '@/ui/TextField';
import {ApplicationStyles, Colors, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useSelector} from '@/ui/useSelector';

interface Note {
  text?: string;
  time?: string;
  user?: Partial<AnswerUser>;
  /**
   * A deleted note keeps its place, so the places of the notes after it don't shift.
   */
  deleted?: boolean;
}

const TITLES = {manage: 'Manage Notes', add: 'Add Note', edit: 'Edit Note', view: 'Note Details'};

const KEY = ScenarioKeys.EVENT_NOTES;
/**
 * One shared list, so that an event without notes gives the same reference at every call; a fresh
 * [] would look like a change to whatever compares by reference.
 */
const NONE: readonly Note[] = [];
const notesOf = ({scenario}: ReturnType<typeof getState>): readonly Note[] =>
  scenario.answers[KEY]?.notes ?? NONE;

/** The notes of a sepsis, stroke or heart-attack event. What its author deletes can be brought back. */
export function ManageNotesLegacy() {
  const notes = useSelector(notesOf);
  const [chosen, setView] = useState<keyof typeof TITLES>('manage');
  // -1 stands for no note: notes[-1] is undefined.
  const [place, setPlace] = useState(-1);
  const [showsDeleted, setShowsDeleted] = useState(false);
  const note = notes[place];
  // If there is no note at the chosen place, the list is shown instead of the details. The `note!`
  // below relies on this.
  const view = chosen === 'view' && !note ? 'manage' : chosen;

  const backToList = () => setView('manage');
  // Tells the editor whether its text was stored. When saving isn't allowed, the view stays, and
  // so does what was typed.
  const save = (changed: Note): boolean => {
    if (!maySave()) return false;
    // The view has to be asked as well, because place still points to the note opened last when
    // 'Add Note' is pressed. An edited note that is no longer found is appended.
    const isNew = view === 'add' || !note;
    // With three notes and place 1, an edit replaces the second and keeps the others, while a new
    // note gets place 3.
    const list = isNew ? [...notes, changed] : notes.map((old, index) => (index === place ? changed : old));
    dispatch(updateNotes(KEY, {notes: list}));
    backToList();
    return true;
  };

  // Every status other than 'active' counts as archived and takes away the tab. In an archived or
  // read-only event, the back button leads from each view straight to the document.
  const isArchived = useSelector((state) => state.scenario.status !== 'active');
  const isClosed = useSelector(getReadOnly) || isArchived;
  return (
    <PathwayScreen
      key={view}
      title={TITLES[view]}
      tab={isArchived ? null : 'document'}
      backTarget={isClosed || view === 'manage' ? openDocument : backToList}
      actions={
        view === 'manage' ? (
          <FullButton isInfo text="Back to Document" onPress={openDocument} />
        ) : (
          view === 'view' && <FullButton isInfo text="Back to Manage Notes" onPress={backToList} />
        )
      }
    >
      {view === 'manage' && (
        <NoteList
          notes={notes}
          showsDeleted={showsDeleted}
          onShowDeleted={setShowsDeleted}
          onAdd={() => setView('add')}
          onOpen={(index) => {
            setPlace(index);
            setView('view');
          }}
        />
      )}
      {view === 'view' && <NoteDetails note={note!} onSave={save} onEdit={() => setView('edit')} />}
      {view === 'add' && <NoteEditor onSave={save} onCancel={backToList} />}
      {view === 'edit' && <NoteEditor note={note} onSave={save} onCancel={backToList} />}
    </PathwayScreen>
  );
}

/**
 * The last page is read when the button is pressed, not at render. A null becomes undefined, as
 * the optional lastPage expects.
 */
const openDocument = () => navigate('DocumentView', {lastPage: getState().app.documentLastPage ?? undefined});

/**
 * Makes a whole new note from the text, with the present time and user. An edit therefore renews
 * the time too and carries over nothing of the old note.
 */
function signed(text: string): Note {
  const {UserId, CurrentUser, FirstName, LastName} = getState().user;
  const user = {id: UserId, email: CurrentUser, name: `${FirstName} ${LastName}`};
  return {text, time: utcLongText(), user};
}

interface NoteListProps {
  notes: readonly Note[];
  showsDeleted: boolean;
  onShowDeleted: (shows: boolean) => void;
  onAdd: () => void;
  onOpen: (place: number) => void;
}

function NoteList({notes, showsDeleted, onShowDeleted, onAdd, onOpen}: NoteListProps) {
  const stamp = useStamp();
  // Each note is paired with its place before the filter runs. If the second of three notes is
  // deleted and hidden, the rows carry 0 and 2, so a press on the last one opens place 2; its
  // position among the rows, 1, would open the deleted note.
  const listed = notes
    .map((note, place) => ({note, place}))
    .filter(({note}) => note && (showsDeleted || !note.deleted)); // an empty place keeps its number
  return (
    <>
      <View style={styles.buttons}>
        <Button
          kind="link"
          text={showsDeleted ? 'Hide Deleted Notes' : 'Show Deleted Notes'}
          onPress={() => onShowDeleted(!showsDeleted)}
        />
        <Button kind="grey" text="Add Note" onPress={onAdd} style={[styles.main, styles.add]} />
      </View>
      {listed.length === 0 && <Text style={styles.text}>No Event Notes Present</Text>}
      {listed.map(({note, place}) => (
        <Touchable
          key={place}
          aria-label={`${note.deleted ? 'Deleted: ' : ''}${note.text}`}
          reach="none"
          onPress={() => onOpen(place)}
          style={ApplicationStyles.card}
        >
          {note.deleted && <Text style={styles.deleted}>DELETED</Text>}
          <Text style={styles.text}>{note.text}</Text>
          <Text style={styles.stamp}>{stamp(note.time, note.user)}</Text>
          <Text style={styles.link}>Click to view details</Text>
        </Touchable>
      ))}
    </>
  );
}

interface NoteEditorProps {
  /** None for a new one. */
  note?: Note;
  /** Says whether it was saved. */
  onSave: (note: Note) => boolean;
  onCancel: () => void;
}

function NoteEditor({note, onSave, onCancel}: NoteEditorProps) {
  // The unfinished text is filed under the note's time, which keeps the drafts of notes with
  // different times apart. A new note has no time, so its key is just 'note ' with nothing after
  // it.
  const {value: text, change, finish} = useUnfinished(`note ${note?.time ?? ''}`, note?.text ?? '');
  return (
    <>
      <TextField
        autoFocus
        multiline
        autoCorrect={!!note}
        placeholder={note ? 'Enter Note Text Here' : 'Add Your Note Here'}
        testID="NoteText"
        value={text}
        onChangeText={change}
        style={styles.field}
      />
      <View style={styles.buttons}>
        <Button
          kind="grey"
          text="Cancel"
          onPress={() => {
            // The draft is finished on cancel as well as after a successful save. A refused save
            // skips this, because onSave then returns false.
            finish();
            onCancel();
          }}
        />
        <Button
          kind="grey"
          text="Save Note"
          onPress={() => onSave(signed(text)) && finish()}
          style={styles.main}
        />
      </View>
    </>
  );
}

/**
 * Deleting and recovering pass on a copy in which only the flag differs, so text, time and author
 * stay those of the last edit. A deleted note offers only its recovery; it can be edited again
 * after that.
 */
function NoteDetails({note, onEdit, onSave}: {note: Note; onEdit: () => void; onSave: (note: Note) => void}) {
  const stamp = useStamp();
  // Both ids become strings, so 7 and '7' are the same user.
  const isAuthor = useSelector((state) => String(note.user?.id) === String(state.user.UserId));
  return (
    <>
      <View>
        <Text style={styles.text}>Entered by: {note.user?.name}</Text>
        <Text style={styles.text}>Last updated: {stamp(note.time)}</Text>
      </View>
      <Text style={styles.text}>Note:</Text>
      <View style={ApplicationStyles.card}>
        <Text style={styles.text}>{note.text}</Text>
      </View>
      {isAuthor && (
        <View style={styles.buttons}>
          {note.deleted ? (
            <Button
              kind="grey"
              text="Recover Note"
              onPress={() => onSave({...note, deleted: false})}
              style={styles.main}
            />
          ) : (
            <>
              <Button
                kind="grey"
                text="Delete Note"
                icon={<Icon name="trash" size={20} color={Colors.white} />}
                onPress={() => onSave({...note, deleted: true})}
              />
              <Button kind="grey" text="Edit Note" onPress={onEdit} style={styles.main} />
            </>
          )}
        </View>
      )}
    </>
  );
}

const styles = createStyles({
  buttons: {flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: Space.m},
  main: {backgroundColor: Colors.navigationBackground},
  add: {flexGrow: 0, flexBasis: 'auto'},
  field: {minHeight: 160},
  text: {...Type.body, color: Colors.navigationBackground},
  stamp: {...Type.note, color: Colors.mediumGrey},
  deleted: {...Type.note, fontWeight: '700', color: Colors.redBackground},
  link: {...Type.note, fontWeight: '700', color: Colors.blueBase},
});
