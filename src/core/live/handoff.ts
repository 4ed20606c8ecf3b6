/** How the open event passes from one user to another while both are connected. */
import {operations} from '@/core/runtime';
import {SocketClient} from '@/core/socket';
import type {Operation} from '@/core/store';

import {eventText, SocketMessageTypes} from './messages';
import {sendEventMessage} from './sending';
import {
  setHandedOver,
  setHandoffAcceptedFor,
  setHandoffAskedAgain,
  setHandoffInitiated,
  setHandoffRequesters,
} from './setters';
import {including, without} from './state';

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
    operations().commentUnfinished();
    const {scenario, user} = getState();
    const {steps: _everyPhoneHasThem, ...event} = scenario;
    dispatch(setHandedOver(event));
    dispatch(setHandoffAcceptedFor(requester));
    dispatch(setHandoffAskedAgain(false));
    dispatch(
      sendEventMessage({
        type: SocketMessageTypes.ACCEPT_HANDOFF,
        from: user.UserId,
        to: requester,
        data: eventText(event, user.UserId),
      }),
    );
  };
}

/**
 * The new owner already has what the acceptance carried. This sends what was entered here since then, as the server may
 * have none of it. Another phone of the same user accepted nothing, and may know less.
 */
export function finishHandoff(newOwner: number): Operation {
  return (dispatch, getState) => {
    const {scenario, socket} = getState();
    const {patient_scenario_id: localId} = scenario;
    if (socket.handedOver?.patient_scenario_id !== localId) return;
    operations().syncScenario(localId, socket.handedOver.version);
    // Without a network the acceptance may have taken minutes. Older versions ignore a second one, but would take an
    // update from somebody else for a change of owner, and leave the code that they have just taken.
    dispatch(acceptHandoff(newOwner));
    dispatch(setHandedOver(undefined));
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
