/** A phone for tests: the whole state and all operations, without a screen. */
import {setCurrentScenario} from '@/account/user/setters';
import {Logger} from '@/core/logger';
import {RequestQueue} from '@/core/queue';
import {setRuntime} from '@/core/runtime';

import {ActionCreators, bindOperations} from './operations';
import {RouteTitles, type RouteKey, type SceneInputs} from './routes';
import {configureStore} from './store';

type Navigate = (route: RouteKey, inputs?: SceneInputs) => void;

/** The name of an operation in the merged table. */
export const nameOf = (creator: unknown): string =>
  Object.entries(ActionCreators).find(([, other]) => other === creator)?.[0] ?? 'none';

/**
 * Makes a new phone in place of the one from the test before: its store, waiting requests and key map are gone.
 * Requests go out once the test calls `RequestQueue.createQueue` with the address of its server.
 */
export function createAppStore(navigate: Navigate = () => undefined) {
  Logger.setLogLevel(0);
  RequestQueue.stop();
  RequestQueue.setKmap([]);
  const {store, persistor} = configureStore();
  persistor.stop();
  const operations = bindOperations(store.dispatch);
  let shown: RouteKey | undefined;
  setRuntime({
    store,
    operations,
    navigate(route, inputs) {
      shown = route;
      if (route !== 'LoadingView') store.dispatch(setCurrentScenario(RouteTitles[route]));
      navigate(route, inputs);
    },
    screen: () => shown && {key: shown, title: store.getState().user.CurrentScenario},
  });
  return {store, operations, getState: store.getState, dispatch: store.dispatch};
}
