/** Where a new sign-in after an expired token leads: back to the work that it interrupted. */
import {toRoute} from '@/core/navigation';
import type {NavigationTarget, RouteKey, SceneInputs} from '@/shell/routes';

/** Screens for getting in, and the one that waits for an event: nobody works there, so nobody goes back there. */
const PASSED_THROUGH: readonly string[] = [
  'TokenExpiredLogin',
  'NewForgotPassword',
  'EnterNewPassword',
  'NewWelcome',
  'NewLogin',
  'SsoLogin',
  'NewPinLogin',
  'LoadingView',
];
const PATIENT: readonly string[] = ['PatientInfo', 'PatientSearch'];

export interface WayBack {
  route: RouteKey;
  inputs?: SceneInputs;
}

/**
 * `lastRoute` and `navArray` as the app slice keeps them. `deleteOutcome`: the outcome of a code was just being
 * chosen and is to be chosen again; in every other case what is recorded stays.
 */
export function wayBack(lastRoute: string, navArray: readonly string[], deleteOutcome = false): WayBack {
  const visited = navArray.filter((route) => !PASSED_THROUGH.includes(route));
  const route = PASSED_THROUGH.includes(lastRoute) ? visited.at(-1) : lastRoute;
  if (!route) return {route: 'EventsMain'};
  const [lastPage, goToPage] = [-2, -1].map((place) =>
    targetOf(visited.filter((other) => !PATIENT.includes(other)).at(place)),
  );
  return {
    route: route as RouteKey,
    inputs: {
      ...(goToPage && {goToPage}),
      ...(lastPage && {lastPage}),
      ...(deleteOutcome && {deleteOutcome}),
    },
  };
}

const targetOf = (route: string | undefined): NavigationTarget | undefined =>
  route ? toRoute(route as RouteKey) : undefined;
