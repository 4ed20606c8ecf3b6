import type {FastifyInstance} from 'fastify';

import {eventFor, type Data} from './data';
import {Refusal} from './refusal';

const HOUR = 3_600_000;
const hoursAgo = (hours: number) => new Date(Date.now() - hours * HOUR).toISOString().replace(/\.\d+Z$/, 'Z');

interface EmrPatient {
  patient_id: string;
  firstname: string;
  lastname: string;
  dob: string;
  sex: string;
  room: string;
  /** Kilograms, of a child. */
  pals_weight?: number;
}

const patients: readonly EmrPatient[] = [
  {patient_id: '70001', firstname: 'Ida', lastname: 'Berg', dob: '1951-04-12', sex: 'F', room: '214'},
  {patient_id: '70002', firstname: 'Omar', lastname: 'Diaz', dob: '1968-11-30', sex: 'M', room: 'ICU 3'},
  {
    patient_id: '70003',
    firstname: 'Lily',
    lastname: 'Cole',
    dob: '2021-06-02',
    sex: 'F',
    room: 'PEDS 7',
    pals_weight: 14.2,
  },
];

function searchHit({patient_id, firstname, lastname, dob, sex, room}: EmrPatient): Record<string, unknown> {
  return {
    patient_id,
    firstname,
    lastname,
    dob,
    sex,
    stay_id: `S${patient_id}`,
    visit_id: `V${patient_id}`,
    emr_id: `E${patient_id}`,
    admitdate: hoursAgo(20),
    external_ids: [{id: `MRN${patient_id}`}],
    locations: [{roomname: room}],
  };
}

/** Two sets of vitals, the newer one with signs of sepsis; labs and an antibiotic to match. */
function fullRecord(patient: EmrPatient): Record<string, unknown> {
  const vitals = [
    {read_at: hoursAgo(4), readings: {1: '98.4', 2: '84', 4: '16', 5: '124/78'}},
    {read_at: hoursAgo(1), readings: {1: '102.3', 2: '118', 4: '26', 5: '86/50'}},
  ];
  const result = (LabID: number, InternalAnalyteID: number, Value: string) => ({
    LabID,
    InternalAnalyteID,
    Value,
    LabDate: hoursAgo(1),
  });
  return {
    ...searchHit(patient),
    pals_weight: patient.pals_weight,
    vitals: vitals.flatMap(({read_at, readings}) =>
      Object.entries(readings).map(([type, reading]) => ({vitals_type_id: Number(type), reading, read_at})),
    ),
    labs: [
      result(1, 9, '15.2'),
      result(2, 6, '2.8'),
      result(3, 4, '1.1'),
      {LabID: 4, InternalTypeID: 7, Value: '', LabDate: hoursAgo(1)},
    ],
    iv_med_orders: [
      {
        InternalTypeID: 9,
        created_date: hoursAgo(1),
        start_date: hoursAgo(1),
        administered: false,
        administered_on: '0001-01-01T00:00:00Z',
      },
    ],
  };
}

interface DocumentFields {
  patient_scenario_id?: number;
}

/** The hospital's electronic record, as far as the app reads it and sends documents to it. */
export function emrRoutes(app: FastifyInstance, data: Data): void {
  app.get('/external/patient/list', ({account}) => (account.emr ? patients.map(searchHit) : []));

  app.get<{Querystring: {query?: string}}>('/external/search', ({account, query}) => {
    const wanted = (query.query ?? '').trim().toLowerCase();
    const found = patients.filter((patient) =>
      Object.values(patient).join(' ').toLowerCase().includes(wanted),
    );
    return account.emr ? found.map(searchHit) : [];
  });

  app.get<{Querystring: {patient_id?: string}}>('/external/patient', ({account, query}) => {
    const patient = patients.find((one) => one.patient_id === query.patient_id);
    if (!account.emr || !patient) throw new Refusal(404, 'no such patient');
    return fullRecord(patient);
  });

  app.put('/external/patient/link', () => ({ok: true}));

  app.post<{Body: DocumentFields | undefined}>('/external/clinical/document', ({account, body}) => {
    eventFor(data, account, body?.patient_scenario_id).sent_to_emr = true;
    return {ok: true};
  });

  app.post<{Body: DocumentFields | undefined}>('/redox/pending', ({account, body}) => {
    eventFor(data, account, body?.patient_scenario_id).redox_sent = 1;
    return {ok: true};
  });
}
