/** A patient as the record system lists them: how the row reads, and who is identified by it. */
import {searchText} from '@/core/searchText';
import {readTime, utcMillisText} from '@/core/time';
import type {EmrSearchHit} from '@/scenariomodel/emr/types';
import type {ScenarioPatient} from '@/scenariomodel/types';

import {readTypedDate} from './typedDate';

/** Each record system has its own form for a date: "19510412", "4/12/1951", "1951-04-12 00:00:00". */
const readDate = (text: string | undefined): Date | null => {
  const typed = String(text ?? '')
    .replace(/^(\d{4})-?(\d\d)-?(\d\d)( 00:00.*)?$/, '$2/$3/$1')
    .replace(/\b\d\//g, '0$&');
  return readTypedDate(typed) ?? readTime(text);
};
const stored = (text: string | undefined): string | null => {
  const date = readDate(text);
  return date && utcMillisText(date);
};

/** The number that the ward knows the patient by. */
export function recordNumber({external_ids, visit_id, stay_id, emr_id}: EmrSearchHit): string {
  const ids = [external_ids?.[0]?.id, visit_id, stay_id, emr_id];
  return String(ids.find((id) => id != null && id !== '') ?? '');
}

export const patientOf = (hit: EmrSearchHit): Partial<ScenarioPatient> => ({
  dob: stored(hit.dob),
  first_name: hit.firstname ?? '',
  last_name: hit.lastname ?? '',
  emr_patient_id: hit.patient_id ?? null,
  external_patient_id: hit.external_ids?.[0]?.id || null,
  emr_stay_id: hit.stay_id ?? null,
  emr_admit_date: stored(hit.admitdate),
  gender_code: hit.sex ?? '',
});

/** "74 yo Female", as far as it is known. */
export function ageAndSex({dob, sex}: EmrSearchHit, now: Date): string {
  const born = readDate(dob);
  const word = sex && (sex.toUpperCase() === 'F' ? 'Female' : 'Male');
  return [born && `${wholeYears(born, now)} yo`, word].filter(Boolean).join(' ');
}

function wholeYears(born: Date, now: Date): number {
  const years = now.getFullYear() - born.getFullYear();
  const birthday = new Date(now.getFullYear(), born.getMonth(), born.getDate());
  return Math.max(0, birthday > now ? years - 1 : years);
}

const wordsOf = (text: string): string[] =>
  searchText(text)
    .split(/[\s,]+/)
    .filter(Boolean);

/** Each word begins any part of the name, in any order: "Díaz-Vega, Omar" is found by "vega om". */
export function patientsNamed(patients: readonly EmrSearchHit[], text: string): readonly EmrSearchHit[] {
  const words = wordsOf(text);
  return patients.filter(({firstname, lastname}) => {
    const name = ` ${wordsOf(`${firstname ?? ''} ${lastname ?? ''}`).join(' ')}`;
    return words.every((word) => [' ', '-', "'"].some((before) => name.includes(before + word)));
  });
}
