/** What the document shows for an answer of the sepsis, stroke and heart-attack pathways: one row each. */
import {formatTime} from '@/core/time';
import {contactNames} from '@/questiontypes/operations/contacts';
import {criteriaOf} from '@/questiontypes/operations/criteria';
import {bloodPressure, emrTime, readingFor, type EmrReading} from '@/questiontypes/operations/emr';
import {chosenOptions, optionAt} from '@/questiontypes/operations/options';
import {pickedTimeText} from '@/questiontypes/operations/yesNoWithTime';

import type {QuestionTypeKey, RecordOf} from '../answerForms';
import {DocumentTexts} from '../constants';
import type {AnswerRecord, QuestionDefinition, ScenarioAnswers, ScenarioCustom} from '../types';
import {answerOf} from '../utils';
import {ownMarks} from './marks';
import type {DocumentEntry} from './types';

/**
 * Stored is the form of the record for one question type, so each function below can read only the
 * fields that its type has.
 */
interface Answered<Stored = AnswerRecord> {
  question: QuestionDefinition;
  record: Stored;
  /** What the hospital's record system holds for the question, when the answer rests on it. */
  vital?: EmrReading;
  /**
   * Read by boolSelectTimeWithOption alone, and without effect when the question has no warning
   * text.
   */
  forceWarning?: boolean;
}

/**
 * Spread last over the common fields in pathwayRow, so each key given here wins, even one whose
 * value is undefined. A function that returns a time must therefore fall back on record.time
 * itself if it wants that.
 */
type Shown = Partial<DocumentEntry>;

const yesNo = (value: unknown): string => (value ? DocumentTexts.YES_TEXT : DocumentTexts.NO_TEXT);

const chosenTime = (record: Parameters<typeof pickedTimeText>[0]): string =>
  formatTime(pickedTimeText(record), 'MMMM Do YYYY, HH:mm z');

const textsOf = (options: QuestionDefinition['options'], positions: unknown): string[] =>
  chosenOptions(options, positions).map(({text = ''}) => text);

const lines = (title: string, texts: string[]): string => [title, ...texts].join('\n');

/**
 * Zero is a real reading and is kept: 0 with units "mmol/L" gives "0 mmol/L". Only null, undefined
 * and an empty string give null.
 */
const withUnits = (value: unknown, {units}: QuestionDefinition): string | null =>
  value == null || value === '' ? null : `${value} ${units ?? ''}`;

/**
 * The answer comes from the record even when there is a reading; the reading brings its own time,
 * which replaces that of the record.
 */
const reading = ({question, record, vital}: Answered<RecordOf<'boolean'>>): Shown => ({
  answer: yesNo(record.answer),
  description: question.description,
  ...(vital ? {time: vital.read_at, vital: withUnits(vital.reading, question)} : {vital: null}),
});

/**
 * Overwrites the vital text of reading, so units are not shown. A reading R with a mean of 93
 * becomes "R (93)"; without a mean it is R alone.
 */
const readingWithMean = (given: Answered<RecordOf<'boolean'>>): Shown => {
  const {vital} = given;
  const mean = vital && bloodPressure(vital.reading).map;
  return {
    ...reading(given),
    ...(vital && {vital: mean ? `${vital.reading} (${mean})` : String(vital.reading)}),
  };
};

const threeWay = ({question, record, vital}: Answered<RecordOf<'triQuestion'>>): Shown => {
  // The stored answer is a position in this list: 0 is yes, 1 pending, 2 no. It must not be tested
  // for truth as in the yes/no types, where 0 reads as no. A position outside the list gives an
  // empty answer.
  const texts = [question.yesText || 'Yes', question.pendingText || 'Pending', question.noText || 'No'];
  return {
    answer: texts[record.answer] ?? '',
    description: question.description,
    ...(vital
      ? {time: vital.LabDate || record.time, vital: withUnits(vital.Value, question)}
      : {vital: null}),
  };
};

/**
 * Once there is a reading, the stored answer no longer counts: a value means resulted, none means
 * ordered.
 */
const labResult = ({question, record, vital}: Answered<RecordOf<'emrLabResult'>>): Shown =>
  vital
    ? {
        answer: vital.Value ? 'Resulted' : 'Ordered',
        time: vital.LabDate,
        vital: withUnits(vital.Value, question),
      }
    : {answer: yesNo(record.answer), vital: null};

/**
 * The stored answer stands only while there is no reading. Whether the order was administered is
 * asked only when the reading's Value is null or undefined.
 */
const order = ({record, vital}: Answered<RecordOf<'emrLab'>>): Shown => {
  let answer = yesNo(record.answer);
  if (vital?.Value != null) answer = vital.Value ? 'Resulted' : 'Ordered';
  else if (vital) answer = vital.administered ? 'Initiated' : 'Ordered';
  return {answer, time: emrTime(vital) ?? record.time};
};

/** To meet criteria for exclusion would read as being excluded. Of those for inclusion, the missing ones are listed. */
const criteria =
  (unmet: string) =>
  ({question, record}: Answered<RecordOf<'criteriaModal'>>): Shown => {
    const isExclusion = question.name.endsWith('ExclusionCriteria');
    if (record.answer) return {answer: isExclusion ? 'None present' : 'Meets'};
    const options = criteriaOf(question);
    const chosen = chosenOptions(options, record.selectedIndexes);
    // Relies on chosenOptions returning the same objects as in options. With A and C required and
    // only A chosen, InclusionCriteria lists C. Questions with any other name list what was
    // chosen.
    const missing = options.filter((option) => option.RequiredAnswer && !chosen.includes(option));
    const listed = question.name === 'InclusionCriteria' ? missing : chosen;
    const texts = listed.map(({text = ''}) => text);
    return {answer: lines(isExclusion ? 'Present:' : unmet, texts)};
  };

const scored = ({question, record}: Answered<RecordOf<'MultiSelectDropDownModal'>>): Shown => {
  const chosen = chosenOptions(question.options, record.selectedIndexes);
  // Scores may be stored as text, and one that is no number adds 0. A with 2 and B with "1" give
  // "A, B, Score: 3"; with nothing chosen it is "Score: 0".
  const score = chosen.reduce((sum, option) => sum + (Number(option.score) || 0), 0);
  return {answer: `${chosen.map((option) => `${option.text}, `).join('')}Score: ${score}\n`};
};

const stored = ({record}: Answered<RecordOf<'freeText'>>): Shown => ({answer: record.answer});

/**
 * The table decides which types have a row here: pathwayRow returns null for a type without an
 * entry.
 */
const SHOWN: {[Type in QuestionTypeKey]?: (given: Answered<RecordOf<Type>>) => Shown} = {
  boolean: reading,
  booleanEMR: reading,
  booleanEMRCalc: readingWithMean,
  booleanWithWarn: ({question, record}) => ({
    answer: yesNo(record.answer),
    warning: record.answer ? question.warningText : null,
  }),
  boolSelectTime: ({record}) => ({
    answer: record.answer ? chosenTime(record) || DocumentTexts.YES_TEXT : 'No',
  }),
  // A yes shows its time, or plain yes when none was picked. A no shows the option chosen as its
  // reason, or "No" without one. The warning goes with a no, or with any answer when forced.
  boolSelectTimeWithOption: ({question, record, forceWarning}) => ({
    answer: record.answer
      ? chosenTime(record) || DocumentTexts.YES_TEXT
      : (optionAt(question.options, record.selectedIndex)?.text ?? 'No'),
    ...(question.warningText && (!record.answer || forceWarning) && {warning: question.warningText}),
  }),
  modalCheckBoxList: ({question, record}) => ({
    answer: textsOf(question.options, record.selectedIndexes).join(', '),
  }),
  dropDownCounter: ({question, record}) => {
    const option = optionAt(question.options, record.selectedIndex);
    return {answer: option && `${option.text} \nScore: ${option.score}`};
  },
  // The record is not consulted: that one exists is enough for the order to be shown as made.
  LabOrder: ({question}) => ({
    answer: question.name === 'IVTPAOrdered' ? 'Initiated' : question.docText || 'Ordered',
  }),
  dropdownSingleSelectWithWarn: ({question, record}) => {
    const option = optionAt(question.options, record.selectedIndex);
    return {answer: option?.text, warning: option?.showWarning ? option.warningText : null};
  },
  criteriaModal: criteria("Doesn't Meet:"),
  criteriaAdditionalModal: criteria("Doesn't meet:"),
  dropDownMultiSelect: ({question, record}) => ({
    answer: lines('Completed:', contactNames(question, record)),
  }),
  MultiSelectDropDownModal: scored,
  boolTimer: ({record}) => ({answer: chosenTime(record)}),
  triQuestion: threeWay,
  triQuestionLac: threeWay,
  triQuestionPending: threeWay,
  checkBox: labResult,
  emrLabResult: labResult,
  emrLab: order,
  freeTextNumber: stored,
  freeTextString: stored,
  freeText: stored,
  FreeText: stored,
  calculatedNumber: stored,
  // The options are listed under a no, one on each line; a yes hides them even if some are still
  // stored.
  booleanWithModal: ({question, record}) => ({
    answer: record.answer ? 'Yes' : lines('No', textsOf(question.options, record.selectedIndexes)),
  }),
};

export interface PathwayRowOptions {
  vitals?: ScenarioCustom['vitals'];
  /** Shows the warning of a time question whatever was answered. */
  forceWarning?: boolean;
}

/** The row of an answered pathway question, or nothing when the type gives none here. */
export function pathwayRow(
  question: QuestionDefinition,
  answers: ScenarioAnswers,
  {vitals, forceWarning}: PathwayRowOptions = {},
): DocumentEntry | null {
  const record = answerOf(answers, question.id);
  // Looks at the table's own keys only, so a type that happens to be named like an inherited
  // object member, such as "toString", finds no function.
  if (record == null || !Object.hasOwn(SHOWN, question.type)) return null;
  // The compiler cannot tie the type of a question to the form of its record, so the cast drops
  // that link. It holds only as long as a record was stored in the form of its question's type.
  const shown = SHOWN[question.type as QuestionTypeKey] as (given: Answered) => Shown;
  return {
    id: question.id,
    question_id: question.id,
    text: question.text,
    time: record.time,
    user: record.user,
    ...ownMarks(answers, question.id),
    ...shown({
      question,
      record,
      vital: readingFor(question, record, answerOf(vitals, question.id)),
      forceWarning,
    }),
  };
}
