import {logFailure} from './logger';
import {together} from './together';

type Tick = (now: Date) => void;

const ticks = new Set<Tick>();
let beat: ReturnType<typeof setTimeout> | undefined;
let plannedAt = 0;

/**
 * One beat for everything that changes with time, right after each whole second. So the phone draws once, and no clock
 * skips a second. Returns a function that stops it.
 */
export function eachSecond(tick: Tick): () => void {
  const own: Tick = (now) => tick(now);
  if (!ticks.size) planBeat();
  ticks.add(own);
  return () => {
    ticks.delete(own);
    if (!ticks.size) clearTimeout(beat);
  };
}

/**
 * When the network sets an iPhone's clock back, its timers stand still until the clock has caught up. Whatever else wakes
 * the app calls this, and the beat goes on.
 */
export function keepBeating(): void {
  if (!ticks.size || Date.now() >= plannedAt) return;
  clearTimeout(beat);
  runAll();
}

function planBeat(): void {
  plannedAt = Date.now();
  beat = setTimeout(runAll, 1000 - (Date.now() % 1000));
}

function runAll(): void {
  planBeat();
  const now = new Date();
  together(() => {
    for (const tick of [...ticks]) {
      if (!ticks.has(tick)) continue; // ended by one before it
      try {
        tick(now);
      } catch (error) {
        logFailure('A clock failed', error); // the others go on
      }
    }
  });
}
