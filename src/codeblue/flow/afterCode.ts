/** The steps after the outcome of a code, up to its document. They need an account and the patient's details. */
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

/** Opens the staff page after the outcome was recorded. A user who isn't signed in signs in first. */
export const goOnToStaff = (): void => void asksForSignIn('EndCodeCB');

/** Runs for "Skip" and "Save". If the page was opened from the document of an ended code, this leads back there. */
export function leaveStaff(isFromDocument = false): void {
  if (!getState().user.UserLoggedIn) askWhoLeads(askForDisposition, 'CodeBlueStaffPage');
  else if (isFromDocument) navigate('DocumentView');
  else askForDisposition();
}

/** Runs when the keyboard's key after the last name is pressed. */
export function leaveStaffByKeyboard(): void {
  if (!asksForSignIn(askForPatient)) askForDisposition();
}
