import {finishNow} from '@/core/afterFrame';
import {SocketClient} from '@/core/socket';
import type {Operation} from '@/core/store';

import type {SocketMessage} from './messages';

type Outgoing = Partial<SocketMessage> & {type: string};

/** A message replaces an older one on the same topic that still waits. No message overtakes an entry made before it. */
export function sendSocketMessage(message: Outgoing, topic?: string): Operation {
  return () => {
    finishNow();
    SocketClient.sockSend(JSON.stringify(message), topic);
  };
}

/** Sends a message about the open event. Before the server knows the event, nobody can follow it. */
export function sendEventMessage(message: Outgoing, topic?: string): Operation {
  return (dispatch, getState) => {
    const {serverId} = getState().scenario;
    if (serverId > 0) dispatch(sendSocketMessage({...message, patient_scenario_id: serverId}, topic));
  };
}
