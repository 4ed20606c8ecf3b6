/** The way from the outcome of a code to its document: it needs an account, and the patient's details. */
import {dispatch, getState, navigate} from '@/core/runtime';
import {checkPatientAndNavigate} from '@/scenariomodel/scenario/asking';
import type {NavigationTarget} from '@/shell/routes';

const askForDisposition = () => dispatch(checkPatientAndNavigate('EndCodeDisposition', true));

const askForPatient = () =>
  dispatch(checkPatientAndNavigate(() => navigate('DocumentView', {lastPage: 'EventsMain'}), true));

function askWhoLeads(next: NavigationTarget, back: NavigationTarget): void {
  navigate('NewLoginQuickLaunchCB', {lastActivePage: back, lastPage: back, goToPage: next});
}

/** Opens the sign-in for users who need one, and says whether it did. The sign-in leads on afterwards. */
function asksForSignIn(next: NavigationTarget): boolean {
  const {app, user} = getState();
  if (!user.UserLoggedIn) askWhoLeads(next, 'EndCodeCB');
  else if (app.tokenExpired) navigate('TokenExpiredLogin', {nextPage: () => navigate(next)});
  else return false;
  return true;
}

/** The recorded outcome leads the end-of-code screen on to the staff, also after a sign-in. */
export const goOnToStaff = (): void => void asksForSignIn('EndCodeCB');

/** "Skip" and "Save". From the document of a code that is over they lead back there. */
export function leaveStaff(isFromDocument = false): void {
  if (!getState().user.UserLoggedIn) askWhoLeads(askForDisposition, 'CodeBlueStaffPage');
  else if (isFromDocument) navigate('DocumentView');
  else askForDisposition();
}

/** The key that follows the last name. */
export function leaveStaffByKeyboard(): void {
  if (!asksForSignIn(askForPatient)) askForDisposition();
}
