import {useLayoutEffect, useRef, type ReactNode} from 'react';
import {Pressable, View, type PressableProps, type Role, type StyleProp, type ViewStyle} from 'react-native';

import {createStyles} from '@/platform/sizes';
import {spaceBar} from '@/platform/spaceBar';

import {leaveField} from './fieldInUse';
import {Metrics} from './theme';

interface TouchableProps extends Omit<PressableProps, 'onPress' | 'style' | 'children' | 'hitSlop' | 'role'> {
  /** What a screen reader says. By default it reads the texts inside; pictures need this. */
  'aria-label': string;
  /** Tabs and options also say their state, with `aria-selected`, `aria-checked` or `aria-expanded`. */
  role?: Extract<Role, 'button' | 'link' | 'tab' | 'radio' | 'checkbox' | 'switch' | 'menuitem' | 'option'>;
  onPress: () => unknown;
  style?: StyleProp<ViewStyle>;
  /** Replaces the common style of pressed controls. */
  pressedStyle?: StyleProp<ViewStyle>;
  /**
   * Where presses count beyond the drawn edge. Use `below` under a bar with buttons, and `none` between small controls
   * that would take each other's presses.
   */
  reach?: 'around' | 'below' | 'none';
  /** For buttons beside a text field: the field stays active, and the on-screen keyboard open. */
  keepsFocus?: boolean;
  children?: ReactNode;
}

/** The base of everything that can be pressed. It takes presses on at least 48 points, even if it is drawn smaller. */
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
        else queueMicrotask(() => void latest.current()); // the handler then knows what was typed into the field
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

/**
 * The area beside an open panel. A press on it closes the panel. It is for fingers only: keyboards and screen readers
 * use the buttons.
 */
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

/** Without this, browsers wait 50 ms before they show the press. */
const atOnce = {delayPressIn: 0};

/** In a browser, a field loses the focus before the press counts. Phones don't have this event. */
const focusStays = {onMouseDown: (event: {preventDefault(): void}) => event.preventDefault()};

const styles = createStyles({
  pressed: {opacity: 0.6},
  disabled: {opacity: 0.7},
  // a view, because browsers don't support `hitSlop`, and phones would leave out an empty view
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
