import {useEffect, useState, type ReactNode} from 'react';
import type {StyleProp, ViewStyle} from 'react-native';

import {createStyles} from '@/platform/sizes';

import {LoadingIndicator} from './LoadingIndicator';
import {Text} from './Text';
import {Colors, Metrics, Space, Type} from './theme';
import {Touchable} from './Touchable';

export interface ButtonProps {
  text: string;
  /**
   * If this returns a promise, the button shows that work goes on and takes no further press until the promise is
   * settled.
   */
  onPress: () => unknown;
  /**
   * `primary` is the one thing to do next. `danger` looks the same but ends or deletes something. `quiet` is for other
   * choices, and `link` leads away. `grey` buttons stand side by side and share their row.
   */
  kind?: 'primary' | 'danger' | 'quiet' | 'link' | 'grey';
  /** Appears before the text. */
  icon?: ReactNode;
  disabled?: boolean;
  /** For work that is more than one promise: the caller says when it goes on. */
  busy?: boolean;
  /** The text while work goes on. */
  busyText?: string;
  /** Place and size. The colours depend on the kind. */
  style?: StyleProp<ViewStyle>;
  /** What a screen reader says instead of the text. */
  accessibilityLabel?: string;
  /** Without one it is made from the text: "Save Note" gives savenoteButton. */
  testID?: string;
}

export function Button({
  text,
  onPress,
  kind = 'primary',
  icon,
  disabled = false,
  busy,
  busyText,
  style,
  accessibilityLabel = text,
  testID = `${text.replace(/\s/g, '').toLowerCase()}Button`,
}: ButtonProps) {
  const work = useWork(onPress);
  const isFilled = kind !== 'quiet' && kind !== 'link';
  if (busy ?? work.isSlow) {
    if (isFilled) return <LoadingIndicator isButton text={busyText} style={style} />;
    disabled = true;
    text = busyText ?? text;
  }
  return (
    <Touchable
      aria-label={accessibilityLabel}
      disabled={disabled}
      testID={testID}
      onPress={busy === undefined ? work.start : onPress}
      style={[styles.button, looks[kind], disabled && isFilled && styles.disabled, style]}
    >
      {icon}
      <Text style={[styles.text, labels[kind], disabled && styles.disabledText]}>
        {kind === 'primary' || kind === 'danger' ? text.toUpperCase() : text}
      </Text>
    </Touchable>
  );
}

/** Most work is done before anybody could notice. Only longer work gets a sign. */
const SLOW_AFTER_MS = 150;

function useWork(work: () => unknown) {
  const [open, setOpen] = useState(false);
  const [isSlow, setSlow] = useState(false);
  useEffect(() => {
    if (!open) return;
    const timer = setTimeout(() => setSlow(true), SLOW_AFTER_MS);
    return () => {
      clearTimeout(timer);
      setSlow(false);
    };
  }, [open]);
  const start = () => {
    if (open) return;
    const result = work();
    if (!(result instanceof Promise)) return;
    setOpen(true);
    void result.finally(() => setOpen(false));
  };
  return {isSlow, start};
}

const styles = createStyles({
  button: {
    minHeight: 54,
    minWidth: Metrics.touchTarget,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: Space.s,
    paddingHorizontal: Space.l,
    paddingVertical: Space.s,
    borderRadius: 4,
    borderWidth: 2, // also where it can't be seen, so that two buttons side by side are equally wide
    borderColor: 'transparent',
  },
  text: {
    ...(Metrics.windowWidth < 360 ? Type.note : Type.body),
    flexShrink: 1,
    fontWeight: '700',
    textAlign: 'center',
  },
  disabled: {opacity: 1, backgroundColor: Colors.lightBlueDisabled},
  disabledText: {color: Colors.navigationBackground},
});

const looks = createStyles({
  primary: {backgroundColor: Colors.lightBlueBackground},
  danger: {backgroundColor: Colors.redBackground},
  quiet: {backgroundColor: Colors.white, borderColor: Colors.lightBlueBackground},
  link: {minHeight: Metrics.touchTarget, paddingHorizontal: 0, borderWidth: 0},
  grey: {flex: 1, backgroundColor: Colors.mediumGrey},
});

const filled = {color: Colors.background, letterSpacing: 0.5};
const labels = createStyles({
  primary: {...filled, ...Type.onBlue},
  danger: filled,
  quiet: {color: Colors.blueBase},
  link: {...Type.body, fontWeight: '700', color: Colors.blueBase},
  grey: {color: Colors.background},
});
