/** What every move updates: the remembered routes and the current title. Leaving a code also stops it. */
import {setCurrentScenario} from '@/account/user/setters';
import {stopCodeBlue} from '@/codeblue/flow/operations';
import {commitHeartRhythms} from '@/codeblue/interventions/entries';
import {addNavArray, setCurrentScreen, setLastPatientRoute, setLastRoute} from '@/core/app/setters';
import {keepsCodeRunning} from '@/core/codeTitles';
import {logScreenAnalytics} from '@/core/push/helpers';
import {dispatch, getState} from '@/core/runtime';
import {CareTypeIds} from '@/core/storageKeys';
import {followHospital} from '@/scenariomodel/scenario/hospital';

import type {Move} from './navigator';
import {RouteTitles, type RouteKey} from './routes';

/** Remembers the route that the sign-in screens return to, and the one that the patient screen returns to. */
export function routeMemory(left: RouteKey): {lastRoute: RouteKey; lastPatientRoute?: RouteKey} {
  const passedThrough = left === 'PatientInfo' || left === 'LoadingView';
  return passedThrough ? {lastRoute: left} : {lastRoute: left, lastPatientRoute: left};
}

export function trackMove({from, to}: Move): void {
  if (from !== to) recordRoutes(from, to);
  if (to === 'LoadingView') return;

  const leavesInterventions = from === 'Interventions' && from !== to;
  if (leavesInterventions || to === 'RhythmAndShockCB' || to === 'MainCompressionCB') commitHeartRhythms();
  if (from !== to) dispatch(followHospital());

  const title = RouteTitles[to];
  // a code goes on during the sign-in after an expired token
  if (title === getState().user.CurrentScenario || title === 'TokenExpired') return;
  dispatch(setCurrentScenario(title));
  const {scenario, user, app} = getState();
  if (app.cbQuickLaunched && !user.UserLoggedIn) return; // it goes on until somebody can sign in
  if (!keepsCodeRunning(title) && scenario.typeId === CareTypeIds.CODE_BLUE_CARE_TYPE_ID)
    dispatch(stopCodeBlue(true));
}

/**
 * Remembers the routes of a move. A screen that is opened again while it shows isn't left: otherwise the sign-in
 * screens would return to themselves.
 */
function recordRoutes(from: RouteKey, to: RouteKey): void {
  const {lastRoute, lastPatientRoute} = routeMemory(from);
  dispatch(setLastRoute(lastRoute));
  if (lastPatientRoute) dispatch(setLastPatientRoute(lastPatientRoute));
  dispatch(setCurrentScreen(to));
  logScreenAnalytics(to);
  dispatch(addNavArray(to));
}
