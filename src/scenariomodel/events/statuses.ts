/**
 * Events that were ended, deleted or taken up again, as long as the server has not confirmed it. They wait beside the
 * lists: a deleted event stands in none, and the server may have an event's entries without its new status.
 */
import {logFailure} from '@/core/logger';
import {notifyAllScenarioUsers} from '@/core/push/operations';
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
  /** 0 for a code that was started before sign-in: whoever signs in tells the server. */
  userId: number;
  /** The team is told once the server agrees. */
  notify: boolean;
}

const underWay = new Set<UnsentStatus>();

function keep(statuses: UnsentStatus[]): Operation {
  return (dispatch) => {
    void storeInTheEnd(StorageKeys.UNSENT_STATUSES, JSON.stringify(statuses));
    dispatch({type: 'SET_UNSENT_STATUSES', payload: statuses});
  };
}

/** A later status of the same event has taken its place already, or nothing waits any more. */
const forget =
  (status: UnsentStatus): Operation =>
  (dispatch, getState) => {
    const {unsentStatuses} = getState().events;
    if (unsentStatuses.includes(status)) dispatch(keep(unsentStatuses.filter((other) => other !== status)));
  };

const cancelReminders = ({localId}: UnsentStatus) =>
  LocalNoticeScheduler.removeCancelScenarioNotices(RequestQueue.getServerIdFromKmap(localId));

/** A code is called otherwise here than in lists and documents. */
const careWord = ({typeId}: UnsentStatus) =>
  typeId === CareScenarioIds.CODEBLUEID ? 'Code Blue' : careIdToString(typeId);

/** What follows once the server agrees. */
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
    const text = `This ${careWord(status)} event has been reactived. Switching to active view.`;
    dispatch(notifyAllScenarioUsers('Event Reactived', text, 'EVENT_REACTIVE', status.localId));
  },
};

/** An event whose creation was given up has no status on the server: it has to be created first. */
async function tellServer(news: UnsentStatus): Promise<void> {
  const {localId, status} = news;
  const request = ScenarioApi.setStatus(localId, status);
  request.isOutdated = () => !RequestQueue.getServerIdFromKmap(localId);
  try {
    await request.promise;
  } catch (failure) {
    const isTooEarly = (failure as RequestResult).data === OUTDATED && RequestQueue.isCreating(localId);
    if (!isTooEarly) throw failure;
    await tellServer(news); // behind the creation
  }
}

/** Fulfilled once the server agrees, and rejected when it refuses. Until then the status outlives a restart. */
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

/** The same where nobody waits for the outcome. */
export const tellStatus =
  (status: UnsentStatus): Operation =>
  (dispatch) =>
    void dispatch(sendStatus(status)).catch((failure) =>
      logFailure(`Could not make event ${status.localId} ${status.status}`, failure),
    );

/** After a restart or a sign-in: the user's own for which nobody asks at the moment. */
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
