/** The connection to the server's live events: what happens when it opens, brings a message and gets lost. */
import {setConnected} from '@/core/app/setters';
import {envVars} from '@/core/config';
import {Logger} from '@/core/logger';
import {operations} from '@/core/runtime';
import {serverAnswers} from '@/core/serverAnswers';
import {SocketClient} from '@/core/socket';
import type {Operation} from '@/core/store';

import {removeHandoffRequester} from './handoff';
import {setFollowing, setHandoffRequesters, setSocketOpen, setSocketUsers} from './setters';
import {socketResubscribe} from './sharing';
import {without} from './state';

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
    if (!SocketClient.isOpen()) dispatch(setHandoffRequesters([]));
    SocketClient.sockConnect(envVars.SOCKET, app.token, {
      onOpen() {
        Logger.logDebug('We are open');
        dispatch(setSocketOpen(true));
      },
      onAuthorized() {
        accepted = true;
        dispatch(socketResubscribe());
      },
      onMessage: (event) => operations().messageHandler(event),
      onClose: () => void dispatch(closeHandler()),
      onError: errorHandler,
    });
  };
}

export function closeSocket(): Operation {
  return (dispatch) => {
    leaveSocket();
    dispatch(setFollowing(false));
  };
}

function leaveSocket(): void {
  SocketClient.sockClose();
  SocketClient.sockDiscard();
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
      else if (scenario.serverId) void operations().updateScenarioAnswers();
    }
    dispatch(setConnected(await serverAnswers()));
  };
}

function errorHandler(event: unknown): void {
  const {message} = (event ?? {}) as {message?: unknown};
  Logger.logError(['We got an error', message].filter((text) => typeof text === 'string').join(' '));
}

/** A web page would ask here whether to leave it; a phone has nothing to ask. */
export const handleUnload = (_handler?: unknown): void => undefined;
