import type {Operation} from '@/core/store';
import {_setScenarioPage, clearPageHx} from '@/portal/runner/operations';

/** Called with the title of every screen: the user slice takes the same action. A run of a definition starts anew. */
export function setCurrentScenario(current: string): Operation {
  return (dispatch) => {
    dispatch({type: 'SET_CURRENT_SCENARIO', payload: current});
    dispatch(clearPageHx());
    dispatch(_setScenarioPage(''));
  };
}
