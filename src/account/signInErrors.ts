/** What a sign-in screen says when the server has refused. */
import {envVars} from '@/core/config';
import {logFailure} from '@/core/logger';
import {isPassing, OTHER_USER, type RequestResult} from '@/core/queue';

export const COULD_NOT_SIGN_IN = 'ERROR could not login. Please try again.';
export const USE_PASSWORD = 'Invalid nonce. Please log in using your password';

const UNLOCK_HINT = ' Select Forgot Password to unlock immediately.';
const REGISTER_HINT = ' Press on the "Register" link to create a new account';

/** The same for a screen that has no such links. */
export const withoutHints = (text: string): string =>
  text.replace(UNLOCK_HINT, '').replace(REGISTER_HINT, '');

const SIGNED_IN_AS_OTHER =
  'Somebody else has signed in there. Nothing has changed: please login as yourself.';

interface Row {
  status: number;
  /** The answer's text holds these words; without them any answer counts. */
  says?: string;
  text: () => string;
}

/** The first row that fits counts. */
const ROWS: readonly Row[] = [
  {
    status: 403,
    says: 'Account is locked',
    text: () => `Account temporarily locked.${UNLOCK_HINT}`,
  },
  {
    status: 403,
    says: 'Account has expired',
    text: () => `Your account has expired. Please contact ${envVars.SUPPORT_EMAIL} for help.`,
  },
  {
    status: 403,
    says: 'Account does not exist',
    text: () => `This email address has not yet been registered.${REGISTER_HINT}`,
  },
  {
    status: 403,
    says: 'Unknown network',
    text: () => 'ERROR Unknown network. Please login from registered network.',
  },
  {
    status: 401,
    says: 'Not a valid nonce',
    text: () => USE_PASSWORD,
  },
  {status: 403, text: () => 'Invalid Username/Password. Please try again.'},
];

export function signInErrorText(failure: unknown): string {
  const {status, data} = (failure ?? {}) as Partial<RequestResult>;
  if (data === OTHER_USER) return SIGNED_IN_AS_OTHER;
  if (isPassing((failure ?? {}) as RequestResult)) return COULD_NOT_SIGN_IN;
  const answer = typeof data === 'string' ? data : '';
  const row = ROWS.find(
    (one) => one.status === status && (one.says === undefined || answer.includes(one.says)),
  );
  return row?.text() ?? COULD_NOT_SIGN_IN;
}

/** Nobody has an account under this address yet: a way to register belongs under the message. */
export const offersRegistration = (failure: unknown): boolean =>
  signInErrorText(failure).startsWith('This email address has not yet been registered');

/** Logs a refused sign-in, and gives the text to show. */
export function handleLoginError(failure: unknown): string {
  logFailure('Login Error', failure);
  return signInErrorText(failure);
}
