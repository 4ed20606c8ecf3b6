import {setDateByHand} from './nodePhone';

import {createElement, type ReactElement} from 'react';
import {Provider} from 'react-redux';

import {setUserLoggedIn} from '@/account/user/session';
import {CareTypeIds} from '@/core/storageKeys';
import {SamplePage} from '@/questiontypes/samples/SamplePage';
import {drawOnPhone, type Drawn} from '@/ui/phonePage';

import {RouteTitles, type RouteKey} from './routes';
import {screenOf} from './scenes';
import {createAppStore} from './testing';

jest.mock('@/platform/push', () => ({hasPushPermission: async () => true}));
jest.mock('react-native-webview', () => ({WebView: 'WebView'}));

// or React finds a fault if a second passes between its two looks at a clock
beforeEach(() => setDateByHand(Date.now()));

/**
 * Finds texts outside a text component. Browsers show them, but on a phone they end the app. `{count && <Row />}`
 * leaves such a 0 behind.
 */
function textsOutsideText(drawn: Drawn | string, around = ''): string[] {
  if (typeof drawn === 'string') return around === 'Text' ? [] : [`"${drawn}" in ${around}`];
  return (drawn.children ?? []).flatMap((child) => textsOutsideText(child, drawn.type));
}

async function faultsOf(store: object, screen: ReactElement): Promise<string[]> {
  const errors = jest.spyOn(console, 'error').mockReturnValue();
  const page = await drawOnPhone(<Provider store={store as never}>{screen}</Provider>);
  const faults = page.drawn().flatMap((drawn) => textsOutsideText(drawn));
  await page.leave();
  return [...faults, ...errors.mock.calls.map(String)];
}

/** Some pages are only for events that the medical record answers. */
const routesOf = (typeId: number): RouteKey[] =>
  (Object.keys(RouteTitles) as RouteKey[]).filter(
    (route) => typeId !== CareTypeIds.SEPSIS_EMR_CARE_TYPE_ID || RouteTitles[route] === 'SepsisEMR',
  );

test.each(Object.entries(CareTypeIds))('every screen can be drawn: %s', async (_, typeId) => {
  const {store, operations, dispatch} = createAppStore();
  dispatch(setUserLoggedIn(true));
  operations.create({typeId, room: '12', ownerId: 1});
  const faults: Record<string, string[]> = {};
  for (const route of routesOf(typeId)) {
    const found = await faultsOf(store, createElement(screenOf(route)));
    if (found.length) faults[route] = found;
  }
  expect(faults).toEqual({});
});

test('every view of a question can be drawn', async () => {
  expect(await faultsOf(createAppStore().store, <SamplePage />)).toEqual([]);
});
