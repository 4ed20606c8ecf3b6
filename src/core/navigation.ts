/** How code that is no screen moves the user, or asks where the user is. Every rule of a move is the navigator's. */
import type {NavigationTarget, RouteKey, SceneInputs} from '@/shell/routes';

import {navigate, screenShown} from './runtime';

/** A reference to one route: call it to move there. Screens hand it on as their `lastPage` or `goToPage`. */
export type RouteTarget = NavigationTarget & {readonly routeKey: RouteKey};

/** `fixed` inputs go along with every move; what the caller gives is laid over them. */
export function toRoute(routeKey: RouteKey, fixed?: SceneInputs): RouteTarget {
  const go = (inputs?: SceneInputs): void =>
    navigate(routeKey, fixed || inputs ? {...fixed, ...inputs} : undefined);
  return Object.assign(go, {routeKey});
}

export const navAedCB = toRoute('AedCB');
export const navCBPathway = toRoute('CBPathway');
export const navDiagnosticScreenCB = toRoute('DiagnosticScreenCB');
export const navDocumentView = toRoute('DocumentView');
export const navEndCodeCB = toRoute('EndCodeCB');
export const navEula = toRoute('Eula');
export const navEventsMain = toRoute('EventsMain');
export const navHeartAttackSteps = toRoute('HeartAttackSteps');
export const navInitialView = toRoute('PathwayEntry');
export const navInterventions = toRoute('Interventions');
export const navLoadingView = toRoute('LoadingView');
export const navMainCompressionCB = toRoute('MainCompressionCB');
export const navNewLogin = toRoute('NewLogin');
export const navPatientInfo = toRoute('PatientInfo');
export const navPatientSearch = toRoute('PatientInfo');
export const navProfile = toRoute('Profile');
export const navRespArrestCB = toRoute('RespArrestCB');
export const navRhythmAndShockCB = toRoute('RhythmAndShockCB');
export const navRoscCB = toRoute('RoscCB');
export const navSepsisSteps = toRoute('SepsisSteps');
export const navSetAuth = toRoute('SetAuthentication');
export const navSsoLogin = toRoute('SsoLogin');
export const navStrokeSteps = toRoute('StrokeSteps');
export const navTeamUser = toRoute('TeamUser');

export const navByPageName = (route: RouteKey): void => navigate(route);

/** The route key on display; empty while the app starts. */
export const getCurrentScene = (): RouteKey | '' => screenShown()?.key ?? '';

/** The title of the route on display, "Sepsis" on every sepsis screen. */
export const getCurrentTitle = (): string => screenShown()?.title ?? '';

const RELOAD_AFTER_MS = 1000;

/** Shows the current screen afresh, without inputs, once a patient has been loaded into the store. */
export function getEmrPatientNav(): void {
  const shown = getCurrentScene();
  navLoadingView();
  if (shown) setTimeout(() => navByPageName(shown), RELOAD_AFTER_MS);
}
