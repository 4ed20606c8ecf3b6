/*
 * Checks that a `Visit` passes answers and failures on while its screen is mounted, and neither of
 * them afterwards. `StrictMode` ends and restarts the layout effect at mounting, so the first half
 * also proves that `stay` sets `shown` back to true.
 */
import {StrictMode} from 'react';

import {show} from './testPage';
import {useVisit, type Visit} from './useVisit';

const settled = () => new Promise((resolve) => setTimeout(resolve));

test('a handler gets its answer only while the screen is open', async () => {
  let visit!: Visit;
  function Screen() {
    visit = useVisit();
    return null;
  }
  show(
    <StrictMode>
      <Screen />
    </StrictMode>,
  );
  const {whileShown, isShown} = visit;
  const done: string[] = [];
  const handle = async (answer: Promise<string>) => {
    try {
      done.push(await whileShown(answer));
    } catch {
      done.push('failed');
    }
  };

  void handle(Promise.resolve('answered'));
  void handle(Promise.reject(new Error()));
  await settled();
  expect(done).toEqual(['answered', 'failed']);

  // These timers are set before the one in `settled`, so both have fired before the last checks.
  void handle(new Promise((resolve) => setTimeout(resolve, 0, 'late')));
  void handle(new Promise((_, reject) => setTimeout(reject, 0)));
  show(null);
  await settled();
  expect(done).toHaveLength(2);
  expect(isShown()).toBe(false);
});
