/**
 * The one web-socket connection to the server's live events. It proves the user with the token, keeps what
 * can't be sent yet, and comes back after a loss. What the messages mean is for `core/live` to know.
 */
import {keepBeating} from '@/core/eachSecond';

import {createSilence} from './silence';

const TICK = 5000;
const ACCEPTED_WITHIN = 30_000;
const OPEN = 1;

/** What the client needs of a web socket. */
export interface Connection {
  readonly readyState: number;
  send(text: string): void;
  close(): void;
  onopen: ((event: any) => void) | null;
  onmessage: ((event: any) => void) | null;
  onclose: ((event: any) => void) | null;
  onerror: ((event: any) => void) | null;
}

export interface SocketHandlers {
  onOpen?(): void;
  /** The server has accepted the token. */
  onAuthorized?(): void;
  onMessage?(event: {data?: unknown}): void;
  onClose?(event: unknown): void;
  onError?(event: unknown): void;
}

interface Waiting {
  text: string;
  topic?: string;
}

export type SocketClient = ReturnType<typeof createSocketClient>;

export function createSocketClient(connectTo: (address: string) => Connection) {
  let ws: Connection | undefined;
  /** Closed by the app itself. */
  const left = new WeakSet<Connection>();
  let queue: Waiting[] = [];
  let timer: ReturnType<typeof setInterval> | undefined;
  let patience: ReturnType<typeof setTimeout> | undefined;
  let address = '';
  let token = '';
  let handlers: SocketHandlers = {};
  let authorized = false;
  const silence = createSilence(TICK);

  const isOpen = () => ws?.readyState === OPEN;
  const isAuthorized = () => isOpen() && authorized;

  /** Remembers where to connect and as whom, and connects unless a connection is open. */
  function sockConnect(to: string, withToken: string, withHandlers: SocketHandlers): void {
    address = to;
    token = withToken;
    handlers = withHandlers;
    connect();
  }

  function sockClose(): void {
    stopTimer();
    clearTimeout(patience);
    leave(ws);
  }

  function leave(connection: Connection | undefined): void {
    if (!connection) return;
    left.add(connection);
    connection.close();
  }

  /** The first text on every connection. It never waits: a later connection sends its own. */
  function sockAuth(withToken: string): void {
    if (isOpen()) trySend(JSON.stringify({token: withToken}));
  }

  /**
   * Sends at once, or as soon as there is a connection again. Of the texts with the same topic only the newest
   * matters: an older one that still waits is dropped, so that it can't overtake.
   */
  function sockSend(text: string, topic?: string): void {
    if (topic) queue = queue.filter((waiting) => waiting.topic !== topic);
    if (!isOpen() || !trySend(text)) queue.push({text, topic});
  }

  /** Forgets everything that waits. */
  function sockDiscard(): void {
    queue = [];
  }

  /** Runs every five seconds: connects again if the connection is lost, then sends what waits. */
  function startTimer(): void {
    stopTimer();
    timer = setInterval(() => {
      if (silence.tick() && isOpen()) return sockRenew();
      connect();
      flush();
    }, TICK);
  }

  /**
   * After a loss of the network a connection can look open for many minutes although it leads nowhere. It counts as
   * lost, and a new one takes its place.
   */
  function sockRenew(): void {
    if (!isOpen()) return;
    giveUp();
    connect();
  }

  function giveUp(): void {
    const lost = ws;
    ws = undefined;
    authorized = false;
    leave(lost);
    handlers.onClose?.({});
  }

  function stopTimer(): void {
    clearInterval(timer);
    timer = undefined;
  }

  function connect(): void {
    if (isOpen() || !token || !address) return;
    stopTimer(); // runs again once the server has accepted the token
    const replaced = ws;
    const connection = connectTo(address);
    const {onOpen, onAuthorized, onMessage, onClose, onError} = handlers;
    ws = connection;
    authorized = false;
    silence.begin();
    leave(replaced);
    clearTimeout(patience);
    patience = setTimeout(giveUp, ACCEPTED_WITHIN); // the answer may be lost without any sign

    // A replaced connection may still report its end; that says nothing about the present one.
    const whileCurrent =
      <E>(listener: (event: E) => void) =>
      (event: E) => {
        if (ws === connection) listener(event);
      };

    connection.onopen = () => {
      // Android opens a connection all the same that was closed while it was being made: the next user would get it.
      if (left.has(connection)) return connection.close();
      sockAuth(token);
      onOpen?.();
    };
    connection.onmessage = whileCurrent((event) => {
      keepBeating();
      const type = typeOf(event.data);
      if (type === 'PING') silence.heardPing();
      if (type !== 'AUTH_OK') return onMessage?.(event);
      authorized = true;
      clearTimeout(patience);
      startTimer();
      onAuthorized?.();
    });
    connection.onclose = whileCurrent((event) => {
      authorized = false;
      clearTimeout(patience);
      onClose?.(event);
    });
    connection.onerror = whileCurrent((event) => {
      authorized = false;
      onError?.(event);
    });
  }

  function flush(): void {
    while (queue.length > 0 && isAuthorized()) {
      const oldest = queue.shift()!;
      if (trySend(oldest.text)) continue;
      queue.unshift(oldest);
      return;
    }
  }

  function trySend(text: string): boolean {
    try {
      ws!.send(text);
      return true;
    } catch {
      return false;
    }
  }

  return {
    sockConnect,
    sockClose,
    isAuthorized,
    isOpen,
    sockAuth,
    sockSend,
    sockDiscard,
    sockRenew,
    startTimer,
  };
}

function typeOf(data: unknown): unknown {
  try {
    return JSON.parse(String(data))?.type;
  } catch {
    return undefined;
  }
}
