/** Everything that runs once, after the app's code has loaded and before anything is drawn. */
import {setCBQuickLaunched, setTokenExpired} from '@/core/app/setters';
import {AppConfig, envVars} from '@/core/config';
import {keepBeating} from '@/core/eachSecond';
import {Logger} from '@/core/logger';
import {RequestQueue} from '@/core/queue';
import {dispatch, getState, setRuntime} from '@/core/runtime';
import {sealOldTexts, storeRemove} from '@/core/storage';
import type {AppStore} from '@/core/store';
import {onAppStateChange} from '@/platform/appState';
import {onBackButton} from '@/platform/backButton';
import {idleMoment} from '@/platform/idle';

import {handleAppStateChange, watchOverEvents} from './background';
import {checkStoredSignIn, loadStoredState} from './boot/loader';
import {enterRoute} from './entryHooks';
import {firstScene} from './firstScene';
import {createLock} from './lock';
import {createNavigator, type Navigator} from './navigator';
import {bindOperations, type BoundOperations} from './operations';
import {listenForPushMessages} from './pushListeners';
import {RouteTitles} from './routes';
import {watchOverScreen} from './screenAwake';
import {configureStore} from './store';
import {followOtherTabs} from './tabs';
import {trackMove} from './tracking';

/** Makes the store, the operations and the navigator available to all floors. */
export function connect(store: AppStore): Navigator {
  const lock = createLock(store, () => dispatch(setCBQuickLaunched(false)));
  const navigator = createNavigator({allows: lock.allows, onMove: trackMove, onEntry: enterRoute});
  let operations: BoundOperations | undefined;
  setRuntime({
    store,
    /** The table is built at the first call, because the sign-in doesn't need it. */
    get operations() {
      return (operations ??= bindOperations(store.dispatch));
    },
    navigate: navigator.go,
    screen: () => {
      const shown = navigator.current();
      return shown && {key: shown.key, title: RouteTitles[shown.key]};
    },
  });
  return navigator;
}

export function start(): {store: AppStore; navigator: Navigator} {
  switchLogging(envVars.DISABLE_LOGGING);
  const {store, persistor} = configureStore();
  const navigator = connect(store);
  RequestQueue.createQueue(envVars.API, true);
  RequestQueue.setTokenExpired((expired) => void dispatch(setTokenExpired(expired)));
  persistor.purge().catch(ignored);
  forgetTimerStrip().catch(ignored);

  store.subscribe(keepBeating);
  onAppStateChange(handleAppStateChange);
  watchOverEvents();
  followOtherTabs(store);
  watchOverScreen(store);
  onBackButton(() => true); // the back button leaves no screen
  listenForPushMessages();
  loadStoredState()
    .then(() => navigator.start(firstScene(getState().app)))
    .then(() => void checkStoredSignIn())
    .then(idleMoment)
    .then(sealOldTexts)
    .catch(ignored);
  return {store, navigator};
}

const ignored = () => undefined;

async function forgetTimerStrip(): Promise<void> {
  const {lastTimeUpdated, secondsElapsed} = AppConfig.TimerStripStorage;
  await storeRemove(lastTimeUpdated);
  await storeRemove(secondsElapsed);
}

/** A release prints nothing, because the log may name patients. */
function switchLogging(disabled: boolean): void {
  /* eslint-disable no-console -- the one place that switches it */
  console.log(disabled ? 'disabling logging' : 'enabling logging');
  if (disabled) {
    for (const print of ['log', 'info', 'debug', 'warn', 'error'] as const) console[print] = () => undefined;
  }
  /* eslint-enable no-console */
  Logger.setLoggingEnabled(!disabled);
  Logger.setLogLevel(disabled ? 0 : 2);
}
