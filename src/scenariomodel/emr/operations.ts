import type {Operation, StoreState} from '@/core/store';

export * from './reload';
export * from './setters';

/** The readings of the chosen set of vitals. The patient screens fill this in. */
export const getVitals = (state: StoreState): unknown[] => (void state, []);

/** Builds the lists of a hospital's patients with their events anew, with or without a further page. */
export const generatePatientEventList = (loadMore = true): Operation => (void loadMore, () => undefined);

/** Starts to load the hospital's patients. */
export const getPatientList = (): Operation => () => undefined;
