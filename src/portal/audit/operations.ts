/*
 * Asks for the audit events that match a query and stores the answer as it came.
 */
import {FacilityApi} from '@/core/requests/facility';
import {setter} from '@/core/store';

import {load} from '../load';

export const setAuditScenarios = setter('SET_AUDIT_SCENARIOS');

export const updateScenarioLogs = (query: Record<string, unknown>) =>
  load(() => FacilityApi.scenarioAuditLogs(query), {done: (scenarios) => [setAuditScenarios(scenarios)]});
