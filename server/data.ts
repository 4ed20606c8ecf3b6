import {randomBytes} from 'node:crypto';

import {startAccounts, startEntities, type Account, type Entity} from './accounts';
import {startDefinitions} from './definitions';
import {Refusal} from './refusal';

/** The uploaded event. The server stores it unchanged, and reads only a few fields. */
export interface StoredScenario {
  patient?: {emr_patient_id?: string | number | null} | null;
  answers?: Record<string, unknown>;
  document?: Record<string, unknown>[];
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
  /** What the hospital's reviewers have written about a sepsis. */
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
  /** 0 if the request named no user. */
  user_id: number;
  /** The status of the answer. It is missing while the request is under way, or if the connection was dropped. */
  status?: number;
}

interface LoggedSocketMessage {
  number: number;
  time: string;
  /** 0 means the server itself. */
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
  /** Carries out the request at once, but delays the answer. */
  delayMs?: number;
  /** The same, but delays it until the test releases it. */
  hold?: boolean;
  /** True closes the connection before anything is done. "answer" carries out the request, and loses the answer. */
  drop?: boolean | 'answer';
}

export interface Data {
  tokenKey: Buffer;
  accounts: Account[];
  entities: Entity[];
  events: Map<number, StoredEvent>;
  /** Valid sessions, with their user's id. */
  sessions: Map<number, number>;
  /** One-time codes for the next biometric sign-in, with the user's id. */
  nonces: Map<string, number>;
  /** One-time codes from the sign-on page, with the user's id. */
  signOnCodes: Map<string, number>;
  /** Whom the hospital's own page remembers in a browser, by a cookie. */
  signOnCookies: Map<string, number>;
  /** Codes from mails that confirm an address or reset a password, with the address. */
  mailTokens: Map<string, string>;
  scenarioDefinitions: Record<string, unknown>[];
  /** The record of each patient that was read. Reading it again gives the same times. */
  patientRecords: Map<string, Record<string, unknown>>;
  pushes: SentPush[];
  mails: SentMail[];
  requests: LoggedRequest[];
  socketMessages: LoggedSocketMessage[];
  faults: Fault[];
  /** Functions that release the answers held back by faults. */
  heldAnswers: (() => void)[];
  /** The last id of each kind. They restart with the data, so tests know the ids. */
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
    signOnCookies: new Map(),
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

/** Gives an address as accounts store it, however it was typed. */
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

/**
 * Whether the account works at this hospital. Before the e-mail address is confirmed it may be made up, so the account
 * sees nothing of the hospital.
 */
export const worksAt = ({verified, entity_id}: Account, hospital: number): boolean =>
  verified && entity_id !== 0 && entity_id === hospital;

export const mayOpen = (account: Account, event: StoredEvent): boolean =>
  event.members.has(account.user_id) || worksAt(account, event.entity_id);

/** The event that a request names, if this account may see it. */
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
