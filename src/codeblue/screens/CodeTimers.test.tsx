/*
 * Draws both drug timers and the device question for an adult and checks that they can be pressed
 * only while compressions are under way.
 */
import {Provider} from 'react-redux';

import {setScenario} from '@/scenariomodel/scenario/load';
import {at, codeBlue} from '@/scenariomodel/testing/code';
import {createAppStore} from '@/shell/testing';
import {buttons, radios, show} from '@/ui/testPage';

import {DeviceChoice, DrugTimer} from './CodeTimers';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

/**
 * A first cycle that is running. The third case keeps it and adds a flag that must block the
 * controls all the same.
 */
const cycle = {200: {running: true, dosageCount: 1, startTime: at('10:00:00')}};

test.each([
  ['have not begun', {}, {}, false],
  ['have begun', cycle, {}, true],
  ['have to begin anew after a lost pulse', cycle, {DISABLE_COMPRESSION_PAGE: true}, false],
])('an adult whose compressions %s', (_, answers, custom, canBePressed) => {
  const {store, dispatch} = createAppStore();
  // Everything is switched on, so that only the compressions can make the difference.
  const shown = {SHOW_EPINEPHRINE: true, SHOW_AMIODARONE: true, SHOW_AVAILABLE_DEVICES: true};
  dispatch(setScenario({...codeBlue(answers), patient_scenario_id: 'a', custom: {...shown, ...custom}}));
  show(
    <Provider store={store as never}>
      <DrugTimer id={202} />
      <DrugTimer id={203} />
      <DeviceChoice />
    </Provider>,
  );
  // How many controls there are doesn't matter, only that buttons and radios are both there or
  // both missing.
  expect([buttons().length, radios().length].map(Boolean)).toEqual([canBePressed, canBePressed]);
});
