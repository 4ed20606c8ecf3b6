/** Nobody gets past the lock: neither a push message nor a timer that slept opens an event over it. */
import type {AppStore} from '@/core/store';
import {cancelDialogs} from '@/platform/dialogs';

import {attempt} from './attempt';
import type {RouteKey} from './routes';

/** An absence of this length, or longer, locks the app. */
export const LOCK_AFTER_MS = 15 * 60 * 1000;

/** A phone whose clock was set back meanwhile has been away for less than nothing. */
export const locksOnReturn = (leftAt: number | undefined, now: number): boolean =>
  leftAt != null && now - leftAt >= LOCK_AFTER_MS;

/** Screens that lead to a sign-in, and those linked there. None of them shows a patient. */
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
 * Locked from the start, and again from the moment the user is signed out, by hand or after an absence, until
 * somebody signs in or starts a code without signing in.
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
      attempt('closing what the user was asked', cancelDialogs); // it may name a patient's room
      // an earlier code is the user's by now; the next one must be told from it
      if (now.codeStarted) forgetQuickLaunch();
    } else if (now.signedIn || codeStarted) {
      locked = false;
    }
  });
  return {allows: (route: RouteKey): boolean => !locked || OPEN_WHILE_LOCKED.has(route)};
}
