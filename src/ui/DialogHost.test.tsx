/*
 * Opens dialogs through the platform functions and answers them on a rendered `DialogHost`. The
 * list of open dialogs lives outside the component, so every test starts by emptying it. Covered
 * are stacking, answering once, presses outside the card and the index an action sheet gives.
 */
import {act} from 'react';

import {closeDialog, openDialogs, showActionSheet, showDialog} from '@/platform/dialogs';

import {DialogHost} from './DialogHost';
import {buttons, pageText, press, pressTestId, show} from './testPage';

// The host is taken off the page first, so that closing leftovers redraws nothing. They are closed
// without a callback, and so no answer from an earlier test runs.
beforeEach(() => {
  show(null);
  openDialogs().forEach((dialog) => closeDialog(dialog));
  show(<DialogHost />);
});

test('the newest dialog is on top, and the one below it comes back with its own answers', async () => {
  const answers: string[] = [];
  act(() => {
    showDialog('Stop Compressions', 'Check the pulse.', [
      {text: 'OK', onPress: () => answers.push('stopped')},
    ]);
    showDialog('Confirm Delete', 'Are you sure?', [
      {text: 'Yes', onPress: () => answers.push('deleted')},
      {text: 'No', style: 'cancel', onPress: () => answers.push('kept')},
    ]);
  });
  expect(pageText()).toContain('Are you sure?');
  expect(pageText()).not.toContain('Check the pulse.');
  expect(buttons()).toEqual(['Yes', 'No']);
  expect(document.activeElement?.getAttribute('aria-label')).toBe('Confirm Delete'); // keys act on it
  await press('Yes');
  expect(pageText()).toContain('Check the pulse.');
  await press('OK');
  expect(answers).toEqual(['deleted', 'stopped']);
  expect(pageText()).toBe('');
});

test('an answer may open the next dialog, and counts once however fast it is pressed', async () => {
  const onPress = jest.fn(() => showDialog('Second', '', [{text: 'Close'}]));
  act(() => showDialog('First', '', [{text: 'Next', onPress}]));
  // Kept from before the press, because afterwards the list holds the second dialog.
  const [first] = openDialogs();
  await press('Next');
  // Stands for a second press that arrives before the redraw. The dialog is already closed, so its
  // callback must not run again.
  closeDialog(first!, onPress);
  expect(onPress).toHaveBeenCalledTimes(1);
  expect(buttons()).toEqual(['Close']);
});

test('a press outside closes only a dismissable dialog, with the answer of its cancel button', async () => {
  const no = jest.fn();
  // Not dismissable: the press on the shade changes nothing, and `no` runs once, by its button.
  // The dismissable one below adds the second call.
  act(() => showDialog('Exit App and Call 555-0101?', '', [{text: 'No', style: 'cancel', onPress: no}]));
  await pressTestId('dialogShade');
  expect(buttons()).toEqual(['No']);
  await press('No');
  act(() =>
    showDialog('Exit App and Call 555-0101?', '', [{text: 'No', style: 'cancel', onPress: no}], {
      dismissable: true,
    }),
  );
  await pressTestId('dialogShade');
  expect(buttons()).toEqual([]);
  expect(no).toHaveBeenCalledTimes(2);
});

test('an action sheet answers with the index of the option, outside of it with that of the way out', async () => {
  const ask = () => showActionSheet('Send document', ['E-mail', 'EMR', 'Cancel'], 2);
  let answer!: Promise<number>;
  // `void` keeps the promise from `act`, which would otherwise wait for an answer that only the
  // later press gives.
  act(() => void (answer = ask()));
  await press('EMR');
  expect(await answer).toBe(1);
  act(() => void (answer = ask()));
  await pressTestId('dialogShade');
  expect(await answer).toBe(2);
});
