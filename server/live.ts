import type {WebSocket} from 'ws';

import {timeNow} from './clock';
import {accountById, mayOpen, type Data} from './data';
import {readToken, stillCounts} from './tokens';

type Message = Record<string, unknown>;

interface Connection {
  socket: WebSocket;
  /** 0 until the token is accepted. */
  userId: number;
  events: Set<number>;
}

export interface Live {
  connect(socket: WebSocket): void;
  /** Sends a message unchanged, whoever it claims to be from. It goes to one user or to all followers of an event. */
  inject(message: Message, userId?: number): void;
  /** Closes the connections of one user, or of all, without a word, as when the network is lost. */
  drop(userId?: number): void;
}

const PING_EVERY_MS = 30_000;
const UNAUTHORISED = 4401;

function parse(text: string): Message | null {
  try {
    const value: unknown = JSON.parse(text);
    return value !== null && typeof value === 'object' ? (value as Message) : null;
  } catch {
    return null;
  }
}

/** Passes messages about running events on to the phones that follow them. */
export function createLive(data: Data): Live {
  const connections = new Set<Connection>();

  function deliver(from: number, message: Message, to: Connection[]): void {
    data.socketMessages.push({
      number: data.socketMessages.length + 1,
      time: timeNow(),
      from,
      to: [...new Set(to.map((receiver) => receiver.userId))],
      message,
    });
    for (const receiver of to) receiver.socket.send(JSON.stringify(message));
  }

  function mayFollow(userId: number, eventId: number): boolean {
    const [account, event] = [accountById(data, userId), data.events.get(eventId)];
    return account !== undefined && event !== undefined && mayOpen(account, event);
  }

  /** Checks the access each time, because somebody may have been removed from the event. */
  const followers = (event: number) =>
    [...connections].filter((one) => one.events.has(event) && mayFollow(one.userId, event));
  const ofUser = (userId: number) => [...connections].filter((one) => one.userId === userId);

  function tellWhoFollows(event: number): void {
    const to = followers(event);
    const id_list = [...new Set(to.map((follower) => follower.userId))];
    deliver(0, {type: 'EVENT_USERS_CHANGE', patient_scenario_id: event, id_list}, to);
  }

  function leave(connection: Connection, event: number): void {
    if (connection.events.delete(event)) tellWhoFollows(event);
  }

  function authorise(connection: Connection, token: string): void {
    const claims = readToken(token, data.tokenKey);
    if (!stillCounts(data, claims)) return connection.socket.close(UNAUTHORISED, 'token is expired');
    connection.userId = claims.user_id;
    connection.socket.send(JSON.stringify({type: 'AUTH_OK'}));
  }

  function receive(connection: Connection, message: Message): void {
    if (typeof message.token === 'string') return authorise(connection, message.token);
    const {userId} = connection;
    const eventId = Number(message.patient_scenario_id);
    const honest = message.from === undefined || message.from === userId;
    if (!honest || !mayFollow(userId, eventId)) return deliver(userId, message, []);

    if (message.type === 'SUBSCRIBE') {
      deliver(userId, message, []);
      connection.events.add(eventId);
      tellWhoFollows(eventId);
    } else if (message.type === 'UNSUBSCRIBE') {
      deliver(userId, message, []);
      leave(connection, eventId);
    } else if (message.to !== undefined) {
      deliver(userId, message, ofUser(Number(message.to)));
    } else {
      deliver(
        userId,
        message,
        followers(eventId).filter((follower) => follower !== connection),
      );
    }
  }

  return {
    connect(socket) {
      const connection: Connection = {socket, userId: 0, events: new Set()};
      connections.add(connection);
      const ping = setInterval(() => socket.send('{"type":"PING"}'), PING_EVERY_MS);
      socket.on('message', (text) => {
        const message = parse(String(text));
        if (message) receive(connection, message);
      });
      socket.on('error', () => socket.terminate());
      socket.on('close', () => {
        clearInterval(ping);
        connections.delete(connection);
        for (const event of connection.events) tellWhoFollows(event);
      });
    },

    inject(message, userId) {
      deliver(0, message, userId ? ofUser(userId) : followers(Number(message.patient_scenario_id)));
    },

    drop(userId) {
      for (const {socket} of userId ? ofUser(userId) : connections) socket.terminate();
    },
  };
}
