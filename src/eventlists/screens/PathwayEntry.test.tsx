import {act} from 'react';
import {Provider} from 'react-redux';

import {strokeProtocol} from '../../../server/protocols/stroke';

import {createAppStore} from '@/shell/testing';
import {buttons, pageText, show} from '@/ui/testPage';

import {PathwayEntry} from './PathwayEntry';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

const CARE = ['Sepsis', 'Stroke', 'Resuscitation', 'Heart Attack', 'Sepsis EMR'];

test('care whose protocol the hospital has not sent in a usable form is not begun, and says why', () => {
  const {store, operations} = createAppStore();
  const offered = () => {
    show(
      <Provider store={store as never}>
        <PathwayEntry />
      </Provider>,
    );
    return buttons().filter((name) => CARE.includes(name));
  };
  expect(offered()).toEqual(CARE); // the hospital's protocols are on their way

  act(() => {
    operations.setStrokeMetadata(strokeProtocol);
    operations.setUserInfoLoaded(true);
  });
  expect(offered()).toEqual(['Stroke', 'Resuscitation', 'Heart Attack', 'Sepsis EMR']);
  expect(pageText()).toMatch("SepsisYour hospital's protocol can't be usedStroke");
});
