import type {StyleProp, ViewStyle} from 'react-native';

import {Icon} from './icons/Icon';
import {ModalStyles} from './ModalStyles';
import {Colors} from './theme';
import {Touchable} from './Touchable';

interface CloseButtonProps {
  onPress: () => unknown;
  isOnPicture?: boolean;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

/** The cross beside a title. */
export const CloseButton = ({onPress, isOnPicture, style, testID}: CloseButtonProps) => (
  <Touchable
    aria-label="Close"
    testID={testID}
    onPress={onPress}
    style={[ModalStyles.closeButton, isOnPicture && onPicture, style]}
  >
    <Icon
      name="ios-close-circle-outline"
      size={30}
      color={isOnPicture ? Colors.white : Colors.lightBlueBackground}
    />
  </Touchable>
);

/** A dark ground, so that white can be read over a bright picture too. */
export const onPicture = {borderRadius: 24, backgroundColor: 'rgba(0, 0, 0, 0.5)'} as const;
