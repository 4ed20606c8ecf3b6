import {isConnected} from '@/platform/network';

import {isWebPage} from './failures';
import type {Method, Problem, RequestResult} from './types';

export interface WireRequest {
  method: Method;
  /** Without the parameters of the payload. */
  url: string;
  payload?: Record<string, unknown>;
  bearer?: string;
  /** Beside those that every request has. */
  headers?: Record<string, string>;
  /** Milliseconds, for the whole answer. */
  timeout: number;
  signal?: AbortSignal;
}

export type Transport = (request: WireRequest) => Promise<RequestResult>;

/** Sends one request. Whatever happens is told by the result: this never fails. */
export const send: Transport = async (request) => {
  const config = {url: request.url, method: request.method};
  const limit = limitOf(request);
  try {
    const written = textOf(request);
    if (!written) return {ok: false, problem: 'UNKNOWN_ERROR', config};
    const response = await limit.orStopped(fetch(written.address, {...written.init, signal: limit.signal}));
    const {ok, status} = response;
    const data = parsed(await limit.orStopped(response.text())) ?? undefined; // some answers say nothing as null
    if (ok && isCutOff(data)) throw new Error('cut off');
    // As with a server that takes too long, the stored sign-in stays good.
    if (ok && isWebPage(data)) return {ok: false, problem: 'TIMEOUT_ERROR', config};
    return ok ? {ok, status, data, config} : {ok, status, problem: problemOf(status), data, config};
  } catch {
    return {ok: false, problem: limit.stoppedBy() ?? (await networkProblem()), config};
  } finally {
    limit.end();
  }
};

/** Address, headers and body. Nothing when the payload can't be made into text. */
function textOf({method, url, payload, bearer, headers}: WireRequest) {
  const inAddress = method === 'GET' || method === 'DELETE';
  try {
    const body = inAddress ? undefined : JSON.stringify(payload ?? {});
    const allHeaders = {
      'Cache-Control': 'no-store', // Android phones keep answers on their disk, also after a sign-out
      ...headers,
      Accept: 'application/json',
      ...(body !== undefined && {'Content-Type': 'application/json'}),
      ...(bearer !== undefined && {Authorization: `Bearer ${bearer}`}),
    };
    return {
      address: inAddress ? withQuery(url, payload) : url,
      init: {method, body, headers: allHeaders, cache: 'no-store' as const}, // browsers ignore the header
    };
  } catch {
    return undefined;
  }
}

/** Stops a request when its time is over, or when nobody waits for it any more. */
function limitOf({timeout, signal}: WireRequest) {
  const abort = new AbortController();
  let problem: Problem | undefined;
  const stop = (why: Problem) => () => {
    problem ??= why;
    abort.abort();
  };
  const timer = setTimeout(stop('TIMEOUT_ERROR'), timeout);
  const cancel = stop('CANCEL_ERROR');
  signal?.addEventListener('abort', cancel);
  // On some phones the answer to a stopped request stays away for ever, or comes cut off as if it were whole.
  const stopped = new Promise<never>((_, reject) => {
    abort.signal.addEventListener('abort', () => reject(new Error('stopped')));
  });
  stopped.catch(() => undefined);
  return {
    signal: abort.signal,
    orStopped: <Answer>(answer: Promise<Answer>): Promise<Answer> => Promise.race([answer, stopped]),
    stoppedBy: () => problem,
    end(): void {
      clearTimeout(timer);
      signal?.removeEventListener('abort', cancel);
    },
  };
}

const networkProblem = async (): Promise<Problem> =>
  (await isConnected().catch(() => null)) === false ? 'NETWORK_ERROR' : 'CONNECTION_ERROR';

function problemOf(status: number): Problem {
  if (status >= 400 && status < 500) return 'CLIENT_ERROR';
  return status >= 500 && status < 600 ? 'SERVER_ERROR' : 'UNKNOWN_ERROR';
}

function withQuery(url: string, fields: Record<string, unknown> = {}): string {
  const given = Object.entries(fields).filter(([, value]) => value != null);
  if (!given.length) return url;
  const query = new URLSearchParams(given.map(([name, value]) => [name, String(value)]));
  return `${url}${url.includes('?') ? '&' : '?'}${query}`;
}

/** The connection broke in the middle of a record or a list. */
const isCutOff = (data: unknown) => typeof data === 'string' && /^\s*[{[]/.test(data);

function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}
