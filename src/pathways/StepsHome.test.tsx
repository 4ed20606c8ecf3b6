/*
 * Renders the stroke steps against the app store and checks when the message about an unusable
 * protocol appears.
 */
import {act} from 'react';
import {Provider} from 'react-redux';

import {createAppStore} from '@/shell/testing';
import {pageText, show} from '@/ui/testPage';

import {StrokeSteps} from './stroke/StrokeSteps';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

test('a stroke that was begun without a protocol that can be used says so', () => {
  const {store, operations} = createAppStore();
  operations.create({typeId: 2, ownerId: 7});
  const says = (text: string) => {
    show(
      <Provider store={store as never}>
        <StrokeSteps />
      </Provider>,
    );
    return pageText().includes(text);
  };
  expect(says("protocol can't be used")).toBe(false); // it is on its way
  // The user's record may still bring the protocol, so only once it is loaded is the lack of one
  // final.
  act(() => void operations.setUserInfoLoaded(true));
  expect(says("protocol can't be used")).toBe(true);
});
