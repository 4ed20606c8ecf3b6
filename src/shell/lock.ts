/** Keeps the app locked: no push message and no late timer opens an event over the lock. */
import type {AppStore} from '@/core/store';
import {cancelDialogs} from '@/platform/dialogs';

import {attempt} from './attempt';
import type {RouteKey} from './routes';

/** The app locks after an absence of this length. */
export const LOCK_AFTER_MS = 15 * 60 * 1000;

/** If the clock was set back meanwhile, the absence is negative, and the app stays unlocked. */
export const locksOnReturn = (leftAt: number | undefined, now: number): boolean =>
  leftAt != null && now - leftAt >= LOCK_AFTER_MS;

/** The sign-in screens, and those that they link to. None of them shows a patient. */
const OPEN_WHILE_LOCKED: ReadonlySet<RouteKey> = new Set<RouteKey>([
  'NewLogin',
  'SsoLogin',
  'NewPinLogin',
  'NewWelcome',
  'NewForgotPassword',
  'EnterNewPassword',
  'EnterNewPin',
  'ManageUsers',
  'StartRegistration',
  'CompleteRegistration',
  'SetPassword',
  'SetAuthentication',
  'ImportantMessageView',
  'Eula',
  'ViewEula',
  'PrivacyPolicy',
  'ReportProblem',
  'FrequentlyAskedQuestions',
]);

/**
 * Tells whether the app is locked. It is locked from the start, and whenever the user is signed out, by hand or after
 * an absence. Signing in unlocks it, and so does starting a code without a sign-in.
 */
export function createLock(store: AppStore, forgetQuickLaunch: () => void) {
  const read = () => {
    const {user, app} = store.getState();
    return {signedIn: user.UserLoggedIn, codeStarted: app.cbQuickLaunched};
  };
  let before = read();
  let locked = !before.signedIn && !before.codeStarted;
  store.subscribe(() => {
    const now = read();
    const signedOut = before.signedIn && !now.signedIn;
    const codeStarted = !before.codeStarted && now.codeStarted;
    before = now;
    if (signedOut) {
      locked = true;
      attempt('closing what the user was asked', cancelDialogs); // a question may name a patient's room
      // The earlier code now belongs to the user. A later one must count as new.
      if (now.codeStarted) forgetQuickLaunch();
    } else if (now.signedIn || codeStarted) {
      locked = false;
    }
  });
  return {allows: (route: RouteKey): boolean => !locked || OPEN_WHILE_LOCKED.has(route)};
}
