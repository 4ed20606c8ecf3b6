/**
 * What the patient was given. Clocks, next doses, limits and locks go by the doses that were started and by the steps of
 * a shock. Totals and figures also count what was given before the code. What is struck out was never given.
 */
import {recordsOf} from '@/core/fromOutside';
import {formatTime} from '@/core/time';
import {readWeight as leadingNumber} from '@/protocols/dosage';
import {isPALSCB} from '@/protocols/patient';

import type {DoseEntry, HistoryEntry, ShockEntry} from '../answerForms';
import {DocumentTexts} from '../constants';
import {answersThatStand} from '../document/standing';
import {milliseconds} from '../document/window';
import {Questions, type Drug} from '../keys';
import {isShock} from '../scenario/joining';
import type {AnswerUser, QuestionDefinition, Scenario} from '../types';
import {answerOf, isTotalTimeEnded, questionOf} from '../utils';

const {EPINEPHRINE, AMIODARONE, SHOCKS, EARLIER_SHOCKS, TIME_PULSELESS} = Questions;

type Code = Pick<Scenario, 'steps' | 'answers'>;

/** A dose or a shock. */
export interface Given {
  time?: string;
  user?: AnswerUser;
}

export interface DrugGiven {
  dosageCount: number;
  /** Of the latest dose. */
  startTime?: string;
  /** The number of the next dose. None once the patient has had all. */
  next?: number;
  /** Whether the time to the next dose counts. */
  running: boolean;
}

const EARLIER_DOSES = {
  [EPINEPHRINE]: Questions.EARLIER_EPINEPHRINE,
  [AMIODARONE]: Questions.EARLIER_AMIODARONE,
} as const;

const byTime = <Entry extends Given>(entries: Entry[]): Entry[] =>
  entries.sort((one, other) => (milliseconds(one.time) || 0) - (milliseconds(other.time) || 0));

/** The entries of a question that stand. They may be in either list. */
function entriesOf<Entry extends HistoryEntry>(code: Code, id: number): Entry[] {
  const record = answerOf(answersThatStand(code), id);
  return recordsOf<Entry>(record?.history ?? record?.answer).map((entry) => ({
    ...entry,
    user: entry.user ?? record?.user,
  }));
}

const dosesStarted = (code: Code, drug: Drug) =>
  byTime(entriesOf<DoseEntry>(code, drug).map((dose) => ({...dose, time: dose.startTime})));

/** With those from before the code. */
export const dosesGiven = (code: Code, drug: Drug): Given[] => [
  ...dosesStarted(code, drug),
  ...entriesOf(code, EARLIER_DOSES[drug]),
];

export function drugGiven(code: Code, drug: Drug): DrugGiven {
  const doses = dosesStarted(code, drug);
  const {maxDosage, maxDosagePals = 0} = questionOf(code, drug) ?? {};
  const mayHaveMore = !maxDosage || doses.length < (isPALSCB(code.answers) ? maxDosagePals : maxDosage);
  const isOver = isTotalTimeEnded(answerOf(code.answers, TIME_PULSELESS));
  return {
    dosageCount: doses.length,
    startTime: doses.at(-1)?.time,
    next: mayHaveMore ? doses.length + 1 : undefined,
    running: doses.length > 0 && mayHaveMore && !isOver,
  };
}

/** The fields in which a dose of a timer is typed, too. */
const TIMERS: Partial<Record<number, Drug>> = {
  [Questions.EPINEPHRINE_TYPED]: EPINEPHRINE,
  [Questions.EPINEPHRINE_IV_IO]: EPINEPHRINE,
  [Questions.EPINEPHRINE_ETT]: EPINEPHRINE,
  [Questions.AMIODARONE_TYPED]: AMIODARONE,
};

/**
 * What was last entered in a field for typed values, and when: "1 mg", "at 10:02". A dose that was started stands there
 * too, by its route: into the airway a child gets ten times as much.
 */
export function lastTyped({id, text = '', unit = ''}: QuestionDefinition, code: Code): readonly string[] {
  const drug = TIMERS[id];
  const last = byTime<HistoryEntry>([
    ...entriesOf(code, id),
    ...(drug ? dosesStarted(code, drug) : [])
      .filter(({routeLabel = ''}) => text.includes(routeLabel.replace(/[()]/g, '')))
      .map(({time, dosage}) => ({time, value: leadingNumber(String(dosage)) || ''})),
  ]).at(-1);
  return last ? [`${last.value} ${unit}`, `at ${formatTime(last.time, 'HH:mm')}`] : [];
}

/** A newborn for whom no shock was indicated has gone through the same step: the drugs count it as one. */
export const shocksInCode = (code: Code) => entriesOf<ShockEntry>(code, SHOCKS).filter(isShock);

/** With those from before the code. */
export const shocksGiven = (code: Code): Given[] => [
  ...shocksInCode(code).filter(({text}) => text === DocumentTexts.SHOCK_TEXT),
  ...entriesOf(code, EARLIER_SHOCKS),
];
