/** Live documentation of the open event, and its handoff from one user to another. */
import {envVars} from '@/core/config';
import {Logger, logFailure} from '@/core/logger';
import type {RequestResult} from '@/core/queue';
import {ScenarioApi} from '@/core/requests/scenarios';
import {getState, operations} from '@/core/runtime';
import {serverAnswers} from '@/core/serverAnswers';
import {SocketClient} from '@/core/socket';
import {runSteps} from '@/core/steps';
import {setter, type Operation} from '@/core/store';

import {countFollowed} from './followed';
import {readMessage, SocketMessageTypes, type SentEvent, type SocketMessage} from './messages';
import {reactionTo} from './reactions';
import {socketTypes, type SocketRole} from './state';

export {SocketMessageTypes, socketTypes};

export const setSocketOpen = setter<boolean>('SET_SOCKET_OPEN');
export const setSocketType = setter<SocketRole>('SET_SOCKET_TYPE');
export const setHandoffInitiated = setter<boolean>('SET_HANDOFF_INITIATED');
export const setHandoffAskedOf = setter<number>('SET_HANDOFF_ASKED_OF');
export const setHandoffRequesters = setter<number[]>('SET_HANDOFF_REQUESTERS');
export const setHandoffAcceptedFor = setter<number>('SET_HANDOFF_ACCEPTED_FOR');
export const setHandoffEnabled = setter<boolean>('SET_HANDOFF_ENABLED');
export const setSocketUsers = setter<number[]>('SET_SOCKET_USERS');
export const setIsPriorOwner = setter<boolean>('SET_IS_PRIOR_OWNER');
export const setHandoffInProcess = setter<boolean>('SET_HANDOFF_IN_PROCESS');
export const setFollowing = setter<boolean>('SET_FOLLOWING');

/** The server has accepted us on the present connection. */
let accepted = false;

/** Connects with the present token; an open connection stays and keeps its handoff requests. */
export function startHandoffSocket(): Operation {
  return (dispatch, getState) => {
    const {app, user} = getState();
    if (!user.UserLoggedIn) {
      // Somebody signs in. Nothing of an earlier user stays; a code started before sign-in becomes theirs.
      leaveSocket();
      if (!app.cbQuickLaunched) dispatch(setFollowing(false));
    }
    if (!SocketClient.isOpen()) {
      dispatch(setHandoffRequesters([]));
      dispatch(setHandoffEnabled(true));
    }
    SocketClient.sockConnect(envVars.SOCKET, app.token, {
      onOpen: () => dispatch(openHandler()),
      onAuthorized() {
        accepted = true;
        dispatch(socketResubscribe());
      },
      onMessage: (event) => dispatch(messageHandler(event)),
      onClose: () => void dispatch(closeHandler()),
      onError: (event) => errorHandler(event),
    });
  };
}

export function closeSocket(): Operation {
  return (dispatch) => {
    leaveSocket();
    askingFor = ''; // the answer may have gone with the session
    lastUpdate.isLatest = false;
    dispatch(setFollowing(false));
  };
}

function leaveSocket(): void {
  SocketClient.sockClose();
  SocketClient.sockDiscard();
}

type Outgoing = Partial<SocketMessage> & {type: string};

/** With a topic, an older message on it that still waits is dropped. */
export function sendSocketMessage(message: Outgoing, topic?: string): Operation {
  return () => SocketClient.sockSend(JSON.stringify(message), topic);
}

/** Sends a message about the open event. Before the server knows the event, nobody can follow it. */
export function sendEventMessage(message: Outgoing, topic?: string): Operation {
  return (dispatch, getState) => {
    const {serverId} = getState().scenario;
    if (serverId > 0) dispatch(sendSocketMessage({...message, patient_scenario_id: serverId}, topic));
  };
}

const SUBSCRIPTION = 'subscription';

/** Takes part in the open event. Without a role the present one stays. */
export function socketSubscribe(role: SocketRole | -1 = -1): Operation {
  return (dispatch, getState) => {
    if (role !== -1) dispatch(setSocketType(role));
    if (role === socketTypes.OWNER) {
      dispatch(setSocketUsers(including(getState().socket.socketUsers, getState().user.UserId)));
    }
    dispatch(setFollowing(true));
    dispatch(sendEventMessage({type: SocketMessageTypes.EVENT_SUBSCRIBE}, SUBSCRIPTION));
  };
}

/** On a new connection, or when the event's server id has come: the server doesn't know of us yet. */
export function socketResubscribe(): Operation {
  return (dispatch, getState) => {
    if (getState().socket.following) dispatch(socketSubscribe());
  };
}

export function socketUnsubscribe(_ignored?: unknown): Operation {
  return (dispatch) => {
    dispatch(cancelHandoff()); // or the owner would hand the event to somebody who has left
    dispatch(setFollowing(false));
    dispatch(sendEventMessage({type: SocketMessageTypes.EVENT_UNSUBSCRIBE}, SUBSCRIPTION));
    dispatch(setHandoffRequesters([]));
  };
}

/** What this phone has last shown to the followers of an event. */
let lastUpdate = {serverId: 0, data: '', isLatest: false};

/** The whole event goes out each time, so an update that waits is outdated by the next one. */
export function sendSocketUpdate(event: SentEvent): Operation {
  return (dispatch, getState) => {
    lastUpdate = {serverId: getState().scenario.serverId, data: JSON.stringify(event), isLatest: true};
    dispatch(repeatSocketUpdate());
  };
}

export function repeatSocketUpdate(): Operation {
  return (dispatch, getState) => {
    const {scenario, user} = getState();
    const {serverId, data, isLatest} = lastUpdate;
    if (!isLatest || serverId !== scenario.serverId) return;
    const type = SocketMessageTypes.EVENT_UPDATE;
    dispatch(sendEventMessage({type, from: user.UserId, data}, `${type} ${serverId}`));
  };
}

/** Owners may have two phones: only the one that sent the latest update repeats it. */
export function noteOwnUpdate(data: string | undefined): Operation {
  return () => {
    lastUpdate.isLatest = lastUpdate.data === data;
  };
}

export function sendCompleteSocket(): Operation {
  return (dispatch, getState) => {
    dispatch(sendEventMessage({type: SocketMessageTypes.EVENT_COMPLETE, from: getState().user.UserId}));
    dispatch(setHandoffRequesters([]));
  };
}

/** Repeated by the screens until there is an answer, so only the last one waits for a connection. */
export function requestHandoff(): Operation {
  return (dispatch, getState) => {
    const {scenario, user} = getState();
    const message = {type: SocketMessageTypes.REQUEST_HANDOFF, from: user.UserId, to: scenario.ownerId};
    dispatch(sendEventMessage(message, `handoff by ${scenario.ownerId}`));
    dispatch(setHandoffAskedOf(scenario.ownerId));
    dispatch(setIsPriorOwner(false));
    dispatch(setHandoffInitiated(true));
  };
}

export function cancelHandoff(): Operation {
  return (dispatch, getState) => {
    const {scenario, user, socket} = getState();
    if (!socket.handoffInitiated) return;
    const message = {type: SocketMessageTypes.CANCEL_HANDOFF, from: user.UserId, to: scenario.ownerId};
    dispatch(sendEventMessage(message, `handoff by ${scenario.ownerId}`));
    dispatch(setHandoffInitiated(false));
  };
}

/**
 * The acceptance carries the event as it is now. It never waits for a connection: arriving later, it would take
 * the event back to this moment. The other phone repeats its request.
 */
export function acceptHandoff(requester: number): Operation {
  return (dispatch, getState) => {
    if (!SocketClient.isAuthorized()) return;
    const {scenario, user} = getState();
    const {steps: _everyPhoneHasThem, ...event} = scenario;
    dispatch(setHandoffAcceptedFor(requester));
    dispatch(
      sendEventMessage({
        type: SocketMessageTypes.ACCEPT_HANDOFF,
        from: user.UserId,
        to: requester,
        data: JSON.stringify(event),
      }),
    );
  };
}

export function rejectHandoff(requester: number): Operation {
  return (dispatch, getState) => {
    const from = getState().user.UserId;
    dispatch(removeHandoffRequester(requester));
    dispatch(sendEventMessage({type: SocketMessageTypes.REJECT_HANDOFF, from, to: requester}));
  };
}

export function addHandoffRequester(requester: number): Operation {
  return (dispatch, getState) => {
    const {handoffRequesters} = getState().socket;
    dispatch(setHandoffRequesters(including(handoffRequesters, requester)));
  };
}

export function removeHandoffRequester(requester: number): Operation {
  return (dispatch, getState) => {
    const {handoffRequesters} = getState().socket;
    dispatch(setHandoffRequesters(without(handoffRequesters, requester)));
  };
}

const including = (users: number[], user: number) => (users.includes(user) ? users : [...users, user]);
const without = (users: number[], user: number) => users.filter((other) => other !== user);

const CLAIMS = 3;

/**
 * Tells the server that this user has taken the open event over. The owner until now has let go of it: without the
 * server's consent nobody could document.
 */
export function claimOpenEvent(claims = CLAIMS): Operation {
  return (dispatch, getState) => {
    const {patient_scenario_id: localId} = getState().scenario;
    ScenarioApi.takeOwnership(localId).promise.catch((failure: RequestResult) => {
      logFailure('Could not take ownership of scenario:', failure);
      const {scenario, user} = getState();
      const isOwn = scenario.patient_scenario_id === localId && scenario.ownerId === user.UserId;
      if (claims <= 1 || failure.problem !== 'SERVER_ERROR' || !isOwn) return;
      dispatch(claimOpenEvent(claims - 1));
      operations().updateServer(); // takes the place of the upload that would now go out before the claim
    });
  };
}

const OWNER_QUESTIONS = 5;
const OWNER_QUESTION_EVERY = 2000;

/** The event whose owner the server is being asked for: one question at a time. */
let askingFor = '';
let questionsLeft = 0;

/**
 * Somebody else sends updates of the open event. They count once the server names another owner. A new owner's
 * own word to the server may still be on its way, so it is asked a few times.
 */
export function checkOwner(): Operation<Promise<void>> {
  return async (_dispatch, getState) => {
    const {patient_scenario_id: localId, ownerId: known} = getState().scenario;
    questionsLeft = OWNER_QUESTIONS;
    if (askingFor === localId) return;
    askingFor = localId;
    const isOpen = () => {
      const {scenario, user} = getState();
      return user.UserLoggedIn && scenario.patient_scenario_id === localId && scenario.ownerId === known;
    };
    try {
      while (questionsLeft-- > 0 && isOpen()) {
        const {data} = await ScenarioApi.getOwnerId(localId).promise;
        const owner = Number(data?.owner_id);
        if (owner && owner !== Number(known)) return void (isOpen() && ownerChanged(owner));
        await new Promise((resolve) => setTimeout(resolve, OWNER_QUESTION_EVERY));
      }
    } catch (failure) {
      logFailure('Could not get the owner of the event:', failure);
    } finally {
      if (askingFor === localId) askingFor = '';
    }
  };
}

function ownerChanged(owner: number): void {
  const {scenario, user} = getState();
  if (scenario.ownerId === user.UserId) {
    operations().handleOwnerChange({payload: {patient_scenario_id: scenario.serverId}});
  } else {
    operations().setOwnerId(owner);
    operations().updateScenarioAnswers();
  }
}

/** Shows the event as its owner has it now. */
export function followOwner(event: SentEvent): Operation {
  return (_dispatch, getState) => {
    lastUpdate.isLatest = false;
    countFollowed();
    operations().followScenario(event);
    operations().checkTimerRestart();
    operations().updateEventScenario(getState().scenario, false);
  };
}

function openHandler(): Operation {
  return (dispatch) => {
    Logger.logDebug('We are open');
    dispatch(setSocketOpen(true));
  };
}

export function messageHandler({data}: {data?: unknown}): Operation {
  return (_dispatch, getState) => {
    if (!data) return;
    try {
      const message = readMessage(data);
      if (message.type === SocketMessageTypes.PING) Logger.logDebug('got ping and responding');
      runSteps(reactionTo(message, getState()), `Error in observerMsgHandler: ${message.type}`);
    } catch (error) {
      logFailure('Could not parse socket message data', error);
    }
  };
}

/** A lost connection comes back once the server answers. Meanwhile nothing that was entered may get lost. */
export function closeHandler(): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    Logger.logDebug('Closing socket and trying to reopen it');
    const {socket, user, scenario} = getState();
    dispatch(setSocketUsers(without(socket.socketUsers, user.UserId)));
    dispatch(removeHandoffRequester(user.UserId));
    dispatch(setSocketOpen(false));

    // Not after a mere attempt to connect, nor for somebody who has signed out.
    const wasLive = accepted;
    accepted = false;
    if (wasLive && user.UserLoggedIn && scenario.patient_scenario_id) {
      // An event without an owner is somebody else's until this user takes it.
      if (Number(scenario.ownerId) === Number(user.UserId)) operations().updateServer();
      else if (scenario.serverId) operations().updateScenarioAnswers();
    }
    operations().setConnected(await serverAnswers());
  };
}

function errorHandler(event: unknown): void {
  const {message} = (event ?? {}) as {message?: unknown};
  Logger.logError(['We got an error', message].filter((text) => typeof text === 'string').join(' '));
}

/** A web page would ask here whether to leave it; a phone has nothing to ask. */
export const handleUnload = (_handler?: unknown): void => undefined;
