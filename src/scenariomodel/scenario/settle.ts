/** Decides how a phone goes on once the server has said who owns an event and what it contains. */
import {tellOfEvent} from '@/core/eventNews';
import {isWriting, showsNoEvent} from '@/core/navigation';
import {isOwnedBy} from '@/core/owner';
import {inRoom} from '@/core/push/texts';
import {getState, operations} from '@/core/runtime';
import type {Operation, StoreState} from '@/core/store';
import {formatTime, readTime} from '@/core/time';
import type {DialogButton} from '@/platform/dialogs';
import {giveUpEvent, hear} from '@/scenariomodel/events/lists';
import {amendRecord, recordOf, unsentRecord} from '@/scenariomodel/events/records';

import {CareScenarioIds} from '../constants';
import {sectionsOf} from '../document';
import type {Scenario} from '../types';
import {careIdToString} from '../utils';
import type {Before} from './merge';
import {entriesOnlyIn, isSame} from './joining';
import {withProtocol} from './protocol';
import type {ServerEvent} from './received';
import {acceptedCopy, sharedCopy} from './record';

export interface UserNews {
  title: string;
  message: string;
}

const TAKEN: UserNews = {
  title: 'Event Ownership Changed',
  message: 'Someone has taken ownership of this event. Switching to read only view.',
};

/** "Sepsis patient in room 12" */
export const patientWords = ({typeId, patient}: Pick<Scenario, 'typeId' | 'patient'>): string =>
  `${careIdToString(typeId)} patient${inRoom(patient?.room)}`;

/**
 * " What you entered since 10:04 was not saved:", then each entry on its own line, so that the user can tell the new
 * owner. What was taken back, and a patient who was changed, are named too.
 */
export function unsavedText(before: Before, here: Scenario, there: Before, fate = 'was not saved'): string {
  const entered = entriesOnlyIn(here.answers, [before.answers, there.answers]);
  const removed = entriesOnlyIn(before.answers, [here.answers]);
  const isRemoved = entriesOnlyIn(before.answers, [here.answers, there.answers]).length < removed.length;
  const patient = changedPatient(before, here, there);
  if (!entered.length && !isRemoved && !patient.length) return '';

  const own = linesOf(here);
  const [then, now] = [before, there].map(({answers = {}}) => linesOf({...here, answers})) as [
    Line[],
    Line[],
  ];
  const stands = (lines: Line[], {text}: Line) => lines.some((line) => line.text === text && !line.isStruck);
  const isMadeIn = (entries: typeof entered) => {
    const seconds = new Set(entries.map(({time}) => toSecond(time)));
    return ({second}: Line) => seconds.has(second);
  };
  const added = own
    .filter(isMadeIn(entered))
    .filter((line) => !line.isStruck && !stands(then, line) && !stands(now, line));
  const isStruckHere = ({text}: Line) => own.some((line) => line.text === text && line.isStruck);
  const isGone = isMadeIn(removed);
  const takenBack = then.filter(
    (line) =>
      stands(now, line) &&
      !stands(own, line) &&
      (isStruckHere(line) || (isGone(line) && !added.some(({title}) => title === line.title))),
  );
  const lines = [
    ...added.map(({text}) => text),
    ...takenBack.map(({text}) => `Taken back: ${text}`),
    ...patient,
  ];
  const since = entered.length
    ? ` since ${formatTime(Math.min(...entered.map(({time}) => time)), 'HH:mm')}`
    : '';
  return ` What you entered${since} ${fate}${lines.length ? `:\n${lines.join('\n')}` : '.'}`;
}

const toSecond = (time: number) => Math.floor(time / 1000);

interface Line {
  second: number;
  title: unknown;
  /** "10:04 Epinephrine: 1 mg" */
  text: string;
  isStruck: boolean;
}

function linesOf(event: Scenario): Line[] {
  const rows = sectionsOf(withProtocol(event, getState())).flatMap(({data}) => data);
  return rows.flatMap(({time, text, answer, deleted, photo}) => {
    const made = readTime(time)?.getTime();
    if (made === undefined) return [];
    const said = (photo ? ['Photo', text] : [text, answer]).filter(
      (part) => typeof part === 'string' || typeof part === 'number',
    );
    const line = `${formatTime(made, 'HH:mm')} ${said.join(': ').split('\n')[0]}`;
    return {second: toSecond(made), title: text, text: line, isStruck: Boolean(deleted)};
  });
}

/** "Patient: Joan Marsh, room 14", if that was changed here. */
function changedPatient(before: Before, here: Scenario, there: Before): string[] {
  const identityOf = ({initials, room, facility, patient}: Before) => [initials, room, facility, patient];
  const isSaved = [before, there].some((copy) => isSame(identityOf(copy), identityOf(here)));
  if (isSaved || !('room' in before)) return [];
  const {initials, room, patient} = here;
  const name = [patient?.first_name, patient?.last_name].filter(Boolean).join(' ') || initials;
  const place = patient?.room || room;
  return [`Patient: ${[name, place && `room ${place}`].filter(Boolean).join(', ') || 'none'}`];
}

/**
 * Tells a user who has lost access to an event. The server accepts nothing more from this user, and shows nothing more
 * of the event.
 */
export function tellShutOut(localId: string): Operation {
  return (dispatch, getState) => {
    const {scenario: open, user} = getState();
    const record = unsentRecord(getState(), localId);
    if (record && !isOwnedBy(record.own, user.UserId)) return;
    const unsaved = record ? unsavedText(acceptedCopy(record), record.own, {}) : '';
    const words = patientWords(record?.own ?? open);
    const news = {title: 'Event Removed', message: `You no longer have access to a ${words}.${unsaved}`};
    dispatch(giveUpEvent(localId));

    const isOpen = open.patient_scenario_id === localId && !showsNoEvent();
    if (isOpen && !isOwnedBy(open, user.UserId)) operations().leaveDeleted(open.serverId, news);
    else if (unsaved) tellOfEvent(news.title, news.message);
  };
}

/**
 * Joins the user's unsent work with the server's copy. A user who is no longer the owner is told, and gets the server's
 * copy unchanged: the server accepts nothing from them.
 */
export function settle({scenario: event}: ServerEvent, news?: UserNews): Operation<Scenario> {
  return (dispatch, getState) => {
    const localId = event.patient_scenario_id;
    const record = recordOf(getState(), localId);
    const here = ownWork(getState(), localId);
    if (here && record?.phase) return here;

    const {UserId} = getState().user;
    const isOwn = isOwnedBy(event, UserId);
    const at = Date.now();
    if (!isOwn) tellTaken(event, here, getState(), news);
    // whoever has taken it over decides whether it goes on
    if (!isOwn && record?.untold && record.untold.status !== 'deleted' && isOwnedBy(record.own, UserId))
      dispatch(amendRecord(localId, {untold: undefined}));
    dispatch(hear(localId, here && isOwn ? {is: 'read', event, here, at} : {is: 'shown', event, at}));
    if (here && isOwn) dispatch(concludeAnew(localId, [here, event]));
    return recordOf(getState(), localId)!.own;
  };
}

/** Its answers, and the flags that follow from them. How far the steps are is counted anew for each copy. */
const contentOf = ({answers, custom}: Scenario) => [
  answers,
  {...custom, completionCounts: undefined, buttonStates: undefined},
];

/** The answers of two copies may come to something that neither phone could know. */
function concludeAnew(localId: string, copies: readonly Scenario[]): Operation {
  return (dispatch, getState) => {
    const {own} = recordOf(getState(), localId)!;
    const isWhole = copies.some((copy) => isSame(contentOf(copy), contentOf(own)));
    if (isWhole || own.status !== 'active') return;
    const event = operations().concluded(own);
    if (event !== own) dispatch(hear(localId, {is: 'entered', event}));
  };
}

/** This phone's copy of the event, if the user owns it: another phone may have replaced it on the server. */
function ownWork(state: StoreState, localId: string): Scenario | undefined {
  const {scenario: open, user} = state;
  const record = recordOf(state, localId);
  const isOpen = open.patient_scenario_id === localId;
  // A user who has handed the open event over may still have unsent work in it.
  const copies = [isOpen ? open : undefined, record?.own];
  return copies.find((copy) => copy && isOwnedBy(copy, user.UserId));
}

/**
 * Tells a user that somebody else owns the event now. If the event isn't on the screen and there is no message, the
 * user is told only if something of theirs was lost.
 */
function tellTaken(there: Scenario, here: Scenario | undefined, state: StoreState, news?: UserNews): void {
  const unsaved = lostEntries(there, here, state) + lostEnd(there, state);
  const textOf = ({message}: UserNews) => (message + unsaved).trim();
  const told = news ?? (showsNoEvent() ? undefined : TAKEN);
  const offer: DialogButton[] = [
    {text: 'Go to Event', onPress: () => void operations().getScenario(there.serverId)},
    {text: 'Dismiss', style: 'cancel'},
  ];
  if (state.scenario === here && told)
    tellOfEvent(told.title, textOf(told), {buttons: showsNoEvent() || isWriting() ? offer : undefined});
  else if (unsaved)
    tellOfEvent(TAKEN.title, `Someone has taken ownership of a ${patientWords(there)}.${unsaved}`);
}

function lostEntries(there: Scenario, here: Scenario | undefined, state: StoreState): string {
  const record = recordOf(state, there.patient_scenario_id);
  // Another phone may have replaced what the server had accepted. But a new owner got all of it with the handover.
  const isReplaceable = record?.sent && there.uploads && !state.socket.isPriorOwner;
  if (!here || !record || !(record.unsent || isReplaceable)) return '';
  // a colleague who leads the code now may have heard of it live, before the server has it
  const fate = there.typeId === CareScenarioIds.CODEBLUEID ? 'may not have been saved' : undefined;
  return unsavedText(sharedCopy(record, there), here, there, fate);
}

const lostEnd = ({patient_scenario_id: localId, status}: Scenario, state: StoreState): string =>
  recordOf(state, localId)?.untold?.status === 'complete' && status === 'active'
    ? ' The event was not ended.'
    : '';
