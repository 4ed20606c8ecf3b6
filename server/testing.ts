import type {AddressInfo} from 'node:net';
import type {InjectOptions} from 'fastify';

import {PASSWORD} from './accounts';
import {createServer, type ServerOptions} from './server';

interface TestAnswer {
  status: number;
  /** Parsed JSON, or the text if it is none. */
  data: any;
}

/** A signed-in user who sends requests directly, without the app. */
export interface TestUser {
  id: number;
  token: string;
  send(method: string, path: string, fields?: object): Promise<TestAnswer>;
}

export interface TestServer {
  /** The address of the API, without a slash at the end. */
  url: string;
  socketUrl: string;
  control(path: string, body?: object): Promise<any>;
  signIn(email: string): Promise<TestUser>;
  close(): Promise<void>;
}

/** Saved before a test stops or speeds up the app's clocks. A test with a time of its own has replaced it already. */
const later = setTimeout;

/** Waits until something is true. The limit is long enough for a busy machine, so only a fault reaches it. */
export async function until(what: string, holds: () => unknown): Promise<void> {
  for (let turn = 0; turn < 10_000; turn++) {
    if (await holds()) return;
    await new Promise((resolve) => later(resolve, 20));
  }
  throw new Error(`Never came true: ${what}`);
}

/** Sends a request as the app does. GET and DELETE have their fields in the address, POST and PUT as JSON. */
export async function send(
  url: string,
  method: string,
  fields: object | undefined,
  token = '',
): Promise<TestAnswer> {
  const inAddress = method === 'GET' || method === 'DELETE';
  const query = inAddress && fields ? `?${new URLSearchParams(fields as Record<string, string>)}` : '';
  const response = await fetch(url + query, {
    method,
    headers: {Authorization: `Bearer ${token}`, 'Content-Type': 'application/json'},
    body: inAddress ? undefined : JSON.stringify(fields ?? {}),
  });
  const text = await response.text();
  const json = response.headers.get('content-type')?.includes('json');
  return {status: response.status, data: json ? JSON.parse(text) : text};
}

/** Starts a new server on a free port, for one test file. The file needs `@jest-environment node`. */
export async function startTestServer(options?: ServerOptions): Promise<TestServer> {
  const server = await createServer(options);
  await server.listen({port: 0, host: '127.0.0.1'});
  return testServer(`127.0.0.1:${(server.server.address() as AddressInfo).port}`, () => server.close());
}

/** Starts a new server that needs no port: from now on, all requests of this process go there. */
export async function startServerHere() {
  const server = await createServer();
  await server.ready();
  globalThis.fetch = async (address, {method, headers, body} = {}) => {
    const url = String(address).replace(/^\w+:\/\/[^/]+/, '');
    const answer = await server.inject({method, url, headers, payload: body} as InjectOptions);
    const type = String(answer.headers['content-type']);
    return new Response(answer.body, {status: answer.statusCode, headers: {'content-type': type}});
  };
  return {
    ...testServer('hospital.example', () => server.close()),
    connect: () => server.injectWS('/morsock'),
  };
}

function testServer(host: string, close: () => Promise<void>): TestServer {
  const url = `http://${host}/v1`;
  return {
    url,
    socketUrl: `ws://${host}/morsock`,
    control: async (path, body) => {
      const {status, data} = await send(`http://${host}/control/${path.replace(/^\//, '')}`, 'POST', body);
      if (status !== 200) throw new Error(`control ${path}: ${status} ${data}`);
      return data;
    },
    signIn: async (email) => {
      const {status, data} = await send(`${url}/token`, 'POST', {email, password: PASSWORD});
      if (status !== 200) throw new Error(`sign-in of ${email}: ${status} ${data}`);
      return {
        id: data.user_id,
        token: data.Token,
        send: (method, path, fields) => send(`${url}${path}`, method, fields, data.Token),
      };
    },
    close,
  };
}
