import {Image, type ImageSourcePropType, type ImageStyle, type StyleProp} from 'react-native';

export interface RemotePictureProps {
  address: string;
  headers?: Record<string, string>;
  /** Asks the server again instead of using a kept copy. */
  fresh?: boolean;
  style?: StyleProp<ImageStyle>;
  /** What the picture shows, for people who can't see it. */
  label?: string;
}

/** The whole picture, fitted into its frame. A picture that can't be loaded leaves the frame empty. */
export function RemotePicture({address, headers, fresh, style, label}: RemotePictureProps) {
  return (
    <Image
      source={{uri: address, headers, cache: fresh ? 'reload' : 'default'}}
      resizeMode="contain"
      style={style}
      accessibilityLabel={label}
    />
  );
}

/** They come with the installed app. */
export const fetchPictures = async (_files: readonly ImageSourcePropType[]): Promise<void> => undefined;
