/*
 * Checks which sounds soundsDue names for a screen, a user and a state of the code. Three tables
 * cover the metronome, the prompts of a cycle and those of the drugs. Each row states only what
 * differs from an owner on the compressions screen in a running code; heard builds the store state
 * from it and joins the names with spaces. An empty string therefore means silence, and the order
 * of the names counts.
 */
import {CareTypeIds} from '@/core/storageKeys';
import type {StoreState} from '@/core/store';
import {utcText} from '@/core/time';
import {initialCB} from '@/protocols';
import {doses} from '../testing/code';
import type {ScenarioAnswers} from '../types';

import {CodeBlueModes} from '../keys';
import {soundsDue, type Listening} from './sounds';

const now = new Date('2026-03-05T16:30:00.700Z');
const OWNER = 7;

/** A cycle or dose that was begun so many seconds ago. */
const begun = (secondsAgo: number, running = true, dosageCount = 1) => ({
  ...doses(dosageCount, secondsAgo, now.getTime()),
  running,
  dosageCount,
  startTime: utcText(new Date(now.getTime() - secondsAgo * 1000)),
});
/**
 * 200 s is longer than a cycle of 120 s and the 180 s between doses, so no time is left on either.
 */
const over = (dosageCount: number) => begun(200, false, dosageCount);
/**
 * 1001 picks the child protocol. The weight in 1000 is needed too, as drugTimerState hides a
 * child's drugs without it.
 */
const child = {1001: {answer: true}, 1000: {answer: '12.5'}};
/**
 * Differs from defib only in the answer. An AED that analyses keeps the metronome and the drug
 * prompts going while no cycle runs; a defibrillator does not.
 */
const aed = {201: {answer: 0, analyze: utcText(now)}};
const defib = {201: {answer: 1, analyze: utcText(now)}};

interface Case extends Partial<Pick<Listening, 'screen' | 'playing'>> {
  answers?: ScenarioAnswers;
  /** Where they were others when the screen opened. */
  opened?: ScenarioAnswers;
  custom?: object;
  user?: number;
  tabOff?: boolean;
}

/**
 * Unless a row says otherwise, the screen opened with the present answers. The difference matters
 * only on screens that are marked asOpened.
 */
function heard({
  answers = {},
  opened = answers,
  custom,
  user = OWNER,
  tabOff = false,
  ...given
}: Case): string {
  const protocol = initialCB('1001' in answers);
  // The metronome is off and epinephrine shown by default. A row's custom is spread after these
  // flags and can change each of them.
  const flags = {CB_MODE: CodeBlueModes.MODE_CB, METRONOME_AUDIO: false, SHOW_EPINEPHRINE: true};
  // Holds just the parts of the store that these cases need, hence the cast.
  const state = {
    scenario: {
      typeId: CareTypeIds.CODE_BLUE_CARE_TYPE_ID,
      ownerId: OWNER,
      steps: protocol.steps,
      answers,
      custom: {...protocol.custom, ...flags, ...custom},
    },
    user: {UserId: user},
    app: {disableActiveTab: tabOff},
  } as unknown as StoreState;
  // The row's own screen and playing come last, so that they replace the defaults.
  return soundsDue(state, {screen: 'MainCompressionCB', playing: [], now, opened, ...given}).join(' ');
}

/**
 * With 70 s left, compressions run and the cycle has no prompt of its own, which would silence the
 * drugs.
 */
const cycle = {200: begun(50)};
const beat = {METRONOME_AUDIO: true, MERTRONOME_TEMPO: 110};
/**
 * The flag alone is not enough: cyclePrompts also wants a start that can be read and no time left.
 */
const expired = {STOP_COMPRESSIONS: true};
const epiOpen = {EPINEPHRINE_LOCKED: false};
/**
 * Both flags are needed, since doseMoment says nothing of amiodarone until it is shown, even when
 * it is unlocked.
 */
const amioOpen = {SHOW_AMIODARONE: true, AMIODARONE_LOCKED: false};
const firstHeard = {PREP_AND_GIVE_EPI_AUDIO_RENDERED: true};

const METRONOME = 'Metronome_110bpm';
const TEN = 'tenSecondsPulseCheck';

// Interventions and PatientInfo get the same answers here. The first goes by the cycle as the
// screen opened and beats on; the second reads the present one and rests. A tempo of 130 has no
// sound in the list, so nothing is heard.
test.each<[string, Case, string]>([
  ['beats while compressions run', {answers: cycle, custom: beat}, METRONOME],
  ['rests between cycles', {answers: {200: over(1)}, custom: beat}, ''],
  ['is off until somebody wants it', {answers: cycle}, ''],
  ['knows three tempos', {answers: cycle, custom: {...beat, MERTRONOME_TEMPO: 130}}, ''],
  ['goes on beside an AED', {answers: {...aed, 200: over(1)}, custom: beat}, METRONOME],
  ['rests beside a defibrillator', {answers: {...defib, 200: over(1)}, custom: beat}, ''],
  ['never rests on the screen of the AED', {screen: 'AedCB', custom: beat}, METRONOME],
  [
    'beats on beside the small timers until they are left',
    {screen: 'Interventions', answers: {200: over(1)}, opened: cycle, custom: beat},
    METRONOME,
  ],
  [
    'follows the cycle on the patient form',
    {screen: 'PatientInfo', answers: {200: over(1)}, opened: cycle, custom: beat},
    '',
  ],
  ['is silent where its settings are made', {screen: 'CBAudioControls', answers: cycle, custom: beat}, ''],
  ['is silent after the end', {answers: cycle, custom: {...beat, CB_MODE: CodeBlueModes.MODE_FINALIZED}}, ''],
  [
    'is silent once there is a pulse, AED or not',
    {screen: 'PatientInfo', answers: aed, custom: {...beat, CB_MODE: CodeBlueModes.MODE_ROSC}},
    '',
  ],
  ['is silent for who watches', {screen: 'RhythmAndShockCB', answers: cycle, custom: beat, user: 8}, ''],
  [
    'beats before the sign-in',
    {screen: 'NewLoginQuickLaunchCB', answers: cycle, custom: beat, user: 0},
    METRONOME,
  ],
  ['is silent with the tab off', {screen: 'DocumentView', answers: cycle, custom: beat, tabOff: true}, ''],
])('the metronome %s', (_when, given, sounds) => expect(heard(given)).toBe(sounds));

// The warning begins at exactly 10 s: 120 - 110 = 10 is heard, 120 - 109 = 11 is not. A cycle that
// was stopped with 5 s left gets neither prompt. An unreadable start gives NaN, which fails every
// comparison, so even the expired flag stays silent.
test.each<[string, Case, string]>([
  ['11 s before its end', {answers: {200: begun(109)}}, ''],
  ['10 s before its end', {answers: {200: begun(110)}}, TEN],
  [
    'when the warning was heard',
    {answers: {200: begun(115)}, custom: {TEN_SEC_WARNING_AUDIO_RENDERED: true}},
    '',
  ],
  ['that was stopped early', {answers: {200: begun(115, false)}}, ''],
  ['at its end', {answers: {200: begun(120, false)}, custom: expired}, 'StopCompressions'],
  [
    'at its end, answered with OK while the prompt is spoken',
    {answers: {200: begun(122, false)}, custom: {STOP_COMRESSIONS_AUDIO_RUNNING: true}},
    'StopCompressions',
  ],
  [
    'at its end, on a screen that knows it running',
    {screen: 'Invite', answers: {200: begun(120, false)}, opened: {200: begun(120)}, custom: expired},
    'StopCompressions',
  ],
  ['whose start nobody can read', {answers: {200: {running: true, startTime: ''}}, custom: expired}, ''],
  ['beside an AED, which has prompts of its own', {screen: 'AedCB', answers: {200: begun(115)}}, ''],
])('a cycle %s', (_when, given, sounds) => expect(heard(given)).toBe(sounds));

/**
 * This screen is not limited to drugs offered on it, so a child's first dose is prompted here but
 * not beside its card.
 */
const strip = 'Interventions';
// Each row has the running cycle unless it brings its own 200. Epinephrine given 150 s ago has 30
// s left, which is within its warning time; at 149 s it has 31 and is silent. The amiodarone rows
// add epinephrine from 9 s ago, with 171 s left, to keep that drug quiet. With both due and
// neither flag set, both are named; once one is spoken of, the other waits unless it is already
// playing. In the last row the cycle has 8 s left, and its warning displaces the dose.
test.each<[string, Case, string]>([
  ['locked epinephrine', {}, ''],
  ['the first epinephrine', {custom: epiOpen}, 'PrepAndGiveEpi'],
  ['the first epinephrine, between cycles', {answers: {200: over(1)}, custom: epiOpen}, ''],
  [
    'the first epinephrine, beside an AED',
    {screen: 'AedCB', answers: {...aed, 200: over(1)}, custom: epiOpen},
    'PrepAndGiveEpi',
  ],
  ['the first epinephrine, on the rhythm screen', {screen: 'RhythmAndShockCB', custom: epiOpen}, ''],
  ['the first epinephrine, once heard', {custom: {...epiOpen, ...firstHeard}}, ''],
  ['epinephrine, 31 s early', {answers: {202: begun(149)}, custom: epiOpen}, ''],
  ['epinephrine, 30 s early', {answers: {202: begun(150)}, custom: epiOpen}, 'PrepEpi'],
  [
    'epinephrine that fell due beside the small timers',
    {screen: strip, answers: {202: over(1)}, opened: {202: begun(190)}, custom: epiOpen},
    'GiveEpi',
  ],
  ['the next epinephrine', {answers: {202: over(4)}, custom: epiOpen}, 'GiveEpi'],
  ['amiodarone that is not offered', {answers: {202: begun(9)}, custom: {AMIODARONE_LOCKED: false}}, ''],
  ['the first amiodarone', {answers: {202: begun(9)}, custom: amioOpen}, 'PrepAndGiveAmio'],
  ['amiodarone, 60 s early', {answers: {202: begun(9), 203: begun(120)}, custom: amioOpen}, 'PrepAmio'],
  ['the second amiodarone', {answers: {202: begun(9), 203: over(1)}, custom: amioOpen}, 'GiveAmio'],
  [
    'a third amiodarone for an adult',
    {screen: strip, answers: {202: begun(9), 203: over(2)}, custom: amioOpen},
    '',
  ],
  [
    'a third amiodarone for a child',
    {screen: strip, answers: {...child, 202: begun(9), 203: over(2)}, custom: amioOpen},
    'GiveAmio',
  ],
  ['a first dose for a child, beside its card', {answers: child, custom: epiOpen}, ''],
  ['a first dose for a child, elsewhere', {screen: strip, answers: child, custom: epiOpen}, 'PrepAndGiveEpi'],
  ['a next dose for a child', {answers: {...child, 202: over(1)}, custom: epiOpen}, 'GiveEpi'],
  [
    'both drugs at once',
    {answers: {202: over(1), 203: over(1)}, custom: {...epiOpen, ...amioOpen}},
    'GiveEpi GiveAmio',
  ],
  [
    'both drugs, both being spoken of',
    {
      answers: {202: over(1), 203: over(1)},
      custom: {...epiOpen, ...amioOpen, EPI_AUDIO_RUNNING: true, AMIO_AUDIO_RUNNING: true},
      playing: ['GiveEpi', 'GiveAmio'],
    },
    'GiveEpi GiveAmio',
  ],
  [
    'amiodarone, while epinephrine is spoken of',
    {
      answers: {202: over(1), 203: over(1)},
      custom: {...epiOpen, ...amioOpen, EPI_AUDIO_RUNNING: true},
      playing: ['GiveEpi'],
    },
    'GiveEpi',
  ],
  ['a dose in the last seconds of a cycle', {answers: {200: begun(112), 202: over(1)}, custom: epiOpen}, TEN],
])('%s', (_what, {answers, ...given}, sounds) =>
  expect(heard({answers: {...cycle, ...answers}, ...given})).toBe(sounds),
);
