/** As long as the second tap of a thumb may follow the first. */
const MOMENT_MS = 300;

/** A browser goes by the time of its page: a test may have stopped the clock, and presses all the same. */
export function afterMoment(run: () => void): () => void {
  if (typeof Animation === 'undefined') {
    const timer = setTimeout(run, MOMENT_MS);
    return () => clearTimeout(timer);
  }
  const moment = new Animation(new KeyframeEffect(null, null, MOMENT_MS));
  moment.onfinish = run;
  moment.play();
  return () => moment.cancel();
}
