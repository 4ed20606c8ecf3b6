import {logFailure} from './logger';
import {together} from './together';

type Tick = (now: Date) => void;

const ticks = new Set<Tick>();
let beat: ReturnType<typeof setTimeout> | undefined;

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

function planBeat(): void {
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
