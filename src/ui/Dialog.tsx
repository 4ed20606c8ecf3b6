/*
 * Draws one open dialog as a card and turns presses into calls on the dialog store. An answer goes
 * through `closeDialog`, which gets the callback to run, while a press outside the card or the
 * picker's cancel goes through `dismissDialog`. `Dialog` draws the shade and title, and `Content`
 * picks the body by `dialog.kind`.
 */
import {ScrollView, StyleSheet, View} from 'react-native';

import {closeDialog, dismissDialog} from '@/platform/dialogs';
import type {OpenDialog} from '@/platform/layers';
import {createStyles} from '@/platform/sizes';

import {DialogButtons} from './DialogButtons';
import {asTitle} from './headings';
import {Text} from './Text';
import {Colors, Metrics, Space, Type} from './theme';
import {TimePicker} from './TimePicker';
import {OutsideTouch} from './Touchable';

/** A card over a dimmed screen, with a question, a choice or a time. */
export function Dialog({dialog}: {dialog: OpenDialog}) {
  // The touch area fills the shade and comes before the card, so the card lies above it and a
  // press on the card isn't one outside.
  return (
    <View style={[styles.shade, dialog.kind === 'sheet' && styles.low]}>
      <OutsideTouch
        testID="dialogShade"
        style={StyleSheet.absoluteFill}
        onPress={() => dismissDialog(dialog)}
      />
      <View testID="dialog" style={[styles.card, dialog.kind === 'time' && styles.wide]}>
        {!!dialog.title && (
          <Text {...asTitle} style={styles.title}>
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
    // The index is taken before the options are split below, so it stays the position in
    // `dialog.options`. With E-mail, EMR, Cancel and a `cancelIndex` of 2, EMR answers 1.
    const buttons = dialog.options.map((text, index) => ({
      text,
      style: index === dialog.cancelIndex ? ('cancel' as const) : undefined,
      isPresent: text === dialog.present,
      onPress: () => closeDialog(dialog, () => dialog.answer(index)),
    }));
    // The way out is outside the scrolling part, so it stays in view however many options there
    // are.
    return (
      <>
        <ScrollView style={styles.scroll}>
          <DialogButtons buttons={buttons.filter(({style}) => !style)} isChoice />
        </ScrollView>
        <DialogButtons buttons={buttons.filter(({style}) => style)} isChoice />
      </>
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
          // Must follow the spread to replace the button's own `onPress`, which is passed on to
          // `closeDialog` instead. A button without one passes undefined.
          onPress: () => closeDialog(dialog, button.onPress),
        }))}
      />
    </>
  );
}

/**
 * `card` and `scroll` may both shrink: a long message then scrolls inside the card instead of
 * pushing the buttons off the screen.
 */
const styles = createStyles({
  shade: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    padding: Space.l,
    backgroundColor: 'rgba(0, 0, 0, 0.65)',
  },
  low: {justifyContent: 'flex-end'},
  card: {
    width: '100%',
    maxWidth: Metrics.columnWidth,
    flexShrink: 1,
    gap: Space.l,
    padding: Space.l,
    borderRadius: 12,
    backgroundColor: Colors.white,
  },
  wide: {maxWidth: 640},
  title: {...Type.title, color: Colors.black, textAlign: 'center'},
  scroll: {flexGrow: 0, flexShrink: 1},
  message: {...Type.heading, fontWeight: '400', color: Colors.navyBlue, textAlign: 'center'},
});
