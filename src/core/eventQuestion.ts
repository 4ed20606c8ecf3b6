import {showDialog, type DialogButton} from '@/platform/dialogs';

import {ownsEvent} from './owner';
import {getState} from './runtime';
import {ScenarioSelectors} from './selectors';
import type {StoreState} from './store';

/** Which event is open, and what its user has to do with it. */
const situation = (state: StoreState): string => {
  const {scenario, app} = state;
  const isFinished = ScenarioSelectors.getFinishedCB(state);
  return [
    scenario.patient_scenario_id,
    scenario.status,
    ownsEvent(state),
    app.disableActiveTab,
    isFinished,
  ].join();
};

/**
 * Asks about the open event. The question goes by itself when another event is opened, when somebody else takes this
 * one over, or when it has ended: an answer never changes another event than the one that was asked about. `hasPoint`
 * names what else must hold for as long as the question waits.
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
