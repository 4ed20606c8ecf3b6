import {act} from 'react';
import {Provider} from 'react-redux';

import {openDialogs} from '@/platform/dialogs';
import {setScenario} from '@/scenariomodel/scenario/load';
import {codeBlue} from '@/scenariomodel/testing/code';
import {createAppStore} from '@/shell/testing';
import {LayerHost} from '@/ui/LayerHost';
import {press, pressTestId, show, type} from '@/ui/testPage';

import {Interventions} from './Interventions';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

function openVitals() {
  const phone = createAppStore();
  const open = (patient_scenario_id: string) =>
    phone.dispatch(setScenario({...codeBlue({}), patient_scenario_id, ownerId: 7, custom: {CB_MODE: 2}}));
  phone.operations.setUserInfo(7, 'Ann', 'Lee', '', 'RN');
  open('a');
  show(
    <Provider store={phone.store as never}>
      <LayerHost>
        <Interventions />
      </LayerHost>
    </Provider>,
  );
  const heartRate = () => phone.getState().scenario.answers[41100]?.answer;
  return {open, heartRate, phone};
}

test.each([
  ['a', '72'],
  ['b', undefined],
])('a value that is being typed as event "%s" opens is stored there: %s', async (event, stored) => {
  const {open, heartRate} = openVitals();
  await pressTestId('group-Vitals');
  const field = document.querySelector<HTMLInputElement>('[data-testid="question-41100-first"]')!;
  act(() => field.focus());
  await type('question-41100-first', '72');
  act(() => open(event));
  show(null);
  expect(heartRate()).toBe(stored);
});

test('whether to stop before the cycle is over is no question once it is over', async () => {
  const {phone} = openVitals();
  act(() => phone.operations.startCycle());
  await press('Stop Compressions');
  expect(openDialogs()).toHaveLength(1);
  act(() => phone.operations.stopMedTimer(200));
  expect(openDialogs()).toEqual([]);
  show(null);
});
