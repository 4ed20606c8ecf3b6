/** @jest-environment node */
import {createServer, type Server} from 'node:http';
import type {AddressInfo} from 'node:net';

import {isConnected} from '@/platform/network';

import {send} from './transport';

// `send` asks this after a failure that neither its time limit nor its caller brought about. True
// makes that failure a CONNECTION_ERROR.
jest.mock('@/platform/network', () => ({isConnected: jest.fn(async () => true)}));

/** Answers with what it was asked, or as the path says. */
let server: Server;
let url: string;
beforeAll(async () => {
  server = createServer((request, response) => {
    const chunks: Buffer[] = [];
    request.on('data', (chunk) => chunks.push(chunk));
    request.on('end', () => {
      const {method, headers} = request;
      const path = request.url!;
      if (path.startsWith('/silent')) return;
      // Status and headers do arrive here, and `fetch` resolves; the wait is for the rest of the
      // body. The time limit has to cover that part too.
      if (path.startsWith('/half')) return void response.write('{"half":');
      if (path.startsWith('/drop')) return void request.socket.destroy();
      if (path.startsWith('/nothing')) return void response.end('null');
      // `/503` gives 503; a path without three digits at its start, such as `/x`, gives 200.
      const status = Number(/^\/(\d{3})/.exec(path)?.[1] ?? 200);
      response.statusCode = status;
      response.end(
        status === 200
          ? JSON.stringify({
              method,
              path,
              auth: headers.authorization,
              cache: headers['cache-control'],
              pragma: headers.pragma,
              body: Buffer.concat(chunks).toString(),
            })
          : 'token is expired',
      );
    });
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});
afterAll(() => {
  server.closeAllConnections();
  server.close();
});

test('names and values travel in the address of a GET, safely, and in the body of a POST', async () => {
  // Unescaped, `+`, `&` and `=` would change the query. A GET leaves out both `undefined` and
  // `null`; JSON drops `undefined` but keeps `null`.
  const payload = {email: 'a+b&c=d@north.example', max: 1, flag: false, none: undefined, nothing: null};
  const get = await send({
    method: 'GET',
    url: `${url}/x?all=true`,
    payload,
    bearer: 'token',
    timeout: 60_000,
  });
  expect(get).toEqual({
    ok: true,
    status: 200,
    config: {url: `${url}/x?all=true`, method: 'GET'}, // without the e-mail: results are logged
    data: {
      method: 'GET',
      path: '/x?all=true&email=a%2Bb%26c%3Dd%40north.example&max=1&flag=false',
      auth: 'Bearer token',
      cache: 'no-store', // patients stay on no phone's disk
      pragma: 'no-cache', // nor in a browser, which says it by this
      body: '',
    },
  });
  const post = await send({method: 'POST', url: `${url}/x`, payload, timeout: 60_000});
  const {body, auth} = post.data as {body: string; auth?: string};
  expect(JSON.parse(body)).toEqual({...payload, none: undefined});
  expect(auth).toBeUndefined();
});

test('an answer that says nothing has no data, so that what a caller assumes then holds', async () => {
  // The default applies to `undefined` alone, so `send` has to turn a parsed `null` into that.
  const {ok, data = 'assumed'} = await send({method: 'POST', url: `${url}/nothing`, timeout: 60_000});
  expect([ok, data]).toEqual([true, 'assumed']);
});

// A 304 is neither `ok` nor in the 400s or 500s. `/half` has no status although one came: the
// result of a stopped request is built without it.
test.each([
  ['/401', 'CLIENT_ERROR', 401],
  ['/503', 'SERVER_ERROR', 503],
  ['/304', 'UNKNOWN_ERROR', 304],
  ['/silent', 'TIMEOUT_ERROR', undefined],
  ['/half', 'TIMEOUT_ERROR', undefined],
  ['/drop', 'CONNECTION_ERROR', undefined],
])('%s is a %s', async (path, problem, status) => {
  // The short limit is for the paths that wait; a slow machine must not turn the others into
  // timeouts.
  const result = await send({
    method: 'GET',
    url: url + path,
    timeout: problem === 'TIMEOUT_ERROR' ? 100 : 60_000,
  });
  expect(result).toMatchObject({ok: false, problem});
  expect(result.status).toBe(status);
});

test('without a network, and when it is called off, the result says so', async () => {
  // Holds for one call. The path has to fail, since a good answer doesn't lead to this question.
  jest.mocked(isConnected).mockResolvedValueOnce(false);
  expect((await send({method: 'GET', url: `${url}/drop`, timeout: 60_000})).problem).toBe('NETWORK_ERROR');
  const abort = new AbortController();
  const asked = send({method: 'GET', url: `${url}/silent`, timeout: 60_000, signal: abort.signal});
  // `send` runs as far as its first `await` before it returns, so it is listening already when
  // this comes.
  abort.abort();
  expect((await asked).problem).toBe('CANCEL_ERROR');
});

test.each<[string, () => Promise<string>, string]>([
  ['never comes', () => new Promise(() => undefined), 'TIMEOUT_ERROR'],
  [
    'comes after the time is up',
    () => new Promise((resolve) => setTimeout(resolve, 150, '{}')),
    'TIMEOUT_ERROR',
  ],
  ['is cut off', async () => '{"new_scenarios":[{"patient_sc', 'CONNECTION_ERROR'],
  ['is the page of a guest network', async () => '\n<!DOCTYPE html><p>Accept the terms', 'TIMEOUT_ERROR'],
])('a phone on which the rest of an answer %s has no answer', async (_name, text, problem) => {
  // These three members are what `send` reads. The text that breaks off starts with `{` and
  // doesn't parse, so it stays a string and counts as cut off. The page gives a timeout at once,
  // without waiting for the 100 milliseconds.
  const fetch = jest.spyOn(globalThis, 'fetch').mockResolvedValue({ok: true, status: 200, text} as Response);
  expect((await send({method: 'GET', url, timeout: 100})).problem).toBe(problem);
  fetch.mockRestore();
});
