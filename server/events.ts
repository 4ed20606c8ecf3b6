import type {FastifyInstance} from 'fastify';

import type {Account} from './accounts';
import {timeNow} from './clock';
import {
  accountById,
  eventFor,
  mayOpen,
  ownEvent,
  type Data,
  type StoredEvent,
  type StoredScenario,
} from './data';
import {sendPush} from './pushes';
import {Refusal} from './refusal';

interface EventId {
  patient_scenario_id?: number | string;
}

interface EventQuery {
  statuses?: string[];
  with_entity?: boolean;
  start_date?: string;
  emr_patient_id?: string | number;
  care_scenario_id?: number;
  sort_by_date?: boolean;
  max?: number;
}

interface ImageFields extends EventId {
  image?: string;
  image_number?: number | string;
}

/** An event as one person gets it, in a list or alone. */
export function eventRow(data: Data, account: Account, event: StoredEvent): Record<string, unknown> {
  const owner = accountById(data, event.owner_id);
  const {patient_scenario_id, patient_id, care_scenario_id, status, owner_id, created_on} = event;
  return {
    patient_scenario_id,
    patient_id,
    care_scenario_id,
    status,
    owner_id,
    owner_first_name: owner?.first_name,
    owner_last_name: owner?.last_name,
    owner_credentials: owner?.title,
    created_on,
    user_has_access: event.members.has(account.user_id),
    sent_to_emr: event.sent_to_emr,
    redox_sent: event.redox_sent,
    scenario: event.scenario,
  };
}

function findEvents(data: Data, account: Account, query: EventQuery): StoredEvent[] {
  const {statuses = ['active'], start_date = '', emr_patient_id, care_scenario_id} = query;
  const found = [...data.events.values()].filter(
    (event) =>
      statuses.includes(event.status) &&
      (query.with_entity ? mayOpen(account, event) : event.members.has(account.user_id)) &&
      event.created_on >= start_date &&
      (emr_patient_id === undefined ||
        String(event.scenario.patient?.emr_patient_id) === String(emr_patient_id)) &&
      (care_scenario_id === undefined || event.care_scenario_id === care_scenario_id),
  );
  if (query.sort_by_date) found.reverse(); // ids and dates increase together
  return found.slice(0, query.max);
}

const UTC_TIME = /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d(\.\d+)?Z$/;
const TEAM_DONE = 1013;

/** Whether a row of a document has the form that the hospital's figures read. Their own rows, 800 to 806, have no step. */
function isRow({time, outcome_id, user_id, question_id, step, userdata}: Record<string, unknown>): boolean {
  const isFigure = Number(question_id) >= 800 && Number(question_id) <= 806;
  const numbers = outcome_id === undefined ? [question_id, isFigure ? 0 : step] : [outcome_id, user_id];
  return (
    UTC_TIME.test(String(time)) &&
    numbers.every(Number.isInteger) &&
    (question_id !== TEAM_DONE || /[AP]M $/.test(String(userdata)))
  );
}

export function eventRoutes(app: FastifyInstance, data: Data): void {
  app.post<{Body: (StoredScenario & {care_scenario_id?: number; scenario?: StoredScenario}) | undefined}>(
    '/patient/scenario',
    ({account, body}) => {
      const {care_scenario_id, initials, room, facility, patient, scenario} = body ?? {};
      if (!Number.isInteger(care_scenario_id) || !scenario) throw new Refusal(400, 'Not an event');
      const event: StoredEvent = {
        patient_scenario_id: ++data.lastIds.event,
        patient_id: ++data.lastIds.patient,
        care_scenario_id: care_scenario_id!,
        entity_id: account.entity_id,
        owner_id: account.user_id,
        members: new Set([account.user_id]),
        status: 'active',
        created_on: timeNow(),
        sent_to_emr: false,
        redox_sent: 0,
        scenario: {...scenario, initials, room, facility, patient},
        images: new Map(),
      };
      data.events.set(event.patient_scenario_id, event);
      return {patient_id: event.patient_id, patient_scenario_id: event.patient_scenario_id};
    },
  );

  app.post<{Body: EventQuery | undefined}>('/patient/scenario/query', ({account, body = {}}) => ({
    new_scenarios: findEvents(data, account, body).map((event) => eventRow(data, account, event)),
  }));

  app.get<{Querystring: EventId}>('/patient/scenario/value/extended', ({account, query}) =>
    eventRow(data, account, eventFor(data, account, query.patient_scenario_id)),
  );

  app.put<{Body: (StoredScenario & EventId) | undefined}>('/patient/scenario/value', ({account, body}) => {
    const event = ownEvent(data, account, body?.patient_scenario_id);
    const wrong = body!.document?.find((row) => !isRow(row));
    if (wrong) throw new Refusal(400, `Not a row: ${JSON.stringify(wrong)}`);
    event.scenario = body!;
    return {ok: true};
  });

  app.put<{Body: (EventId & Pick<StoredScenario, 'document'>) | undefined}>(
    '/patient/scenario/value/analytics',
    ({account, body}) => {
      const event = eventFor(data, account, body?.patient_scenario_id);
      event.scenario = {...event.scenario, document: body?.document};
      return {ok: true};
    },
  );

  app.put<{Body: (StoredScenario & EventId) | undefined}>('/patient/scenario/patient', ({account, body}) => {
    const event = ownEvent(data, account, body?.patient_scenario_id);
    const {initials, room, facility, patient} = body!;
    event.scenario = {...event.scenario, initials, room, facility, patient};
    return {ok: true};
  });

  app.put<{Body: (EventId & {status?: string}) | undefined}>(
    '/patient/scenario/status',
    ({account, body}) => {
      const status = body?.status ?? '';
      if (!['active', 'complete', 'deleted'].includes(status)) throw new Refusal(400, 'Unknown status');
      // A finished event has no active owner, so everybody who can see it may resume it.
      const find = status === 'active' ? eventFor : ownEvent;
      const event = find(data, account, body?.patient_scenario_id);
      event.status = status;
      if (status === 'deleted') {
        sendPush(data, account, event, {
          type: 'EVENT_DELETE',
          title: 'Event Removed',
          body: 'An event of your team was entered in error and has been removed.',
        });
      }
      return {ok: true};
    },
  );

  app.delete<{Querystring: EventId & {scenario_question_id?: string}}>(
    '/patient/scenario/entry',
    ({account, query}) => {
      const event = ownEvent(data, account, query.patient_scenario_id);
      const {[query.scenario_question_id ?? '']: _removed, ...answers} = event.scenario.answers ?? {};
      event.scenario = {...event.scenario, answers};
      return {ok: true};
    },
  );

  app.post<{Body: ImageFields | undefined}>('/patient/scenario/image', ({account, body}) => {
    const event = ownEvent(data, account, body?.patient_scenario_id);
    if (!body?.image) throw new Refusal(400, 'No image');
    event.images.set(Number(body.image_number ?? 0), Buffer.from(body.image, 'base64'));
    return {ok: true};
  });

  app.get<{Querystring: ImageFields}>('/patient/scenario/image', ({account, query}, reply) => {
    const event = eventFor(data, account, query.patient_scenario_id);
    const image = event.images.get(Number(query.image_number ?? 0));
    if (!image) throw new Refusal(404, 'no such image');
    return reply.type(image[0] === 0x89 ? 'image/png' : 'image/jpeg').send(image);
  });

  app.post<{Body: (EventId & {to_email?: string; subject?: string; content?: unknown}) | undefined}>(
    '/patient/scenario/share/email',
    ({account, body}) => {
      eventFor(data, account, body?.patient_scenario_id);
      const to = body?.to_email?.trim() ?? '';
      if (!to.includes('@')) throw new Refusal(400, 'Not a valid email');
      data.mails.push({time: timeNow(), to, subject: body?.subject ?? '', content: body?.content});
      return {ok: true};
    },
  );
}
