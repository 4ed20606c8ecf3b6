import {FacilityApi} from '@/core/requests/facility';
import {setter, type Action} from '@/core/store';

import {treeOf, withOwnId} from '../definition/lookup';
import type {ListedDefinition} from '../definition/types';
import {load} from '../load';

export const setScenarioList = setter('SET_SCENARIO_LIST');
export const setLastUpdate = setter('SET_SCENARIO_LASTUPDATE');
export const SetRefreshing = setter('SET_SCENARIO_REFRESH');
export const _setCurrentScenario = setter('SET_CURRENT_SCENARIO');

/** Loads the definitions that can be run: those with a tree. One that can't be read leaves the old list. */
export const getScenarios = () =>
  load<ListedDefinition[]>(FacilityApi.getScenarios, {
    loading: [SetRefreshing(true)],
    done: (items) => [
      setScenarioList(parseScenarioList(items)),
      setLastUpdate(Date.now()),
      SetRefreshing(false),
    ],
    failed: () => [SetRefreshing(false)],
  });

const parseScenarioList = (items: readonly ListedDefinition[]): ListedDefinition[] =>
  items.filter(({scenario}) => scenario).map((item) => ({...withOwnId(item), scenario: treeOf(item)}));

/**
 * Chooses a definition to run. The title of a screen also goes to the user slice, which looks there for a running code.
 * A definition must not get there.
 */
export const setCurrentScenario = (current: string | ListedDefinition): Action =>
  typeof current === 'object'
    ? {type: 'SET_CURRENT_DEFINITION', payload: current}
    : _setCurrentScenario(current);
