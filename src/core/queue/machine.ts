/**
 * The request queue itself: one request at a time, in order, through bad networks, expired tokens and changes of
 * user. It knows neither the store nor the network: both are handed to it, and so is the clock.
 *
 * It looks for work again and again. `line` has the requests in their order, `session` says which of them may go,
 * `failures` what becomes of one that failed.
 */
import {isRecord} from '@/core/fromOutside';
import {Logger} from '@/core/logger';

import {repeat, type After} from './clock';
import {decide, isPassing, isSignIn, type Decision} from './failures';
import {tell, type QueueHost} from './host';
import {newItem, NOT_SENT, OTHER_USER, OUTDATED, payloadOf, type Item} from './item';
import {createKeyMap, isCreating, newPairs} from './keyMap';
import {createLine, isList} from './line';
import {ping} from './ping';
import {createReminder} from './reminder';
import {createSession} from './session';
import type {Transport} from './transport';
import type {NewRequest, Precheck, Queued, QueuedRequest, RequestResult} from './types';

const SECOND = 1000;
const PASS_EVERY = SECOND;
const SLOWEST_PASS = 8 * SECOND;
const TIMEOUT = 60 * SECOND;
const SHORT_TIMEOUT = 3 * SECOND;
const PING_WHILE_SLOW = 3 * SECOND;
const PING_WHILE_OFFLINE = 5 * SECOND;
/** For what goes out now or never. */
const PATIENCE = 30 * SECOND;

const GIVEN_UP: RequestResult = {ok: false, problem: 'CANCEL_ERROR', data: NOT_SENT};
const TOO_LATE: RequestResult = {ok: false, problem: 'CANCEL_ERROR', data: OUTDATED};
const NOT_MADE: RequestResult = {ok: false, problem: 'UNKNOWN_ERROR'};

export function createMachine(transport: Transport, after: After, host: QueueHost) {
  let baseUrl = '';
  let running = false;
  let connected = true;
  /** The wait between two passes: longer while the network loses requests. */
  let delay = PASS_EVERY;
  let inFlight: Item | undefined;
  let stopPass = () => {};
  let stopPings = () => {};

  const line = createLine();
  const keys = createKeyMap((map, gained) => tell(() => host.keyMapChanged(map, gained)));
  const session = createSession(line, host, (bearer) =>
    transport({method: 'GET', url: urlOf('/token/valid'), bearer, timeout: SHORT_TIMEOUT}),
  );
  const reminder = createReminder(after, () => {
    wake();
    tell(() => host.sendAgain());
  });

  // ---- the loop ----

  /** Looks for work, sends at most one request, and plans the next pass. */
  function pass(): void {
    const item = next();
    if (!item) return plan(delay);
    inFlight = item;
    void sendItem(item)
      .catch(() => PASS_EVERY)
      .then((wait) => {
        inFlight = undefined;
        plan(wait);
      });
  }

  function plan(wait: number): void {
    stopPass();
    if (running) stopPass = after(wait, pass);
  }

  function next(): Item | undefined {
    line.cancel((item) => item.request.nowOrNever === true && !mayGo(item), GIVEN_UP);
    if (session.isPaused() || !connected) line.dropSuperseded();
    if (!connected) return undefined;
    if (!session.isPaused()) line.clearHead();
    return line.first((item) => !item.resting && !line.isHeldBack(item) && session.lets(item));
  }

  const mayGo = (item: Item) => connected && session.lets(item);

  /** Gives the wait before the next pass, as what follows it does. */
  async function sendItem(item: Item): Promise<number> {
    const {signal} = item.cancel;
    if (item.request.isOutdated?.()) return giveUp(item, TOO_LATE);
    let result: RequestResult | undefined;
    try {
      result = await knownAnswer(item);
      if (signal.aborted) return 0; // its caller knows already, or it goes out again later
      result ??= await send(item, item.request);
    } catch (error) {
      Logger.logError(`Request queue: ${item.request.endPoint} could not be made. ${(error as Error)?.name}`);
      return giveUp(item, NOT_MADE);
    }
    if (signal.aborted) return 0;
    if (lacksId(item, result)) result = {...result, ...NOT_MADE};
    return result.ok ? succeeded(item, result) : failed(item, result);
  }

  /** What this phone has made has reached the server only once it has an id there. */
  const lacksId = ({request}: Item, {ok, data}: RequestResult) =>
    ok && request.localIds !== undefined && !newPairs(request, data).length;

  function giveUp(item: Item, why: RequestResult): number {
    line.remove(item);
    item.reject(why);
    return 0;
  }

  const send = ({request, cancel}: Item, asked: Precheck | QueuedRequest) =>
    transport({
      ...{method: asked.method, url: urlOf(asked.endPoint), payload: payloadOf(asked, keys.all())},
      bearer: request.bearer ?? session.getToken(),
      timeout: request.retry === false ? SHORT_TIMEOUT : TIMEOUT,
      signal: cancel.signal,
    });

  /** The answer of a request that needn't go out. It has no status, as the server may hold something newer by now. */
  async function knownAnswer(item: Item): Promise<RequestResult | undefined> {
    const {precheck, retryCount} = item.request;
    if (!precheck || !(retryCount || item.oddFailures || precheck.isNeeded())) return undefined;
    const result = await send(item, precheck);
    if (result.problem === 'SERVER_ERROR' && precheck.isWaived?.()) return undefined;
    if (!result.ok) return result;
    const data = precheck.find(result.data);
    return data && {ok: true, data};
  }

  const urlOf = (endPoint: string) => `${baseUrl.replace(/\/$/, '')}/${endPoint.replace(/^\//, '')}`;

  function succeeded(item: Item, result: RequestResult): number {
    const {request} = item;
    const newToken = session.newToken(item, result.data);
    const userId = isRecord(result.data) ? result.data.user_id : undefined;
    if (newToken && request.onlyFor && request.onlyFor !== Number(userId)) {
      turnAway(item, newToken);
      return 0;
    }
    line.remove(item);
    delay = PASS_EVERY;
    if (newToken) {
      session.begin(newToken, item, userId);
      wake(); // under another token the server may decide otherwise
    }
    tell(() => host.badConnection(false));
    keys.learnFrom(request, result.data);
    session.endAfter(request);
    item.resolve(result);
    return 0;
  }

  /** What waits goes on waiting for its own user, and the other session ends. */
  function turnAway(item: Item, bearer: string): void {
    session.pause('Somebody else has signed in. Pausing Queue.');
    line.remove(item);
    item.reject({ok: false, problem: 'CANCEL_ERROR', data: OTHER_USER});
    add({method: 'POST', endPoint: '/logout', payload: {}, bearer});
  }

  async function failed(item: Item, result: RequestResult): Promise<number> {
    const {pause, then, token, ownerChanged} = decide(item, result);
    if (pause) session.pause(pause);
    // Whoever signs out may empty the line while a request is on its way: there is nothing left to repeat.
    const wait = carryOut(line.has(item) ? then : 'drop', item, result);
    if (token === 'expired') session.expired();
    if (token === 'rejected') session.rejected();
    if (token === 'doubtful') await session.check();
    const payload = payloadOf({...item.request, prepare: undefined}, keys.all());
    if (ownerChanged) tell(() => host.ownerChanged({...item.request, payload}));
    return wait;
  }

  function carryOut(then: Decision['then'], item: Item, result: RequestResult): number {
    const {request} = item;
    switch (then) {
      case 'drop':
        line.remove(item);
        item.reject(result);
        session.endAfter(request);
        if (isPassing(result)) reminder.afterFailure(result);
        delay = PASS_EVERY;
        return 0;
      case 'keep':
        if (!request.lasting && !request.awaitsSignIn) item.reject(result);
        return 0;
      case 'rest':
        item.resting = true;
        session.endAfter(request);
        reminder.afterFailure(result);
        delay = PASS_EVERY;
        return 0;
      case 'again':
        item.oddFailures += 1;
        return delay;
      case 'slower': {
        delay = Math.min(2 * delay, SLOWEST_PASS);
        const retryCount = (request.retryCount ?? 0) + 1;
        request.retryCount = retryCount;
        tell(() => host.badConnection(true));
        tell(() => request.onRetrying?.(retryCount, result.problem!, delay));
        return delay;
      }
    }
  }

  /** The faults that requests rest for may have passed. */
  function wake(): void {
    for (const item of line.items().filter(({resting}) => resting)) {
      item.resting = false;
      item.request.retryCount = 0;
      item.oddFailures = 0;
    }
  }

  /** While something is wrong, the server is asked now and then, one question at a time. */
  function startPings(): void {
    stopPings();
    const stops = [
      repeat(after, PING_WHILE_SLOW, async () => {
        if (delay !== PASS_EVERY && (await askServer(SHORT_TIMEOUT)).ok) delay = PASS_EVERY;
      }),
      repeat(after, PING_WHILE_OFFLINE, async () => {
        if (!connected && (await askServer(SHORT_TIMEOUT)).status) tell(() => host.serverAnswers());
      }),
    ];
    stopPings = () => stops.forEach((stop) => stop());
  }

  const askServer = (timeout = TIMEOUT): Promise<RequestResult> => ping(transport, urlOf('/ping'), timeout);

  // ---- what the app calls ----

  /** With priority it goes to the front, behind the last sign-out. A sign-in lets a paused queue send again. */
  function add<Data = any, LocalIds extends string = never>(
    request: NewRequest,
    priority = false,
    retry = true,
  ): Queued<Data, LocalIds> {
    if (startsSession(request)) cancelSignIns();
    line.supersede(request);
    line.leavePatient(request);
    const ofSignOut = {bearer: request.bearer ?? session.getToken(), lasting: true};
    const item = newItem(request.endPoint === '/logout' ? {...request, ...ofSignOut} : request, {
      priority,
      retry,
      userId: host.signedInUser(),
    });
    if (priority) session.joinInFront(item);
    else line.join(item);
    if (request.nowOrNever) limit(item);
    if (inFlight && isList(inFlight) && !isList(item)) interrupt(inFlight);
    if (priority || request.method === 'GET' || isList(item)) hurry();
    return item.request as Queued<Data, LocalIds>;
  }

  /**
   * Somebody waits for an answer: it doesn't wait for the next pass. What was entered before goes out before it, so no
   * older copy comes back. What is only entered waits for that pass, and goes up as one.
   */
  function hurry(): void {
    if (!inFlight && delay === PASS_EVERY) plan(0);
  }

  /** Nothing waits for a list: it is given up on its way, and loaded again afterwards. */
  function interrupt(item: Item): void {
    item.cancel.abort();
    item.cancel = new AbortController();
  }

  /** After some time the user hears that it wasn't sent, or that nobody knows whether it was. */
  function limit(item: Item): void {
    const isThis = (other: Item) => other === item;
    if (!mayGo(item)) return line.cancel(isThis, GIVEN_UP);
    const stop = after(PATIENCE, () =>
      line.cancel(isThis, item === inFlight ? {ok: false, problem: 'TIMEOUT_ERROR'} : GIVEN_UP),
    );
    item.request.promise.then(stop, stop);
  }

  const startsSession = ({method, endPoint}: QueuedRequest) => method === 'POST' && isSignIn(endPoint);

  /** So that a sign-in which was given up doesn't change the user later. It has failed: nothing else goes out. */
  function cancelSignIns(): void {
    const isOne = ({request}: Item) => startsSession(request);
    if (line.items().some(isOne)) session.pause();
    line.cancel(isOne);
  }

  return {
    /** The first pass runs at once: requests that were added before go out now. */
    createQueue(url: string, _testing = false, withToken?: string): void {
      baseUrl = url;
      running = true;
      connected = true;
      reminder.networkChanged();
      if (withToken !== undefined) session.setToken(withToken);
      startPings();
      wake();
      stopPass();
      if (!inFlight) pass();
    },
    add,
    resume: (request: NewRequest): Queued => add(request, session.isPaused()),
    pause: () => session.pause(),
    unpause: session.resume,
    logout(clear = false): void {
      cancelSignIns();
      wake(); // a last try under this token
      if (clear) line.cancel((item) => item !== inFlight && item.request.bearer === undefined);
      line.signOut(clear);
    },
    cancelSignIns,
    getToken: session.getToken,
    getFormerToken: session.getFormerToken,
    setToken: session.setToken,
    setTokenExpired: session.onExpired,
    /** Asks beside the line, which may be paused. */
    checkToken: session.check,

    /** Gives whether the phone was offline until now. */
    setConnected(flag: boolean): boolean {
      const cameBack = !connected && flag;
      connected = flag;
      if (cameBack) reminder.networkChanged();
      return cameBack;
    },
    ping: () => askServer(),
    /** Goes out at once and once, beside the line: no entry waits for the answer. */
    ask: <Data>({method, endPoint, payload}: NewRequest) =>
      transport({
        method,
        url: urlOf(endPoint),
        payload,
        bearer: session.getToken(),
        timeout: TIMEOUT,
      }) as Promise<RequestResult<Data>>,
    /** For what was refused, and the phone still holds. */
    tryLater: reminder.afterFailure,

    getKmap: keys.all,
    setKmap: keys.replace,
    getServerIdFromKmap: keys.serverIdOf,
    addServerKey: keys.localIdOf,
    forgetServerKey: keys.forget,
    /** A request that will bring the server id of this record still waits or is on its way. */
    isCreating: (localId: string): boolean => line.items().some(({request}) => isCreating(request, localId)),

    /** Ends all work and forgets everything. */
    stop(): void {
      running = false;
      stopPass();
      stopPings();
      reminder.stop();
      line.cancel(() => true);
      line.clear();
      session.forget();
      delay = PASS_EVERY;
    },
  };
}
