/** What runs while a code runs, by the id of its question. */
import {eachSecond} from '@/core/eachSecond';
import {getState} from '@/core/runtime';

const tickers = new Map<number, () => void>();

/** Runs every second until it is stopped, started anew, or another event is opened. */
export function startTicker(id: number, tick: (now: Date) => void): void {
  stopTicker(id);
  const event = getState().scenario.patient_scenario_id;
  const run = (now: Date) => (getState().scenario.patient_scenario_id === event ? tick(now) : stopTicker(id));
  tickers.set(id, eachSecond(run));
}

export function stopTicker(id: number): void {
  tickers.get(id)?.();
  tickers.delete(id);
}
