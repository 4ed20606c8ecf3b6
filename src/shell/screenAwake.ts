/** The one place that keeps the screen on: while a code is on display that goes on. Otherwise nothing would ever lock. */
import {codeOnDisplay} from '@/core/codeHere';
import {present} from '@/core/present';
import type {AppStore, StoreState} from '@/core/store';
import {onAppStateChange} from '@/platform/appState';
import {keepScreenAwake, letScreenSleep} from '@/platform/keepAwake';
import {careSecondsLeft} from '@/scenariomodel/code/clocks';
import {CodeBlueModes, ScenarioKeys} from '@/scenariomodel/keys';

/** Once the pulse has been back for 20 minutes, the countdown beside the patient is over. */
function needsScreen(state: StoreState): boolean {
  const {scenario} = state;
  if (!['leading', 'watching'].includes(codeOnDisplay(state))) return false;
  const hasPulse = scenario.custom[ScenarioKeys.CB_MODE] === CodeBlueModes.MODE_ROSC;
  return !hasPulse || careSecondsLeft(scenario, present()) > 0;
}

const LOOK_EVERY_MS = 60_000;

export function watchOverScreen(store: AppStore): void {
  let isOn = false;
  const look = () => {
    const isNeeded = needsScreen(store.getState());
    if (isNeeded !== isOn) (isNeeded ? keepScreenAwake : letScreenSleep)();
    isOn = isNeeded;
  };
  store.subscribe(look);
  setInterval(look, LOOK_EVERY_MS);
  onAppStateChange((state) => {
    if (state !== 'active') return;
    isOn = false; // a browser lets the screen sleep when its page was hidden
    look();
  });
}
