/** Where the user is, and how to get back there. Moves themselves are made with `navigate` of the runtime. */
import type {OpenRoute, RouteKey} from '@/shell/routes';

import {getState, navigate, screenShown} from './runtime';

/** The route key on display; empty while the app starts. */
export const getCurrentScene = (): RouteKey | '' => screenShown()?.key ?? '';

/** The title of the route on display, "Sepsis" on every sepsis screen. */
export const getCurrentTitle = (): string => screenShown()?.title ?? '';

/** The home, the start of a new event and the settings show no event, whichever was opened last. */
export const showsNoEvent = (): boolean =>
  ['EventsMain', 'PathwayEntry'].includes(getCurrentScene()) || getCurrentTitle() === 'Settings';

/** Screens on which a text is written that is kept nowhere else. No event opens over them by itself. */
export const isWriting = (): boolean => ['ManageNotesLegacy', 'ManagePhotos'].includes(getCurrentScene());

/**
 * These screens can't be reopened by their key, because they need their inputs. The compiler wants all of them listed.
 */
const NEED_INPUTS: Record<Exclude<RouteKey, OpenRoute>, true> = {
  CBPhoto: true,
  CompleteRegistration: true,
  EmailDocumentScreen: true,
  ImportantMessageView: true,
  NewForgotPassword: true,
  NewLoginQuickLaunchCB: true,
};

export const canReopen = (route: RouteKey | ''): route is OpenRoute =>
  route !== '' && !Object.hasOwn(NEED_INPUTS, route);

const RELOAD_AFTER_MS = 1000;

/**
 * Shows the current screen again, without inputs, after a patient was loaded into the store. Users who have moved on,
 * or are opening another event, stay where they are.
 */
export function getEmrPatientNav(): void {
  const shown = getCurrentScene();
  if (!canReopen(shown)) return;
  navigate('LoadingView');
  const load = getState().app.loadingEventGuid;
  setTimeout(() => {
    if (getCurrentScene() === 'LoadingView' && getState().app.loadingEventGuid === load) navigate(shown);
  }, RELOAD_AFTER_MS);
}
