/** Chooses the screen on which a code continues after somebody else has led it, or after it was left. */
import {getCurrentScene} from '@/core/navigation';
import {navigate} from '@/core/runtime';
import {isAedAnalysing} from '@/scenariomodel/code/device';
import {awaitsShock} from '@/scenariomodel/code/drugRules';
import {CodeBlueModes, Questions, ScenarioKeys} from '@/scenariomodel/keys';
import type {Scenario} from '@/scenariomodel/types';
import {answerOf, isTotalTimeEnded, modeOf} from '@/scenariomodel/utils';
import type {OpenRoute} from '@/shell/routes';

type Code = Pick<Scenario, 'answers' | 'custom'>;

const {MODE_START, MODE_RESP_ARREST, MODE_CB, MODE_ROSC, MODE_FINALIZED} = CodeBlueModes;

const SCREENS: Readonly<Record<number, OpenRoute>> = {
  [MODE_RESP_ARREST]: 'RespArrestCB',
  [MODE_CB]: 'MainCompressionCB',
  [MODE_ROSC]: 'RoscCB',
  [MODE_FINALIZED]: 'DocumentView',
};

export function showMode(code: Code): void {
  const mode = modeOf(code);
  if (awaitsOutcome(code)) navigate('EndCodeCB');
  else navigate(mode === MODE_CB && isAedAnalysing(code.answers) ? 'AedCB' : (SCREENS[mode] ?? 'CBPathway'));
}

/** Whether END was pressed, but no outcome was entered. The mode doesn't change before that. */
function awaitsOutcome(code: Code): boolean {
  const isEnded = isTotalTimeEnded(answerOf(code.answers, Questions.TIME_PULSELESS));
  return isEnded && [MODE_START, MODE_RESP_ARREST, MODE_CB].some((mode) => mode === modeOf(code));
}

/**
 * Goes on from the compressions to the rhythm check, if they were stopped for a rhythm that isn't named yet, or for a
 * shock.
 */
export function showRhythmCheck({answers, custom}: Code): void {
  if (getCurrentScene() !== 'MainCompressionCB') return;
  const hasRhythm = Boolean(custom[ScenarioKeys.ONLY_COMPRESSIONS]);
  if (hasRhythm && awaitsShock(answers)) navigate('RhythmAndShockCB', {isShockSequence: true});
  if (!hasRhythm && custom[ScenarioKeys.CHECK_PULSE]) navigate('RhythmAndShockCB');
}
