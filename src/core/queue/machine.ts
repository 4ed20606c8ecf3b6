/**
 * The request queue itself: one request at a time, in order, through bad networks, expired tokens and changes of
 * user. It knows neither the store nor the network: both are handed to it, and so is the clock.
 */
import {Logger} from '@/core/logger';
import {randomUuid} from '@/platform/random';

import {repeat, type After} from './clock';
import {decide, isPassing, isSignIn, OUTDATED} from './failures';
import {generateLocalIDs, getLocalID, getServerID, newPairs, withServerIds} from './keyMap';
import {createLine, type Item} from './line';
import {ping} from './ping';
import {createReminder} from './reminder';
import type {Transport} from './transport';
import {
  type KeyMapEntry,
  type NewRequest,
  type Queued,
  type QueuedRequest,
  type RequestResult,
} from './types';

/** What the queue asks of the app, and what it tells it. */
export interface QueueHost {
  /** Whose requests they are; 0 while nobody is signed in. */
  signedInUser(): number;
  /** An answer brought a new token. */
  tokenCame(token: string): void;
  /** The session of the present token has ended. */
  tokenEnded(): void;
  /** Some answers bring server ids for records made on this phone. */
  keyMapChanged(map: KeyMapEntry[], gained: readonly KeyMapEntry[]): void;
  /** Requests have to be repeated, or go through again. */
  badConnection(bad: boolean): void;
  ownerChanged(request: QueuedRequest): void;
  /** The server answers although the app counts as offline. */
  serverAnswers(): void;
  /**
   * Some time ago requests were given up, for a reason that passes, or uploads went through that may have been
   * replaced. The phone still holds what was entered.
   */
  sendAgain(): void;
}

const SECOND = 1000;
const PASS_EVERY = SECOND;
const SLOWEST_PASS = 8 * SECOND;
const TIMEOUT = 60 * SECOND;
const SHORT_TIMEOUT = 3 * SECOND;
const PING_WHILE_SLOW = 3 * SECOND;
const PING_WHILE_OFFLINE = 5 * SECOND;

const tokenIn = (data: unknown): string | undefined => {
  const token = data && typeof data === 'object' && Object.hasOwn(data, 'Token') && (data as any).Token;
  return typeof token === 'string' && token ? token : undefined;
};

export function createMachine(transport: Transport, after: After, host: QueueHost) {
  const line = createLine();
  let baseUrl = '';
  let paused = false;
  let connected = true;
  let token = '';
  let tokenIsExpired = false;
  let kmap: KeyMapEntry[] = [];
  let delay = PASS_EVERY;
  let inFlight: Item | undefined;
  let running = false;
  let onTokenExpired: ((expired: boolean) => void) | undefined;
  let stopPass = () => {};
  let stopPings = () => {};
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
    sendItem(item)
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
    if (paused || !connected) line.dropSuperseded();
    if (!connected) return undefined;
    if (!paused) line.clearHead();
    return line.first(mayGo);
  }

  /** What needs no session passes whatever waits for one. */
  function mayGo(item: Item): boolean {
    const {request, priority} = item;
    if (item.resting || line.isHeldBack(item)) return false;
    if (request.bearer !== undefined) return true;
    if (paused) return priority && !isSignIn(request.endPoint);
    return priority || token !== '';
  }

  /** Gives the wait before the next pass. */
  async function sendItem(item: Item): Promise<number> {
    const {request} = item;
    if (request.isOutdated?.()) {
      line.remove(item);
      item.reject({ok: false, problem: 'CANCEL_ERROR', data: OUTDATED});
      return 0;
    }
    if (request.prepare) {
      try {
        request.payload = {...request.prepare(), ...request.payload};
        delete request.prepare;
      } catch (error) {
        Logger.logError(`Request queue: ${request.endPoint} could not be made. ${(error as Error)?.name}`);
        line.remove(item);
        item.reject({ok: false, problem: 'UNKNOWN_ERROR'});
        return 0;
      }
    }
    if (request.localValues) {
      request.payload = withServerIds(kmap, request);
      delete request.localValues;
    }
    const result = await transport({
      method: request.method,
      url: urlOf(request.endPoint),
      payload: request.payload,
      bearer: request.bearer ?? token,
      timeout: request.retry === false ? SHORT_TIMEOUT : TIMEOUT,
      signal: item.cancel.signal,
    });
    if (item.cancel.signal.aborted) return 0; // its caller knows already
    return result.ok ? succeeded(item, result) : failed(item, result);
  }

  const urlOf = (endPoint: string) => `${baseUrl.replace(/\/$/, '')}/${endPoint.replace(/^\//, '')}`;

  /** A fault in what the app does with the news must not cost an entry. */
  function tell(news: () => void): void {
    try {
      news();
    } catch (error) {
      Logger.logError(`Request queue: the app could not take the news. ${(error as Error)?.name}`);
    }
  }

  function succeeded(item: Item, result: RequestResult): number {
    const {request} = item;
    const newToken = request.bearer === undefined ? tokenIn(result.data) : undefined;
    const counts = newToken !== undefined && !line.endedBySignOut(item);
    line.remove(item);
    delay = PASS_EVERY;
    const gained = newPairs(request, result.data);
    if (gained.length) kmap = [...kmap, ...gained];
    if (counts) {
      dropRequestsOfOthers(result.data.user_id);
      if (isSignIn(request.endPoint)) paused = false; // a code was started while it was on its way
      tell(() => host.tokenCame(newToken));
    }
    tell(() => host.badConnection(false));
    tell(() => host.keyMapChanged(kmap, gained));
    endSession(request);
    item.resolve(result);
    return 0;
  }

  async function failed(item: Item, result: RequestResult): Promise<number> {
    const {request} = item;
    const decision = decide({
      endPoint: request.endPoint,
      result,
      ownCredential: request.bearer !== undefined,
      priority: item.priority,
      retry: request.retry !== false,
      lasting: request.lasting === true,
      repeats: Math.max(request.retryCount ?? 0, item.oddFailures),
    });
    if (decision.pause) {
      Logger.logError(decision.pause);
      paused = true;
    }

    if (decision.then === 'drop' || !line.has(item)) {
      line.remove(item);
      delay = PASS_EVERY;
      item.reject(result);
      endSession(request);
      if (isPassing(result)) reminder.afterFailure(result);
    }
    if (decision.then === 'rest' && line.has(item)) {
      item.resting = true;
      delay = PASS_EVERY;
      endSession(request);
      reminder.afterFailure(result);
    }
    if (decision.then === 'keep') {
      item.reject(result);
      tokenIsExpired = true;
      letSignInsPass();
    }
    if (decision.askToSignIn && (decision.then === 'keep' || host.signedInUser()))
      tell(() => onTokenExpired?.(true));
    if (decision.checkSession) await checkSession();
    if (decision.ownerChanged) tell(() => host.ownerChanged(request));
    if (decision.then === 'again') item.oddFailures += 1;
    if (decision.then === 'slower' && line.has(item)) {
      delay = Math.min(2 * delay, SLOWEST_PASS);
      request.retryCount = (request.retryCount ?? 0) + 1;
      tell(() => host.badConnection(true));
      tell(() => request.onRetrying?.(request.retryCount!, result.problem!, delay));
    }
    return decision.then === 'slower' || decision.then === 'again' ? delay : 0;
  }

  function wake(): void {
    for (const item of line.items().filter(({resting}) => resting)) {
      item.resting = false;
      item.request.retryCount = 0;
      item.oddFailures = 0;
    }
  }

  // ---- sessions ----

  /** After a refusal that may have meant the session. Without an answer the work goes on. */
  async function checkSession(): Promise<void> {
    const asked = token;
    const {status} = await transport({
      method: 'GET',
      url: urlOf('/token/valid'),
      bearer: asked,
      timeout: SHORT_TIMEOUT,
    });
    if ((status !== 401 && status !== 403) || asked !== token) return;
    Logger.logError('The session has ended. Pausing Queue.');
    paused = true;
    if (host.signedInUser()) tell(() => onTokenExpired?.(true));
  }

  /** A sign-in that waits behind an upload with an expired token would wait for ever. */
  function letSignInsPass(): void {
    if (line.bringToFront(({request, priority}) => priority && isSignIn(request.endPoint))) paused = false;
  }

  /** What one user entered never goes out in the name of another. A code from before the sign-in is this user's now. */
  function dropRequestsOfOthers(userId: unknown): void {
    if (userId === undefined) return;
    const ofSession = ({request}: Item) => request.bearer === undefined;
    line.cancel((item) => ofSession(item) && item.userId !== 0 && item.userId !== Number(userId));
    for (const item of line.items().filter(ofSession)) item.userId = Number(userId);
  }

  /** After a sign-out, whether the server heard of it or not, nothing more goes out under that token. */
  function endSession({endPoint, bearer}: QueuedRequest): void {
    if (endPoint !== '/logout' || bearer !== token) return;
    token = '';
    tell(() => host.tokenEnded());
  }

  /** So that a sign-in which could not be sent doesn't change the user later. */
  function cancelSignIns(): void {
    line.cancel(({request}) => request.method === 'POST' && isSignIn(request.endPoint));
  }

  // ---- what the app calls ----

  function add(request: NewRequest, priority = false, retry = true): Queued {
    if (request.method === 'POST' && isSignIn(request.endPoint)) cancelSignIns();
    const ownCredential =
      request.endPoint === '/logout' ? {bearer: request.bearer ?? token, lasting: true} : {};
    line.supersede(request);

    let settle!: Pick<Item, 'resolve' | 'reject'>;
    const promise = new Promise<RequestResult>((resolve, reject) => {
      settle = {resolve, reject};
    });
    promise.catch(() => undefined); // a caller may not care
    const queued = {...request, ...ownCredential, ...generateLocalIDs(request), retry, promise} as Queued;
    const item: Item = {
      ...settle,
      request: queued,
      superseded: false,
      priority: priority && queued.bearer === undefined,
      userId: host.signedInUser(),
      oddFailures: 0,
      resting: false,
      event: request.payload?.patient_scenario_id,
      cancel: new AbortController(),
    };
    if (priority) {
      const nothingElseCanGo = tokenIsExpired || !token;
      line.joinInFront(item, nothingElseCanGo && item.priority);
      // A forgotten password, say, gets through by itself and must not let a code go that waits for a sign-in.
      paused &&= item.priority && !isSignIn(request.endPoint);
    } else line.join(item);
    return queued;
  }

  const askServer = (timeout = TIMEOUT): Promise<RequestResult> => ping(transport, urlOf('/ping'), timeout);

  /** While all is not well the server is asked now and then, one question at a time. */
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

  return {
    /** The first pass runs at once: requests that were added before go out now. */
    createQueue(url: string, _testing = false, withToken?: string): void {
      baseUrl = url;
      running = true;
      connected = true;
      reminder.networkChanged();
      if (withToken !== undefined) token = withToken;
      startPings();
      wake();
      stopPass();
      if (!inFlight) pass();
    },
    add,
    logout(clear = false): void {
      cancelSignIns();
      wake(); // a last try under this token
      line.signOut(clear);
    },
    pause(): void {
      paused = true;
    },
    unpause(): void {
      paused = false;
    },
    resume: (request: NewRequest): Queued => add(request, paused),
    ping: () => askServer(),
    getServerIdFromKmap: (localId: string): number => getServerID(kmap, localId),
    addServerKey(serverId: number | string): string {
      const serverID = Number(serverId);
      const known = getLocalID(kmap, serverID);
      if (known) return known;
      const localID = randomUuid();
      kmap = [...kmap, {localID, serverID}];
      host.keyMapChanged(kmap, []); // no record on this phone waits for it
      return localID;
    },
    /** The server has this record no more: it can be created anew. */
    forgetServerKey(localId: string): void {
      kmap = kmap.filter(({localID}) => localID !== localId);
      host.keyMapChanged(kmap, []);
    },
    /** A request that will bring the server id of this record still waits or is on its way. */
    isCreating: (localId: string): boolean =>
      line
        .items()
        .some(({request}) =>
          request.waitFor?.some((name) => (request as unknown as Record<string, unknown>)[name] === localId),
        ),
    setKmap(map: KeyMapEntry[]): void {
      kmap = map;
    },
    getKmap: () => kmap,
    setToken(text: string): void {
      token = text;
      tokenIsExpired = false;
    },
    getToken: () => token,
    setTokenExpired(callback: (expired: boolean) => void): void {
      onTokenExpired = callback;
    },
    /** Gives whether the phone was offline until now. */
    setConnected(flag: boolean): boolean {
      const cameBack = !connected && flag;
      connected = flag;
      if (cameBack) reminder.networkChanged();
      return cameBack;
    },
    cancelSignIns,
    lookAgain: reminder.lookAgain,
    /** Ends all work and forgets everything. */
    stop(): void {
      running = false;
      stopPass();
      stopPings();
      reminder.stop();
      line.cancel(() => true);
      line.clear();
      kmap = [];
      token = '';
      paused = false;
      tokenIsExpired = false;
      onTokenExpired = undefined;
      delay = PASS_EVERY;
    },
  };
}
