import type {GestureResponderEvent} from 'react-native';

export type Tap = {pageX: number; pageY: number};

/** For the view around everything that is pressed: tells where, before the press does its work. */
export const tellTaps = (tell: (tap: Tap) => void) => ({
  onStartShouldSetResponderCapture({nativeEvent}: GestureResponderEvent) {
    tell(nativeEvent);
    return false; // the view takes no touch itself
  },
});
