import {tableReducer} from '@/core/store';

/** E-mail confirmation. Filled by the facility portal. */
export interface EmailConfirmState {
  [field: string]: unknown;
}

const start: EmailConfirmState = {};

export const reducer = tableReducer(start, {});
