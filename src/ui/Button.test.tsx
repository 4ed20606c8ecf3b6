/*
 * Presses a `Button` under fake timers to check its handling of promises: one run at a time, and a
 * sign only for slow work.
 */
import {act} from 'react';

import {Button} from './Button';
import {buttons, pageText, press, show} from './testPage';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/**
 * The async variant also lets promise callbacks run, so `pass(0)` is enough for the button to
 * notice that its work has settled.
 */
const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));

test('a button whose work takes time says so, and starts it once', async () => {
  // The work stays pending until the test calls this.
  let answer!: () => void;
  const save = jest.fn(() => new Promise<void>((resolve) => (answer = resolve)));
  show(<Button text="Save" onPress={save} />);
  await press('Save');
  await press('Save');
  expect(save).toHaveBeenCalledTimes(1);
  await pass(1000);
  expect(pageText()).toBe('LOADING...');
  expect(buttons()).toEqual([]);
  answer();
  await pass(0);
  await press('Save');
  expect(save).toHaveBeenCalledTimes(2);
});

test('quick work shows nothing but the press', async () => {
  show(<Button text="Save" onPress={async () => undefined} />);
  await press('Save');
  await pass(1000);
  expect(pageText()).toBe('SAVE');
});
