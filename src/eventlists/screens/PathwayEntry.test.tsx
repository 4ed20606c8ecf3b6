/*
 * Renders the start screen on a store without protocols and checks which kinds of care it offers.
 */
import {Provider} from 'react-redux';

import {createAppStore} from '@/shell/testing';
import {buttons, show} from '@/ui/testPage';

import {PathwayEntry} from './PathwayEntry';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

const CARE = ['Sepsis', 'Stroke', 'Resuscitation', 'Heart Attack', 'Sepsis EMR'];

test('all care can be begun, also where the hospital has sent no protocol that can be used', () => {
  const {store, operations} = createAppStore();
  operations.setUserInfoLoaded(true);
  show(
    <Provider store={store as never}>
      <PathwayEntry />
    </Provider>,
  );
  // Buttons of the header and footer are filtered out first. The comparison covers the order too,
  // so moving a tile fails here.
  expect(buttons().filter((name) => CARE.includes(name))).toEqual(CARE);
});
