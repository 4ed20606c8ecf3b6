/** Another person, or another hospital: the one place for each, whichever way leads there. */
import {beginWithOnly} from '@/core/belongings';
import {setUserNotification} from '@/core/notices/operations';
import {LocalNoticeScheduler} from '@/core/reminders';
import type {Operation} from '@/core/store';
import {forgetPatients} from '@/scenariomodel/emr/operations';
import {setEventActive, setEventArchived} from '@/scenariomodel/events/lists';
import type {EventListEntry} from '@/scenariomodel/events/state';
import {belongsTo} from '@/scenariomodel/events/unsent';
import {hospitalChanged} from '@/scenariomodel/scenario/hospital';

type Hospital = {entity_id?: number} | null | undefined;

/** 0 is none. */
const idOf = (hospital: Hospital): number => Number(hospital?.entity_id) || 0;

/** An answer that doesn't say which hospital it is changes none. */
export const isOtherHospital = (answer: Hospital, known: Hospital): boolean =>
  answer?.entity_id != null && idOf(answer) !== idOf(known);

/**
 * Somebody else signs in. The events on this phone are kept apart with the next update of the lists: what is unsent
 * stays its owner's, and a code from before the sign-in goes on.
 */
export function changePerson(hospital: Hospital): Operation {
  return (dispatch, getState) => {
    const {Entity} = getState().user;
    const isColleague = idOf(hospital) !== 0 && !isOtherHospital(hospital, Entity);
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
    dispatch(beginWithOnly('phone', 'event', 'person'));
    const {user, events} = getState();
    const isOwn = (entry: EventListEntry) => belongsTo(entry, user.UserId) || !entry.scenario.serverId;
    dispatch(setEventActive(events.active.filter(isOwn)));
    dispatch(setEventArchived(events.archived.filter(isOwn)));
    dispatch(hospitalChanged());
  };
}
