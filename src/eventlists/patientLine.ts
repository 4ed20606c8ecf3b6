import {AppConfig} from '@/core/config';
import {medicalRecordNumber} from '@/frame/patientTexts';
import {birthDateText} from '@/scenariomodel/birthDate';
import type {EventListEntry} from '@/scenariomodel/events/state';
import {getEventsOutcome} from '@/scenariomodel/outcomes';

const LONGEST_NAME = 10;

interface PatientLine {
  text: string;
  /** Whether the hospital's record has the document of a sepsis; undefined where nobody asks. */
  isInRecord?: boolean;
}

/**
 * Who the patient of a listed event is, and where. Empty when nothing is known. Newborn twins have no first names yet:
 * their numbers tell them apart.
 */
export function patientLine({scenario, redox_sent}: EventListEntry, isArchived = false): PatientLine {
  const {patient, initials, room, facility} = scenario;
  const number = patient?.first_name ? '' : medicalRecordNumber(patient);
  const record = number && `MRN: ${number}`;
  if (AppConfig.larkspurUser && patient) {
    const {first_name: first, last_name: last, dob} = patient;
    const name = `${first?.[0] ?? ''}${last ? ` ${last.slice(0, LONGEST_NAME)}` : ''}`.trim();
    const isSepsis = /SEPSIS|SEPTIC/.test(getEventsOutcome(scenario));
    return {
      text: joined(name, record, dob && birthDateText(dob)),
      isInRecord: isSepsis ? redox_sent === 1 : undefined,
    };
  }
  const place = [room, facility].filter(Boolean).join(', ');
  if (initials || record) return {text: joined(initials && `PT: ${initials}`, record, place)};
  const saysPlace = isArchived || !placeDetails(scenario);
  return {text: room && saysPlace ? `RM: ${place}` : ''};
}

const joined = (...parts: (string | null | undefined)[]): string => parts.filter(Boolean).join(' | ');

/** "ICU - Room 12 Bed B", for hospitals that give no names. */
export function placeDetails({patient}: EventListEntry['scenario']): string {
  const {area, room, bed} = patient ?? {};
  if (!area) return '';
  const within = [room && `Room ${room}`, bed && `Bed ${bed}`].filter(Boolean).join(' ');
  return within ? `${area} - ${within}` : area;
}
