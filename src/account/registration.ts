/** Who may register, and what the screens say when the server refuses. */
import type {RequestResult} from '@/core/queue';

/** The answer about an e-mail address. */
export interface EmailCheck {
  email_exists?: boolean;
  valid_email?: boolean;
  /** The hospital that the address belongs to. */
  entity?: unknown;
}

export const COULD_NOT_CHECK = 'ERROR Could not register email';

/** Why nobody can register under an address; empty for one that is free. */
export function emailFault({ok, data}: Pick<RequestResult<EmailCheck>, 'ok' | 'data'>): string {
  if (!ok) return COULD_NOT_CHECK;
  if (data?.email_exists) {
    return 'Email is already registered. Please login with email or reset password if you have forgot password.';
  }
  if (data?.valid_email && data.entity) return '';
  return 'Not a valid work email. Please enter a valid work email and try again.';
}

export interface RegistrationFault {
  text: string;
  /** The person has an account: signing in is the way on. */
  hasAccount?: boolean;
}

export function registrationFault(failure: unknown): RegistrationFault {
  const {problem, status, data} = (failure ?? {}) as Partial<RequestResult>;
  const answer = problem === 'CLIENT_ERROR' && typeof data === 'string' ? data : '';
  if (answer.includes('Not a valid email')) {
    return {text: 'ERROR Not a valid work email. Please enter a valid work email and try again.'};
  }
  if (status === 400 && answer.includes('Password')) return {text: `ERROR ${answer}.`};
  if (status === 400 && answer.includes('Duplicate entry')) {
    return {text: 'ERROR Account already exists.', hasAccount: true};
  }
  return {text: 'ERROR Could not register account.'};
}

const DAYS_TO_VERIFY = 5;

/** "3/9/2026": until then a new account has to be confirmed by e-mail. */
export function verifyDate(today: Date): string {
  const last = new Date(today.getFullYear(), today.getMonth(), today.getDate() + DAYS_TO_VERIFY);
  return `${last.getMonth() + 1}/${last.getDate()}/${last.getFullYear()}`;
}
