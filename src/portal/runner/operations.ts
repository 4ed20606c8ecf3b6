import {setter} from '@/core/store';

export const _setScenarioPage = setter('SET_SCENARIO_PAGE');
export const clearPageHx = () => ({type: 'CLEAR_PAGE_HX'}) as const;
