/**
 * What each question type does with answers. `answer` makes the stored record, and `backendTransform` the rows for the
 * server. Neither needs a view. The views are in `questiontypes`, under the same names.
 */
import type {QuestionTypeKey} from '@/scenariomodel/answerForms';
import {Questions} from '@/scenariomodel/keys';
import type {
  AnswerRecord,
  AnswerUser,
  QuestionDefinition,
  QuestionTypeOperations,
  Scenario,
} from '@/scenariomodel/types';

import {answerAirways, answerVascularAccess, airwayRows, vascularAccessRows} from './access';
import {
  anyValue,
  entryList,
  givenHistory,
  newHistory,
  positions,
  recordOf,
  stampedValue,
  unlessCleared,
  unlessNull,
  type OperationsOf,
} from './answers';
import {
  answerScored,
  answerSingleWithWarning,
  optionEntryRows,
  optionRow,
  positionEntryRows,
  pulseRow,
  rhythmRows,
  scoredRow,
  singleWithWarningRow,
} from './choices';
import {
  answerCompressionTimer,
  answerEvents,
  answerHiddenTime,
  answerMedTimer,
  answerSpans,
  answerTotalTimer,
  compressionTimerRows,
  eventRows,
  hiddenTimeRows,
  medTimerRows,
  spanRows,
  totalTimerRows,
} from './codeTimers';
import {answerContacts, namesRow} from './contacts';
import {answerCriteria, answerScoredChoices, criteriaRow} from './criteria';
import {chosenDoseRows, fixedDoseRows, typedDoseRows} from './doses';
import {lactateRow, orderRow, threeWayRow} from './emr';
import {
  answerDisposition,
  answerStaff,
  dispositionDateRow,
  dispositionRow,
  outcomeRows,
  staffRows,
} from './endOfCode';
import {answerCheckAndCount, checkAndCountRows, counterRows, tickRow, typedValueRows} from './interventions';
import {isCleared, listOf} from './options';
import {choicesRow, noteRow, oneRow, textRow, yesNo, yesNoRow} from './rows';
import {shockRows} from './shocks';
import {answerPalsWeight, palsWeightRow} from './weight';
import {
  answerWithTime,
  answerWithTimeOrOption,
  answerWithWarning,
  timeOrOptionRow,
  timeRow,
} from './yesNoWithTime';

/** The server's codes for "some of these apply" and "ordered". */
const SOME = 2;
/**
 * `LabOrder` sends this for its record without looking at the contents, so the record's existence
 * alone stands for the order.
 */
const ORDERED = 7;

/**
 * `satisfies` checks that every `QuestionTypeKey` has an entry here and that no other name occurs,
 * while each entry keeps its own exact type. A new question type therefore fails to compile until
 * it is added. Keys must match the protocol's `type` exactly, including case: `freeText` and
 * `FreeText` are two types with different rows. An entry may lack either function. `selectDevice`
 * makes records but no rows, and for `navTile`, which is empty, `getQuestionComponentAnswer` gives
 * undefined rather than the null that clears an answer.
 */
const table = {
  // Sepsis, stroke and heart attack
  boolean: {answer: anyValue, backendTransform: yesNoRow},
  booleanWithWarn: {answer: answerWithWarning, backendTransform: yesNoRow},
  booleanWithModal: {
    // The input has three forms: nothing or false, a plain yes, or a list of positions that are
    // reasons for a no. True is stored as `answer: true` with an empty `selectedIndexes`, and [0,
    // 2] as `answer: false` with `selectedIndexes: [0, 2]`. `joinedChoices` also comes through
    // here with its merged list, so a list must stay a valid input.
    answer: (question, value) => {
      // `isCleared` would not do the same here, because it also clears an empty list. Here []
      // passes and is stored as a no without reasons. That happens when `joinedChoices` finds that
      // the last reason was unticked.
      if (value == null || value === false) return null;
      // Only a literal true counts as yes, so any list gives false. The other two fields start
      // over with each input, and nothing is carried over from an earlier record.
      const fields = {answer: value === true, SelectionText: '', TimerAnswered: false};
      // A yes gets a list too, though an empty one. `joinedChoices` merges only if some copy has a
      // list in `selectedIndexes`, and it reads true with an empty list as a yes that must not be
      // merged.
      return recordOf(question, {...fields, selectedIndexes: value === true ? [] : value});
    },
    backendTransform: choicesRow((record) => yesNo(record.answer)),
  },
  boolSelectTime: {answer: answerWithTime, backendTransform: timeRow},
  boolSelectTimeWithOption: {answer: answerWithTimeOrOption, backendTransform: timeOrOptionRow},
  boolTimer: {answer: unlessCleared, backendTransform: timeRow},
  triQuestion: {answer: unlessNull, backendTransform: threeWayRow},
  checkBox: {answer: unlessCleared, backendTransform: yesNoRow},
  LabOrder: {
    // The input only decides whether there is an order. It is not stored itself, so all inputs
    // that pass give the same record, with the question's name. False, an empty text and an empty
    // list take the order back, but the number 0 would count as one.
    answer: (question, value) => (isCleared(value) ? null : recordOf(question, {name: question.name})),
    backendTransform: oneRow(() => ({answer_id: [ORDERED]})),
  },
  modalCheckBoxList: {answer: positions, backendTransform: choicesRow(() => SOME)},
  dropDownCounter: {answer: answerScored, backendTransform: scoredRow},
  dropdownSingleSelectWithWarn: {answer: answerSingleWithWarning, backendTransform: singleWithWarningRow},
  dropDownSelectModal: {},
  dropDownMultiSelect: {answer: answerContacts, backendTransform: namesRow},
  MultiSelectDropDownModal: {
    answer: answerScoredChoices,
    backendTransform: choicesRow((record) => yesNo(record.answer)),
  },
  criteriaModal: {answer: answerCriteria, backendTransform: criteriaRow},
  criteriaAdditionalModal: {answer: answerCriteria, backendTransform: criteriaRow},
  freeTextNumber: {answer: unlessCleared, backendTransform: textRow},
  freeTextString: {answer: unlessCleared, backendTransform: textRow},
  freeText: {answer: unlessCleared, backendTransform: textRow},
  FreeText: {answer: unlessCleared, backendTransform: noteRow},
  calculatedNumber: {
    // A result of 0 is kept, because `isCleared` does not treat 0 as empty. `altStyling` is copied
    // from the question, so whoever reads the record has it without the question. There is no
    // transform here, so this type gives no rows for the server.
    answer: (question, value) =>
      isCleared(value) ? null : recordOf(question, {answer: value, altStyling: question.altStyling}),
  },

  // Fed from the EMR
  booleanEMR: {answer: unlessNull, backendTransform: yesNoRow},
  booleanEMRCalc: {answer: unlessNull, backendTransform: yesNoRow},
  triQuestionPending: {answer: unlessNull, backendTransform: threeWayRow},
  triQuestionLac: {answer: unlessNull, backendTransform: lactateRow},
  emrLab: {answer: unlessCleared, backendTransform: orderRow},
  emrLabResult: {answer: unlessCleared, backendTransform: yesNoRow},

  // Code blue: assessment, rhythm and shocks
  multiChoiceSingleCB: {answer: unlessNull, backendTransform: optionRow},
  multiChoiceMultiCB: {
    answer: entryList,
    backendTransform: optionEntryRows,
  },
  booleanCB: {answer: anyValue, backendTransform: yesNoRow},
  cbYesNoWithOption: {
    // The input 1 gives `answer: true`, and 2 gives `instability: true`, so the two are never both
    // true. Everything else, including 0 and null, gives false for both. This function never
    // returns null, so a null input is stored as a no instead of clearing the answer. The
    // comparison is strict: true or the text "1" would also become a no.
    answer: (question, value) => recordOf(question, {answer: value === 1, instability: value === 2}),
    backendTransform: yesNoRow,
  },
  heartRhythm: {answer: givenHistory, backendTransform: rhythmRows},
  shockSequence: {answer: givenHistory, backendTransform: shockRows},
  selectDevice: {answer: givenHistory},

  // Code blue: timers and points in time
  compressionTimer: {answer: answerCompressionTimer, backendTransform: compressionTimerRows},
  medTimer: {answer: answerMedTimer, backendTransform: medTimerRows},
  totalTimer: {answer: answerTotalTimer, backendTransform: totalTimerRows},
  multiTotalTimer: {answer: answerSpans, backendTransform: spanRows},
  hiddenTime: {answer: answerHiddenTime, backendTransform: hiddenTimeRows},
  multiHiddenTime: {answer: answerEvents, backendTransform: eventRows},

  // Code blue: what was done before the app was in use
  radioBoolean: {
    // Only the pulse before the code has several entries.
    answer: (question, value, user) =>
      question.id === Questions.EARLIER_PULSE
        ? newHistory(question, listOf(value), user)
        : anyValue(question, value as boolean),
    backendTransform: pulseRow,
  },
  radioMultiChoice: {answer: newHistory, backendTransform: positionEntryRows},
  radioHeartRhythm: {answer: givenHistory, backendTransform: rhythmRows},
  radioShockSequence: {answer: newHistory, backendTransform: shockRows},
  preCodePALSShock: {answer: newHistory, backendTransform: shockRows},
  dosageSelect: {answer: entryList, backendTransform: chosenDoseRows},
  hiddenSingleDose: {answer: entryList, backendTransform: fixedDoseRows},
  preCodeFreeTextDosage: {answer: newHistory, backendTransform: typedDoseRows},

  // Code blue: interventions
  interCheckbox: {answer: entryList, backendTransform: tickRow},
  interCounter: {answer: givenHistory, backendTransform: counterRows},
  interCheckAndCount: {answer: answerCheckAndCount, backendTransform: checkAndCountRows},
  cbFreeText: {answer: givenHistory, backendTransform: typedValueRows},
  multiFreeText: {answer: newHistory},
  ivaccess: {answer: answerVascularAccess, backendTransform: vascularAccessRows},
  airwayAccess: {answer: answerAirways, backendTransform: airwayRows},
  cbBool: {answer: stampedValue},
  cbDropdown: {answer: stampedValue},
  cbExpandableButton: {answer: stampedValue},
  teamArrivals: {answer: stampedValue},
  navTile: {},
  weightAndType: {answer: answerPalsWeight, backendTransform: palsWeightRow},

  // Code blue: its end
  cbOutcome: {answer: givenHistory, backendTransform: outcomeRows},
  cbStaff: {answer: answerStaff, backendTransform: staffRows},
  basicText: {answer: answerDisposition, backendTransform: dispositionRow},
  basicDate: {answer: answerDisposition, backendTransform: dispositionDateRow},
} satisfies {[Type in QuestionTypeKey]: OperationsOf<Type>};

/**
 * `Object.keys` is typed as plain strings. The cast holds because `satisfies` above lets no other
 * key into the table. The keys come in the order in which they are written there, and types with
 * an empty entry are included.
 */
export const questionTypeKeys = Object.keys(table) as QuestionTypeKey[];

/** Gives undefined for an unknown type. Protocols also come from the server, so any type may occur. */
export const questionTypeOperations = (type: string): QuestionTypeOperations | undefined =>
  Object.hasOwn(table, type) ? table[type as QuestionTypeKey] : undefined;

/** Makes the record for an input, without its final time and user. Null or undefined clears the answer. */
export const getQuestionComponentAnswer = (
  question: QuestionDefinition,
  value: unknown,
  user?: AnswerUser,
  scenario?: Scenario,
): AnswerRecord | null | undefined =>
  questionTypeOperations(question.type)?.answer?.(question, value, user, scenario);

export * from './device';
export {choiceIn, textAt} from './accessChoices';
export * from './airways';
export * from './earlier';
export * from './presses';
export * from './questionHelpers';
export {isChoice} from './access';
export {contactPlaces, contactToCall, toggledContact} from './contacts';
export {criteriaAfterPress, criteriaOf, renderAnswerScore} from './criteria';
export * from './emr';
export {doseAdvice, pupilNote} from './interventions';
export {chosenOptions, isCleared, listOf, optionAt, toggled} from './options';
export * from './shocks';
export * from './sites';
export * from './typedNumbers';
export {bolusText, bolusVolume, shownWeight, typedWeight, type WeightUnit} from './weight';
export {pickedTimeText} from './yesNoWithTime';
