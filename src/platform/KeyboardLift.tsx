import {useEffect, useRef, useState, type ReactNode} from 'react';
import {Keyboard, View, type StyleProp, type ViewStyle} from 'react-native';

/** For what stands at the lower edge of the window and is typed into: it rides on the on-screen keyboard. */
export function KeyboardLift({children, style}: {children: ReactNode; style?: StyleProp<ViewStyle>}) {
  const view = useRef<View>(null);
  const [covered, setCovered] = useState(0);
  useEffect(() => {
    const subscriptions = [
      Keyboard.addListener('keyboardDidShow', ({endCoordinates}) =>
        view.current?.measureInWindow((_x, y, _width, height) =>
          // nothing where the window itself ends above the keyboard
          setCovered(Math.max(0, y + height - endCoordinates.screenY)),
        ),
      ),
      Keyboard.addListener('keyboardDidHide', () => setCovered(0)),
    ];
    return () => subscriptions.forEach((subscription) => subscription.remove());
  }, []);
  return (
    <View ref={view} style={[style, {paddingBottom: covered}]}>
      {children}
    </View>
  );
}
