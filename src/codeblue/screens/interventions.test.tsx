/*
 * Renders whole screens on a real test store and works them through presses and typing. The tests
 * follow what must survive a change of event, a blur, the end of a cycle or the end of a
 * countdown. Each builds its own phone with openCode and then checks the stored answers, the open
 * dialogs or the visible buttons.
 */
import {act} from 'react';
import {Provider} from 'react-redux';

import {openDialogs} from '@/platform/dialogs';
import {setScenario} from '@/scenariomodel/scenario/load';
import {codeBlue} from '@/scenariomodel/testing/code';
import {createAppStore} from '@/shell/testing';
import {LayerHost} from '@/ui/LayerHost';
import {buttons, press, pressTestId, show, type} from '@/ui/testPage';

import {stopWatching} from '../timers/operations';
import {Interventions} from './Interventions';
import {RoscCB} from './RoscCB';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

// The page is unmounted before the watcher is stopped. The watcher lives in its module, not in the
// store, so it would otherwise run on into the next test.
afterEach(() => {
  show(null);
  stopWatching();
  jest.useRealTimers();
});

/**
 * The user and the owner of the event share the id 7, so this phone leads the code. Calling open
 * again replaces the event in the same store while the screen stays mounted.
 */
function openCode(Screen = Interventions) {
  const phone = createAppStore();
  const open = (patient_scenario_id: string) =>
    phone.dispatch(setScenario({...codeBlue({}), patient_scenario_id, ownerId: 7, custom: {CB_MODE: 2}}));
  phone.operations.setUserInfo(7, 'Ann', 'Lee', '', 'RN');
  open('a');
  show(
    <Provider store={phone.store as never}>
      <LayerHost>
        <Screen />
      </LayerHost>
    </Provider>,
  );
  const heartRate = () => phone.getState().scenario.answers[41100]?.answer;
  return {open, heartRate, phone};
}

const heartRateField = () =>
  document.querySelector<HTMLInputElement>('[data-testid="question-41100-first"]')!;

test('a value that is being typed waits in its event, and is a comment once the code ends', async () => {
  const {open, heartRate, phone} = openCode();
  await pressTestId('group-Vitals');
  await type('question-41100-first', '7');
  // The event changes while the 7 is still being typed. The blur that follows must not store the
  // value in event b; it belongs to event a and turns up there as a comment after the code is
  // finalized.
  act(() => open('b'));
  expect(phone.getState().scenario.answers.EVENT_COMMENTS).toBeUndefined();
  await act(async () => heartRateField().blur());
  expect(heartRate()).toBeUndefined();

  act(() => open('a'));
  act(() => phone.operations.finalizeCode());
  expect(heartRate()).toBeUndefined();
  expect(phone.getState().scenario.answers.EVENT_COMMENTS).toMatchObject([
    {text: 'Heart Rate: 7 bpm, not finished', user: {name: 'Ann Lee'}},
  ]);
});

test('a press elsewhere leaves a field, also on phones, which keep the keyboard open meanwhile', async () => {
  const {heartRate} = openCode();
  await pressTestId('group-Vitals');
  await type('question-41100-first', '72');
  const back = document.querySelector<HTMLElement>('[aria-label="Return to Interventions"]')!;
  await act(async () => back.click());
  expect(heartRate()).toBe('72');
  expect(heartRateField()).toBeNull();
});

// The dialog asks about one particular cycle, so it has to vanish without a press once that cycle
// is stopped by other means.
test('the question whether to stop a cycle early closes when the cycle ends', async () => {
  const {phone} = openCode();
  act(() => phone.operations.startCycle());
  await press('Stop Compressions');
  expect(openDialogs()).toHaveLength(1);
  act(() => phone.operations.stopCycle());
  expect(openDialogs()).toEqual([]);
});

test.each([RoscCB, Interventions])(
  '"Lost Pulse" goes when the countdown in the bar is over: %p',
  (Screen) => {
    // Fake time has to be in place before the code is opened, so that the countdown starts on the
    // clock that the test moves.
    jest.useFakeTimers();
    const {phone} = openCode(Screen);
    act(() => phone.operations.startRosc());
    const isOffered = (seconds: number) => {
      act(() => void jest.advanceTimersByTime(seconds * 1000));
      return buttons().includes('Lost Pulse');
    };
    // The calls run from left to right and add up: 1190 seconds are within the 20 minutes, and
    // 1201 are past their 1200.
    expect([isOffered(1190), isOffered(11)]).toEqual([true, false]);
  },
);
