/**
 * What the document shows for an answer of a code. Most answers are lists that grow. Each entry stands in the section
 * during which it was made. The table below says for each question type which entries there are, and how a row reads.
 */
import {formatTime} from '@/core/time';
import {adultDose, isPALSCB, wholeDose} from '@/protocols';
import {staffStamp} from '@/questiontypes/operations/endOfCode';
import {entriesOf, valueOf} from '@/questiontypes/operations/history';
import {listOf, optionAt} from '@/questiontypes/operations/options';

import type {
  DoseEntry,
  EarlierDose,
  HistoryEntry,
  OutcomeEntry,
  QuestionTypeKey,
  RecordOf,
  Stored,
} from '../answerForms';
import {DocumentTexts} from '../constants';
import {PALS_QUESTION_NUMBER, Questions, Rhythms, ScenarioKeys} from '../keys';
import type {QuestionDefinition, ScenarioAnswers} from '../types';
import {chosenValues, counts, expandable, teamArrivals, tickedBoxes, typedTexts} from './interventionRows';
import {ownMarks, questionMarks} from './marks';
import {historyRows, single, type RowContext, type Rows} from './rowShapes';
import type {DocumentEntry} from './types';
import {isWithin, milliseconds} from './window';

const {YES_TEXT, NO_TEXT, PATIENT_TYPE_TEXT, SHOCK_NOT_INDICATED_NEONATE_TEXT} = DocumentTexts;

const yesNo = (value: unknown): string => (value ? YES_TEXT : NO_TEXT);

/**
 * A shock without a stored value reads "Yes", and 200 reads "200 Joules". The text for a neonate
 * is no number, so it goes out without the unit. Zero is a value here and reads "0 Joules".
 */
const joules = (value: unknown): string => {
  if (value == null || value === '') return YES_TEXT;
  return value === SHOCK_NOT_INDICATED_NEONATE_TEXT ? String(value) : `${value} Joules`;
};

const isPatientType = ({question}: RowContext) => question.id === PALS_QUESTION_NUMBER;

/**
 * The question of the patient's type is a yes or no as well, but it reads by its label, and its
 * answer as "Pediatric" when true and "Adult" when not.
 */
const yesOrNo = single<RecordOf<'radioBoolean' | 'booleanCB'>>({
  withIndex: true,
  text: (context) => (isPatientType(context) ? context.question.questionLabel : context.question.text),
  answer: (context) => {
    if (!isPatientType(context)) return yesNo(context.record.answer);
    return context.record.answer ? PATIENT_TYPE_TEXT.PED : PATIENT_TYPE_TEXT.ADULT;
  },
});

const optionText = (question: QuestionDefinition, position: unknown): string | undefined =>
  optionAt(question.options, position)?.text;

/** A child's rhythm that was entered before the patient turned out to be an adult: they have no such option. */
const rhythmText = (question: QuestionDefinition, position: unknown): string | undefined =>
  optionText(question, position) ??
  (position === Rhythms.SLOW_PULSE ? 'Pulse < 60 BPM with instability' : undefined);

/** Photos of rhythms are kept under a number made of the question, the compression cycle and the rhythm. */
const rhythmImageNumber = (questionId: number, cycle: number, optionId: number): number =>
  Number(`${questionId}0${cycle}0${optionId}`);

const rhythms = historyRows<RecordOf<'heartRhythm'>>({
  edge: 'end',
  // Fractions of a second are cut from times kept as text: "16:00:05.123Z" becomes "16:00:05Z".
  // The row below still gets the uncut `time`.
  timeOf: ({time}) => (typeof time === 'string' ? time.replace(/\.\d+/, '') : time),
  followsQuestion: true,
  row: ({value, cycle, time}, position, {question, answers, ordinal}) => {
    const option = optionAt(question.options, value);
    // An entry without a cycle of its own takes the ordinal of the context. Question 12, cycle 3
    // and option 4 give 120304. Without an option id this is `false`, and the row gets no image
    // fields; the test is against null, so an id of 0 still counts.
    const image = option?.id != null && rhythmImageNumber(question.id, cycle ?? ordinal, option.id);
    // The position is part of the id, so the same rhythm found twice gives two rows that can be
    // told apart.
    return {
      id: `${question.id}-${value}-${position}`,
      time,
      answer: rhythmText(question, value),
      ...(image !== false && {
        option_id: option.id,
        image_number: image,
        image_deleted: !!answers[ScenarioKeys.CB_PHOTOS]?.[image]?.deleted,
      }),
    };
  },
});

const shocks = historyRows<RecordOf<'shockSequence' | 'radioShockSequence'>>({
  edge: 'end',
  row: ({text, value}) => ({text, answer: joules(value)}),
});

/**
 * The dose that was recorded, up to its first bar: "0.1mg | 1ml". Entries of adults may have none, as their
 * doses are fixed.
 */
function doseText(entry: DoseEntry, question: QuestionDefinition, answers: ScenarioAnswers): string {
  if (entry.dosage != null) return wholeDose(entry.dosage).split('|')[0]!.trimEnd();
  // A child's dose rests on the weight, so no fixed dose may stand in for one that was not
  // recorded. The answer stays empty.
  if (isPALSCB(answers)) return '';
  return adultDose(question, entry.value);
}

const doses = historyRows<RecordOf<'medTimer'>>({
  edge: 'start',
  timeOf: ({startTime}) => startTime,
  followsQuestion: true,
  // Id and index come from the stored `value`, not from the place in the list, so they stay with
  // the dose wherever it stands.
  row: (entry, _position, {question, answers}) => ({
    id: `${question.id}-${entry.value}`,
    index: entry.value,
    text: entry.routeLabel ? `${question.medication} ${entry.routeLabel}` : question.medication,
    answer: doseText(entry, question, answers),
  }),
});

const onlyOutcome = single<RecordOf<'cbOutcome'>>({
  // The outcome itself is the text of the row, so there is nothing left to show as an answer.
  answer: () => undefined,
  text: ({question, record}) => optionText(question, record.answer),
});

/** A pulse that was lost again leaves a record without an outcome. */
const outcomes: Rows<RecordOf<'cbOutcome'>> = (context) => {
  // A history goes before the single answer, even when it is empty. `outcomeHistory` is declared
  // further down, which works because it is read only when rows are built, after the module has
  // loaded.
  if (Array.isArray(context.record.history)) return outcomeHistory(context);
  // Only null and undefined mean no outcome; 0 is the position of the first option.
  return context.record.answer == null ? [] : onlyOutcome(context);
};

const outcomeHistory = historyRows<RecordOf<'cbOutcome'>, OutcomeEntry>({
  edge: 'end',
  withoutWindow: true,
  followsQuestion: true,
  row: ({answer}, _position, {question}) => ({text: optionText(question, answer), answer: undefined}),
});

/**
 * Tells a plain moment from a list or a record that holds one, and narrows the type for the
 * callers.
 */
const isSingleTime = (value: unknown): value is string | Date =>
  typeof value === 'string' || value instanceof Date;

const recordedTimes: Rows<RecordOf<'hiddenTime'>> = (context) => {
  const {question, record, answers, window} = context;
  const answer = question.answerText || 'Initiated';
  if (!isSingleTime(record.answer)) return recordedTimeList(context);
  // A single time does not go through `historyRows`, so the window is checked here. Without a
  // window it is shown whatever its time.
  if (window && !isWithin(milliseconds(record.answer), window, 'start')) return [];
  return [
    {
      id: question.id,
      question_id: question.id,
      text: question.text,
      time: record.answer,
      user: record.user,
      answer,
      ...ownMarks(answers, question.id),
    },
  ];
};

/** Lists of times hold records with a `time`, or plain times. */
const plainOrOwnTime = (entry: HistoryEntry | string | null) => (isSingleTime(entry) ? entry : entry?.time);

const recordedTimeList = historyRows<RecordOf<'hiddenTime'>, HistoryEntry>({
  // These entries are kept in `answer`, not in `history`.
  entries: (record) => listOf<HistoryEntry>(record.answer),
  timeOf: plainOrOwnTime,
  edge: 'end',
  followsQuestion: true,
  row: (_entry, _position, {question}) => ({answer: question.answerText || 'Initiated'}),
});

// Lists that are shown whole

const shockTexts = historyRows({
  edge: 'end',
  withoutWindow: true,
  // The empty text is ruled out first because `Number('')` is 0 and would read as joules. "50"
  // becomes "50 Joules", while words stay as they are.
  row: ({value}, _position, {question}) => ({
    text: question.text,
    answer: value !== '' && Number.isFinite(Number(value)) ? `${value} Joules` : value,
  }),
});

/** An option that was chosen twice gives two rows, and striking out one leaves the other. */
const chosenOptionList: Rows<RecordOf<'dosageSelect' | 'multiChoiceMultiCB'>> = ({
  question,
  record,
  answers,
}) => {
  // Counts how often each option has come up so far. Only repeats carry their position in the id:
  // options 2, 5 and 2 of question 40 give `40-2`, `40-5` and `40-2-2`.
  const seen = new Map<unknown, number>();
  return entriesOf(record).map((entry, position) => {
    const repeats = seen.get(entry.value) ?? 0;
    seen.set(entry.value, repeats + 1);
    const id = repeats ? `${question.id}-${entry.value}-${position}` : `${question.id}-${entry.value}`;
    return {
      id,
      question_id: question.id,
      index: position,
      text: question.text,
      time: entry.time,
      user: entry.user ?? record.user,
      answer: optionText(question, entry.value) ?? valueOf(entry),
      ...questionMarks(answers, id, question.id),
    };
  });
};

/**
 * Names are shown only when the whole is asked for; a section with a window gets none.
 */
const staff: Rows<RecordOf<'cbStaff'>> = ({question, record, answers, window}) =>
  window
    ? []
    : listOf<string>(record.answer).flatMap((name, position) => {
        // An empty name gives no row, but its place still counts, because the place selects the
        // option and the stamp. With the first name empty, the second keeps position 1.
        if (!name) return [];
        const id = `${question.id}-${position}`;
        return {
          id,
          question_id: question.id,
          index: position,
          text: optionText(question, position),
          ...staffStamp(record, position),
          answer: name,
          ...questionMarks(answers, id, question.id),
        };
      });

/** A compression cycle stands in the one section that begins with it. */
export function cycleRows({
  question,
  record,
  answers,
  window,
}: RowContext<NonNullable<Stored<'compressionTimer'>>>): DocumentEntry[] {
  // The start has to equal the beginning of the window to the millisecond; lying inside it is not
  // enough. Without a window all cycles are shown.
  return listOf(record.history)
    .filter(({startTime}) => !window || milliseconds(startTime) === window.from)
    .map(({value, startTime, cprInProgress, user}) => {
      const id = `${question.id}-${value}`;
      // Matters only for cycle 1, where it tells compressions that were already running from those
      // begun now. Later cycles read "CPR Resumed".
      const first = cprInProgress ? 'CPR In Progress' : 'CPR Initiated';
      return {
        id,
        question_id: question.id,
        index: value,
        text: value === 1 ? first : 'CPR Resumed',
        time: startTime,
        user: user ?? record.user,
        answer: YES_TEXT,
        ...questionMarks(answers, id, question.id),
      };
    });
}

type Earlier = RecordOf<'preCodeFreeTextDosage'>;

/** One side of the protocol keeps entries in `history`, the other in `answer`. */
const allEntries = (record: Earlier) => listOf<EarlierDose>(record.history ?? record.answer);

/**
 * With `id` given, the row sets an id of its own, made by that function; otherwise it leaves the
 * id to `historyRows`.
 */
const storedTexts = (id?: (text: string, position: number, questionId: number) => string) =>
  historyRows<Earlier>({
    entries: allEntries,
    edge: 'end',
    // `text` is taken out before `valueOf` sees the entry, so the answer comes from the other
    // fields. An entry without a text goes by the question's.
    row: ({text, ...entry}, position, {question}) => ({
      text: text ?? question.text,
      answer: valueOf(entry),
      ...(id && {id: id(String(text ?? question.text), position, question.id)}),
    }),
  });

const UNSTABLE_PULSE_TEXT = '< 60 bpm with instability';

/** Adults have a pulse or none, true or false; children have 0, 1 or, for one that is too slow, 2. */
const pulseText = (value: unknown): string => {
  // Has to come before `yesNo`, which would turn a missing answer into "No" and so report that
  // there was no pulse.
  if (value == null) return '';
  return value === 2 ? UNSTABLE_PULSE_TEXT : yesNo(value);
};

const pulseBeforeCode = historyRows<RecordOf<'radioMultiChoice'>>({
  edge: 'end',
  row: ({text, value}) => ({text, answer: pulseText(value)}),
});

/**
 * Here the value is the position of an option, unlike the pulse codes above.
 */
const choicesBeforeCode = historyRows<RecordOf<'radioMultiChoice'>>({
  edge: 'end',
  row: ({text, value}, _position, {question}) => ({text, answer: optionText(question, value)}),
});

/**
 * The earlier pulse is read by its codes only when it is kept as a history; as a single answer it
 * is a plain yes or no.
 */
const yesOrNoOfCode: Rows<RecordOf<'radioBoolean'>> = (context) =>
  context.question.id === Questions.EARLIER_PULSE && Array.isArray(context.record.history)
    ? pulseBeforeCode(context)
    : yesOrNo(context);

/**
 * Ties each question type to the form of its own record, so a builder made for another form does
 * not fit. Types may be left out.
 */
export type RowTable = {[Type in QuestionTypeKey]?: Rows<RecordOf<Type>>};

/**
 * Most values are read while the module loads, so the constants they name have to be declared
 * above the table.
 */
export const CODE_BLUE_ROWS: RowTable = {
  multiChoiceSingleCB: single({
    // The chosen option is part of the id, so another choice gives a row with another id.
    id: ({question, record}) => `${question.id}-${record.answer}`,
    answer: ({question, record}) => optionText(question, record.answer),
    withIndex: true,
  }),
  radioBoolean: yesOrNoOfCode,
  booleanCB: yesOrNoOfCode,
  cbYesNoWithOption: single({
    // Instability goes before the plain answer: with it set, the row gives the slow pulse even if
    // the answer is true.
    answer: ({record}) => (record.instability ? UNSTABLE_PULSE_TEXT : yesNo(record.answer)),
    withIndex: true,
  }),
  basicText: single({answer: ({record}) => record.answer}),
  basicDate: single({answer: ({record}) => formatTime(record.answer, 'MMMM Do YYYY, h:mm A z')}),
  hiddenTime: recordedTimes,
  heartRhythm: rhythms,
  radioHeartRhythm: rhythms,
  // Both kinds share this type, but the earlier pulse holds codes and must not be looked up among
  // the options.
  radioMultiChoice: (context) =>
    (context.question.id === Questions.EARLIER_PULSE ? pulseBeforeCode : choicesBeforeCode)(context),
  radioShockSequence: shocks,
  shockSequence: shocks,
  preCodeFreeTextDosage: storedTexts((text, position, questionId) => `${questionId}-${text}-${position}`),
  multiFreeText: storedTexts(),
  multiHiddenTime: historyRows({
    edge: 'start',
    followsQuestion: true,
    // A lost pulse is told by the text of its row alone; other times get "Yes".
    row: (_entry, _position, {question}) => ({answer: question.name === 'lostPulse' ? undefined : YES_TEXT}),
  }),
  medTimer: doses,
  cbFreeText: typedTexts,
  interCounter: counts,
  hiddenSingleDose: historyRows<Earlier>({
    entries: allEntries,
    timeOf: plainOrOwnTime,
    edge: 'start',
    followsQuestion: true,
    // a child's dose is not "Epinephrine 1mg"
    row: (entry, _position, {question}) => ({text: entry.text ?? question.text, answer: valueOf(entry)}),
  }),
  cbOutcome: outcomes,
  cbBool: chosenValues,
  cbDropdown: chosenValues,
  teamArrivals,
  cbExpandableButton: expandable,
  preCodePALSShock: (context) => shockTexts({...context, window: undefined}),
  dosageSelect: chosenOptionList,
  multiChoiceMultiCB: chosenOptionList,
  cbStaff: staff,
  compressionTimer: cycleRows,
  interCheckbox: tickedBoxes,
  totalTimer: () => [],
};
