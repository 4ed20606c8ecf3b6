/*
 * Runs actions and operations against the whole store and checks what reaches the slices, the
 * request queue, the phone's storage and the subscribers. Each test builds its own store, but the
 * queue and the storage are modules that the tests share. Writes to the phone can be put off, so
 * some tests call `finishNow` or move faked timers before they look.
 */
import {finishNow} from '@/core/afterFrame';
import {RequestQueue} from '@/core/queue';
import {storeGet, storeKeys} from '@/core/storage';
import * as phone from '@/platform/storage';

import {configureStore, forScreens} from './store';
import {createAppStore} from './testing';

// Runs after a failed test too, so faked timers never leak into the next one.
afterEach(() => jest.useRealTimers());

test('what several slices take reaches all of them', () => {
  const {operations, getState, dispatch} = createAppStore();
  dispatch({type: 'SET_SCENARIO_PAGE', payload: 'P1'});
  dispatch({type: 'PUSH_PAGE_HX', payload: 'P0'});
  operations.setCurrentScenario('Code Blue');
  expect(getState().user.CurrentScenario).toBe('Code Blue');
  expect(getState().portalscenario.current).toBe('Code Blue');
  expect(getState().activecs).toMatchObject({page: '', pageHistory: []});

  dispatch({type: 'SET_ACTIVE_OFFSET', payload: 40});
  operations.clearEventState();
  expect(getState().events.activeOffset).toBe(20);
});

test('an action that no slice takes does not compile, and changes nothing', () => {
  const {getState, dispatch} = createAppStore();
  const before = getState();
  // @ts-expect-error -- misspelt
  dispatch({type: 'SET_STPES', payload: []});
  expect(getState()).toEqual(before);
  // @ts-expect-error -- steps are a list
  dispatch({type: 'SET_STEPS', payload: 5});
  // @ts-expect-error -- two slices take this one, and one of them shows it as a text
  dispatch({type: 'SET_CURRENT_SCENARIO', payload: {}});
});

test('screens look once at all that an operation changes, also when it fails in the middle', async () => {
  const {store, dispatch, getState} = createAppStore();
  const seen: number[] = [];
  const stop = forScreens(store).subscribe(() => seen.push(getState().events.activeOffset));
  const step = (payload: number) => ({type: 'SET_ACTIVE_OFFSET', payload}) as const;
  // Steps 1 to 3 run before the first `await`, the nested operation included, so the screen looks
  // once and sees 3. Step 4 comes after the pause and causes a look of its own.
  await dispatch(async (send) => {
    send(step(1));
    dispatch((sendAlso) => void [2, 3].forEach((offset) => sendAlso(step(offset))));
    await Promise.resolve();
    send(step(4));
  });
  expect(seen).toEqual([3, 4]);

  const fails = () =>
    dispatch((send) => {
      send(step(5));
      throw new Error('broken');
    });
  // The error reaches the caller, yet step 5 has already changed the state, so the screen must
  // still be told.
  expect(fails).toThrow('broken');
  expect(seen).toEqual([3, 4, 5]);
  stop();
});

test('the token, the saved logins and the network reach the queue and the phone', async () => {
  const {operations, getState} = createAppStore();
  operations.setAPIToken('secret-token');
  expect([getState().app.token, RequestQueue.getToken()]).toEqual(['secret-token', 'secret-token']);
  // The text on the phone must not show the token in readable form.
  expect(await storeGet('USER_TOKEN')).not.toContain('secret-token');

  const ann = {email: 'ann@north.example', firstName: 'Ann'};
  operations.setQuickLogins(['bob@north.example']);
  operations.addQuickLogin(ann);
  // A new login goes behind the earlier ones, and a bare address may stand beside a full record.
  expect(JSON.parse((await storeGet('USER_QUICK_LOGINS'))!)).toEqual(['bob@north.example', ann]);
  expect(getState().app.quickLogins).toHaveLength(2);
});

test('an id from the server reaches the open event and the lists, and the phone keeps it', async () => {
  const {operations, getState, dispatch} = createAppStore();
  dispatch({type: 'SET_LOCAL_ID', payload: 'local'});
  operations.addEvent(getState().scenario);
  const pair = {localID: 'local', serverID: 42};
  operations.learnServerIds([pair], [pair]);
  expect(getState().scenario.serverId).toBe(42);
  expect(getState().events.active[0]!.scenario.serverId).toBe(42);
  // `toBe` demands the same array in the state and in the queue, not merely an equal one.
  expect(getState().app.keymap).toBe(RequestQueue.getKmap());
  expect(JSON.parse((await storeGet('KEY_MAP'))!)).toEqual([pair]);
  finishNow();

  finishNow();
  // The spy comes after `finishNow`, so writes left over from the new id don't count.
  const write = jest.spyOn(phone, 'storeSet');
  operations.updateEventScenario(getState().scenario);
  finishNow();
  // an answer writes neither the key map nor the long lists
  expect(write.mock.calls.map(([key]) => key)).toEqual([expect.stringMatching(/^EVENT_RECORD___0___local@/)]);
  write.mockRestore();
});

test('the copy of the state is hidden, spares the running code and is removed at the start', async () => {
  jest.useFakeTimers();
  const {store, persistor} = configureStore();
  // Gives false while there is no copy, otherwise its text.
  const copy = async () => (await storeKeys()).includes('persist:root') && (await storeGet('persist:root'));
  store.dispatch({type: 'SET_TYPE_ID', payload: 3});
  store.dispatch({type: 'SET_CURRENT_USER', payload: 'ann@north.example'});
  store.dispatch({type: 'SET_API_TOKEN', payload: 'secret-token'});
  // The async form also lets promises settle between timers, which the storage needs.
  await jest.advanceTimersByTimeAsync(31_000);
  expect(await copy()).toBe(false);

  // With type 3, 31 seconds brought no copy. With type 2 there is still none after 20 seconds, but
  // there is one after 40.
  store.dispatch({type: 'SET_TYPE_ID', payload: 2});
  await jest.advanceTimersByTimeAsync(20_000);
  expect(await copy()).toBe(false);
  await jest.advanceTimersByTimeAsync(20_000);
  const slices = JSON.parse((await copy()) as string);
  expect(Object.keys(slices)).toEqual(expect.arrayContaining(['scenario', 'user']));
  // The token is kept in `app`, so this slice must stay out of the copy.
  expect(Object.keys(slices)).not.toEqual(expect.arrayContaining(['app']));
  expect(JSON.stringify(slices)).not.toMatch(/ann@|secret-token/);

  await persistor.purge();
  expect(await copy()).toBe(false);
  persistor.stop();
});
