/** What a live message makes this phone do. Messages count only from users who have a say in the open event. */
import {completeHandoff, joinHandedOver} from '@/codeblue/flow/handover';
import {checkTimerRestart} from '@/codeblue/timers/operations';
import {finishNow} from '@/core/afterFrame';
import {setEventSeenAt} from '@/core/app/setters';
import {addHandoffRequester, finishHandoff, removeHandoffRequester} from '@/core/live/handoff';
import {
  readEvent,
  readMessage,
  SocketMessageTypes as Types,
  type ShownEvent,
  type SocketMessage,
} from '@/core/live/messages';
import {sendEventMessage, sendSocketMessage} from '@/core/live/sending';
import {
  setHandoffAcceptedFor,
  setHandoffAskedAgain,
  setHandoffInitiated,
  setHandoffRequesters,
  setHasShownLatest,
  setIsPriorOwner,
  setSocketType,
  setSocketUsers,
} from '@/core/live/setters';
import {socketTypes} from '@/core/live/state';
import {Logger, logFailure} from '@/core/logger';
import {followClock} from '@/core/present';
import type {Operation, StoreState} from '@/core/store';
import {utcText} from '@/core/time';
import {followScenario, loadScenario} from '@/scenariomodel/scenario/load';
import {followOwnPhone} from '@/scenariomodel/scenario/otherPhone';
import {checkOwner, keepFollowed} from '@/scenariomodel/scenario/owner';
import {claimOpenEvent} from '@/scenariomodel/scenario/ownership';
import {setOwnerId} from '@/scenariomodel/scenario/setters';
import {showFollowers} from '@/scenariomodel/scenario/upload';
import {handoffHere, type HandoffHere} from '@/scenariomodel/teams/handoff';

import {goTo, run, runSteps, tell, type Step} from './steps';

const REAL_TIME_DOC = 'RealTimeDocument';

/** A message, with the state of the phone when it arrives. */
interface Met extends Pick<StoreState, 'socket' | 'scenario' | 'user' | 'app'> {
  message: SocketMessage;
  from: number;
  me: number;
  /** The owner, as far as this phone knows. */
  ownerId: number;
  handoff: HandoffHere;
}

type Reactions = Partial<Record<string, (met: Met) => Step[]>>;

export function reactionTo(message: SocketMessage, state: StoreState): Step[] {
  const {socket, scenario, user, app} = state;
  const me = Number(user.UserId);
  if (message.to && message.to !== me) return [];
  if (message.type === Types.PING) return [run(sendSocketMessage, {type: Types.PONG, from: me, to: me})];
  if (!user.UserLoggedIn) return []; // the event is still open behind the lock
  if (!scenario.serverId || message.patient_scenario_id !== scenario.serverId) return [];

  const [from, ownerId] = [message.from ?? 0, Number(scenario.ownerId)];
  // An owner who opens the code from the list has the role of a watcher, but still gets requests for a handoff.
  const owns = ownerId ? ownerId === me : socket.socketType === socketTypes.OWNER;
  const reactions = owns ? owner : observer;
  const handoff = handoffHere(state);
  if (!Object.hasOwn(reactions, message.type)) return [];
  return reactions[message.type]!({message, socket, scenario, user, app, me, from, ownerId, handoff});
}

const usersChange = ({message}: Met) => [run(setSocketUsers, message.id_list ?? [])];

/**
 * Updates count only from the known owner. Anybody else may be a new owner, so the server is asked. That may be this
 * user, on another phone.
 */
function update({message, from, me, ownerId, user}: Met): Step[] {
  if (!from) return [];
  if (from !== ownerId) return [run(checkOwner)];
  if (from === me) return [run(followOwnPhone, message)];
  return user.FeatureAccess.includes(REAL_TIME_DOC) ? [run(followOwner, readEvent(message))] : [];
}

/** Adds what the previous owner has entered before hearing that the code was taken over. */
const enteredMeanwhile = ({message, from, socket}: Met) =>
  from > 0 && from === socket.handoffAskedOf ? [run(joinHandedOver, readEvent(message))] : [];

const requestEnds = ({from}: Met) => [run(setHandoffInitiated, false), run(removeHandoffRequester, from)];

const owner: Reactions = {
  /** Whoever joins, or comes back, may have missed an update. Of an owner's two phones one may lack entries. */
  [Types.EVENT_USERS_CHANGE](met) {
    const {message, me, socket, app} = met;
    const hasLatest = !app.disableActiveTab || socket.hasShownLatest;
    const users = message.id_list ?? [];
    const somebodyCame = users.length >= socket.socketUsers.length && users.some((id) => id !== me);
    return [...usersChange(met), ...(somebodyCame && hasLatest ? [run(showFollowers)] : [])];
  },
  [Types.EVENT_UPDATE]: (met) => [...enteredMeanwhile(met), ...update(met)],
  [Types.ACCEPT_HANDOFF]: (met) => enteredMeanwhile(met),
  [Types.REQUEST_HANDOFF]({from, socket}) {
    if (!from) return [];
    const asks = run(addHandoffRequester, from);
    return from === socket.handoffAcceptedFor ? [run(setHandoffAskedAgain, true), asks] : [asks];
  },
  [Types.CANCEL_HANDOFF]: requestEnds,
  [Types.HANDOFF_ERROR]: requestEnds,
  [Types.HANDOFF_COMPLETE]({from, me, socket, scenario}) {
    if (!from) return [];
    // Accepted before a restart, on the user's other phone, or never: only the server knows.
    if (from !== socket.handoffAcceptedFor) return [run(checkOwner)];
    const others = socket.handoffRequesters.filter((requester) => requester !== from && requester !== me);
    return [
      run(setIsPriorOwner, true),
      run(finishHandoff, from),
      ...others.map((to) => run(sendEventMessage, {type: Types.CANCEL_HANDOFF, from: me, to})),
      run(setSocketType, socketTypes.OBSERVER),
      run(setHandoffInitiated, false),
      run(setHandoffRequesters, []),
      run(setHandoffAcceptedFor, 0),
      run(setOwnerId, from),
      run(loadScenario, {...scenario, ownerId: from}),
    ];
  },
};

/**
 * Whether the sender may answer this user's request. That is the owner, or the user who was asked: the owner may have
 * changed since.
 */
const mayAnswer = ({from, ownerId, socket}: Met) =>
  from > 0 && (from === ownerId || from === socket.handoffAskedOf);

const observer: Reactions = {
  [Types.EVENT_USERS_CHANGE]: usersChange,
  [Types.EVENT_UPDATE]: update,
  [Types.EVENT_COMPLETE]: (met) =>
    mayAnswer(met) ? [run(setHandoffRequesters, []), run(setHandoffInitiated, false)] : [],
  [Types.ACCEPT_HANDOFF]({message, from, me, ownerId, socket, handoff}) {
    if (!from || from !== ownerId) return [];
    // The user has withdrawn the request, but the owner hasn't heard of it. Without this message the owner would go on
    // waiting.
    if (!socket.handoffInitiated || handoff !== 'ask')
      return [run(sendEventMessage, {type: Types.CANCEL_HANDOFF, from: me, to: from})];
    const event = readEvent(message);
    return [
      tell('Handoff Accepted', 'The handoff was accepted.'),
      run(followOwner, event),
      run(claimOpenEvent),
      run(setSocketType, socketTypes.OWNER),
      run(setHandoffRequesters, []),
      run(setHandoffInitiated, false),
      run(completeHandoff, event),
      run(sendEventMessage, {type: Types.HANDOFF_COMPLETE, from: me, to: from}),
    ];
  },
  [Types.REJECT_HANDOFF](met) {
    if (!met.socket.handoffInitiated || !mayAnswer(met)) return [];
    const toEvents = {text: 'OK', then: [goTo('EventsMain')]};
    // whoever is removed from the event is told that instead
    const isStillOpen = ({scenario}: StoreState) => scenario.serverId === met.scenario.serverId;
    return [
      tell('Handoff Rejected', 'The handoff was rejected.', [toEvents], isStillOpen),
      run(setHandoffInitiated, false),
    ];
  },
  [Types.CANCEL_HANDOFF](met) {
    if (!met.socket.handoffInitiated || !mayAnswer(met)) return [];
    const told = met.socket.isPriorOwner ? [] : [tell('Handoff Cancelled', 'The handoff was cancelled.')];
    return [...told, run(setHandoffInitiated, false)];
  },
};

/** Shows the event as its owner has it now. */
export function followOwner({sentAt, ...event}: ShownEvent): Operation {
  return (dispatch) => {
    dispatch(setHasShownLatest(false));
    dispatch(followClock(sentAt));
    dispatch(followScenario(event));
    dispatch(setEventSeenAt(utcText(new Date())));
    dispatch(checkTimerRestart());
    dispatch(keepFollowed());
  };
}

/** A live message has arrived. */
export function messageHandler({data}: {data?: unknown}): Operation {
  return (_dispatch, getState) => {
    if (!data) return;
    finishNow(); // what was entered here came before this message
    try {
      const message = readMessage(data);
      if (message.type === Types.PING) Logger.logDebug('got ping and responding');
      runSteps(reactionTo(message, getState()), `Error in observerMsgHandler: ${message.type}`);
    } catch (error) {
      logFailure('Could not parse socket message data', error);
    }
  };
}
