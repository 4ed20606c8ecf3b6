import {useState} from 'react';
import {Image, type ImageStyle, type StyleProp} from 'react-native';

import {RemotePicture} from '@/platform/pictures';
import type {PhotoRecord} from '@/scenariomodel/photos';

import {photoImageRequest} from './photoImage';
import {useWaitingPicture} from './useWaitingPicture';

interface PhotoThumbnailProps {
  photo?: PhotoRecord;
  imageNumber: number;
  /** What it shows, where no text beside it says so. */
  label?: string;
  style?: StyleProp<ImageStyle>;
}

/** A photo of a heart attack, small: as it waits on this phone, else as the server has it. */
export function PhotoThumbnail({photo, imageNumber, label, style}: PhotoThumbnailProps) {
  const [request] = useState(() => photoImageRequest(imageNumber, 'thumb'));
  const uri = useWaitingPicture(photo);
  if (!uri) return <RemotePicture {...request} label={label} style={style} />;
  return <Image source={{uri}} resizeMode="contain" accessibilityLabel={label} style={style} />;
}
