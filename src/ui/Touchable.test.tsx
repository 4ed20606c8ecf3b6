/*
 * Renders a `Touchable` with a mock as `onPress`, then clicks it or sends it key events and checks
 * the calls. The elements are looked up by role or label in the document, so the tests also cover
 * the attributes that screen readers use.
 */
import {press, show} from './testPage';
import {Touchable} from './Touchable';

test('says its name and state, and hands on nothing of the press', async () => {
  const onPress = jest.fn();
  show(<Touchable role="tab" aria-label="Events" aria-selected onPress={onPress} />);
  const tab = document.querySelector<HTMLElement>('[role="tab"]')!;
  expect(tab.getAttribute('aria-label')).toBe('Events');
  expect(tab.getAttribute('aria-selected')).toBe('true');
  tab.click();
  // One call with an empty argument list: the press event must not reach the handler.
  expect(onPress.mock.calls).toEqual([[]]);
});

test('takes no press while it is disabled', async () => {
  const onPress = jest.fn();
  show(<Touchable disabled aria-label="Save" onPress={onPress} />);
  await expect(press('Save')).rejects.toThrow('No button');
  // `press` has found no button, so this clicks the element directly to show that the handler
  // stays silent too.
  document.querySelector<HTMLElement>('[aria-label="Save"]')!.click();
  expect(onPress).not.toHaveBeenCalled();
});

test.each(['radio', 'checkbox', 'tab', 'switch'] as const)(
  'a %s is also pressed with the space bar',
  (role) => {
    const onPress = jest.fn();
    show(<Touchable role={role} aria-label="Yes" onPress={onPress} />);
    const space = {key: ' ', bubbles: true, cancelable: true};
    const element = document.querySelector(`[role="${role}"]`)!;
    element.dispatchEvent(new KeyboardEvent('keydown', space));
    // A key that is held down repeats `keydown`; the whole sequence up to `keyup` must count as
    // one press.
    element.dispatchEvent(new KeyboardEvent('keydown', {...space, repeat: true}));
    element.dispatchEvent(new KeyboardEvent('keyup', space));
    expect(onPress).toHaveBeenCalledTimes(1);
  },
);
