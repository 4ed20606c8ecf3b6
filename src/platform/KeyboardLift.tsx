import {createContext, useContext, useEffect, useRef, useState, type ReactNode} from 'react';
import {Keyboard, View, type StyleProp, type ViewStyle} from 'react-native';

/** Something around it rides on the keyboard already, and takes it along. */
const Lifted = createContext(false);

/**
 * The on-screen keyboard lies over the window: for what fills the window or stands at its lower edge, and is typed
 * into. Its content ends above the keyboard.
 */
export function KeyboardLift({children, style}: {children: ReactNode; style?: StyleProp<ViewStyle>}) {
  const isLifted = useContext(Lifted);
  const view = useRef<View>(null);
  const keyboardTop = useRef<number>(undefined);
  const [covered, setCovered] = useState(0);

  const measure = () => {
    const top = keyboardTop.current;
    if (top === undefined) return setCovered(0);
    view.current?.measureInWindow((_x, y, _width, height) => setCovered(Math.max(0, y + height - top)));
  };
  useEffect(() => {
    const follow = (top?: number) => {
      keyboardTop.current = top;
      measure();
    };
    if (Keyboard.isVisible()) follow(Keyboard.metrics()?.screenY); // it stays from one screen to the next
    const subscriptions = [
      // only iPhones say so before
      Keyboard.addListener('keyboardWillShow', ({endCoordinates}) => follow(endCoordinates.screenY)),
      Keyboard.addListener('keyboardDidShow', ({endCoordinates}) => follow(endCoordinates.screenY)),
      Keyboard.addListener('keyboardDidHide', () => follow()),
    ];
    return () => subscriptions.forEach((subscription) => subscription.remove());
  }, []);

  return (
    <View
      ref={view}
      onLayout={measure} // a footer that makes way for the keyboard leaves its place
      style={[style, !isLifted && covered > 0 && {paddingBottom: covered}]}
    >
      <Lifted value>{children}</Lifted>
    </View>
  );
}
