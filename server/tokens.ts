import {createHmac, timingSafeEqual} from 'node:crypto';

import type {Account} from './accounts';
import {now} from './clock';
import type {Data} from './data';

/** JSON Web Tokens, signed with HMAC-SHA256. Times are in seconds. */
export interface Claims {
  user_id: number;
  session: number;
  feature_access: string[];
  iat: number;
  exp: number;
}

const header = encode({alg: 'HS256', typ: 'JWT'});

function encode(value: unknown): string {
  return Buffer.from(JSON.stringify(value)).toString('base64url');
}

function signature(content: string, key: Buffer): Buffer {
  return createHmac('sha256', key).update(content).digest();
}

function signToken(claims: Claims, key: Buffer): string {
  const content = `${header}.${encode(claims)}`;
  return `${content}.${signature(content, key).toString('base64url')}`;
}

/** Reads the claims of a token that was signed with this key, even if it has expired. */
export function readToken(token: string, key: Buffer): Claims | null {
  const [head, payload, signed, ...rest] = token.split('.');
  if (head !== header || !payload || !signed || rest.length) return null;
  const given = Buffer.from(signed, 'base64url');
  const right = signature(`${head}.${payload}`, key);
  if (given.length !== right.length || !timingSafeEqual(given, right)) return null;
  return JSON.parse(Buffer.from(payload, 'base64url').toString()) as Claims;
}

export function bearerOf(authorization: string | undefined): string {
  return /^Bearer\s+(\S+)$/i.exec(authorization ?? '')?.[1] ?? '';
}

export function stillCounts(data: Data, claims: Claims | null, at = now()): claims is Claims {
  return claims !== null && at < claims.exp * 1000 && data.sessions.has(claims.session);
}

/** Makes a token for a new sign-in, or a new token for a running session. */
export function issueToken(data: Data, account: Account, lifetimeSeconds: number, session?: number): string {
  const id = session ?? ++data.lastIds.session;
  data.sessions.set(id, account.user_id);
  const iat = Math.floor(now() / 1000);
  const {user_id, features} = account;
  return signToken(
    {user_id, session: id, feature_access: features, iat, exp: iat + lifetimeSeconds},
    data.tokenKey,
  );
}

export function endSessionsOf(data: Data, userId: number): void {
  for (const [session, user] of data.sessions) if (user === userId) data.sessions.delete(session);
}
