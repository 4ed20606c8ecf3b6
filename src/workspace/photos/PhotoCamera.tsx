/*
 * Shows the camera with a flash switch, a close button and a capture button, and hands a picture
 * that was taken to the parent. Taking is asynchronous, so the screen may be gone when the picture
 * arrives; it is then discarded here. If the camera is not allowed, a text takes its place.
 */
import {useRef, useState} from 'react';
import {StyleSheet, View} from 'react-native';

import {logFailure} from '@/core/logger';
import {
  Camera,
  discardPicture,
  type CameraHandle,
  type Picture,
  type PictureOptions,
} from '@/platform/camera';
import {createStyles} from '@/platform/sizes';
import {CloseButton, onPicture} from '@/ui/CloseButton';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useVisit} from '@/ui/useVisit';

interface PhotoCameraProps {
  options: PictureOptions;
  onTaken: (picture: Picture) => void;
  onClose: () => void;
}

/** The camera, with its controls over the picture. */
export function PhotoCamera({options, onTaken, onClose}: PhotoCameraProps) {
  const camera = useRef<CameraHandle>(null);
  const [hasFlash, setFlash] = useState(false);
  const [isTaking, setTaking] = useState(false);
  const visit = useVisit();

  const takePicture = async () => {
    // Disables the capture button until this picture is done, so that a second press cannot start
    // another.
    setTaking(true);
    try {
      // Gives undefined while no camera is attached to the ref; then nothing is handed on or
      // discarded.
      const picture = await camera.current?.takePicture(options);
      // From onTaken on, the picture belongs to the parent. If the screen is no longer shown,
      // nobody else knows of the picture, so it has to be discarded here.
      if (picture && visit.isShown()) onTaken(picture);
      else if (picture) discardPicture(picture);
    } catch (error) {
      logFailure('The camera took no picture', error);
    }
    // Reached after a failure as well, so the user can try again.
    setTaking(false);
  };

  const flash = `Flash: ${hasFlash ? 'On' : 'Off'}`;
  return (
    <View style={styles.frame}>
      <Camera
        ref={camera}
        flash={hasFlash}
        style={StyleSheet.absoluteFill}
        refused={
          <View style={styles.refused}>
            <Text style={styles.text}>The camera is off. Allow it in the settings of the phone.</Text>
          </View>
        }
      />
      <View style={styles.row}>
        <Touchable aria-label={flash} onPress={() => setFlash(!hasFlash)} style={styles.control}>
          <Text style={styles.text}>{flash}</Text>
        </Touchable>
        <CloseButton isOnPicture onPress={onClose} />
      </View>
      <Touchable aria-label="CAPTURE" disabled={isTaking} onPress={takePicture} style={styles.capture}>
        <Text style={styles.text}>CAPTURE</Text>
      </Touchable>
    </View>
  );
}

/**
 * In capture, the borderRadius has to follow the spread of onPicture to win over one in there; 32
 * is half of the minimum height of 64, which rounds the ends.
 */
const styles = createStyles({
  frame: {flex: 1, justifyContent: 'space-between', padding: Space.l, backgroundColor: Colors.black},
  refused: {...StyleSheet.absoluteFill, justifyContent: 'center', padding: Space.xl},
  row: {flexDirection: 'row', justifyContent: 'space-between'},
  control: {
    minHeight: Metrics.touchTarget,
    justifyContent: 'center',
    paddingHorizontal: Space.l,
    ...onPicture,
  },
  capture: {
    alignSelf: 'center',
    minWidth: 160,
    minHeight: 64,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderColor: Colors.white,
    ...onPicture,
    borderRadius: 32,
  },
  text: {...Type.body, fontWeight: '700', textAlign: 'center', color: Colors.white},
});
