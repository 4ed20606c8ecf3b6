import {setter} from '@/core/store';

import type {ProtocolStep, ScenarioAnswers, ScenarioCustom, TransferHistoryEntry} from '../types';

export const resetScenario = () => ({type: 'RESET_SCENARIO'});
export const resetScenarioPatient = () => ({type: 'RESET_SCENARIO_PATIENT'});
export const setLocalId = setter<string>('SET_LOCAL_ID');
export const setServerId = setter<number>('SET_SERVER_ID');
export const setTypeId = setter<number>('SET_TYPE_ID');
export const setScenarioVersion = setter<number>('SET_SCENARIO_VERSION');
export const setOwnerId = setter<number>('SET_OWNER_ID');
export const setStatus = setter<string>('SET_STATUS');
export const setSteps = setter<readonly ProtocolStep[]>('SET_STEPS');
export const setCustom = setter<ScenarioCustom>('SET_CUSTOM');
export const setAnswers = setter<ScenarioAnswers>('SET_ANSWERS');
export const setTransferHistory = setter<readonly TransferHistoryEntry[]>('SET_TRANSFER_HISTORY');
export const setPreChargeDefib = setter<boolean>('SET_PRECHARGE_DEFIB');
