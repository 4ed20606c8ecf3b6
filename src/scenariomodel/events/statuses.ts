/**
 * Events that were completed, deleted or resumed here, until the server confirms it. They are kept apart from the
 * lists: a deleted event is in no list, and the server may have an event's entries without its new status.
 */
import {logFailure} from '@/core/logger';
import {notifyAllScenarioUsers} from '@/core/push/operations';
import {reactivatedNews} from '@/core/push/texts';
import {mayStillSucceed, OUTDATED, RequestQueue, type RequestResult} from '@/core/queue';
import {LocalNoticeScheduler} from '@/core/reminders';
import {ScenarioApi} from '@/core/requests/scenarios';
import {dispatch} from '@/core/runtime';
import {storeInTheEnd} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import type {Operation} from '@/core/store';

import {CareScenarioIds} from '../constants';
import {careIdToString} from '../utils';

export interface UnsentStatus {
  localId: string;
  status: 'active' | 'complete' | 'deleted';
  typeId: number;
  /**
   * The user who changed the status. It is 0 for a code that was started before sign-in: the next user who signs in
   * tells the server.
   */
  userId: number;
  /** Whether to tell the team once the server agrees. */
  notify: boolean;
}

const underWay = new Set<UnsentStatus>();

function keep(statuses: UnsentStatus[]): Operation {
  return (dispatch) => {
    void storeInTheEnd(StorageKeys.UNSENT_STATUSES, JSON.stringify(statuses));
    dispatch({type: 'SET_UNSENT_STATUSES', payload: statuses});
  };
}

/** Removes a status, unless a later one of the same event has already replaced it. */
const forget =
  (status: UnsentStatus): Operation =>
  (dispatch, getState) => {
    const {unsentStatuses} = getState().events;
    if (unsentStatuses.includes(status)) dispatch(keep(unsentStatuses.filter((other) => other !== status)));
  };

const cancelReminders = ({localId}: UnsentStatus) =>
  LocalNoticeScheduler.removeCancelScenarioNotices(RequestQueue.getServerIdFromKmap(localId));

/** The word for a code here differs from the one in lists and documents. */
const careWord = ({typeId}: UnsentStatus) =>
  typeId === CareScenarioIds.CODEBLUEID ? 'Code Blue' : careIdToString(typeId);

/** What happens once the server agrees. */
const CONFIRMED: Record<UnsentStatus['status'], (status: UnsentStatus) => void> = {
  deleted: cancelReminders,
  complete(status) {
    if (!status.notify) return;
    cancelReminders(status);
    const word = careWord(status);
    const [title, text] = [`${word} Event Completed`, `${word} event is completed.`];
    dispatch(notifyAllScenarioUsers(title, text, 'EVENT_ARCHIVE', status.localId));
  },
  active(status) {
    if (!status.notify) return;
    const {title, message} = reactivatedNews(careWord(status));
    dispatch(notifyAllScenarioUsers(title, message, 'EVENT_REACTIVE', status.localId));
  },
};

/** An event whose creation was given up has no status on the server. It must be created first. */
async function tellServer(news: UnsentStatus): Promise<void> {
  const {localId, status} = news;
  const request = ScenarioApi.setStatus(localId, status);
  request.isOutdated = () => !RequestQueue.getServerIdFromKmap(localId);
  try {
    await request.promise;
  } catch (failure) {
    const isTooEarly = (failure as RequestResult).data === OUTDATED && RequestQueue.isCreating(localId);
    if (!isTooEarly) throw failure;
    await tellServer(news); // waits behind the creation
  }
}

/**
 * Sends a status. The promise resolves once the server agrees, and rejects if the server refuses. Until then the status
 * survives a restart.
 */
export function sendStatus(status: UnsentStatus): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const others = getState().events.unsentStatuses.filter(({localId}) => localId !== status.localId);
    dispatch(keep([...others, status]));
    underWay.add(status);
    try {
      await tellServer(status);
      dispatch(forget(status));
      CONFIRMED[status.status](status);
    } catch (failure) {
      if (!mayStillSucceed(failure as RequestResult)) dispatch(forget(status));
      throw failure;
    } finally {
      underWay.delete(status);
    }
  };
}

/** Sends a status when nobody waits for the outcome. */
export const tellStatus =
  (status: UnsentStatus): Operation =>
  (dispatch) =>
    void dispatch(sendStatus(status)).catch((failure) =>
      logFailure(`Could not make event ${status.localId} ${status.status}`, failure),
    );

/** After a restart or a sign-in, sends this user's statuses again, except those on their way. */
export function repeatStatuses(): Operation {
  return (dispatch, getState) => {
    const {events, user} = getState();
    const own = events.unsentStatuses.filter(
      (status) => !underWay.has(status) && (!status.userId || status.userId === user.UserId),
    );
    const isKnown = ({localId}: UnsentStatus) =>
      RequestQueue.getServerIdFromKmap(localId) > 0 || RequestQueue.isCreating(localId);
    for (const status of own.filter((one) => !isKnown(one))) dispatch(forget(status)); // never reached the server
    for (const status of own.filter(isKnown)) dispatch(tellStatus({...status, userId: user.UserId}));
  };
}
