/*
 * Turns the choices kept in the analytics state into requests, and their answers into actions on
 * that same state. An operation that asks for something reads the state once when it runs, gives
 * up without a hospital, and builds its query on `requestFor`. It then hands `load` the request
 * together with the actions for its start, success and failure. The dashboards, the row reports
 * and the spreadsheet keep separate statuses.
 */
import {FacilityApi} from '@/core/requests/facility';
import type {Action, Operation} from '@/core/store';
import {ReportStatus, ReportTypeIds} from '@/scenariomodel/constants';

import {load} from '../load';
import {requestFor} from './period';
import {rebuildDocuments} from './rebuild';
import {setBundleEvents, setCodeBlueAnalytics, setReportFilter} from './setters';
import {FileSaver, spreadsheet} from './spreadsheet';

export {setEndDate, setStartDate, updateDateType} from './period';
export * from './setters';

const {STLOADING, STFAIL, STSUCCESS} = ReportStatus;
const {CSSEPSIS, CSSTROKE, CSCODEBLUE} = ReportTypeIds;

/** Where each part of the answer goes. */
const SEPSIS_FIGURES = [
  ['SET_BUNDLE_EVENTS', 'bundle_events'],
  ['SET_OUTCOMES', 'outcomes'],
  ['SET_INFECTIONS', 'infection_list'],
  ['SET_SCENARIO_COUNTS', 'scenario_totals'],
  ['SET_SCENARIO_DAY_COUNTS', 'scenario_day_totals'],
  ['SET_TX_SCREENING_COMPLIANCE', 'transfer_screening_compliance'],
] as const;

/**
 * What sets one kind of care apart: its request, the action that carries its status, and how its
 * answer is split into actions.
 */
interface Dashboard {
  ask: typeof FacilityApi.sepsisAllAnalytics;
  status: 'SET_SEPSIS_LOAD' | 'SET_STROKE_LOAD' | 'SET_CB_LOAD';
  figures: (data: any) => readonly Action[];
}

const DASHBOARDS = new Map<number, Dashboard>([
  [
    CSSEPSIS,
    {
      ask: FacilityApi.sepsisAllAnalytics,
      status: 'SET_SEPSIS_LOAD',
      // A part that the answer lacks still gets its action, with an undefined payload.
      figures: (data) => SEPSIS_FIGURES.map(([type, name]) => ({type, payload: data?.[name]})),
    },
  ],
  [
    CSSTROKE,
    {
      ask: FacilityApi.strokeAllAnalytics,
      status: 'SET_STROKE_LOAD',
      figures: (data) => [setBundleEvents(data)],
    },
  ],
  [
    CSCODEBLUE,
    {
      ask: FacilityApi.codeblueAnalytics,
      status: 'SET_CB_LOAD',
      figures: (data) => [setCodeBlueAnalytics(data)],
    },
  ],
]);

/** The hospital whose figures the facility's reports show. Without one, nothing is asked for. */
export function updateTargetEntity(entityId: number | null | undefined): Operation<Promise<void>> {
  return async (dispatch) => {
    // The hospital goes in first, because `updateAnalytics` reads it back from the state.
    dispatch({type: 'SET_TARGET_ENTITY', payload: entityId});
    await dispatch(updateAnalytics());
  };
}

/** Asks for the figures of the chosen kind of care. `silent` leaves the old status until they are there. */
export function updateAnalytics(silent = false): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const {analytics, user} = getState();
    const {targetEntity, targetScenario, patientTypeFilter, resuscitationTypeFilter} = analytics;
    const dashboard = DASHBOARDS.get(targetScenario);
    // A kind of care that `DASHBOARDS` doesn't know ends here too, with no status touched.
    if (!targetEntity || !dashboard) return;

    const {ask, status, figures} = dashboard;
    const isCode = targetScenario === CSCODEBLUE;
    // An empty filter adds no key, since spreading an empty string adds nothing. The filter by
    // patient goes along for every kind of care on a dashboard, the one by resuscitation for code
    // blues only.
    const query = {
      ...requestFor(analytics, new Date()),
      ...(patientTypeFilter && {cbfilter: patientTypeFilter}),
      ...(isCode && resuscitationTypeFilter && {resuscitationTypeFilter}),
    };
    // Not awaited, so the request for the figures doesn't wait until the documents are rebuilt and
    // sent.
    if (isCode && user.UserLoggedIn) void dispatch(rebuildDocuments());
    await dispatch(
      load(() => ask(query), {
        loading: silent ? [] : [{type: status, payload: STLOADING}],
        done: (data) => [...figures(data), {type: status, payload: STSUCCESS}],
        // A silent request that fails still sets the failed status.
        failed: () => [{type: status, payload: STFAIL}],
      }),
    );
  };
}

/** Asks for the rows of one report. Those of the report before are gone at once. */
const report =
  (
    ask: typeof FacilityApi.sepsisReport,
    rows: 'SET_SEPSIS_REPORT' | 'SET_STROKE_REPORT' | 'SET_DT_DATA',
    cleared: readonly Action[] = [],
  ) =>
  (): Operation<Promise<void>> =>
  async (dispatch, getState) => {
    const {analytics} = getState();
    if (!analytics.targetEntity) return;
    const status = (payload: number): Action => ({type: 'SET_DT_LOADING', payload});
    const visible = (payload: boolean): Action => ({type: 'SET_DT_VISIBLE', payload});
    await dispatch(
      load(() => ask(requestFor(analytics, new Date())), {
        loading: [status(STLOADING), ...cleared, {type: rows, payload: []}, visible(false)],
        // The rows are listed before the action that shows them, so that the table doesn't open on
        // the emptied list.
        done: (data) => [{type: rows, payload: data}, status(STSUCCESS), visible(true)],
        // The table stays hidden and empty, as the `loading` actions left it.
        failed: () => [status(STFAIL)],
      }),
    );
  };

export const getSepsisReport = report(FacilityApi.sepsisReport, 'SET_SEPSIS_REPORT', [setReportFilter('')]);
export const getStrokeReport = report(FacilityApi.strokeReport, 'SET_STROKE_REPORT', [setReportFilter('')]);
/**
 * Passes nothing to clear, so the report filter stays as it was.
 */
export const getDataTableData = report(FacilityApi.sepsisAnalytics, 'SET_DT_DATA');

/**
 * Also the choice for any kind of care that `SHEETS` doesn't list.
 */
const SEPSIS_SHEET = {ask: FacilityApi.sepsisReportXLSX, name: 'Morvane Sepsis Report'};
const SHEETS = new Map<number, typeof SEPSIS_SHEET>([
  [CSSTROKE, {ask: FacilityApi.strokeReportXLSX, name: 'Morvane Stroke Report'}],
  [CSCODEBLUE, {ask: FacilityApi.codeBlueReportXLSX, name: 'Morvane Resuscitation Report'}],
]);

/** The report of the chosen kind of care as a spreadsheet. */
export function getReportXLSX(): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const {analytics} = getState();
    const {targetEntity, targetScenario, patientTypeFilter, resuscitationTypeFilter} = analytics;
    if (!targetEntity) return;
    const {ask, name} = SHEETS.get(targetScenario) ?? SEPSIS_SHEET;
    // Sent even when empty, unlike in `updateAnalytics`, but for code blues only.
    const filters = {cbfilter: patientTypeFilter, resuscitationTypeFilter};
    const query = {
      ...requestFor(analytics, new Date()),
      ...(targetScenario === CSCODEBLUE && filters),
    };
    await dispatch(
      load(() => ask(query), {
        loading: [
          {type: 'SET_XLSX_STATUS', payload: STLOADING},
          {type: 'SET_XLSX_ERROR', payload: ''},
        ],
        // `xlsx` is base64 text. If it holds 1300 bytes, `spreadsheet` cuts them into parts of
        // 512, 512 and 276.
        done({xlsx}) {
          FileSaver.savefile(spreadsheet(name, xlsx), name);
          return [{type: 'SET_XLSX_STATUS', payload: STSUCCESS}];
        },
        // What came with the failure is kept as the error; the next request starts by emptying it.
        failed: ({data}) => [
          {type: 'SET_XLSX_STATUS', payload: STFAIL},
          {type: 'SET_XLSX_ERROR', payload: data},
        ],
      }),
    );
  };
}
