/*
 * Checks which steps the app takes when a live message arrives, without running them. Each case is
 * written as JSON, read by `readMessage` and given to `reactionTo` with a made-up state; `steps`
 * builds that state from a `Situation` and turns the resulting steps into short texts. The first
 * table expects certain steps in a certain order, the second none, and the third only a question
 * to the server about the owner. The last test expects malformed texts to be refused before any
 * reaction.
 */
import {startUserState} from '@/account/user/state';
import {readMessage} from '@/core/live/messages';
import {socketTypes, startSocketState, type SocketState} from '@/core/live/state';
import type {StoreState} from '@/core/store';
import {startScenario} from '@/scenariomodel/scenario/state';

import {nameOf} from '../testing';
import {reactionTo} from './live';

/**
 * User 7 holds this phone. The tables also use 10, a user who has neither asked for the event nor
 * owns it.
 */
const ME = 7;
const OWNER = 8;
const OTHER = 9;

/**
 * Whatever is left out gets the default in `steps`: event 42, owned by user 8, with this phone
 * signed in and both features allowed.
 */
interface Situation {
  socket?: Partial<SocketState>;
  ownerId?: number;
  serverId?: number;
  features?: string[];
  signedIn?: boolean;
  /** As an owner who has not resumed the code. */
  isReading?: boolean;
}

/**
 * Empty, because the defaults already describe somebody who follows another user's event.
 */
const watching: Situation = {};
const asking: Situation = {socket: {handoffInitiated: true, handoffAskedOf: OWNER}};
/**
 * Both others have asked and 8 has been accepted. `HANDOFF_COMPLETE` from 8 therefore hands the
 * event over and tells 9, while the same message from 9 only leads to `checkOwner`.
 */
const owning: Situation = {
  ownerId: ME,
  socket: {socketType: socketTypes.OWNER, handoffRequesters: [OWNER, OTHER], handoffAcceptedFor: OWNER},
};

/**
 * `data` is itself a JSON text inside the message, so it is encoded twice by the time
 * `readMessage` gets it.
 */
const event = {data: JSON.stringify({answers: {}, custom: {}, ownerId: OWNER, serverId: 42})};

/** The steps that a message about event 42 leads to, as short texts. */
function steps(
  message: object,
  {socket, ownerId = OWNER, serverId = 42, features, signedIn = true, isReading = false}: Situation,
) {
  // The cast hides that only four parts of the state are present. A reaction that reads another
  // part finds undefined here and needs it added.
  const state = {
    app: {disableActiveTab: isReading},
    socket: {...startSocketState, ...socket},
    scenario: {...startScenario, patient_scenario_id: 'local', serverId, ownerId, typeId: 3},
    user: {
      ...startUserState,
      UserId: ME,
      UserLoggedIn: signedIn,
      FeatureAccess: features ?? ['RealTimeDocument', 'Handoff'],
    },
  } as StoreState;
  // The message comes after the default id and may replace it, as the case with event 43 does. The
  // id is that of the server: the open event has 42 as its `serverId`, but `local` as its own id.
  const text = JSON.stringify({patient_scenario_id: 42, ...message});
  return reactionTo(readMessage(text), state).map((step) => {
    if ('goTo' in step) return `go ${step.goTo}`;
    if ('tell' in step) {
      // Asks whether the notice would still have a point if no event were open. Only a plain
      // `false` adds the words; a step without `hasPoint` gives undefined and is told in any case.
      const closesWithEvent = step.hasPoint?.({...state, scenario: startScenario}) === false;
      return `tell ${step.tell}${closesWithEvent ? ' while the event is open' : ''}`;
    }
    // Only the first argument is shown. A change in a later one goes unnoticed by these tables.
    const [given] = step.given as any[];
    const name = nameOf(step.run);
    if (name.startsWith('send') && given.type) return `send ${given.type} to ${given.to}`;
    // An object is left out and its step appears by name alone, as `followOwner`. Plain values are
    // added, as in `setHandoffAcceptedFor 0`, and `trim` removes the space that a missing argument
    // leaves.
    return typeof given === 'object' ? name : [name, given].join(' ').trim();
  });
}

/**
 * The two steps that close a request, expected both after an acceptance and at the end of the
 * code.
 */
const requestOver = ['setHandoffRequesters', 'setHandoffInitiated false'];

// The order of the steps counts as well, since whole lists are compared. For joining users, the
// ids in the message are set against `socketUsers`: from [7] to [7, 8] somebody is new and
// `showFollowers` follows, while from [7, 8, 9] to [7, 8] nobody is.
test.each<[string, object, Situation, string[]]>([
  ["the owner's update is shown", {type: 'EVENT_UPDATE', from: OWNER, ...event}, watching, ['followOwner']],
  ['not without the feature', {type: 'EVENT_UPDATE', from: OWNER, ...event}, {features: []}, []],
  ['a request is listed', {type: 'REQUEST_HANDOFF', from: OTHER, to: ME}, owning, ['addHandoffRequester 9']],
  [
    'an accepted user who asks again has not heard of it, but may',
    {type: 'REQUEST_HANDOFF', from: OWNER, to: ME},
    owning,
    ['setHandoffAskedAgain true', 'addHandoffRequester 8'],
  ],
  [
    'a request is withdrawn',
    {type: 'CANCEL_HANDOFF', from: OTHER, to: ME},
    owning,
    ['setHandoffInitiated false', 'removeHandoffRequester 9'],
  ],
  [
    'an accepted user takes over, and the others are told',
    {type: 'HANDOFF_COMPLETE', from: OWNER, to: ME},
    owning,
    [
      'setIsPriorOwner true',
      'finishHandoff 8',
      'send CANCEL_HANDOFF to 9',
      'setSocketType 1',
      'setHandoffInitiated false',
      'setHandoffRequesters',
      'setHandoffAcceptedFor 0',
      'setOwnerId 8',
      'loadScenario',
    ],
  ],
  [
    'the request is accepted',
    {type: 'ACCEPT_HANDOFF', from: OWNER, to: ME, ...event},
    asking,
    [
      'tell Handoff Accepted',
      'followOwner',
      'claimOpenEvent',
      'setSocketType 0',
      ...requestOver,
      'completeHandoff',
      'send HANDOFF_COMPLETE to 8',
    ],
  ],
  [
    'what the previous owner entered until they heard of it',
    {type: 'EVENT_UPDATE', from: OWNER, ...event},
    {ownerId: ME, socket: {socketType: socketTypes.OWNER, handoffAskedOf: OWNER}},
    ['joinHandedOver', 'checkOwner'],
  ],
  [
    'the same, as the second acceptance brings it',
    {type: 'ACCEPT_HANDOFF', from: OWNER, to: ME, ...event},
    {ownerId: ME, socket: {socketType: socketTypes.OWNER, handoffAskedOf: OWNER}},
    ['joinHandedOver'],
  ],
  [
    'the request is refused',
    {type: 'REJECT_HANDOFF', from: OWNER, to: ME},
    asking,
    ['tell Handoff Rejected while the event is open', 'setHandoffInitiated false'],
  ],
  [
    'the event went to somebody else, whom this phone knows already',
    {type: 'CANCEL_HANDOFF', from: OWNER, to: ME},
    {...asking, ownerId: OTHER},
    ['tell Handoff Cancelled', 'setHandoffInitiated false'],
  ],
  ['the code ends', {type: 'EVENT_COMPLETE', from: OWNER}, asking, requestOver],
  ['who is there', {type: 'EVENT_USERS_CHANGE', id_list: [7, 8]}, watching, ['setSocketUsers']],
  [
    'whoever joins gets the code as it is now',
    {type: 'EVENT_USERS_CHANGE', id_list: [7, 8]},
    {ownerId: ME, socket: {socketType: socketTypes.OWNER, socketUsers: [7]}},
    ['setSocketUsers', 'showFollowers'],
  ],
  [
    'whoever joins gets it also from an owner who only reads it, but has entered the latest',
    {type: 'EVENT_USERS_CHANGE', id_list: [7, 8]},
    {ownerId: ME, isReading: true, socket: {hasShownLatest: true, socketUsers: [7]}},
    ['setSocketUsers', 'showFollowers'],
  ],
  [
    'the older copy of an owner who only reads it is shown to nobody',
    {type: 'EVENT_USERS_CHANGE', id_list: [7, 8]},
    {ownerId: ME, isReading: true, socket: {socketUsers: [7]}},
    ['setSocketUsers'],
  ],
  [
    'nothing is sent when somebody leaves',
    {type: 'EVENT_USERS_CHANGE', id_list: [7, 8]},
    {ownerId: ME, socket: {socketType: socketTypes.OWNER, socketUsers: [7, 8, 9]}},
    ['setSocketUsers'],
  ],
  [
    'an owner who has opened the code from the list is asked for it, but does not run it',
    {type: 'REQUEST_HANDOFF', from: OTHER, to: ME},
    {ownerId: ME},
    ['addHandoffRequester 9'],
  ],
  [
    'an acceptance after the request was withdrawn goes back',
    {type: 'ACCEPT_HANDOFF', from: OWNER, to: ME, ...event},
    watching,
    ['send CANCEL_HANDOFF to 8'],
  ],
  [
    'so does one for a user who may not take a code over',
    {type: 'ACCEPT_HANDOFF', from: OWNER, to: ME, ...event},
    {...asking, features: ['RealTimeDocument']},
    ['send CANCEL_HANDOFF to 8'],
  ],
  ['a ping, whatever is open', {type: 'PING'}, {serverId: 0}, ['send PONG to 7']],
])('%s', (_name, message, situation, expected) => {
  expect(steps(message, situation)).toEqual(expected);
});

// Each message fails one condition: the sender, the addressee, the event, the sign-in or the type.
// An id of 0 must not match an open event whose id is 0 too. `toString` is a name that plain
// objects inherit, so a careless lookup by type would find something.
test.each<[string, object, Situation]>([
  ['an update without a sender', {type: 'EVENT_UPDATE', ...event}, watching],
  ['an acceptance from somebody else', {type: 'ACCEPT_HANDOFF', from: OTHER, ...event}, asking],
  ['an acceptance for another user', {type: 'ACCEPT_HANDOFF', from: OWNER, to: OTHER, ...event}, asking],
  ['a refusal from somebody else', {type: 'REJECT_HANDOFF', from: OTHER}, asking],
  ['a take-over without a sender', {type: 'HANDOFF_COMPLETE'}, owning],
  ['an end from somebody else', {type: 'EVENT_COMPLETE', from: OTHER}, asking],
  ['another event', {type: 'REJECT_HANDOFF', from: OWNER, patient_scenario_id: 43}, asking],
  [
    'no event, while the open one has no id',
    {type: 'EVENT_USERS_CHANGE', patient_scenario_id: 0},
    {serverId: 0},
  ],
  ['an update behind the lock', {type: 'EVENT_UPDATE', from: OWNER, ...event}, {signedIn: false}],
  ['an unknown type', {type: 'toString', from: OWNER}, watching],
])('%s changes nothing', (_name, message, situation) => expect(steps(message, situation)).toEqual([]));

// These senders may know more than this phone does, for example after a takeover it has missed. So
// their message is neither followed nor dropped: the one step is to ask the server.
test.each<[string, object, Situation]>([
  ['a stranger shows a follower the event', {type: 'EVENT_UPDATE', from: 10, ...event}, watching],
  ['a stranger shows the owner the event', {type: 'EVENT_UPDATE', from: 10, ...event}, owning],
  [
    'another phone of the user shows it, who had lost it',
    {type: 'EVENT_UPDATE', from: ME, ...event},
    watching,
  ],
  ['a stranger takes over', {type: 'HANDOFF_COMPLETE', from: 10, to: ME}, owning],
  ['somebody who has only asked takes over', {type: 'HANDOFF_COMPLETE', from: OTHER, to: ME}, owning],
])('%s: the server says who owns it', (_name, message, situation) => {
  expect(steps(message, situation)).toEqual(['checkOwner']);
});

// Unlike an unknown type, which leads to no steps, these are refused by `readMessage` itself: an
// empty text is not JSON, and the others lack a type that is a text.
test.each(['', '{}', '[1]', '"text"', 'null', '{"type":5}'])('%p is no message', (text) => {
  expect(() => readMessage(text)).toThrow();
});
