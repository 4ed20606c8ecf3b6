/**
 * Random days of a phone: the network and answers get lost, sessions end, users change, and the phone restarts. In the
 * end the server must have the right entries under the right names. If a day fails, the test looks for the shortest day
 * that still fails, and prints what happened on it. More days: `SEED=1000 DAYS=2000 npx jest badDays`.
 */
import {array, assert, asyncProperty, nat, noShrink} from 'fast-check';

import {Logger} from '@/core/logger';

import {isPassing} from './failures';
import {createMachine} from './machine';
import {TestClock} from './testClock';
import type {WireRequest} from './transport';
import type {Problem, QueuedRequest, RequestResult} from './types';

beforeAll(() => Logger.setLogLevel(0));

/**
 * Unless the environment sets another seed, each run lives through the same 250 days, so a failure
 * can be repeated.
 */
const SEED = Number(process.env.SEED ?? 1);
const DAYS = Number(process.env.DAYS ?? 250);
const SERVER = 'http://server/v1';
const CREATE = '/patient/scenario';
const UPDATE = '/patient/scenario/value';
/**
 * One field with two uses: the answer to a creation brings the server's id in it, and an update
 * names its event by it. The phone puts its local id there, which the queue has to replace.
 */
const ID = 'patient_scenario_id';
/** The credential of requests for help, which need no user. */
const SUPPORT = 'support';

/** The same numbers for the same seed. */
function randomFrom(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

/** A day is a list of numbers: each one decides on what happens next, and on everything that is left to chance then. */
const days = array(noShrink(nat()), {maxLength: 80, size: 'max'});

/**
 * Written by both sides: the phone counts the updates that it makes, the server the creations that
 * it accepts. The checks compare the two.
 */
interface EventMade {
  localId: string;
  /** 0: a code that was started before sign-in. */
  userId: number;
  updates: number;
  created: number;
  /** How often the phone can't have heard that the event was created. */
  unheard: number;
}

/** A request, as its author sees it. */
interface Entry {
  userId: number;
  /**
   * Compared with the time of the sign-in, to see whether an entry made by nobody went out too
   * early.
   */
  madeAt: number;
  event?: EventMade;
  /** Which update of the event it is. */
  update?: number;
  /**
   * Set once. An empty object marks an entry that a restart or a sign-out has ended: whatever is
   * heard of it later is ignored, and it doesn't count as waiting.
   */
  outcome?: Partial<RequestResult>;
}

/** Gives the diary of the day if something went wrong. */
async function live(day: readonly number[]): Promise<string[]> {
  let random = randomFrom(0);
  // An empty list gives undefined, which `update` relies on when the author has no event.
  const pick = <T>(list: readonly T[]): T | undefined => list[Math.floor(random() * list.length)];
  const clock = new TestClock();
  const diary: string[] = [];
  let isWrong = false;
  const note = (text: string) => void diary.push(`${Math.round(clock.now)} ${text}`);
  const wrong = (text: string) => {
    note(`WRONG: ${text}`);
    isWrong = true;
  };

  const entries: Entry[] = [];
  const events: EventMade[] = [];

  // ---- the server ----
  const sessions = new Map<string, {userId: number; ended: boolean; since: number}>();
  // The server's id of an event is its position here plus 1: the first record has id 1.
  const records: {event: EventMade; update: number}[] = [];

  function newToken(userId: number, since = clock.now): string {
    // Sessions are never deleted, so the size makes each token unique: 7.0, then 7.1 for the next
    // one of user 7.
    const token = `${userId}.${sessions.size}`;
    sessions.set(token, {userId, ended: false, since});
    return token;
  }

  function answerTo({url, payload = {}, bearer = ''}: WireRequest): Partial<RequestResult> {
    const path = url.replace(SERVER, '');
    const session = sessions.get(bearer);
    // Requests without an entry number, such as sign-ins and refreshes, find nothing here and are
    // not checked as entries.
    const entry = entries[Number(payload.entry)];
    if (path === '/token') {
      if (payload.wrong) return {status: 403, data: 'Invalid user'};
      return {status: 200, data: {Token: newToken(Number(payload.userId)), user_id: payload.userId}};
    }
    if (path === '/nonce') return {status: 401, data: 'Not a valid nonce'};
    if (path === '/user/password/token') return {status: 200};
    if (path === '/logout' && session) session.ended = true;
    // Answered before the session is looked at, because this credential belongs to no session.
    if (path === '/help') return bearer === SUPPORT ? {status: 200} : {status: 403, data: 'Unknown'};
    if (entry && !session) wrong(`${path} without a session`);
    if (!session || session.ended) return {status: 401, data: 'token is expired'};
    // The new token inherits the time of the sign-in. Otherwise a refresh would look like somebody
    // signing in, and the check for entries made before sign-in would miss a fault.
    if (path === '/refresh') return {status: 200, data: {Token: newToken(session.userId, session.since)}};
    return entry ? take(path, payload, entry, session) : {status: 200};
  }

  function take(
    path: string,
    payload: Record<string, unknown>,
    {userId, madeAt, event, update, outcome}: Entry,
    session: {userId: number; since: number},
  ): Partial<RequestResult> {
    // An entry with an author may go out only under that author's session. One without needs a
    // sign-in or a PIN after it was made: made at 9000, with the last proof at 3000, it is too
    // early; after a PIN at 12000 it may go.
    if (userId && userId !== session.userId) wrong(`${path} of ${userId} in the name of ${session.userId}`);
    if (!userId && Math.max(session.since, phone.provedAt) < madeAt)
      wrong(`${path} before anybody signed in`);
    // Told of an expired session, an entry still goes out after the next sign-in.
    if (outcome && outcome.status !== 401) wrong(`${path} once more after its end`);
    if (path === CREATE) {
      event!.created += 1;
      // A repeated creation makes a second record with a new id, as the server doesn't recognise
      // the event.
      records.push({event: event!, update: 0});
      return {status: 200, data: {[ID]: records.length}};
    }
    if (path !== UPDATE) return {status: 200};
    const record = records[Number(payload[ID]) - 1];
    // Tolerated only while the phone can't know the id. With one creation and its answer lost, 1 >
    // 1 is false; with the answer heard, 1 > 0 means that the queue should have filled in the id.
    if (!record && event!.created > event!.unheard) wrong('an update that names no event');
    if (!record) return {status: 400, data: 'no such event'};
    if (record.event !== event) wrong('an update of another event');
    // The same update may come twice, since its first answer may have got lost. Going back is
    // wrong: 3 after 3 passes, 2 after 3 does not.
    if (update! < record.update) wrong(`update ${update} after ${record.update}`);
    record.update = update!;
    return {status: 200};
  }

  // ---- the way there ----
  const weather = {lost: 0, unheard: 0, odd: 0, fault: 0};

  const transport = (request: WireRequest) =>
    new Promise<RequestResult>((resolve) => {
      const arrive = ({status, problem, data}: Partial<RequestResult>) => {
        const failure = status && status < 500 ? 'CLIENT_ERROR' : 'SERVER_ERROR';
        const ok = status === 200;
        if (!request.url.endsWith('/ping')) {
          const {method, url, payload, bearer} = request;
          note(`${method} ${url} ${JSON.stringify(payload)} as ${bearer}: ${status ?? problem}`);
        }
        resolve({ok, status, data, problem: ok ? undefined : (problem ?? failure)});
      };
      const wait = random() * 1500;
      let luck = random();
      // One draw is used up step by step, so at most one misfortune strikes and each keeps its own
      // chance. With `lost` 0.3 and `odd` 0.05, a draw of 0.33 leaves 0.03 after the first and
      // falls below 0 at the second.
      const strikes = (chance: number) => (luck -= chance) < 0;
      const lost = pick<Problem>(['NETWORK_ERROR', 'TIMEOUT_ERROR', 'CONNECTION_ERROR']);
      clock.after(wait, () => {
        // Cancelling helps only until the request arrives. After that the server has done its
        // work, and the answer still comes.
        if (request.signal?.aborted) return arrive({problem: 'CANCEL_ERROR'});
        if (strikes(weather.lost)) return arrive({problem: lost});
        if (strikes(weather.odd)) return arrive({problem: 'UNKNOWN_ERROR'});
        if (strikes(weather.fault)) return arrive({status: 500});
        // The server acts before it is decided whether the phone hears of it. That is how a
        // creation can succeed and still be repeated.
        const answer = answerTo(request);
        const isHeard = !strikes(weather.unheard);
        const {event} = entries[Number(request.payload?.entry)] ?? {};
        if (!isHeard && event && request.url.endsWith(CREATE)) event.unheard += 1;
        clock.after(wait, () => arrive(isHeard ? answer : {problem: lost}));
      });
    });

  // ---- the phone ----
  const phone = {userId: 0, signedIn: false, expired: false, token: '', provedAt: -1};
  const author = () => (phone.signedIn ? phone.userId : 0);

  function switchOn() {
    // The callbacks use the `queue` of this call, so one from a machine that was stopped can't set
    // a token on its successor.
    const queue = createMachine(transport, clock.after, {
      signedInUser: author,
      tokenCame(token) {
        queue.setToken(token);
        phone.token = token;
      },
      tokenEnded: () => (phone.token = ''),
      keyMapChanged: () => undefined,
      badConnection: () => undefined,
      ownerChanged: () => undefined,
      // Nothing else reports the connection as back, so after `offline` the queue depends on this
      // call.
      serverAnswers: () => queue.setConnected(true),
      sendAgain: () => undefined,
    });
    queue.setTokenExpired((expired) => (phone.expired = expired));
    queue.createQueue(SERVER);
    return queue;
  }
  let queue = switchOn();

  function send(endPoint: string, more: Partial<QueuedRequest> = {}, event?: EventMade, update?: number) {
    const entry: Entry = {userId: author(), madeAt: clock.now, event, update};
    // The payload carries the index of the entry, by which the server finds out who made it and
    // when.
    const payload = {...more.payload, entry: entries.push(entry) - 1};
    const settle = (outcome: RequestResult) => {
      if (entry.outcome) return; // ended with a restart or a sign-out
      // An update may count as sent without an answer only if a newer one has replaced it: with 3
      // updates made, number 2 may, number 3 may not. Creations are exempt, since their `update`
      // is undefined.
      const isNewest = event?.updates === update;
      if (outcome.ok && !outcome.status && isNewest) wrong(`${endPoint} counts as sent`);
      // A code from before sign-in belongs to the first who signs in, and goes with that user.
      const owner = entry.userId || event?.userId;
      if (outcome.problem === 'CANCEL_ERROR' && !owner) wrong(`${endPoint} was dropped`);
      if (more.lasting && isPassing(outcome) && !outcome.ok && outcome.problem !== 'CANCEL_ERROR')
        wrong(`${endPoint} was given up`);
      entry.outcome = outcome;
    };
    const request = queue.add({method: 'PUT', endPoint, ...more, payload});
    // A rejection brings a result of the same form, so one function handles both ends.
    request.promise.then(settle, settle);
    return {entry, request};
  }

  function create(): void {
    const event: EventMade = {localId: '', userId: author(), updates: 0, created: 0, unheard: 0};
    const {request} = send(CREATE, {method: 'POST', waitFor: [ID]}, event);
    event.localId = (request as unknown as Record<string, string>)[ID]!;
    events.push(event);
  }

  function letIn(userId: number): void {
    Object.assign(phone, {userId, signedIn: true, expired: false, provedAt: clock.now});
    for (const event of events) event.userId ||= userId; // a code from before is this user's now
  }

  function signIn(userId: number, withWrongPassword = false): void {
    const payload = {userId, wrong: withWrongPassword};
    queue.add({method: 'POST', endPoint: '/token', payload}, true).promise.then(
      () => {
        letIn(userId);
        // The queue must hold the new token by the time the caller hears of the sign-in, or the
        // next entry would go out under the old one.
        if (sessions.get(queue.getToken())?.userId !== userId) wrong('signed in under another token');
      },
      () => undefined,
    );
  }

  const whileSignedIn: Record<string, () => void> = {
    create,
    photo: () => void send('/photo'),
    status: () => void send('/status', {lasting: true}),
    refresh: () => void queue.add({method: 'POST', endPoint: '/refresh'}),
    // The user id and the token stay, so that `pin` can let the same person in again without a
    // request.
    lock: () => void (phone.signedIn = false),
    signInAgain: () => phone.expired && signIn(phone.userId, random() < 0.3),
    signOut() {
      const dropsAll = phone.expired && random() < 0.5;
      // These entries are given up on purpose. Marked as ended first, they aren't reported as lost
      // when the queue cancels them.
      if (dropsAll) entries.forEach((entry) => (entry.outcome ??= {}));
      Object.assign(phone, {signedIn: false, userId: 0});
      queue.logout(dropsAll);
      queue.resume({method: 'POST', endPoint: '/logout'});
    },
  };
  const whileSignedOut: Record<string, () => void> = {
    signIn: () => signIn(pick([7, 8])!, random() < 0.3),
    oldSignInCode: () => void queue.add({method: 'POST', endPoint: '/nonce'}, true),
    forgottenPassword: () => void queue.add({method: 'GET', endPoint: '/user/password/token'}, true),
    pin() {
      if (!phone.userId || !phone.token) return;
      queue.cancelSignIns();
      queue.unpause();
      letIn(phone.userId);
    },
    codeBeforeSignIn() {
      queue.pause();
      create();
    },
  };
  const always: Record<string, () => void> = {
    update() {
      // Signed out, the author is 0, so only codes started before sign-in can be updated then.
      const event = pick(events.filter(({userId}) => userId === author()));
      if (!event) return;
      event.updates += 1;
      send(UPDATE, {payload: {[ID]: event.localId}, localValues: [ID]}, event, event.updates);
    },
    help: () => void send('/help', {method: 'POST', bearer: SUPPORT, lasting: true}),
    offline: () => void queue.setConnected(false),
    // The phone isn't told. It finds out from the next 401.
    endOfSessions: () => sessions.forEach((session) => (session.ended = true)),
    // The chances add up to 1 at most, so even the worst storm keeps the one draw per request
    // meaningful.
    storm: () => Object.assign(weather, {lost: random() * 0.8, unheard: 0.1, odd: 0.05, fault: 0.05}),
    calm: () => Object.assign(weather, {lost: 0, unheard: 0, odd: 0, fault: 0}),
    restart() {
      // Only the key map and the token outlive a restart here. Waiting requests are gone, so their
      // entries are marked as ended.
      const keyMap = JSON.stringify(queue.getKmap());
      for (const entry of entries) entry.outcome ??= {};
      // Without an entry in the key map the phone has forgotten the event's creation, so another
      // one has to be allowed.
      for (const event of events)
        if (!queue.getServerIdFromKmap(event.localId)) event.unheard = event.created;
      queue.stop();
      phone.signedIn = false;
      // A code that belongs to nobody yet doesn't survive the restart.
      events.splice(0, events.length, ...events.filter(({userId}) => userId));
      queue = switchOn();
      queue.setKmap(JSON.parse(keyMap));
      queue.setToken(phone.token);
    },
  };

  signIn(7);
  await clock.pass(5000);
  for (const luck of day) {
    // Each step starts from its own number, so when shrinking removes other steps, this one still
    // begins with the same draws.
    random = randomFrom(luck);
    const possible = {...always, ...(phone.signedIn ? whileSignedIn : whileSignedOut)};
    // `update` is in the list three times, as it is the action that depends most on order and ids.
    const name = pick([...Object.keys(possible), 'update', 'update'])!;
    note(`-- ${name}`);
    possible[name]!();
    // The cube makes most pauses short, so that requests overlap: a draw of 0.5 waits 2.5 seconds,
    // and the longest is just under 20.
    await clock.pass(random() ** 3 * 20_000);
  }

  // ---- in the end all is well, and somebody works on ----
  note('-- the end');
  always.calm!();
  await clock.pass(100_000);
  // This request lets the phone discover a session that ended unnoticed, so that the sign-in below
  // takes place if it is needed.
  if (phone.signedIn) send('/photo');
  await clock.pass(30_000); // the queue may just have begun its longest wait
  if (!phone.signedIn || phone.expired) signIn(phone.userId || 7);
  await clock.pass(60_000);
  const {entry: last} = send('/photo');
  await clock.pass(30_000);
  if (last.outcome?.status !== 200) wrong('the queue has stopped');

  for (const {event, update, outcome} of entries) {
    // An update that a newer one has replaced may stay without an outcome. Everything else must
    // have ended by now.
    const isOutdated = event !== undefined && update !== undefined && update < event.updates;
    if (!outcome && !isOutdated) wrong('an entry waits for ever');
    const record = event && records[queue.getServerIdFromKmap(event.localId) - 1];
    // The record may be ahead of this update, because later ones overwrite it, but never behind.
    if (update && outcome?.status === 200 && !(record && record.update >= update))
      wrong('the server has lost an update that it took');
  }
  // One creation is due, and one more for each that the phone couldn't have heard of: with 1
  // unheard, 2 are fine and 3 are not.
  for (const {created, unheard} of events) if (created > 1 + unheard) wrong(`created ${created} times`);
  queue.stop();
  return isWrong ? diary : [];
}

test('entries reach the server once, in order and under the right name, on the worst of days', () =>
  assert(
    asyncProperty(days, async (day) => expect(await live(day)).toEqual([])),
    {seed: SEED, numRuns: DAYS, includeErrorInReport: true},
  ));
