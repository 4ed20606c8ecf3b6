/**
 * Handles presses in the groups of interventions. Most presses are stored at once. Rhythms, the coma scale, pupils and
 * the gag reflex are collected first, and stored together.
 */
import {dispatch, getState} from '@/core/runtime';
import type {Operation} from '@/core/store';
import {utcText} from '@/core/time';
import type {ChosenValue, ComaScaleEntry, PupilEntry} from '@/scenariomodel/answerForms';
import {NEUROLOGICAL, TEXT, VITALS} from '@/scenariomodel/constants';
import {withStruckOut} from '@/scenariomodel/document/standing';
import {answer} from '@/scenariomodel/scenario/answering';
import type {QuestionDefinition, ScenarioAnswers} from '@/scenariomodel/types';
import {questionOf} from '@/scenariomodel/utils';

import {
  collectedEntries,
  deletePupillaryCollectionData,
  getPupillaryCollectionData,
  getPupillarySectionData,
  getSectionData,
  getSectionSum,
  updateNeurologicalFunctions,
} from './collector';
import {getGroupActive, interventionsOf} from './groups';

const {HEARTRHYTHM_GROUP} = VITALS;
const {GLASGOW_COMA_SCALE, PUPILLARY_RESPONSE, GAG_REFLEX, LEFT_PUPIL, RIGHT_PUPIL} = NEUROLOGICAL;
const {EYE_OPENING_RESPONSE, BEST_VERBAL_RESPONSE, BEST_MOTOR_RESPONSE} = NEUROLOGICAL;

const RESPONSES: readonly string[] = [EYE_OPENING_RESPONSE, BEST_VERBAL_RESPONSE, BEST_MOTOR_RESPONSE];
const PUPILS: readonly string[] = [LEFT_PUPIL, RIGHT_PUPIL];
const COLLECTED: readonly string[] = [HEARTRHYTHM_GROUP, GAG_REFLEX, PUPILLARY_RESPONSE, ...RESPONSES];

export const isPupil = (group: string): boolean => PUPILS.includes(group);
export const isResponse = (group: string): boolean => RESPONSES.includes(group);

/** The question that opens a group. */
const openerOf = (group: string): QuestionDefinition | undefined =>
  interventionsOf(getState().scenario).questions.find(({name}) => name === group);

/** Stores or collects an answer. Gives the group to open next, if the press leads to one. */
export function press(group: string, question: QuestionDefinition, value: unknown): string | undefined {
  const {name, type} = question;
  if (type === 'cbExpandableButton' || type === 'dropDownSelectModal') {
    if (isPupil(name) && !getPupillarySectionData(question)[0]) keepPupil(question, {});
    return name;
  }
  if (isPupil(group)) notePupil(group, question, value as ChosenValue);
  else if (COLLECTED.includes(group)) collect(group, question, value);
  else dispatch(answer(question, withStruckOut(question, value, getState().scenario)));
  return type === 'navTile' ? GLASGOW_COMA_SCALE : undefined;
}

function collect(group: string, question: QuestionDefinition, value: unknown): void {
  const {id, type} = question;
  const parentId = openerOf(group)!.id;
  if (value === false) return deletePupillaryCollectionData(id, parentId);
  const time = (value as ChosenValue | undefined)?.time ?? utcText();
  const chosen = {navTile: {id, value: question.value}, interCheckbox: {value, time}}[type] ?? value;
  updateNeurologicalFunctions({parentId, id, type, time, answer: chosen});
}

// Pupils

type PupilDetails = NonNullable<PupilEntry['subAnswers']>;

const pupilOf = (pupil: Pick<QuestionDefinition, 'id'>): PupilEntry | undefined =>
  getPupillarySectionData(pupil)[0]?.answer;

const pupilDetails = (pupil: Pick<QuestionDefinition, 'id'>): PupilDetails =>
  pupilOf(pupil)?.subAnswers ?? {};

function keepPupil(pupil: QuestionDefinition, subAnswers: PupilDetails, added?: PupilDetails): void {
  const time = pupilOf(pupil)?.time ?? utcText();
  const {id, type} = pupil;
  const parentId = openerOf(PUPILLARY_RESPONSE)!.id;
  updateNeurologicalFunctions({parentId, id, type, time, answer: {subAnswers, time}, added});
}

function notePupil(group: string, {id, text}: QuestionDefinition, chosen: ChosenValue): void {
  const pupil = openerOf(group)!;
  const details = pupilDetails(pupil);
  const time = details[id]?.answer?.value ? utcText() : chosen.time;
  const noted = {id: chosen.id, value: chosen.value, displayQuestion: text};
  keepPupil(pupil, {...details, [id]: {answer: noted, time}});
}

const isNoted = ({answer}: PupilDetails[string]) => !!answer?.value;

export const canAddPupil = (group: string): boolean =>
  Object.values(pupilDetails(openerOf(group)!)).some(isNoted);

/** Adds a pupil. Its details count from now on. Cleared fields are left out. */
export function addPupil(group: string): void {
  const pupil = openerOf(group)!;
  const details = Object.fromEntries(Object.entries(pupilDetails(pupil)).filter(([, one]) => isNoted(one)));
  keepPupil(pupil, details, details);
}

/** Runs when a pupil is left without "Add". The details go back to what was added before. */
export function leavePupil(group: string): void {
  const pupil = openerOf(group)!;
  keepPupil(pupil, getPupillarySectionData(pupil)[0]?.added ?? {});
}

/** Whether there is something to save. A pupil counts only after "Add". */
export const canSavePupils = (): boolean =>
  getPupillaryCollectionData({id: openerOf(PUPILLARY_RESPONSE)?.id ?? 0}).some(
    ({type, added}) => type !== 'cbExpandableButton' || added,
  );

// Saving

/** Adds each collected entry of the group to its question's answer, which is a list. */
function saveEntries(parentId: number): void {
  for (const {id, answer: entry} of getPupillaryCollectionData({id: parentId})) {
    const {scenario} = getState();
    const question = questionOf(scenario, id);
    if (!question) continue; // it stays collected, because another protocol may be loading
    const earlier = scenario.answers[id]?.answer;
    deletePupillaryCollectionData(id, parentId);
    dispatch(answer(question, Array.isArray(earlier) ? [...earlier, entry] : [entry]));
  }
}

const HEART_RHYTHM = 41106;

/** Stores ticked rhythms that weren't saved when the user moves on. */
export const commitHeartRhythms = (): void => saveEntries(HEART_RHYTHM);

export const saveGroup = (group: string): void => saveEntries(openerOf(group)!.id);

/** Whether the gag reflex can be saved. A choice from an earlier visit is shown, but must be confirmed first. */
export const canSaveGagReflex = (openedAt: string): boolean =>
  getPupillaryCollectionData(openerOf(GAG_REFLEX)!).some(({time}) => time >= openedAt);

export const canSaveComaScale = (): boolean =>
  comaScaleTotal(interventionsOf(getState().scenario).questions) > 0;

/** Stores one assessment: the responses in the order of choosing, and their sum. */
export function saveComaScale(): Operation {
  return (dispatch, getState) => {
    const {scenario} = getState();
    const {questions} = interventionsOf(scenario);
    const scale = openerOf(GLASGOW_COMA_SCALE);
    const choices = getSectionData({name: GLASGOW_COMA_SCALE}, questions);
    if (!scale || !choices.length) return; // the second press of a double tap
    const responses = choices.map(({parentId, answer: {id, value: score}, time}): ComaScaleEntry => {
      const behaviour = questionOf(scenario, parentId)?.text;
      return {
        id: parentId,
        answer: {behaviour, score, scoreTitle: questionOf(scenario, id)?.text ?? ''},
        time,
      };
    });
    const total = comaScaleTotal(questions);
    choices.forEach(({id, parentId}) => deletePupillaryCollectionData(id, parentId));
    const result = {
      id: scale.id,
      answer: {isScore: true, score: total, text: TEXT.TOTAL_GCS_SCORE},
      time: utcText(),
    };
    const history = scenario.answers[scale.id]?.answer?.history ?? [];
    dispatch(answer(scale, {history: [...history, ...responses, result]}));
  };
}

// What is shown

const choiceOf = ({id}: QuestionDefinition) => collectedEntries().find(({parentId}) => parentId === id);

/** Gives each response its current score. */
export const withScores = (questions: readonly QuestionDefinition[]): QuestionDefinition[] =>
  questions.map((question) =>
    isResponse(question.name) ? {...question, count: choiceOf(question)?.answer.value ?? 0} : question,
  );

export const comaScaleTotal = (questions: readonly QuestionDefinition[]): number =>
  getSectionSum({name: GLASGOW_COMA_SCALE}, withScores(questions));

/** Whether something was chosen in the group behind a button. Collected entries that aren't saved yet count, too. */
export function isHighlighted(
  group: string,
  question: QuestionDefinition,
  answers: ScenarioAnswers,
): boolean {
  const {id, name, type} = question;
  const {questions} = interventionsOf(getState().scenario);
  if (type === 'navTile') return choiceOf(openerOf(group)!)?.answer.id === id;
  if (isPupil(name)) return Object.keys(pupilDetails(question)).length > 0;
  if (name === GLASGOW_COMA_SCALE) return getSectionData({name}, questions).length > 0;
  if (isResponse(name) || name === PUPILLARY_RESPONSE || name === GAG_REFLEX) return !!choiceOf(question);
  return getGroupActive({name}, questions, answers);
}

/** The collected answer of a question. In groups that don't collect, the stored answer is shown. */
export function collectedAnswer(group: string, {id}: QuestionDefinition): object | undefined {
  return isPupil(group) ? pupilDetails(openerOf(group)!)[id] : getPupillarySectionData({id})[0];
}

export const isCollecting = (group: string): boolean => isPupil(group) || COLLECTED.includes(group);
