import type {ScenarioPatient} from '../types';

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
