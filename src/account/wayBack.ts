/** Where a new sign-in after an expired token leads: back to the work that it interrupted. */
import {canReopen} from '@/core/navigation';
import type {OpenRoute, RouteKey} from '@/shell/routes';

/**
 * Nobody works on the sign-in screens, nor on the one that waits for an event. So a new sign-in never leads back to
 * them.
 */
const PASSED_THROUGH: readonly string[] = [
  'TokenExpiredLogin',
  'EnterNewPassword',
  'NewWelcome',
  'NewLogin',
  'SsoLogin',
  'NewPinLogin',
  'LoadingView',
];
const PATIENT: readonly string[] = ['PatientInfo', 'PatientSearch'];

/** They remember the screen that they were opened from. */
const KNOW_THEIR_WAY: readonly string[] = ['DocumentView', 'Invite', 'TeamUser'];

interface WayBack {
  route: OpenRoute;
  inputs?: {lastPage?: OpenRoute; goToPage?: OpenRoute; deleteOutcome?: true};
}

/**
 * `lastRoute` and `navArray` as the app slice keeps them. `deleteOutcome`: the outcome of a code was just being
 * chosen and is to be chosen again; in every other case what is recorded stays.
 */
export function wayBack(lastRoute: string, navArray: readonly string[], deleteOutcome = false): WayBack {
  const visited = navArray.filter(isPlaceOfWork);
  const route = isPlaceOfWork(lastRoute) ? lastRoute : visited.at(-1);
  if (!route) return {route: 'EventsMain'};
  const pages = visited.filter((other) => !PATIENT.includes(other));
  const goToPage = pages.at(-1);
  // a second sign-in from the same page has led back to it
  const lastPage = KNOW_THEIR_WAY.includes(route) ? undefined : pages.findLast((page) => page !== goToPage);
  return {
    route,
    inputs: {
      ...(goToPage && {goToPage}),
      ...(lastPage && {lastPage}),
      ...(deleteOutcome && {deleteOutcome}),
    },
  };
}

const isPlaceOfWork = (route: string): route is OpenRoute =>
  !PASSED_THROUGH.includes(route) && canReopen(route as RouteKey | '');
