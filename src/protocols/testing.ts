/** A hospital's dose table for tests. */
import type {PALSCalculation, PALSMetadata} from './types';

export const tableOf = (...calculations: PALSCalculation[]): PALSMetadata => ({bands: [], calculations});
