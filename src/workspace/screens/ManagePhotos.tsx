/*
 * Lets the user look through, add, change, delete and recover the photos of a heart attack, one
 * view at a time. A photo is known by its place in the stored list; an undefined place means a new
 * one. The title and place wait in state and the picture in useHeldPhoto until savePhoto hands all
 * three to saveListedPhoto. Leaving the form clears them, so that the next photo starts empty.
 */
import {useState} from 'react';

import {createStyles} from '@/platform/sizes';
import {ScenarioKeys} from '@/scenariomodel/keys';
import type {PhotoRecord} from '@/scenariomodel/photos';
import {Button} from '@/ui/Button';
import {Labelled} from '@/ui/Labelled';
import {Text} from '@/ui/Text';
import {TextField} from '@/ui/TextField';
import {Colors, Type} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

import {FramedPicture, WholePicture} from '../photos/EventPicture';
import {PhotoCamera} from '../photos/PhotoCamera';
import {PhotoDetails} from '../photos/PhotoDetails';
import {PhotoPage, SaveActions} from '../photos/PhotoPage';
import {PhotoRow} from '../photos/PhotoRow';
import {markListedPhoto, maySavePhoto, photoList, saveListedPhoto} from '../photos/saving';
import {useHeldPhoto} from '../photos/useHeldPhoto';

const CAMERA = {quality: 0.1};
/**
 * Shared by all calls of the selector, so that an event without photos gives the same reference
 * each time.
 */
const none: PhotoRecord[] = [];

/** The photos of a heart attack. */
export function ManagePhotos() {
  const photos = useSelector(
    ({scenario}): readonly PhotoRecord[] => scenario.answers[ScenarioKeys.CB_PHOTOS]?.photos ?? none,
  );
  const userId = useSelector(({user}) => user.UserId);
  const [view, setView] = useState<'manage' | 'view' | 'form' | 'camera'>('manage');
  const [isWhole, setWhole] = useState(false);
  const [form, setForm] = useState<'Add Photo' | 'Edit Photo'>('Add Photo');
  /** The photo looked at or changed; a new one has none until it is saved. */
  const [place, setPlace] = useState<number>();
  const [title, setTitle] = useState('');
  const [showsDeleted, setShowDeleted] = useState(false);
  const {held, hold, drop} = useHeldPhoto();

  // The place must be cleared here: savePhoto would otherwise store the next new photo over the
  // one looked at last.
  const openList = () => {
    setView('manage');
    setPlace(undefined);
    setTitle('');
  };
  // Also runs right after a save. The picture can be dropped then, because saveListedPhoto has
  // already taken its bytes out.
  const leaveForm = () => {
    drop();
    openList();
  };
  // Serves new photos and retakes alike. Place and title stay, so a retake while editing still
  // belongs to the same photo; closing the camera, however, gives up the whole form.
  const openCamera = () => {
    drop();
    setView('camera');
  };
  const add = () => {
    setForm('Add Photo');
    openCamera();
  };
  // No picture is held at this point. If the user changes only the title, saveListedPhoto gets
  // none and the record keeps its present picture.
  const edit = () => {
    setForm('Edit Photo');
    setTitle(photos[place!]?.text ?? '');
    setView('form');
  };
  // If saving isn't allowed, markListedPhoto returns false and the details stay open.
  const mark = (deleted: boolean) => markListedPhoto(place!, deleted) && openList();
  const savePhoto = () => {
    // Refused when another event has been opened since the picture was taken; the form then stays.
    // Without a new picture, only the general permission counts.
    if (!maySavePhoto(held)) return;
    // A new photo goes to the end of the list as it is in the store now: with places 0 to 2 taken,
    // it gets 3. The `??` matters, since 0 is a valid place.
    saveListedPhoto(title, place ?? photoList().length, held);
    leaveForm();
  };

  if (view === 'camera') {
    return (
      <PhotoPage isFilled>
        <PhotoCamera
          options={CAMERA}
          onClose={leaveForm}
          onTaken={(picture) => {
            hold(picture);
            setView('form');
          }}
        />
      </PhotoPage>
    );
  }
  const photo = place === undefined ? undefined : photos[place];
  const picture = {held, photo, imageNumber: place};
  // Asked before the form and the details, so that closing the whole picture leads back to
  // whichever of them was open.
  if (isWhole) {
    return (
      <PhotoPage isFilled>
        <WholePicture {...picture} onClose={() => setWhole(false)} />
      </PhotoPage>
    );
  }
  if (view === 'form') {
    return (
      <PhotoPage
        title={form}
        onClose={leaveForm}
        actions={<SaveActions onRetake={openCamera} onSave={savePhoto} />}
      >
        <Labelled label="Photo Title: ">
          <TextField
            label="Photo Title"
            autoCorrect={false}
            returnKeyType="done"
            testID="PhotoTitle"
            value={title}
            onChangeText={setTitle}
          />
        </Labelled>
        <FramedPicture {...picture} onPress={() => setWhole(true)} />
      </PhotoPage>
    );
  }
  // If no photo is found at the place, the code falls through to the list.
  if (view === 'view' && photo) {
    const isAuthor = Number(photo.user?.id) === Number(userId);
    return (
      <PhotoPage
        title="Photo Details"
        onClose={openList}
        actions={isAuthor && <AuthorActions isDeleted={photo.deleted} onMark={mark} onEdit={edit} />}
      >
        <PhotoDetails photo={photo} />
        <FramedPicture {...picture} onPress={() => setWhole(true)} />
      </PhotoPage>
    );
  }

  return (
    <PhotoPage
      title="Manage Photos"
      actions={<Button text="Add Photo" onPress={add} style={styles.action} />}
    >
      <Button
        kind="link"
        text={showsDeleted ? 'Hide Deleted Photos' : 'Show Deleted Photos'}
        onPress={() => setShowDeleted(!showsDeleted)}
        style={styles.link}
      />
      <PhotoRows
        photos={photos}
        showsDeleted={showsDeleted}
        onOpen={(number) => {
          setPlace(number);
          setView('view');
        }}
      />
    </PhotoPage>
  );
}

interface AuthorActionsProps {
  isDeleted?: boolean;
  onMark: (deleted: boolean) => void;
  onEdit: () => void;
}

/**
 * A deleted photo can only be recovered; editing is offered again afterwards.
 */
const AuthorActions = ({isDeleted, onMark, onEdit}: AuthorActionsProps) =>
  isDeleted ? (
    <Button text="Recover Photo" onPress={() => onMark(false)} style={styles.action} />
  ) : (
    <>
      <Button kind="quiet" text="Delete Photo" onPress={() => onMark(true)} style={styles.action} />
      <Button kind="quiet" text="Edit Photo" onPress={onEdit} style={styles.action} />
    </>
  );

interface PhotoRowsProps {
  photos: readonly PhotoRecord[];
  showsDeleted: boolean;
  /** Hears the place of the photo among all. */
  onOpen: (number: number) => void;
}

function PhotoRows({photos, showsDeleted, onOpen}: PhotoRowsProps) {
  // The place is noted before filtering, because onOpen must name the place among all photos. With
  // photo 0 deleted and hidden, the first row still reports 1.
  const rows = photos
    .map((photo, number) => ({photo, number}))
    .filter(({photo}) => photo && (showsDeleted || !photo.deleted)); // an empty place keeps its number
  // Also shown when there are photos but all are deleted and hidden.
  if (!rows.length) return <Text style={styles.empty}>No Event Photos Present</Text>;
  return rows.map(({photo, number}) => (
    <PhotoRow key={number} photo={photo} imageNumber={number} onPress={() => onOpen(number)} />
  ));
}

const styles = createStyles({
  empty: {...Type.body, color: Colors.mediumGrey},
  link: {alignSelf: 'flex-start'},
  action: {flex: 1},
});
