/*
 * Checks on phones that two nested helpers make room for the keyboard only once, and take it back
 * when the keyboard hides. The test sends the keyboard events itself and reads the room as bottom
 * padding from the drawn tree.
 */
import {act} from 'react';
import {DeviceEventEmitter, View} from 'react-native';

import {platformKind} from '@/platform/device';
import {KeyboardLift} from '@/platform/KeyboardLift';
import {KeyboardRoom} from '@/platform/KeyboardRoom';

import {drawOnPhone, type Drawn} from './phonePage';
import {Text} from './Text';

/** Every view reports that it reaches from 100 to 700 points below the top of the window. */
const place = (tell: (...frame: number[]) => void) => tell(0, 100, 390, 600);

/**
 * Collects each bottom padding of an element and everything inside it, so room made twice would
 * show as two numbers.
 */
const roomLeft = (drawn: Drawn | string): number[] =>
  typeof drawn === 'string'
    ? []
    : [
        ...[drawn.props.style].flat(3).flatMap((style) => style?.paddingBottom ?? []),
        ...(drawn.children ?? []).flatMap(roomLeft),
      ];

test('the keyboard covers nothing that is typed into, and nothing makes room for it twice', async () => {
  (View.prototype as unknown as {measureInWindow: jest.Mock}).measureInWindow.mockImplementation(place);
  const {drawn, leave} = await drawOnPhone(
    <KeyboardRoom>
      <KeyboardLift>
        <Text>Comment</Text>
      </KeyboardLift>
    </KeyboardRoom>,
  );
  const keyboard = (event: string, screenY: number) =>
    act(async () => DeviceEventEmitter.emit(event, {endCoordinates: {screenY}}));

  // The views end at 700 and the keyboard starts at 500, so it covers 200 points.
  await keyboard('keyboardDidShow', 500);
  expect(drawn().flatMap(roomLeft)).toEqual([200]);
  // Without its children, the outermost view shows only its own padding: on Android it makes the
  // room, elsewhere a view inside does.
  expect(roomLeft({...drawn()[0]!, children: []})).toEqual(platformKind() === 'android' ? [200] : []);
  await keyboard('keyboardDidHide', 800);
  expect(drawn().flatMap(roomLeft)).toEqual([]);
  await leave();
});
