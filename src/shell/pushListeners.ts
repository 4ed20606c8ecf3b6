/*
 * Wires the push messages of the platform to the store when the app starts. The launch message
 * passes through initialNotice, tokens through rememberToken, and both received and data messages
 * through receive to handleNotification. A message that is opened goes straight to
 * handleOpenNotification with its patient_scenario_id.
 */
import {setFCMToken} from '@/core/app/setters';
import {Logger} from '@/core/logger';
import {handleOpenNotification, setInitialNotice, setNoticeScenarioInfo} from '@/core/notices/operations';
import {initialNotice, NOTIFICATION_CHANNEL} from '@/core/push/helpers';
import {dispatch} from '@/core/runtime';
import {
  askPushPermission,
  launchMessage,
  onDataMessage,
  onPushOpened,
  onPushReceived,
  onPushToken,
  pushToken,
  type PushMessage,
} from '@/platform/push';
import {createNotificationChannel} from '@/platform/reminders';

import {handleNotification} from './reactions/push';

const ignored = () => undefined;

/** Runs once, when the app starts. Messages that arrive while the app is in the background wait for a tap. */
export function listenForPushMessages(): void {
  askPushPermission().catch(ignored);
  launchMessage()
    .then((message) => {
      initialNotice(
        message?.data,
        (notice) => dispatch(setNoticeScenarioInfo(notice)),
        (notice) => dispatch(setInitialNotice(notice)),
      );
    })
    .catch(ignored);
  createNotificationChannel(NOTIFICATION_CHANNEL).catch(ignored);

  // The listener comes before the request for the current token, so a token that changes in
  // between is still stored. The same token may be dispatched twice.
  onPushToken(rememberToken);
  pushToken().then(rememberToken).catch(ignored);

  onPushOpened(({data}) => dispatch(handleOpenNotification(data.patient_scenario_id)));
  onPushReceived(receive);
  onDataMessage(receive);
}

function rememberToken(token: string): void {
  // An empty token is dropped, so it can't overwrite one that the store has.
  if (token) dispatch(setFCMToken(token));
}

function receive(message: PushMessage): void {
  Logger.logDebug(`Push message: ${message.data.type}`);
  dispatch(handleNotification(message));
}
