import {existsSync} from 'node:fs';
import {resolve} from 'node:path';
import cors from '@fastify/cors';
import websocket from '@fastify/websocket';
import fastify, {type FastifyInstance} from 'fastify';

import {accountRoutes} from './account';
import type {Account} from './accounts';
import {controlRoutes} from './control';
import {accountById, freshData} from './data';
import {emrRoutes} from './emr';
import {eventRoutes} from './events';
import {facilityRoutes} from './facility';
import {logAndFaults} from './faults';
import {helpPage} from './help';
import {createLive} from './live';
import {Refusal} from './refusal';
import {sessionRoutes, signInRoutes} from './signin';
import {entityCheckRoutes, signOnRoutes} from './signon';
import {teamRoutes} from './team';
import {bearerOf, readToken, stillCounts, type Claims} from './tokens';

declare module 'fastify' {
  interface FastifyRequest {
    /** The account that asks, and its token. They are set for everything that needs a sign-in. */
    account: Account;
    claims: Claims;
  }
}

export interface ServerOptions {
  /** The folder of the exported app. It is served at "/". */
  webDir?: string;
  /** How long a token lasts. */
  tokenSeconds?: number;
}

const MEGABYTE = 1024 * 1024;

/**
 * A stand-in for the hospital's server. It runs in memory, and does as much as the app needs to be tried and tested.
 */
export async function createServer(options: ServerOptions = {}): Promise<FastifyInstance> {
  const {webDir, tokenSeconds = 3600} = options;
  const data = freshData();
  const live = createLive(data);
  const app = fastify({
    bodyLimit: 50 * MEGABYTE, // photos are sent as text
    forceCloseConnections: true,
    routerOptions: {ignoreTrailingSlash: true},
  });

  // If a request fails on a used connection, browsers repeat it silently. That would hide dropped requests.
  app.addHook('onRequest', async (_request, reply) => void reply.header('connection', 'close'));

  await app.register(cors, {
    origin: '*',
    methods: ['GET', 'POST', 'PUT', 'DELETE'],
    allowedHeaders: ['Authorization', 'Accept', 'Content-Type', 'Cache-Control', 'Pragma', 'Expires'],
    strictPreflight: false,
    maxAge: 600,
  });
  await app.register(websocket);

  const parseJson = app.getDefaultJsonParser('error', 'error');
  app.removeContentTypeParser('application/json');
  app.addContentTypeParser('application/json', {parseAs: 'string'}, (request, body, done) =>
    body === '' ? done(null, undefined) : parseJson(request, String(body), done),
  );

  app.setErrorHandler((error: Error & {statusCode?: number}, _request, reply) => {
    const status = error instanceof Refusal ? error.status : (error.statusCode ?? 500);
    if (status === 500) console.error(error);
    return reply.code(status).type('text/plain').send(error.message);
  });

  await app.register(
    async (api) => {
      logAndFaults(api, data);
      unknownRequests(api);
      signInRoutes(api, data, tokenSeconds);
      entityCheckRoutes(api, data);

      await api.register(async (signedIn) => {
        signedIn.addHook('preHandler', async (request) => {
          const token = bearerOf(request.headers.authorization);
          if (!token) throw new Refusal(401, 'token is missing');
          const claims = readToken(token, data.tokenKey);
          const account = stillCounts(data, claims) && accountById(data, claims.user_id);
          if (!account) throw new Refusal(401, 'token is expired');
          request.account = account;
          request.claims = claims!;
        });
        sessionRoutes(signedIn, data, tokenSeconds);
        accountRoutes(signedIn, data);
        eventRoutes(signedIn, data);
        teamRoutes(signedIn, data);
        emrRoutes(signedIn, data);
        facilityRoutes(signedIn, data);
      });
    },
    {prefix: '/v1'},
  );

  await app.register(async (page) => signOnRoutes(page, data));
  helpPage(app);
  await app.register(
    async (control) => {
      controlRoutes(control, data, live);
      unknownRequests(control);
    },
    {prefix: '/control'},
  );
  app.get('/morsock', {websocket: true}, (socket) => live.connect(socket));
  app.addHook('preClose', async () => live.drop());
  await serveApp(app, webDir && resolve(webDir));
  return app;
}

/** Answers unknown requests with an error, so that they don't get the app's page. */
function unknownRequests(app: FastifyInstance): void {
  app.route({
    method: ['GET', 'POST', 'PUT', 'DELETE'],
    url: '/*',
    handler: () => {
      throw new Refusal(404, 'no such request');
    },
  });
}

/** Serves the exported app. It has a single page, which is shown for every address without its own file. */
async function serveApp(app: FastifyInstance, folder: string | undefined): Promise<void> {
  if (!folder || !existsSync(folder)) {
    app.get('/', () => 'The server is running. The app is not exported yet: npm run export:web');
    return;
  }
  const {default: files} = await import('@fastify/static');
  await app.register(files, {root: folder});
  app.setNotFoundHandler((request, reply) =>
    request.method === 'GET' && !/\.\w+$/.test(request.url.split('?')[0]!)
      ? reply.sendFile('index.html')
      : reply.code(404).type('text/plain').send('no such page'),
  );
}
