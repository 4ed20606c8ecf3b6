/** The reminders of the pathways' deadlines, as data. */
import {inRoom} from '@/core/push/texts';
import {CareTypeIds, type NoticeSlot} from '@/core/storageKeys';
import type {Questions} from '@/scenariomodel/keys';
import type {Scenario, ScenarioAnswers} from '@/scenariomodel/types';

const {SEPSIS_CARE_TYPE_ID, SEPSIS_EMR_CARE_TYPE_ID, STROKE_CARE_TYPE_ID, HEART_ATTACK_CARE_TYPE_ID} =
  CareTypeIds;

/** What a reminder says of the patient. */
export interface Patient {
  initials: string;
  room: string;
}

/**
 * One reminder of a pathway. `slot` is the key of the notice, while `title` and `body` make up its
 * text. The body is a function because room and initials belong to the event.
 */
export interface Slot {
  slot: NoticeSlot;
  /** After the pathway's start time. */
  minutes: number;
  title: string;
  body(patient: Patient): string;
  /** Left out: whenever the pathway has reminders at all. */
  isDue?(answers: ScenarioAnswers): boolean;
}

interface Pathway {
  careTypes: readonly number[];
  /** When the deadlines started to count, as it was answered. */
  start(answers: ScenarioAnswers): unknown;
  /**
   * Decides for the pathway as a whole. A slot's own `isDue` can only narrow this down further.
   */
  isDue(event: Pick<Scenario, 'answers' | 'custom'>): boolean;
  slots: readonly Slot[];
}

// Names of the floor above: the compiler holds the numbers to them.
const TIME_ZERO: typeof Questions.SEPSIS_TIME_ZERO = 2164;
const LAST_NORMAL: typeof Questions.STROKE_LAST_NORMAL = 5104;
const ARRIVAL: typeof Questions.HEART_ATTACK_ARRIVAL = 51050;

/**
 * Ids of outcomes, compared with the `id` of a step's outcome. Unlike the question numbers above,
 * nothing ties them to the scenario model, so a change there has to be repeated here by hand.
 */
const HAS_SIRS = 1;
const NO_SIRS = 2;
const NON_INFECTIOUS_SIRS = 5;
const NO_TPA_CANDIDATE = 9;
const NON_SEVERE_SEPSIS = 12;

/** Half an hour before a deadline. */
const approaching = (kind: string, deadline: string) => ({
  // Holds for slots whose `minutes` lie 30 below the deadline: 150 for 3 hours (180), 330 for 6
  // hours (360), 240 for 4.5 hours (270). Change the minutes and this sentence becomes untrue.
  body: ({room}: Patient) =>
    `${kind} patient is 30 minutes away from ${deadline}${inRoom(room)}. Select to view pending interventions.`,
});

const heartAttackMark = (slot: NoticeSlot, minutes: number): Slot => ({
  slot,
  minutes,
  title: `Heart Attack ${minutes} minute window approaching`,
  // Empty initials add nothing, not even a space; "AB" gives "Heart Attack AB".
  body: ({initials, room}) =>
    `Heart Attack${initials && ` ${initials}`}${inRoom(room)}. Select to open event.`,
});

const sepsis: Pathway = {
  careTypes: [SEPSIS_CARE_TYPE_ID, SEPSIS_EMR_CARE_TYPE_ID],
  start: (answers) => answers[TIME_ZERO]?.answer,
  isDue({answers}) {
    // The highest step with an outcome counts, whatever the times: with steps one and two
    // answered, step two decides.
    const latest =
      answers.stepFourOutcome ?? answers.stepThreeOutcome ?? answers.stepTwoOutcome ?? answers.stepOneOutcome;
    return latest != null && ![HAS_SIRS, NO_SIRS, NON_INFECTIOUS_SIRS].includes(latest.id);
  },
  slots: [
    {
      slot: 'SEPSIS_THREE_HOUR_NOTICE',
      minutes: 150,
      title: 'Sepsis 3 Hour Bundle Approaching',
      ...approaching('Sepsis', '3 Hour Bundle'),
      isDue: (answers) => answers.threeHourBundleCompleteOutcome == null,
    },
    {
      slot: 'SEPSIS_SIX_HOUR_NOTICE',
      minutes: 330,
      title: 'Sepsis 6 Hour Bundle Approaching',
      ...approaching('Sepsis', '6 Hour Bundle'),
      // Needs an outcome of step three other than 12. With 12 there, the 3 hour reminder can still
      // be due, but this one can't.
      isDue: ({sixHourBundleCompleteOutcome, stepThreeOutcome}) =>
        sixHourBundleCompleteOutcome == null &&
        stepThreeOutcome != null &&
        stepThreeOutcome.id !== NON_SEVERE_SEPSIS,
    },
  ],
};

const stroke: Pathway = {
  careTypes: [STROKE_CARE_TYPE_ID],
  start: (answers) => answers[LAST_NORMAL]?.SelectionText,
  isDue({answers: {stepOneOutcome: first, stepFourOutcome: fourth}, custom}) {
    // The later outcome counts, and a missing time sorts before every other. On a tie the first
    // step wins; the fourth stands in only where there is no first.
    const latest = (first?.time ?? '') < (fourth?.time ?? '') ? fourth : (first ?? fourth);
    return latest != null && latest.id !== NO_TPA_CANDIDATE && !custom.tpaOrdered;
  },
  slots: [
    {
      slot: 'STROKE_NORMAL_NOTICE',
      minutes: 150,
      title: 'Stroke 3 Hour Window Approaching',
      ...approaching('Stroke', '3 hour window'),
    },
    {
      slot: 'STROKE_FOUR_HOUR_NOTICE',
      minutes: 240,
      title: 'Stroke 4.5 Hour Window Approaching',
      ...approaching('Stroke', '4.5 hour window'),
    },
  ],
};

const heartAttack: Pathway = {
  careTypes: [HEART_ATTACK_CARE_TYPE_ID],
  start: (answers) => answers[ARRIVAL]?.selectionText,
  // No outcome holds these back, and the slots have no condition of their own.
  isDue: () => true,
  slots: [
    heartAttackMark('HEART_ATTACK_30_MINUTE', 30),
    heartAttackMark('HEART_ATTACK_60_MINUTE', 60),
    heartAttackMark('HEART_ATTACK_90_MINUTE', 90),
  ],
};

export const pathways: readonly Pathway[] = [sepsis, stroke, heartAttack];
