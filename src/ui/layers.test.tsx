/*
 * Checks how dialogs, action sheets and modal pages lie over a screen and over each other: which
 * layer can be pressed, what an answer does, and where the focus goes. The tests use `LayerHost`
 * as a user would, and read the buttons that can be reached at the moment. Open dialogs are kept
 * outside the React tree, so each test has to start by closing those of the one before.
 */
import {act, Component, useEffect, useState, type ReactNode} from 'react';

import {closeDialog, openDialogs, showActionSheet, showDialog} from '@/platform/dialogs';

import {Button} from './Button';
import {LayerHost} from './LayerHost';
import {ModalPage} from './ModalPage';
import {buttons, pageText, press, pressTestId, show} from './testPage';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

// Like a phone, the test asks the newest listener first.
const mockBackListeners: (() => boolean)[] = [];
// Jest moves this call above the imports and lets it use outside variables only if their names
// start with `mock`. The list is first touched when a layer starts to listen, and by then it
// exists.
jest.mock('@/platform/backButton', () => ({
  onBackButton(listener: () => boolean) {
    mockBackListeners.unshift(listener);
    return () => void mockBackListeners.splice(mockBackListeners.indexOf(listener), 1);
  },
}));
/**
 * `some` stops at the first listener that returns true, so an older layer is asked only if the
 * newer ones let the press through.
 */
const pressBack = () => void mockBackListeners.some((listener) => listener());

// The page is emptied first, but that alone doesn't close dialogs. Any that are left are closed
// one by one before a fresh host is drawn.
beforeEach(() => {
  show(null);
  openDialogs().forEach((dialog) => closeDialog(dialog));
  show(<LayerHost />);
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
  expect(buttons()).toEqual(['No', 'Yes']); // the way out is always on the left
  expect(document.activeElement?.getAttribute('aria-label')).toBe('Confirm Delete\nAre you sure?'); // keys act on it
  await press('Yes');
  expect(pageText()).not.toContain('Are you sure?');
  await press('OK');
  expect(answers).toEqual(['deleted', 'stopped']);
  expect(pageText()).toBe('');
});

test('an answer may open the next dialog, and counts once however fast it is pressed', async () => {
  const onPress = jest.fn(() => showDialog('Second', '', [{text: 'Close'}]));
  act(() => showDialog('First', '', [{text: 'Next', onPress}]));
  // Taken before the press, because the dialog is no longer in the list afterwards.
  const [first] = openDialogs();
  await press('Next');
  // Stands for a second press on a dialog that was just answered. It must neither call the handler
  // again nor close the dialog that the first answer opened.
  closeDialog(first!, onPress);
  expect(onPress).toHaveBeenCalledTimes(1);
  expect(buttons()).toEqual(['Close']);
});

test('a press outside closes only a dismissable dialog, with the answer of its cancel button', async () => {
  const no = jest.fn();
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
  // Once for the button and once for the press outside the dismissable dialog. The first press
  // outside added nothing.
  expect(no).toHaveBeenCalledTimes(2);
});

test('an action sheet gives the index of the chosen option, and that of "Cancel" for a press outside', async () => {
  const ask = () => showActionSheet('Send document', ['E-mail', 'EMR', 'Cancel'], 2, 'E-mail');
  let answer!: Promise<number>;
  // `void` hides the promise from `act`. Otherwise `act` would wait for an answer that can only
  // come from a later press.
  act(() => void (answer = ask()));
  expect(buttons()).toEqual(['E-mail, chosen', 'EMR', 'Cancel']);
  await press('EMR');
  expect(await answer).toBe(1);
  act(() => void (answer = ask()));
  await pressTestId('dialogShade');
  expect(await answer).toBe(2);
});

/**
 * The count belongs to the screen, but the button that shows it is in the modal page. So "Add to
 * 1" appears only if the page is redrawn together with its screen.
 */
function Screen() {
  const [open, setOpen] = useState(false);
  const [count, setCount] = useState(0);
  return (
    <>
      <Button text="Staff" onPress={() => setOpen(true)} />
      <ModalPage visible={open} title="Staff List" onClose={() => setOpen(false)} buttons={[]}>
        <Button text={`Add to ${count}`} onPress={() => setCount(count + 1)} />
      </ModalPage>
    </>
  );
}
const focused = () => document.activeElement?.getAttribute('aria-label');
const showScreen = (screen: ReactNode) => show(<LayerHost>{screen}</LayerHost>);

test('a modal page changes with its screen, a dialog covers it, and the focus returns when they close', async () => {
  const stop = jest.fn();
  showScreen(<Screen />);
  // The focus needs a place to return to, which the last line of this test checks.
  act(() => document.querySelector<HTMLElement>('[aria-label="Staff"]')!.focus());
  await press('Staff');
  expect(buttons()).toEqual(['Close', 'Add to 0']);
  expect(focused()).toBe('Staff List');
  await press('Add to 0');

  act(() => showDialog('Stop Compressions', '', [{text: 'Stop', onPress: stop}]));
  expect(buttons()).toEqual(['Stop']);
  await press('Stop');
  expect(stop).toHaveBeenCalledTimes(1);
  // The page under the dialog kept its count and can be pressed again.
  expect(buttons()).toEqual(['Close', 'Add to 1']);
  await press('Close');
  expect(buttons()).toEqual(['Staff']);
  expect(focused()).toBe('Staff');
});

test('the back button closes the top layer, unless that is an alert that needs an answer', async () => {
  showScreen(<Screen />);
  await press('Staff');
  act(() => showDialog('Call 555-0101?', '', [{text: 'Call'}], {dismissable: true}));
  act(() => pressBack());
  expect(buttons()).toEqual(['Close', 'Add to 0']);
  act(() => showDialog('Stop Compressions', '', [{text: 'Stop'}, {text: 'Cancel', style: 'cancel'}]));
  // This dialog isn't dismissable, so the back button changes nothing, although it has a cancel
  // button.
  act(() => pressBack());
  expect(buttons()).toEqual(['Cancel', 'Stop']);
  await press('Cancel');
  act(() => pressBack());
  expect(buttons()).toEqual(['Staff']);
});

test('a modal page closes with its screen; a dialog stays', async () => {
  let leave!: () => void;
  function Scenes() {
    const [left, setLeft] = useState(false);
    // Hands the setter to the test, which can then replace the whole screen from outside, as a
    // change of scene does.
    useEffect(() => {
      leave = () => setLeft(true);
    }, []);
    return left ? <Button text="Home" onPress={jest.fn()} /> : <Screen />;
  }
  showScreen(<Scenes />);
  await press('Staff');
  act(() => showDialog('New Stroke Event'));
  act(() => leave());
  // A dialog without buttons of its own gets an "OK". It covers the new screen, so "Home" can't be
  // reached yet.
  expect(buttons()).toEqual(['OK']);
  await press('OK');
  expect(buttons()).toEqual(['Home']);
});

test('a modal page that can not be drawn is a failure of its screen, not of the app', async () => {
  // React also reports errors that a boundary catches, and the failure here is intended.
  jest.spyOn(console, 'error').mockImplementation(() => undefined);
  // Only a class can catch what fails while its children are drawn. The error has to arrive here,
  // around the modal page, and not at the host that shows the layers.
  class Boundary extends Component<{children: ReactNode}> {
    override state = {failed: false};
    static getDerivedStateFromError = () => ({failed: true});
    override render = () => (this.state.failed ? 'This page could not be shown.' : this.props.children);
  }
  const Broken = () => {
    throw new Error('no list');
  };
  showScreen(
    <Boundary>
      <ModalPage visible title="Staff List" onClose={jest.fn()} buttons={[]}>
        <Broken />
      </ModalPage>
    </Boundary>,
  );
  // Lets work that is still waiting finish before the page is read.
  await act(() => new Promise((resolve) => setTimeout(resolve)));
  expect(pageText()).toBe('This page could not be shown.');
  // The host outlived the failure and still shows dialogs.
  act(() => showDialog('Still here'));
  expect(buttons()).toEqual(['OK']);
});
