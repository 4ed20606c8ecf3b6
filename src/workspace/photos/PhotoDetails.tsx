/*
 * Lists the author, the time and the title of a photo as lines of label and value, with the time
 * written for the type of the open event.
 */
import type {PhotoRecord} from '@/scenariomodel/photos';
import {View} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {getDateWithTimeZone} from '@/scenariomodel/utils';
import {Text} from '@/ui/Text';
import {Colors, Type} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

/** Who took a photo, when, and what it shows. */
export function PhotoDetails({photo}: {photo: PhotoRecord}) {
  const typeId = useSelector(({scenario}) => scenario.typeId);
  // The labels also serve as React keys, so they must differ. A missing name or title leaves its
  // label standing with nothing after it.
  const facts = [
    ['Entered by: ', photo.user?.name],
    ['Last updated: ', getDateWithTimeZone(photo.time, typeId)],
    ['Photo Title: ', photo.text],
  ];
  return (
    <View>
      {facts.map(([label, value]) => (
        <Text key={label} style={styles.fact}>
          <Text style={styles.label}>{label}</Text>
          {value}
        </Text>
      ))}
    </View>
  );
}

const styles = createStyles({
  fact: {...Type.body, color: Colors.navigationBackground},
  label: {color: Colors.mediumGrey},
});
