/**
 * Handles an event that was deleted elsewhere while this phone still had unsent work in it. A code goes on with all
 * entries, and the server gets it as a new event. Any other event is over, and its user is told what was not saved.
 */
import {tellOfEvent} from '@/core/eventNews';
import {showsNoEvent} from '@/core/navigation';
import {isOwnedBy} from '@/core/owner';
import {RequestQueue} from '@/core/queue';
import {operations} from '@/core/runtime';
import type {Operation} from '@/core/store';
import {changeLists, giveUpEvent, updateEventScenario} from '@/scenariomodel/events/lists';
import {letGo, setRecord, unsentRecord} from '@/scenariomodel/events/records';

import {beforeEnd} from '../code/ending';
import {CareScenarioIds} from '../constants';
import {acceptedCopy, type EventRecord, type Untold} from './record';
import {setServerId} from './setters';
import {patientWords, unsavedText} from './settle';

const TITLE = 'Event Removed';

/** Lists what the user has entered. The end of a code that ended by itself, because nobody was there, isn't listed. */
const unsavedIn = (record: EventRecord): string =>
  unsavedText(acceptedCopy(record), beforeEnd(record.own), {});

/** Runs when the server has said that it has no such event. */
export function eventIsGone(localId: string): Operation {
  return (dispatch, getState) => {
    if (RequestQueue.isCreating(localId)) return; // it is already being created anew
    dispatch(letGo(localId)); // an event that is gone can't be taken over
    const record = unsentRecord(getState(), localId);
    const {scenario: open, user} = getState();
    const isCode = record?.own.typeId === CareScenarioIds.CODEBLUEID;
    const unsaved = record && isOwnedBy(record.own, user.UserId) ? unsavedIn(record) : '';
    if (record && isCode && unsaved) return dispatch(createAnew(record));

    dispatch(giveUpEvent(localId));
    if (!record || isCode) return;
    if (open.patient_scenario_id === localId && !showsNoEvent()) {
      const message = `This event was deleted on another phone.${unsaved}`;
      operations().leaveDeleted(open.serverId, {title: TITLE, message});
    } else if (unsaved) tellOfEvent(TITLE, `${eventOf(record)} was deleted on another phone.${unsaved}`);
  };
}

const eventOf = ({own}: EventRecord) => `The event of a ${patientWords(own)}`;

function createAnew(record: EventRecord): Operation {
  return (dispatch, getState) => {
    const own = {...record.own, serverId: 0};
    const {patient_scenario_id: localId} = own;
    RequestQueue.forgetServerKey(localId);
    const isOpen = getState().scenario.patient_scenario_id === localId;
    if (isOpen) dispatch(setServerId(0));
    // the server creates every event as an active one
    const untold: Untold = {status: 'complete', notify: false};
    const isOver = own.status === untold.status;
    dispatch(setRecord(localId, {own, base: null, unsent: true, ...(isOver && {untold})}));
    dispatch(updateEventScenario(own));
    // stores the lists without the old id: the next start would learn it from them
    dispatch(changeLists((entries) => entries));
    const event = isOpen && !showsNoEvent() ? 'This event' : eventOf(record);
    tellOfEvent(
      TITLE,
      `${event} was deleted on another phone. It goes on here as a new event, with all entries.`,
    );
    operations().syncLists(true);
  };
}
