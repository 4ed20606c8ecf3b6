import {canReopen, getCurrentScene} from '@/core/navigation';
import {dispatch, getState, navigate} from '@/core/runtime';
import {checkPatientAndNavigate} from '@/scenariomodel/scenario/asking';
import type {RouteKey} from '@/shell/routes';

/**
 * Opens the patient's details and leads back to the screen on display. Who has started a code without signing in does
 * so first, and may be led back to another screen.
 */
export function editPatient(afterSignIn: RouteKey | '' = getCurrentScene()): void {
  const shown = getCurrentScene();
  const here = canReopen(shown) ? shown : 'DocumentView'; // from its mail
  if (getState().user.UserLoggedIn) return navigate('PatientInfo', {lastPage: here, goToPage: here});
  const back = canReopen(afterSignIn) ? afterSignIn : here;
  navigate('NewLoginQuickLaunchCB', {
    lastPage: back,
    goToPage: () => {
      navigate(back);
      dispatch(checkPatientAndNavigate(back, true));
    },
  });
}
