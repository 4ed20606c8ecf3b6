/** The order of the lists of events. */
import {readTime} from '@/core/time';
import {CareScenarioIds} from '@/scenariomodel/constants';
import {Questions} from '@/scenariomodel/keys';
import {Outcomes} from '@/scenariomodel/outcomes';
import {answerOf} from '@/scenariomodel/utils';

import {getScenarioOutcome} from './outcome';
import type {EventListEntry} from './state';

type Sorter = (a: EventListEntry, b: EventListEntry) => number;

/**
 * Stands in for the whole computed priority, so neither the type nor an outcome changes it.
 */
const CODE_FROM_SERVER = 37;
/**
 * Larger than 1, so an alert moves an event up, while events with alerts keep their order among
 * themselves.
 */
const ALERT_FACTOR = 10;

/** What an outcome adds to the priority of its kind of care. */
const POINTS: Record<number, {none: number; byOutcome: ReadonlyMap<number, number>}> = {
  [CareScenarioIds.SEPSISID]: {
    none: 6,
    byOutcome: new Map<number, number>([
      [Outcomes.PATIENT_HAS_SEPTIC_SHOCK_ID, 5],
      [Outcomes.PATIENT_HAS_SEVERE_SEPSIS_ID, 4],
      [Outcomes.PATIENT_HAS_SEPSIS_ID, 3],
      [Outcomes.PATIENT_HAS_NON_INFECTIOUS_SIRS_ID, 2],
      [Outcomes.PATIENT_HAS_SIRS_ID, 1],
    ]),
  },
  [CareScenarioIds.STROKEID]: {
    none: 2,
    byOutcome: new Map<number, number>([
      [Outcomes.PATIENT_IS_AN_IV_TPA_CANDIDATE_ID, 4],
      [Outcomes.CONSIDER_IV_TPA_ID, 3],
      [Outcomes.PATIENT_IS_NOT_AN_IV_TPA_CANDIDATE_ID, 1],
    ]),
  },
};

export function eventPriority({care_scenario_id, scenario, displayAlert}: EventListEntry): number {
  const points = POINTS[scenario.typeId];
  // The points sit on top of ten times the type: typeId 2 with 4 points gives 24, or 240 with an
  // alert.
  const outcome = getScenarioOutcome(scenario);
  // An event without an outcome takes `none`: for sepsis 6, ahead of even septic shock with 5. An
  // outcome or a type that the table lacks adds 0.
  const extra = outcome ? points?.byOutcome.get(outcome.id) : points?.none;
  const priority =
    care_scenario_id === CareScenarioIds.CODEBLUEID ? CODE_FROM_SERVER : 10 * scenario.typeId + (extra ?? 0);
  return displayAlert ? ALERT_FACTOR * priority : priority;
}

/**
 * Without a readable time an entry counts as the oldest: last in the archive, first among active
 * entries that tie.
 */
const created = ({created_on}: EventListEntry): number => readTime(created_on)?.getTime() ?? 0;

/** The time that orders events of the same priority. A heart attack has none. */
function sortClock(entry: EventListEntry): number | undefined {
  if (entry.care_scenario_id === CareScenarioIds.CODEBLUEID) return created(entry);
  const {typeId, answers} = entry.scenario;
  const clock =
    typeId === CareScenarioIds.SEPSISID
      ? answerOf(answers, Questions.SEPSIS_TIME_ZERO)?.answer
      : typeId === CareScenarioIds.STROKEID && answerOf(answers, Questions.STROKE_LAST_NORMAL)?.SelectionText;
  // Other types give `false` and an unanswered question gives nothing; both become null here,
  // which leaves the entry without a clock.
  return readTime(clock || null)?.getTime();
}

/** The most urgent first. */
export const activeSorter: Sorter = (a, b) => {
  const priority = eventPriority(b) - eventPriority(a);
  if (priority) return priority;
  const [first, second] = [sortClock(a), sortClock(b)];
  // The earlier clock comes first, as more time has passed since.
  if (first !== undefined && second !== undefined) return first - second;
  // An entry without a clock goes ahead of one that has it.
  if (first !== undefined) return 1;
  if (second !== undefined) return -1;
  return created(a) - created(b);
};

/** The newest first. */
export const archivedSorter: Sorter = (a, b) => created(b) - created(a);

/** Orders one patient's events: active ones by urgency, then the others. */
export const emrViewSorter: Sorter = (a, b) => {
  // Reads the status of the entry, not that of its scenario.
  const [first, second] = [a, b].map(({status}) => status === 'active');
  if (first && second) return activeSorter(a, b);
  if (!first && !second) return archivedSorter(a, b);
  return first ? -1 : 1;
};
