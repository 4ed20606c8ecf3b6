import {finishNow} from '@/core/afterFrame';
import {resetHistory} from '@/core/app/operations';
import {setLoggingEnabled, setUnsavedWarning} from '@/core/app/setters';
import {hasUnsavedEvents} from '@/core/app/unsaved';
import {forgetSession} from '@/core/belongings';
import {envVars} from '@/core/config';
import {closeSocket} from '@/core/live/connection';
import {cancelHandoff} from '@/core/live/handoff';
import {logFailure} from '@/core/logger';
import {dismissNotifications} from '@/core/push/helpers';
import {RequestQueue} from '@/core/queue';
import {navigate} from '@/core/runtime';
import {encryptedRemove} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import type {Operation} from '@/core/store';
import {forgetPatients} from '@/scenariomodel/emr/operations';
import {changeLists} from '@/scenariomodel/events/lists';
import {withRecords} from '@/scenariomodel/events/records';
import {clearEventState} from '@/scenariomodel/events/setters';

import {resetDatabase} from '../database/operations';
import {inBackground} from './inBackground';
import {endSession} from './leftSessions';
import {forgetPushAddress} from './pushAddress';
import {setUserLoggedIn} from './session';
import {setTouchIdLaunchAtLogin} from './setters';

/** Signs the user out and asks who is next. */
export function logout(tokenExpired = false): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const done = dispatch(signOut(tokenExpired));
    navigate(getState().app.ssoLogin ? 'SsoLogin' : 'NewLogin');
    await done;
  };
}

/**
 * Signs the user out, and leaves the screen as it is. The phone remembers the name for the next sign-in.
 * `tokenExpired`: what waits in the queue can't be sent any more, and the user knows.
 */
export function signOut(tokenExpired = false): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    finishNow();
    dispatch(setLoggingEnabled(!envVars.DISABLE_LOGGING));
    const {user, events} = getState();
    const token = RequestQueue.getToken();
    dispatch(setUnsavedWarning(hasUnsavedEvents(events)));
    dispatch(setUserLoggedIn(false));
    dispatch(forgetSession());
    dispatch(clearEventState());
    // What is still on its way stays its owner's until the server has it.
    dispatch(changeLists((_, isActive) => withRecords([], isActive, {events, user})));
    dismissNotifications(); // they name patients' rooms
    inBackground(encryptedRemove(StorageKeys.USER_TOKEN));

    dispatch(cancelHandoff());
    dispatch(closeSocket());
    RequestQueue.logout(tokenExpired);
    dispatch(setTouchIdLaunchAtLogin(false));
    dispatch(forgetPatients());
    dispatch(resetHistory());
    dispatch(forgetPushAddress());
    endSession(token);
    await dispatch(resetDatabase('ENTITY_QUESTIONS')).catch((error) =>
      logFailure('Could not clear the debrief sections', error),
    );
  };
}
