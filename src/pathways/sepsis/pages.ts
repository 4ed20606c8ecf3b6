/**
 * The pages of sepsis. Each stands once, and has a twin for events that the medical record feeds: the same steps
 * with questions of other types, whose answers come from the record.
 *
 *     export const infectionPages = sepsisPages({
 *       InfectionResult: (isFed) => ({
 *         title: 'Patient has Sepsis',
 *         ...{step: Steps.INFECTION, page: 1},
 *         back: 'HasSirs',
 *         leadsTo: 'SepsisSteps',
 *         takes: answerAll,
 *       }),
 *     });
 */
import {ownsEvent} from '@/core/owner';
import {getState, navigate} from '@/core/runtime';
import type {Operation, StoreState} from '@/core/store';
import type {AnyInputs} from '@/questiontypes/contract';
import {lactateDescription} from '@/questiontypes/operations';
import {CareScenarioIds} from '@/scenariomodel/constants';
import {EmrPatientSelectors} from '@/scenariomodel/emr/selectors';
import {entryByHand} from '@/scenariomodel/sepsisOrders';
import type {QuestionDefinition, Scenario} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

import {stepScreen, type Known, type PathwayPage, type StepPage} from '../StepScreen';
import {chooseRecord, type TakeAnswers} from './answering';
import {isOnPage} from './event';
import {fillEvaluated} from './fromRecord';

export type SepsisRoute =
  | 'SepsisSteps'
  | 'SirsTest'
  | 'SirsResult'
  | 'HasSirs'
  | 'InfectionResult'
  | 'EvaluateSevereSepsis'
  | 'SevereResult'
  | 'ThreeHourBundle'
  | 'SixHourBundle'
  | 'SixHourSepticShock';

type Twins<Route extends SepsisRoute> = {[Key in Route | `${Route}EMR`]: PathwayPage};

/** Screens are named without the ending of the twin. */
interface SepsisPage extends Omit<StepPage, 'backTarget' | 'next' | 'answers' | 'chooses'> {
  back: SepsisRoute;
  leadsTo: SepsisRoute | ((event: Scenario) => SepsisRoute);
  /** Which page of the step asks its questions here. */
  page?: number;
  takes?: TakeAnswers;
}

export function sepsisPages<Route extends SepsisRoute>(pages: {
  [Key in Route]: (isFed: boolean) => SepsisPage;
}): Twins<Route> {
  const screens = (Object.keys(pages) as Route[]).flatMap((route) => [
    [route, screenOf(pages[route](false), false)],
    [`${route}EMR`, screenOf(pages[route](true), true)],
  ]);
  return Object.fromEntries(screens);
}

/** Opens a page, or its twin, by the open event. */
export function openSepsis(route: SepsisRoute): void {
  const isFed = getState().scenario.typeId === CareScenarioIds.SEPSISEMRID;
  navigate(isFed ? `${route}EMR` : route);
}

function screenOf({back, leadsTo, page = 0, takes, ...own}: SepsisPage, isFed: boolean): PathwayPage {
  return stepScreen({
    asks: (question) => question.type !== 'FreeText' && isOnPage(page, question),
    ...(isFed && {inputs: recordsOf, shownAs}),
    ...own,
    ...(isFed && {opens: () => fillFed(own)}),
    ...(takes && {
      answers: (question, value) => takes([{question, value}]),
      ...(isFed && {chooses: (question, reading) => chooseRecord(question, reading, takes)}),
    }),
    backTarget: () => openSepsis(back),
    next: () => openSepsis(typeof leadsTo === 'function' ? leadsTo(getState().scenario) : leadsTo),
  });
}

const fillFed =
  ({opens, leaves}: Pick<StepPage, 'opens' | 'leaves'>): Operation =>
  (dispatch) => {
    if (opens) dispatch(opens());
    dispatch(fillEvaluated(Boolean(leaves)));
  };

/** Given on another page, it is ticked here too. */
export const ticked: StepPage['recordOf'] = (question, event) =>
  answerOf(event.answers, question.id) ?? entryByHand(event, question);

/** Where the medical record can't tell of orders, they are ticked. What was stays so. */
const shownAs: StepPage['shownAs'] = (question, event, known) =>
  question.type === 'emrLab' && (!isLookedUp(question, known) || entryByHand(event, question))
    ? {...question, type: 'checkBox'}
    : question;

/** Not for a patient who wasn't found there, nor for one whose record nobody can read. Only the owner's phone reads it. */
function isLookedUp({id}: QuestionDefinition, known: Known): boolean {
  const {scenario, emr} = known;
  if (!scenario.patient?.emr_patient_id) return false;
  const isRead = emr.fullPatient || emr.loadingPatient || answerOf(scenario.custom.vitals, id);
  return Boolean(isRead) || !ownsEvent(known);
}

/** The record that a question rests on, and those to choose from. */
function recordsOf(question: QuestionDefinition, {custom}: Scenario, state: StoreState): AnyInputs {
  const {getBloodPressures, getLabsOf} = EmrPatientSelectors;
  const vitals = question.lab ? getLabsOf(state, question.lab) : getBloodPressures(state);
  return {
    vital: answerOf(custom.vitals, question.id),
    vitals: vitals,
    ...(question.type === 'triQuestionLac' && {description: lactateDescription(question, custom)}),
  };
}
