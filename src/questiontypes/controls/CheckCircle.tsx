import {memo} from 'react';
import {Image, View} from 'react-native';

import {createStyles, enlarged} from '@/platform/sizes';
import {Text} from '@/ui/Text';
import {Images} from '@/ui/images';
import {Colors} from '@/ui/theme';

interface CheckCircleProps {
  checked?: boolean;
  /** A score or a count, shown instead of the check mark. */
  text?: string;
  /** The size of a circle with a text. */
  size?: number;
  /** The size of a circle with a check mark. */
  imageSize?: number;
  /** Fills the checked circle with dark blue. */
  opaqueImage?: boolean;
}

/** Shows whether something is chosen. The row or button around it takes the press. */
export const CheckCircle = memo(function CheckCircle({
  checked = false,
  text,
  size: drawnSize = 30,
  imageSize: drawnImageSize = 25,
  opaqueImage = false,
}: CheckCircleProps) {
  const [size, imageSize] = [enlarged(drawnSize), enlarged(drawnImageSize)];
  if (text !== undefined) {
    const circle = {minWidth: size, height: size, borderRadius: size / 2};
    return (
      <View style={[styles.circle, circle, checked && styles.checked]}>
        <Text style={[styles.text, checked && styles.checkedText]}>{text}</Text>
      </View>
    );
  }
  const checkedImage = opaqueImage ? Images.cbcirclecheckdarkblue : Images.cbcirclecheck;
  return (
    <Image
      source={checked ? checkedImage : Images.cbcirclechecksolid}
      style={{width: imageSize, height: imageSize}}
    />
  );
});

const styles = createStyles({
  circle: {alignItems: 'center', justifyContent: 'center', backgroundColor: Colors.dividersLight},
  checked: {backgroundColor: Colors.navigationBackground},
  text: {fontSize: 18, fontWeight: '500', fontVariant: ['tabular-nums'], color: Colors.black},
  checkedText: {color: Colors.white},
});
