/*
 * Draws a small photo beside its facts, as one touchable area that calls `onPress`. The request
 * for the picture is built once from the image number, while the facts follow the `photo` prop on
 * each render.
 */
import {useState} from 'react';
import {View} from 'react-native';

import {RemotePicture} from '@/platform/pictures';
import {createStyles} from '@/platform/sizes';
import {CareScenarioIds} from '@/scenariomodel/constants';
import type {PhotoRecord} from '@/scenariomodel/photos';
import {getDateWithTimeZone} from '@/scenariomodel/utils';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';

import {photoImageRequest} from '../photos/photoImage';

interface EventDocumentEntryPhotoProps {
  photo: PhotoRecord;
  imageNumber: number;
  onPress: () => void;
}

/** The photo of a rhythm, small, with who took it. */
export function EventDocumentEntryPhoto({photo, imageNumber, onPress}: EventDocumentEntryPhotoProps) {
  // The request contains the present time, so building it on each render would give a different
  // one each time. It stays the same until the component is taken away, even if `imageNumber`
  // changes.
  const [picture] = useState(() => photoImageRequest(imageNumber, 'thumb', {ms: String(Date.now())}));
  // The labels serve as keys below, so each must be different.
  const facts = [
    ['Entered by:', photo.user?.name],
    ['Last updated:', getDateWithTimeZone(photo.time, CareScenarioIds.CODEBLUEID)],
    ['Photo Title:', photo.text],
  ];
  return (
    <Touchable aria-label={`Photo: ${photo.text}`} reach="none" onPress={onPress} style={styles.photo}>
      <RemotePicture {...picture} style={styles.picture} />
      <View style={styles.facts}>
        {facts.map(([label, value]) => (
          <View key={label}>
            <Text style={styles.label}>{label}</Text>
            <Text style={styles.value}>{value}</Text>
          </View>
        ))}
      </View>
    </Touchable>
  );
}

/**
 * The fixed size reserves the picture's place before it has loaded, and the facts take the
 * remaining width.
 */
const styles = createStyles({
  photo: {flexDirection: 'row', gap: Space.m, paddingBottom: Space.m},
  picture: {width: 130, height: 130, backgroundColor: Colors.cycleDark},
  facts: {flex: 1, gap: Space.xs},
  label: {...Type.note, color: Colors.mediumGrey},
  value: {...Type.note, color: Colors.navigationBackground},
});
