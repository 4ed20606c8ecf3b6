/*
 * Takes the two settings pages through a phone without a sensor, one with Touch ID and an Android
 * phone, against a real app store. The steps build on each other: the store and the stored choice
 * carry over from one page to the next, so their order matters.
 */
import {act} from 'react';
import {Provider} from 'react-redux';

import {storeGet} from '@/core/storage';
import * as device from '@/platform/device';
import {createAppStore} from '@/shell/testing';
import {pageText, pressSwitch, show} from '@/ui/testPage';

import {FaceId, TouchId} from './BiometricSettings';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

afterEach(() => jest.restoreAllMocks());

test('both pages turn one switch, where the phone has a sensor that works', async () => {
  const platform = jest.spyOn(device, 'platformKind').mockReturnValue('ios');
  const {store, operations} = createAppStore();
  const open = (Screen: typeof TouchId) => {
    show(
      <Provider store={store as never}>
        <Screen />
      </Provider>,
    );
    return pageText();
  };
  expect(open(TouchId)).toContain('Touch ID is not enabled.');
  // With no sensor in the store, the Touch ID page labels its switch for Face ID. The switch is
  // disabled, so the press stores nothing.
  await pressSwitch('Enable Face ID®');
  expect(await storeGet('TOUCH_ID_ENABLED')).toBe(null);

  act(() => void operations.setTouchIdAvailable('Touch ID'));
  expect(open(TouchId)).toContain('Turn off Touch ID anytime from the Settings.');
  await pressSwitch('Enable Touch ID®');
  expect(await storeGet('TOUCH_ID_ENABLED')).toBe('true');
  open(FaceId);
  // The Touch ID page has just turned the choice on, so this press turns it off.
  await pressSwitch('Enable Face ID®');
  expect(await storeGet('TOUCH_ID_ENABLED')).toBe('false');

  platform.mockReturnValue('android');
  expect(open(TouchId)).toContain('Touch ID is not enabled.');
});
