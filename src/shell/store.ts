/*
 * Builds the app's one Redux store out of the slices and decides what happens around each action.
 * A dispatch passes through `inOneGo`, then `thunk`, which runs operations, and a plain action
 * goes on to `withEffects`, which lets the reducers work and then runs the side effects.
 * `configureStore` puts these layers together and hands the store to `persist`. Screens subscribe
 * through `forScreens`, which merges the changes of an operation into one look.
 */
import {
  applyMiddleware,
  combineReducers,
  legacy_createStore as createStore,
  type Middleware,
  type StoreEnhancer,
} from 'redux';
import {thunk} from 'redux-thunk';

import {reducer as indexedDB} from '@/account/database/state';
import {reducer as user} from '@/account/user/state';
import {reducer as app} from '@/core/app/state';
import {reducer as socket} from '@/core/live/state';
import {reducer as notice} from '@/core/notices/state';
import {keepSettings, withOnly, type Holder} from '@/core/belongings';
import type {ActionType, AppStore, Reducers, StoreState} from '@/core/store';
import {lookOnce, together} from '@/core/together';
import {reducer as emr} from '@/scenariomodel/emr/state';
import {reducer as events} from '@/scenariomodel/events/state';
import {reducer as teams} from '@/scenariomodel/teams/state';
import {closeOutdated} from '@/platform/dialogs';
import {reducer as heartAttackTimer} from '@/pathways/heartattack/state';
import {reducer as sepsisTimer} from '@/pathways/sepsis/state';
import {reducer as timer} from '@/pathways/stroke/state';
import {reducer as analytics} from '@/portal/analytics/state';
import {reducer as audit} from '@/portal/audit/state';
import {reducer as checklists} from '@/portal/checklists/state';
import {reducer as cseditor} from '@/portal/editor/state';
import {reducer as confirm} from '@/portal/emailconfirm/state';
import {reducer as reset} from '@/portal/passwordreset/state';
import {reducer as activecs} from '@/portal/runner/state';
import {reducer as portalscenario} from '@/portal/scenarios/state';
import {reducer as scenario} from '@/scenariomodel/scenario/state';

import {effects} from './effects';
import {persist, type Persistor} from './persistedCopy';

/** The slices, in the order in which they handle an action. */
const slices = combineReducers({
  events,
  user,
  timer,
  sepsisTimer,
  scenario,
  heartAttackTimer,
  checklists,
  analytics,
  audit,
  portalscenario,
  activecs,
  cseditor,
  app,
  notice,
  reset,
  teams,
  emr,
  confirm,
  socket,
  indexedDB,
} satisfies Reducers);

/**
 * Without a state, each reducer gives its starting value. `withOnly` receives this as the state to
 * begin from.
 */
const start = slices(undefined, {type: ''});

/**
 * `BEGIN_WITH_ONLY` bypasses the slices, because the new state depends on several of them at once.
 * It needs an existing state; without one the slices build it first.
 */
const rootReducer = (state: StoreState | undefined, action: {type: string; payload?: unknown}) =>
  state && action.type === 'BEGIN_WITH_ONLY'
    ? withOnly(action.payload as readonly Holder[], state, start)
    : slices(state, action);

/**
 * Wraps the innermost dispatch, so it meets plain actions only, after `thunk` has run the
 * functions.
 */
const withEffects: StoreEnhancer = (create) => (reducer, preloaded) => {
  const store = create(reducer, preloaded);
  const state = () => store.getState() as unknown as StoreState;
  const dispatch = (action: any) => {
    const before = state();
    store.dispatch(action);
    keepSettings(state().user, before.user);
    // Subscribers have already been told by now. The effect gets the state after and before the
    // action, so it can compare them. `hasOwn` keeps inherited names such as `toString` from being
    // taken for effects.
    if (Object.hasOwn(effects, action.type)) effects[action.type as ActionType]!(state(), before);
    closeOutdated();
    return action;
  };
  return {...store, dispatch};
};

/**
 * An operation that dispatches others enters here again, inside the outer call. An async one is
 * covered up to its first `await`.
 */
const inOneGo: Middleware = () => (next) => (given) => together(() => next(given));

/** The store for screens. It tells them of changes once for each operation, not after each step. */
export const forScreens = (store: AppStore): AppStore => ({
  ...store,
  // The wrapper is called after each action, but `lookOnce` always gets the same `look` and can
  // thus recognise it.
  subscribe: (look) => store.subscribe(() => lookOnce(look)),
});

/** `thunk` lets the store run operations as well as actions. */
export function configureStore(): {store: AppStore; persistor: Persistor} {
  // `inOneGo` must stand before `thunk`, or it would wrap the single steps and not the whole
  // operation.
  const store = applyMiddleware(inOneGo, thunk)(withEffects(createStore))(rootReducer) as unknown as AppStore;
  return {store, persistor: persist(store)};
}
