/**
 * Stores what a user enters. Each of these operations changes the store before it returns, because handlers read it
 * right afterwards. So nothing here may wait before it dispatches.
 */
import {setScenarioLocalNotifications} from '@/core/notices/operations';
import {present} from '@/core/present';
import {remindsAlike} from '@/core/reminders';
import {UserSelectors} from '@/core/selectors';
import type {Operation} from '@/core/store';
import {readTime, utcText} from '@/core/time';
import {withOrigin} from '@/protocols';
import {getQuestionComponentAnswer} from '@/questiontypes/operations';
import type {EmrReading} from '@/questiontypes/operations/emr';
import type {Stamp} from '@/scenariomodel/answerForms';
import {takeChildWeight} from '@/scenariomodel/emr/childWeight';
import {listOf} from '@/questiontypes/operations/options';

import {rowMarksAfter} from '../document/strikeOuts';
import {CareScenarioIds} from '../constants';
import {ScenarioKeys} from '../keys';
import {outcomeRecord} from '../outcomes';
import {stepProgress} from '../progress';
import type {
  EndCodeDispositionInfo,
  NoteKey,
  OutcomeKey,
  QuestionDefinition,
  Scenario,
  ScenarioCustom,
  ScenarioPatient,
} from '../types';
import {isOtherPatient, withOtherPatient} from './otherPatient';
import {storeAnswer} from './setters';
import {tellTeam} from './tellTeam';
import {updateServer} from './upload';

/** What was entered for a question, and the time that it stands for. */
export interface Entered {
  question: Pick<QuestionDefinition, 'id' | 'type'> & Partial<QuestionDefinition>;
  value: unknown;
  time?: Date | string | number;
  /** The value comes from the medical record. */
  fromRecord?: boolean;
  /** The place of the entry that was edited. */
  edited?: number;
}

/**
 * Stores the answers. An answer is cleared if its type makes no record of the value. Steps and upload follow once,
 * after the last answer.
 */
export function answerAll(entered: readonly Entered[]): Operation {
  return (dispatch, getState) => {
    for (const {question, value, time, fromRecord, edited} of entered) {
      const state = getState();
      const user = UserSelectors.getUserAnswerObject(state);
      const {answers, steps} = state.scenario;
      const record = getQuestionComponentAnswer(question as QuestionDefinition, value, user, state.scenario);
      const given = record && withOrigin(record, answers[question.id], question, steps);
      const answeredAt = utcText(readTime(time) ?? present());
      const stamps = {time: answeredAt, user, ...(fromRecord && {fromRecord})};
      dispatch(storeAnswer(question.id, given && {...given, ...stamps}));
      dispatch(keepRowMarks(question as QuestionDefinition, state.scenario, edited));
    }
    dispatch(updateStep());
    dispatch(updateServer());
  };
}

/**
 * Keeps the strike-outs and comments of entries that were there `before`. Pathways have such only of orders, and of a yes
 * that is taken back.
 */
function keepRowMarks(question: QuestionDefinition, before: Scenario, edited?: number): Operation {
  return (dispatch, getState) => {
    const isKept =
      question.type === 'LabOrder' || (question.type === 'boolean' && before.answers[question.id]?.answer);
    if (before.typeId !== CareScenarioIds.CODEBLUEID && !isKept) return;
    const removed = {time: utcText(), user: UserSelectors.getUserAnswerObject(getState())};
    const marks = rowMarksAfter(question, before, getState().scenario.answers, removed, edited);
    Object.entries(marks).forEach(([key, value]) => dispatch(storeAnswer(key, value)));
  };
}

export const answer = (question: Entered['question'], value: unknown, time?: Entered['time']): Operation =>
  answerAll([{question, value, time}]);

/** Stores the outcome of a step, or clears it. */
export function outcome(key: OutcomeKey, outcomeId: number | null | undefined): Operation {
  return (dispatch, getState) => {
    const user = UserSelectors.getUserAnswerObject(getState());
    dispatch(storeAnswer(key, outcomeRecord(getState().scenario, key, outcomeId, user)));
    dispatch(updateStep());
    dispatch(updateServer());
    dispatch(setScenarioNotifications());
  };
}

/** Recounts the answers in a pathway's steps. */
export function updateStep(): Operation {
  return (dispatch, getState) => {
    const {scenario} = getState();
    const before = scenario.custom;
    const progress = stepProgress(scenario);
    if (!progress) return;

    dispatch(setFlags(progress.flags));
    // Each cleared outcome recounts the steps. The counts found here are stored after that, and hold.
    progress.outcomesToClear.forEach((key) => dispatch(outcome(key, null)));
    for (const [key, now] of [
      [ScenarioKeys.COMPLETION_COUNT, progress.counts],
      [ScenarioKeys.BUTTON_STATE, progress.states],
    ] as const) {
      if (now.join() !== listOf(before[key]).join()) dispatch(updateCustom(key, now));
    }
  };
}

/** Sets a flag, or one item of a flag that is a list. Nothing is uploaded. */
export function updateCustom(name: 'stepMessages', message: string, step: number): Operation;
export function updateCustom<Name extends keyof ScenarioCustom>(
  name: Name,
  value: ScenarioCustom[Name],
): Operation;
export function updateCustom(name: keyof ScenarioCustom, value: unknown, index = -1): Operation {
  return (dispatch, getState) => {
    const current = getState().scenario.custom[name];
    if (current === value) return;
    const inList = Array.isArray(current) && index >= 0 && index < current.length;
    dispatch({
      type: 'UPDATE_CUSTOM',
      payload: {name, value: inList ? current.map((old, place) => (place === index ? value : old)) : value},
    });
  };
}

/** Sets several flags, in their order. */
export const setFlags =
  (flags: ScenarioCustom): Operation =>
  (dispatch) =>
    Object.entries(flags).forEach(([name, value]) =>
      dispatch(updateCustom(name as keyof ScenarioCustom, value)),
    );

/** Stores the reading of the record system that has answered a question. */
export function updateVital(questionId: string | number, reading: EmrReading | null): Operation {
  return (dispatch, getState) => {
    const {vitals} = getState().scenario.custom;
    dispatch({type: 'UPDATE_VITAL', payload: {...vitals, [String(questionId)]: reading}});
  };
}

/** Stores notes, comments, photos and marks exactly as given. */
export function updateNotes(key: NoteKey, value: unknown): Operation {
  return (dispatch) => {
    dispatch(storeAnswer(key, value));
    dispatch(updateServer());
  };
}

/** Adds quick comments to those of the code. */
export const addComments =
  (...comments: (Stamp & {text: string})[]): Operation =>
  (dispatch, getState) => {
    const {EVENT_COMMENTS} = ScenarioKeys;
    dispatch(
      updateNotes(EVENT_COMMENTS, [...(getState().scenario.answers[EVENT_COMMENTS] ?? []), ...comments]),
    );
  };

export const updateLeadProviderSummary = updateNotes;

export function setEndCodeDispostion(info: EndCodeDispositionInfo, save = true): Operation {
  return (dispatch) => {
    dispatch({type: 'SET_END_CODE_DISPOSITION_INFO', payload: {endCodeDispostion: info}});
    if (save) dispatch(updateServer());
  };
}

/**
 * Sets who the patient is. If it was another patient until now, everything read from that patient's record is removed.
 */
export function setPatientInfo(
  initials: string,
  room: string,
  facility: string,
  patient: Partial<ScenarioPatient> | null | undefined,
  save = true,
): Operation {
  return (dispatch, getState) => {
    const {scenario: before} = getState();
    const identity = {initials, room, facility, patient: patient as Scenario['patient']};
    if (isOtherPatient(before, identity))
      dispatch({type: 'SET_SCENARIO', payload: withOtherPatient(before, identity)});
    else dispatch({type: 'SET_PATIENT_INFO', payload: identity});
    dispatch(takeChildWeight(getState().emr.fullPatient));
    if (save) dispatch(updateServer());

    const {scenario: now} = getState();
    if (remindsAlike(before, now)) return;
    dispatch(setScenarioNotifications());
    if (save) tellTeam(now.patient_scenario_id);
  };
}

/** Sets the event's reminders anew. */
export const setScenarioNotifications =
  (event?: Scenario): Operation =>
  (dispatch, getState) =>
    dispatch(setScenarioLocalNotifications(event ?? getState().scenario));
