import type {Scenario, ScenarioPatient} from '../types';

type Given = Partial<ScenarioPatient> | null | undefined;

const SHORT_NAME = 3;

/**
 * Gives the initials, or makes them from the name: "A Bra" for Alpha Bravo. They are also stored in the patient's
 * record.
 */
export function withInitials<P extends Given>(initials: string, patient: P): {initials: string; patient: P} {
  const [first, last] = [patient?.first_name ?? '', patient?.last_name ?? ''];
  if (initials || !(first || last)) return {initials, patient};
  const made = `${first && `${first[0]} `}${last.slice(0, SHORT_NAME)}`.trim();
  return {initials: made, patient: {...patient!, initials: made}};
}

/** Who the patient is, and where the patient lies. */
export type Identity = Pick<Scenario, 'initials' | 'room' | 'facility' | 'patient'>;

const PLACE = [
  ...(['room', 'area', 'bed', 'facility', 'facility_name', 'facility_entity_id'] as const),
  ...(['trans_facility_name', 'trans_facility_entity_id'] as const),
];
const placeOf = (patient: Given) => Object.fromEntries(PLACE.map((name) => [name, patient?.[name]]));

/** Who the patient is. */
export const whoIn = ({initials, patient}: Partial<Identity>) => [
  initials,
  {...patient, ...placeOf(undefined)},
];

/** Where the patient lies. */
export const placeIn = ({room, facility, patient}: Partial<Identity>) => [room, facility, placeOf(patient)];

/** The patient of one event, in the place that the other one names. */
export function patientAt(who: Identity, {room, facility, patient: there}: Identity): Identity {
  const {initials, patient} = who;
  return {initials, room, facility, patient: there === patient ? there : {...patient!, ...placeOf(there)}};
}
