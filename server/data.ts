import {randomBytes} from 'node:crypto';

import {startAccounts, startEntities, type Account, type Entity} from './accounts';
import {startDefinitions} from './definitions';
import {Refusal} from './refusal';

/** The uploaded event. The server keeps it as it came and looks at a few fields only. */
export interface StoredScenario {
  patient?: {emr_patient_id?: string | number | null} | null;
  answers?: Record<string, unknown>;
  [field: string]: unknown;
}

export interface StoredEvent {
  patient_scenario_id: number;
  patient_id: number;
  care_scenario_id: number;
  entity_id: number;
  owner_id: number;
  members: Set<number>;
  status: string;
  created_on: string;
  sent_to_emr: boolean;
  redox_sent: number;
  scenario: StoredScenario;
  images: Map<number, Buffer>;
  /** What the hospital's reviewers say about a sepsis. */
  review?: object;
}

/** A push message as a phone receives it. */
export interface PushMessage {
  title?: string;
  body?: string;
  data: {type: string; patient_scenario_id: string};
}

interface SentPush {
  number: number;
  time: string;
  from: number;
  to: number[];
  message: PushMessage;
}

interface SentMail {
  time: string;
  to: string;
  subject: string;
  content: unknown;
}

export interface LoggedRequest {
  number: number;
  time: string;
  method: string;
  path: string;
  query: unknown;
  body: unknown;
  /** 0 when the request named no user. */
  user_id: number;
  /** Of the answer; absent while it is under way and when the connection was dropped. */
  status?: number;
}

interface LoggedSocketMessage {
  number: number;
  time: string;
  /** 0 is the server itself. */
  from: number;
  to: number[];
  message: Record<string, unknown>;
}

export interface Fault {
  method?: string;
  path?: string;
  times: number;
  status?: number;
  body?: unknown;
  /** The request is carried out at once, its answer waits. */
  delayMs?: number;
  /** The same, until the test lets it go. */
  hold?: boolean;
  /** True: closed before anything is done. "answer": carried out, and the answer is lost. */
  drop?: boolean | 'answer';
}

export interface Data {
  tokenKey: Buffer;
  accounts: Account[];
  entities: Entity[];
  events: Map<number, StoredEvent>;
  /** Sign-ins that still count, with their user's id. */
  sessions: Map<number, number>;
  /** One-time codes that a phone keeps for its next biometric sign-in, with the user's id. */
  nonces: Map<string, number>;
  /** Codes of the sign-on page that wait to be exchanged, with the user's id. */
  signOnCodes: Map<string, number>;
  /** Codes of confirmation and password mails, with the address they went to. */
  mailTokens: Map<string, string>;
  scenarioDefinitions: Record<string, unknown>[];
  /** What the hospital's record holds of each patient who was looked at: read again, it has the same times. */
  patientRecords: Map<string, Record<string, unknown>>;
  pushes: SentPush[];
  mails: SentMail[];
  requests: LoggedRequest[];
  socketMessages: LoggedSocketMessage[];
  faults: Fault[];
  /** Each lets an answer go that a fault holds. */
  heldAnswers: (() => void)[];
  /** The last id given, by kind. They start anew with the data, so that tests can name them. */
  lastIds: {event: number; patient: number; user: number; session: number};
}

export function freshData(): Data {
  return {
    tokenKey: randomBytes(32),
    accounts: startAccounts(),
    entities: startEntities(),
    events: new Map(),
    sessions: new Map(),
    nonces: new Map(),
    signOnCodes: new Map(),
    mailTokens: new Map(),
    scenarioDefinitions: startDefinitions(),
    patientRecords: new Map(),
    pushes: [],
    mails: [],
    requests: [],
    socketMessages: [],
    faults: [],
    heldAnswers: [],
    lastIds: {event: 1000, patient: 2000, user: 100, session: 0},
  };
}

export function accountById(data: Data, id: number): Account | undefined {
  return data.accounts.find((account) => account.user_id === id);
}

/** An address as accounts hold it, however it was typed. */
export function plainEmail(typed: unknown): string {
  return String(typed ?? '')
    .trim()
    .toLowerCase();
}

export function accountByEmail(data: Data, email: unknown): Account | undefined {
  const wanted = plainEmail(email);
  return data.accounts.find((account) => account.email === wanted);
}

export function entityOf(data: Data, account: Account): Entity | undefined {
  return data.entities.find((entity) => entity.entity_id === account.entity_id);
}

export function userName(account: Account | undefined): string {
  return account ? `${account.first_name} ${account.last_name} ${account.title}`.trim() : '';
}

/** Whoever hasn't confirmed the e-mail address yet may have made it up, and sees nothing of the hospital. */
export const worksAt = ({verified, entity_id}: Account, hospital: number): boolean =>
  verified && entity_id !== 0 && entity_id === hospital;

export const mayOpen = (account: Account, event: StoredEvent): boolean =>
  event.members.has(account.user_id) || worksAt(account, event.entity_id);

/** The event that a request names, when this person has anything to do with it. */
export function eventFor(data: Data, account: Account, id: unknown): StoredEvent {
  const event = data.events.get(Number(id));
  if (!event || event.status === 'deleted') throw new Refusal(404, 'no such event');
  if (!mayOpen(account, event)) throw new Refusal(403, 'no access to this event');
  return event;
}

export function ownEvent(data: Data, account: Account, id: unknown): StoredEvent {
  const event = eventFor(data, account, id);
  if (event.owner_id !== account.user_id) throw new Refusal(400, 'not the owner');
  return event;
}
