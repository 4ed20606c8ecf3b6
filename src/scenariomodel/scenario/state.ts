import {tableReducer} from '@/core/store';

import type {Scenario} from '../types';

export const startScenario: Scenario = {
  patient_scenario_id: '',
  serverId: 0,
  typeId: 0,
  ownerId: 0,
  version: 1,
  status: '',
  initials: '',
  endCodeDispostion: {},
  room: '',
  facility: '',
  answers: {},
  steps: [],
  custom: {},
  document: [],
  transferHistory: [],
  isDebriefFinalized: false,
};

export const reducer = tableReducer(startScenario, {
  RESET_SCENARIO: () => startScenario,
});
