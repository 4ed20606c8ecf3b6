/*
 * Checks, through the real store and page, that a time picked for the end of the team's work is
 * stored in two places as the same text.
 */
import {Provider} from 'react-redux';

import {getInitialCB} from '@/protocols';
import {setScenario} from '@/scenariomodel/scenario/load';
import {codeBlue} from '@/scenariomodel/testing/code';
import {createAppStore} from '@/shell/testing';
import {LayerHost} from '@/ui/LayerHost';
import {press, pressTestId, show} from '@/ui/testPage';

import {EndCodeDisposition} from './EndCodeDisposition';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

test('when the team was done is stored as the picker shows it', async () => {
  // Months count from 0, so this is March 5 at 14:35:20. Choosing hour 13 must keep the date and
  // minute and drop the seconds, giving 13:35.
  jest.useFakeTimers({now: new Date(2024, 2, 5, 14, 35, 20)});
  const {dispatch, store, getState} = createAppStore();
  // The steps are needed because the page renders nothing without its own step.
  dispatch(setScenario({...codeBlue({}), steps: getInitialCB(undefined, false).steps}));
  show(
    <Provider store={store as never}>
      <LayerHost>
        <EndCodeDisposition />
      </LayerHost>
    </Provider>,
  );
  await pressTestId('dateTimeField');
  await press('Hour 13');
  await press('Confirm');
  await press('Save');
  const time = '03/05/2024 13:35';
  const {endCodeDispostion, answers} = getState().scenario;
  expect([endCodeDispostion.timeResuscitationDate, answers[1013]?.answer]).toEqual([time, time]);
});
