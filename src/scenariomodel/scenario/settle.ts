/** What a phone goes on with, once the server has said whose an event is and what it holds. */
import {tellOfEvent} from '@/core/eventNews';
import {isWriting, showsNoEvent} from '@/core/navigation';
import {isOwnedBy} from '@/core/owner';
import {operations} from '@/core/runtime';
import type {Operation, StoreState} from '@/core/store';
import {formatTime} from '@/core/time';
import type {DialogButton} from '@/platform/dialogs';
import {giveUpEvent, updateEventScenario} from '@/scenariomodel/events/lists';

import type {Scenario} from '../types';
import {careIdToString} from '../utils';
import {merge, type Before} from './merge';
import {entriesOnlyIn} from './joining';
import {listedEntry, pendingEntry} from './pending';
import type {ServerEvent} from './received';
import {sawServerCopy} from './agreement';
import {baseOf, withReplaced, workedFrom, worksFrom} from './serverCopy';
import {isTakingOver} from './takeover';

export interface News {
  title: string;
  message: string;
}

const TAKEN: News = {
  title: 'Event Ownership Changed',
  message: 'Someone has taken ownership of this event. Switching to read only view.',
};

/** "Sepsis patient in room 12" */
export function patientWords({typeId, patient}: Pick<Scenario, 'typeId' | 'patient'>): string {
  const room = patient?.room ? ` in room ${patient.room}` : '';
  return `${careIdToString(typeId)} patient${room}`;
}

/** " What you entered since 10:04 was not saved.", or nothing. */
export function unsavedText(before: Before, here: Scenario, there: Before): string {
  const unsaved = entriesOnlyIn(here.answers, [before.answers, there.answers]);
  const first = Math.min(...unsaved.map(({time}) => time));
  return unsaved.length ? ` What you entered since ${formatTime(first, 'HH:mm')} was not saved.` : '';
}

/** An event that its owner has ended is over on this phone, also before the server has heard of it. */
function withOwnStatus(event: Scenario, {events}: StoreState): Scenario {
  const unsent = events.unsentStatuses.find(({localId}) => localId === event.patient_scenario_id);
  return unsent ? {...event, status: unsent.status} : event;
}

/** The server takes nothing more from a user whom it shuts out of an event, and shows nothing more of it. */
export function tellShutOut(localId: string): Operation {
  return (dispatch, getState) => {
    const {scenario: open, user} = getState();
    const entry = pendingEntry(getState(), localId);
    if (entry && !isOwnedBy(entry.scenario, user.UserId)) return;
    const unsaved = entry ? unsavedText(baseOf(entry), entry.scenario, baseOf(entry)) : '';
    const words = patientWords(entry?.scenario ?? open);
    const news = {title: 'Event Removed', message: `You no longer have access to a ${words}.${unsaved}`};
    dispatch(giveUpEvent(localId));

    const isOpen = open.patient_scenario_id === localId && !showsNoEvent();
    if (isOpen && !isOwnedBy(open, user.UserId)) operations().leaveDeleted(open.serverId, news);
    else if (unsaved) tellOfEvent(news.title, news.message);
  };
}

/**
 * The user's unsent work joins the server's copy. Whoever is no longer the owner is told, and takes the server's
 * copy whole: it accepts nothing from them.
 */
export function settle({scenario: received}: ServerEvent, news?: News): Operation<Scenario> {
  return (dispatch, getState) => {
    const localId = received.patient_scenario_id;
    const here = ownWork(getState(), localId);
    if (here && isTakingOver(localId)) return here;

    sawServerCopy(localId);
    const isOwn = isOwnedBy(received, getState().user.UserId);
    const there = isOwn ? withOwnStatus(received, getState()) : received;
    if (here && isOwn) return dispatch(joinWith(there, here));
    if (here) tellTaken(there, here, getState(), news);
    dispatch(updateEventScenario(there, false, there));
    return there;
  };
}

/** The event as this phone has it, where it is the user's and may hold more than the server. */
function ownWork(state: StoreState, localId: string): Scenario | undefined {
  const {scenario: open, user} = state;
  const listed = listedEntry(state, localId);
  const entry = pendingEntry(state, localId) ?? (listed?.lastSeen && listed);
  const isOpen = open.patient_scenario_id === localId;
  // Whoever has handed the open event over may still have something unsent in it.
  return [isOpen ? open : undefined, entry?.scenario].find((copy) => copy && isOwnedBy(copy, user.UserId));
}

function joinWith(there: Scenario, here: Scenario): Operation<Scenario> {
  return (dispatch, getState) => {
    const localId = there.patient_scenario_id;
    const entry = pendingEntry(getState(), localId);
    const whole = withReplaced(listedEntry(getState(), localId), there);
    // Flags wait for the next answer before they go up: a phone without unsent answers may still have new ones.
    const base = entry ? baseOf(entry) : {...here, custom: workedFrom(localId).custom ?? {}};
    const merged = merge(base, here, whole);
    worksFrom(there);
    dispatch(updateEventScenario(merged, entry !== undefined || whole !== there, there));
    return merged;
  };
}

/** Nobody is called back to an event that isn't on display: without a message only what was lost matters. */
function tellTaken(there: Scenario, here: Scenario, state: StoreState, news?: News): void {
  const entry = pendingEntry(state, there.patient_scenario_id);
  const unsaved = entry ? unsavedText(baseOf(entry), here, there) : '';
  const textOf = ({message}: News) => (message + unsaved).trim();
  const told = news ?? (showsNoEvent() ? undefined : TAKEN);
  const offer: DialogButton[] = [
    {text: 'Go to Event', onPress: () => void operations().getScenario(there.serverId)},
    {text: 'Dismiss', style: 'cancel'},
  ];
  if (state.scenario === here && told)
    tellOfEvent(told.title, textOf(told), showsNoEvent() || isWriting() ? offer : undefined);
  else if (unsaved)
    tellOfEvent(TAKEN.title, `Someone has taken ownership of a ${patientWords(there)}.${unsaved}`);
}
