import type {FastifyInstance} from 'fastify';

import {timeNow} from './clock';
import {accountByEmail, accountById, eventFor, userName, type Data} from './data';
import {sendPush} from './pushes';
import {Refusal} from './refusal';
import {person} from './signin';

interface MemberFields {
  patient_scenario_id?: number;
  email?: string;
}

interface NoticeFields {
  patient_scenario_id?: number;
  target_ids?: number[];
  title?: string;
  body?: string;
  type?: string;
  new_type?: string;
}

/** The team and the owner of an event, and the push messages to the team. */
export function teamRoutes(app: FastifyInstance, data: Data): void {
  app.get<{Querystring: MemberFields}>('/patient/scenario/users', ({account, query}) =>
    [...eventFor(data, account, query.patient_scenario_id).members]
      .map((id) => accountById(data, id))
      .filter((member) => member !== undefined)
      .map((member) => ({...person(data, member), user_name: userName(member)})),
  );

  app.post<{Body: MemberFields | undefined}>('/patient/scenario/user/email', ({account, body}) => {
    const event = eventFor(data, account, body?.patient_scenario_id);
    const added = accountByEmail(data, body?.email);
    if (!added) throw new Refusal(400, 'Unknown email');
    if (event.members.has(added.user_id)) throw new Refusal(400, `Duplicate entry '${added.email}'`);
    event.members.add(added.user_id);
    return {ok: true};
  });

  app.post<{Body: MemberFields | undefined}>('/patient/scenario/user/remove', ({account, body}) => {
    const event = eventFor(data, account, body?.patient_scenario_id);
    const removed = accountByEmail(data, body?.email);
    if (!removed || !event.members.delete(removed.user_id)) throw new Refusal(400, 'Not on the team');
    return {ok: true};
  });

  app.get<{Querystring: MemberFields}>('/patient/scenario/owner', ({account, query}) => {
    const {owner_id, patient_scenario_id} = eventFor(data, account, query.patient_scenario_id);
    return {owner_id, patient_scenario_id};
  });

  /** Answers with the previous owner. */
  app.post<{Body: MemberFields | undefined}>('/patient/scenario/take', ({account, body}) => {
    const event = eventFor(data, account, body?.patient_scenario_id);
    const user_id = event.owner_id;
    event.owner_id = account.user_id;
    event.members.add(account.user_id);
    return {user_id, user_name: userName(accountById(data, user_id)), timestamp: timeNow()};
  });

  app.post<{Body: NoticeFields | undefined}>('/notification/push', ({account, body = {}}) => {
    const {type = 'OTHER', title, body: text, target_ids = []} = body;
    const event = eventFor(data, account, body.patient_scenario_id);
    sendPush(data, account, event, {type, title, body: text}, target_ids);
    return {ok: true};
  });

  app.post<{Body: NoticeFields | undefined}>('/notification/all', ({account, body = {}}) => {
    const {type = 'OTHER', title, body: text} = body;
    const event = eventFor(data, account, body.patient_scenario_id);
    sendPush(data, account, event, {type, title, body: text});
    return {ok: true};
  });

  app.post<{Body: NoticeFields | undefined}>('/notification/silent/all', ({account, body}) => {
    const event = eventFor(data, account, body?.patient_scenario_id);
    sendPush(data, account, event, {type: body?.new_type ?? 'EVENT_CHANGE'});
    return {ok: true};
  });
}
