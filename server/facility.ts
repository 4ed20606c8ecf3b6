import type {FastifyInstance} from 'fastify';

import {eventFor, type Data} from './data';
import {eventRow} from './events';

/** Reports that this server doesn't calculate, with the empty form of each. */
const emptyReports = {
  '/facility/sepsis/checklists': [],
  '/facility/sepsis/bundle/events': [],
  '/facility/outcomes': [],
  '/facility/scenario/infections': [],
  '/facility/scenario/count': [],
  '/facility/sepsis/analytics': [],
  '/facility/sepsis/report': [],
  '/facility/sepsis/report/xlsx': {xlsx: ''},
  '/facility/codeblue/report/xlsx': {xlsx: ''},
  '/facility/stroke/report': [],
  '/facility/stroke/report/xlsx': {xlsx: ''},
  '/facility/codeblue/analytics': {},
  '/facility/sepsis/all': {
    bundle_events: [],
    outcomes: [],
    infection_list: [],
    scenario_totals: [],
    scenario_day_totals: [],
    transfer_screening_compliance: [],
  },
  '/facility/stroke/all': {},
  '/facility/codeblue/getdashsyncevents': [],
  '/debrief/questions': [],
  '/debrief/answers': [],
  '/debrief/document': {},
};

/** What the facility's own pages ask for. */
export function facilityRoutes(app: FastifyInstance, data: Data): void {
  for (const [path, answer] of Object.entries(emptyReports)) app.get(path, () => answer);
  for (const path of ['/facility/sepsis/checklist', '/debrief/answer', '/debrief/comment']) {
    app.post(path, () => ({ok: true}));
  }

  app.get<{Querystring: {patient_scenario_id?: string}}>('/facility/scenario/value', ({account, query}) => ({
    transformed: false,
    scenario: eventFor(data, account, query.patient_scenario_id).scenario,
    meta: {steps: []},
  }));

  app.post('/admin/scenario/entity/query', ({account}) =>
    [...data.events.values()]
      .filter((event) => event.entity_id === account.entity_id)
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
