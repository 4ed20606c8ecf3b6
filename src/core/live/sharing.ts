/** Who takes part in the open event, and what its owner shows them. */
import {afterFrame} from '@/core/afterFrame';
import type {Operation} from '@/core/store';

import {cancelHandoff} from './handoff';
import {eventText, SocketMessageTypes, type SentEvent} from './messages';
import {sendEventMessage, sendSocketMessage} from './sending';
import {
  setFollowing,
  setHandoffRequesters,
  setHasShownLatest,
  setSocketType,
  setSocketUsers,
} from './setters';
import {including, socketTypes, type SocketRole} from './state';

const SUBSCRIPTION = 'subscription';

/** Joins the open event. Whoever has just opened it names the role; later the present role stays. */
export function socketSubscribe(role: SocketRole | -1 = -1): Operation {
  return (dispatch, getState) => {
    if (role !== -1) {
      dispatch(setSocketType(role));
      dispatch(setHasShownLatest(false));
    }
    if (role === socketTypes.OWNER) {
      dispatch(setSocketUsers(including(getState().socket.socketUsers, getState().user.UserId)));
    }
    dispatch(setFollowing(true));
    dispatch(sendEventMessage({type: SocketMessageTypes.EVENT_SUBSCRIBE}, SUBSCRIPTION));
  };
}

/**
 * Joins again on a new connection, and when the event gets its server id: the server doesn't know of this phone yet.
 */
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

/** The whole event goes out each time, so an update that waits is outdated by the next one. */
export function sendSocketUpdate(event: SentEvent): Operation {
  return (dispatch, getState) => {
    const {scenario, user} = getState();
    const type = SocketMessageTypes.EVENT_UPDATE;
    const topic = `${type} ${scenario.serverId}`;
    const about = {type, patient_scenario_id: scenario.serverId, from: user.UserId};
    dispatch(setHasShownLatest(true));
    const data = () => eventText(event, user.UserId);
    if (scenario.serverId > 0)
      afterFrame(topic, () => dispatch(sendSocketMessage({...about, data: data()}, topic)));
  };
}

export function sendCompleteSocket(): Operation {
  return (dispatch, getState) => {
    dispatch(sendEventMessage({type: SocketMessageTypes.EVENT_COMPLETE, from: getState().user.UserId}));
    dispatch(setHandoffRequesters([]));
  };
}
