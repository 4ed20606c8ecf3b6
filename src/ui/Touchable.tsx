import {useLayoutEffect, useRef, type ReactNode} from 'react';
import {Pressable, View, type PressableProps, type Role, type StyleProp, type ViewStyle} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {spaceBar} from '@/platform/spaceBar';

import {leaveField} from './fieldInUse';
import {Metrics} from './theme';

interface TouchableProps extends Omit<PressableProps, 'onPress' | 'style' | 'children' | 'hitSlop' | 'role'> {
  /** What a screen reader says: the texts inside, or what a picture stands for. */
  'aria-label': string;
  /** Tabs and options also say their state, with `aria-selected`, `aria-checked` or `aria-expanded`. */
  role?: Extract<Role, 'button' | 'link' | 'tab' | 'radio' | 'checkbox' | 'switch' | 'menuitem' | 'option'>;
  onPress: () => unknown;
  style?: StyleProp<ViewStyle>;
  /** In place of the one look that all have while a finger is on them. */
  pressedStyle?: StyleProp<ViewStyle>;
  /**
   * Where presses are taken beyond what is drawn: only below under a bar with buttons, nowhere between small ones that
   * stand so close that they would take each other's.
   */
  reach?: 'around' | 'below' | 'none';
  /** For buttons beside a line of text: the line stays in use, and the on-screen keyboard open. */
  keepsFocus?: boolean;
  children?: ReactNode;
}

/** Under everything that is pressed. It takes presses on 48 points, also where it is drawn smaller. */
export function Touchable({
  role = 'button',
  onPress,
  style,
  pressedStyle = styles.pressed,
  reach = 'around',
  keepsFocus = false,
  disabled,
  children,
  ...more
}: TouchableProps) {
  const latest = useRef(onPress);
  useLayoutEffect(() => void (latest.current = onPress));
  return (
    <Pressable
      {...atOnce}
      {...(keepsFocus && focusStays)}
      {...spaceBar}
      {...more}
      role={role}
      disabled={disabled}
      onPress={() => {
        if (keepsFocus || !leaveField()) void onPress();
        else queueMicrotask(() => void latest.current()); // by then it knows what stood in the field
      }}
      style={({pressed}) => [disabled && styles.disabled, style, pressed && pressedStyle]}
    >
      {reach !== 'none' && (
        <View collapsable={false} style={[styles.reach, reach === 'below' && styles.below]} />
      )}
      {children}
    </Pressable>
  );
}

/** The area beside something open: a press on it closes that. For fingers only; others have the buttons. */
export function OutsideTouch({onPress, style, testID}: Pick<TouchableProps, 'onPress' | 'style' | 'testID'>) {
  return (
    <Pressable
      testID={testID}
      accessible={false}
      tabIndex={-1}
      style={style}
      onPress={() => void onPress()}
    />
  );
}

/** A browser would otherwise wait for 50 ms before it shows the press. */
const atOnce = {delayPressIn: 0};

/** A browser takes the focus from the line before the press counts. Phones don't know this event. */
const focusStays = {onMouseDown: (event: {preventDefault(): void}) => event.preventDefault()};

const styles = createStyles({
  pressed: {opacity: 0.6},
  disabled: {opacity: 0.7},
  // a view in place of `hitSlop`, which browsers don't know; phones would leave an empty one out
  reach: {
    position: 'absolute',
    top: '50%',
    left: '50%',
    width: '100%',
    height: '100%',
    minWidth: Metrics.touchTarget,
    minHeight: Metrics.touchTarget,
    transform: [{translateX: '-50%'}, {translateY: '-50%'}],
  },
  below: {top: 0, transform: [{translateX: '-50%'}]},
});
