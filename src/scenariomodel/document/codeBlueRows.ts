/**
 * What the document shows for an answer of a code. Most answers grow, and each entry goes into the section in
 * whose window it lies; the table below says, for each question type, which entries there are and how a row reads.
 */
import {formatTime, readTime} from '@/core/time';
import {isPALSCB, wholeDose} from '@/protocols';
import {adultDose} from '@/questiontypes/operations/codeTimers';
import {entriesOf, valueOf} from '@/questiontypes/operations/history';
import {listOf, optionAt} from '@/questiontypes/operations/options';

import type {
  ChosenValue,
  ComaScaleEntry,
  DoseEntry,
  EarlierDose,
  HistoryEntry,
  OutcomeEntry,
  PupilEntry,
  QuestionTypeKey,
  RecordOf,
  Stored,
  TeamArrivalMark,
} from '../answerForms';
import {DocumentTexts} from '../constants';
import {PALS_QUESTION_NUMBER, Questions, ScenarioKeys} from '../keys';
import type {QuestionDefinition, ScenarioAnswers} from '../types';
import {ownMarks, questionMarks} from './marks';
import {historyRows, single, withoutQuestion, type RowContext, type Rows} from './rowShapes';
import type {DocumentEntry} from './types';
import {isWithin, milliseconds, type Edge, type TimeWindow} from './window';

const {YES_TEXT, NO_TEXT, PATIENT_TYPE_TEXT, SHOCK_NOT_INDICATED_NEONATE_TEXT} = DocumentTexts;

const yesNo = (value: unknown): string => (value ? YES_TEXT : NO_TEXT);

const isInGroup = ({groups}: QuestionDefinition, ...names: string[]): boolean =>
  names.some((name) => groups === name || (Array.isArray(groups) && groups.includes(name)));

const isPupilDetail = (question: QuestionDefinition) => isInGroup(question, 'LeftPupil', 'RightPupil');

/** "12 mg"; a unit may be missing or empty. */
export const withUnit = (value: unknown, unit?: string): string => (unit ? `${value} ${unit}` : `${value}`);

const joules = (value: unknown): string => {
  if (value == null || value === '') return YES_TEXT;
  return value === SHOCK_NOT_INDICATED_NEONATE_TEXT ? String(value) : `${value} Joules`;
};

const isPatientType = ({question}: RowContext) => question.id === PALS_QUESTION_NUMBER;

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

/** Photos of rhythms are kept under a number made of the question, the compression cycle and the rhythm. */
const rhythmImageNumber = (questionId: number, cycle: number, optionId: number): number =>
  Number(`${questionId}0${cycle}0${optionId}`);

const rhythms = historyRows<RecordOf<'heartRhythm'>>({
  edge: 'end',
  timeOf: ({time}) => (typeof time === 'string' ? time.replace(/\.\d+/, '') : time),
  followsQuestion: true,
  row: ({value, cycle, time}, position, {question, answers, ordinal}) => {
    const option = optionAt(question.options, value);
    const image = option?.id != null && rhythmImageNumber(question.id, cycle ?? ordinal, option.id);
    return {
      id: `${question.id}-${value}-${position}`,
      time,
      answer: option?.text,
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
  if (isPALSCB(answers)) return '';
  return adultDose(question, entry.value);
}

const doses = historyRows<RecordOf<'medTimer'>>({
  edge: 'start',
  timeOf: ({startTime}) => startTime,
  followsQuestion: true,
  row: (entry, _position, {question, answers}) => ({
    id: `${question.id}-${entry.value}`,
    index: entry.value,
    text: entry.routeLabel ? `${question.medication} ${entry.routeLabel}` : question.medication,
    answer: doseText(entry, question, answers),
  }),
});

type Steps = readonly HistoryEntry[];

const totals = new WeakMap<Steps, number[]>();

/** The count after each entry of a counter. */
function runningTotals(history: Steps): number[] {
  let found = totals.get(history);
  if (!found) {
    let total = 0;
    found = history.map((entry) => (total += Number(entry?.value) || 0));
    totals.set(history, found);
  }
  return found;
}

/** "1 L Given", then the total up to this entry, earlier sections included. */
export const counterText = (history: Steps, position: number, unit?: string): string =>
  `1 ${unit} ${Number(history[position]?.value) > 0 ? 'Given' : 'Removed'}\n Total: ${runningTotals(history)[position]}`;

const counts = historyRows<RecordOf<'interCounter'>>({
  edge: 'start',
  followsQuestion: true,
  row: (_entry, position, {question, record}) => ({
    answer: counterText(record.history, position, question.unit),
  }),
});

const onlyOutcome = single<RecordOf<'cbOutcome'>>({
  answer: () => undefined,
  text: ({question, record}) => optionText(question, record.answer),
});

/** A pulse that was lost again leaves a record without an outcome. */
const outcomes: Rows<RecordOf<'cbOutcome'>> = (context) => {
  if (Array.isArray(context.record.history)) return outcomeHistory(context);
  return context.record.answer == null ? [] : onlyOutcome(context);
};

const outcomeHistory = historyRows<RecordOf<'cbOutcome'>, OutcomeEntry>({
  edge: 'end',
  withoutWindow: true,
  followsQuestion: true,
  row: ({answer}, _position, {question}) => ({text: optionText(question, answer), answer: undefined}),
});

const isSingleTime = (value: unknown): value is string | Date =>
  typeof value === 'string' || value instanceof Date;

const recordedTimes: Rows<RecordOf<'hiddenTime'>> = (context) => {
  const {question, record, answers, window} = context;
  const answer = question.answerText || 'Initiated';
  if (!isSingleTime(record.answer)) return recordedTimeList(context);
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
  entries: (record) => listOf<HistoryEntry>(record.answer),
  timeOf: plainOrOwnTime,
  edge: 'end',
  followsQuestion: true,
  row: (_entry, _position, {question}) => ({answer: question.answerText || 'Initiated'}),
});

const inWindow = (time: unknown, window: TimeWindow | undefined, edge: Edge): boolean =>
  !!window && isWithin(milliseconds(time), window, edge);

/** "ICU Team" stays; "Team ICU" reads "team ICU". */
const smallTeam = (text: unknown) => String(text ?? '').replace('Team', 'team');

const chosenValues: Rows<RecordOf<'cbBool'>> = (context) => {
  const {question, record, answers, window} = context;
  if (record.answer == null || isPupilDetail(question)) return [];
  const isTeam = isInGroup(question, 'Team Arrivals');
  if (!isTeam && !isInGroup(question, 'Sedation')) return chosenValueList(context);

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
    entries: (record) => [record.answer].flat(),
    edge: 'end',
    row: ({value}, _position, {question}) => ({
      text: question.id === Questions.GAG_REFLEX ? 'Gag Reflex' : question.text,
      answer: value,
    }),
  }),
);

const teamArrivals = withoutQuestion(
  historyRows<RecordOf<'teamArrivals'>, TeamArrivalMark>({
    entries: (record) => listOf(record.answer?.subAnswers),
    edge: 'end',
    row: ({text}, _position, {question, record}) => ({
      id: `${question.id}-${text}`,
      text: `${smallTeam(record.answer.text)} ${text}`,
      answer: undefined,
    }),
  }),
);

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

const comaScale = withoutQuestion(
  historyRows<RecordOf<'cbExpandableButton'>, ComaScaleEntry>({
    entries: ({answer}) => listOf(Array.isArray(answer) ? [] : answer?.history),
    edge: 'end',
    row: ({answer}, _position, {question}) => {
      if (answer?.isScore) return {text: answer.text, answer: String(answer.score)};
      const isComaScale = question.text?.includes('Glasgow Coma Scale');
      return {
        text: isComaScale ? `GCS ${answer?.behaviour}` : question.text,
        answer: answer?.scoreTitle ? `${answer.scoreTitle} \n ${answer.score}` : String(answer?.score ?? ''),
      };
    },
  }),
);

const expandable: Rows<RecordOf<'cbExpandableButton'>> = (context) =>
  context.question.name === 'LeftPupil' || context.question.name === 'RightPupil'
    ? pupils(context).filter(({answer}) => answer)
    : comaScale(context);

// Lists that are shown whole

const shockTexts = historyRows({
  edge: 'end',
  withoutWindow: true,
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

const staff: Rows<RecordOf<'cbStaff'>> = ({question, record, answers, window}) =>
  window
    ? []
    : listOf<string>(record.answer).flatMap((name, position) => {
        if (!name) return [];
        const id = `${question.id}-${position}`;
        return {
          id,
          question_id: question.id,
          index: position,
          text: optionText(question, position),
          time: record.time,
          user: record.user,
          answer: name,
          ...questionMarks(answers, id, question.id),
        };
      });

const isRhythmBox = ({id}: QuestionDefinition) => id >= 41108 && id <= 41115;

const rhythmBoxList = historyRows<RecordOf<'interCheckbox'>, HistoryEntry>({
  entries: (record) => listOf<HistoryEntry>(record.answer),
  edge: 'start',
  row: (_entry, position, {question}) => ({
    index: `${question.id}-${position}`,
    text: 'Heart Rhythm',
    answer: question.text,
  }),
});

const tickedBoxes: Rows<RecordOf<'interCheckbox'>> = (context) => {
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

/** A compression cycle stands in the one section that begins with it. */
export function cycleRows({
  question,
  record,
  answers,
  window,
}: RowContext<NonNullable<Stored<'compressionTimer'>>>): DocumentEntry[] {
  return listOf(record.history)
    .filter(({startTime}) => !window || milliseconds(startTime) === window.from)
    .map(({value, startTime, cprInProgress, user}) => {
      const id = `${question.id}-${value}`;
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

const storedTexts = (id?: (text: string, position: number, questionId: number) => string) =>
  historyRows<Earlier>({
    entries: allEntries,
    edge: 'end',
    row: ({text, ...entry}, position, {question}) => ({
      text: text ?? question.text,
      answer: valueOf(entry),
      ...(id && {id: id(String(text ?? question.text), position, question.id)}),
    }),
  });

const typedValues = historyRows<RecordOf<'cbFreeText'>>({
  edge: 'start',
  followsQuestion: true,
  row: ({value}, _position, {question}) => ({answer: withUnit(value, question.unit)}),
});

const UNSTABLE_PULSE_TEXT = '< 60 bpm with instability';

/** Adults have a pulse or none, true or false; children have 0, 1 or, for one that is too slow, 2. */
const pulseText = (value: unknown): string => {
  if (value == null) return '';
  return value === 2 ? UNSTABLE_PULSE_TEXT : yesNo(value);
};

const pulseBeforeCode = historyRows<RecordOf<'radioMultiChoice'>>({
  edge: 'end',
  row: ({text, value}) => ({text, answer: pulseText(value)}),
});

const choicesBeforeCode = historyRows<RecordOf<'radioMultiChoice'>>({
  edge: 'end',
  row: ({text, value}, _position, {question}) => ({text, answer: optionText(question, value)}),
});

const yesOrNoOfCode: Rows<RecordOf<'radioBoolean'>> = (context) =>
  context.question.id === Questions.EARLIER_PULSE && Array.isArray(context.record.history)
    ? pulseBeforeCode(context)
    : yesOrNo(context);

export type RowTable = {[Type in QuestionTypeKey]?: Rows<RecordOf<Type>>};

export const CODE_BLUE_ROWS: RowTable = {
  multiChoiceSingleCB: single({
    id: ({question, record}) => `${question.id}-${record.answer}`,
    answer: ({question, record}) => optionText(question, record.answer),
    withIndex: true,
  }),
  radioBoolean: yesOrNoOfCode,
  booleanCB: yesOrNoOfCode,
  cbYesNoWithOption: single({
    answer: ({record}) => (record.instability ? UNSTABLE_PULSE_TEXT : yesNo(record.answer)),
    withIndex: true,
  }),
  basicText: single({answer: ({record}) => record.answer}),
  basicDate: single({
    answer: ({record}) =>
      readTime(record.answer) ? formatTime(record.answer, 'MMMM Do YYYY, h:mm A z') : '',
  }),
  hiddenTime: recordedTimes,
  heartRhythm: rhythms,
  radioHeartRhythm: rhythms,
  radioMultiChoice: (context) =>
    (context.question.id === Questions.EARLIER_PULSE ? pulseBeforeCode : choicesBeforeCode)(context),
  radioShockSequence: shocks,
  shockSequence: shocks,
  preCodeFreeTextDosage: storedTexts((text, position, questionId) => `${questionId}-${text}-${position}`),
  multiFreeText: storedTexts(),
  multiHiddenTime: historyRows({
    edge: 'start',
    followsQuestion: true,
    row: (_entry, _position, {question}) => ({answer: question.name === 'lostPulse' ? undefined : YES_TEXT}),
  }),
  medTimer: doses,
  cbFreeText: (context) => (isPupilDetail(context.question) ? [] : typedValues(context)),
  interCounter: counts,
  hiddenSingleDose: historyRows<Earlier>({
    entries: allEntries,
    timeOf: plainOrOwnTime,
    edge: 'start',
    followsQuestion: true,
    row: (entry) => ({answer: valueOf(entry)}),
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
