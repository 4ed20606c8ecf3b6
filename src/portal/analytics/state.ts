import {field, sliceFields, type StateOf} from '@/core/store';
import {wholeSeconds} from '@/core/time';
import {ReportRange, ReportStatus, ReportTypeIds} from '@/scenariomodel/constants';

const DAY = 24 * 60 * 60;
const startedAt = wholeSeconds(new Date());

/** The hospital's figures. No screen of the phone shows them; sign-in asks for them, sign-out forgets them. */
const fields = {
  dateType: field<number>(ReportRange.TODAY8HR),
  /** Seconds since 1970, both ends. */
  startDate: field(startedAt - DAY),
  endDate: field(startedAt),
  targetScenario: field<number>(ReportTypeIds.CSSEPSIS),
  /** Nothing is asked for while it is empty. */
  targetEntity: field<number | null | undefined>(null, 'SET_TARGET_ENTITY'),
  subEntities: field(true),
  bundleEvents: field<unknown>(null, 'SET_BUNDLE_EVENTS'),
  outcomes: field<unknown>([], 'SET_OUTCOMES'),
  infections: field<unknown>(null, 'SET_INFECTIONS'),
  scenarioCounts: field<unknown>(null, 'SET_SCENARIO_COUNTS'),
  scenarioDayCounts: field<unknown>(null, 'SET_SCENARIO_DAY_COUNTS'),
  txScreeningCompliance: field<unknown>(null, 'SET_TX_SCREENING_COMPLIANCE'),
  sepsisLoad: field<number>(ReportStatus.STLOADING, 'SET_SEPSIS_LOAD'),
};

export type AnalyticsState = StateOf<typeof fields>;

export const {reducer} = sliceFields(fields, {}, ['RESET_ANALYTICS']);
