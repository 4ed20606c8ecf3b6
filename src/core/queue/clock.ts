/** Runs something after so many milliseconds, unless the returned function is called before. */
export type After = (milliseconds: number, run: () => void) => () => void;

export const phoneClock: After = (milliseconds, run) => {
  const timer = setTimeout(run, milliseconds);
  return () => clearTimeout(timer);
};

/** Does a task again and again, with this wait before each, until the returned function is called. */
export function repeat(after: After, milliseconds: number, task: () => Promise<void>): () => void {
  let stopped = false;
  let stop = () => {};
  const wait = () => {
    stop = after(milliseconds, () => void task().finally(() => stopped || wait()));
  };
  wait();
  return () => {
    stopped = true;
    stop();
  };
}
