import {Camera as ExpoCamera, CameraView} from 'expo-camera';
import {File} from 'expo-file-system';
import {ImageManipulator, SaveFormat} from 'expo-image-manipulator';
import {useEffect, useImperativeHandle, useRef, useState, type ReactNode, type Ref} from 'react';
import {PermissionsAndroid, Platform, StyleSheet, View, type StyleProp, type ViewStyle} from 'react-native';

import {createStyles} from './sizes';

export interface Picture {
  /** Address to show it by. */
  uri: string;
  /** The bytes of the JPEG file as Base64 text. */
  base64: string;
}

export interface PictureOptions {
  /** 0 to 1. */
  quality: number;
  /** Scales to this width in pixels and turns the picture upright. */
  width?: number;
}

export interface CameraHandle {
  /** Null when the camera is not ready, or not allowed. */
  takePicture: (options: PictureOptions) => Promise<Picture | null>;
}

export interface CameraProps {
  ref: Ref<CameraHandle>;
  flash: boolean;
  style?: StyleProp<ViewStyle>;
  /** Shown when the person hasn't allowed the camera. */
  refused?: ReactNode;
}

/** The view of the back camera. Asks for permission when it is first shown. */
export function Camera({ref, flash, style, refused}: CameraProps) {
  const camera = useRef<CameraView>(null);
  const ready = useRef(false);
  const [allowed, setAllowed] = useState<boolean>();

  useEffect(() => {
    let shown = true;
    askPermission().then(
      (answer) => shown && setAllowed(answer),
      () => undefined,
    );
    return () => {
      shown = false;
    };
  }, []);

  useImperativeHandle(ref, () => ({
    takePicture: async (options) => {
      if (!ready.current || !camera.current) return null;
      return options.width ? takeScaled(camera.current, options) : takePlain(camera.current, options);
    },
  }));

  return (
    <View style={[styles.frame, style]}>
      {allowed === false && refused}
      {allowed && (
        <CameraView
          ref={camera}
          style={StyleSheet.absoluteFill}
          facing="back"
          flash={flash ? 'on' : 'off'}
          onCameraReady={() => {
            ready.current = true;
          }}
        />
      )}
    </View>
  );
}

/** Deletes the file of a picture that is done with. */
export function discardPicture(picture: Picture): void {
  deleteFile(picture.uri);
}

async function askPermission(): Promise<boolean> {
  if (Platform.OS !== 'android') return (await ExpoCamera.requestCameraPermissionsAsync()).granted;
  const answer = await PermissionsAndroid.request(PermissionsAndroid.PERMISSIONS.CAMERA, {
    title: 'Permission to use camera',
    message: 'We need your permission to use your camera phone',
    buttonPositive: 'OK',
  });
  return answer === PermissionsAndroid.RESULTS.GRANTED;
}

async function takePlain(camera: CameraView, {quality}: PictureOptions): Promise<Picture> {
  const {uri, base64} = await camera.takePictureAsync({quality, base64: true});
  return {uri, base64: base64 ?? ''};
}

async function takeScaled(camera: CameraView, {quality, width}: PictureOptions): Promise<Picture> {
  const taken = await camera.takePictureAsync({quality: 1});
  try {
    // Drawing the picture anew also applies the turn that the camera only noted in the file.
    const scaled = await ImageManipulator.manipulate(taken.uri).resize({width}).renderAsync();
    const {uri, base64} = await scaled.saveAsync({format: SaveFormat.JPEG, compress: quality, base64: true});
    return {uri, base64: base64 ?? ''};
  } finally {
    deleteFile(taken.uri);
  }
}

function deleteFile(uri: string): void {
  try {
    new File(uri).delete();
  } catch {
    // gone already
  }
}

const styles = createStyles({frame: {flex: 1, backgroundColor: 'black', overflow: 'hidden'}});
