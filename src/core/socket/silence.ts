/**
 * Notices when a server that used to ping has fallen silent: the connection looks open, but nothing arrives. Each
 * server has its own pace. It is learned once and holds for every later connection.
 */
const MISSED_PINGS = 3;
const SHORTEST_SILENCE = 60_000;

/** `tick` is how often `tick()` is called while the phone is awake, in milliseconds. */
export function createSilence(tick: number) {
  let pace = 0;
  let lastHeard = 0;
  /**
   * Since the last ping on this connection: the first may come at any moment. The clock would also count the time in
   * which the phone slept, or by which it was set.
   */
  let ticks: number | undefined;

  return {
    /** A new connection. */
    begin(): void {
      lastHeard = Date.now();
      ticks = undefined;
    },
    heardPing(): void {
      if (ticks !== undefined) pace = Math.max(pace, ticks * tick);
      lastHeard = Date.now();
      ticks = 0;
    },
    /** Gives whether the connection counts as lost. */
    tick(): boolean {
      if (ticks !== undefined) ticks += 1;
      return pace > 0 && Math.abs(Date.now() - lastHeard) > Math.max(SHORTEST_SILENCE, MISSED_PINGS * pace);
    },
  };
}
