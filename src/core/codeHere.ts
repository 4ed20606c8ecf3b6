/** "Does a code run here?" has one answer, for timers, sounds, screens and requests alike. */
import type {Scenario} from '@/scenariomodel/types';

import {keepsCodeRunning} from './codeTitles';
import {getReadOnly} from './owner';
import {isFinished} from './selectors';
import {CareTypeIds} from './storageKeys';
import type {StoreState} from './store';

const isCode = ({typeId}: Scenario): boolean => typeId === CareTypeIds.CODE_BLUE_CARE_TYPE_ID;

/** Wherever it is led. A code goes on unless something says that it is over. */
export const isRunningCode = (event: Scenario): boolean =>
  isCode(event) && (event.status || 'active') === 'active' && !isFinished(event);

/**
 * What the open event is to this phone:
 *
 * | none     | no code                                                                              |
 * | leading  | a running code of this user: its clocks sound, change screens and send what they say |
 * | watching | a running code that somebody else leads, or that its owner has only opened to read   |
 * | over     | a code that has ended, with an outcome or by itself                                  |
 */
export type CodeHere = 'none' | 'leading' | 'watching' | 'over';

export function codeHere(state: StoreState): CodeHere {
  const {scenario, app} = state;
  if (!isCode(scenario)) return 'none';
  if (!isRunningCode(scenario)) return 'over';
  return getReadOnly(state) || app.disableActiveTab ? 'watching' : 'leading';
}

export const leadsCode = (state: StoreState): boolean => codeHere(state) === 'leading';

/** A code whose screens were left is still the event that was opened last. */
export const codeOnDisplay = (state: StoreState): CodeHere =>
  keepsCodeRunning(state.user.CurrentScenario) ? codeHere(state) : 'none';
