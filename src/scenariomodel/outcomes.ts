/** What an event came to: the ids that are stored and sent, their texts, and the line that lists show. */
import {weakMapMemoize} from 'reselect';

import {readTime, utcText} from '@/core/time';

import {CareScenarioIds} from './constants';
import {isStruckOut} from './document/marks';
import {endOfFibrinolysis, isFibrinolysisGiven} from './fibrinolysis';
import {CodeEnds, Questions, ScenarioKeys} from './keys';
import {endOfTpaWindow, isTpaOrdered} from './strokeDrug';
import type {AnswerUser, OutcomeKey, OutcomeRecord, Scenario, ScenarioAnswers} from './types';
import {answerOf} from './utils';

export const Outcomes = {
  OUTCOME_PENDING_ID: -1,
  PATIENT_HAS_SIRS_ID: 1,
  PATIENT_DOES_NOT_HAVE_SIRS_ID: 2,
  PATIENT_CURRENTLY_DOES_NOT_HAVE_SIRS_ID: 3,
  PATIENT_HAS_SEPSIS_ID: 4,
  PATIENT_HAS_NON_INFECTIOUS_SIRS_ID: 5,
  PATIENT_HAS_SEVERE_SEPSIS_OR_SEPTIC_SHOCK_ID: 6,
  PATIENT_HAS_SEVERE_SEPSIS_ID: 7,
  PATIENT_HAS_SEPTIC_SHOCK_ID: 8,
  PATIENT_IS_NOT_AN_IV_TPA_CANDIDATE_ID: 9,
  PATIENT_IS_AN_IV_TPA_CANDIDATE_ID: 10,
  CONSIDER_IV_TPA_ID: 11,
  PATIENT_HAS_NON_SEVERE_SEPSIS_ID: 12,
  PATIENT_REVIVED_ID: 13,
  PATIENT_DECEASED_ID: 14,
  THREE_HOUR_BUNDLE_COMPLETE_ID: 15,
  SIX_HOUR_BUNDLE_COMPLETE_ID: 16,
  HEART_ATTACK_STEMI_OUTCOME_ID: 50,
  HEART_ATTACK_NON_STEMI_OUTCOME_ID: 51,
  HEART_ATTACK_PCI_ONLY_ID: 52,
  HEART_ATTACK_PCI_COMPLETE_ID: 53,
  HEART_ATTACK_FIBRONLYTIC_CANDIDATE_ID: 54,
  HEART_ATTACK_NOT_A_FIBRONLYTIC_CANDIDATE_ID: 55,
  HEART_ATTACK_FIBRONLYTIC_THERAPY_COMPLETE_ID: 56,
  HEART_ATTACK_HIGH_RISK_HEART_SCORE_ID: 57,
  HEART_ATTACK_INTERMEDIATE_RISK_HEART_SCORE_ID: 58,
  HEART_ATTACK_LOW_RISK_HEART_SCORE_ID: 59,
  HEART_ATTACK_NO_SYMPTOMS_ID: 60,
  HEART_ATTACK_RUN_HEART_SCORE_ID: 61,
  HEART_ATTACK_FIBRONLYTIC_THERAPY_INITIATED_ID: 62,
  HEART_ATTACK_PCI_INITIATED_ID: 63,
} as const;

export const OUTCOME_PENDING = 'Outcome Pending';
export const THREE_HOUR_BUNDLE_COMPLETE = 'THREE HOUR BUNDLE COMPLETE';
export const SIX_HOUR_BUNDLE_COMPLETE = 'SIX HOUR BUNDLE COMPLETE';

const TEXTS = new Map<number, string>([
  [Outcomes.PATIENT_HAS_SIRS_ID, 'PATIENT HAS SIRS'],
  [Outcomes.PATIENT_DOES_NOT_HAVE_SIRS_ID, 'PATIENT DOES NOT HAVE SIRS'],
  [Outcomes.PATIENT_CURRENTLY_DOES_NOT_HAVE_SIRS_ID, 'PATIENT MAY HAVE SIRS'],
  [Outcomes.PATIENT_HAS_SEPSIS_ID, 'PATIENT HAS SEPSIS'],
  [Outcomes.PATIENT_HAS_NON_INFECTIOUS_SIRS_ID, 'PATIENT HAS NON-INFECTIOUS SIRS'],
  [Outcomes.PATIENT_HAS_SEVERE_SEPSIS_OR_SEPTIC_SHOCK_ID, 'PATIENT HAS SEVERE SEPSIS OR SEPTIC SHOCK'],
  [Outcomes.PATIENT_HAS_SEVERE_SEPSIS_ID, 'PATIENT HAS SEVERE SEPSIS'],
  [Outcomes.PATIENT_HAS_SEPTIC_SHOCK_ID, 'PATIENT HAS SEPTIC SHOCK'],
  [Outcomes.PATIENT_IS_NOT_AN_IV_TPA_CANDIDATE_ID, 'PATIENT IS NOT AN IV TPA CANDIDATE'],
  [Outcomes.PATIENT_IS_AN_IV_TPA_CANDIDATE_ID, 'PATIENT IS AN IV TPA CANDIDATE'],
  [Outcomes.CONSIDER_IV_TPA_ID, 'CONSIDER IV TPA'],
  [Outcomes.PATIENT_HAS_NON_SEVERE_SEPSIS_ID, 'PATIENT HAS SEPSIS'],
  [Outcomes.PATIENT_REVIVED_ID, 'PATIENT RESUSCITATED'],
  [Outcomes.PATIENT_DECEASED_ID, 'PATIENT DECEASED'],
  [Outcomes.THREE_HOUR_BUNDLE_COMPLETE_ID, THREE_HOUR_BUNDLE_COMPLETE],
  [Outcomes.SIX_HOUR_BUNDLE_COMPLETE_ID, SIX_HOUR_BUNDLE_COMPLETE],
  [Outcomes.HEART_ATTACK_STEMI_OUTCOME_ID, 'STEMI'],
  [Outcomes.HEART_ATTACK_NON_STEMI_OUTCOME_ID, 'NON-STEMI'],
  [Outcomes.HEART_ATTACK_PCI_ONLY_ID, 'PCI ONLY'],
  [Outcomes.HEART_ATTACK_PCI_COMPLETE_ID, 'PCI COMPLETE'],
  [Outcomes.HEART_ATTACK_FIBRONLYTIC_CANDIDATE_ID, 'FIBRONLYTIC CANDIDATE'],
  [Outcomes.HEART_ATTACK_NOT_A_FIBRONLYTIC_CANDIDATE_ID, 'NOT A FIBRONLYTIC CANDIDATE'],
  [Outcomes.HEART_ATTACK_FIBRONLYTIC_THERAPY_COMPLETE_ID, 'FIBRONLYTIC THERAPY COMPLETE'],
  [Outcomes.HEART_ATTACK_HIGH_RISK_HEART_SCORE_ID, 'HIGH RISK HEART SCORE'],
  [Outcomes.HEART_ATTACK_INTERMEDIATE_RISK_HEART_SCORE_ID, 'INTERMEDIATE RISK HEART SCORE'],
  [Outcomes.HEART_ATTACK_LOW_RISK_HEART_SCORE_ID, 'LOW RISK HEART SCORE'],
  [Outcomes.HEART_ATTACK_NO_SYMPTOMS_ID, 'NO SYMPTOMS'],
  [Outcomes.HEART_ATTACK_RUN_HEART_SCORE_ID, 'RUN HEART SCORE'],
  [Outcomes.HEART_ATTACK_FIBRONLYTIC_THERAPY_INITIATED_ID, 'FIBRONLYTIC THERAPY INITIATED'],
  [Outcomes.HEART_ATTACK_PCI_INITIATED_ID, 'PCI INITIATED'],
]);

export const outcomeIdToString = (id: number | null | undefined): string => TEXTS.get(id!) ?? OUTCOME_PENDING;

export const getOutcome = (id: number) => ({id, text: outcomeIdToString(id)});

/** The later of two outcomes or answers; the first one when neither is later. */
export function getLatestOutcome<Entry extends {time?: string}>(a: Entry, b: Entry): Entry {
  const [first, second] = [readTime(a?.time), readTime(b?.time)];
  return first && second && first < second ? b : a;
}

/**
 * The drug, once it was given. A candidate who hasn't got it when 12 hours have passed is left to the catheter: a
 * decision for the drug clears the one for the catheter, so where both stand, the catheter came later.
 */
function heartAttackTreatment(answers: ScenarioAnswers): OutcomeRecord | undefined {
  const decision = answers[ScenarioKeys.STEP_FOUR_OUTCOME];
  return (
    answers[ScenarioKeys.STEP_FOUR_SECONDARY_OUTCOME] ??
    answers[ScenarioKeys.STEP_THREE_SECONDARY_OUTCOME] ??
    (decision?.id === Outcomes.HEART_ATTACK_FIBRONLYTIC_CANDIDATE_ID ? decision : undefined)
  );
}

type ListedEvent = Pick<Scenario, 'typeId' | 'answers'> & Partial<Pick<Scenario, 'custom' | 'status'>>;

interface Limit {
  since: Date | null;
  change: readonly [OutcomeKey, number];
}

/** From when on it is too late for the event's drug, and what holds then. */
function limitOf({typeId, answers}: ListedEvent): Limit | undefined {
  if (typeId === CareScenarioIds.STROKEID)
    return {
      since: endOfTpaWindow(answers),
      change: [ScenarioKeys.STEP_ONE_OUTCOME, Outcomes.PATIENT_IS_NOT_AN_IV_TPA_CANDIDATE_ID],
    };
  const isStemi = answers[ScenarioKeys.STEP_THREE_OUTCOME]?.id === Outcomes.HEART_ATTACK_STEMI_OUTCOME_ID;
  if (typeId === CareScenarioIds.HEARTATTACKID && isStemi && !isFibrinolysisGiven({answers}))
    return {
      since: endOfFibrinolysis(answers),
      change: [ScenarioKeys.STEP_THREE_SECONDARY_OUTCOME, Outcomes.HEART_ATTACK_PCI_ONLY_ID],
    };
  return undefined;
}

/** The answers by which it is too late. */
const DECIDING = [Questions.STROKE_LAST_NORMAL, Questions.HEART_ATTACK_ONSET, Questions.ST_ELEVATION];

/**
 * What the time alone has decided of an event that goes on, where it isn't stored yet. It bears the time of the limit,
 * or that of the answer by which the limit was found to have passed.
 */
export function dueOutcome(event: ListedEvent, now: Date) {
  const limit = event.status === 'active' && event.answers ? limitOf(event) : undefined;
  if (!limit?.since || limit.since > now) return undefined;
  const [key, id] = limit.change;
  if (event.answers[key]?.id === id) return undefined;
  const answered = DECIDING.map((question) => ({time: event.answers[question]?.time ?? ''}));
  return {change: limit.change, ...answered.reduce(getLatestOutcome, {time: utcText(limit.since)})};
}

/** An outcome as it is stored. What a time limit has decided bears its time. */
export function outcomeRecord(
  event: ListedEvent,
  key: OutcomeKey,
  id: number | null | undefined,
  user: AnswerUser,
): OutcomeRecord | null {
  if (id == null) return null;
  const due = dueOutcome(event, new Date());
  const isDue = due?.change[0] === key && due.change[1] === id;
  return {id, user, time: isDue ? due.time : utcText()};
}

/**
 * The event with the outcomes that hold at a time. Its owner's phone stores them only while it shows the event, so
 * whatever says something of an event asks here.
 */
export function eventAt<Event extends ListedEvent>(event: Event, now: Date): Event {
  const due = dueOutcome(event, now);
  return due ? (withOutcome(event, ...due.change, due.time) as Event) : event;
}

/** It stays the same event until something changes, so that no screen is drawn anew. */
const withOutcome = weakMapMemoize((event: ListedEvent, key: OutcomeKey, id: number, time: string) => ({
  ...event,
  answers: {...event.answers, [key]: {id, time}},
}));

/** The outcome of an event as lists show it. */
export function getEventsOutcome(event: ListedEvent, now = new Date()): string {
  const answers = eventAt(event, now).answers ?? {};
  const textOf = (...keys: OutcomeKey[]): string | undefined => {
    const outcome = keys.map((key) => answers[key]).find((record) => record != null);
    return outcome && outcomeIdToString(outcome.id);
  };

  switch (event.typeId) {
    case CareScenarioIds.SEPSISID:
    case CareScenarioIds.SEPSISEMRID:
      return (
        textOf(
          ScenarioKeys.STEP_FOUR_OUTCOME,
          ScenarioKeys.STEP_THREE_OUTCOME,
          ScenarioKeys.STEP_TWO_OUTCOME,
          ScenarioKeys.STEP_ONE_OUTCOME,
        ) ?? OUTCOME_PENDING
      );
    case CareScenarioIds.STROKEID:
      // the decision that led to the order stands, whatever was found out since
      if (isTpaOrdered(event)) return textOf(ScenarioKeys.STEP_FOUR_OUTCOME) ?? OUTCOME_PENDING;
      return textOf(ScenarioKeys.STEP_ONE_OUTCOME, ScenarioKeys.STEP_FOUR_OUTCOME) ?? OUTCOME_PENDING;
    case CareScenarioIds.CODEBLUEID: {
      const ended = endOfCode(answers);
      if (ended === undefined) return OUTCOME_PENDING;
      return outcomeIdToString(
        ended === CodeEnds.RESUSCITATED ? Outcomes.PATIENT_REVIVED_ID : Outcomes.PATIENT_DECEASED_ID,
      );
    }
    case CareScenarioIds.HEARTATTACKID: {
      const main = textOf(ScenarioKeys.STEP_THREE_OUTCOME, ScenarioKeys.STEP_ONE_OUTCOME);
      const treatment = heartAttackTreatment(answers);
      const text = treatment && outcomeIdToString(treatment.id);
      if (main) return text ? `${main}-${text}` : main;
      // a drug that was given is named also while the findings are looked at again
      const given = isFibrinolysisGiven({answers}) ? text : undefined;
      return given ?? textOf(ScenarioKeys.STEP_FIVE_OUTCOME) ?? OUTCOME_PENDING;
    }
    default:
      return OUTCOME_PENDING;
  }
}

/**
 * One of `CodeEnds`. None once a pulse was lost again, because such a patient is being resuscitated, and none if it was
 * struck out.
 */
export function endOfCode(answers: ScenarioAnswers): number | undefined {
  const id = Questions.OUTCOME;
  const {answer, history, time} = answerOf(answers, id) ?? {};
  const row = history?.length ? {id: `${id}-${history.length - 1}`, time: history.at(-1)!.time} : {id, time};
  return isStruckOut(answers, {id, type: 'cbOutcome'}, row) ? undefined : (answer ?? undefined);
}
