/*
 * Plays through a code on tablet-sized screens and measures where the controls are drawn. The
 * first test is made once for each screen size and follows a code from the first question through
 * a shock to the second cycle, checking at most steps that the next button is large, low and
 * wholly visible. The last test fills the patient form from a search and compares the positions of
 * its title and first field.
 */
import type {Locator} from '@playwright/test';

import {button, expect, test} from './app';
import {analyze, comes, findArrest, option, passes, searchPatient, startCode, startCycle} from './code';

/** The sizes on a phone. A tablet must show these larger. */
const PHONE_BUTTON = 60;

for (const [held, width, height] of [
  ['upright', 820, 1180],
  ['sideways', 1180, 820],
  ['upright', 1024, 1366],
] as const) {
  // The size is part of the title because titles must differ within a file, and two of the three
  // sizes are upright.
  test(`on a tablet of ${width} by ${height} a code has large buttons, and each step is in sight`, async ({
    app,
  }) => {
    await app.setViewportSize({width, height});
    await startCode(app);
    // Each control must be wholly visible, higher than 72 pixels (1.2 times 60), and end in the
    // lower half of the screen: below 410 on one 820 high. Nothing may be left to scroll to
    // either.
    const isInReach = async (...steps: Locator[]) => {
      for (const one of steps) {
        await expect(one).toBeInViewport({ratio: 1});
        const {y, height: size} = (await one.boundingBox())!;
        expect(size).toBeGreaterThan(1.2 * PHONE_BUTTON);
        expect(y + size).toBeGreaterThan(height / 2);
      }
      await expect(app.getByTestId('MoreBelow')).toHaveCount(0);
    };
    await isInReach(button(app, 'Pediatric (Weight-Based)'));
    await findArrest(app);
    await isInReach(option(app, 200, 'start'));
    await startCycle(app);
    await isInReach(button(app, 'Analyze Now'));
    await analyze(app, 'Defib');
    await isInReach(button(app, 'Asystole'));
    await button(app, 'VFIB').click();
    await passes(app, 1);
    await isInReach(button(app, 'Return to Compressions'));
    await button(app, 'Return to Compressions').click();
    await passes(app, 1);
    await isInReach(app.getByRole('radio', {name: '360J', exact: true}));
    await app.getByRole('radio', {name: '120J', exact: true}).click();
    await button(app, 'Done').click();
    await passes(app, 1);
    // Measured before the press, while the button is still there, to compare with the one that
    // follows it.
    const shock = (await button(app, 'Clear and Deliver Shock').boundingBox())!;
    await button(app, 'Clear and Deliver Shock').click();
    await passes(app, 1);
    await isInReach(option(app, 200, 'start'));
    const start = (await option(app, 200, 'start').boundingBox())!;
    // The offset may be less than a quarter of the shock button's size: under 100 pixels for a
    // button 400 wide.
    expect(Math.abs(start.x - shock.x)).toBeLessThan(shock.width / 4); // the thumb needn't move
    expect(Math.abs(start.y - shock.y)).toBeLessThan(shock.height / 4);
    await startCycle(app);
    await passes(app, 1);
    await isInReach(button(app, 'Unlock Epinephrine'));
    await button(app, 'Interventions').click();
    await passes(app, 1);
    // Held upright, the tablet needn't show this button without scrolling, so nothing is checked
    // there.
    if (held === 'sideways') await expect(button(app, 'Team Arrivals')).toBeInViewport({ratio: 1});
  });
}

test('on a tablet held sideways the whole form of a patient is in sight, under its title', async ({app}) => {
  await app.setViewportSize({width: 1180, height: 820});
  await startCode(app);
  await findArrest(app, 'Pediatric (Weight-Based)');
  await startCycle(app);
  await app.getByTestId('PatientBox').click();
  await searchPatient(app, 'co li');
  await app.getByTestId('0select').click();
  await comes(app.getByText('Cole, L'));
  await app.getByTestId('PatientBox').click();
  // Waits until the chosen patient's data fill the form, so that the positions are measured on its
  // filled state.
  await expect(app.getByTestId('mrn')).toHaveValue('1070003');
  await passes(app, 1);
  await expect(app.getByTestId('MoreBelow')).toHaveCount(0);
  const left = async (one: Locator) => (await one.boundingBox())!.x;
  const title = await left(app.getByText('Patient Info'));
  // Left edges less than 5 pixels apart count as aligned.
  expect(Math.abs((await left(app.getByTestId('firstName'))) - title)).toBeLessThan(5);
});
