/*
 * Draws the newest open dialog over the window, on a dark shade. The list of dialogs belongs to
 * `@/platform/dialogs`; this code subscribes to it, picks the last entry and chooses the content
 * by `kind`: a time picker, a list of options, or a message with buttons. Answers go back through
 * `closeDialog` with a callback, while the back button, a press on the shade and the picker's
 * cancel go through `dismissDialog`. Neither changes anything here directly: the view follows once
 * the list has changed.
 */
import {useEffect, useRef, useSyncExternalStore} from 'react';
import {Pressable, ScrollView, StyleSheet, View} from 'react-native';

import {onBackButton} from '@/platform/backButton';
import {closeDialog, dismissDialog, onDialogsChange, openDialogs, type OpenDialog} from '@/platform/dialogs';
import {hideKeyboard} from '@/platform/keyboard';

import {DialogButtons} from './DialogButtons';
import {Text} from './Text';
import {Colors, Metrics} from './theme';
import {TimePicker} from './TimePicker';

/** Stands once, above the navigator, and shows the newest dialog; the one below it comes back afterwards. */
export function DialogHost() {
  // React compares the results of `openDialogs` by identity, so it must return the same array
  // until a dialog opens or closes. A fresh array on each call would make React draw again and
  // again.
  const dialogs = useSyncExternalStore(onDialogsChange, openDialogs, openDialogs);
  const dialog = dialogs.at(-1);
  // The key gives each dialog its own `Shade`. When one dialog follows another, the focus moves
  // again and no state of the old content is carried over.
  return dialog ? <Shade key={dialog.id} dialog={dialog} /> : null;
}

function Shade({dialog}: {dialog: OpenDialog}) {
  const card = useRef<View>(null);
  // What `onBackButton` returns becomes the cleanup of the effect, so the handler lasts as long as
  // this dialog is drawn.
  useEffect(() => {
    hideKeyboard();
    card.current?.focus(); // Enter on a keyboard would otherwise press the button below the dialog again
    return onBackButton(() => {
      dismissDialog(dialog);
      return true;
    });
  }, [dialog]);

  return (
    <View style={[StyleSheet.absoluteFill, styles.shade, dialog.kind === 'sheet' && styles.low]}>
      {/* A way out for fingers; whoever can't see the screen uses the buttons. */}
      <Pressable
        testID="dialogShade"
        accessible={false}
        tabIndex={-1}
        style={StyleSheet.absoluteFill}
        onPress={() => dismissDialog(dialog)}
      />
      <View
        ref={card}
        tabIndex={-1}
        testID="dialog"
        role="dialog"
        aria-modal
        aria-label={dialog.title}
        accessibilityViewIsModal
        style={styles.card}
      >
        {!!dialog.title && (
          <Text role="heading" style={styles.title}>
            {dialog.title}
          </Text>
        )}
        <Content dialog={dialog} />
      </View>
    </View>
  );
}

function Content({dialog}: {dialog: OpenDialog}) {
  if (dialog.kind === 'time') {
    return (
      <TimePicker
        start={dialog.start}
        latest={dialog.latest}
        onCancel={() => dismissDialog(dialog)}
        onConfirm={(time) => closeDialog(dialog, () => dialog.answer(time))}
      />
    );
  }
  if (dialog.kind === 'sheet') {
    // The answer to a sheet is the position of the option. With three options and a `cancelIndex`
    // of 2, the second button answers 1 and the cancel button answers 2; it is an ordinary answer,
    // not a dismissal.
    const buttons = dialog.options.map((text, index) => ({
      text,
      style: index === dialog.cancelIndex ? ('cancel' as const) : undefined,
      onPress: () => closeDialog(dialog, () => dialog.answer(index)),
    }));
    return (
      <ScrollView style={styles.scroll}>
        <DialogButtons buttons={buttons} />
      </ScrollView>
    );
  }
  return (
    <>
      {!!dialog.message && (
        <ScrollView style={styles.scroll}>
          <Text style={styles.message}>{dialog.message}</Text>
        </ScrollView>
      )}
      <DialogButtons
        buttons={dialog.buttons.map((button) => ({
          ...button,
          // Stands after the spread, so that it replaces the button's own `onPress`. That one is
          // handed to `closeDialog` and not called here.
          onPress: () => closeDialog(dialog, button.onPress),
        }))}
      />
    </>
  );
}

/**
 * Card and scroll area may shrink but the scroll area doesn't grow. So a long message scrolls
 * inside the card and its buttons stay in view, while a short one leaves no gap.
 */
const styles = StyleSheet.create({
  shade: {
    zIndex: 1000,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 16,
    paddingVertical: 48, // clear of a notch and of the bar at the lower edge
    backgroundColor: 'rgba(0, 0, 0, 0.65)',
  },
  low: {justifyContent: 'flex-end'},
  card: {
    width: '100%',
    maxWidth: Metrics.columnWidth,
    flexShrink: 1,
    gap: 16,
    padding: 20,
    borderRadius: 12,
    backgroundColor: Colors.white,
  },
  title: {fontSize: 22, lineHeight: 28, fontWeight: '700', color: Colors.black, textAlign: 'center'},
  scroll: {flexGrow: 0, flexShrink: 1},
  message: {fontSize: 18, lineHeight: 25, color: Colors.navyBlue, textAlign: 'center'},
});
