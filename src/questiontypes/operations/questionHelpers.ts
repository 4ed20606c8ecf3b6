/** Functions that question types share with the screens of a code and the patient form. */
import type {QuestionDefinition, QuestionGroup, ScenarioAnswers} from '@/scenariomodel/types';

import {listOf} from './options';

/** Whether a team of this group was marked as paged or arrived. */
export const teamArivalsTypeActive = (
  groupName: string,
  questions: readonly QuestionDefinition[],
  answers: ScenarioAnswers,
): boolean =>
  questions.some(
    ({id, groups}) =>
      listOf(groups).includes(groupName) && listOf(answers[id]?.answer?.subAnswers).length > 0,
  );

/** The state that decides which sub-groups are offered. */
export interface CodeNow {
  cbMode: number;
  getShowBipap: () => boolean;
  getShowVent: () => boolean;
}

export const offeredSubGroups = (
  {groups}: Pick<QuestionGroup, 'groups'>,
  {cbMode, getShowBipap, getShowVent}: CodeNow,
): QuestionGroup[] =>
  listOf<QuestionGroup>(groups)
    .filter(({modes}) => !modes || modes.includes(cbMode))
    .filter(({name}) => name !== 'Bipap Settings' || getShowBipap())
    .filter(({name}) => name !== 'Vent Settings' || getShowVent());

interface MedicationSearch extends CodeNow {
  questions: readonly QuestionDefinition[];
}

/** Finds medications in the visible sub-groups of the open group. */
export function handleSearchMeds(
  text: string | undefined,
  {questions, ...now}: MedicationSearch,
  {currentGroup}: {currentGroup: QuestionGroup},
): QuestionDefinition[] {
  if (!text) return [];
  const visible = offeredSubGroups(currentGroup, now).map(({name}) => name);
  const wanted = text.toLowerCase();
  return questions.filter(
    (question) =>
      visible.includes(listOf<string>(question.groups)[0]!) && question.text?.toLowerCase().includes(wanted),
  );
}

const EMPTIED_PATIENT = {
  dob: null,
  emr_admit_date: null,
  facility_entity_id: null,
  trans_facility_entity_id: null,
  emr_patient_id: '',
  emr_stay_id: '',
  facility_name: '',
  first_name: '',
  last_name: '',
  room: '',
  area: '',
  bed: '',
  trans_facility_name: '',
};

interface PatientReset {
  scenarioId: string;
  updateScenarioPatient: (
    scenarioId: string,
    initials: string,
    room: string,
    facility: string,
    patient: typeof EMPTIED_PATIENT,
  ) => unknown;
  resetScenarioPatient: () => unknown;
}

/** Removes the patient from an event, first on the server and then here. */
export function resetPatient({scenarioId, updateScenarioPatient, resetScenarioPatient}: PatientReset): void {
  updateScenarioPatient(scenarioId, '', '', '', {...EMPTIED_PATIENT});
  resetScenarioPatient();
}
