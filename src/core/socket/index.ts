import {createSocketClient} from './client';

/** The app's one connection to the live events. */
export const SocketClient = createSocketClient((address) => new WebSocket(address));
