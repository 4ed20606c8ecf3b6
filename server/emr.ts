import type {FastifyInstance} from 'fastify';

import {isoTime, now} from './clock';
import {eventFor, type Data} from './data';
import {Refusal} from './refusal';

const HOUR = 3_600_000;
const hoursAgo = (hours: number) => isoTime(now() - hours * HOUR);

/** Readings that were taken together: temperature (F), heart rate, respiration rate and blood pressure. */
type VitalsRow = [hoursAgo: number, temp: string, pulse: string, breaths: string, pressure: string];

interface EmrPatient {
  patient_id: string;
  firstname: string;
  lastname: string;
  dob: string;
  sex: string;
  room: string;
  kilograms: number;
  isChild?: boolean;
  /** The patient is known, but not in the hospital now. */
  hasNoStay?: boolean;
  vitals: VitalsRow[];
  /** Results, each with its analyte and its age in hours. */
  results?: [analyte: number, value: string, hoursAgo: number][];
  /** Laboratory orders without a result. */
  ordered?: [type: number, hoursAgo: number][];
  medications?: [type: number, orderedHoursAgo: number, givenHoursAgo?: number][];
}

// The hospital's numbers for what is measured, ordered and given.
const BILIRUBIN = 1;
const CREATININE = 4;
const INR = 5;
const LACTATE = 6;
const PLATELETS = 7;
const WHITE_COUNT = 9;
const CBC = 2;
const CMP = 3;
const URINALYSIS = 5;
const LACTATE_ORDER = 6;
const CULTURES = 7;
const ANTIBIOTICS = 9;
const FLUIDS = 10;
const NOREPINEPHRINE = 11;

/** The names are invented. The last reading of the vitals is the patient's present state. */
const patients: readonly EmrPatient[] = [
  {
    // pneumonia, on the way to septic shock
    ...{patient_id: '70001', firstname: 'Ida', lastname: 'Berg', dob: '1951-04-12', sex: 'F', room: '214'},
    kilograms: 68.4,
    vitals: [
      [4, '98.4', '84', '16', '124/78'],
      [1, '102.3', '118', '26', '86/50'],
    ],
    results: [
      [WHITE_COUNT, '15.2', 1],
      [LACTATE, '2.8', 1],
      [CREATININE, '1.1', 1],
      [BILIRUBIN, '0.8', 1],
      [PLATELETS, '186', 1],
      [INR, '1.1', 1],
    ],
    ordered: [
      [CULTURES, 1],
      [LACTATE_ORDER, 1],
    ],
    medications: [[ANTIBIOTICS, 1]],
  },
  {
    // septic shock under treatment: fluids, antibiotics, a vasopressor; the lactate falls
    ...{patient_id: '70002', firstname: 'Omar', lastname: 'Diaz', dob: '1968-11-30', sex: 'M', room: 'ICU 3'},
    kilograms: 91.2,
    vitals: [
      [7, '103.1', '132', '30', '78/42'],
      [5, '102.0', '121', '26', '84/46'],
      [1, '100.4', '104', '22', '102/58'],
    ],
    results: [
      [WHITE_COUNT, '21.6', 7],
      [LACTATE, '5.4', 7],
      [LACTATE, '3.1', 2],
      [CREATININE, '2.4', 7],
      [BILIRUBIN, '2.2', 7],
      [PLATELETS, '92', 7],
      [INR, '1.7', 7],
    ],
    ordered: [
      [CULTURES, 7],
      [LACTATE_ORDER, 7],
    ],
    medications: [
      [ANTIBIOTICS, 6.8, 6.3],
      [FLUIDS, 6.9, 6.7],
      [NOREPINEPHRINE, 5, 4.8],
    ],
  },
  {
    // a child with a fever, otherwise well
    ...{
      patient_id: '70003',
      firstname: 'Lily',
      lastname: 'Cole',
      dob: '2021-06-02',
      sex: 'F',
      room: 'PEDS 7',
    },
    kilograms: 14.2,
    isChild: true,
    vitals: [[2, '101.5', '128', '26', '96/58']],
    results: [[WHITE_COUNT, '11.2', 2]],
  },
  {
    // born this week
    ...{patient_id: '70004', firstname: 'Baby', lastname: 'Fenn', sex: 'M', room: 'NICU 2'},
    get dob() {
      return hoursAgo(3 * 24).slice(0, 10);
    },
    kilograms: 3.46,
    isChild: true,
    vitals: [[1, '98.1', '142', '44', '68/40']],
  },
  {
    // well after an operation
    ...{patient_id: '70005', firstname: 'June', lastname: 'Marsh', dob: '1979-02-21', sex: 'F', room: '118'},
    kilograms: 61.7,
    vitals: [
      [9, '98.8', '76', '14', '118/74'],
      [3, '98.6', '72', '14', '122/76'],
    ],
    results: [
      [WHITE_COUNT, '7.4', 9],
      [CREATININE, '0.8', 9],
    ],
  },
  {
    // a urinary tract infection; the laboratory is still working
    ...{
      patient_id: '70006',
      firstname: 'Walter',
      lastname: 'Plum',
      dob: '1938-09-05',
      sex: 'M',
      room: 'ED 9',
    },
    kilograms: 77,
    vitals: [[0.5, '101.8', '98', '21', '132/70']],
    ordered: [
      [CBC, 0.4],
      [CMP, 0.4],
      [URINALYSIS, 0.4],
      [LACTATE_ORDER, 0.4],
    ],
  },
  {
    ...{patient_id: '70007', firstname: 'Nora', lastname: 'Quill', dob: '1990-12-31', sex: 'F', room: ''},
    kilograms: 58,
    hasNoStay: true,
    vitals: [],
  },
];

const recordNumber = (patientId: string) => `10${patientId}`;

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
    external_ids: [{id: recordNumber(patient_id)}],
    locations: room ? [{roomname: room}] : [],
  };
}

const NOT_GIVEN = '0001-01-01T00:00:00Z';
const READINGS = [1, 2, 4, 5];
const WEIGHT = 13;

function fullRecord(patient: EmrPatient): Record<string, unknown> {
  const {kilograms, isChild, vitals, results = [], ordered = [], medications = []} = patient;
  const weight = {vitals_type_id: WEIGHT, reading: String(kilograms * 1000), read_at: hoursAgo(20)};
  const readings = vitals.flatMap(([hours, ...values]) =>
    values.map((reading, place) => ({vitals_type_id: READINGS[place], reading, read_at: hoursAgo(hours)})),
  );
  const labs = [
    ...results.map(([InternalAnalyteID, Value, hours]) => ({
      InternalAnalyteID,
      Value,
      LabDate: hoursAgo(hours),
    })),
    ...ordered.map(([InternalTypeID, hours]) => ({InternalTypeID, Value: '', LabDate: hoursAgo(hours)})),
  ];
  return {
    ...searchHit(patient),
    pals_weight: isChild ? kilograms : undefined,
    vitals: [weight, ...readings],
    labs: labs.map((lab, place) => ({LabID: place + 1, ...lab})),
    iv_med_orders: medications.map(([InternalTypeID, orderedAt, givenAt]) => ({
      InternalTypeID,
      created_date: hoursAgo(orderedAt),
      start_date: hoursAgo(givenAt ?? orderedAt),
      administered: givenAt !== undefined,
      administered_on: givenAt === undefined ? NOT_GIVEN : hoursAgo(givenAt),
    })),
  };
}

interface DocumentFields {
  patient_scenario_id?: number;
}

/** The hospital's medical record: what the app reads from it, and the documents that it sends there. */
export function emrRoutes(app: FastifyInstance, data: Data): void {
  app.get('/external/patient/list', ({account}) => (account.emr ? patients.map(searchHit) : []));

  app.get<{Querystring: {query?: string}}>('/external/search', ({account, query}) => {
    const wanted = (query.query ?? '').trim().toLowerCase();
    const found = patients.filter(({firstname, lastname, patient_id}) =>
      `${firstname} ${lastname} ${firstname} ${recordNumber(patient_id)}`.toLowerCase().includes(wanted),
    );
    return account.emr ? found.map(searchHit) : [];
  });

  app.get<{Querystring: {patient_id?: string}}>('/external/patient', ({account, query}) => {
    const patient = patients.find((one) => one.patient_id === query.patient_id);
    if (!account.emr || !patient) throw new Refusal(404, 'no such patient');
    if (patient.hasNoStay) throw new Refusal(400, 'GetPatient: No stays for patient');
    const record = data.patientRecords.get(patient.patient_id) ?? fullRecord(patient);
    data.patientRecords.set(patient.patient_id, record);
    return record;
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
