/** Plain functions that question types share with the screens of a code and the patient form. */
import {utcText} from '@/core/time';
import type {InputOf, Stored, TeamArrivalAnswer, TeamArrivalMark} from '@/scenariomodel/answerForms';
import type {QuestionDefinition, QuestionGroup, ScenarioAnswers} from '@/scenariomodel/types';

import {entriesOf} from './history';
import {listOf} from './options';

export const isButtonActive = (
  record: Stored<'teamArrivals'>,
  optionText: string,
): TeamArrivalMark | undefined =>
  listOf<TeamArrivalMark>(record?.answer?.subAnswers).find((mark) => mark.text === optionText);

export function onTeamArrivalButtonPress(
  optionText: string,
  question: QuestionDefinition,
  record: Stored<'teamArrivals'>,
  report: (answer: TeamArrivalAnswer) => void,
): void {
  const {id, text, name} = question;
  const time = utcText();
  const stored: TeamArrivalAnswer = record?.answer ?? {id, text, name, time, subAnswers: []};
  const marks = listOf<TeamArrivalMark>(stored.subAnswers);
  const subAnswers = isButtonActive(record, optionText)
    ? marks.filter((mark) => mark.text !== optionText)
    : [...marks, {text: optionText, time}];
  report({...stored, subAnswers});
}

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

/** The texts typed into the fields of one entry, by the id of the field. */
export type TypedValues = Record<string, string>;

export const buildMultiFreeTextAnswer = (
  text: string,
  itemId: string,
  values: TypedValues,
  setValues: (values: TypedValues) => void,
): void => setValues({...values, [itemId]: text});

/** Reports an entry once every field holds a text. */
export function submitMultiFreeTextAnswers(
  question: QuestionDefinition,
  values: TypedValues,
  report: (history: InputOf<'multiFreeText'>) => void,
  record: Stored<'multiFreeText'>,
  onCleared: () => void,
): void {
  const items = listOf<{id: string; unit?: string}>(question.items);
  if (!items.length || !items.every((item) => values[item.id])) return;
  const value = items.map((item) => ` ${values[item.id]} ${item.unit ?? ''}`).join('');
  report([...entriesOf(record), {selectedValues: values, value, time: utcText(), text: question.text}]);
  if (question.clearOnEntry) onCleared();
}

export interface MedicationSearch {
  questions: readonly QuestionDefinition[];
  cbMode: number;
  getShowBipap: () => boolean;
  getShowVent: () => boolean;
}

/** The medications of the open group's visible sub-groups whose text holds the search text. */
export function handleSearchMeds(
  text: string | undefined,
  {questions, cbMode, getShowBipap, getShowVent}: MedicationSearch,
  {currentGroup}: {currentGroup: QuestionGroup},
): QuestionDefinition[] {
  if (!text) return [];
  const visible = listOf<QuestionGroup>(currentGroup.groups)
    .filter(({modes}) => !modes || modes.includes(cbMode))
    .filter(({name}) => name !== 'Bipap Settings' || getShowBipap())
    .filter(({name}) => name !== 'Vent Settings' || getShowVent())
    .map(({name}) => name);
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

export interface PatientReset {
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
