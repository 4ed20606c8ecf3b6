/**
 * A code is told phase by phase: its assessment, then the unstable patient, each cycle and each period of care after
 * a return of circulation. What stands in which phase is decided here, for the screen and for the sent document.
 */
import {weakMapMemoize} from 'reselect';

import {recordsOf} from '@/core/fromOutside';
import {readTime, wholeSeconds} from '@/core/time';
import {listOf} from '@/questiontypes/operations/options';

import type {CompressionEntry} from '../answerForms';
import {DocumentTexts} from '../constants';
import {PALS_STEP_NUMBER, PALS_WEIGHT_QUESTION_NUMBER, Questions, ScenarioKeys} from '../keys';
import type {ProtocolStep, QuestionDefinition, ScenarioAnswers} from '../types';
import {answerOf, durationText} from '../utils';
import {cycleRows} from './codeBlueRows';
import interventionQuestions from './interventionQuestions.json';
import {getEntryDeleted, isEarlier, ownMarks, replacedRows} from './marks';
import {periodSeconds, pulselessPeriods, type Period} from './pulseless';
import {safeRows, sectionOrdinals} from './sections';
import type {DocumentEntry} from './types';
import {entriesWithin, EVER, isWithin, milliseconds, type TimeWindow} from './window';

/** Groups of interventions that today's protocols no longer hold; older events have answers to them. */
const InterventionQuestions: readonly QuestionDefinition[] = interventionQuestions;

type Steps = readonly ProtocolStep[];

export interface Code {
  steps: Steps;
  answers: ScenarioAnswers;
  now: Date;
}

interface Phase {
  text: string;
  /** The assessment has none: it begins before everything. */
  startTime?: string;
  /** The last phase is open: another phone's clock may be ahead, and what it recorded must not be missing. */
  window: TimeWindow;
  ordinal: number;
  /** The compressions with which a cycle begins. */
  cycle?: CompressionEntry;
}

const CARE_SECTION = 'Post-Resuscitation Care';

export const isCare = ({text}: {text: string}): boolean => text.includes(CARE_SECTION);

export const phasesOf = weakMapMemoize((steps: Steps, answers: ScenarioAnswers): Phase[] => {
  const cycles = recordsOf<CompressionEntry>(answerOf(answers, Questions.COMPRESSIONS)?.history);
  const phases: Pick<Phase, 'text' | 'startTime' | 'cycle'>[] = cycles.map((cycle) => ({
    text: `Cycle ${cycle.value}`,
    startTime: cycle.startTime,
    cycle,
  }));
  const starts = listOf(answerOf(answers, Questions.CARE_TIME)?.history).filter(
    (mark) => mark?.answer === 'start',
  );
  starts.forEach(({time}, position) => {
    const next = phases.findIndex(({startTime}) => milliseconds(startTime) > milliseconds(time));
    const care = {text: `${CARE_SECTION} ${position + 1}`, startTime: time};
    phases.splice(next < 0 ? phases.length : next, 0, care);
  });
  const unstable = answerOf(answers, Questions.UNSTABLE_TIME);
  if (unstable && answerOf(answers, Questions.PULSE)) {
    phases.unshift({text: 'Unstable Patient', startTime: unstable.startTime});
  }
  phases.unshift({text: steps[0]?.text ?? ''});

  const ordinals = sectionOrdinals(phases);
  // After a handoff a phase may begin, by the other phone's clock, before the one that it follows: windows never overlap.
  let latest = -Infinity;
  const begins = phases.map(({startTime}) => (latest = Math.max(latest, milliseconds(startTime) || latest)));
  return phases.map((phase, place) => ({
    ...phase,
    window: {from: begins[place]!, to: begins[place + 1] ?? Infinity},
    ordinal: ordinals[place]!,
  }));
});

/** Everything that happened in a phase. */
export function phaseRows(code: Code, place: number): DocumentEntry[] {
  const phase = phasesOf(code.steps, code.answers)[place]!;
  return [
    ...(place ? timedRows(code, phase, place === 1) : assessmentRows(code)),
    ...pulselessRows(code, place),
    ...quickComments(code, phase),
    ...weights(code, phase, place),
  ];
}

/** The rows of a question, also those of entries that were struck out and replaced. */
export const allRows = (
  question: QuestionDefinition,
  answers: ScenarioAnswers,
  place?: {window: TimeWindow; ordinal: number},
): DocumentEntry[] => [
  ...safeRows(question, answers, place),
  ...replacedRows(answers, question.id).filter(
    ({time}) => !place || isWithin(milliseconds(time), place.window, 'start'),
  ),
];

export const stepRows = (questions: readonly QuestionDefinition[] | undefined, answers: ScenarioAnswers) =>
  (questions ?? []).flatMap((question) => allRows(question, answers));

const assessmentRows = ({steps, answers}: Code): DocumentEntry[] =>
  stepRows(
    [...(steps[0]?.questions ?? []), ...(steps[PALS_STEP_NUMBER]?.questions.slice(1, 2) ?? [])],
    answers,
  );

/** Timers with phases of their own. */
const TIMERS = ['CompressionTimer', 'RespTimer', 'roscTimer'];

/** Staff, and an outcome without a history, have no times of their own: they stand in their sections alone. */
const hasTimedEntries = ({id}: QuestionDefinition, answers: ScenarioAnswers): boolean =>
  id !== Questions.STAFF && (id !== Questions.OUTCOME || !answers[id] || Array.isArray(answers[id].history));

const timedQuestions = weakMapMemoize((steps: Steps, answers: ScenarioAnswers): QuestionDefinition[] =>
  steps
    .slice(1, 7)
    .flatMap((step, place) => (place === 2 ? [...step.questions, ...InterventionQuestions] : step.questions))
    .filter(
      (question) =>
        Object.hasOwn(answers, question.id) && // a cleared answer may have replaced what was struck out
        !TIMERS.includes(question.name) &&
        hasTimedEntries(question, answers),
    ),
);

/**
 * A phone whose clock is behind may have recorded something before the first phase. No other section has it; only an
 * outcome also stands by itself.
 */
const windowIn = ({window}: Phase, {id}: Pick<QuestionDefinition, 'id'>, isFirst: boolean): TimeWindow =>
  isFirst && id !== Questions.OUTCOME ? {...window, from: -Infinity} : window;

/** All rows of one question, with the part of the code in which each stands. */
export function rowsOfQuestion(
  question: QuestionDefinition,
  {steps, answers}: Pick<Code, 'steps' | 'answers'>,
): {row: DocumentEntry; window?: TimeWindow}[] {
  if (isEarlier(question.id)) return safeRows(question, answers, {window: EVER}).map((row) => ({row}));
  const timed = phasesOf(steps, answers)
    .slice(1)
    .flatMap((phase, place) => {
      const window = windowIn(phase, question, place === 0);
      const rows = safeRows(question, answers, {window, ordinal: phase.ordinal});
      return rows.map((row) => ({row, window}));
    });
  return [...timed, ...safeRows(question, answers).map((row) => ({row}))];
}

function timedRows({steps, answers}: Code, phase: Phase, isFirst: boolean): DocumentEntry[] {
  const {cycle, ordinal} = phase;
  const question = cycle && steps[1]?.questions.find(({name}) => name === 'CompressionTimer');
  const record = answerOf(answers, Questions.COMPRESSIONS);
  return [
    ...(question && record
      ? cycleRows({question, record: {...record, history: [cycle]}, answers, ordinal})
      : []),
    ...timedQuestions(steps, answers).flatMap((each) =>
      allRows(each, answers, {window: windowIn(phase, each, isFirst), ordinal}),
    ),
  ];
}

/**
 * Each time without a pulse stands in a cycle, never in a period of care: the last one that began before the pulse came
 * back.
 */
function pulselessTimes(
  {steps, answers}: Pick<Code, 'steps' | 'answers'>,
  periods = pulselessPeriods(answers),
) {
  const phases = phasesOf(steps, answers);
  const placeOf = ({end}: Period) =>
    phases.findLastIndex(
      (phase) =>
        phase.startTime && !isCare(phase) && phase.window.from <= (end ? milliseconds(end) : Infinity),
    );
  const inPlace = new Map<number, number>();
  return periods.map((period) => {
    const place = placeOf(period);
    const repeats = inPlace.get(place) ?? 0;
    inPlace.set(place, repeats + 1);
    // A pulse can be lost again without another cycle. Striking out one of the two times leaves the other.
    return {period, place, id: `timepulseless${place + 1}${repeats ? `-${repeats}` : ''}`};
  });
}

const pulselessRows = (code: Code, atPlace: number): DocumentEntry[] =>
  pulselessTimes(code)
    .filter(({place}) => place === atPlace)
    .map(({period, place, id}) => {
      const answer = durationText(periodSeconds(period, code.now));
      return {id, index: place, text: 'Time Spent Pulseless', answer, ...ownMarks(code.answers, id)};
    })
    .reverse();

/** The times without a pulse that nobody has struck out. */
export const periodsThatCount = (code: Pick<Code, 'steps' | 'answers'>, periods?: Period[]): Period[] =>
  pulselessTimes(code, periods)
    .filter(({id}) => !getEntryDeleted(code.answers, id))
    .map(({period}) => period);

/** An entry without a readable time stands in the first phase. An empty place stands nowhere. */
const timeOrFirst = (entry: {time?: unknown} | null) => entry && (readTime(entry.time) ? entry.time : 0);

/** Each quick comment stands in the phase during which it was written. */
function quickComments({answers}: Code, {window, ordinal}: Phase): DocumentEntry[] {
  const comments = listOf<DocumentEntry>(answers[ScenarioKeys.EVENT_COMMENTS]);
  return entriesWithin(comments, window, 'start', timeOrFirst).map(
    ({entry: {text, time, edited, user}, position}) => {
      const id = `comment-${position}-${ordinal}`;
      const type = ScenarioKeys.EVENT_COMMENTS;
      return {id, index: position, text, time, edited, user, type, ...ownMarks(answers, id)};
    },
  );
}

/** A weight entered in the second in which a phase begins belongs to the one before. */
function weights({answers}: Code, {window}: Phase, place: number): DocumentEntry[] {
  const weight = answerOf(answers, PALS_WEIGHT_QUESTION_NUMBER);
  return listOf(weight?.history).flatMap((entry, position) => {
    if (!entry || !isWithin(milliseconds(timeOrFirst(entry)), window, 'end')) return [];
    const id = [PALS_WEIGHT_QUESTION_NUMBER, position, place + 1].join('-');
    return {
      id,
      text: entry.estimatedWeight ? DocumentTexts.ESTIMATED_WEIGHT_ENTRY : DocumentTexts.ACTUAL_WEIGHT_ENTRY,
      answer: `${entry.answer} KG`,
      time: entry.time,
      user: entry.user ?? weight?.user,
      ...ownMarks(answers, id),
    };
  });
}

const cycleOrders = weakMapMemoize((steps: Steps): ReadonlyMap<unknown, number | undefined> => {
  const questions = steps.flatMap((step) => step.questions).reverse(); // the first with an id counts
  return new Map(questions.map(({id, cycleOrder}) => [id, cycleOrder]));
});

/** By time to the second; within one second in the order in which the steps of a cycle follow each other. */
export function sortedRows(rows: readonly DocumentEntry[], steps: Steps): DocumentEntry[] {
  const order = cycleOrders(steps);
  return rows
    .map((row) => {
      const time = readTime(row.time);
      return {row, second: time ? wholeSeconds(time) : Infinity, order: order.get(row.question_id)};
    })
    .sort((one, other) => {
      if (one.second !== other.second) return one.second < other.second ? -1 : 1;
      return one.order != null && other.order != null ? one.order - other.order : 0;
    })
    .map(({row}) => row);
}
