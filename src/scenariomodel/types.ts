import type {KnownAnswers} from './answerForms';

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
  user: AnswerUser;
  time: string;
}

/** Answers by question id as text, outcomes and notes by their key. A cleared answer stays as null. */
export interface ScenarioAnswers extends KnownAnswers {
  [key: string]: any;
}

/** The event's flags by key; `vitals` holds the EMR readings chosen for questions. */
export type ScenarioCustom = Record<string, any>;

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

export interface QuestionOption {
  id?: number;
  text?: string;
  [field: string]: any;
}

/**
 * A question of a protocol. Protocols also come from the server, so any `type` text may arrive, and the
 * fields that belong to single types are read by those types.
 */
export interface QuestionDefinition {
  id: number;
  name: string;
  type: string;
  text?: string;
  options?: readonly any[];
  /** Groups of the interventions tree; the two access questions name theirs as a text. */
  groups?: readonly string[] | string;
  [field: string]: any;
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
