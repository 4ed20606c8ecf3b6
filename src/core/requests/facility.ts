/** The server's requests for the facility portal: reports, checklists, audit and care-scenario definitions. */
import type {SepsisChecklistRow} from '@/portal/checklists/state';
import type {ScenarioValueReply} from '@/portal/checklists/eventDocument';
import type {CareScenarioDefinition, ListedDefinition} from '@/portal/definition/types';

import {request} from './catalogue';

/** A report as a spreadsheet, in Base64. */
interface Workbook {
  xlsx: string;
}

type Fields = Record<string, unknown>;

/**
 * The query is optional, but it keeps the first place: `onRetrying` comes second, so a caller
 * without a query passes `undefined` before it. No payload is then handed to the queue.
 */
const get = <Data = unknown>(path: string) =>
  request<[query?: Fields], Data>({send: `GET ${path}`, payload: 'whole'});
/**
 * The body goes out as it is given, without fixed fields or local ids to replace. It waits its
 * turn, as no priority is set.
 */
const post = (path: string) => request<[body: Fields]>({send: `POST ${path}`, payload: 'whole'});
/** Asked by somebody who can't sign in yet. */
const postBeforeSignIn = <Args extends unknown[]>(path: string, payload: readonly string[] | 'whole') =>
  request<Args>({send: `POST ${path}`, payload, priority: true});

/**
 * Each entry is a function built once, when the module loads; nothing is queued until it is
 * called. Entries typed with `[]` take `onRetrying` as their first argument, which is why they use
 * `request` directly: through `get`, a callback in that place would be taken for the query.
 * `linkExternalPatient` matches its arguments to the field names by position, so both lists must
 * keep the same order: ('S', 'P', 'E') becomes system 'S', patient_id 'P', external_id 'E'.
 */
export const FacilityApi = {
  sepsisCheckLists: request<[], SepsisChecklistRow[]>({send: 'GET /facility/sepsis/checklists'}),
  scenarioValue: get<ScenarioValueReply>('/facility/scenario/value'),
  setCheckList: post('/facility/sepsis/checklist'),
  bundleEvents: get('/facility/sepsis/bundle/events'),
  outcomes: get('/facility/outcomes'),
  infections: get('/facility/scenario/infections'),
  scenarioCounts: get('/facility/scenario/count'),
  scenarioAuditLogs: post('/admin/scenario/entity/query'),
  getScenarios: request<[], ListedDefinition[]>({send: 'GET /scenarios?all=true'}),
  shareScenario: post('/patient/scenario/share/email'),
  saveScenario: request<[record: CareScenarioDefinition], ListedDefinition>({
    send: 'POST /scenario',
    payload: 'whole',
  }),
  sepsisAnalytics: get('/facility/sepsis/analytics'),
  sepsisReport: get('/facility/sepsis/report'),
  sepsisReportXLSX: get<Workbook>('/facility/sepsis/report/xlsx'),
  codeBlueReportXLSX: get<Workbook>('/facility/codeblue/report/xlsx'),
  strokeReport: get('/facility/stroke/report'),
  strokeReportXLSX: get<Workbook>('/facility/stroke/report/xlsx'),
  passwordToken: postBeforeSignIn<[body: Fields]>('/user/password/token', 'whole'),
  codeblueAnalytics: get('/facility/codeblue/analytics'),
  sepsisAllAnalytics: get('/facility/sepsis/all'),
  strokeAllAnalytics: get('/facility/stroke/all'),
  linkExternalPatient: request<[system: string, patientId: string | number, externalId: string | number]>({
    send: 'PUT /external/patient/link',
    payload: ['system', 'patient_id', 'external_id'],
  }),
  confirmEmail: postBeforeSignIn<[email: string, token: string]>('/user/confirm', ['email', 'token']),
  getDashSyncEvents: get('/facility/codeblue/getdashsyncevents'),
};
