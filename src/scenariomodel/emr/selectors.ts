/** What the record system says of the open event's patient. Each read is worked out once for a record. */
import {createSelector} from 'reselect';

import type {StoreState} from '@/core/store';
import {readTime} from '@/core/time';

import {ScenarioKeys} from '../keys';
import type {EmrLab, EmrMedOrder, EmrPatient, EmrVital} from './types';
import {VitalTypes} from './vitalTypes';

/** Readings that were taken together, in the order of the record. */
export type VitalSet = readonly EmrVital[];

const NO_SET: VitalSet = [];
const NO_MEDS: readonly EmrMedOrder[] = [];
const IN_A_COMPLETE_SET: readonly number[] = [
  VitalTypes.TEMP_ID,
  VitalTypes.HEART_RATE_ID,
  VitalTypes.RESP_RATE_ID,
];

const millis = (time: unknown): number => readTime(time)?.getTime() ?? -Infinity;
const isGiven = (value: unknown) => value != null && value !== '';

const byTime =
  (direction: 1 | -1) =>
  <Item>(records: readonly Item[], timeOf: (record: Item) => unknown): Item | null => {
    const rank = (record: Item) => {
      const time = readTime(timeOf(record));
      return time ? direction * time.getTime() : -Infinity;
    };
    return records.reduce<Item | null>(
      (best, record) => (best === null || rank(record) > rank(best) ? record : best),
      null,
    );
  };

/** Of several records with the same time the first counts, and one without a time only when it is alone. */
const newestOf = byTime(1);
export const oldestOf = byTime(-1);

const getFullPatient = (state: StoreState): EmrPatient | null => state.emr.fullPatient;

const getVitalTime = (state: StoreState): string | null | undefined =>
  state.scenario.custom[ScenarioKeys.VITAL_SET_TIME];

const getAllVitals = createSelector(
  [getFullPatient],
  (patient): readonly EmrVital[] => patient?.vitals ?? [],
);

const getUsableVitals = createSelector([getAllVitals], (vitals) =>
  vitals.filter(({read_at, reading}) => readTime(read_at) && isGiven(reading)),
);

const getVitalTimes = createSelector([getUsableVitals], (vitals) =>
  [...new Set(vitals.map(({read_at}) => read_at))].sort((a, b) => millis(b) - millis(a)),
);

const getVitalSets = createSelector([getUsableVitals], (vitals): ReadonlyMap<string, VitalSet> => {
  const sets = new Map<string, EmrVital[]>();
  for (const vital of vitals) sets.set(vital.read_at, [...(sets.get(vital.read_at) ?? []), vital]);
  return sets;
});

/** How many of them are a temperature, a heart rate or a respiration rate. */
const criteriaIn = (set: VitalSet) =>
  set.filter(({vitals_type_id}) => IN_A_COMPLETE_SET.includes(vitals_type_id)).length;

const getLastCompleteSet = createSelector([getVitalTimes, getVitalSets], (times, sets): VitalSet => {
  const newestFirst = times.map((time) => sets.get(time)!);
  const isComplete = (set: VitalSet) => criteriaIn(set) === IN_A_COMPLETE_SET.length;
  return newestFirst.find(isComplete) ?? newestFirst.find(criteriaIn) ?? newestFirst[0] ?? NO_SET;
});

const getVitals = createSelector(
  [getVitalTime, getVitalSets, getLastCompleteSet],
  (chosen, sets, lastComplete): VitalSet => (chosen ? sets.get(chosen) : undefined) ?? lastComplete,
);

const getBloodPressures = createSelector([getUsableVitals], (vitals) =>
  vitals
    .filter(({vitals_type_id}) => vitals_type_id === VitalTypes.BLOOD_PRESSURE_ID)
    .sort((a, b) => millis(a.read_at) - millis(b.read_at)),
);

const getLatestPatientWeight = createSelector([getAllVitals], (vitals) =>
  newestOf(
    vitals.filter(({vitals_type_id}) => vitals_type_id === VitalTypes.WEIGHT_ID),
    ({read_at}) => read_at,
  ),
);

const getLabOrders = createSelector([getFullPatient], (patient): readonly EmrLab[] =>
  (patient?.labs ?? []).filter(({LabDate}) => readTime(LabDate)),
);

const getLabs = createSelector([getLabOrders], (orders) => orders.filter(({Value}) => isGiven(Value)));

const givenKinds = (_: StoreState, kinds: readonly number[]) => kinds;

/** The results of some kinds. */
const getLabsOf = createSelector([getLabs, givenKinds], (labs, kinds) =>
  labs.filter(({InternalAnalyteID}) => kinds.includes(InternalAnalyteID as number)),
);

const getMeds = createSelector([getFullPatient], (patient) => patient?.iv_med_orders ?? NO_MEDS);

const givenId = (_: StoreState, id: number): number => id;

const getLatestLab = createSelector([getLabs, givenId], (labs, analyte) =>
  newestOf(
    labs.filter(({InternalAnalyteID}) => InternalAnalyteID === analyte),
    ({LabDate}) => LabDate,
  ),
);

const getLatestLabOrder = createSelector([getLabOrders, givenId], (orders, type) =>
  newestOf(
    orders.filter(({InternalTypeID}) => InternalTypeID === type),
    ({LabDate}) => LabDate,
  ),
);

/** The first order of its kind, in spite of the name: treatment counts from there. */
const getLatestMed = createSelector([getMeds, givenId], (meds, type) =>
  oldestOf(
    meds.filter(({InternalTypeID}) => InternalTypeID === type),
    ({created_date}) => created_date,
  ),
);

export const EmrPatientSelectors = {
  getFullPatient,
  getVitalTime,
  getVitalTimes,
  getVitalSets,
  getLastCompleteSet,
  /** The readings that answer the questions of sepsis: the chosen set, else the newest complete one. */
  getVitals,
  getBloodPressures,
  getLatestPatientWeight,
  getLabs,
  getLabsOf,
  getLabOrders,
  getLatestLab,
  getLatestLabOrder,
  getMeds,
  getLatestMed,
};
