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
 * Tells whether the app is locked. It is open for whoever has signed in, and for a code that was started without a
 * sign-in, as long as its screens show.
 */
export function createLock(store: AppStore, forgetQuickLaunch: () => void) {
  const read = () => {
    const {user, app} = store.getState();
    return {signedIn: user.UserLoggedIn, codeStarted: app.cbQuickLaunched};
  };
  const isLocked = ({signedIn, codeStarted}: ReturnType<typeof read>) => !signedIn && !codeStarted;
  let before = read();
  store.subscribe(() => {
    const [then, now] = [before, read()];
    before = now;
    // The earlier code now belongs to the user. A later one must count as new.
    if (then.signedIn && !now.signedIn && now.codeStarted) return forgetQuickLaunch();
    // a question may name a patient's room
    if (!isLocked(then) && isLocked(now)) attempt('closing what the user was asked', cancelDialogs);
  });
  return {allows: (route: RouteKey): boolean => !isLocked(read()) || OPEN_WHILE_LOCKED.has(route)};
}
