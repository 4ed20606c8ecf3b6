/** What may wait in the outbox, when it goes out, and what follows. */
import {envVars} from '@/core/config';
import {RequestQueue, type Queued} from '@/core/queue';
import {ScenarioApi} from '@/core/requests/scenarios';
import type {StoreState} from '@/core/store';

import {Questions, ScenarioKeys} from '../keys';
import {eventAt, Outcomes} from '../outcomes';
import {photoName, type PhotoRecord} from '../photos';
import {listedEntry, recordOf} from '../events/records';
import type {Before} from '../scenario/merge';
import {mayBeLacking, type EventRecord} from '../scenario/record';
import {isTpaOrdered} from '../strokeDrug';
import type {Scenario} from '../types';
import {answerOf, isTotalTimeEnded} from '../utils';

export type Outgoing =
  /** The picture of a heart attack's photo. Its record stands in the event already. */
  | {is: 'picture'; event: string; photo: string; taken?: string; sentAs?: string}
  /** A photo of a rhythm. Its record follows the picture. */
  | {is: 'rhythm'; event: string; photo: PhotoRecord & {imageNumber: number}}
  /** Tells the team, by push message. */
  | {is: 'alert'; event: string; title: string; body: string; type: string}
  /** Asks the support team. */
  | {is: 'help'};

/** Something has to happen first. */
export const LATER = 'later';
/** The same: somebody may have changed the event on another phone, and the server is to be asked. */
export const LOOK = 'look';
/** Nothing is left to do. */
export const DONE = 'done';
const NOW = 'now';

const MINUTE = 60_000;
/** A phone with a network sends a message by then. Otherwise the event may have changed hands meanwhile. */
const AT_ONCE = 3000;

function subjectOf(item: Outgoing): string | undefined {
  switch (item.is) {
    case 'picture':
      return `${item.event} ${item.photo}`;
    case 'rhythm':
      return `${item.event} ${item.photo.imageNumber}`;
    case 'alert':
      return `${item.event} ${item.type}`;
    case 'help':
      return undefined;
  }
}

/** The later one then takes the place of the other. */
export const saysSame = (one: Outgoing, other: Outgoing): boolean =>
  subjectOf(one) !== undefined && subjectOf(one) === subjectOf(other);

/** An event as this phone has it. */
export function eventHere(state: StoreState, localId: string): Scenario | undefined {
  const {scenario: open} = state;
  if (open.patient_scenario_id === localId) return open;
  return recordOf(state, localId)?.own ?? listedEntry(state, localId)?.scenario;
}

/** Whether somebody may have changed the event since the server's copy was seen. */
const mayBeOutdated = ({seenAt = 0}: Partial<EventRecord> = {}, since = 0): boolean =>
  seenAt < since || Math.abs(Date.now() - seenAt) >= MINUTE;

/** One of the above, or the place that a picture has now. */
export function stateOf(item: Outgoing & {since: number}, state: StoreState): string {
  if (item.is === 'help') return NOW;
  if (!RequestQueue.getServerIdFromKmap(item.event)) return LATER;
  if (item.is === 'alert' && Date.now() - item.since < AT_ONCE) return NOW;
  const record = recordOf(state, item.event);
  const event = eventHere(state, item.event);
  if (!event) return mayBeOutdated(record) ? LOOK : LATER; // it may be gone
  if (item.is === 'rhythm') return NOW;

  const place = item.is === 'picture' ? placeOf(item, event, state) : undefined;
  // Until all phones of its user agree on the event, its place may change.
  if (place && item.is === 'picture' && item.sentAs === place)
    return record && mayBeLacking(record) ? LATER : DONE;
  if (place) return record?.phase ? LATER : place;
  if (mayBeOutdated(record, item.since)) return LOOK;
  if (item.is === 'alert') return stillHolds(item.type, event) ? NOW : DONE;
  return DONE; // a colleague took the event over before the server had the photo: its user was told
}

type Picture = Extract<Outgoing, {is: 'picture'}>;

const photosIn = (event?: Before | null) =>
  (event?.answers?.[ScenarioKeys.CB_PHOTOS]?.photos ?? []) as (PhotoRecord | null)[];

/**
 * The number of a picture, how many photos came from elsewhere, and how often the event changed hands: another phone may
 * have sent a picture under the same number. Both pictures then go out once more. So does each as soon as the server has
 * its photo, because until then no other phone knew that the number was taken.
 */
function placeOf(item: Picture, event: Scenario, state: StoreState): string | undefined {
  const names = photosIn(event).map((photo) => (photo ? photoName(photo) : ''));
  const own = state.app.outbox.map((other) => (other.is === 'picture' ? other.photo : undefined));
  const others = names.filter((other) => !own.includes(other)).length;
  const place = `${names.indexOf(item.photo)} beside ${others} after ${event.transferHistory.length}`;
  return names.includes(item.photo) ? place + (isKnown(item, event, state) ? KNOWN : '') : undefined;
}

const KNOWN = ', known';

/** A picture that was taken anew elsewhere stays. Of an event without a record the server has everything. */
function isKnown(
  {event: localId, photo, taken, sentAs}: Picture,
  event: Scenario,
  state: StoreState,
): boolean {
  const record = recordOf(state, localId);
  const isIt = (one: PhotoRecord | null) => one && photoName(one) === photo && one.taken === taken;
  return sentAs?.endsWith(KNOWN) || photosIn(record ? record.base : event).some(isIt);
}

const CANDIDATES: readonly unknown[] = [
  Outcomes.PATIENT_IS_AN_IV_TPA_CANDIDATE_ID,
  Outcomes.CONSIDER_IV_TPA_ID,
];

/** Whether a message that comes late is still true. */
function stillHolds(type: string, event: Scenario): boolean {
  const {status, answers} = eventAt(event, new Date());
  const isRunning = status === 'active';
  if (type === 'EVENT_ARCHIVE') return !isRunning || isTotalTimeEnded(answers[Questions.TIME_PULSELESS]);
  if (type !== 'EVENT_ALERT') return isRunning;
  const isRuledOut = answerOf(answers, ScenarioKeys.STEP_ONE_OUTCOME) !== undefined;
  const decided = answerOf(answers, ScenarioKeys.STEP_FOUR_OUTCOME)?.id;
  return isRunning && !isRuledOut && CANDIDATES.includes(decided) && !isTpaOrdered(event);
}

export function send(item: Outgoing, content: string, state: string): Queued {
  switch (item.is) {
    case 'picture':
      return ScenarioApi.saveDocumentImage(item.event, content, parseInt(state, 10));
    case 'rhythm':
      return ScenarioApi.saveDocumentImage(item.event, content, item.photo.imageNumber);
    case 'alert':
      return ScenarioApi.notifyAllScenarioUsers(item.title, item.body, item.type, item.event);
    case 'help':
      return RequestQueue.add({
        method: 'POST',
        endPoint: '/user/feedback',
        payload: {message: content},
        bearer: envVars.FEEDBACK_TOKEN,
        lasting: true,
      });
  }
}
