/** On which screens a code is heard, and what of it. */
import {codeHere} from '@/core/codeHere';
import {ScenarioSelectors} from '@/core/selectors';
import type {StoreState} from '@/core/store';
import {isPALSCB} from '@/protocols/patient';
import type {RouteKey} from '@/shell/routes';

import {CodeBlueModes, Questions, ScenarioKeys as Keys, type Drug} from '../keys';
import type {Scenario} from '../types';
import {drugGiven} from './doses';
import {drugTimerState} from './drugTimer';

const {EPINEPHRINE, AMIODARONE} = Questions;

export interface SoundScreen {
  /** A metronome and prompts with the cycle, or only a metronome, which never rests. */
  cycle: 'timed' | 'alwaysRunning';
  drugs: readonly Drug[];
  /** Speaks only of drugs that can be given on the screen itself. */
  onlyOffered?: boolean;
  /** Silent for who only watches. */
  forOwner?: boolean;
  /** Silent unless the patient is without a pulse. */
  inCompressions?: boolean;
  /** Goes by the cycle as it stood when the screen opened. */
  asOpened?: boolean;
}

const besideTimerStrip: SoundScreen = {
  cycle: 'timed',
  drugs: [EPINEPHRINE, AMIODARONE],
  forOwner: true,
  inCompressions: true,
  asOpened: true,
};

export const soundScreens: {readonly [Route in RouteKey]?: SoundScreen} = {
  MainCompressionCB: {cycle: 'timed', drugs: [EPINEPHRINE, AMIODARONE], onlyOffered: true},
  AedCB: {cycle: 'alwaysRunning', drugs: [EPINEPHRINE], onlyOffered: true},
  RhythmAndShockCB: {cycle: 'timed', drugs: [], forOwner: true},
  PatientInfo: {...besideTimerStrip, asOpened: false},
  LoadingView: {...besideTimerStrip, asOpened: false},
  Interventions: besideTimerStrip,
  NewLoginQuickLaunchCB: besideTimerStrip,
  DocumentView: besideTimerStrip,
  PreCodeDocumentation: besideTimerStrip,
  Invite: besideTimerStrip,
  TeamUser: besideTimerStrip,
  ManageNotes: besideTimerStrip,
  ManagePhotos: besideTimerStrip,
  CBPhoto: besideTimerStrip,
};

/** Whether this user hears the open event on the screen at all. */
export function isHeard(state: StoreState, {forOwner, inCompressions}: SoundScreen): boolean {
  const here = codeHere(state);
  if (here !== 'leading' && (forOwner || here !== 'watching')) return false;
  return !inCompressions || ScenarioSelectors.getCbMode(state) === CodeBlueModes.MODE_CB;
}

/** Whether the drug's timer on the screen can be pressed, or runs. A child's first dose has no prompt there. */
export function isDrugOffered(event: Scenario, drug: Drug, now: Date): boolean {
  const state = drugTimerState(drug, event, now);
  if (event.custom[Keys.ONLY_COMPRESSIONS] || (state !== 'ready' && state !== 'running')) return false;
  return !isPALSCB(event.answers) || drugGiven(event, drug).dosageCount > 0;
}
