import type {ScenarioPatient} from '@/scenariomodel/types';

type Patient = Partial<ScenarioPatient> | null | undefined;

/** The number that the ward knows the patient by, or the one inside the record system where there is no other. */
export const medicalRecordNumber = (patient: Patient): string =>
  String(patient?.external_patient_id || patient?.emr_patient_id || '');

const LONGEST_PLACE = 20;

/** Where the patient lies, for hospitals that give no names: "ICU - Room 12...". */
export function placeText(patient: Patient): string {
  const {area, room, bed} = patient ?? {};
  const within = [room && ` Room ${room}`, bed && ` Bed ${bed}`].filter(Boolean).join('');
  const text = area || within ? `${area ?? ''}${area && within ? ' -' : ''}${within}` : 'Add Loc ';
  return `${text.slice(0, LONGEST_PLACE)}...`;
}

/** The two lines by which the team knows an adult. */
export function nameLines(patient: Patient): [string, string] {
  const {first_name: first, last_name: last} = patient ?? {};
  if (first && last) return [`${last}, `, first];
  return first || last ? [(first || last)!, ''] : ['Add ', 'Patient'];
}

/** A child's name on one line: the second belongs to the weight. */
export function shortName(patient: Patient): string {
  const {first_name: first, last_name: last} = patient ?? {};
  if (first && last) return `${last}, ${first[0]} `;
  return first || last ? `${first || last} ` : 'Add Pt ';
}
