import type {FastifyInstance} from 'fastify';

import type {Account} from './accounts';
import {now} from './clock';
import {worksAt, type Data, type StoredEvent} from './data';

/** The query of a report, as the address contains it. */
interface ReportQuery {
  /** Days in the phone's time zone. Both are included. */
  start?: string;
  end?: string;
  /** Minutes from the phone's time to UTC. */
  tzoffset?: string;
  eightHour?: string;
  twentyFourHour?: string;
  /** "Adult" or "Pediatric". If it is missing, both count. */
  cbfilter?: string;
}

const SEPSIS = 1;
const STROKE = 2;
const CODE_BLUE = 3;

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

function span({start, end, tzoffset = '0', eightHour, twentyFourHour}: ReportQuery): [number, number] {
  if (eightHour === 'true') return [now() - 8 * HOUR, now()];
  if (twentyFourHour === 'true') return [now() - 24 * HOUR, now()];
  const midnight = (day = '') => Date.parse(`${day}T00:00:00Z`) + Number(tzoffset) * MINUTE;
  return [midnight(start), midnight(end) + 24 * HOUR];
}

/** The hospital's events of one kind of care, in the time that the query names. */
function reported(data: Data, account: Account, kind: number, query: ReportQuery): StoredEvent[] {
  const [from, to] = span(query);
  return ofHospital(data, account, kind).filter((event) => {
    const time = Date.parse(event.created_on);
    const patient = isPediatric(event) ? 'Pediatric' : 'Adult';
    return time >= from && time <= to && (!query.cbfilter || query.cbfilter === patient);
  });
}

export const ofHospital = (data: Data, account: Account, kind: number): StoredEvent[] =>
  [...data.events.values()].filter(
    ({entity_id, care_scenario_id, status}) =>
      worksAt(account, entity_id) && care_scenario_id === kind && status !== 'deleted',
  );

/** Whether the first question of a code was answered with a child. */
export const isPediatric = ({scenario: {answers}}: StoredEvent): boolean =>
  (answers?.['1001'] as {answer?: unknown} | undefined)?.answer === true;

const row = ({patient_scenario_id, created_on, status, scenario}: StoredEvent) => ({
  patient_scenario_id,
  created_on,
  status,
  room: scenario.room,
  facility: scenario.facility,
});

const countBy = (events: StoredEvent[], name: string, of: (event: StoredEvent) => string) =>
  [...new Set(events.map(of))].map((value) => ({
    [name]: value,
    total: events.filter((event) => of(event) === value).length,
  }));

const outcomesOf = ({patient_scenario_id, scenario: {answers = {}}}: StoredEvent) =>
  Object.entries(answers)
    .filter(([name, outcome]) => name.endsWith('Outcome') && outcome)
    .map(([name, outcome]) => ({patient_scenario_id, name, ...(outcome as object)}));

const sepsisFigures = (events: StoredEvent[]) => ({
  bundle_events: events.map(row),
  outcomes: events.flatMap(outcomesOf),
  infection_list: [],
  scenario_totals: countBy(events, 'status', ({status}) => status),
  scenario_day_totals: countBy(events, 'day', ({created_on}) => created_on.slice(0, 10)),
  transfer_screening_compliance: [],
});

const rows = (events: StoredEvent[]) => events.map(row);

/** Makes a table. It isn't a real workbook, but only the rows as text, because the app saves none. */
const sheet = (events: StoredEvent[]) => ({
  xlsx: Buffer.from(events.map((event) => Object.values(row(event)).join('\t')).join('\n')).toString(
    'base64',
  ),
});

const REPORTS: [path: string, kind: number, answer: (events: StoredEvent[]) => unknown][] = [
  ['/facility/sepsis/all', SEPSIS, sepsisFigures],
  ['/facility/sepsis/analytics', SEPSIS, rows],
  ['/facility/sepsis/report', SEPSIS, rows],
  ['/facility/sepsis/report/xlsx', SEPSIS, sheet],
  ['/facility/stroke/all', STROKE, (events) => ({events: rows(events)})],
  ['/facility/stroke/report', STROKE, rows],
  ['/facility/stroke/report/xlsx', STROKE, sheet],
  ['/facility/codeblue/analytics', CODE_BLUE, (events) => ({events: rows(events), rythms: []})],
  ['/facility/codeblue/report/xlsx', CODE_BLUE, sheet],
];

export function reportRoutes(app: FastifyInstance, data: Data): void {
  for (const [path, kind, answerOf] of REPORTS) {
    app.get<{Querystring: ReportQuery}>(path, ({account, query}) =>
      answerOf(reported(data, account, kind, query)),
    );
  }

  // Gives finished codes without the rows for the figures. A phone makes these.
  app.get('/facility/codeblue/getdashsyncevents', ({account}) =>
    ofHospital(data, account, CODE_BLUE)
      .filter(({status, scenario}) => status === 'complete' && !scenario.document)
      .map(({patient_scenario_id, care_scenario_id, scenario}) =>
        JSON.stringify({...scenario, patient_scenario_id, typeId: care_scenario_id}),
      ),
  );
}
