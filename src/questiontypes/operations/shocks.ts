/** The steps of a shock: charge, energy, shock. Each step adds an entry to the answer of the shock question. */
import {utcText} from '@/core/time';
import {getAdultJoules, getPALSJoules} from '@/protocols';
import {AppConstants} from '@/scenariomodel/constants';
import type {InputOf, RecordOf, ShockEntry, Stored} from '@/scenariomodel/answerForms';
import type {QuestionDefinition} from '@/scenariomodel/types';

import {questionIdFor} from './choices';
import {entriesOf} from './history';
import {optionAt} from './options';
import type {PressRule} from './presses';
import {entryRows} from './rows';
import {typedAmount} from './typedNumbers';

/** The rows contain the steps. The energies stay in the stored history. */
export const shockRows = entryRows<RecordOf<'shockSequence' | 'radioShockSequence'>>((question, entry) => ({
  question_id: questionIdFor(question, entry.text),
  answer_id: [1],
}));

export type ShockAnswer = InputOf<'shockSequence'>;

export type JoulesChoice =
  // The position counts too, because two rows of the list may show the same energy.
  {kind: 'listed'; value: number | string; position: number} | {kind: 'custom'} | {kind: 'neonate'};

/** Kept only while the question is visible. */
export interface ShockCycle {
  step: 0 | 1;
  charged: boolean;
  choice: JoulesChoice | null;
  customJoules: string;
}

export type ShockPress =
  | {press: 'phase'}
  | {press: 'choose'; choice: JoulesChoice}
  | {press: 'type'; text: string}
  | {press: 'done'};

interface ShockOutcome {
  cycle: ShockCycle;
  /** The new answer, if the press changes it. */
  report?: ShockAnswer;
  besides?: BesidesShock;
}

/** What the screen sets after it has stored the answer. */
export interface BesidesShock {
  /** The defibrillator is charged, so `DISABLE_CHARGE_DEFIB` becomes true. */
  charged?: boolean;
  /** `NEONATE_SHOCK_COUNT` increases by one. */
  neonate?: boolean;
}

/** The first step to show. The defibrillator may be charged already, or the user may come back from the document. */
export const startShockCycle = (charged: boolean, isReady = false): ShockCycle => ({
  step: isReady ? 1 : 0,
  charged: charged && !isReady,
  choice: null,
  customJoules: '',
});

export const choosesJoules = (cycle: ShockCycle): boolean => cycle.charged && cycle.step === 0;

export const canFinishJoules = ({choice, customJoules}: ShockCycle): boolean =>
  choice?.kind === 'custom' ? typedAmount(customJoules) > 0 : choice !== null;

/** An energy that was typed but not confirmed. An energy from the list counts only after "Done". */
export const typedEnergy = (
  {chargeJoulesText}: QuestionDefinition,
  {choice, customJoules}: ShockCycle,
): string | undefined =>
  choice?.kind === 'custom' && customJoules ? `${chargeJoulesText}: ${customJoules} Joules` : undefined;

type ShockRule<Press, Result> = PressRule<'shockSequence', Press, Result>;

export const pressShock: ShockRule<{cycle: ShockCycle; press: ShockPress}, ShockOutcome> = (
  question,
  record,
  {cycle, press},
  now,
) => {
  switch (press.press) {
    case 'phase': {
      if (choosesJoules(cycle)) return null;
      const text = optionAt(question.options, cycle.step)?.text;
      const report = withShockEntry(record, {text, time: utcText(now)}, cycle.step);
      if (cycle.step === 1) return {cycle, report};
      return {cycle: {...cycle, charged: true}, report, besides: {charged: true}};
    }
    case 'choose':
      return {cycle: {...cycle, choice: press.choice}};
    case 'type':
      return {cycle: {...cycle, choice: {kind: 'custom'}, customJoules: press.text}};
    case 'done': {
      if (!choosesJoules(cycle) || !canFinishJoules(cycle)) return null;
      const neonate = cycle.choice?.kind === 'neonate';
      const entry = {value: joulesOf(cycle), text: question.chargeJoulesText, time: utcText(now)};
      const report = withShockEntry(record, entry, neonate ? 1 : 0);
      return {cycle: {...cycle, step: 1, charged: false}, report, besides: {neonate}};
    }
  }
};

function joulesOf({choice, customJoules}: ShockCycle): number | string {
  if (choice?.kind === 'listed') return choice.value;
  return choice?.kind === 'custom'
    ? String(typedAmount(customJoules))
    : AppConstants.SHOCK_NOT_INDICATED_NEONATE_TEXT;
}

const withShockEntry = (record: Stored<'shockSequence'>, entry: ShockEntry, shocks: number): ShockAnswer => ({
  answer: (record?.answer ?? 0) + shocks,
  history: [...entriesOf(record), entry],
});

/** The shock counter beside an AED. Minus removes the newest entry. The result is null if nothing changes. */
export const countShock: ShockRule<1 | -1, ShockAnswer> = (question, record, step, now) => {
  if (step === 1) return withShockEntry(record, {text: question.shockText, time: utcText(now)}, 1);
  const history = entriesOf(record);
  if (!history.length) return null;
  return {answer: Math.max(0, (record?.answer ?? 0) - 1), history: history.slice(0, -1)};
};

interface EnergyChoice {
  value: number | string;
  label: string;
}

export const adultEnergies = (): EnergyChoice[] =>
  getAdultJoules().map((value) => ({value, label: `${value}J`}));

/**
 * The energies for a child. Nothing is offered without a weight, or if the dosing table has no energies: a wrong number
 * is worse than a typed one.
 */
export function palsEnergies(
  question: QuestionDefinition,
  weight: number,
): {choices: EnergyChoice[]; recommendation: string} | null {
  const joules = weight > 0 ? getPALSJoules(question.id, weight) : null;
  if (!joules) return null;
  const [low, high] = joules.choices;
  return {
    choices: [
      {value: String(low), label: `${low}J (2J/kg)`},
      {value: String(high), label: `${high}J (4J/kg)`},
    ],
    recommendation: `Rec ${joules.lowest}-${joules.highest}J`,
  };
}
