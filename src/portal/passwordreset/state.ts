import {tableReducer} from '@/core/store';

/** Password reset with a token. Filled by the facility portal. */
export interface PasswordResetState {
  [field: string]: unknown;
}

const start: PasswordResetState = {};

export const reducer = tableReducer(start, {});
