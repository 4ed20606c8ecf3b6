/** Whether the patient has SIRS, and an infection. */
import {isLater, readTime} from '@/core/time';
import {MET, NOT_MET, PENDING, readingFor, type EmrReading} from '@/questiontypes/operations/emr';
import {CareScenarioIds} from '@/scenariomodel/constants';
import {readable} from '@/scenariomodel/emr/filling';
import type {VitalSet} from '@/scenariomodel/emr/selectors';
import type {EmrLab} from '@/scenariomodel/emr/types';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {Outcomes} from '@/scenariomodel/outcomes';
import type {AnswerRecord, QuestionDefinition, ScenarioCustom} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

import type {Decision} from '../decision';
import {changedOutcome, isAnswered, outcomeOf, pageOf, Steps, type SepsisEvent} from './event';

const {STEP_ONE_OUTCOME, STEP_TWO_OUTCOME} = ScenarioKeys;

export const isCriterion = ({name}: QuestionDefinition): boolean =>
  !['LarkspurInitialSepsisId', 'ArrivalTimer'].includes(name);
const CRITERIA = 4;

interface Criteria {
  areAllAnswered: boolean;
  met: number;
  isPending: boolean;
}

export function criteriaOf(event: SepsisEvent): Criteria {
  const given = pageOf(event, Steps.SIRS, 0)
    .filter(isCriterion)
    .flatMap(({id}): {answer?: unknown}[] => answerOf(event.answers, id) ?? []);
  return {
    areAllAnswered: given.length >= CRITERIA,
    met: given.filter(({answer}) => answer === true || answer === MET).length,
    isPending: given.some(({answer}) => answer === PENDING),
  };
}

export type Sirs = 'yes' | 'maybe' | 'no';

/** One criterion is enough while the white cells, which may be the second, are counted. */
export function sirsOf(event: SepsisEvent): Sirs {
  const {met, isPending} = criteriaOf(event);
  if (met >= 2) return 'yes';
  return met === 1 && isPending ? 'maybe' : 'no';
}

const sirsOutcomes: Record<Sirs, number> = {
  yes: Outcomes.PATIENT_HAS_SIRS_ID,
  maybe: Outcomes.PATIENT_CURRENTLY_DOES_NOT_HAVE_SIRS_ID,
  no: Outcomes.PATIENT_DOES_NOT_HAVE_SIRS_ID,
};

const pendingMessages: Record<Sirs, string> = {
  yes: 'PATIENT HAS SIRS. WBC RESULTS PENDING.',
  maybe: 'PATIENT MAY HAVE SIRS. WBC RESULTS PENDING.',
  no: '',
};

/** After an answer to the criteria. */
export function decideSirs(event: SepsisEvent): Decision {
  const {areAllAnswered, isPending} = criteriaOf(event);
  const isCounted = pageOf(event, Steps.SIRS, 0).some(
    (question) => question.name === 'WBCcount' && isAnswered(event, question),
  );
  const flags = isCounted ? {wbcResultsPending: isPending} : {};
  if (!areAllAnswered) return {flags};
  const sirs = sirsOf(event);
  return {
    flags,
    message: [Steps.SIRS, isPending ? pendingMessages[sirs] : ''],
    outcomes: changedOutcome(event, STEP_ONE_OUTCOME, sirsOutcomes[sirs]),
  };
}

/**
 * When the answers were first enough for SIRS, null where they aren't. Undefined while nothing can be said, without an
 * infection, and for events that no medical record feeds.
 */
export function readTimeZero(
  event: SepsisEvent,
  vitals: VitalSet,
  labs: readonly EmrLab[],
): Date | null | undefined {
  const isFed = event.typeId === CareScenarioIds.SEPSISEMRID;
  if (!isFed || !vitals.length || !criteriaOf(event).areAllAnswered || signsOf(event) === 'none')
    return undefined;
  if (sirsOf(event) === 'no') return null;
  const met = pageOf(event, Steps.SIRS, 0).flatMap((question) => metSince(event, question, labs) ?? []);
  const [, second] = met.sort((one, other) => one - other);
  return second === undefined ? undefined : new Date(second);
}

function metSince(
  event: SepsisEvent,
  question: QuestionDefinition,
  labs: readonly EmrLab[],
): number | undefined {
  const record: (AnswerRecord & {answer?: unknown}) | undefined = answerOf(event.answers, question.id);
  const reading = readingFor(question, record, answerOf(event.custom.vitals, question.id));
  if (record?.answer === PENDING) return 0;
  if (record?.answer === MET && reading) return abnormalSince(question, reading, labs);
  const isMet = isCriterion(question) && (record?.answer === true || record?.answer === MET);
  return isMet ? readTime(reading?.read_at ?? record.time)?.getTime() : undefined;
}

/**
 * One other criterion is enough while the white cells are counted, so a first result that shows SIRS doesn't delay it.
 * After a normal one they count from when they changed.
 */
function abnormalSince(question: QuestionDefinition, {LabDate}: EmrReading, labs: readonly EmrLab[]): number {
  const counts = readable(
    question,
    labs.filter((lab) => question.lab?.includes(lab.InternalAnalyteID!) && !isLater(lab.LabDate, LabDate)),
  );
  const normal = counts.findIndex(({report}) => report.value === NOT_MET);
  return readTime(counts[normal - 1]?.report.time)?.getTime() ?? 0;
}

/**
 * What an order, or that there are no labs, says of the others: the flags that follow, and the answers that it rules
 * out. The medical record knows its own orders; an X-ray is no lab there.
 */
export function afterOrder(
  event: SepsisEvent,
  {name}: QuestionDefinition,
  isOrdered: boolean,
): {flags: ScenarioCustom; ruledOut: QuestionDefinition[]} {
  const isNoLab = (order: string) => order === 'XRayLab' && event.typeId === CareScenarioIds.SEPSISEMRID;
  if (isNoLab(name)) return {flags: {}, ruledOut: []};
  const isNone = name === 'NoneLab';
  return {
    flags: {
      ...(isNone && {lactateOrdered: false}),
      ...(name === 'LactateLab' && {lactateOrdered: isOrdered}),
      labsUnavailable: isNone && isOrdered,
    },
    ruledOut: pageOf(event, Steps.SIRS, 1).filter(
      (other) => isAnswered(event, other) && (other.name === 'NoneLab') !== isNone && !isNoLab(other.name),
    ),
  };
}

const isList = ({type}: QuestionDefinition) => type === 'modalCheckBoxList';
export const isNoneRow = ({name}: QuestionDefinition): boolean => name === 'NoneOfThesePresent';

/** Whether signs of an infection were found, none of them is there, or nobody has looked. */
export function signsOf(event: SepsisEvent): 'some' | 'none' | undefined {
  const given = pageOf(event, Steps.INFECTION, 0).filter((question) => isAnswered(event, question));
  if (given.some(isNoneRow)) return 'none';
  return given.some(isList) ? 'some' : undefined;
}

/** The answers that a new one rules out: signs, and that there are none. */
export const ruledOut = (event: SepsisEvent, {name}: QuestionDefinition): QuestionDefinition[] =>
  pageOf(event, Steps.INFECTION, 0).filter(
    (question) =>
      isAnswered(event, question) &&
      (name === 'NoneOfThesePresent' ? isList(question) : isNoneRow(question) && question.name !== name),
  );

/** Without a result of the first step nothing is decided yet. */
export function decideInfection(event: SepsisEvent): Decision {
  const sirs = outcomeOf(event, STEP_ONE_OUTCOME);
  const signs = signsOf(event);
  const decided =
    signs === 'none'
      ? sirs !== undefined && Outcomes.PATIENT_HAS_NON_INFECTIOUS_SIRS_ID
      : signs === 'some' && (sirs ?? 0) > 0 && Outcomes.PATIENT_HAS_SEPSIS_ID;
  if (!decided)
    return {outcomes: [[STEP_TWO_OUTCOME, null]], message: [Steps.INFECTION, 'EVALUATION IN PROGRESS']};
  return {
    outcomes: changedOutcome(event, STEP_TWO_OUTCOME, decided),
    message: [Steps.INFECTION, ''],
  };
}

/** The pathway ends there. */
export const isSepsisRuledOut = (event: Pick<SepsisEvent, 'answers'>): boolean =>
  outcomeOf(event, STEP_ONE_OUTCOME) === Outcomes.PATIENT_DOES_NOT_HAVE_SIRS_ID ||
  outcomeOf(event, STEP_TWO_OUTCOME) === Outcomes.PATIENT_HAS_NON_INFECTIOUS_SIRS_ID;
