/** What each move leaves behind: the memory of routes, the current title, and a code that stops when it is left. */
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

/** The route that sign-in screens return to, and the one that the patient screen returns to if this is one. */
export function routeMemory(left: RouteKey): {lastRoute: RouteKey; lastPatientRoute?: RouteKey} {
  const passedThrough = left === 'PatientInfo' || left === 'LoadingView';
  return passedThrough ? {lastRoute: left} : {lastRoute: left, lastPatientRoute: left};
}

export function trackMove({from, to, inputs}: Move): void {
  if (from !== to) recordRoutes(from, to);
  if (to === 'LoadingView') return;

  const leavesInterventions = inputs.lastPage === 'Interventions';
  if (leavesInterventions || to === 'RhythmAndShockCB' || to === 'MainCompressionCB') commitHeartRhythms();
  if (from !== to) dispatch(followHospital());

  const title = RouteTitles[to];
  // a code survives the sign-in after an expired token
  if (title === getState().user.CurrentScenario || title === 'TokenExpired') return;
  dispatch(setCurrentScenario(title));
  if (!keepsCodeRunning(title) && getState().scenario.typeId === CareTypeIds.CODE_BLUE_CARE_TYPE_ID) {
    dispatch(stopCodeBlue(true));
  }
}

/** A screen opened over itself is not left, or the sign-in screens would return to themselves. */
function recordRoutes(from: RouteKey, to: RouteKey): void {
  const {lastRoute, lastPatientRoute} = routeMemory(from);
  dispatch(setLastRoute(lastRoute));
  if (lastPatientRoute) dispatch(setLastPatientRoute(lastPatientRoute));
  dispatch(setCurrentScreen(to));
  logScreenAnalytics(to);
  dispatch(addNavArray(to));
}
