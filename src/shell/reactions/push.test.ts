/*
 * Checks how push messages turn into steps, mostly without a store. A message goes through
 * readPushMessage and reactionToPush against a hand-built phone state, and the resulting steps are
 * compared, in order, as short texts. A table covers the known types, and separate tests cover
 * watchers, a running code, the lock and silent or unknown messages. The last group sends messages
 * through handleNotification in a real store, because dialogs, repeated deliveries and the closing
 * of an event show only when the steps run.
 */
import {startUserState} from '@/account/user/state';
import {NotificationTypes, readPushMessage, type NotificationType} from '@/core/push/messages';
import type {StoreState} from '@/core/store';
import {navigate} from '@/core/runtime';
import {closeDialog, openDialogs, type Question} from '@/platform/dialogs';
import * as refresh from '@/scenariomodel/scenario/refresh';
import {startScenario} from '@/scenariomodel/scenario/state';

import {createAppStore, nameOf} from '../testing';
import {reactionToPush} from './push';

/**
 * Ends up only in the list entry's fire_date, which the short texts leave out, so no expectation
 * depends on it.
 */
const now = new Date('2024-03-05T16:00:00Z');
const ME = 7;

interface Situation {
  title?: string;
  signedIn?: boolean;
  scenario?: Partial<StoreState['scenario']>;
}

/**
 * Holds just these slices, hence the cast: a reaction that reads another one needs it added here.
 * With no notifications, the count of earlier removals is 0.
 */
const phone = ({title = '', signedIn = true, scenario}: Situation = {}) =>
  ({
    user: {...startUserState, UserId: ME, UserLoggedIn: signedIn, CurrentScenario: title},
    scenario: {...startScenario, ...scenario},
    notice: {notifications: []},
    app: {disableActiveTab: false},
  }) as unknown as StoreState;

/**
 * A message's event is matched against serverId, while patient_scenario_id is the id that
 * removeUserAccessFromEvent gets. With ME as owner the event counts as the user's own; tests about
 * watchers set owner 8.
 */
const sepsis42 = {patient_scenario_id: 'local', serverId: 42, typeId: 1, ownerId: ME};
const code42 = {...sepsis42, typeId: 3};

/** The steps as short texts: operations with their inputs, routes, and dialogs with their buttons. */
function steps(type: string | undefined, situation?: Situation, event: unknown = '42', texts = ['T', 'B']) {
  const [title, body] = texts;
  const message = readPushMessage({title, body, data: {type, patient_scenario_id: event}})!;
  return reactionToPush(message, phone(situation), now).map((step) => {
    if ('goTo' in step) return `go ${step.goTo}`;
    if ('tell' in step) return `tell ${step.tell}: ${step.buttons.map(({text}) => text).join(', ')}`;
    // Drops objects, such as the list entry and the news for the server check. So "followEnd 42"
    // reads the same with and without a text to show.
    const given = step.given.filter((value) => typeof value === 'number' || typeof value === 'string');
    return [nameOf(step.run), ...given].join(' ');
  });
}

const LIST = 'addUserNotification';
const OFFER = 'tell T: Go to Event, Dismiss';
const REFRESH = 'updateScenarioFromNotification 42';
const FORGET = ['cancelScenarioLocalNotifications 42', 'leaveEvent 42'];

/** Tries each type with no event open, with the message's event on the screen, and with no event named. */
const onScreen: Situation = {title: 'Sepsis', scenario: sepsis42};
/**
 * The Record type makes the compiler demand a row for each new type. In the middle column the
 * event belongs to the user, so EVENT_REMOVE gives leaveOwnEvent there, but the steps of FORGET
 * elsewhere.
 */
const expected: Record<NotificationType, [elsewhere: string[], shown: string[], unnamed: string[]]> = {
  EVENT_ADD: [
    [OFFER, REFRESH, LIST],
    [OFFER, REFRESH, LIST],
    ['tell T: Dismiss', LIST],
  ],
  EVENT_CHANGE: [[REFRESH, LIST], [REFRESH, LIST], [LIST]],
  EVENT_REACTIVE: [
    ['updateEventListStatus 42 active', REFRESH],
    ['updateEventListStatus 42 active', REFRESH],
    [],
  ],
  EVENT_REMOVE: [[...FORGET, LIST], ['leaveOwnEvent 42', LIST], [LIST]],
  EVENT_DELETE: [[...FORGET, LIST], ['leaveOwnEvent 42', LIST], [LIST]],
  EVENT_ARCHIVE: [['followEnd 42', LIST], ['followEnd 42', LIST], [LIST]],
  EVENT_TRANSFER: [
    [OFFER, LIST],
    ['askServer 42', LIST],
    ['tell T: Dismiss', LIST],
  ],
  EVENT_TAKEN: [
    [OFFER, REFRESH, LIST],
    ['askServer 42', REFRESH, LIST],
    ['tell T: Dismiss', LIST],
  ],
  EVENT_ALERT: [[LIST], [LIST], [LIST]],
  EVENT_ADD_TRANSFER: [[LIST], [LIST], [LIST]],
  ANNOUNCEMENT: [[LIST], [LIST], [LIST]],
  GETTING_STARTED: [[LIST], [LIST], [LIST]],
  VERIFY_REMINDER: [[LIST], [LIST], [LIST]],
  STATISTIC: [[LIST], [LIST], [LIST]],
  NEW_ARTICLE: [[LIST], [LIST], [LIST]],
  NEW_CASE_REVIEW: [[LIST], [LIST], [LIST]],
  NEW_TUTORIAL: [[LIST], [LIST], [LIST]],
  NEW_VIDEO: [[LIST], [LIST], [LIST]],
  OTHER: [[LIST], [LIST], [LIST]],
};

test.each(Object.keys(NotificationTypes) as NotificationType[])('%s', (type) => {
  const [elsewhere, shown, unnamed] = expected[type];
  expect(steps(type)).toEqual(elsewhere);
  expect(steps(type, onScreen)).toEqual(shown);
  // Events that the server doesn't know yet have the id 0. An empty id must not match them.
  for (const event of ['', null, '0', '4.2', 'x']) {
    // If '0' were taken as event 0, it would equal serverId 0 and count as on the screen.
    // EVENT_TRANSFER would then give "tell T: OK" instead of the expected "tell T: Dismiss".
    expect(steps(type, {title: 'Sepsis', scenario: {...sepsis42, serverId: 0}}, event)).toEqual(unnamed);
  }
});

test.each(['EVENT_REMOVE', 'EVENT_DELETE'])('%s takes whoever watches out of the event at once', (type) => {
  expect(steps(type, {title: 'Sepsis', scenario: {...sepsis42, ownerId: 8}})).toEqual([
    'tell T: OK',
    'removeUserAccessFromEvent local',
    'go EventsMain',
    ...FORGET,
    LIST,
  ]);
});

test('a document on display is opened again when its event becomes active', () => {
  // EVENT_REACTIVE is the one known type that never gets a list entry. On other screens the event
  // is refreshed quietly, as the table shows for 'Sepsis'.
  expect(steps('EVENT_REACTIVE', {title: 'Document View', scenario: sepsis42})).toEqual([
    'tell T: OK',
    'updateEventListStatus 42 active',
    'getScenario 42',
  ]);
});

describe('during a code', () => {
  const others = ['EVENT_ADD', 'EVENT_TRANSFER', 'EVENT_TAKEN'] as const;
  const total = {steps: [{text: '', questions: [0, 1, 2, 103].map((id) => ({id, name: '', type: ''}))}]};
  // Here codeOnDisplay has to answer 'leading', which turns mayInterrupt off. The cases below each
  // change something that ends this state.
  const mine = {title: 'Code Blue', scenario: {...code42, ...total}};

  test('nobody is offered another event, but it is brought up to date', () => {
    const seen = others.map((type) => steps(type, mine, 43));
    // Event 43 isn't the open event 42, so nothing is asked of the server. EVENT_TRANSFER has no
    // refresh of its own, which leaves just the list entry.
    expect(seen).toEqual([
      ['updateScenarioFromNotification 43', LIST],
      [LIST],
      ['updateScenarioFromNotification 43', LIST],
    ]);
  });

  test.each([
    ['who only watches', {...code42, ownerId: 8}],
    ['whose code has ended', {...code42, ...total, answers: {103: {end: '2024-03-05T15:00:00Z'}}}],
    ['who has finished it', {...code42, ...total, custom: {CB_MODE: 4}}],
  ])('a user %s is offered it', (_who, scenario) => {
    for (const type of others) {
      // Compares the first step only, since what follows the offer differs: EVENT_TRANSFER has no
      // refresh.
      expect(steps(type, {title: 'Code Blue', scenario}, 43)[0]).toBe(OFFER);
    }
  });

  test.each(['', 'Settings'])('who has left it for "%s" is offered others, and not called back', (title) => {
    const left = {...mine, title};
    for (const type of others) expect(steps(type, left, 43)[0]).toBe(OFFER);
    // The code is off the screen but still open and owned by user 7, so the message leads to
    // askServer rather than an offer.
    expect(steps('EVENT_TAKEN', left)).toEqual(['askServer 42', REFRESH, LIST]);
    const watched = {...left, scenario: {...mine.scenario, ownerId: 8}};
    // A watcher who is on another screen gets neither a dialog nor a change of route; the event is
    // just forgotten.
    expect(steps('EVENT_DELETE', watched)).toEqual([...FORGET, LIST]);
  });

  test('a user who runs it hears that somebody has taken it, once the server says so', () => {
    expect(steps('EVENT_TAKEN', mine)).toEqual(['askServer 42', REFRESH, LIST]);
  });

  test('the archiving of an event waits', () => {
    // The reaction returns undefined, not an empty list, and that also keeps the message out of
    // the notifications. What counts is the type of the open event, not that of event 43.
    expect(steps('EVENT_ARCHIVE', mine, 43)).toEqual([]);
  });
});

test('behind the lock no event opens and nothing is told', () => {
  // Title and event would put this on the screen if somebody were signed in. Steps without a
  // dialog or route, such as the list entry, may still come.
  const locked = {title: 'Document View', signedIn: false, scenario: {...code42, ownerId: 8}};
  const told = Object.keys(NotificationTypes).flatMap((type) => steps(type, locked));
  expect(told.filter((step) => /^(tell|go|getScenario)/.test(step))).toEqual([]);
});

test('silent messages act without a word, unknown ones not at all, and those without a type are listed', () => {
  const watched = {title: 'Sepsis', scenario: {...sepsis42, ownerId: 8}};
  expect(steps('EVENT_TAKEN', watched)).toEqual(['tell T: OK', 'getScenario 42', REFRESH, LIST]);
  // Without title and body no dialog is made, yet the event is loaded again. The id is a number
  // here, which must work like the text '42'.
  expect(steps('EVENT_TAKEN', watched, 42, [])).toEqual(['getScenario 42', REFRESH, LIST]);
  // Every object inherits a 'constructor', so a lookup that didn't check for own keys would find a
  // reaction for this type.
  expect(steps('constructor')).toEqual([]);
  expect(steps('SOMETHING_NEW')).toEqual([]);
  expect(steps(undefined)).toEqual([LIST]);
});

test('a message about no event keeps its type', () => {
  const message = {title: 'T', body: 'B', data: {type: 'NEW_VIDEO'}};
  // The short texts couldn't show a lost type: NEW_VIDEO and a message without a type both give
  // just the list entry.
  expect(readPushMessage(message)?.data.type).toBe('NEW_VIDEO');
});

describe('on a phone', () => {
  const told = () => openDialogs().map(({title}) => title);
  // Dialogs are kept outside the store, so a new store doesn't remove those of the previous test.
  afterEach(() => openDialogs().forEach((dialog) => closeDialog(dialog)));

  test('an event that is offered opens at a press', () => {
    // Has to come before the message is handled, because the button's step takes hold of
    // getScenario when the offer is made.
    const open = jest.spyOn(refresh, 'getScenario').mockReturnValue(async () => undefined);
    const {operations} = createAppStore();
    operations.setUserLoggedIn(true);
    const data = {type: 'EVENT_ADD', patient_scenario_id: '43'};
    operations.handleNotification({title: 'T', body: 'B', data});
    const {buttons} = openDialogs()[0] as Question;
    buttons.find(({text}) => text === 'Go to Event')!.onPress!();
    expect(open.mock.calls).toEqual([[43]]);
    open.mockRestore();
  });

  test('an invitation goes when the user is removed from that event; one that comes after that stays', () => {
    const {operations} = createAppStore();
    operations.setUserLoggedIn(true);
    // The messages carry no id, so the second invitation to event 43 isn't dropped as a repeat.
    const receive = (type: string, event: string) =>
      operations.handleNotification({
        title: `${type} ${event}`,
        body: 'B',
        data: {type, patient_scenario_id: event},
      });
    receive('EVENT_ADD', '43');
    receive('EVENT_REMOVE', '44');
    expect(told()).toEqual(['EVENT_ADD 43']);
    receive('EVENT_REMOVE', '43');
    expect(told()).toEqual([]);
    receive('EVENT_ADD', '43');
    // The first offer was made at 0 removals and closed when the count for event 43 reached 1.
    // This one starts at 1, and 1 <= 1 keeps it open.
    expect(told()).toEqual(['EVENT_ADD 43']);
  });

  test('an event from which a watcher was removed is closed, so nothing reminds of it any more', () => {
    const {operations, getState, dispatch} = createAppStore();
    operations.setUserInfo(7, 'Ann', 'Lee', '', 'RN');
    operations.setUserLoggedIn(true);
    // Owner 8 makes user 7 a watcher; with owner 7 the message would lead to leaveOwnEvent
    // instead.
    const scenario = {...getState().scenario, ...sepsis42, ownerId: 8};
    dispatch({type: 'SET_SCENARIO', payload: scenario});
    navigate('DocumentView');
    const data = {type: 'EVENT_REMOVE', patient_scenario_id: '42'};
    operations.handleNotification({title: 'T', body: 'B', data});
    expect(getState().scenario.serverId).toBe(0);
  });

  test('a message that the push service delivers twice counts once', () => {
    const {operations, getState} = createAppStore();
    const message = (id: string) => ({id, title: 'T', body: 'B', data: {type: 'OTHER'}});
    // The last '1' is dropped although '2' came between, as many ids are remembered, not just the
    // latest. They outlive the store, so another test in this file that reuses one would see its
    // message ignored.
    ['1', '1', '2', '1'].forEach((id) => operations.handleNotification(message(id)));
    operations.handleNotification('no message');
    expect(getState().notice.notifications).toHaveLength(2);
  });
});
