import {randomBytes} from 'node:crypto';
import type {FastifyInstance, FastifyReply, FastifyRequest} from 'fastify';

import {SIGN_ON_ENTITY} from './accounts';
import {accountByEmail, plainEmail, type Data} from './data';
import {Refusal} from './refusal';

const CLIENT_ID = 'local-app';

function escapeHtml(text: string): string {
  return text.replace(/[&<>"']/g, (letter) => `&#${letter.charCodeAt(0)};`);
}

/** Makes a page. It reports its own address, because an app from another server can't read the address of a frame. */
function page(content: string): string {
  return `<!doctype html><meta name="viewport" content="width=device-width"><title>Harbor Clinic</title>
<style>body{font:18px sans-serif;margin:24px;max-width:400px}input,button{display:block;width:100%;
box-sizing:border-box;font:inherit;padding:12px;margin:12px 0}</style><h1>Harbor Clinic</h1>${content}
<script>parent.postMessage({navigatedTo: location.href}, '*')</script>`;
}

const redirectAddress = (request: FastifyRequest) => `${request.protocol}://${request.host}/signon/done`;

/** Tells the app how people with this address sign in: with a password, or on their hospital's page. */
export function entityCheckRoutes(app: FastifyInstance, data: Data): void {
  app.get<{Querystring: {email?: string}}>('/entity/auth', (request) => {
    const domain = plainEmail(request.query.email).split('@')[1];
    const entity = data.entities.find((one) => one.domain === domain);
    if (entity?.entity_id !== SIGN_ON_ENTITY) return {auth_type: 'password'};
    return {
      auth_type: 'saml',
      saml_url: `${request.protocol}://${request.host}/signon?response_type=code`,
      saml_client_id: CLIENT_ID,
      saml_redirect_url: redirectAddress(request),
      entity_id: entity.entity_id,
    };
  });
}

/** The hospital's own sign-in page. It sends its people back with a code for one sign-in. */
export function signOnRoutes(app: FastifyInstance, data: Data): void {
  const form = (message = '') =>
    page(`<p role="alert">${escapeHtml(message)}</p><form method="post">
<input name="email" type="email" aria-label="Email" placeholder="Email" value="sam@sso.example">
<input name="password" type="password" aria-label="Password" placeholder="Password">
<label><input name="stay" type="checkbox" style="display:inline;width:auto"> Stay signed in</label>
<button>Sign in</button></form>`);

  const goBack = (request: FastifyRequest, reply: FastifyReply, userId: number) => {
    const code = randomBytes(16).toString('hex');
    data.signOnCodes.set(code, userId);
    return reply.redirect(`${redirectAddress(request)}?code=${code}`, 303);
  };

  app.addContentTypeParser('application/x-www-form-urlencoded', {parseAs: 'string'}, (_request, body, done) =>
    done(null, Object.fromEntries(new URLSearchParams(String(body)))),
  );

  app.addHook('preHandler', async (request) => {
    const {client_id, redirect_uri} = request.query as Record<string, string>;
    const known = client_id === CLIENT_ID && redirect_uri === redirectAddress(request);
    if (request.routeOptions.url === '/signon' && !known) throw new Refusal(400, 'Unknown app');
  });

  app.get('/signon', (request, reply) => {
    const known = data.signOnCookies.get(/signedOn=(\w+)/.exec(request.headers.cookie ?? '')?.[1] ?? '');
    return known ? goBack(request, reply, known) : reply.type('text/html').send(form());
  });

  app.post<{Body: {email?: string; password?: string; stay?: string} | undefined}>(
    '/signon',
    (request, reply) => {
      const account = accountByEmail(data, request.body?.email);
      if (account?.entity_id !== SIGN_ON_ENTITY || account.password !== request.body?.password) {
        return reply.type('text/html').send(form('Wrong email or password.'));
      }
      if (request.body?.stay) {
        const cookie = randomBytes(16).toString('hex');
        data.signOnCookies.set(cookie, account.user_id);
        reply.header('set-cookie', `signedOn=${cookie}; Path=/; HttpOnly`);
      }
      return goBack(request, reply, account.user_id);
    },
  );

  app.get('/signon/done', (_request, reply) =>
    reply.type('text/html').send(page('<p>You are signed in. The app goes on by itself.</p>')),
  );
}
