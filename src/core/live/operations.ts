/** Live documentation of the open event, as the merged table takes its operations. */
export {closeHandler, closeSocket, handleUnload, startHandoffSocket} from './connection';
export * from './handoff';
export {SocketMessageTypes} from './messages';
export {sendEventMessage, sendSocketMessage} from './sending';
export * from './setters';
export {
  sendCompleteSocket,
  sendSocketUpdate,
  socketResubscribe,
  socketSubscribe,
  socketUnsubscribe,
} from './sharing';
export {socketTypes} from './state';
