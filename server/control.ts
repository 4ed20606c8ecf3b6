/*
 * Adds the routes that show what the server has logged and that steer it: new data, a stopped
 * clock, faults, ended sessions and socket messages. A hook checks where each request comes from
 * before its handler runs. The handlers change the given data object in place, and reach open
 * sockets through live.
 */
import type {FastifyInstance, FastifyRequest} from 'fastify';

import type {Account} from './accounts';
import {stopClock} from './clock';
import {accountByEmail, freshData, type Data, type Fault} from './data';
import {letAnswersGo} from './faults';
import type {Live} from './live';
import {pushesFor} from './pushes';
import {Refusal} from './refusal';
import {endSessionsOf} from './tokens';

function fromThisComputer({socket}: FastifyRequest['raw']): boolean {
  // A socket that serves both IPv4 and IPv6 shows IPv4 callers with this prefix. The last
  // comparison below covers a computer that calls itself by its network address, where both ends
  // are the same.
  const address = (socket.remoteAddress ?? '').replace('::ffff:', '');
  return address === '::1' || address.startsWith('127.') || socket.remoteAddress === socket.localAddress;
}

/**
 * Gives 0 if no user is named, which "/pushes" takes as everyone. A query holds text, so "7"
 * becomes 7.
 */
const userIdOf = (fields: unknown) => Number((fields as {user_id?: unknown} | undefined)?.user_id ?? 0);

/** Lets tests, and people who try the app, inspect the server and cause faults. */
export function controlRoutes(app: FastifyInstance, data: Data, live: Live): void {
  // Fastify applies a hook to the instance it is added to and to those inside it. On an instance
  // shared with the routes for phones, it would refuse the phones too.
  app.addHook('onRequest', async (request) => {
    if (!fromThisComputer(request.raw)) throw new Refusal(403, 'answered to this computer only');
  });

  /** Adds a list that can be read with GET, or with POST like all other control requests. */
  function list(path: string, read: (userId: number) => unknown): void {
    app.get(path, ({query}) => read(userIdOf(query)));
    app.post(path, ({body}) => read(userIdOf(body)));
  }

  list('/requests', () => data.requests);
  list('/sockets', () => data.socketMessages);
  list('/pushes', (userId) => (userId ? pushesFor(data, userId) : data.pushes));
  list('/mails', () => data.mails);
  // JSON would turn a Set or a Map into {}, so members become an array, and images an object of
  // base64 texts by number.
  list('/events', () =>
    [...data.events.values()].map(({images, members, ...event}) => ({
      ...event,
      members: [...members],
      images: Object.fromEntries([...images].map(([number, image]) => [number, image.toString('base64')])),
    })),
  );

  // Held answers must go before the new data comes, because freshData brings an empty heldAnswers
  // and the old functions would be lost. Object.assign keeps the object that the routes hold, but
  // replaces its maps and arrays.
  app.post('/reset', () => {
    live.drop();
    stopClock(undefined);
    letAnswersGo(data);
    Object.assign(data, freshData());
    return {ok: true};
  });

  /** Stops the clock at the given time. Without one, the clock shows this computer's time again. */
  app.post<{Body: {time?: string} | undefined}>('/clock', ({body}) => {
    const at = body?.time === undefined ? undefined : Date.parse(body.time);
    // Only unreadable text gives NaN. A missing time stays undefined, passes, and lets the clock
    // run.
    if (Number.isNaN(at)) throw new Refusal(400, 'name a time such as 2026-03-05T16:00:00Z');
    stopClock(at);
    return {ok: true};
  });

  app.post<{Body: Partial<Fault> | undefined}>('/faults', ({body}) => {
    const {method, path, status, body: answer, delayMs, hold, drop, times = 1} = body ?? {};
    // Comparing with undefined lets a null body count as a fault, while a delay of 0 doesn't.
    if (status === undefined && answer === undefined && !delayMs && !hold && !drop) {
      throw new Refusal(400, 'name one or more of status, body, delayMs, hold, drop');
    }
    data.faults.push({method, path, times, status, body: answer, delayMs, hold, drop});
    return {ok: true};
  });

  app.post('/faults/release', () => {
    letAnswersGo(data);
    return {ok: true};
  });

  app.post('/faults/clear', () => {
    // Answers already held stay held until "/faults/release".
    data.faults.length = 0;
    return {ok: true};
  });

  app.post('/expire', ({body}) => {
    endSessionsOf(data, userIdOf(body));
    return {ok: true};
  });

  app.post<{Body: (Partial<Account> & {locked?: boolean}) | undefined}>('/account', ({body}) => {
    const account = accountByEmail(data, body?.email);
    if (!account) throw new Refusal(404, 'no such account');
    const {locked, ...fields} = body!;
    // Fields replace whole values, so a features list isn't merged with the old one. Without
    // locked, the count of wrong passwords stays.
    Object.assign(account, fields, locked === undefined ? {} : {wrongPasswords: locked ? Infinity : 0});
    return {ok: true};
  });

  app.post('/socket/drop', ({body}) => {
    live.drop(userIdOf(body));
    return {ok: true};
  });

  app.post<{Body: {user_id?: number; message?: Record<string, unknown>} | undefined}>(
    '/socket/send',
    ({body}) => {
      live.inject(body?.message ?? {}, body?.user_id);
      return {ok: true};
    },
  );
}
