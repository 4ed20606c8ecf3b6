import {randomBytes} from 'node:crypto';
import type {FastifyInstance} from 'fastify';

import {newAccount, privateMailDomains, refusedAddresses, type Account} from './accounts';
import {timeNow} from './clock';
import {accountByEmail, accountById, entityOf, plainEmail, worksAt, type Data} from './data';
import {Refusal} from './refusal';
import {issueToken, readToken, stillCounts} from './tokens';

const ATTEMPTS_BEFORE_LOCK = 5;
const WRONG_SIGN_IN = 'Invalid username or password';

interface SignInBody {
  email?: string;
  password?: string | null;
  cog_token?: string | null;
  entity_id?: number;
  nonce?: string;
  fcm_token?: string;
}

/** The answer to every kind of sign-in. It includes the code for the next biometric one. */
function signedIn(data: Data, account: Account, tokenSeconds: number): Record<string, unknown> {
  const nonce = randomBytes(16).toString('hex');
  data.nonces.set(nonce, account.user_id);
  const {user_id, email, first_name, last_name, title, roles, entity_id, eula, pin, emr} = account;
  return {
    Token: issueToken(data, account, tokenSeconds),
    user_id,
    email,
    first_name,
    last_name,
    title,
    roles,
    entity_id,
    eula_complete: eula,
    pin,
    nonce,
    emr_connection: emr,
    version_and_expiration: [{expiration_date: '2035-12-31T00:00:00Z'}],
    DebriefSections: [],
  };
}

function byPassword(data: Data, {email, password}: SignInBody): Account {
  const refused = refusedAddresses.get(plainEmail(email));
  if (refused) throw new Refusal(403, refused);
  const account = accountByEmail(data, email);
  if (!account) throw new Refusal(403, 'Account does not exist');
  if (account.wrongPasswords >= ATTEMPTS_BEFORE_LOCK) throw new Refusal(403, 'Account is locked');
  if (account.password !== password) {
    account.wrongPasswords += 1;
    throw new Refusal(403, WRONG_SIGN_IN);
  }
  return account;
}

function bySignOnPage(data: Data, {cog_token, entity_id}: SignInBody): Account {
  const code = cog_token ?? '';
  const account = accountById(data, data.signOnCodes.get(code) ?? 0);
  data.signOnCodes.delete(code);
  if (!account || account.entity_id !== Number(entity_id)) throw new Refusal(403, 'Invalid sign-on code');
  return account;
}

export function mailToken(data: Data, email: string, subject: string): void {
  const token = randomBytes(8).toString('hex');
  data.mailTokens.set(token, email);
  data.mails.push({time: timeNow(), to: email, subject, content: {token}});
}

/** Why a password is refused, or undefined if it is accepted. */
export function passwordFault(password: unknown): string | undefined {
  if (typeof password !== 'string' || password.length < 8) return 'Password must be at least 8 characters';
  if (!/\d/.test(password) || !/\D/.test(password)) return 'Password is not complex enough';
}

/** Requests that work before the sign-in. */
export function signInRoutes(app: FastifyInstance, data: Data, tokenSeconds: number): void {
  app.get('/ping', () => ({ok: true}));

  app.post<{Body: SignInBody | undefined}>('/token', ({body = {}}) => {
    const account = body.cog_token ? bySignOnPage(data, body) : byPassword(data, body);
    account.wrongPasswords = 0;
    account.fcm_token = body.fcm_token ?? account.fcm_token;
    return signedIn(data, account, tokenSeconds);
  });

  app.post<{Body: SignInBody | undefined}>('/nonce', ({body = {}}) => {
    const nonce = body.nonce ?? '';
    const account = accountByEmail(data, body.email);
    if (!account || data.nonces.get(nonce) !== account.user_id) throw new Refusal(401, 'Not a valid nonce');
    data.nonces.delete(nonce);
    return signedIn(data, account, tokenSeconds);
  });

  app.get<{Querystring: {email?: string}}>('/user/password/token', ({query}) => {
    const account = accountByEmail(data, query.email);
    if (!account) throw new Refusal(400, 'Unknown email');
    account.wrongPasswords = 0;
    mailToken(data, account.email, 'Reset your password');
    return {ok: true};
  });

  app.post<{Body: {email?: string; password?: string; token?: string} | undefined}>(
    '/user/password/token',
    ({body = {}}) => {
      const account = accountByEmail(data, body.email);
      const token = body.token ?? '';
      const claims = readToken(token, data.tokenKey);
      const own = stillCounts(data, claims) && claims.user_id === account?.user_id;
      if (!account || (!own && data.mailTokens.get(token) !== account.email)) {
        throw new Refusal(400, 'The link to reset the password is not valid');
      }
      const fault = passwordFault(body.password);
      if (fault) throw new Refusal(400, fault);
      data.mailTokens.delete(token);
      account.password = body.password!;
      return {ok: true};
    },
  );

  app.post<{Body: {email?: string; token?: string} | undefined}>('/user/confirm', ({body = {}}) => {
    const account = accountByEmail(data, body.email);
    if (!account || data.mailTokens.get(body.token ?? '') !== account.email) {
      throw new Refusal(400, 'The link to confirm the account is not valid');
    }
    data.mailTokens.delete(body.token!);
    account.verified = true;
    return {ok: true};
  });

  app.get<{Querystring: {email?: string}}>('/user/check/email', ({query}) => {
    const domain = workDomain(query.email);
    return {
      email_exists: accountByEmail(data, query.email) !== undefined,
      valid_email: domain !== undefined,
      entity: data.entities.find((entity) => entity.domain === domain) ?? null,
    };
  });

  app.post<{Body: Record<string, string> | undefined}>('/reg/user', ({body = {}}) => {
    const email = plainEmail(body.email);
    const domain = workDomain(email);
    if (!domain) throw new Refusal(400, 'Not a valid email');
    const fault = passwordFault(body.password);
    if (fault) throw new Refusal(400, fault);
    if (accountByEmail(data, email)) throw new Refusal(400, `Duplicate entry '${email}'`);
    const account = newAccount({
      user_id: ++data.lastIds.user,
      email,
      password: body.password!,
      first_name: body.first_name ?? '',
      last_name: body.last_name ?? '',
      title: body.title ?? '',
      org: body.org ?? '',
      entity_id: data.entities.find((entity) => entity.domain === domain)?.entity_id ?? 0,
      eula: false,
      verified: false,
    });
    data.accounts.push(account);
    mailToken(data, email, 'Verify Account');
    return {user_id: account.user_id};
  });

  // The sign-in screens use the app's own credential here, so no user is needed.
  app.post<{Body: {message?: string} | undefined}>('/user/feedback', ({body}) => {
    data.mails.push({time: timeNow(), to: 'support', subject: 'Feedback', content: body?.message ?? ''});
    return {ok: true};
  });
}

function workDomain(email: unknown): string | undefined {
  const domain = /^[^\s@]+@([^\s@]+\.[^\s@]+)$/.exec(plainEmail(email))?.[1];
  return domain && !privateMailDomains.has(domain) ? domain : undefined;
}

/** Requests about the session of a signed-in user. */
export function sessionRoutes(app: FastifyInstance, data: Data, tokenSeconds: number): void {
  app.get('/token/valid', () => ({ok: true}));

  app.post('/refresh', ({account, claims}) => ({
    Token: issueToken(data, account, tokenSeconds, claims.session),
  }));

  app.post('/logout', ({claims}) => {
    data.sessions.delete(claims.session);
    return {ok: true};
  });

  app.get('/entity/users', ({account}) =>
    data.accounts.filter((other) => worksAt(account, other.entity_id)).map((one) => person(data, one)),
  );

  app.get('/external/users', ({account}) =>
    data.accounts
      .filter((other) => account.verified && other.entity_id !== account.entity_id)
      .map((one) => person(data, one)),
  );
}

/** A person as the lists of users show them. */
export function person(data: Data, account: Account): Record<string, unknown> {
  const {user_id, first_name, last_name, title, email, entity_id} = account;
  const entity_name = entityOf(data, account)?.name ?? '';
  return {user_id, first_name, last_name, title, email, entity_id, entity_name};
}
