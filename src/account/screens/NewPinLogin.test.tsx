/*
 * Checks that a storage failure during PIN entry is reported as a login error, leaves the count of
 * failed attempts at zero and still lets the same PIN in afterwards.
 */
import {act} from 'react';
import {Provider} from 'react-redux';

import {encryptedSet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import {createAppStore} from '@/shell/testing';
import {pageText, press, show} from '@/ui/testPage';

import {NewPinLogin} from './NewPinLogin';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

test('a PIN that the phone fails to read is no wrong one, and can be entered again', async () => {
  await encryptedSet(StorageKeys.USER_PIN, '1234');
  const {store, getState} = createAppStore();
  show(
    <Provider store={store as never}>
      <NewPinLogin />
    </Provider>,
  );
  // The screen checks the PIN on a timer after the last digit. The wait inside act lets that timer
  // and its promises finish before the assertions.
  const enter = async () => {
    for (const digit of '1234') await press(digit);
    await act(() => new Promise((resolve) => setTimeout(resolve, 50)));
  };
  const read = jest.spyOn(Storage.prototype, 'getItem').mockImplementation(() => {
    throw new Error('disk');
  });
  await enter();
  expect(pageText()).toContain('We experienced a login error. Try again.');
  expect(getState().user.FailedPinAttempts).toBe(0);
  read.mockRestore();
  await enter();
  expect(getState().user.UserLoggedIn).toBe(true);
});
