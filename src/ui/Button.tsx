import {useEffect, useState, type ReactNode} from 'react';
import type {StyleProp, ViewStyle} from 'react-native';

import {createStyles} from '@/platform/sizes';

import {LoadingIndicator} from './LoadingIndicator';
import {Text} from './Text';
import {Colors, Metrics, Space, Type} from './theme';
import {Touchable} from './Touchable';

export interface ButtonProps {
  text: string;
  /** While the promise that it gives is open, the button shows that work goes on and takes no further press. */
  onPress: () => unknown;
  /**
   * Primary is the one thing to do next, danger the same where it ends or deletes. Quiet is what else can be done;
   * a link leads away. Grey ones stand side by side and share their row.
   */
  kind?: 'primary' | 'danger' | 'quiet' | 'link' | 'grey';
  /** Stands before the text. */
  icon?: ReactNode;
  disabled?: boolean;
  /** Where the work is more than one promise: says itself when it goes on. */
  busy?: boolean;
  /** What it says meanwhile. */
  busyText?: string;
  /** Place and size; the kind gives the colours. */
  style?: StyleProp<ViewStyle>;
  /** Said by a screen reader in place of the text. */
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

/** Most work is done before an eye could follow; only what takes longer is worth a sign. */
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
    borderWidth: 2, // also where it isn't seen: two side by side are equally wide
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
