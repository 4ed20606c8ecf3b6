import type {EmrReading} from '@/questiontypes/operations/emr';

import type {KnownAnswers} from './answerForms';
import type {DeletedEntryMark, EntryComment} from './document/types';
import type {PhotoRecord} from './photos';
import type {QuestionDefinition} from './questions';

export type {QuestionDefinition, QuestionOption} from './questions';

/**
 * The records that the whole app speaks of: the open event, its answers and the protocol it follows.
 * They are stored, uploaded and received as they stand here, misspelt names included.
 */

/** Who gave an answer, an outcome, a comment or a history entry. */
export interface AnswerUser {
  id: number;
  email: string;
  /** First and last name, joined by a blank. */
  name: string;
  title: string;
}

/**
 * The stored answer of one question. `RecordOf` adds the fields of each question type; "answered" means that the
 * record is there, never that `answer` is.
 */
export interface AnswerRecord {
  id: number;
  type: string;
  /** UTC, ISO 8601, to the second. Set by the scenario's `answer` operation. */
  time?: string;
  user?: AnswerUser;
  /** Read in the medical record, not pressed or typed: it goes with the record's patient. */
  fromRecord?: boolean;
}

export interface OutcomeRecord {
  id: number;
  user?: AnswerUser;
  time?: string;
}

/** What was decided by a step of a pathway, or by a bundle of sepsis. */
export type OutcomeKey =
  | 'stepOneOutcome'
  | 'stepTwoOutcome'
  | 'stepThreeOutcome'
  | 'stepThreeSecondaryOutcome'
  | 'stepFourOutcome'
  | 'stepFourSecondaryOutcome'
  | 'stepFiveOutcome'
  | 'threeHourBundleCompleteOutcome'
  | 'sixHourBundleCompleteOutcome';

/** A new outcome; null clears it. */
export type OutcomeChange = readonly [key: OutcomeKey, outcomeId: number | null];

/** What was written, photographed or marked in the document. */
interface Notes {
  EVENT_NOTES: {notes?: readonly WrittenEntry[]};
  EVENT_LEAD_PROVIDER_SUMMARY: {summaries?: readonly WrittenEntry[]};
  EVENT_COMMENTS: readonly WrittenEntry[];
  /** Of a code by the image number of their rhythm, of a heart attack as a list. */
  CB_PHOTOS: {photos?: readonly PhotoRecord[]; [imageNumber: number]: PhotoRecord};
  /** By the id of the row. */
  EVENT_DOC_COMMENTS: {readonly [rowId: string]: readonly EntryComment[]};
  EVENT_DOC_DELETED_ENTRIES: StrikeOuts;
  EVENT_RESUMPTIONS: readonly Resumption[];
}
export type NoteKey = keyof Notes;

/** Outcomes and notes by their key, and answers by the id of their question. What was cleared stays as null. */
export interface ScenarioAnswers
  extends
    KnownAnswers,
    Partial<Record<OutcomeKey, OutcomeRecord | null>>,
    Partial<{[Key in NoteKey]: Notes[Key] | null}> {
  /** In the form of its question's type, by `answerForms.ts`. */
  [question: number]: any;
}

export interface WrittenEntry {
  text?: string;
  time?: string;
  user?: AnswerUser;
  deleted?: boolean;
  edited?: {time?: string; user?: AnswerUser};
}

export interface StrikeOuts {
  readonly [rowId: string]: DeletedEntryMark;
}

/** That a user has resumed a code. It is no entry of the document, so its time has another name. */
export interface Resumption {
  by: number;
  /** In milliseconds. */
  since: number;
}

/** The flags of events of all kinds. `ScenarioKeys` gives them readable names. */
interface Flags {
  // Each step of a pathway, by its place
  completionCounts: readonly number[];
  maxCompletionCounts: readonly number[];
  /** One of `StepButtonState`. */
  buttonStates: readonly number[];
  stepMessages: readonly string[];
  treatmentMessage: string;
  PATIENT_SINCE: string;

  // Sepsis
  wbcResultsPending: boolean;
  labsUnavailable: boolean;
  lacLevelUnavailable: boolean;
  lactateOrdered: boolean;
  hypotension: boolean;
  veryHighLactate: boolean;
  highLactate: boolean;
  nonSevereSepsisCompleted: boolean;
  persistentHypotension: boolean;
  /** 0, 1 or 2: low, high or very high. */
  remeasureLactate: number;
  bloodCulturesObtained: boolean;
  patientWeight: string;
  TIME_ZERO_BY_HAND: boolean;
  /** The reading of the medical record that answers each question, by the question's id. */
  vitals: {readonly [questionId: string]: EmrReading | null};
  VITAL_SET_TIME: string | null;
  /** The time of the newest reading or result that there was for a question when its page was last opened. */
  READINGS_SEEN: {readonly [questionId: number]: string};
  WBC_TIME: string;
  PA_COTWO_TIME: string;
  VITAL_WARNING_MESSAGE: string;

  // Stroke
  tpaOrdered: boolean;
  plateletWarning: boolean;
  inrWarning: boolean;
  relativeWarning: boolean;
  showAdditionalRelativeOptions: boolean;
  showTimeContradictWarning: boolean;
  ischemicFreeText: boolean;

  // Heart attack
  /** Text before the first question is answered. */
  heart_score: number | string;

  // Code blue: what happens, and what is on offer
  /** One of `CodeBlueModes`. */
  CB_MODE: number;
  CHECK_PULSE: boolean;
  STOP_COMPRESSIONS: boolean;
  ONLY_COMPRESSIONS: boolean;
  SHOW_INTERVENTIONS: boolean;
  SHOW_EPINEPHRINE: boolean;
  SHOW_AMIODARONE: boolean;
  EPINEPHRINE_LOCKED: boolean;
  AMIODARONE_LOCKED: boolean;
  SHOW_AVAILABLE_DEVICES: boolean;
  DEVICE_SELECTED: boolean;
  DISABLE_COMPRESSION_PAGE: boolean;
  DISABLE_CHARGE_DEFIB: boolean;
  CB_COMMENTS_OPEN: boolean;
  ROSC_INITIATED: boolean;
  ENDED_BY_ITSELF: EndByItself;
  ROSC_SHOW_LOST_PULSE: boolean;
  ROSC_COUNTDOWN_DISPLAY: string;
  TOTAL_TIME_DISPLAY: string;
  NUMBER_OF_FILTERED_ITEMS: number;
  NEONATE_SHOCK_COUNT: number;

  // Code blue: its sounds
  METRONOME_AUDIO: boolean;
  VOICE_AUDIO: boolean;
  MERTRONOME_TEMPO: number;
  TEN_SEC_WARNING_AUDIO_RUNNING: boolean;
  TEN_SEC_WARNING_AUDIO_RENDERED: boolean;
  STOP_COMRESSIONS_AUDIO_RUNNING: boolean;
  EPI_AUDIO_RUNNING: boolean;
  AMIO_AUDIO_RUNNING: boolean;
  GIVE_EPI_AUDIO_RENDERED: boolean;
  GIVE_AMIO_AUDIO_RENDERED: boolean;
  PREP_EPI_AUDIO_RENDERED: boolean;
  PREP_AMIO_AUDIO_RENDERED: boolean;
  PREP_AND_GIVE_EPI_AUDIO_RENDERED: boolean;
  PREP_AND_GIVE_AMIO_AUDIO_RENDERED: boolean;

  // Code blue: a child
  /** The colour of the band, and its name. */
  PALS_TAPE_COLOR: readonly string[];
  PALS_EPI_IVIO: boolean;
  PALS_WEIGHT_ESTIMATED: boolean;
  PALS_WEIGHT_RANGE: string;
  PALS_WEIGHT_IN_RECORD: WeightInRecord;
  PALS_REANSWER_PALS_QUESTION: boolean;
}

/** The end of a code whose phone was left alone. */
export interface EndByItself {
  /** When somebody had last entered something, in milliseconds. */
  lastEntry: number;
  /** The values from before the end. */
  undo: Partial<Scenario>;
}

/** The flags of one event: those of its kind. */
export type ScenarioCustom = Partial<Flags>;

/** The weight in the medical record. */
export interface WeightInRecord {
  kilograms?: string;
  /** The owner has said which weight holds. */
  isChecked?: boolean;
}

export interface ScenarioPatient {
  dob: string | null;
  first_name: string;
  last_name: string;
  initials: string;
  room: string | null;
  facility: string;
  facility_name: string | null;
  trans_facility_name: string | null;
  facility_entity_id: number | null;
  trans_facility_entity_id: number | null;
  emr_patient_id: string | number | null;
  emr_stay_id: string | number | null;
  gender_code: string;
  area?: string;
  bed?: string;
  emr_admit_date?: string | null;
  [field: string]: unknown;
}

export interface EndCodeDispositionInfo {
  transferredToValue?: string | null;
  familyNotified?: string | null;
  timeResuscitationDate?: string | null;
  user?: AnswerUser;
  time?: string;
  [field: string]: unknown;
}

/** One change of owner. */
export interface TransferHistoryEntry {
  source_user_id?: number;
  source_user_name?: string;
  target_user_id: number;
  target_user_name: string;
  time: string;
}

/** The event that is open. Its local id stays for life; the server's id follows once it is known. */
export interface Scenario {
  patient_scenario_id: string;
  serverId: number;
  typeId: number;
  ownerId: number;
  version: number;
  status: string;
  initials: string;
  endCodeDispostion: EndCodeDispositionInfo;
  room: string;
  facility: string;
  patient?: ScenarioPatient | null;
  answers: ScenarioAnswers;
  steps: readonly ProtocolStep[];
  custom: ScenarioCustom;
  document: readonly unknown[];
  transferHistory: readonly TransferHistoryEntry[];
  isDebriefFinalized: boolean;
  preChargeDefib?: boolean;
  /** The number of each phone's last upload that is in this copy. */
  uploads?: Readonly<Record<string, number>>;
}

/** The server's form of one answer, a row of the uploaded `document`. */
export interface BackendRecord {
  user_id?: number;
  question_id?: number;
  /** Null stands for an option without an id. The notes of the pathways send a bare number. */
  answer_id?: readonly (number | null)[] | number;
  userdata?: string;
  time?: string;
  /** Set by the transform of the whole event, never by a question type. */
  step?: number;
  [field: string]: unknown;
}

export interface QuestionGroup {
  name: string;
  text?: string;
  modes?: readonly number[];
  sort?: boolean;
  groups?: readonly QuestionGroup[];
}

export interface ProtocolStep {
  text: string;
  questions: readonly QuestionDefinition[];
  groups?: readonly QuestionGroup[];
  maxCompletionCount?: number;
}

export interface ProtocolDefinition {
  custom: ScenarioCustom;
  steps: readonly ProtocolStep[];
}

/**
 * What a question type does with an answer, apart from showing it. Both are plain functions: they neither
 * read nor change the store, and work without any screen.
 */
export interface QuestionTypeOperations<Input = any, Stored = any> {
  /** Turns an input into the record to store. Null or nothing means: not answered. */
  answer?: (
    question: QuestionDefinition,
    value: Input,
    user?: AnswerUser,
    scenario?: Scenario,
  ) => Stored | null | undefined;
  /** Turns a stored record into rows for the server. */
  backendTransform?: (
    question: QuestionDefinition,
    record: Stored | null | undefined,
    scenario?: Scenario,
  ) => BackendRecord | BackendRecord[] | null | undefined;
}
