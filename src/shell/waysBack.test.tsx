/*
 * Opens a running adult code on the compression screen, presses through other screens by their
 * test IDs, and checks that the first tab leads back to the code. The code is put straight into a
 * fresh store, and the real navigator and scene view do the rest. Each row names only its presses,
 * so a new way is one more list.
 */
import {Provider} from 'react-redux';

import {navigate} from '@/core/runtime';
import {PALS_QUESTION_NUMBER} from '@/scenariomodel/keys';
import {at, codeBlue, record} from '@/scenariomodel/testing/code';
import {LayerHost} from '@/ui/LayerHost';
import {pressTestId, show} from '@/ui/testPage';

import {SceneView} from './SceneView';
import {connect} from './start';
import {createAppStore} from './testing';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

beforeEach(() => void jest.useFakeTimers({now: new Date(at('10:05:00'))}));
afterEach(() => {
  show(null);
  jest.useRealTimers();
});

test.each([
  ['the patient', ['FooterDocument', 'PatientBox', 'closePatientInfo', 'FooterTeam']],
  [
    'the earlier interventions',
    ['FooterDocument', 'add-Pre-Doc Interventions', 'FooterTeam', 'FooterDocument'],
  ],
  [
    'the team, and twice the patient',
    ['FooterTeam', 'PatientBox', 'closePatientInfo', 'FooterDocument', 'PatientBox', 'closePatientInfo'],
  ],
])('the first tab leads back to the running code from %s', async (_, presses) => {
  const {store, operations, dispatch} = createAppStore();
  const navigator = connect(store);
  operations.setUserInfo(7, 'Ann', 'Lee', 'ann@north.example', 'RN', {entity_id: 1});
  operations.setUserLoggedIn(true);
  navigator.start('PathwayEntry');
  // The answer false to this question makes the patient an adult.
  const adult = record(PALS_QUESTION_NUMBER, 'booleanCB', {answer: false});
  const code = {...codeBlue({[PALS_QUESTION_NUMBER]: adult}), custom: {CB_MODE: 2}};
  dispatch({type: 'SET_SCENARIO', payload: {...code, patient_scenario_id: 'a', ownerId: 7}});
  navigate('MainCompressionCB');
  show(
    <Provider store={store as never}>
      <LayerHost>
        <SceneView navigator={navigator} />
      </LayerHost>
    </Provider>,
  );
  // One after the other, because a button may exist only once the press before it has opened its
  // screen.
  for (const testID of presses) await pressTestId(testID);
  // Without this, a row whose presses led nowhere would pass as well.
  expect(navigator.current()!.key).not.toBe('MainCompressionCB');
  await pressTestId('FooterResuscitation');
  expect(navigator.current()!.key).toBe('MainCompressionCB');
});
