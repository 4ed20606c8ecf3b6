/** What the form asks for, and what it makes of that. */
import {searchText} from '@/core/searchText';
import {utcMillisText} from '@/core/time';
import {medicalRecordNumber} from '@/frame/patientTexts';
import {enteredPALSWeight} from '@/protocols';
import type {WeightEntry} from '@/scenariomodel/answerForms';
import {PATIENT_INFO_REQUIRED} from '@/scenariomodel/keys';
import type {ScenarioPatient} from '@/scenariomodel/types';
import {trimFormFields} from '@/scenariomodel/utils';

import {dateError, readTypedDate, shownDate} from './typedDate';

export type Patient = Partial<ScenarioPatient>;

/** A hospital that patients can come from or lie in. */
export interface Facility {
  name: string;
  entity_id: number;
}

type FacilityField = 'facility_name' | 'trans_facility_name';
export type FieldName =
  'first_name' | 'last_name' | 'dob' | 'mrn' | 'area' | 'room' | 'bed' | 'weight' | FacilityField;

export interface Field {
  name: FieldName;
  label: string;
  testID: string;
  placeholder?: string;
  maxLength?: number;
  facilities?: readonly Facility[];
  isFixed?: boolean;
}

/** What decides on the fields. */
export interface Asked {
  /** The hospital's patients are known by their place alone. */
  byPlace: boolean;
  /** Files events by their number, and asks where patients come from. */
  isLarkspur: boolean;
  isCode: boolean;
  isChild: boolean;
  /** Only the owner of an event may say who its patient is. */
  isOwner: boolean;
  /** Who the patient is stands in the medical record. Where the patient lies can be corrected. */
  isFromRecord: boolean;
  facilities: readonly Facility[];
  transFacilities: readonly Facility[];
}

/** From top to bottom. */
const FIELDS: readonly Field[] = [
  {name: 'first_name', label: 'First Name', testID: 'firstName', placeholder: 'Enter First Name'},
  {name: 'last_name', label: 'Last Name', testID: 'lastName', placeholder: 'Enter Last Name'},
  {name: 'dob', label: 'DOB', testID: 'dob', placeholder: 'Enter DOB (mm/dd/yyyy)', maxLength: 10},
  {name: 'mrn', label: 'MRN', testID: 'mrn'},
  {name: 'area', label: 'Area/Unit', testID: 'area', placeholder: 'Enter Area/Unit', maxLength: 25},
  {name: 'room', label: 'Room #', testID: 'room', placeholder: 'Enter Room', maxLength: 25},
  {name: 'bed', label: 'Bed', testID: 'bed', placeholder: 'Enter Bed', maxLength: 25},
  {name: 'weight', label: 'Weight', testID: 'weight', placeholder: '____', maxLength: 4},
  {name: 'facility_name', label: 'Facility', testID: 'facility', placeholder: 'Enter Facility'},
  {
    name: 'trans_facility_name',
    label: 'Transferring Facility',
    testID: 'transFacility',
    placeholder: 'Enter Facility',
  },
];
const SHORT_ROOM = 6;
const OF_RECORD: readonly FieldName[] = ['first_name', 'last_name', 'dob'];

export function fieldsFor(asked: Asked): Field[] {
  const {byPlace, isLarkspur, isCode, isChild, isOwner, isFromRecord, facilities, transFacilities} = asked;
  const isAsked: Record<FieldName, boolean> = {
    first_name: !byPlace,
    last_name: !byPlace,
    dob: !byPlace,
    mrn: isFromRecord || !isOwner,
    area: byPlace && !isLarkspur,
    room: !isLarkspur,
    bed: byPlace && !isLarkspur,
    weight: isChild,
    facility_name: !isCode && !isLarkspur,
    trans_facility_name: !isCode && isLarkspur,
  };
  const more: {[Name in FieldName]?: Partial<Field>} = {
    room: byPlace ? {} : {maxLength: SHORT_ROOM},
    facility_name: {facilities},
    trans_facility_name: {facilities: transFacilities},
  };
  const isFixed = (name: FieldName) =>
    !isOwner || name === 'mrn' || (isFromRecord && OF_RECORD.includes(name));
  return FIELDS.filter(({name}) => isAsked[name]).map((field) => ({
    ...field,
    ...more[field.name],
    isFixed: isFixed(field.name),
  }));
}

export function shownValue(patient: Patient, name: Exclude<FieldName, 'weight'>): string {
  if (name === 'dob') return shownDate(patient.dob);
  return name === 'mrn' ? medicalRecordNumber(patient) : String(patient[name] ?? '');
}

/** The facilities whose name holds the text. Where the text is one of them, nobody is searching: all are offered. */
export const facilitiesNamed = (facilities: readonly Facility[], text: string): readonly Facility[] =>
  facilities.some(({name}) => name === text)
    ? facilities
    : facilities.filter(({name}) => searchText(name).includes(searchText(text)));

/** The patient as it is stored, or what stands against that: nobody could tell the patient, or a wrong date. */
export function checkedForm(
  given: Patient,
  {byPlace, isFromRecord, facilities, transFacilities}: Omit<Asked, 'isOwner'>,
  now: Date,
): {patient: Patient} | {missing: string} | {wrongDate: string} {
  const patient = trimFormFields(given);
  const {room, area, first_name, last_name} = patient;
  const known = byPlace ? [room, area] : [isFromRecord, patient.dob, first_name, last_name, room];
  if (!known.some(Boolean)) return {missing: PATIENT_INFO_REQUIRED};

  const date = shownDate(patient.dob);
  const wrongDate = isFromRecord ? '' : dateError(date, now);
  if (wrongDate) return {wrongDate};
  const born = readTypedDate(date);
  const idOf = (list: readonly Facility[], name: unknown) =>
    list.find((facility) => facility.name === name)?.entity_id ?? null;
  return {
    patient: {
      ...patient,
      ...(!isFromRecord && {dob: born && utcMillisText(born)}),
      facility_entity_id: idOf(facilities, patient.facility_name),
      trans_facility_entity_id: idOf(transFacilities, patient.trans_facility_name),
    },
  };
}

type Weight = Pick<WeightEntry, 'answer' | 'estimatedWeight'>;

/** A child's weight as it is to be stored: another one, or the same now measured. Otherwise nothing. */
export function changedWeight(
  typed: string,
  isEstimated: boolean,
  stored: Partial<Weight> | undefined,
): Weight | null {
  const weight = enteredPALSWeight(typed);
  if (!weight) return null;
  const wasEstimated = stored?.estimatedWeight !== false;
  if (Number(weight) === Number(stored?.answer) && isEstimated === wasEstimated) return null;
  return {answer: weight, estimatedWeight: isEstimated};
}
