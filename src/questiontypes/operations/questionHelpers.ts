/** Plain functions that question types share with the screens of a code and the patient form. */
import type {QuestionDefinition, QuestionGroup, ScenarioAnswers} from '@/scenariomodel/types';

import {listOf} from './options';

/** Whether any team of the group has a mark. */
export const teamArivalsTypeActive = (
  groupName: string,
  questions: readonly QuestionDefinition[],
  answers: ScenarioAnswers,
): boolean =>
  questions.some(
    ({id, groups}) =>
      listOf(groups).includes(groupName) && listOf(answers[id]?.answer?.subAnswers).length > 0,
  );

/** What decides on the sub-groups that a group offers. */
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

/** The medications of the open group's visible sub-groups whose text holds the search text. */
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

/** Takes the patient off an event, on the server and here. */
export function resetPatient({scenarioId, updateScenarioPatient, resetScenarioPatient}: PatientReset): void {
  updateScenarioPatient(scenarioId, '', '', '', {...EMPTIED_PATIENT});
  resetScenarioPatient();
}
