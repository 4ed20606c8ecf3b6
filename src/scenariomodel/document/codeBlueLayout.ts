import {utcText, wholeSeconds, readTime} from '@/core/time';
import {listOf} from '@/questiontypes/operations/options';

import {DocumentTexts} from '../constants';
import {
  ENDCODE_DISPOSITION_STEP_NUMBER,
  PALS_STEP_NUMBER,
  PALS_WEIGHT_QUESTION_NUMBER,
  Questions,
  ScenarioKeys,
} from '../keys';
import type {ProtocolStep, QuestionDefinition, ScenarioAnswers} from '../types';
import {answerOf, durationText} from '../utils';
import {cycleRows} from './codeBlueRows';
import interventionQuestions from './interventionQuestions.json';
import {ownMarks} from './marks';
import {periodSeconds, pulselessPeriods} from './pulseless';
import {notesOf, safeRows, section, sectionOrdinals, summariesOf, summarySection} from './sections';
import {totalRows} from './totals';
import type {DocumentEntry, DocumentSection} from './types';
import {milliseconds, type TimeWindow} from './window';

/** Groups of interventions that today's protocols no longer hold; older events have answers to them. */
export const InterventionQuestions: readonly QuestionDefinition[] = interventionQuestions;

/** Timers with sections of their own. */
const TIMERS = ['CompressionTimer', 'RespTimer', 'roscTimer'];

const CARE_SECTION = 'Post-Resuscitation Care';

/** Wide enough for anything that was documented after the fact. */
const TEN_YEARS = 10 * 365.25 * 24 * 60 * 60 * 1000;

interface Code {
  steps: readonly ProtocolStep[];
  answers: ScenarioAnswers;
  now: Date;
}

/** The document of a resuscitation, by time: assessment, cycles, care after it, then what belongs to the whole. */
export function buildCodeBlueDocument(code: Code, showSummaries: boolean): DocumentSection[] {
  const {steps, answers, now} = code;
  const assessment = assessmentSection(code);
  const timed = timeSections(code);
  const sections = [assessment, ...timed];
  addTimedRows(code, sections);
  assessment.data.push(...stepRows(steps[PALS_STEP_NUMBER]?.questions.slice(1, 2), answers));

  sections.push(...endSections(code));
  addPulselessTimes(code, sections);
  sections.push(section('Notes', noteRows(answers)));

  const disposition = steps[ENDCODE_DISPOSITION_STEP_NUMBER];
  if (disposition) {
    const rows = stepRows(disposition.questions, answers);
    sections.push(section(DocumentTexts.ENDCODEDISPOSITION_TEXT, rows, {key: 'endCodeDisposition'}));
  }
  sections.push(section('Totals', totalRows(steps, answers, now)));
  if (showSummaries) sections.push(summarySection(summaryRows(answers)));

  addQuickComments(code, sections);
  addWeights(code, sections);

  const before = steps[7];
  if (before) {
    const window = {from: now.getTime() - TEN_YEARS, to: now.getTime() + TEN_YEARS};
    const rows = before.questions.flatMap((question) => safeRows(question, answers, {window, ordinal: 1}));
    if (rows.length) sections.unshift(section(before.text, rows));
  }
  const order = cycleOrders(steps);
  return sections.map((each) => ({...each, data: sortedRows(each.data, order)}));
}

const stepRows = (questions: readonly QuestionDefinition[] | undefined, answers: ScenarioAnswers) =>
  (questions ?? []).flatMap((question) => safeRows(question, answers));

const assessmentSection = ({steps, answers}: Code): DocumentSection =>
  section(steps[0]?.text ?? '', stepRows(steps[0]?.questions, answers), {stepIndex: 0});

/** The phases of the code, each with the time at which it began. */
function timeSections({steps, answers}: Pick<Code, 'steps' | 'answers'>): DocumentSection[] {
  const timer = steps[1]?.questions.find(
    ({id, name}) => name === 'CompressionTimer' && answerOf(answers, id) !== undefined,
  );
  const cycles = timer ? cycleRows({question: timer, record: answers[timer.id], answers, ordinal: 0}) : [];
  const sections = cycles.map((row) =>
    section(`Cycle ${row.index}`, [row], {startTime: row.time}),
  ) as DocumentSection[];

  const starts = listOf(answerOf(answers, Questions.CARE_TIME)?.history).filter(
    ({answer}) => answer === 'start',
  );
  starts.forEach((mark, position) => {
    const care = section(`${CARE_SECTION} ${position + 1}`, [], {startTime: mark.time});
    const next = sections.findIndex(({startTime}) => milliseconds(startTime) > milliseconds(mark.time));
    sections.splice(next < 0 ? sections.length : next, 0, care);
  });

  const unstable = answerOf(answers, Questions.UNSTABLE_TIME);
  if (unstable && answerOf(answers, Questions.PULSE)) {
    sections.unshift(section('Unstable Patient', [], {startTime: unstable.startTime}));
  }
  return sections;
}

/** The last phase is open: another phone's clock may be ahead, and what it recorded must not be missing. */
const windowOf = (sections: readonly DocumentSection[], place: number): TimeWindow => {
  const next = sections[place + 1]?.startTime;
  return {from: milliseconds(sections[place]!.startTime), to: next ? milliseconds(next) : Infinity};
};

/** An outcome without a history has no time of its own: it stands under "Outcome" alone. */
const hasTimedEntries = ({id}: QuestionDefinition, answers: ScenarioAnswers): boolean =>
  id !== Questions.OUTCOME || Array.isArray(answers[Questions.OUTCOME]?.history);

function addTimedRows({steps, answers}: Code, sections: DocumentSection[]): void {
  const questions = steps
    .slice(1, 7)
    .flatMap((step, place) => (place === 2 ? [...step.questions, ...InterventionQuestions] : step.questions))
    .filter(
      (question) =>
        answerOf(answers, question.id) !== undefined &&
        !TIMERS.includes(question.name) &&
        hasTimedEntries(question, answers),
    );
  const ordinals = sectionOrdinals(sections);
  sections.forEach(({startTime, data}, place) => {
    if (!startTime) return;
    const window = windowOf(sections, place);
    for (const question of questions) {
      data.push(...safeRows(question, answers, {window, ordinal: ordinals[place]}));
    }
  });
}

/** How the code ended and who was there. */
const endSections = ({steps, answers}: Code): DocumentSection[] =>
  (steps[4]?.questions ?? [])
    .filter(({id}) => answerOf(answers, id) !== undefined)
    .map((question) =>
      section(question.docText ?? question.text ?? '', safeRows(question, answers), {
        key: question.text ?? '',
        stepIndex: 4,
      }),
    );

function addPulselessTimes({answers, now}: Code, sections: DocumentSection[]): void {
  for (const period of pulselessPeriods(answers).reverse()) {
    const end = milliseconds(period.end ?? utcText(now));
    const place = sections.findLastIndex(
      ({text, startTime}) => startTime && !text.includes(CARE_SECTION) && milliseconds(startTime) <= end,
    );
    // A pulse lost during care counts for the cycle that follows, not for the one before.
    if (place < 0 || milliseconds(period.start) >= windowOf(sections, place).to) continue;
    const id = `timepulseless${place + 1}`;
    sections[place]!.data.push({
      id,
      index: place,
      text: 'Time Spent Pulseless',
      answer: durationText(periodSeconds(period, now)),
      ...ownMarks(answers, id),
    });
  }
}

const noteRows = (answers: ScenarioAnswers): DocumentEntry[] =>
  notesOf(answers).map(({entry: {text, time, user}, position}) => {
    const id = `notes${position}`;
    const type = ScenarioKeys.EVENT_NOTES;
    return {id, index: position, text, time, user, notes: true, type, ...ownMarks(answers, id)};
  });

const summaryRows = (answers: ScenarioAnswers): DocumentEntry[] =>
  summariesOf(answers).map(({entry: {text, time}, position}) => {
    const id = `summaries${position}`;
    const type = ScenarioKeys.EVENT_LEAD_PROVIDER_SUMMARY;
    return {id, index: position, text, time, summaries: true, type, ...ownMarks(answers, id)};
  });

/** Each quick comment goes into the section during which it was written. */
function addQuickComments({answers}: Code, sections: DocumentSection[]): void {
  const ordinals = sectionOrdinals(sections);
  const starts = sections.map(({startTime}) => milliseconds(startTime));
  listOf<DocumentEntry>(answers[ScenarioKeys.EVENT_COMMENTS]).forEach((comment, position) => {
    const time = milliseconds(comment.time);
    const next = starts.findIndex((start, place) => place > 0 && !(start <= time));
    const place = (next < 0 ? sections.length : next) - 1;
    const id = `comment-${position}-${ordinals[place]}`;
    sections[place]?.data.push({
      id,
      index: position,
      text: comment.text,
      time: comment.time,
      edited: comment.edited,
      user: comment.user,
      type: ScenarioKeys.EVENT_COMMENTS,
      ...ownMarks(answers, id),
    });
  });
}

/** A weight may be older than the code, so the first section begins before everything. */
function addWeights({answers}: Code, sections: DocumentSection[]): void {
  const weight = answerOf(answers, PALS_WEIGHT_QUESTION_NUMBER);
  if (!weight) return;
  const starts = sections.map(({startTime, data}, place) =>
    place ? milliseconds(startTime ?? data[0]?.time) : -Infinity,
  );
  listOf(weight.history).forEach((entry, position) => {
    const time = milliseconds(entry.time);
    const place = starts.findIndex((start, each) => start <= time && time <= windowOf(sections, each).to);
    if (place < 0) return;
    const id = [weight.id, position, place + 1].join('-');
    sections[place]!.data.push({
      id,
      text: entry.estimatedWeight ? DocumentTexts.ESTIMATED_WEIGHT_ENTRY : DocumentTexts.ACTUAL_WEIGHT_ENTRY,
      answer: `${entry.answer} KG`,
      time: entry.time,
      user: entry.user ?? weight.user,
      ...ownMarks(answers, id),
    });
  });
}

type CycleOrders = ReadonlyMap<unknown, number>;

function cycleOrders(steps: readonly ProtocolStep[]): CycleOrders {
  const orders = new Map<unknown, number>();
  for (const {id, cycleOrder} of steps.flatMap(({questions}) => questions)) {
    if (!orders.has(id)) orders.set(id, cycleOrder);
  }
  return orders;
}

/** By time to the second; within one second in the order in which the steps of a cycle follow each other. */
function sortedRows(rows: readonly DocumentEntry[], orders: CycleOrders): DocumentEntry[] {
  return rows
    .map((row) => {
      const time = readTime(row.time);
      return {row, second: time ? wholeSeconds(time) : Infinity, order: orders.get(row.question_id)};
    })
    .sort((one, other) => {
      if (one.second !== other.second) return one.second < other.second ? -1 : 1;
      return one.order != null && other.order != null ? one.order - other.order : 0;
    })
    .map(({row}) => row);
}
