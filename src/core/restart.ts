import {startAnew} from '@/platform/tabs';

import {finishNow} from './afterFrame';
import {storeKeys} from './storage';

/** In a browser: loads the app anew, which needs the network. What was entered is stored before. */
export async function restart(): Promise<void> {
  finishNow();
  await storeKeys(); // waits for earlier writes
  startAnew();
}
