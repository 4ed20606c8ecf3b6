/** @jest-environment node */
import WebSocket from 'ws';

import {startTestServer, type TestServer, type TestUser} from './testing';
import {readToken, signToken, stillCounts, type Claims} from './tokens';
import {freshData} from './data';

let server: TestServer;

beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());
beforeEach(() => server.control('/reset'));

test('starts', async () => {
  const ann = await server.signIn('ann@north.example');
  expect(ann.id).toBe(7);
});
