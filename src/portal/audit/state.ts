import {tableReducer} from '@/core/store';

/** Audit logs. Filled by the facility portal. */
export interface AuditState {
  [field: string]: unknown;
}

const start: AuditState = {};

export const reducer = tableReducer(start, {});
