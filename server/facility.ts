import type {FastifyInstance} from 'fastify';

import {initialCB} from '@/protocols/definitions';

import {eventFor, worksAt, type Data, type StoredEvent} from './data';
import {eventRow} from './events';
import {sepsisProtocol} from './protocols/sepsis';
import {strokeProtocol} from './protocols/stroke';
import {isPediatric, ofHospital, reportRoutes} from './reports';

/** Answers that the app doesn't need yet, each in its empty form. */
const emptyAnswers = {
  '/facility/sepsis/bundle/events': [],
  '/facility/outcomes': [],
  '/facility/scenario/infections': [],
  '/facility/scenario/count': [],
  '/debrief/questions': [],
  '/debrief/answers': [],
  '/debrief/document': {},
};

const notReviewed = {
  validation_notes: '',
  validation_outcome_id: 0,
  validation_outcome_changed: false,
  progress_note_updated: false,
  coding_outcome_id: 0,
  coding_outcome_changed: false,
};

/** The questions of an event. Those of the medical record are in the app. */
function stepsOf(event: StoredEvent): readonly unknown[] {
  const kind = event.care_scenario_id;
  if (kind === 1) return sepsisProtocol.steps;
  if (kind === 2) return strokeProtocol.steps;
  if (kind === 3) return initialCB(isPediatric(event)).steps;
  return [];
}

/** The requests of the facility's own pages. */
export function facilityRoutes(app: FastifyInstance, data: Data): void {
  for (const [path, answer] of Object.entries(emptyAnswers)) app.get(path, () => answer);
  for (const path of ['/debrief/answer', '/debrief/comment']) app.post(path, () => ({ok: true}));
  reportRoutes(app, data);

  app.get('/facility/sepsis/checklists', ({account}) =>
    ofHospital(data, account, 1).map(({patient_scenario_id, created_on, review}) => ({
      patient_scenario_id,
      created_on,
      ...notReviewed,
      ...review,
    })),
  );

  app.post<{Body: {patient_scenario_id?: number} | undefined}>(
    '/facility/sepsis/checklist',
    ({account, body}) => {
      eventFor(data, account, body?.patient_scenario_id).review = body;
      return {ok: true};
    },
  );

  app.get<{Querystring: {patient_scenario_id?: string}}>('/facility/scenario/value', ({account, query}) => {
    const event = eventFor(data, account, query.patient_scenario_id);
    const {patient_scenario_id, care_scenario_id: typeId, scenario} = event;
    return {
      transformed: false,
      scenario: {...scenario, patient_scenario_id, typeId},
      meta: {steps: stepsOf(event)},
    };
  });

  app.post('/admin/scenario/entity/query', ({account}) =>
    [...data.events.values()]
      .filter((event) => worksAt(account, event.entity_id))
      .map((event) => eventRow(data, account, event)),
  );

  app.get('/scenarios', () => data.scenarioDefinitions);

  app.post<{Body: Record<string, unknown> | undefined}>('/scenario', ({body = {}}) => {
    const id = Number(body.id) || data.scenarioDefinitions.length + 1;
    const saved = {
      id,
      care_scenario_id: id,
      name: body.name,
      version: body.version,
      scenario: JSON.stringify(body.scenario ?? {}),
    };
    data.scenarioDefinitions = [...data.scenarioDefinitions.filter((one) => one.id !== id), saved];
    return saved;
  });
}
