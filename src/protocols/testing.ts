/** A hospital's dose table for tests. */
import {pals_json_bands_master} from './activeTable';
import type {PALSCalculation, PALSMetadata} from './types';

const ofEveryCode = pals_json_bands_master.calculations.filter(({calc_name}) =>
  ['202_ivio', '203', '301'].includes(calc_name),
);

/** With the calculations that are given, and those without which it would treat no child. */
export const tableOf = (...calculations: PALSCalculation[]): PALSMetadata => ({
  bands: [],
  calculations: [...ofEveryCode, ...calculations],
});
