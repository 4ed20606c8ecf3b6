import {dispatch} from '@/core/runtime';
import type {Operation} from '@/core/store';
import {utcText} from '@/core/time';
import {showDialog} from '@/platform/dialogs';

/** The pulse was lost when somebody pressed the button, however long the answer takes. */
export function askForLostPulse(message: string, begin: (time: string) => Operation): void {
  const time = utcText();
  showDialog('Confirm Lost Pulse', message, [
    {text: 'Yes', onPress: () => dispatch(begin(time))},
    {text: 'Cancel', style: 'cancel'},
  ]);
}
