/** Tells the server that an event was ended, resumed or deleted here. Its record waits until the server agrees. */
import {logFailure} from '@/core/logger';
import {notifyAllScenarioUsers} from '@/core/push/operations';
import {reactivatedNews} from '@/core/push/texts';
import {isNotOwner, mayStillSucceed, OUTDATED, RequestQueue, type RequestResult} from '@/core/queue';
import {LocalNoticeScheduler} from '@/core/reminders';
import {ScenarioApi} from '@/core/requests/scenarios';
import {isOwnedBy} from '@/core/owner';
import {dispatch, getState} from '@/core/runtime';
import type {Operation} from '@/core/store';
import {showDialog} from '@/platform/dialogs';

import {CareScenarioIds} from '../constants';
import {askedOnce} from '../scenario/underWay';
import {after, type Status, type Untold} from '../scenario/record';
import {setStatus} from '../scenario/setters';
import {joinFirst} from '../scenario/upload';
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

async function tell(localId: string): Promise<void> {
  const {untold, own: event} = recordOf(getState(), localId) ?? {};
  if (!untold) return;
  const {status} = untold;
  const request = ScenarioApi.setStatus(localId, status);
  const isReplaced = () => recordOf(getState(), localId)?.untold !== untold;
  request.isOutdated = () => !RequestQueue.getServerIdFromKmap(localId) || isReplaced(); // it must be created first
  // Before users take up their own event again: a colleague may have taken it over since, and ended it.
  if (status === 'active' && isOwnedBy(event!, getState().user.UserId))
    request.precheck = joinFirst(localId, isReplaced);
  const failure = await request.promise.then(
    () => undefined,
    (reason: RequestResult) => reason,
  );
  if (failure?.data === OUTDATED && (RequestQueue.isCreating(localId) || isReplaced())) return tell(localId); // behind the creation, or something else
  if (failure) logFailure(`Could not make event ${localId} ${status}`, failure);
  if (failure && mayStillSucceed(failure)) return; // the next sign-in tells it

  const record = recordOf(getState(), localId);
  if (record?.untold !== untold) return tell(localId); // it has changed since
  // whose it is now is being asked, and the user hears of it together with the entries that were refused
  if (failure && isNotOwner(failure) && status === 'complete') return;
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
