/** A clock that stands still until a test lets it go on. */
export class TestClock {
  now = 0;
  private due: {at: number; run: () => void}[] = [];

  after = (wait: number, run: () => void): (() => void) => {
    const one = {at: this.now + wait, run};
    this.due.push(one);
    return () => {
      this.due = this.due.filter((other) => other !== one);
    };
  };

  async pass(milliseconds: number): Promise<void> {
    const end = this.now + milliseconds;
    for (;;) {
      // Lets chains of promises run on first, so that a timer they set within this span still
      // counts.
      for (let turn = 0; turn < 30; turn++) await Promise.resolve();
      const next = this.due.filter(({at}) => at <= end).sort((one, other) => one.at - other.at)[0];
      if (!next) break;
      this.due = this.due.filter((other) => other !== next);
      // Moved on before the callback runs: a wait of 100 that starts in one due at 50 ends at 150.
      this.now = next.at;
      next.run();
    }
    this.now = end;
  }
}
