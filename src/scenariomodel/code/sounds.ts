/** What is heard while a code runs: a metronome, the end of a cycle, and the drugs that are due. */
import type {StoreState} from '@/core/store';
import {readTime} from '@/core/time';
import type {RouteKey} from '@/shell/routes';

import {DRUG_FLAGS, Questions, ScenarioKeys as Keys, type Drug} from '../keys';
import type {QuestionDefinition, Scenario, ScenarioAnswers, ScenarioCustom} from '../types';
import {answerOf} from '../utils';
import {drugSecondsLeft, secondsLeft} from './clocks';
import {isAedAnalysing} from './device';
import {drugGiven} from './doses';
import {isDrugOffered, isHeard, soundScreens, type SoundScreen} from './soundScreens';

const {COMPRESSIONS, EPINEPHRINE, AMIODARONE} = Questions;

const WARNING_SECONDS = 10;

const metronomes = {100: 'Metronome_100bpm', 110: 'Metronome_110bpm', 120: 'Metronome_120bpm'} as const;

/** The first dose can be given, a further one can, or soon will. */
type Moment = 'first' | 'next' | 'soon';

interface DrugPrompt {
  drug: Drug;
  moment: Moment;
  /** The flag that is set once it was heard to its end. */
  heard: keyof ScenarioCustom;
}

const drugPrompts = {
  PrepAndGiveEpi: {drug: EPINEPHRINE, moment: 'first', heard: Keys.PREP_AND_GIVE_EPI_AUDIO_RENDERED},
  PrepAndGiveAmio: {drug: AMIODARONE, moment: 'first', heard: Keys.PREP_AND_GIVE_AMIO_AUDIO_RENDERED},
  GiveEpi: {drug: EPINEPHRINE, moment: 'next', heard: Keys.GIVE_EPI_AUDIO_RENDERED},
  GiveAmio: {drug: AMIODARONE, moment: 'next', heard: Keys.GIVE_AMIO_AUDIO_RENDERED},
  PrepEpi: {drug: EPINEPHRINE, moment: 'soon', heard: Keys.PREP_EPI_AUDIO_RENDERED},
  PrepAmio: {drug: AMIODARONE, moment: 'soon', heard: Keys.PREP_AMIO_AUDIO_RENDERED},
} as const satisfies Record<string, DrugPrompt>;

type DrugPromptName = keyof typeof drugPrompts;
const drugPromptNames = Object.keys(drugPrompts) as DrugPromptName[];

type Metronome = (typeof metronomes)[keyof typeof metronomes];
export type PromptName = 'tenSecondsPulseCheck' | 'StopCompressions' | DrugPromptName;
export type SoundName = Metronome | PromptName;

export const isMetronome = (name: SoundName): name is Metronome =>
  Object.values<SoundName>(metronomes).includes(name);

const speaksOf = {
  [EPINEPHRINE]: Keys.EPI_AUDIO_RUNNING,
  [AMIODARONE]: Keys.AMIO_AUDIO_RUNNING,
} as const;

/** The flag that is set while a prompt plays, and the flags that its end sets. */
export function promptFlags(name: PromptName): {running: keyof ScenarioCustom; atEnd: ScenarioCustom} {
  if (name === 'tenSecondsPulseCheck') {
    const running = Keys.TEN_SEC_WARNING_AUDIO_RUNNING;
    return {running, atEnd: {[running]: false, [Keys.TEN_SEC_WARNING_AUDIO_RENDERED]: true}};
  }
  if (name === 'StopCompressions') {
    const running = Keys.STOP_COMRESSIONS_AUDIO_RUNNING;
    return {running, atEnd: {[running]: false, [Keys.STOP_COMPRESSIONS]: false}};
  }
  const {drug, heard} = drugPrompts[name];
  return {running: speaksOf[drug], atEnd: {[heard]: true, [speaksOf[drug]]: false}};
}

/** After a dose, the prompts for the next one may be heard again. */
export const heardAnew = (drug: Drug): ScenarioCustom =>
  Object.fromEntries([
    [speaksOf[drug], false],
    ...Object.values(drugPrompts)
      .filter((prompt) => prompt.drug === drug && prompt.moment !== 'first')
      .map(({heard}) => [heard, false]),
  ]);

/** The flags that are set while a prompt plays. */
export const PROMPT_RUNNING = [
  Keys.TEN_SEC_WARNING_AUDIO_RUNNING,
  Keys.STOP_COMRESSIONS_AUDIO_RUNNING,
  Keys.EPI_AUDIO_RUNNING,
  Keys.AMIO_AUDIO_RUNNING,
] as const;

export interface Listening {
  screen: RouteKey;
  /** The answers when the screen opened. */
  opened: ScenarioAnswers;
  playing: readonly SoundName[];
  now: Date;
}

/** All that is to be heard now. What is no longer among it stops at once. */
export function soundsDue(state: StoreState, {screen, opened, playing, now}: Listening): SoundName[] {
  const host = soundScreens[screen];
  if (!host || !isHeard(state, host)) return [];
  const event = state.scenario;
  const timers = host.asOpened ? opened : event.answers;
  const ofCycle = host.cycle === 'timed' ? cyclePrompts(event, timers, now) : [];
  const ofDrugs = ofCycle.length ? [] : dosePrompts(event, host, playing, now);
  return [...metronome(event, host, timers), ...ofCycle, ...ofDrugs];
}

function metronome({answers, custom}: Scenario, host: SoundScreen, timers: ScenarioAnswers): SoundName[] {
  const beats =
    host.cycle === 'alwaysRunning' || answerOf(timers, COMPRESSIONS)?.running || isAedAnalysing(answers);
  const name = metronomes[custom[Keys.MERTRONOME_TEMPO] as keyof typeof metronomes];
  return custom[Keys.METRONOME_AUDIO] && beats && name ? [name] : [];
}

function cyclePrompts({custom, steps}: Scenario, timers: ScenarioAnswers, now: Date): SoundName[] {
  const question = timerQuestion(steps, COMPRESSIONS);
  const cycle = answerOf(timers, COMPRESSIONS);
  if (!question || !cycle) return [];
  const left = timeLeft(question, cycle, now);
  const isEnding = cycle.running && left > 0 && left <= WARNING_SECONDS;
  const isOver = left <= 0 && (custom[Keys.STOP_COMPRESSIONS] || custom[Keys.STOP_COMRESSIONS_AUDIO_RUNNING]);
  if (isOver) return ['StopCompressions'];
  return isEnding && !custom[Keys.TEN_SEC_WARNING_AUDIO_RENDERED] ? ['tenSecondsPulseCheck'] : [];
}

function dosePrompts(
  event: Scenario,
  host: SoundScreen,
  playing: readonly SoundName[],
  now: Date,
): SoundName[] {
  const {answers, custom, steps} = event;
  if (!answerOf(answers, COMPRESSIONS)?.running && !isAedAnalysing(answers)) return [];
  if (custom[Keys.TEN_SEC_WARNING_AUDIO_RUNNING] || custom[Keys.STOP_COMRESSIONS_AUDIO_RUNNING]) return [];
  return host.drugs.flatMap((drug) => {
    const question = timerQuestion(steps, drug);
    if (!question || (host.onlyOffered && !isDrugOffered(event, drug, now))) return [];
    const moment = doseMoment(event, question, drug, now);
    const other = speaksOf[drug === EPINEPHRINE ? AMIODARONE : EPINEPHRINE];
    return drugPromptNames.filter((name) => {
      const prompt = drugPrompts[name];
      // One drug waits for the other to be spoken of; what has begun is spoken to its end.
      const mayBegin = playing.includes(name) || !custom[other];
      return prompt.drug === drug && prompt.moment === moment && !custom[prompt.heard] && mayBegin;
    });
  });
}

function doseMoment(
  event: Scenario,
  {warningTime = 0}: QuestionDefinition,
  drug: Drug,
  now: Date,
): Moment | undefined {
  const {custom} = event;
  const {dosageCount, next} = drugGiven(event, drug);
  if (drug === AMIODARONE && !custom[Keys.SHOW_AMIODARONE]) return undefined;
  if (!dosageCount) return custom[DRUG_FLAGS[drug].locked] ? undefined : 'first';
  if (!next) return undefined;
  const left = drugSecondsLeft(event, drug, now);
  if (left <= 0) return 'next';
  return left <= warningTime ? 'soon' : undefined;
}

const timerQuestion = (steps: Scenario['steps'], id: number): QuestionDefinition | undefined =>
  steps[1]?.questions.find((question) => question.id === id);

/** Not a number, and so never little, where no start can be read. */
const timeLeft = (question: QuestionDefinition, {startTime}: {startTime?: unknown}, now: Date): number =>
  readTime(startTime) ? secondsLeft(startTime, question.interval, now) : NaN;
