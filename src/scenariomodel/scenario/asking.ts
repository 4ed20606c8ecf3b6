/** Questions that the user must answer before the app goes on. */
import {askAboutEvent} from '@/core/eventQuestion';
import {cancelHandoff} from '@/core/live/handoff';
import {getReadOnly} from '@/core/owner';
import {dispatch, getState as state, navigate} from '@/core/runtime';
import type {Operation} from '@/core/store';
import {showDialog, type DialogButton} from '@/platform/dialogs';
import type {NavigationTarget} from '@/shell/routes';

import {isPatientInfoPresent, isUserOwner} from './checks';

/** Asks for missing patient details first, then opens the screen. */
export function checkPatientAndNavigate(goTo: NavigationTarget, required = false): Operation {
  return (dispatch) => {
    if (!dispatch(isPatientInfoPresent()) && dispatch(isUserOwner())) {
      return navigate('PatientInfo', {patientInfoRequired: required, goToPage: goTo});
    }
    navigate(goTo);
  };
}

/**
 * To be called right before saving. A user who only watches by then is told so, and the entered text stays in its
 * field.
 */
export function maySave(): boolean {
  if (!getReadOnly(state())) return true;
  showDialog('Save Error', 'Only the owner can change this event.', [{text: 'Close'}]);
  return false;
}

/** Shows a question of the app. */
export const alert = (
  title: string,
  message?: string,
  buttons?: DialogButton[],
  options?: {cancelable?: boolean},
): void => showDialog(title, message, buttons, {dismissable: options?.cancelable ?? false});

export function confirmObserverLeaveCB(): void {
  askAboutEvent('Confirm Resuscitation Exit', 'Do you wish to exit observation mode for this patient?', [
    {text: 'OK', onPress: observerLeaveCB},
    {text: 'Cancel', style: 'cancel'},
  ]);
}

export function observerLeaveCB(): void {
  if (state().socket.handoffInitiated) dispatch(cancelHandoff());
  navigate('EventsMain');
}
