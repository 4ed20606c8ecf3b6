/**
 * What is entered for a question and what is stored for it, by the question's type. The forms of the records are
 * exchanged with the server and with other phones, misspelt and doubled names included.
 */
import type {PALS_QUESTION_NUMBER, PALS_WEIGHT_QUESTION_NUMBER, Questions} from './keys';
import type {AnswerRecord, AnswerUser} from './types';

export interface Stamp {
  time?: string;
  user?: AnswerUser;
}

/** One entry of an answer that grows. */
export interface HistoryEntry<Value = unknown> extends Stamp {
  value?: Value;
  text?: string;
}

interface YesNo {
  answer: boolean;
}

/** Positions in the question's options, in the order of choosing. */
interface Choices {
  selectedIndexes: number[];
}

interface Text {
  answer: string;
}

interface History<Entry> {
  history: Entry[];
}

/** The position of a rhythm, and for the live question the compression cycle in which it was seen. */
interface RhythmEntry extends HistoryEntry<number> {
  cycle?: number;
}

/** One step of the shock cycle. The choice of energy has it as its value. */
export type ShockEntry = HistoryEntry<number | string>;

/** A dose that was given before the app was in use. Its fields differ between adults and children. */
export interface EarlierDose extends HistoryEntry<number | string> {
  dosage?: string;
  route?: string;
  answer_id?: number;
}

/**
 * Answers about the time before the app was in use stay when a code turns from adult to pediatric: one side keeps
 * the entries in `history`, the other in `answer`.
 */
interface EarlierEntries<Entry> {
  answer?: Entry['value' & keyof Entry] | Entry[];
  history?: Entry[];
}

/** A mark of a timer that is started and ended again and again. */
export interface TimerMark extends Stamp {
  answer?: 'start' | 'end';
}

interface StartedTimer {
  running: boolean;
  startTime: string;
  /** The time on display; it changes every second. */
  display: string;
}

export interface CompressionEntry extends Stamp {
  /** The number of the cycle. */
  value: number;
  startTime: string;
  cprInProgress?: boolean;
}

interface Dose {
  dosage?: string | readonly string[];
  dosageLabel?: string;
  routeLabel?: string;
}

export interface DoseEntry extends Dose, Stamp {
  /** The number of the dose. */
  value: number;
  startTime: string;
}

export interface DeviceEntry extends Stamp {
  /** The position of the device, -1 before one was chosen. */
  answer?: number;
  /** When it was chosen, and when it began to analyse. */
  deviceTime?: string;
  analyze?: string | null;
  /** Present when the defibrillator was charged in advance. */
  preChargeDefib?: {id?: number; text?: string; value?: boolean; time?: string};
}

export interface OutcomeEntry extends Stamp {
  answer?: number | null;
}

export interface WeightEntry extends Stamp {
  /** In kilograms, as it was entered. */
  answer: string;
  estimatedWeight?: boolean;
  /** Read in the medical record. */
  fromRecord?: boolean;
}

/** An option that was pressed, or picked from a list. */
export interface ChosenValue extends Stamp {
  id?: number;
  value?: string;
}

export interface TeamArrivalMark {
  text: string;
  time: string;
}

/** When a team was paged and when it came. Either mark can be set first, and taken back. */
export interface TeamArrivalAnswer {
  id: number;
  text?: string;
  name: string;
  /** The first press on this team. */
  time: string;
  subAnswers: TeamArrivalMark[];
}

/** One part of an assessment of consciousness, or its score. */
export interface ComaScaleEntry extends Stamp {
  /** The question that it answers. */
  id?: number;
  answer?: {
    isScore?: boolean;
    text?: string;
    behaviour?: string;
    scoreTitle?: string;
    score?: number | string;
  };
}

/** One assessment of a pupil: what was chosen, by the id of the question that asked for it. */
export interface PupilEntry extends Stamp {
  subAnswers?: Record<string, {answer?: PupilChoice; time?: string} & PupilChoice>;
}

interface PupilChoice {
  id?: number;
  value?: string;
  displayQuestion?: string;
}

/** An item of a group of interventions: ticked, counted or typed. */
interface GroupItem extends Stamp {
  /** The number of its option. */
  index: number;
  history?: HistoryEntry<number | string>[];
}

/** What was chosen in one group of an access; old events hold the bare position. */
export interface AccessChoice extends Stamp {
  value?: number | boolean;
  freeText?: string;
  textEntry?: string;
}

/** A site or an airway: what was chosen, by the position of the group ("Site", "Size", "Status"). */
export interface AccessPlace extends Stamp {
  [group: number]: AccessChoice | AccessChoice[] | number | string | null | undefined;
}

/** Several typed values that belong together, by the id of their field, and the text that they make. */
interface TypedEntry extends HistoryEntry<string> {
  selectedValues?: Record<string, string>;
}

/** What is entered, and the fields that the record has besides those of every record. */
interface Form<Input, Fields> {
  input: Input;
  record: AnswerRecord & Fields;
}

/** A type whose input is the stored value. */
type Plain<Value> = Form<Value, {answer: Value}>;

/** The input is the whole new history; the newest value is the answer. A view only gives the one new entry. */
interface Earlier<Entry> extends Form<Entry[], EarlierEntries<Entry>> {
  entry: Entry;
}

/** Entries of the live questions: the input brings the record's fields. */
type Given<Fields> = Form<Fields, Fields>;

/** Sepsis, stroke and heart attack. */
export interface PathwayForms {
  boolean: Plain<boolean>;
  booleanWithWarn: Form<boolean, YesNo & {answerTime: string; warning: boolean}>;
  /** True is a yes, a list of reasons a no; false takes the answer back. */
  booleanWithModal: Form<
    boolean | number[],
    YesNo & Choices & {SelectionText: string; TimerAnswered: boolean}
  >;
  /** Yes or no, or the picked time of a yes. */
  boolSelectTime: Form<boolean | string, YesNo & {selectionText: string; answerTime?: string}>;
  /** The same, or the position of the reason of a no. */
  boolSelectTimeWithOption: Form<
    boolean | string | number,
    YesNo & {SelectionText: string; TimerAnswered: boolean; selectedIndex: number}
  >;
  boolTimer: Plain<string>;
  /** Yes, pending and no are 0, 1 and 2. */
  triQuestion: Plain<number>;
  checkBox: Plain<boolean>;
  LabOrder: Form<boolean, {name?: string}>;
  modalCheckBoxList: Form<number[], Choices>;
  dropDownCounter: Form<number, {selectedIndex: number}>;
  dropdownSingleSelectWithWarn: Form<number, {selectedIndex: number; answerTime: string; warning?: boolean}>;
  /** Only part of other questions, which store the choice. */
  dropDownSelectModal: Form<never, {selectedIndex: number}>;
  /** Positions, and the names of those who are no longer in the list. */
  dropDownMultiSelect: Form<(number | string)[], Choices & {names?: string[]}>;
  MultiSelectDropDownModal: Form<number[], YesNo & Choices>;
  criteriaModal: Form<number[], YesNo & Choices>;
  criteriaAdditionalModal: Form<number[], YesNo & Choices>;
  freeTextNumber: Plain<string>;
  freeTextString: Plain<string>;
  freeText: Plain<string>;
  FreeText: Plain<string>;
  calculatedNumber: Form<string, Text & {altStyling?: unknown}>;
}

/** Sepsis, fed from the medical record. */
export interface MedicalRecordForms {
  booleanEMR: Plain<boolean>;
  booleanEMRCalc: Plain<boolean>;
  triQuestionPending: Plain<number>;
  triQuestionLac: Plain<number>;
  emrLab: Plain<boolean>;
  emrLabResult: Plain<boolean>;
}

export interface CodeBlueForms {
  // Assessment, rhythm and shocks
  multiChoiceSingleCB: Plain<number>;
  multiChoiceMultiCB: Plain<HistoryEntry<number>[]>;
  booleanCB: Plain<boolean>;
  /** No, yes and a pulse that is too slow are 0, 1 and 2. */
  cbYesNoWithOption: Form<number, YesNo & {instability: boolean}>;
  heartRhythm: Given<History<RhythmEntry>>;
  /** The answer counts the shocks. */
  shockSequence: Given<{answer: number} & History<ShockEntry>>;
  selectDevice: Given<DeviceEntry & Partial<History<DeviceEntry>>>;

  // Timers and points in time
  /** The earlier cycles, or [true] for compressions that ran before the code began. */
  compressionTimer: Form<
    CompressionEntry[] | [true],
    StartedTimer & {dosageCount: number} & History<CompressionEntry>
  >;
  medTimer: Form<DoseEntry[], StartedTimer & Dose & {dosageCount: number} & History<DoseEntry>>;
  /** Older records hold one span, later ones a history. */
  totalTimer: Form<true | TotalTime, TotalTime>;
  multiTotalTimer: Form<TimerMark[], History<TimerMark> & {display?: string}>;
  hiddenTime: Form<string | Date | (string | Date | HistoryEntry)[], {answer: string | HistoryEntry[]}>;
  multiHiddenTime: Form<HistoryEntry[], History<HistoryEntry & {answer?: boolean}>>;

  // What was done before the app was in use
  radioBoolean: Form<boolean | HistoryEntry<PulseValue>[], EarlierEntries<HistoryEntry<PulseValue>>> & {
    entry: HistoryEntry<PulseValue>;
  };
  radioMultiChoice: Earlier<HistoryEntry<PulseValue>>;
  radioHeartRhythm: Given<History<RhythmEntry>> & {entry: RhythmEntry};
  radioShockSequence: Earlier<ShockEntry>;
  preCodePALSShock: Earlier<ShockEntry>;
  dosageSelect: Earlier<EarlierDose>;
  hiddenSingleDose: Earlier<EarlierDose>;
  preCodeFreeTextDosage: Earlier<EarlierDose>;

  // Interventions
  interCheckbox: Form<true | HistoryEntry[], {answer: true | HistoryEntry[]}>;
  interCounter: Given<{value: number} & History<HistoryEntry<number>>>;
  interCheckAndCount: Given<{answer?: boolean; topTime?: string; subAnswers?: GroupItem[]}>;
  /** The answer is the newest value. */
  cbFreeText: Given<{answer?: string} & History<HistoryEntry<string>>>;
  multiFreeText: Form<TypedEntry[], EarlierEntries<TypedEntry>>;
  ivaccess: Given<{answer?: boolean; subAnswers?: Record<number, AccessPlace[]>}>;
  /** Old events hold one airway instead of the list. */
  airwayAccess: Given<{answer?: boolean; subAnswers?: AccessPlace[] | AccessPlace}>;
  /** A list where an assessment is saved again and again. */
  cbBool: Plain<ChosenValue | ChosenValue[]>;
  cbDropdown: Plain<ChosenValue | ChosenValue[]>;
  cbExpandableButton: Plain<History<ComaScaleEntry> | PupilEntry[]>;
  teamArrivals: Plain<TeamArrivalAnswer>;
  navTile: Form<never, object>;
  /** The weight of a child in a code. */
  weightAndType: Form<WeightEntry & Partial<History<WeightEntry>>, WeightEntry & History<WeightEntry>>;

  // Its end
  /** A pulse that was lost again leaves no outcome. */
  cbOutcome: Given<OutcomeEntry & Partial<History<OutcomeEntry>>>;
  /** One name for each role, in the order of the roles, and who entered it. Older versions lack the latter. */
  cbStaff: Form<string[], {answer: string[]; stamps?: Record<number, Stamp>}>;
  basicText: Form<string, Text & {answer_id: 1}>;
  basicDate: Form<string, Text & {answer_id: 1}>;
}

/** The types of the questions about the time before the app was in use. */
export type EarlierType = {
  [Type in QuestionTypeKey]: AnswerForms[Type] extends {entry: unknown} ? Type : never;
}[QuestionTypeKey];

/** One entry of such a question. */
export type EarlierEntry<Type extends EarlierType = EarlierType> = AnswerForms[Type]['entry'];

/** Yes and no on the adult side, 0, 1 or 2 on the pediatric one. */
type PulseValue = boolean | number;

interface TotalTime extends Partial<StartedTimer> {
  end?: string;
  history?: TimerMark[];
}

export interface AnswerForms extends PathwayForms, MedicalRecordForms, CodeBlueForms {}

export type QuestionTypeKey = keyof AnswerForms;

/** What is entered for a question of this type: `InputOf<'boolTimer'>`. */
export type InputOf<Type extends QuestionTypeKey> = AnswerForms[Type]['input'];

/** What is stored for a question of this type: `RecordOf<'boolTimer'>`. */
export type RecordOf<Type extends QuestionTypeKey> = AnswerForms[Type]['record'];

/** A record as it may be found: missing, or left incomplete by an older phone or a server. */
export type Stored<Type extends QuestionTypeKey> = Partial<RecordOf<Type>> | null | undefined;

/**
 * What is stored for the questions that code speaks of; a cleared answer stays as null. Some have another type on
 * the other side of the protocol.
 */
export interface KnownAnswers {
  [Questions.SEPSIS_ARRIVAL]?: Stored<'boolSelectTime'>;
  [Questions.SEPSIS_TIME_ZERO]?: Stored<'boolTimer'>;
  [Questions.STROKE_LAST_NORMAL]?: Stored<'boolSelectTimeWithOption'>;
  [Questions.STROKE_ARRIVAL]?: Stored<'boolSelectTime'>;
  [Questions.CARDIAC_CHEST_PAIN]?: Stored<'boolean'>;
  [Questions.TYPICAL_SYMPTOMS]?: Stored<'modalCheckBoxList'>;
  [Questions.OTHER_SYMPTOMS]?: Stored<'modalCheckBoxList'>;
  [Questions.HEART_ATTACK_ONSET]?: Stored<'boolSelectTimeWithOption'>;
  [Questions.HEART_ATTACK_ARRIVAL]?: Stored<'boolSelectTime'>;
  [Questions.LABS_AVAILABLE]?: Stored<'boolean'>;
  [Questions.ST_ELEVATION]?: Stored<'boolean'>;
  [Questions.ST_DEPRESSION]?: Stored<'boolean'>;
  [Questions.TROPONIN_ELEVATED]?: Stored<'boolean'>;
  [Questions.INSTABILITY]?: Stored<'modalCheckBoxList'>;
  [Questions.PCI_WITHIN_REACH]?: Stored<'boolean'>;
  [Questions.FIBRINOLYSIS_INCLUSION]?: Stored<'criteriaModal'>;
  [Questions.FIBRINOLYSIS_EXCLUSION]?: Stored<'criteriaModal'>;
  [Questions.FIBRINOLYSIS_RELATIVE]?: Stored<'criteriaModal'>;
  [Questions.FIBRINOLYSIS_STARTED]?: Stored<'boolean'>;

  [Questions.BREATHING]?: Stored<'multiChoiceSingleCB'>;
  [Questions.PULSE]?: Stored<'booleanCB' | 'cbYesNoWithOption'>;
  [Questions.TIME_PULSELESS]?: Stored<'multiTotalTimer' | 'totalTimer'>;
  [Questions.COMPRESSIONS]?: Stored<'compressionTimer'>;
  [Questions.DEVICE]?: Stored<'selectDevice'>;
  [Questions.EPINEPHRINE]?: Stored<'medTimer'>;
  [Questions.AMIODARONE]?: Stored<'medTimer'>;
  [Questions.COMPRESSIONS_STOPPED]?: Stored<'hiddenTime'>;
  [Questions.RHYTHM]?: Stored<'heartRhythm'>;
  [Questions.SHOCKS]?: Stored<'shockSequence'>;
  [Questions.VASCULAR_ACCESS]?: Stored<'ivaccess'>;
  [Questions.AIRWAYS]?: Stored<'airwayAccess'>;
  [Questions.OUTCOME]?: Stored<'cbOutcome'>;
  [Questions.STAFF]?: Stored<'cbStaff'>;
  [Questions.UNSTABLE_TIME]?: Stored<'totalTimer'>;
  [Questions.LOST_PULSE]?: Stored<'multiHiddenTime'>;
  [Questions.CARE_TIME]?: Stored<'multiTotalTimer'>;
  [Questions.CARE_BEGUN]?: Stored<'multiHiddenTime'>;
  [PALS_WEIGHT_QUESTION_NUMBER]?: Stored<'weightAndType'>;
  [PALS_QUESTION_NUMBER]?: Stored<'radioBoolean'>;

  [Questions.EARLIER_PULSE]?: Stored<'radioBoolean' | 'radioMultiChoice'>;
  [Questions.EARLIER_CPR_START]?: Stored<'hiddenTime'>;
  [Questions.EARLIER_CPR_STOP]?: Stored<'hiddenTime'>;
  [Questions.EARLIER_SHOCKS]?: Stored<'radioShockSequence' | 'preCodePALSShock'>;
  [Questions.EARLIER_EPINEPHRINE]?: Stored<'hiddenSingleDose' | 'preCodeFreeTextDosage'>;
  [Questions.EARLIER_AMIODARONE]?: Stored<'dosageSelect' | 'preCodeFreeTextDosage'>;
}
