/** What becomes of a request that failed: one table, read from the top. */
import type {Item} from './item';
import type {Problem, RequestResult} from './types';

interface Failure {
  endPoint: string;
  result: RequestResult;
  /** Sent with a credential of its own. */
  ownCredential: boolean;
  /** One of the requests that need no sign-in. */
  priority: boolean;
  /** False: the caller would rather know at once. */
  retry: boolean;
  /** Repeated until the server has decided. */
  lasting: boolean;
  /** How often it was repeated for this reason. */
  repeats: number;
}

export interface Decision {
  /**
   * `drop`: the caller is told, the request is gone. `keep`: the request waits for a new token, and the caller is told
   * unless the request is a lasting one. `slower`: again after a longer wait. `again`: again after the present wait.
   * `rest`: again later, while others go ahead.
   */
  then: 'drop' | 'keep' | 'slower' | 'again' | 'rest';
  /** Why nothing else goes out until somebody signs in. */
  pause?: string;
  /**
   * What the refusal says about the token. `doubtful`: either the session is over or only this request is refused. The
   * server is asked which.
   */
  token?: 'expired' | 'rejected' | 'doubtful';
  ownerChanged?: boolean;
}

const REPEATS = 5;
const NETWORK: readonly (Problem | undefined)[] = [
  'TIMEOUT_ERROR',
  'CONNECTION_ERROR',
  'NETWORK_ERROR',
  'CANCEL_ERROR',
];

const isPasswordSignIn = (endPoint: string): boolean => endPoint === '/token';
export const isSignIn = (endPoint: string): boolean => isPasswordSignIn(endPoint) || endPoint === '/nonce';

/** A proxy or the sign-in of a guest network has answered: the server itself sends records or plain text. */
export const isWebPage = (data: unknown): boolean => typeof data === 'string' && /^\s*</.test(data);

/** Whether the server itself has refused a request in these words. A proxy has a "not found" of its own. */
const says = ({status, data}: RequestResult, refusal: number, words: RegExp): boolean =>
  status === refusal && typeof data === 'string' && !isWebPage(data) && words.test(data);

export const isNoSuchEvent = (result: RequestResult): boolean => says(result, 404, /no such event/i);

/** The user may no longer see the event. */
export const isShutOut = (result: RequestResult): boolean => says(result, 403, /access to (this|the) event/i);

export const isNotOwner = (result: RequestResult): boolean => says(result, 400, /not (the )?owner/i);

/**
 * The server refuses the person, not the request: the session has ended, say, or the account is locked. A guest network
 * refuses everybody, and speaks of neither.
 */
export const refusesUser = ({status, data}: Partial<RequestResult>): boolean =>
  [401, 403].includes(status!) && !isWebPage(data) && /\b(token|nonce|account)\b/i.test(JSON.stringify(data));

/** Only a new sign-in helps. */
export const isSessionOver = (failure: unknown): boolean => {
  const result = (failure ?? {}) as Partial<RequestResult>;
  return result.status === 401 && refusesUser(result);
};

/** A proxy or a guest network has refused the request, not the server, which gives its reasons. */
function isRefusedOnTheWay(result: RequestResult): boolean {
  const {status, data} = result;
  if (status === 407 || isWebPage(data)) return true;
  if (status === 401) return !refusesUser(result);
  if (status === 403) return /^\W*(403\W+)?(forbidden|access denied)\W*$/i.test(String(data));
  return status === 404 && !/^no such/i.test(String(data));
}

/** The fault passes by itself. */
export const isPassing = (result: RequestResult): boolean =>
  result.problem !== 'CLIENT_ERROR' || [408, 429].includes(result.status!) || isRefusedOnTheWay(result);

/** The same request may succeed later, or after the next sign-in. */
export const mayStillSucceed = (result: RequestResult): boolean => isPassing(result) || refusesUser(result);

const refused = ({result}: Failure) => result.problem === 'CLIENT_ERROR';
const answered = (failure: Failure) => refused(failure) || failure.result.problem === 'SERVER_ERROR';
const lost = ({result}: Failure) => NETWORK.includes(result.problem);

const mayMeanSession = ({result}: Failure) =>
  [401, 403].includes(result.status!) && !isWebPage(result.data) && !isShutOut(result);

/** The question whether the token still stands, as the start of the app asks it. */
const asksOfToken = ({endPoint}: Failure) => `/${endPoint}`.includes('/token/valid');

const TABLE: readonly [when: (failure: Failure) => boolean, decision: Decision][] = [
  [(failure) => failure.ownCredential && answered(failure), {then: 'drop'}],
  [(failure) => refused(failure) && asksOfToken(failure), {then: 'drop'}],
  [
    ({result, priority}) => says(result, 401, /token is expired/) && !priority,
    {then: 'keep', pause: 'Token Expired. Pausing Queue.', token: 'expired'},
  ],
  [({result}) => isNotOwner(result), {then: 'drop', ownerChanged: true}],
  [
    ({result, endPoint}) => says(result, 403, /invalid|match/i) && isSignIn(endPoint),
    {then: 'drop', pause: 'Invalid user/password. Pausing Queue.'},
  ],
  [
    ({result, priority}) => says(result, 403, /invalid.*token|token.*invalid/i) && !priority,
    {then: 'drop', pause: 'Invalid token. Pausing Queue.', token: 'rejected'},
  ],
  [(failure) => mayMeanSession(failure) && !failure.priority, {then: 'drop', token: 'doubtful'}],
  [answered, {then: 'drop'}],
  [(failure) => lost(failure) && (!failure.retry || failure.repeats >= REPEATS), {then: 'drop'}],
  [lost, {then: 'slower'}],
  [(failure) => failure.repeats >= REPEATS, {then: 'drop'}],
];

export function decide({request, priority, oddFailures}: Item, result: RequestResult): Decision {
  const failure: Failure = {
    endPoint: request.endPoint,
    result,
    ownCredential: request.bearer !== undefined,
    priority,
    retry: request.retry !== false,
    lasting: request.lasting === true,
    repeats: Math.max(request.retryCount ?? 0, oddFailures),
  };
  const found = TABLE.find(([when]) => when(failure))?.[1] ?? {then: 'again'};
  if (request.nowOrNever) return {...found, then: 'drop'};
  // a new sign-in changes nothing for a request with a credential of its own
  const mayPass = failure.ownCredential ? isPassing : mayStillSucceed;
  const rests = found.then === 'drop' && failure.lasting && mayPass(result);
  const decision: Decision = rests ? {...found, then: 'rest'} : found;
  // Whatever the reason: after a failed sign-in nothing goes out under a doubtful token.
  const pause = 'Login Failed. Pausing Queue.';
  if (failure.ownCredential || !isSignIn(failure.endPoint)) return decision;
  if (isPasswordSignIn(failure.endPoint)) return {...decision, pause};
  return decision.then === 'drop' ? {pause, ...decision} : decision;
}
