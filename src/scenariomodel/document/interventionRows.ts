/** What the document shows of the interventions: counters, vitals, the coma scale, pupils, airways, teams. */
import {weakMapMemoize} from 'reselect';

import {listOf} from '@/questiontypes/operations/options';

import type {
  ChosenValue,
  ComaScaleEntry,
  HistoryEntry,
  PupilEntry,
  RecordOf,
  TeamArrivalMark,
} from '../answerForms';
import {Questions} from '../keys';
import {countedOn} from '../scenario/joining';
import type {QuestionDefinition, ScenarioAnswers} from '../types';
import {isStruckOut, ownMarks, questionIdOf} from './marks';
import {historyRows, withoutQuestion, type RowContext, type Rows} from './rowShapes';
import type {DocumentEntry} from './types';
import {isWithin, milliseconds, type Edge, type TimeWindow} from './window';

/**
 * `groups` may be one name or a list of names. Both are compared by whole name, so a group that
 * merely contains the word doesn't match.
 */
const isInGroup = ({groups}: QuestionDefinition, ...names: string[]): boolean =>
  names.some((name) => groups === name || (Array.isArray(groups) && groups.includes(name)));

/**
 * `chosenValues` and `typedTexts` both leave these questions out, because `pupilLines` already
 * writes their values into the row of the pupil.
 */
const isPupilDetail = (question: QuestionDefinition) => isInGroup(question, 'LeftPupil', 'RightPupil');

/** "12 mg"; a unit may be missing or empty. */
export const withUnit = (value: unknown, unit?: string): string => (unit ? `${value} ${unit}` : `${value}`);

type Steps = readonly HistoryEntry[];

/** The count after each entry of a counter, whose rows begin with this id. Entries that are struck out don't count. */
export const runningTotals = weakMapMemoize(
  (history: Steps, id: string, answers: ScenarioAnswers): number[] => {
    // Rebuilt from the id so that the memo gets a plain string as its key. Each row of a counter
    // asks for these totals, and all of them share one pass as long as `history` and `answers` are
    // the same objects. Changing either in place would leave old totals standing.
    const question = {id: questionIdOf(id), type: 'interCounter'};
    let total = 0;
    return history.map((entry, position) => {
      // A row is known by the counter's id and its place in the history, so the third entry of 300
      // is 300-2. A struck-out entry keeps its place and repeats the total before it: if the first
      // entry brings the total to 1 and the second is struck out, the list is 1, 1.
      const isGone = isStruckOut(answers, question, {id: `${id}-${position}`, time: entry?.time});
      return (total = isGone ? total : countedOn(total, entry));
    });
  },
);

/** "1 L Given", then the total up to this entry, earlier sections included. */
export const counterText = (
  history: Steps,
  position: number,
  unit: string | undefined,
  id: string,
  answers: ScenarioAnswers,
): string => {
  // Zero, a negative number and a missing value all read as Removed, since `Number(undefined)` is
  // NaN and NaN is not above 0.
  const isGiven = Number(history[position]?.value) > 0;
  const total = runningTotals(history, id, answers)[position];
  return `1 ${unit} ${isGiven ? 'Given' : 'Removed'}\n Total: ${total}`;
};

export const counts = historyRows<RecordOf<'interCounter'>>({
  edge: 'start',
  followsQuestion: true,
  row: (_entry, position, {question: {id, unit}, record, answers}) => ({
    answer: counterText(record.history, position, unit, String(id), answers),
  }),
});

/**
 * Without a window nothing is inside, so callers show no row instead of an undated one.
 */
const inWindow = (time: unknown, window: TimeWindow | undefined, edge: Edge): boolean =>
  !!window && isWithin(milliseconds(time), window, edge);

/** The document writes "ICU team". */
const smallTeam = (text: unknown) => String(text ?? '').replace('Team', 'team');

/**
 * A missing answer and the details of a pupil give no rows. Teams and sedation give at most one
 * row, for the latest choice. Any other question goes to `chosenValueList`, which lists its
 * choices one by one.
 */
export const chosenValues: Rows<RecordOf<'cbBool'>> = (context) => {
  const {question, record, answers, window} = context;
  if (record.answer == null || isPupilDetail(question)) return [];
  const isTeam = isInGroup(question, 'Team Arrivals');
  if (!isTeam && !isInGroup(question, 'Sedation')) return chosenValueList(context);

  // `flat` lets a single value and a list be read alike. Only the last choice is held against the
  // window, so an earlier one that lies inside it is not shown when the last lies outside.
  const {time, value = ''}: ChosenValue = [record.answer].flat().at(-1) ?? {};
  if (!inWindow(time, window, 'end')) return [];
  return [
    {
      id: question.id,
      text: isTeam ? `${smallTeam(question.text)} ${String(value).toLowerCase()}` : question.text,
      time,
      user: record.user,
      answer: isTeam ? '' : value,
      ...ownMarks(answers, question.id),
    },
  ];
};

const chosenValueList = withoutQuestion(
  historyRows<RecordOf<'cbBool'>, ChosenValue>({
    // A lone value becomes a list of one here as well.
    entries: (record) => [record.answer].flat(),
    edge: 'end',
    row: ({value}, _position, {question}) => ({
      text: question.id === Questions.GAG_REFLEX ? 'Gag Reflex' : question.text,
      answer: value,
    }),
  }),
);

/**
 * The text of the row says everything, so its answer is left undefined.
 */
export const teamArrivals = withoutQuestion(
  historyRows<RecordOf<'teamArrivals'>, TeamArrivalMark>({
    entries: (record) => listOf(record.answer?.subAnswers),
    edge: 'end',
    // The id is made from the text of the mark, not its position, so it stays the same when the
    // list is reordered. Two marks with equal text under one question would share it.
    row: ({text}, _position, {question, record}) => ({
      id: `${question.id}-${text}`,
      text: `${smallTeam(record.answer.text)} ${text}`,
      answer: undefined,
    }),
  }),
);

/**
 * A detail is either wrapped in an `answer` or given bare, and both forms are unwrapped first.
 * Details without a `displayQuestion` are dropped. A `displayQuestion` of Size with the value 3
 * becomes "Size: 3" and a line break; with nothing left the result is an empty text, which
 * `expandable` uses to drop the row.
 */
const pupilLines = (subAnswers: NonNullable<PupilEntry['subAnswers']>): string =>
  Object.values(subAnswers)
    .map((given) => given?.answer ?? given)
    .filter((given) => given?.displayQuestion)
    .map(({displayQuestion, value}) => `${displayQuestion}: ${value}\n`)
    .join('');

const pupils = withoutQuestion(
  historyRows<RecordOf<'cbExpandableButton'>, PupilEntry>({
    entries: (record) => listOf<PupilEntry>(record.answer),
    edge: 'end',
    row: ({subAnswers}, _position, {question}) => ({
      text: `${question.text} Response`,
      answer: subAnswers ? pupilLines(subAnswers) : '',
    }),
  }),
);

/**
 * A list is the form pupils use and holds no assessments, so it counts as empty here.
 */
const assessments = ({answer}: RecordOf<'cbExpandableButton'>): ComaScaleEntry[] =>
  listOf(Array.isArray(answer) ? [] : answer?.history);

/** Whether one of the responses that a score of the coma scale adds up is struck out. */
function lacksResponse(
  position: number,
  {question, record, answers}: RowContext<RecordOf<'cbExpandableButton'>>,
) {
  // Holds the last response for each id since the previous score. In a history of eyes, speech,
  // eyes, score, the score at position 3 rests on places 1 and 2. Striking out place 0 therefore
  // leaves it standing, while striking out place 1 blanks it.
  const latest = new Map<unknown, DocumentEntry>();
  assessments(record)
    .slice(0, position)
    .forEach(({id, time, answer}, place) => {
      // A score closes its round, so responses before it have no say in the next one. The slice
      // starts at 0, which keeps `place` equal to the position in the whole history and the row id
      // correct.
      if (answer?.isScore) latest.clear();
      else latest.set(id, {id: `${question.id}-${place}`, time});
    });
  return [...latest.values()].some((row) => isStruckOut(answers, question, row));
}

const comaScale = withoutQuestion(
  historyRows<RecordOf<'cbExpandableButton'>, ComaScaleEntry>({
    entries: assessments,
    edge: 'end',
    row: ({answer}, position, context) => {
      const {question} = context;
      // A score that has lost one of its responses keeps its row but shows no number, because the
      // stored sum no longer holds.
      if (answer?.isScore)
        return {text: answer.text, answer: lacksResponse(position, context) ? '' : String(answer.score)};
      const isComaScale = question.text?.includes('Glasgow Coma Scale');
      // A score of 0 is still written, as `??` replaces only null and undefined.
      return {
        text: isComaScale ? `GCS ${answer?.behaviour}` : question.text,
        answer: answer?.scoreTitle ? `${answer.scoreTitle} \n ${answer.score}` : String(answer?.score ?? ''),
      };
    },
  }),
);

/**
 * The pupils are told apart by `name` here, not by group. Their rows disappear when empty, whereas
 * a coma score with a blank answer stays.
 */
export const expandable: Rows<RecordOf<'cbExpandableButton'>> = (context) =>
  context.question.name === 'LeftPupil' || context.question.name === 'RightPupil'
    ? pupils(context).filter(({answer}) => answer)
    : comaScale(context);

/**
 * Both ends belong to the range, which makes eight ids.
 */
const isRhythmBox = ({id}: QuestionDefinition) => id >= 41108 && id <= 41115;

const rhythmBoxList = historyRows<RecordOf<'interCheckbox'>, HistoryEntry>({
  entries: (record) => listOf<HistoryEntry>(record.answer),
  edge: 'start',
  // The label of the box becomes the answer, under one common text. The position in `index` keeps
  // repeated ticks of the same box apart.
  row: (_entry, position, {question}) => ({
    index: `${question.id}-${position}`,
    text: 'Heart Rhythm',
    answer: question.text,
  }),
});

/**
 * A rhythm box whose answer is a list gives a row for each tick. Any other box, including a rhythm
 * box with a plain answer, gives one row dated by the record itself.
 */
export const tickedBoxes: Rows<RecordOf<'interCheckbox'>> = (context) => {
  const {question, record, answers, window} = context;
  if (isRhythmBox(question) && Array.isArray(record.answer)) return rhythmBoxList(context);
  if (!inWindow(record.time, window, 'start')) return [];
  return [
    {
      id: question.id,
      question_id: question.id,
      index: String(question.id),
      text: question.text,
      time: record.time,
      user: record.user,
      answer: isRhythmBox(question) ? question.text : question.answerText,
      ...ownMarks(answers, question.id),
    },
  ];
};

const typedValues = historyRows<RecordOf<'cbFreeText'>>({
  edge: 'start',
  followsQuestion: true,
  // A value of 12 with the unit mg reads "12 mg"; without a unit the number stands alone.
  row: ({value}, _position, {question}) => ({answer: withUnit(value, question.unit)}),
});

/** What was noted on a pupil stands with the pupil. */
export const typedTexts: Rows<RecordOf<'cbFreeText'>> = (context) =>
  isPupilDetail(context.question) ? [] : typedValues(context);
