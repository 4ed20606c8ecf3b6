import {field, sliceFields, type StateOf} from '@/core/store';
import {wholeSeconds} from '@/core/time';
import {ReportRange, ReportStatus, ReportTypeIds} from '@/scenariomodel/constants';

const DAY = 24 * 60 * 60;
const startedAt = wholeSeconds(new Date());

/** A figure or a list of rows, kept as the server sends it. */
const received = (start?: unknown) => start;

/** For the hospital's portal: its figures. No screen of the phone shows them. */
const fields = {
  dateType: field(ReportRange.TODAY8HR as number, 'SET_DATE_TYPE'),
  screeningPeriod: field('DAY', 'SET_SCREENING_PERIOD'),
  /** Seconds since 1970, both ends. */
  startDate: field(startedAt - DAY, 'SET_START_DATE'),
  endDate: field(startedAt, 'SET_END_DATE'),
  targetScenario: field(ReportTypeIds.CSSEPSIS as number, 'SET_TARGET_SCENARIO'),
  /** Nothing is asked for while it is empty. */
  targetEntity: field(null as number | null | undefined, 'SET_TARGET_ENTITY'),
  subEntities: field(true),
  outMessage: field(''),
  /** Those of strokes are their whole answer. */
  bundleEvents: field(received(null), 'SET_BUNDLE_EVENTS'),
  outcomes: field(received([]), 'SET_OUTCOMES'),
  infections: field(received(null), 'SET_INFECTIONS'),
  scenarioCounts: field(received(null), 'SET_SCENARIO_COUNTS'),
  scenarioDayCounts: field(received(null), 'SET_SCENARIO_DAY_COUNTS'),
  txScreeningCompliance: field(received(null), 'SET_TX_SCREENING_COMPLIANCE'),
  preNihScores: field(received(), 'SET_PRE_NIH_SCORES'),
  codeblue: field(received({events: [], rythms: []}), 'SET_CB_ANALYTICS'),
  sepsisLoad: field(ReportStatus.STLOADING as number, 'SET_SEPSIS_LOAD'),
  strokeLoad: field(ReportStatus.STLOADING as number, 'SET_STROKE_LOAD'),
  codeblueLoad: field(ReportStatus.STLOADING as number, 'SET_CB_LOAD'),
  dataTableData: field(received([]), 'SET_DT_DATA'),
  sepsisReport: field(received([]), 'SET_SEPSIS_REPORT'),
  strokeReport: field(received([]), 'SET_STROKE_REPORT'),
  /** Of whichever of the three lists above was asked for last. */
  dataTableLoad: field(ReportStatus.STSUCCESS as number, 'SET_DT_LOADING'),
  dataTableVisible: field(false, 'SET_DT_VISIBLE'),
  reportFilter: field('', 'SET_REPORT_FILTER'),
  xlsxStatus: field(ReportStatus.STSUCCESS as number, 'SET_XLSX_STATUS'),
  xlsxError: field(received(''), 'SET_XLSX_ERROR'),
  cbReportVisible: field(false, 'SET_CB_REPORT_VISIBLE'),
  strokeReportVisible: field(false, 'SET_STROKE_REPORT_VISIBLE'),
  /** Empty: all kinds. */
  resuscitationTypeFilter: field('', 'SET_RESUS_TYPE_FILTER'),
  patientTypeFilter: field('', 'SET_PATIENT_FILTER'),
};

export type AnalyticsState = StateOf<typeof fields>;

export const {reducer} = sliceFields(
  fields,
  {SET_BUNDLES: (state: AnalyticsState, _: unknown) => state}, // its name is taken, and it changes nothing
  ['RESET_ANALYTICS'],
);
