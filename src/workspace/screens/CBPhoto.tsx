/*
 * Takes, shows, saves and deletes the one photo of a rhythm, moving between the views 'camera',
 * 'add' and 'view'. The stored record chooses the first view. A taken picture is held by
 * useHeldPhoto while 'add' asks whether to keep it, and only a confirmed save leads on to 'view'.
 * Being offline replaces all of them by a notice.
 */
import {useState} from 'react';

import {askAboutEvent} from '@/core/eventQuestion';
import {navigate} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import {ScenarioKeys} from '@/scenariomodel/keys';
import type {PhotoRecord} from '@/scenariomodel/photos';
import {Button} from '@/ui/Button';
import {Icon} from '@/ui/icons/Icon';
import {Text} from '@/ui/Text';
import {Colors, Type} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

import {FramedPicture, WholePicture} from '../photos/EventPicture';
import {PhotoCamera} from '../photos/PhotoCamera';
import {PhotoDetails} from '../photos/PhotoDetails';
import {PhotoPage, SaveActions} from '../photos/PhotoPage';
import {deleteRhythmPhoto, saveRhythmPhoto} from '../photos/saving';
import {useHeldPhoto} from '../photos/useHeldPhoto';

interface CBPhotoProps {
  /** The image number of the rhythm. */
  photoId: number;
  /** What the document says of the rhythm. */
  title?: string;
}

const CAMERA = {quality: 0.1, width: 800};
const openDocument = () => navigate('DocumentView');

/** The photo of a rhythm in the document of a code. */
export function CBPhoto({photoId, title = ''}: CBPhotoProps) {
  const photo = useSelector(
    ({scenario}): PhotoRecord | undefined => scenario.answers[ScenarioKeys.CB_PHOTOS]?.[photoId],
  );
  const userId = useSelector(({user}) => user.UserId);
  const isOffline = useSelector(({app}) => app.connected === false);
  // A deleted record counts as no photo here, while `photo` still gives its details and its
  // author.
  const stored = photo?.deleted ? undefined : photo;
  // The record decides only at the first render; if it changes later, the view stays as it is.
  const [view, setView] = useState<'camera' | 'add' | 'view'>(stored ? 'view' : 'camera');
  const [isWhole, setWhole] = useState(false);
  const {held, hold, drop, save, isSaving} = useHeldPhoto();

  const retake = () => {
    drop();
    setView('camera');
  };
  // Giving up a new picture leads back to the stored photo, if there is one. Without one there is
  // nothing to view, so the document opens.
  const closeSavePhoto = () => {
    drop();
    if (stored) setView('view');
    else openDocument();
  };
  const savePhoto = async () => {
    // save gives false when the server didn't get the photo and undefined when the user has
    // meanwhile retaken it or left; neither changes the view. 'add' is entered only after hold,
    // hence the `taken!`.
    if (await save((taken) => saveRhythmPhoto(taken!, photoId, title))) setView('view');
  };
  // deleteRhythmPhoto returns false when saving isn't allowed, and the user then stays on this
  // screen.
  const confirmDelete = () =>
    askAboutEvent('Confirm Delete', 'Are you sure you want to delete this photo?', [
      {text: 'Yes', onPress: () => deleteRhythmPhoto(photoId) && openDocument()},
      {text: 'No', style: 'cancel'},
    ]);

  // This stands after all hooks, so their order is the same online and offline. The view and a
  // held picture outlast a lost connection.
  if (isOffline) {
    return (
      <PhotoPage>
        <Text style={styles.offline}>Cannot use photos while offline.</Text>
      </PhotoPage>
    );
  }
  if (view === 'camera') {
    return (
      <PhotoPage isFilled hasHeader={false}>
        <PhotoCamera
          options={CAMERA}
          onClose={openDocument}
          onTaken={(picture) => {
            hold(picture);
            setView('add');
          }}
        />
      </PhotoPage>
    );
  }
  const picture = {held, imageNumber: photoId};
  if (isWhole) {
    return (
      <PhotoPage isFilled>
        <WholePicture {...picture} onClose={() => setWhole(false)} />
      </PhotoPage>
    );
  }
  if (view === 'add') {
    return (
      <PhotoPage
        title="Save Photo"
        onClose={closeSavePhoto}
        actions={<SaveActions isSaving={isSaving} onRetake={retake} onSave={savePhoto} />}
      >
        <Text style={styles.text}>{title}</Text>
        <FramedPicture {...picture} onPress={() => setWhole(true)} />
      </PhotoPage>
    );
  }
  // The ids may be a number and a string: '7' and 7 match. Without a photo, Number(undefined) is
  // NaN, which equals nothing, so no actions appear.
  const isAuthor = Number(photo?.user?.id) === Number(userId);
  return (
    <PhotoPage
      title="Photo Details"
      onClose={openDocument}
      actions={
        isAuthor && (
          <>
            {stored && (
              <Button
                kind="quiet"
                icon={<Icon name="trash-outline" size={20} color={Colors.blueBase} />}
                text="Delete Photo"
                onPress={confirmDelete}
                style={styles.wide}
              />
            )}
            <Button kind="quiet" text="Retake" onPress={retake} style={styles.action} />
          </>
        )
      }
    >
      {photo && <PhotoDetails photo={photo} />}
      <FramedPicture {...picture} onPress={() => setWhole(true)} />
    </PhotoPage>
  );
}

const styles = createStyles({
  text: {...Type.body, color: Colors.navigationBackground},
  offline: {...Type.heading, color: Colors.navigationBackground, textAlign: 'center'},
  action: {flex: 1},
  wide: {flex: 1.5},
});
