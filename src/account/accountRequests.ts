/** The server's requests about a session, and about the review of an event after it. */
import {withLog} from '@/core/logger';
import {RequestQueue, type Queued} from '@/core/queue';
import {request} from '@/core/requests/catalogue';
import type {LoginResponse} from '@/core/requests/users';
import {dispatch} from '@/core/runtime';
import {post} from '@/scenariomodel/outbox';

const ID = {localValues: ['patient_scenario_id']};
type Fields = Record<string, any>;

export const AuthApi = {
  /** Signs in with the code that a hospital's own page has given. */
  exchangePageCode: request<
    [email: string | undefined, code: string, entityId: number | string],
    LoginResponse
  >({
    send: 'POST /token',
    payload: ['email', 'cog_token', 'entity_id'],
    fixed: {password: null, portal: true, ping_token: null, ping_agent: null, rau_token: null},
    priority: true,
  }),
  logoutToken: (bearer: string): Queued =>
    RequestQueue.resume({method: 'POST', endPoint: '/logout', payload: {}, bearer}),
  refresh: request<[], {Token: string}>({send: 'POST /refresh', fixed: {}}),
  setFCM: request<[fcmToken: string, platform: string]>({
    send: 'POST /user/fcm',
    payload: ['fcm_token', 'platform'],
    lasting: true,
  }),
};

export const DebriefApi = {
  getDebriefQuestions: request({send: 'GET /debrief/questions', fixed: {}}),
  saveDebriefAnswer: request<[answer: Fields]>({send: 'POST /debrief/answer', payload: 'whole', ...ID}),
  getDebriefQuestionAnswers: request<[query: Fields]>({
    send: 'GET /debrief/answers',
    payload: 'whole',
    ...ID,
  }),
  saveDebriefComment: request<[comment: Fields]>({send: 'POST /debrief/comment', payload: 'whole', ...ID}),
  getDebriefDocument: request<[query: Fields]>({send: 'GET /debrief/document', payload: 'whole', ...ID}),
};

/** Reaches the support team with the log, also when nobody can sign in. */
export function askForHelp(email: string, message: string): void {
  void dispatch(post({is: 'help'}, withLog(`User email: ${email}<br>\r\n${message}`)));
}
