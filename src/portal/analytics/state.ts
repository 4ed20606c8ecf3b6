import {field, sliceFields, type StateOf} from '@/core/store';
import {wholeSeconds} from '@/core/time';
import {ReportRange, ReportStatus, ReportTypeIds} from '@/scenariomodel/constants';

const DAY = 24 * 60 * 60;
const startedAt = wholeSeconds(new Date());

/** The hospital's figures. No screen of the phone shows them; sign-in asks for them, sign-out forgets them. */
const fields = {
  dateType: field(ReportRange.TODAY8HR as number),
  /** Seconds since 1970, both ends. */
  startDate: field(startedAt - DAY),
  endDate: field(startedAt),
  targetScenario: field(ReportTypeIds.CSSEPSIS as number),
  /** Nothing is asked for while it is empty. */
  targetEntity: field(null as number | null | undefined, 'SET_TARGET_ENTITY'),
  subEntities: field(true),
  bundleEvents: field(null as unknown, 'SET_BUNDLE_EVENTS'),
  outcomes: field([] as unknown, 'SET_OUTCOMES'),
  infections: field(null as unknown, 'SET_INFECTIONS'),
  scenarioCounts: field(null as unknown, 'SET_SCENARIO_COUNTS'),
  scenarioDayCounts: field(null as unknown, 'SET_SCENARIO_DAY_COUNTS'),
  txScreeningCompliance: field(null as unknown, 'SET_TX_SCREENING_COMPLIANCE'),
  sepsisLoad: field(ReportStatus.STLOADING as number, 'SET_SEPSIS_LOAD'),
};

export type AnalyticsState = StateOf<typeof fields>;

export const {reducer} = sliceFields(fields, {}, ['RESET_ANALYTICS']);
