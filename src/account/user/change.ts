/** Another person, or another hospital: the one place for each, whichever way leads there. */
import {beginWithOnly} from '@/core/belongings';
import {isRecord} from '@/core/fromOutside';
import {setUserNotification} from '@/core/notices/operations';
import {isOwnedBy} from '@/core/owner';
import {LocalNoticeScheduler} from '@/core/reminders';
import type {Operation} from '@/core/store';
import {forgetPatients} from '@/scenariomodel/emr/operations';
import {changeLists} from '@/scenariomodel/events/lists';
import type {EventListEntry} from '@/scenariomodel/events/state';
import {hospitalChanged} from '@/scenariomodel/scenario/hospital';

type Hospital = {entity_id?: number} | null | undefined;

/** 0 is none. */
const idOf = (hospital: Hospital): number => Number.parseInt(String(hospital?.entity_id), 10);

/** Anything else in its place says nothing of the hospital: the known one stays. */
export const isHospital = (answer: Hospital): boolean => isRecord(answer) && !Number.isNaN(idOf(answer));

export const isOtherHospital = (answer: Hospital, known: Hospital): boolean =>
  isHospital(answer) && idOf(answer) !== (idOf(known) || 0);

/**
 * Somebody else signs in. The events on this phone are kept apart with the next update of the lists: what is unsent
 * stays its owner's, and a code from before the sign-in goes on.
 */
export function changePerson(hospital: Hospital): Operation {
  return (dispatch, getState) => {
    const {Entity} = getState().user;
    const isColleague = idOf(hospital) > 0 && idOf(hospital) === idOf(Entity);
    LocalNoticeScheduler.clearAllNotifications();
    dispatch(setUserNotification([]));
    dispatch(forgetPatients());
    if (isColleague) dispatch(beginWithOnly('phone', 'event', 'hospital'));
    else dispatch(beginWithOnly('phone', 'event'));
    dispatch(hospitalChanged());
  };
}

/** The same person works somewhere else: colleagues' events stay there. */
export function changeHospital(): Operation {
  return (dispatch, getState) => {
    dispatch(beginWithOnly('phone', 'event', 'person', 'session'));
    const {user} = getState();
    const isOwn = (entry: EventListEntry) =>
      isOwnedBy(entry.scenario, user.UserId) || !entry.scenario.serverId;
    dispatch(changeLists((entries) => entries.filter(isOwn)));
    dispatch(hospitalChanged());
  };
}
