/** What a push message makes the app do while it is open: one line for each type. */
import {codeOnDisplay} from '@/core/codeHere';
import {addUserNotification, cancelScenarioLocalNotifications} from '@/core/notices/operations';
import {readPushMessage, type CheckedMessage, type NotificationType} from '@/core/push/messages';
import {archivedNews} from '@/core/push/texts';
import {CareTypeIds} from '@/core/storageKeys';
import type {Operation, StoreState} from '@/core/store';
import {utcLongText} from '@/core/time';
import {removeUserAccessFromEvent, updateEventListStatus} from '@/scenariomodel/events/lists';
import {askServer, followEnd, leaveEvent, leaveOwnEvent} from '@/scenariomodel/scenario/owner';
import {getScenario, updateScenarioFromNotification} from '@/scenariomodel/scenario/refresh';

import {goTo, run, runSteps, tell, type Step, type StepButton} from './steps';

/** Titles of screens that show one event. */
const EVENT_SCREENS = ['Stroke', 'Sepsis', 'Document View', 'Invite', 'HeartAttack'];

/** A message, with the state of the phone when it arrives. */
interface Met {
  title: string;
  body: string;
  /** The event that the message is about, if it names one. */
  event: number | undefined;
  /** Whether this event is on the screen. */
  onScreen: boolean;
  /** Whether this event is open and belongs to this user, as far as the phone knows. */
  isOwn: boolean;
  /** Whether another event may be offered: somebody is signed in, and runs no code of their own. */
  mayInterrupt: boolean;
  /** How often this user has already been told that they were removed from the event, or that it was deleted. */
  removals: number;
  scenario: StoreState['scenario'];
  sceneTitle: string;
}

/** Gives the steps to take. Undefined means that the message is ignored and not listed. */
type Reaction = (met: Met) => Step[] | undefined;

/** Gives steps that need an event, or none if the message names no event. */
const withEvent = ({event}: Met, steps: (event: number) => Step[]) => (event ? steps(event) : []);

const refresh = (met: Met) => withEvent(met, (event) => [run(updateScenarioFromNotification, event)]);

/** Shows the message's text. A silent message has none. */
const told = ({title, body}: Met) => (title || body ? [tell(title, body)] : []);

/** The text for a change that the server must confirm first, because the event is the user's own. */
const news = ({title, body}: Met) => (title ? {title, message: body} : undefined);

function offered(met: Met): Step[] {
  if (!met.mayInterrupt || told(met).length === 0) return [];
  const go: StepButton[] = met.event ? [{text: 'Go to Event', then: [run(getScenario, met.event)]}] : [];
  const isStillOpenToUser = (state: StoreState) => removalsFrom(met.event, state) <= met.removals;
  return [tell(met.title, met.body, [...go, {text: 'Dismiss'}], isStillOpenToUser)];
}

const removalsFrom = (event: number | undefined, {notice}: StoreState): number =>
  notice.notifications.filter(
    ({_data: {type, patient_scenario_id: from} = {}}) =>
      (type === 'EVENT_REMOVE' || type === 'EVENT_DELETE') && Number(from) === event,
  ).length;

/** Asks the server who owns the event. The message may be late, and the event may belong to this user again. */
const askWhose = (met: Met, event: number) =>
  run(askServer, event, met.onScreen || met.mayInterrupt ? news(met) : undefined);

const forget = (event: number) => [run(cancelScenarioLocalNotifications, event), run(leaveEvent, event)];

const leave: Reaction = (met) => {
  if (met.isOwn)
    return withEvent(met, (event) => [run(leaveOwnEvent, event, met.onScreen ? news(met) : undefined)]);
  const shown = met.onScreen
    ? [...told(met), run(removeUserAccessFromEvent, met.scenario.patient_scenario_id), goTo('EventsMain')]
    : [];
  return [...shown, ...withEvent(met, forget)];
};

const nothing: Reaction = () => [];

const reactions: Record<NotificationType, Reaction> = {
  EVENT_ADD: (met) => [...offered(met), ...refresh(met)],
  EVENT_CHANGE: refresh,
  EVENT_REACTIVE: (met) =>
    withEvent(met, (event) => {
      const active = run(updateEventListStatus, event, 'active');
      const showsItsEnd =
        met.onScreen && met.sceneTitle === 'Document View' && met.scenario.status !== 'active';
      return showsItsEnd ? [...told(met), active, run(getScenario, event)] : [active, ...refresh(met)];
    }),
  EVENT_REMOVE: leave,
  EVENT_DELETE: leave,
  EVENT_ARCHIVE(met) {
    if (met.scenario.typeId === CareTypeIds.CODE_BLUE_CARE_TYPE_ID) return undefined;
    return withEvent(met, (event) => {
      const news = archivedNews(met.scenario.typeId);
      return [met.onScreen ? run(followEnd, event, news) : run(followEnd, event)];
    });
  },
  EVENT_TRANSFER(met) {
    if (met.event && met.isOwn) return [askWhose(met, met.event)];
    return met.onScreen ? told(met) : offered(met);
  },
  EVENT_TAKEN(met) {
    if (met.event && met.isOwn) return [askWhose(met, met.event), ...refresh(met)];
    const shown = met.onScreen
      ? withEvent(met, (taken) => [...told(met), run(getScenario, taken)])
      : offered(met);
    return [...shown, ...refresh(met)];
  },
  EVENT_ALERT: nothing,
  EVENT_ADD_TRANSFER: nothing,
  ANNOUNCEMENT: nothing,
  GETTING_STARTED: nothing,
  VERIFY_REMINDER: nothing,
  STATISTIC: nothing,
  NEW_ARTICLE: nothing,
  NEW_CASE_REVIEW: nothing,
  NEW_TUTORIAL: nothing,
  NEW_VIDEO: nothing,
  OTHER: nothing,
};

const isKnown = (type: string): type is NotificationType => Object.hasOwn(reactions, type);

/** All steps for a message, including its entry in the list of notifications. */
export function reactionToPush(message: CheckedMessage, state: StoreState, now: Date): Step[] {
  const {title, body, data} = message;
  const {type, patient_scenario_id: event} = data;
  if (type !== undefined && !isKnown(type)) return [];
  const steps = type ? reactions[type](meet(message, state)) : [];
  if (!steps) return [];
  if (type === 'EVENT_REACTIVE') return steps;

  const entry = {
    fire_date: utcLongText(now),
    title,
    body,
    patient_scenario_id: event,
    _data: {type, patient_scenario_id: event},
  };
  return [...steps, run(addUserNotification, entry)];
}

function meet({title = '', body = '', data}: CheckedMessage, state: StoreState): Met {
  const {scenario, user} = state;
  const event = data.patient_scenario_id;
  const sceneTitle = user.CurrentScenario;
  const code = codeOnDisplay(state);
  // While nobody is signed in, the event may still be open behind the lock.
  const isOpen = user.UserLoggedIn && event !== undefined && event === scenario.serverId;
  const onScreen = isOpen && (code === 'watching' || code === 'over' || EVENT_SCREENS.includes(sceneTitle));
  return {
    title,
    body,
    event,
    onScreen,
    isOwn: isOpen && Number(scenario.ownerId) === Number(user.UserId),
    mayInterrupt: user.UserLoggedIn && code !== 'leading',
    removals: removalsFrom(event, state),
    scenario,
    sceneTitle,
  };
}

const REMEMBERED = 50;
let seen: string[] = [];

/** Whether this message was handled before. The push service may deliver one twice. */
function isRepeated(id: string | undefined): boolean {
  if (!id) return false;
  if (seen.includes(id)) return true;
  seen = [...seen, id].slice(-REMEMBERED);
  return false;
}

/** Handles a push message or a reminder while the app is open. */
export function handleNotification(received: unknown): Operation {
  return (_dispatch, getState) => {
    const message = readPushMessage(received);
    if (!message || isRepeated(message.id)) return;
    runSteps(
      reactionToPush(message, getState(), new Date()),
      `Error in handleNotification: ${message.data.type}`,
    );
  };
}
