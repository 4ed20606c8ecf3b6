import type {Operation} from '@/core/store';
import type {Scenario} from '@/scenariomodel/types';

// What lower floors call of a running code. The code-blue engine fills these in; until then no code runs.

const nothing: Operation = () => undefined;

/** Restarts the timers of a code from their stored start times. */
export const startCBTimers = (silent = false): Operation => (void silent, nothing);

/** Stops the phone's timers without ending the code. */
export const stopCodeBlue = (leaveSocket = false): Operation => (void leaveSocket, nothing);

/** Ends the code of a phone that was away for too long. */
export const stopCodeBlueWhenTimeout = (leaveSocket = false): Operation => (void leaveSocket, nothing);

export const endCode = (navigate = true): Operation => (void navigate, nothing);

/** Restarts the timers that the open event's mode calls for. */
export const checkTimerRestart = (): Operation => nothing;

/** The accepting user takes a code over. */
export const completeHandoff = (event: Omit<Scenario, 'steps'>): Operation => (void event, nothing);
