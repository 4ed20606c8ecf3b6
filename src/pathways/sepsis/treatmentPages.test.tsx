import {Provider} from 'react-redux';

import {sepsisProtocol} from '../../../server/protocols/sepsis';

import {SepsisEmrProtocol} from '@/protocols/sepsisEmr';
import {emptyPatient, startScenario} from '@/scenariomodel/scenario/state';
import {createAppStore} from '@/shell/testing';
import {pageText, show} from '@/ui/testPage';

import {treatmentPages} from './treatmentPages';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

test.each([
  ['an event without the record', 1, 'SixHourBundle', ''],
  ['a patient of the record', 6, 'SixHourBundleEMR', '70001'],
  ['a patient who was typed by hand', 6, 'SixHourBundleEMR', ''],
] as const)('the vasopressors stand under their heading: %s', (_, typeId, name, emr_patient_id) => {
  const {store, dispatch} = createAppStore();
  const {steps, custom} = typeId === 1 ? sepsisProtocol : SepsisEmrProtocol;
  const event = {...startScenario, steps, typeId, patient: {...emptyPatient, emr_patient_id}};
  dispatch({type: 'SET_SCENARIO', payload: {...event, custom: {...custom, persistentHypotension: true}}});
  const Page = treatmentPages[name];
  show(
    <Provider store={store as never}>
      <Page />
    </Provider>,
  );
  expect(pageText()).toMatch(/Vasopressors Initiated\s*Norepinephrine is first line/);
  show(null);
});
