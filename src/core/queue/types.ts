export type Method = 'GET' | 'POST' | 'PUT' | 'DELETE';

export type Problem =
  | 'CLIENT_ERROR'
  | 'SERVER_ERROR'
  | 'TIMEOUT_ERROR'
  | 'CONNECTION_ERROR'
  | 'NETWORK_ERROR'
  | 'CANCEL_ERROR'
  | 'UNKNOWN_ERROR';

/** Told of every retry that is planned: how many so far, why, and the wait in milliseconds. */
export type OnRetrying = (retryCount: number, problem: Problem, delay: number) => void;

/** A question that goes out just before a request, and may answer it: the server has carried it out already, say. */
export interface Precheck extends Pick<QueuedRequest, 'endPoint' | 'method' | 'payload' | 'localValues'> {
  /** The answer to the request itself, as the answer to this question has it. Without one the request goes out. */
  find: (answer: unknown) => Record<string, unknown> | undefined;
  /** Whether it is asked also before the first try. */
  isNeeded: () => boolean;
  /** Runs when the server has answered that it failed. Tells whether the request goes out all the same. */
  isWaived?: () => boolean;
}

/** What a caller hands to the queue. */
export interface QueuedRequest {
  /** Path below the server's base address; may carry a query of its own. */
  endPoint: string;
  method: Method;
  /** Body of a POST or PUT, query parameters of a GET or DELETE. */
  payload?: Record<string, unknown>;
  /**
   * Makes the rest of the payload just before each try, behind the `precheck`. Until then a newer request may have taken
   * its place.
   */
  prepare?: () => Record<string, unknown>;
  /** Payload fields that hold local ids; the server's ids go out in their place. */
  localValues?: readonly string[];
  /** Answer fields that bring new server ids. The request gets a fresh local id under each name at once. */
  waitFor?: readonly string[];
  /** Local ids that the record has already, by the names of `waitFor`. */
  localIds?: Readonly<Record<string, string>>;
  /** Asked before each further try: the one before may have been carried out without an answer. */
  precheck?: Precheck;
  onRetrying?: OnRetrying;
  /**
   * A credential of its own, in place of the signed-in user's token. Whatever the server says to it concerns
   * this request alone: it neither pauses the queue nor changes the token. It goes out while the queue is paused.
   */
  bearer?: string;
  /**
   * Nothing else on the phone would ask for it again: a fault that passes is no answer. The promise waits until the
   * server has decided, and requests of the same kind about the same event wait behind it.
   */
  lasting?: boolean;
  /**
   * Somebody wants to know what becomes of it: if the session has ended, the promise waits for the next sign-in, as the
   * request does. Others are told at once that the session has ended.
   */
  awaitsSignIn?: boolean;
  /**
   * Changes how somebody signs in, which must not happen later and unseen: it goes out within the next moments and one
   * time, or not at all. Given up before that, it has `NOT_SENT` as its data.
   */
  nowOrNever?: boolean;
  /** A sign-in of this user alone. Whoever else has signed in there changes nothing here: `OTHER_USER` is the data. */
  onlyFor?: number;
  /** Asked just before it goes out. One that is outdated is given up, with `OUTDATED` as its data. */
  isOutdated?: () => boolean;
}

/** What may be put into the queue: the functions of the catalogues have done that with what they give. */
export type NewRequest = QueuedRequest & {promise?: never};

/** The outcome of a request. `config` never holds a header or a body. */
export interface RequestResult<Data = unknown> {
  ok: boolean;
  /** Absent when no answer came. */
  status?: number;
  /** Absent on success. */
  problem?: Problem;
  /** Parsed JSON, else the text. */
  data?: Data;
  config?: {url: string; method: Method};
}

/** A request in the queue. `promise` resolves on success and rejects with the result of a failure. */
export type Queued<Data = unknown, LocalIds extends string = never> = QueuedRequest & {
  promise: Promise<RequestResult<Data>>;
  retry?: boolean;
  retryCount?: number;
} & Record<LocalIds, string>;

/** A record's id on this phone and the one that the server gave it. */
export interface KeyMapEntry {
  localID: string;
  serverID: number;
}
