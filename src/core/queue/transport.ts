import {isConnected} from '@/platform/network';

import {isWebPage} from './failures';
import type {Method, Problem, RequestResult} from './types';

export interface WireRequest {
  method: Method;
  /** Without the parameters of the payload. */
  url: string;
  payload?: Record<string, any>;
  bearer?: string;
  /** Beside those that every request has. */
  headers?: Record<string, string>;
  /** Milliseconds, for the whole answer. */
  timeout: number;
  signal?: AbortSignal;
}

export type Transport = (request: WireRequest) => Promise<RequestResult>;

/** Sends one request. Whatever happens is told by the result: this never fails. */
export const send: Transport = async ({method, url, payload, bearer, headers, timeout, signal}) => {
  const config = {url, method};
  const abort = new AbortController();
  const cancel = () => abort.abort();
  let timedOut = false;
  const timer = setTimeout(() => {
    timedOut = true;
    abort.abort();
  }, timeout);
  signal?.addEventListener('abort', cancel);
  // On some phones the answer to a stopped request stays away for ever, or comes cut off as if it were whole.
  const stopped = new Promise<never>((_, reject) => {
    abort.signal.addEventListener('abort', () => reject(new Error('stopped')));
  });
  stopped.catch(() => undefined);

  let started = false;
  try {
    const inAddress = method === 'GET' || method === 'DELETE';
    const address = inAddress ? withQuery(url, payload) : url;
    const body = inAddress ? undefined : JSON.stringify(payload ?? {});
    started = true;
    const asked = fetch(address, {
      method,
      body,
      headers: {
        ...headers,
        Accept: 'application/json',
        ...(body !== undefined && {'Content-Type': 'application/json'}),
        ...(bearer !== undefined && {Authorization: `Bearer ${bearer}`}),
      },
      signal: abort.signal,
    });
    const response = await Promise.race([asked, stopped]);
    const {ok, status} = response;
    const data = parsed(await Promise.race([response.text(), stopped]));
    if (ok && isCutOff(data)) throw new Error('cut off');
    // As with a server that takes too long, the stored sign-in stays good.
    if (ok && isWebPage(data)) return {ok: false, problem: 'TIMEOUT_ERROR', config};
    return ok ? {ok, status, data, config} : {ok, status, problem: problemOf(status), data, config};
  } catch {
    let problem: Problem = 'UNKNOWN_ERROR';
    if (timedOut) problem = 'TIMEOUT_ERROR';
    else if (abort.signal.aborted) problem = 'CANCEL_ERROR';
    else if (started)
      problem = (await isConnected().catch(() => null)) === false ? 'NETWORK_ERROR' : 'CONNECTION_ERROR';
    return {ok: false, problem, config};
  } finally {
    clearTimeout(timer);
    signal?.removeEventListener('abort', cancel);
  }
};

function problemOf(status: number): Problem {
  if (status >= 400 && status < 500) return 'CLIENT_ERROR';
  return status >= 500 && status < 600 ? 'SERVER_ERROR' : 'UNKNOWN_ERROR';
}

function withQuery(url: string, fields: Record<string, any> = {}): string {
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
