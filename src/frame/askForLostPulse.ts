import {askAboutEvent} from '@/core/eventQuestion';
import {operations} from '@/core/runtime';
import type {StoreState} from '@/core/store';
import {utcText} from '@/core/time';
import {CodeBlueModes} from '@/scenariomodel/keys';

const {MODE_RESP_ARREST, MODE_ROSC} = CodeBlueModes;

/** How the code is taken up from each state in which the patient has a pulse. */
const WAYS = {
  [MODE_RESP_ARREST]: {
    question: 'Do you want to initiate resuscitation?',
    begin: (time: string) => operations().respArrestLostPulse(time),
  },
  [MODE_ROSC]: {
    question: 'Are you sure you want to reactivate this resuscitation?',
    begin: (time: string) => operations().roscLostPulse(time),
  },
};

/** The state from which the code can be taken up now. After ROSC that ends with the countdown in the bar. */
export function lostPulseMode({scenario}: StoreState): keyof typeof WAYS | undefined {
  const {CB_MODE: mode, ROSC_SHOW_LOST_PULSE} = scenario.custom;
  if (mode === MODE_RESP_ARREST) return mode;
  return mode === MODE_ROSC && ROSC_SHOW_LOST_PULSE ? mode : undefined;
}

/** The pulse was lost when somebody pressed the button, however long the answer takes. */
export function askForLostPulse(mode: keyof typeof WAYS): void {
  const time = utcText();
  const {question, begin} = WAYS[mode];
  askAboutEvent('Confirm Lost Pulse', question, [
    {text: 'Yes', onPress: () => begin(time)},
    {text: 'Cancel', style: 'cancel'},
  ]);
}
