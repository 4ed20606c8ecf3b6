/**
 * What the patient was given. This one list holds for clocks, next doses, limits, locks, prompts, totals and figures,
 * wherever a dose or shock was entered. What is struck out was never given.
 */
import {weakMapMemoize} from 'reselect';

import {recordsOf} from '@/core/fromOutside';
import {formatTime} from '@/core/time';
import {readWeight as leadingNumber} from '@/protocols/dosage';
import {isPALSCB} from '@/protocols/patient';

import type {DoseEntry, EarlierDose, HistoryEntry, ShockEntry} from '../answerForms';
import {DocumentTexts} from '../constants';
import {pulselessPeriods} from '../document/pulseless';
import {answersThatStand} from '../document/standing';
import {isWithin, milliseconds} from '../document/window';
import {DRUGS, Questions, type Drug} from '../keys';
import {isShock} from '../scenario/joining';
import type {AnswerUser, QuestionDefinition, Scenario, ScenarioAnswers} from '../types';
import {answerOf, isTotalTimeEnded, questionOf} from '../utils';

const {EPINEPHRINE, AMIODARONE, SHOCKS, EARLIER_SHOCKS, TIME_PULSELESS} = Questions;

type Code = Pick<Scenario, 'steps' | 'answers'>;

/** A dose or a shock. */
export interface Given {
  time?: string;
  user?: AnswerUser;
  mg?: number;
}

export interface DrugGiven {
  dosageCount: number;
  /** Of the latest dose. */
  startTime?: string;
  /** Which of the protocol's doses comes next. None once the patient has had all. */
  next?: number;
  /** Whether the time to the next dose counts. */
  running: boolean;
}

/** Where a drug is entered besides its timer: before the code was documented, or in mg among the interventions. */
const OTHER_ENTRIES = {
  [EPINEPHRINE]: {
    earlier: Questions.EARLIER_EPINEPHRINE,
    typed: [Questions.EPINEPHRINE_TYPED, Questions.EPINEPHRINE_IV_IO, Questions.EPINEPHRINE_ETT],
  },
  [AMIODARONE]: {earlier: Questions.EARLIER_AMIODARONE, typed: [Questions.AMIODARONE_TYPED]},
} as const;

const MINUTE_MS = 60_000;

const timeOf = ({time}: Given): number => milliseconds(time) || 0;
const byTime = <Entry extends Given>(entries: Entry[]): Entry[] =>
  entries.sort((one, other) => timeOf(one) - timeOf(other));

/** The entries of a question, which may be in either list. */
function entriesOf<Entry extends HistoryEntry>(answers: ScenarioAnswers, id: number): Entry[] {
  const record = answerOf(answers, id);
  return recordsOf<Entry>(record?.history ?? record?.answer).map((entry) => ({
    ...entry,
    user: entry.user ?? record?.user,
  }));
}

function allDoses(code: Code, drug: Drug): Given[] {
  const answers = answersThatStand(code);
  const {earlier, typed} = OTHER_ENTRIES[drug];
  const started = entriesOf<DoseEntry>(answers, drug).map(({startTime, user, dosage}) => ({
    time: startTime,
    user,
    mg: leadingNumber(String(dosage)),
  }));
  const before = entriesOf<EarlierDose>(answers, earlier).map(({time, user, dosage}) => ({
    time,
    user,
    mg: leadingNumber(dosage),
  }));
  const periods = pulselessPeriods(code.answers).map(({start, end}) => ({
    from: milliseconds(start),
    to: end ? milliseconds(end) : Infinity,
  }));
  const byHand = typed
    .flatMap((id) => entriesOf<HistoryEntry<string>>(answers, id))
    .map(({time, user, value}) => ({time, user, mg: leadingNumber(value)}))
    .filter((dose) => periods.some((period) => isWithin(timeOf(dose), period, 'start')));
  return byTime([...started, ...before, ...withoutRepeats(byTime(byHand), started)]);
}

/** Some teams start the timer, and then type the same dose. What they type after that is another one. */
function withoutRepeats(typed: readonly Given[], started: readonly Given[]): Given[] {
  const left = [...started];
  return typed.filter((dose) => {
    const same = left.findIndex((start) => isSameDose(start, dose));
    if (same >= 0) left.splice(same, 1);
    return same < 0;
  });
}

/** A typed dose may be rounded: 0.13 for 0.126 mg. */
function isSameDose(started: Given, typed: Given): boolean {
  const since = timeOf(typed) - timeOf(started);
  const isRounded = Math.abs(typed.mg! / started.mg! - 1) < 0.1;
  return since >= 0 && since < MINUTE_MS && isRounded;
}

const FIRST_AMIODARONE_MG = 300;

/**
 * How many of the protocol's doses the patient has had. An adult's first amiodarone is 300 mg: less than that leaves
 * both doses to give.
 */
function protocolDoses(doses: readonly Given[], drug: Drug, answers: ScenarioAnswers): number {
  if (drug !== AMIODARONE || isPALSCB(answers)) return doses.length;
  let sum = 0;
  const first = doses.findIndex(({mg}) => (sum += mg || FIRST_AMIODARONE_MG) >= FIRST_AMIODARONE_MG);
  return first < 0 ? 0 : doses.length - first;
}

const dosesOf = weakMapMemoize((steps: Scenario['steps'], answers: ScenarioAnswers) => {
  const code = {steps, answers};
  return {[EPINEPHRINE]: allDoses(code, EPINEPHRINE), [AMIODARONE]: allDoses(code, AMIODARONE)};
});

/** By their times. */
export const dosesGiven = ({steps, answers}: Code, drug: Drug): readonly Given[] =>
  dosesOf(steps, answers)[drug];

export function drugGiven(code: Code, drug: Drug): DrugGiven {
  const doses = dosesGiven(code, drug);
  const {maxDosage, maxDosagePals = 0} = questionOf(code, drug) ?? {};
  const had = protocolDoses(doses, drug, code.answers);
  const mayHaveMore = !maxDosage || had < (isPALSCB(code.answers) ? maxDosagePals : maxDosage);
  const isOver = isTotalTimeEnded(answerOf(code.answers, TIME_PULSELESS));
  return {
    dosageCount: doses.length,
    startTime: doses.at(-1)?.time,
    next: mayHaveMore ? had + 1 : undefined,
    running: doses.length > 0 && mayHaveMore && !isOver,
  };
}

/**
 * What was last entered in a field for typed values, and when: "1 mg", "at 10:02". A dose that was started stands there
 * too, by its route: into the airway a child gets ten times as much.
 */
export function lastTyped({id, text = '', unit = ''}: QuestionDefinition, code: Code): readonly string[] {
  const answers = answersThatStand(code);
  const drug = DRUGS.find((one) => OTHER_ENTRIES[one].typed.some((typed) => typed === id));
  const started = drug ? entriesOf<DoseEntry>(answers, drug) : [];
  const last = byTime<HistoryEntry>([
    ...entriesOf(answers, id),
    ...started
      .filter(({routeLabel = ''}) => text.includes(routeLabel.replace(/[()]/g, '')))
      .map(({startTime, dosage}) => ({time: startTime, value: leadingNumber(String(dosage)) || ''})),
  ]).at(-1);
  return last ? [`${last.value} ${unit}`, `at ${formatTime(last.time, 'HH:mm')}`] : [];
}

/** A newborn for whom no shock was indicated has gone through the same step: the drugs count it as one. */
export function shocksGiven(code: Code, withNotIndicated = false): Given[] {
  const answers = answersThatStand(code);
  const shocks = entriesOf<ShockEntry>(answers, SHOCKS).filter(
    (step) => isShock(step) && (withNotIndicated || step.text === DocumentTexts.SHOCK_TEXT),
  );
  return byTime([...shocks, ...entriesOf(answers, EARLIER_SHOCKS)]);
}
