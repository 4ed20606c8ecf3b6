/** The rules of the PIN that unlocks the app. */
export const PIN_LENGTH = 4;
/** The last digit is seen before the check takes them all away. */
export const SHOW_LAST_DIGIT_MS = 10;
const MAX_PIN_ATTEMPTS = 5;

export const PIN_LOCKED_ON_OPENING = 'Max Attempts Reached. Pin disabled. Please login using password.';
export const NO_PIN = 'No PIN is set on this phone. Please login using password.';
export const PIN_LOCKED = 'Max attempts reached. Pin disabled. Please login using password.';

/**
 * The server keeps a PIN as a number, so zeros at its front may be missing in the stored text. Nothing stored, and
 * whatever else isn't a PIN, opens nothing: as numbers, they would equal 0000.
 */
export function matches(entry: string, stored: string | null | undefined): boolean {
  const isPin = typeof stored === 'string' && /^\d{1,4}$/.test(stored);
  return isPin && /^\d{4}$/.test(entry) && Number(entry) === Number(stored);
}

/** To the server, 0 means that there is no PIN. */
export const isNoPin = (entry: string): boolean => Number(entry) === 0;
export const NO_SUCH_PIN = '0000 can’t be a PIN. Please choose another one.';

/** Neither a PIN nor a finger or face opens the app any more: only the password. */
export const isPinLocked = (failedAttempts: number): boolean => failedAttempts >= MAX_PIN_ATTEMPTS;

/** What the screen says after a wrong PIN, by the number of wrong ones so far, this one included. */
export function wrongPinText(failedAttempts: number): string {
  if (isPinLocked(failedAttempts)) return PIN_LOCKED;
  const left = MAX_PIN_ATTEMPTS - failedAttempts;
  return `Invalid Pin. ${left} attempt${left === 1 ? '' : 's'} left before pin is disabled. Please try again.`;
}
