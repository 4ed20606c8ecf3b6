/**
 * What runs while a code runs: one beat for all, right after each whole second, so that all texts change together
 * and none skips a second.
 */
import {logFailure} from '@/core/logger';
import {getState} from '@/core/runtime';

type Tick = (now: Date) => void;

const tickers = new Map<number, {event: string; tick: Tick}>();
let beat: ReturnType<typeof setTimeout> | undefined;

/** Runs every second until it is stopped, started anew, or another event is opened. */
export function startTicker(id: number, tick: Tick): void {
  tickers.set(id, {event: getState().scenario.patient_scenario_id, tick});
  planBeat();
}

export function stopTicker(id: number): void {
  tickers.delete(id);
  if (!tickers.size) clearTimeout(beat);
}

function planBeat(): void {
  clearTimeout(beat);
  beat = setTimeout(runAll, 1000 - (Date.now() % 1000));
}

function runAll(): void {
  planBeat();
  const now = new Date();
  for (const [id, ticker] of [...tickers]) {
    if (tickers.get(id) !== ticker) continue; // stopped by one before it
    if (getState().scenario.patient_scenario_id !== ticker.event) {
      stopTicker(id);
      continue;
    }
    try {
      ticker.tick(now);
    } catch (error) {
      logFailure(`The timer of question ${id} failed`, error); // the others go on
    }
  }
}
