import {press, show} from './testPage';
import {Touchable} from './Touchable';

test('says its name and state, and hands on nothing of the press', async () => {
  const onPress = jest.fn();
  show(<Touchable role="tab" aria-label="Events" aria-selected onPress={onPress} />);
  const tab = document.querySelector<HTMLElement>('[role="tab"]')!;
  expect(tab.getAttribute('aria-label')).toBe('Events');
  expect(tab.getAttribute('aria-selected')).toBe('true');
  tab.click();
  expect(onPress.mock.calls).toEqual([[]]);
});

test('takes no press while it is disabled', async () => {
  const onPress = jest.fn();
  show(<Touchable disabled aria-label="Save" onPress={onPress} />);
  await expect(press('Save')).rejects.toThrow('No button');
  document.querySelector<HTMLElement>('[aria-label="Save"]')!.click();
  expect(onPress).not.toHaveBeenCalled();
});
