/** What a new password must be, and why the server may refuse it. */
import type {RequestResult} from '@/core/queue';

const MIN_LENGTH = 8;

export const NOTHING_TYPED = {current: '', chosen: '', again: ''};

/** Found before anything is sent; nothing when the password may be tried. */
export function passwordFault({
  chosen,
  again,
}: typeof NOTHING_TYPED): {text: string; log: string} | undefined {
  if (chosen !== again) {
    return {
      text: 'ERROR New passwords do not match.',
      log: 'Passwords do not match when attempting to update password',
    };
  }
  if (chosen.length < MIN_LENGTH) {
    return {
      text: `ERROR New password must be at least ${MIN_LENGTH} characters.`,
      log: 'Password is not long enough when attempting to update password',
    };
  }
}

/** The server's own words only where they are about a rule for passwords. */
export function refusalText({problem, status, data}: Partial<RequestResult>): string {
  const reason = problem === 'CLIENT_ERROR' && status === 400 && typeof data === 'string' ? data : '';
  if (reason.includes('hashedPassword is not the hash of the given password')) {
    return 'ERROR Current password is not correct. Please try again.';
  }
  return reason.toUpperCase().includes('PASSWORD') ? `ERROR ${reason}.` : 'ERROR Could not update password.';
}
