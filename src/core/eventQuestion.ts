import {showDialog, type DialogButton} from '@/platform/dialogs';

import {codeHere} from './codeHere';
import {ownsEvent} from './owner';
import {getState} from './runtime';
import type {StoreState} from './store';

/** Which event is open, and what its user has to do with it. */
const situation = (state: StoreState): string => {
  const {patient_scenario_id: localId, status} = state.scenario;
  return [localId, status, ownsEvent(state), codeHere(state)].join();
};

/**
 * Asks about the open event. The question closes by itself when another event is opened, when somebody else takes this
 * one over, or when it has ended. So an answer can only change the event that it was about. `hasPoint` names what else
 * must hold while the question waits.
 */
export function askAboutEvent(
  title: string,
  message: string | undefined,
  buttons: DialogButton[],
  hasPoint: (state: StoreState) => boolean = () => true,
): void {
  const asked = situation(getState());
  const isOutdated = () => situation(getState()) !== asked || !hasPoint(getState());
  showDialog(title, message, buttons, {isOutdated});
}
