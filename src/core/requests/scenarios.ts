/** The server's requests about events. A `localId` is the event's id on this phone, a `serverId` the server's. */
import {logEventToDeviceLog} from '@/core/deviceLog';
import {recordsOf} from '@/core/fromOutside';
import {RequestQueue, type Precheck, type Queued} from '@/core/queue';
import type {EmrPatient} from '@/scenariomodel/emr/types';

import {ID, LOCAL, request} from './catalogue';

const ALL_STATUSES = ['active', 'complete', 'inactive', 'archive'];
const CLOSED_STATUSES = ['complete', 'inactive', 'archive'];
const QUERY = 'POST /patient/scenario/query';

/** Changes an event beside its uploads: asked for until the server has decided. */
const DECISIVE = {...LOCAL, lasting: true};

const query = (statuses: readonly string[], more: Record<string, unknown> = {}) => ({
  statuses,
  show_outcomes: true,
  use_json: true,
  ...more,
});

/**
 * Asks the server for the event just before a request about it. `isDone` takes in the answer, and tells whether the
 * request needn't go out any more.
 */
export const lookFirst = (
  localId: string,
  isDone: (event: unknown) => boolean,
  isNeeded = () => true,
): Precheck => ({
  method: 'GET',
  endPoint: '/patient/scenario/value/extended',
  payload: {[ID]: localId},
  ...LOCAL,
  find: (event) => (isDone(event) ? {} : undefined),
  isNeeded,
});

/** The answer to every query: the events as the server keeps them. */
export interface ScenarioQueryAnswer {
  new_scenarios?: Record<string, unknown>[];
}

/** What the server says about the previous owner. It may know nothing. */
export interface PreviousOwner {
  user_id?: number;
  user_name?: string;
  timestamp?: string;
}

export const ScenarioApi = {
  remove: request<[localId: string, questionId: number | string]>({
    send: 'DELETE /patient/scenario/entry',
    payload: [ID, 'scenario_question_id'],
    ...DECISIVE,
  }),
  /**
   * The event keeps its local id, also when its creation was given up and is asked for once more. `isIt` finds it in the
   * lists, where the server has made it without an answer.
   */
  create: (
    localId: string,
    prepare: () => {
      care_scenario_id: number;
      initials: string;
      room: string;
      facility: string;
      patient: Record<string, unknown> | null | undefined;
      scenario: Record<string, unknown>;
    },
    isIt: (event: unknown) => boolean,
    isRepeated: boolean,
  ): Queued<{patient_id: number; patient_scenario_id: number}> =>
    RequestQueue.add({
      method: 'POST',
      endPoint: '/patient/scenario',
      prepare,
      waitFor: ['patient_id', ID],
      localIds: {[ID]: localId},
      precheck: {
        method: 'POST',
        endPoint: '/patient/scenario/query',
        payload: query(['active']),
        find: (answer) =>
          recordsOf<Record<string, unknown>>((answer as ScenarioQueryAnswer | undefined)?.new_scenarios).find(
            isIt,
          ),
        isNeeded: () => isRepeated,
      },
    }),
  email: request<[share: Record<string, unknown>]>({
    send: 'POST /patient/scenario/share/email',
    payload: 'whole',
    ...LOCAL,
    awaitsSignIn: true,
  }),
  emailNoLocalId: request<[share: Record<string, unknown>]>({
    send: 'POST /patient/scenario/share/email',
    payload: 'whole',
  }),
  feedback: request<[message: string]>({send: 'POST /user/feedback', payload: ['message']}),
  setStatus: request<[localId: string, status: 'active' | 'complete' | 'deleted']>({
    send: 'PUT /patient/scenario/status',
    payload: [ID, 'status'],
    ...DECISIVE,
  }),
  getUserActiveScenarios: request<[], ScenarioQueryAnswer>({send: QUERY, fixed: query(['active'])}),
  getActiveEntityScenarios: request<[], ScenarioQueryAnswer>({
    send: QUERY,
    fixed: query(['active'], {with_entity: true}),
  }),
  getEmrPatientEntityScenarios: request<
    [startDate: string, emrPatientId: string | number],
    ScenarioQueryAnswer
  >({
    send: QUERY,
    payload: ['start_date', 'emr_patient_id'],
    fixed: query(ALL_STATUSES, {with_entity: true}),
    waitFor: [ID],
  }),
  getActiveEmrPatientEntityScenarios: request<[emrPatientId: string | number], ScenarioQueryAnswer>({
    send: QUERY,
    payload: ['emr_patient_id'],
    fixed: query(['active'], {with_entity: true}),
    waitFor: [ID],
  }),
  getEmrPatientEntityLastestScenario: request<
    [emrPatientId: string | number, careTypeId: number],
    ScenarioQueryAnswer
  >({
    send: QUERY,
    payload: ['emr_patient_id', 'care_scenario_id'],
    fixed: query(['active'], {with_entity: true, max: 1, sort_by_date: true}),
  }),
  getUserCompletedScenarios: request<[startDate: string], ScenarioQueryAnswer>({
    send: QUERY,
    payload: ['start_date'],
    fixed: query(CLOSED_STATUSES),
  }),
  getEntityCompletedScenarios: request<[startDate: string], ScenarioQueryAnswer>({
    send: QUERY,
    payload: ['start_date'],
    fixed: query(CLOSED_STATUSES, {with_entity: true}),
  }),
  update: (localId: string, precheck: Precheck, prepare: () => Record<string, unknown>): Queued =>
    RequestQueue.add({
      method: 'PUT',
      endPoint: '/patient/scenario/patient',
      payload: {[ID]: localId},
      ...DECISIVE,
      precheck,
      prepare,
    }),
  getScenarioUsers: request<[localId: string]>({
    send: 'GET /patient/scenario/users',
    payload: [ID],
    ...LOCAL,
  }),
  addUserToScenario: request<[localId: string, email: string]>({
    send: 'POST /patient/scenario/user/email',
    payload: [ID, 'email'],
    ...LOCAL,
    awaitsSignIn: true,
  }),
  addUserToScenarioServerId: request<[serverId: number, email: string]>({
    send: 'POST /patient/scenario/user/email',
    payload: [ID, 'email'],
  }),
  removeUserFromScenario: request<[localId: string, email: string]>({
    send: 'POST /patient/scenario/user/remove',
    payload: [ID, 'email'],
    ...LOCAL,
    awaitsSignIn: true,
  }),
  /** Before a late request the server is asked for the event: `isKept` tells whether its owner keeps it. */
  takeOwnership: (
    localId: string,
    isKept: (event: unknown) => boolean,
    isLate: () => boolean,
  ): Queued<PreviousOwner | null> =>
    RequestQueue.add({
      method: 'POST',
      endPoint: '/patient/scenario/take',
      payload: {[ID]: localId},
      ...DECISIVE,
      precheck: lookFirst(localId, isKept, isLate),
    }),
  notifyAllScenarioUsers: request<[title: string, body: string, type: string, localId: string]>({
    send: 'POST notification/all',
    payload: ['title', 'body', 'type', ID],
    ...LOCAL,
  }),
  silentNotifyAllScenarioUsers: request<[newType: string, localId: string]>({
    send: 'POST notification/silent/all',
    payload: ['new_type', ID],
    ...LOCAL,
  }),
  getOwnerId: request<[localId: string], {owner_id: number; patient_scenario_id: number}>({
    send: 'GET patient/scenario/owner',
    payload: [ID],
    ...LOCAL,
  }),
  /** Sends the whole event. A newer one takes the place of every older one that still waits. */
  scenarioUpdate: (localId: string, precheck: Precheck, record: () => Record<string, unknown>): Queued =>
    RequestQueue.add({
      method: 'PUT',
      endPoint: '/patient/scenario/value',
      payload: {[ID]: localId},
      ...LOCAL,
      precheck,
      prepare() {
        const whole = record();
        void logEventToDeviceLog(whole);
        return whole;
      },
    }),
  getScenario: request<[serverId: number]>({
    send: 'GET /patient/scenario/value/extended',
    payload: [ID],
  }),
  /** The same, asked until the server has answered. */
  awaitScenario: request<[serverId: number]>({
    send: 'GET /patient/scenario/value/extended',
    payload: [ID],
    lasting: true,
  }),
  saveDocumentImage: request<[localId: string, image: string, imageNumber?: number, fileType?: string]>({
    send: 'POST patient/scenario/image',
    payload: [ID, 'image', 'image_number', 'file_type'],
    fixed: {image_number: 0, file_type: 'jpg'},
    ...LOCAL,
  }),
  getEmrPatient: request<[emrPatientId: string | number], EmrPatient>({
    send: 'GET external/patient',
    payload: ['patient_id'],
  }),
  scenarioUpdateAnalytics: request<[record: {patient_scenario_id: number; document: readonly unknown[]}]>({
    send: 'PUT /patient/scenario/value/analytics',
    payload: 'whole',
  }),
};
