import {createAppStore} from '@/shell/testing';

import {setEventActive} from '../events/lists';
import {updateCustom} from './answering';
import type {ServerEvent} from './received';
import {settle} from './settle';
import {startScenario} from './state';

const ANN = 7;

test('what a screen has shown since the last entry stays after a look at the server’s copy', () => {
  const {dispatch, getState} = createAppStore();
  dispatch({type: 'SET_USER_ID', payload: ANN});
  const sent = {
    ...startScenario,
    ...{patient_scenario_id: 'local', serverId: 42, typeId: 3, ownerId: ANN},
    custom: {CB_MODE: 2, SHOW_EPINEPHRINE: false},
  };
  dispatch(
    setEventActive([{scenario: sent, owner_id: ANN, status: 'active', created_on: '', pending: false}]),
  );
  dispatch({type: 'SET_SCENARIO', payload: sent});
  dispatch(updateCustom('SHOW_EPINEPHRINE', true));

  const there = {...sent, custom: {...sent.custom}};
  expect(dispatch(settle({scenario: there} as ServerEvent)).custom.SHOW_EPINEPHRINE).toBe(true);
  expect(getState().scenario.custom.SHOW_EPINEPHRINE).toBe(true);
});
