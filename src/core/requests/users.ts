/** The server's requests about the user and the account. */
import type {EmailCheck} from '@/account/registration';
import type {UserInfoResponse} from '@/account/userInfo';
import {AppConfig} from '@/core/config';
import {RequestQueue, type OnRetrying, type Queued} from '@/core/queue';

import {ID, LOCAL, request} from './catalogue';

/** The answer to every kind of sign-in. The queue itself keeps the `Token`. */
export interface LoginResponse {
  /**
   * Spelled with a capital, unlike its neighbours. The type only describes the answer and nothing
   * here renames fields, so the names have to match the JSON exactly.
   */
  Token: string;
  user_id: number;
  first_name: string;
  last_name: string;
  title: string;
  /**
   * From here on most fields are optional: whoever reads them has to cope with `undefined`,
   * whichever sign-in gave the answer.
   */
  email?: string;
  roles?: number[];
  entity_id?: number;
  /**
   * Three cases: true, false, or not told at all. A plain truth test lumps the last two together.
   */
  eula_complete?: boolean;
  /** 0 or less: none is set. */
  pin?: number;
  /** One-time code for the next sign-in by fingerprint or face. */
  nonce?: string;
  emr_connection?: boolean;
  /**
   * The list, its first entry and the date in it can each be missing, so all three need a check
   * before the date is used.
   */
  version_and_expiration?: {expiration_date?: string}[];
  DebriefSections?: unknown[];
  patient_id?: string | number;
}

/**
 * The five fields are filled by position, so `onRetrying` is the sixth argument, and a caller
 * without an event must still pass `undefined` for `localId`. That field is then left out of the
 * payload.
 */
const pushToUsers = request<
  [userIds: number[], title: string, body: string, type: string, localId: string | undefined]
>({
  send: 'POST notification/push',
  payload: ['target_ids', 'title', 'body', 'type', ID],
  ...LOCAL,
  awaitsSignIn: true,
});

/** Who the user is, and what the hospital works with: in the versions that this app can read. */
const USER_INFO = {
  method: 'GET',
  endPoint: '/user',
  payload: {
    sepsis_metadata_version: AppConfig.sepsisMetadataVersion,
    stroke_metadata_version: AppConfig.strokeMetadataVersion,
    heartattack_metadata_version: AppConfig.heartAttackMetadataVersion,
    pals_metadata_version: AppConfig.palsMetadataVersion,
  },
} as const;

/**
 * Arguments are matched to the payload names by position, so a new one must be put at the same
 * place in both lists, and the callback moves one place back. `login` has eleven names, which
 * makes `onRetrying` its twelfth argument. An argument that is `undefined` is dropped, so a fixed
 * value such as `portal: false` stays in force. `fixed: {}` also matters: `agreeEULA` sends an
 * empty object, while `getEntityUsers`, with neither `payload` nor `fixed`, hands over no payload
 * at all. `info` and `infoAgain` share `USER_INFO`, which keeps the versions they ask for the
 * same.
 */
export const UserApi = {
  login: request<
    [
      email: string,
      password: string | undefined,
      fcmToken: string | undefined,
      appVersion: string | undefined,
      platform: string | undefined,
      portal?: boolean,
      pingToken?: string,
      pingAgent?: string,
      cogToken?: string,
      rauToken?: string,
      entityId?: number | string,
    ],
    LoginResponse
  >({
    send: 'POST /token',
    payload: [
      'email',
      'password',
      'fcm_token',
      'app_version',
      'platform',
      'portal',
      'ping_token',
      'ping_agent',
      'cog_token',
      'rau_token',
      'entity_id',
    ],
    fixed: {portal: false},
    priority: true,
  }),
  nonce: request<
    [
      email: string,
      nonce: string,
      fcmToken: string | undefined,
      appVersion: string | undefined,
      platform: string | undefined,
    ],
    LoginResponse
  >({
    send: 'POST /nonce',
    payload: ['email', 'nonce', 'fcm_token', 'app_version', 'platform'],
    priority: true,
  }),
  update: request<[firstName: string, lastName: string, title: string, organization: string]>({
    send: 'PUT /user',
    payload: ['first_name', 'last_name', 'title', 'org'],
    nowOrNever: true,
  }),
  forgotPassword: request<[email: string]>({
    send: 'GET /user/password/token',
    payload: ['email'],
    priority: true,
    nowOrNever: true,
  }),
  /** Asked once, and for 3 seconds: uploads wait behind it. */
  info: request<[], UserInfoResponse>({
    send: `${USER_INFO.method} ${USER_INFO.endPoint}`,
    fixed: USER_INFO.payload,
    retry: false,
  }),
  /** The same beside the queue, for as long as it takes. */
  infoAgain: () => RequestQueue.ask<UserInfoResponse>(USER_INFO),
  updatePassword: request<[oldPassword: string, newPassword: string]>({
    send: 'PUT /user/password',
    payload: ['old_password', 'new_password'],
    nowOrNever: true,
  }),
  agreeEULA: request({send: 'POST /user/eula', fixed: {}}),
  setPin: request<[pin: string | number]>({send: 'POST /user/pin', payload: ['pin'], nowOrNever: true}),
  getEntityUsers: request({send: 'GET /entity/users'}),
  getExternalEntityUsers: request({send: 'GET /external/users'}),
  // Wraps the single id in a list, since the request takes several: user 7 goes out as
  // `target_ids: [7]`. `localId` is passed on even when it is undefined, because otherwise
  // `onRetrying` would slip into its place and be sent as the event's id.
  sendNotificationByUserId: (
    userId: number,
    title: string,
    body: string,
    type: string,
    localId?: string,
    onRetrying?: OnRetrying,
  ): Queued => pushToUsers([userId], title, body, type, localId, onRetrying),
  /** Gives up after 3 seconds: the start of the app waits for it. */
  validateToken: request({send: 'GET token/valid', fixed: {}, retry: false}),
  checkEmail: request<[email: string], EmailCheck>({
    send: 'GET /user/check/email',
    payload: ['email'],
    priority: true,
    nowOrNever: true,
  }),
  register: request<
    [
      firstName: string,
      lastName: string,
      email: string,
      title: string,
      organization: string,
      password: string,
    ]
  >({
    send: 'POST /reg/user',
    payload: ['first_name', 'last_name', 'email', 'title', 'org', 'password'],
    priority: true,
    nowOrNever: true,
  }),
  setPassword: request<[newPassword: string]>({
    send: 'POST /user/set/password',
    payload: ['new_password'],
    nowOrNever: true,
  }),
  disabledPin: request({send: 'GET /user/pin/disable', fixed: {}, lasting: true}),
  sendVerificationEmail: request({send: 'GET /user/confirm', fixed: {}}),
  sendEmrDocument: request<
    [emrPatientId: string | number, stayId: string | undefined, localId: string, content: unknown]
  >({
    send: 'POST /external/clinical/document',
    payload: ['patientid', 'stayid', ID, 'content'],
    fixed: {system: 'athena'},
    ...LOCAL,
    awaitsSignIn: true,
  }),
  sendRedoxPending: request<
    [firstName: string, lastName: string, dateOfBirth: string | undefined, localId: string, content: unknown]
  >({
    send: 'POST /redox/pending',
    payload: ['patient_first_name', 'patient_last_name', 'patient_dob', ID, 'content'],
    ...LOCAL,
  }),
  setPALSprefs: request<[preference: unknown], string[]>({send: 'POST /user/pals', payload: ['pref']}),
};
