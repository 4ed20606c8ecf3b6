import {FacilityApi} from '@/core/requests/facility';
import type {Operation} from '@/core/store';
import {formatTime} from '@/core/time';
import {ReportRange, ReportStatus} from '@/scenariomodel/constants';

import type {AnalyticsState} from './state';

export const resetAnalytics = () => ({type: 'RESET_ANALYTICS'}) as const;

/** Where each part of the answer goes. */
const FIGURES = [
  ['SET_BUNDLE_EVENTS', 'bundle_events'],
  ['SET_OUTCOMES', 'outcomes'],
  ['SET_INFECTIONS', 'infection_list'],
  ['SET_SCENARIO_COUNTS', 'scenario_totals'],
  ['SET_SCENARIO_DAY_COUNTS', 'scenario_day_totals'],
  ['SET_TX_SCREENING_COMPLIANCE', 'transfer_screening_compliance'],
] as const;

/** The hospital whose figures the facility's reports show. Without one, nothing is asked for. */
export function updateTargetEntity(entityId: number | null | undefined): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    dispatch({type: 'SET_TARGET_ENTITY', payload: entityId});
    if (!entityId) return;
    const status = (payload: number) => dispatch({type: 'SET_SEPSIS_LOAD', payload});
    status(ReportStatus.STLOADING);
    try {
      const {data} = await FacilityApi.sepsisAllAnalytics(requestFor(getState().analytics, new Date()))
        .promise;
      for (const [type, name] of FIGURES) dispatch({type, payload: data?.[name]});
      status(ReportStatus.STSUCCESS);
    } catch {
      status(ReportStatus.STFAIL);
    }
  };
}

function requestFor(analytics: AnalyticsState, now: Date) {
  const day = (seconds: number) => formatTime(seconds * 1000, 'YYYY-MM-DD');
  return {
    care_scenario_id: analytics.targetScenario,
    entity_id: analytics.targetEntity,
    subEntities: analytics.subEntities,
    start: day(analytics.startDate),
    end: day(analytics.endDate),
    tzoffset: now.getTimezoneOffset(),
    eightHour: analytics.dateType === ReportRange.TODAY8HR,
    twentyFourHour: analytics.dateType === ReportRange.TODAY24HR,
  };
}
