/*
 * Shows the camera's live stream in a video element and hands out stills of it as JPEG data
 * addresses. Mounting asks for the stream, a failure shows `refused`, and unmounting stops the
 * tracks. A still is the current video frame drawn on a canvas, unless the window holds a ready
 * picture.
 */
import {useEffect, useImperativeHandle, useRef, useState} from 'react';
import {View} from 'react-native';
import type {CameraProps, Picture, PictureOptions} from './camera';
import {createStyles} from './sizes';

declare global {
  interface Window {
    /** Base64 text of a JPEG file that a test hands in; the camera then takes this picture. */
    cameraPicture?: string;
  }
}

/** The page's camera, where there is one and the person allows it. It has no flash. */
export function Camera({ref, style, refused}: CameraProps) {
  const video = useRef<HTMLVideoElement>(null);
  const [isRefused, setRefused] = useState(false);

  useEffect(() => {
    let shown = true;
    let stream: MediaStream | undefined;
    const open = async () => {
      if (window.cameraPicture) return;
      stream = await navigator.mediaDevices.getUserMedia({video: {facingMode: 'environment'}});
      // Permission may come after unmounting, when the cleanup found no stream yet to stop; it is
      // then stopped here.
      if (shown && video.current) video.current.srcObject = stream;
      else stop(stream);
    };
    // A browser without `mediaDevices` ends here too, as the error is thrown inside the async
    // function.
    open().catch(() => shown && setRefused(true));
    return () => {
      shown = false;
      stop(stream);
    };
  }, []);

  useImperativeHandle(ref, () => ({
    takePicture: async (options) => {
      if (window.cameraPicture) return pictureOf(window.cameraPicture);
      // The width is 0 until the video knows its size, so a press before that gets null.
      return video.current?.videoWidth ? pictureOf(drawn(video.current, options)) : null;
    },
  }));

  return (
    <View style={[styles.frame, style]}>
      {isRefused && refused}
      <video
        ref={video}
        autoPlay
        muted
        playsInline
        style={{width: '100%', height: '100%', objectFit: 'cover'}}
      />
    </View>
  );
}

/** Nothing to delete: the picture is in the page's memory only. */
export function discardPicture(_picture: Picture): void {}

function pictureOf(base64: string): Picture {
  return {uri: `data:image/jpeg;base64,${base64}`, base64};
}

function drawn(video: HTMLVideoElement, {quality, width = video.videoWidth}: PictureOptions): string {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  // Keeps the proportions: a 1280 by 720 video asked for at width 640 gives 360.
  canvas.height = Math.round((video.videoHeight * width) / video.videoWidth);
  canvas.getContext('2d')?.drawImage(video, 0, 0, canvas.width, canvas.height);
  // Cuts the data address up to its comma, which Base64 text can't contain; `pictureOf` puts its
  // own prefix before it.
  return canvas.toDataURL('image/jpeg', quality).replace(/^.*,/, '');
}

function stop(stream: MediaStream | undefined): void {
  stream?.getTracks().forEach((track) => track.stop());
}

const styles = createStyles({frame: {flex: 1, backgroundColor: 'black', overflow: 'hidden'}});
