/** Hospitals whose people sign in on a page of their own. */
import {setSsoLogin} from '@/core/app/setters';
import {envVars} from '@/core/config';
import {isRecord} from '@/core/fromOutside';
import {logFailure} from '@/core/logger';
import {send} from '@/core/queue/transport';
import {dispatch} from '@/core/runtime';
import {storeSet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import {urlOf} from '@/core/webPages';

/** The hospital's sign-in page, and whose it is. */
export interface SignOnPage {
  address: string;
  entityId: number | string;
}

/** How the people of an e-mail address sign in. `unknown`: the server couldn't be asked; nothing is to change. */
type EntityCheck = {way: 'page'; page: SignOnPage} | {way: 'password'} | {way: 'unknown'};

interface EntityAnswer {
  auth_type?: string;
  saml_url?: string;
  saml_client_id?: string;
  saml_redirect_url?: string;
  entity_id?: number | string;
}

/** The parts are joined as they come: the page expects them so. */
function signOnPage(answer: EntityAnswer): SignOnPage {
  const {saml_url = '', saml_client_id = '', saml_redirect_url = '', entity_id = 0} = answer;
  const address = `${saml_url}&client_id=${saml_client_id}&redirect_uri=${saml_redirect_url}`;
  return {address, entityId: entity_id};
}

/** So long somebody looks at an empty place. */
const TIMEOUT_MS = 15_000;

/** Asks the server, beside the queue and without a token. */
export async function checkEntity(email: string): Promise<EntityCheck> {
  const url = `${envVars.API}/entity/auth/`;
  const result = await send({method: 'GET', url, payload: {email}, timeout: TIMEOUT_MS});
  const answer = result.data as EntityAnswer | undefined;
  if (result.ok && answer?.auth_type === 'saml') return {way: 'page', page: signOnPage(answer)};
  if (result.ok || isRecord(answer)) return {way: 'password'};
  logFailure('Could not get entity auth.', result);
  return {way: 'unknown'};
}

/** The next start of the app begins with the same way to sign in. */
export function keepSignInWay(onPage: boolean): void {
  dispatch(setSsoLogin(onPage));
  storeSet(StorageKeys.SSO_LOGIN, String(onPage)).catch((error) =>
    logFailure('Could not store the way to sign in', error),
  );
}

const placeOf = ({protocol, host, pathname}: URL) => `${protocol}//${host}${pathname}`;

/**
 * The code in an address that the web view has turned to. It counts only on the page to which the hospital sends
 * its people back: any page on the way could name a code.
 */
export function codeFrom(visited: string, signOnAddress: string): string | undefined {
  const code = visited.split('code=')[1];
  if (!code) return undefined;
  const redirect = urlOf(signOnAddress)?.searchParams.getAll('redirect_uri').at(-1);
  if (!redirect) return code;
  const [expected, shown] = [urlOf(redirect), urlOf(visited)];
  return expected && shown && placeOf(expected) === placeOf(shown) ? code : undefined;
}

/**
 * Follows a web view and gives each code once, however often its address is reported. One for each kind of screen
 * lives as long as the app.
 */
export function createCodeWatch(): (visited: string, signOnAddress: string) => string | undefined {
  let lastVisited = '';
  let lastCode = '';
  return (visited, signOnAddress) => {
    if (visited === lastVisited) return undefined;
    lastVisited = visited;
    const code = codeFrom(visited, signOnAddress);
    if (!code || code === lastCode) return undefined;
    lastCode = code;
    return code;
  };
}
