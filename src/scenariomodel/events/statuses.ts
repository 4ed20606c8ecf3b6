/** Tells the server that an event was ended, resumed or deleted here. Its record waits until the server agrees. */
import {logFailure} from '@/core/logger';
import {notifyAllScenarioUsers} from '@/core/push/operations';
import {reactivatedNews} from '@/core/push/texts';
import {isNotOwner, mayStillSucceed, OUTDATED, RequestQueue, type RequestResult} from '@/core/queue';
import {LocalNoticeScheduler} from '@/core/reminders';
import {ScenarioApi} from '@/core/requests/scenarios';
import {isOwnedBy} from '@/core/owner';
import {dispatch, getState, operations} from '@/core/runtime';
import type {Operation} from '@/core/store';
import {showDialog} from '@/platform/dialogs';

import {CareScenarioIds} from '../constants';
import {askedOnce} from '../scenario/underWay';
import {after, mayBeOutdated, type Status, type Untold} from '../scenario/record';
import {setStatus} from '../scenario/setters';
import type {Scenario} from '../types';
import {careIdToString} from '../utils';
import {updateEventLists} from './lists';
import {recordOf, setRecord, showInLists} from './records';

/** Changes the status of the open event. */
export function changeStatus(localId: string, status: Status, notify: boolean): Operation {
  return (dispatch, getState) => {
    dispatch(setStatus(status));
    const {scenario: event} = getState();
    const {own, unsent, ...known} = recordOf(getState(), localId) ?? after(undefined, {is: 'shown', event});
    const isUnsent = unsent && status !== 'deleted';
    const record = {...known, own: {...own, status}, unsent: isUnsent, untold: {status, notify}};
    dispatch(setRecord(localId, record));
    dispatch(showInLists(record));
    dispatch(updateEventLists());
    dispatch(tellStatus(localId));
  };
}

/** Does nothing if the server is being told already. */
export const tellStatus =
  (localId: string): Operation =>
  () =>
    void askedOnce(`status ${localId}`, () => tell(localId));

/** The user has taken up their own event again. A colleague may have taken it over since, and ended it. */
function mayReopen(localId: string): boolean {
  const record = recordOf(getState(), localId);
  const isOwn = record?.untold?.status === 'active' && isOwnedBy(record.own, getState().user.UserId);
  return isOwn && !record.phase && record.own.serverId > 0 && mayBeOutdated(record);
}

async function tell(localId: string): Promise<void> {
  if (mayReopen(localId)) await operations().askServer(RequestQueue.getServerIdFromKmap(localId));
  const untold = recordOf(getState(), localId)?.untold;
  if (!untold || mayReopen(localId)) return; // `askServer` goes on once there is an answer
  const {status} = untold;
  const request = ScenarioApi.setStatus(localId, status);
  // it must be created first
  request.isOutdated = () => !RequestQueue.getServerIdFromKmap(localId) || mayReopen(localId);
  const failure = await request.promise.then(
    () => undefined,
    (reason: RequestResult) => reason,
  );
  if (failure?.data === OUTDATED && (RequestQueue.isCreating(localId) || mayReopen(localId)))
    return tell(localId); // behind the creation, or the question
  if (failure) logFailure(`Could not make event ${localId} ${status}`, failure);
  if (failure && mayStillSucceed(failure)) return; // the next sign-in tells it

  const record = recordOf(getState(), localId);
  if (record?.untold !== untold) return tell(localId); // it has changed since
  // the user hears of it together with the entries that were refused
  if (failure && isNotOwner(failure) && status === 'complete')
    return void dispatch(setRecord(localId, {...record, untold: {...untold, isRefused: true}}));
  const known = failure ? {} : {status};
  const [own, base] = [{...record.own, ...known}, record.base && {...record.base, ...known}];
  const settled = status === 'deleted' ? undefined : {...record, own, base, untold: undefined};
  dispatch(setRecord(localId, settled));
  if (settled) dispatch(showInLists(settled));
  if (!failure) agreed(own, untold);
  else if (status !== 'complete') showDialog(...REFUSED[status]);
}

const REFUSED: Record<'deleted' | 'active', [title: string, text: string]> = {
  deleted: ['Failed to delete event', 'Could not delete event.'],
  active: ['Failed to Active Event', 'Could not reactivate event.'],
};

function agreed({patient_scenario_id: localId, typeId}: Scenario, {status, notify}: Untold): void {
  const isActive = status === 'active';
  if (!isActive) LocalNoticeScheduler.removeCancelScenarioNotices(RequestQueue.getServerIdFromKmap(localId));
  if (!notify) return;
  // the word for a code here differs from the one in lists and documents
  const word = typeId === CareScenarioIds.CODEBLUEID ? 'Code Blue' : careIdToString(typeId);
  const {title, message} = isActive
    ? reactivatedNews(word)
    : {title: `${word} Event Completed`, message: `${word} event is completed.`};
  dispatch(notifyAllScenarioUsers(title, message, isActive ? 'EVENT_REACTIVE' : 'EVENT_ARCHIVE', localId));
}
