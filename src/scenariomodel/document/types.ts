import type {AnswerUser} from '../types';

export interface EntryComment {
  text?: string;
  time?: string;
  user?: AnswerUser;
  [field: string]: unknown;
}

/** Who struck a row out, and when. */
export interface DeletedEntryMark {
  time?: string;
  user?: AnswerUser;
  /** The entry that it was set on, by `entryName`: something else may stand under the same id later. */
  entry?: string;
  /** The row of an entry that another one has replaced since: no answer holds it any more. */
  row?: Pick<DocumentEntry, 'question_id' | 'text' | 'answer' | 'time' | 'user'>;
}

/** One row of the event's document. It travels to the server as JSON, so the names are a wire format. */
export interface DocumentEntry {
  /** Comments and deletion marks of the row are kept under this id. */
  id?: number | string;
  question_id?: number | string;
  index?: number | string;
  text?: string;
  description?: string;
  time?: string;
  user?: AnswerUser;
  answer?: any;
  warning?: string | null;
  vital?: string | null;
  deleted?: DeletedEntryMark | null;
  /** Another entry was made in its place after it was struck out. */
  replaced?: boolean;
  topDeleted?: boolean;
  comments?: EntryComment[] | null;
  photo?: boolean;
  notes?: boolean;
  summaries?: boolean;
  type?: string;
  edited?: unknown;
  key?: string;
  option_id?: number;
  image_number?: number;
  image_deleted?: boolean;
  source_user_name?: string;
  target_user_name?: string;
}

export interface DocumentSection {
  text: string;
  key: string;
  data: DocumentEntry[];
  stepIndex?: number;
  /** When a section of a code begins; the others have none. */
  startTime?: string;
}
