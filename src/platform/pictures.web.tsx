import {Asset} from 'expo-asset';
import {useEffect, useState} from 'react';
import {Image, View, type ImageSourcePropType} from 'react-native';
import type {RemotePictureProps} from './pictures';

/**
 * The browser sends no headers for an image element, so the picture is fetched and shown from memory. On a shared
 * computer no photo of a patient may stay.
 */
export function RemotePicture({address, headers, style, label}: RemotePictureProps) {
  const [picture, setPicture] = useState<string>();
  const headerText = JSON.stringify(headers ?? {});

  useEffect(() => {
    const request = new AbortController();
    let objectAddress: string | undefined;
    const show = async () => {
      const answer = await fetch(address, {
        headers: JSON.parse(headerText),
        cache: 'no-store',
        signal: request.signal,
      });
      const file = answer.ok ? await answer.blob() : undefined;
      if (!file || request.signal.aborted) return;
      objectAddress = URL.createObjectURL(file);
      setPicture(objectAddress);
    };
    show().catch(() => undefined);
    return () => {
      request.abort();
      if (objectAddress) URL.revokeObjectURL(objectAddress);
      setPicture(undefined);
    };
  }, [address, headerText]);

  if (!picture) return <View style={style} />;
  return <Image source={{uri: picture}} resizeMode="contain" style={style} accessibilityLabel={label} />;
}

const kept: HTMLImageElement[] = [];

/**
 * The network may be gone by the time a picture is shown first: a way back, a rhythm to compare with. One after the
 * other, so that no request has to wait for them.
 */
export async function fetchPictures(files: readonly ImageSourcePropType[]): Promise<void> {
  for (const file of files) {
    const picture = new window.Image();
    kept.push(picture); // or the browser forgets it
    await new Promise((settled) => {
      picture.onload = picture.onerror = settled;
      picture.src = Asset.fromModule(file as number).uri;
    });
  }
}
