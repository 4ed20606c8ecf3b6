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

/** A text that is being written there is nowhere else: no event opens over it by itself. */
export const isWriting = (): boolean => ['ManageNotesLegacy', 'ManagePhotos'].includes(getCurrentScene());

/** Nobody returns to these by their key: they can't be shown without their inputs. The compiler wants all of them. */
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
 * Shows the current screen afresh, without inputs, once a patient has been loaded into the store. Whoever has gone
 * elsewhere meanwhile, or opens another event, stays there.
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
