/*
 * Draws a photo as a card that can be pressed, with its title and stamp on the left and the
 * thumbnail on the right. The same stamp is shown and read aloud, so both tell the same time and
 * initials. What a press does is up to the parent.
 */
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import type {PhotoRecord} from '@/scenariomodel/photos';
import {getDateWithTimeZone} from '@/scenariomodel/utils';
import {Text} from '@/ui/Text';
import {Card, Colors, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useSelector} from '@/ui/useSelector';

import {PhotoThumbnail} from './PhotoThumbnail';

interface PhotoRowProps {
  photo: PhotoRecord;
  /**
   * Picks the picture for the thumbnail and names the row for tests, as in "photo-0".
   */
  imageNumber: number;
  onPress: () => void;
}

/** One photo in the list of an event's photos. */
export function PhotoRow({photo, imageNumber, onPress}: PhotoRowProps) {
  const typeId = useSelector(({scenario}) => scenario.typeId);
  // lettersOf is defined further down, which works because it is called only when a row is drawn,
  // after the module has loaded. Double spaces in a name do no harm, since an empty part adds no
  // letter.
  const stamp = `${getDateWithTimeZone(photo.time, typeId)} by ${lettersOf(photo.user?.name)}`;
  return (
    <Touchable
      aria-label={[photo.deleted && 'Deleted', photo.text, stamp].filter(Boolean).join(', ')}
      testID={`photo-${imageNumber}`}
      reach="none"
      onPress={onPress}
      style={styles.row}
    >
      <View style={styles.texts}>
        {photo.deleted && <Text style={styles.deleted}>DELETED</Text>}
        <Text style={styles.title}>{photo.text}</Text>
        <Text style={styles.note}>{stamp}</Text>
        <Text style={styles.link}>Click to view details</Text>
      </View>
      <PhotoThumbnail photo={photo} imageNumber={imageNumber} style={styles.thumbnail} />
    </Touchable>
  );
}

/** "AML" for Ann Marie Lee. */
const lettersOf = (name = ''): string =>
  name
    .split(' ')
    .map((part) => part.slice(0, 1).toUpperCase())
    .join('');

/**
 * The grey behind the thumbnail fills what a picture of another shape leaves free in the 75 by 100
 * box.
 */
const styles = createStyles({
  row: {...Card, flexDirection: 'row', gap: Space.m, padding: Space.m},
  texts: {flex: 1, gap: Space.xs},
  deleted: {...Type.note, fontWeight: '700', color: Colors.redBackground},
  title: {...Type.body, fontWeight: '600', color: Colors.navigationBackground},
  note: {...Type.note, color: Colors.mediumGrey},
  link: {...Type.note, color: Colors.blueBase},
  thumbnail: {width: 75, height: 100, backgroundColor: Colors.timerGrey},
});
