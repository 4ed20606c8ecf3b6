import {useState} from 'react';
import {Image, View, type ImageStyle, type StyleProp} from 'react-native';

import {RemotePicture} from '@/platform/pictures';
import {createStyles} from '@/platform/sizes';
import {Zoomable} from '@/platform/zoomable';
import type {PhotoRecord} from '@/scenariomodel/photos';
import {CloseButton} from '@/ui/CloseButton';
import {Colors, Space} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

import {photoImageRequest} from './photoImage';
import type {HeldPhoto} from './saving';
import {useWaitingPicture} from './useWaitingPicture';

interface EventPictureProps {
  /** Shown in place of what the server has. */
  held?: HeldPhoto;
  /** A photo of a heart attack. */
  photo?: PhotoRecord;
  /** None for a photo that was never saved. */
  imageNumber?: number;
  style?: StyleProp<ImageStyle>;
}

/** The picture that was just taken, or waits on this phone, else the one that the server has, as it is there now. */
function EventPicture({held, photo, imageNumber, style}: EventPictureProps) {
  const waiting = useWaitingPicture(photo);
  const [request] = useState(
    () =>
      imageNumber !== undefined && photoImageRequest(imageNumber, 'full', {time: new Date().toISOString()}),
  );
  const uri = held?.picture.uri ?? waiting;
  if (uri) return <Image source={{uri}} resizeMode="contain" style={style} />;
  return request ? <RemotePicture {...request} fresh style={style} /> : <View style={style} />;
}

/** A press shows it on the whole screen. */
export const FramedPicture = ({onPress, ...picture}: EventPictureProps & {onPress: () => void}) => (
  <Touchable aria-label="Enlarge photo" reach="none" onPress={onPress} style={styles.frame}>
    <EventPicture {...picture} style={styles.picture} />
  </Touchable>
);

/** The whole screen for one picture, which two fingers enlarge. */
export const WholePicture = ({onClose, ...picture}: EventPictureProps & {onClose: () => void}) => (
  <View style={styles.whole}>
    <Zoomable>
      <EventPicture {...picture} style={styles.picture} />
    </Zoomable>
    <View style={styles.close}>
      <CloseButton isOnPicture onPress={onClose} />
    </View>
  </View>
);

const styles = createStyles({
  frame: {
    width: '100%',
    maxWidth: 400,
    aspectRatio: 400 / 350,
    alignSelf: 'center',
    backgroundColor: Colors.timerGrey,
  },
  picture: {width: '100%', height: '100%'},
  whole: {flex: 1, backgroundColor: Colors.black},
  close: {position: 'absolute', top: Space.l, right: Space.l},
});
