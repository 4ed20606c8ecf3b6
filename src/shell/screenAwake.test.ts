/*
 * Follows one code through a connected store and checks whether the screen is kept on. Waiting
 * moves the fake date together with the timers, so both the changes of the store and the minute's
 * look of watchOverScreen take effect. The mocked platform functions do no more than flip
 * mockScreen.isOn.
 */
import {loadScenario} from '@/scenariomodel/scenario/load';
import {Questions} from '@/scenariomodel/keys';

import {connect} from './start';
import {watchOverScreen} from './screenAwake';
import {createAppStore} from './testing';

/**
 * jest lifts the mock above the imports, and its factory may refer to outer variables like this
 * one only if their names begin with mock.
 */
const mockScreen = {isOn: false};
jest.mock('@/platform/keepAwake', () => ({
  keepScreenAwake: () => (mockScreen.isOn = true),
  letScreenSleep: () => (mockScreen.isOn = false),
}));

const ANN = 7;

let phone: ReturnType<typeof createAppStore>;

beforeEach(() => {
  jest.useFakeTimers({now: new Date('2024-03-05T10:00:00Z')});
  phone = createAppStore();
  const navigator = connect(phone.store);
  watchOverScreen(phone.store);
  phone.dispatch({type: 'SET_USER_ID', payload: ANN});
  phone.dispatch({type: 'SET_USER_LOGGED_IN', payload: true});
  navigator.start('PathwayEntry');
  phone.operations.create({typeId: 3, ownerId: ANN});
  navigator.go('CBPathway');
  phone.operations.chooseAdult();
  phone.operations.answerPulse(false);
});
afterEach(() => jest.useRealTimers());

const wait = (minutes: number) => jest.advanceTimersByTime(minutes * 60_000);

test('the screen stays on until the code is over, and also when it is opened again', () => {
  wait(60);
  expect(mockScreen.isOn).toBe(true);
  phone.operations.finalizeCode();
  expect(mockScreen.isOn).toBe(false);
  phone.dispatch(loadScenario(phone.getState().scenario));
  wait(1);
  expect(mockScreen.isOn).toBe(false);
});

test('the screen sleeps once the pulse has been back for 20 minutes, until it is lost', () => {
  phone.operations.endCode();
  phone.operations.startRosc();
  // The limit of 20 minutes lies between the two waits: 19, then 21.
  wait(19);
  expect(mockScreen.isOn).toBe(true);
  wait(2);
  expect(mockScreen.isOn).toBe(false);
  phone.operations.roscLostPulse();
  // Start, end and the new start.
  expect(phone.getState().scenario.answers[Questions.TIME_PULSELESS]?.history).toHaveLength(3);
  expect(mockScreen.isOn).toBe(true);
});
