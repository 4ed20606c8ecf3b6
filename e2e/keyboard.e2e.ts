/*
 * Takes a code into its second cycle by Tab, Enter and Space, so each control on the way has to be
 * reachable and to carry its name as aria-label.
 */
import type {Page} from '@playwright/test';

import {button, expect, test} from './app';
import {startCode} from './code';

/**
 * Presses Tab until the control with this name has the focus, then presses the key. The button that ends the code must
 * not be on the way.
 */
async function press(app: Page, name: string, key = 'Enter'): Promise<void> {
  const passed: string[] = [];
  // The check comes before the first Tab, so at least one is pressed even if the control already
  // has the focus.
  while (passed.at(-1) !== name) {
    await app.keyboard.press('Tab');
    passed.push(await app.evaluate(() => document.activeElement!.getAttribute('aria-label') ?? ''));
    // Allows seven presses of Tab; the eighth fails and lists the names passed.
    expect(passed.length, `${name} after ${passed.join(', ')}`).toBeLessThan(8);
  }
  expect(passed).not.toContain('End this Resuscitation');
  await app.keyboard.press(key);
  await app.clock.runFor(1000);
}

test('a code by keyboard alone, from the first question to the cycle after the shock', async ({app}) => {
  await startCode(app);
  await press(app, 'Adult');
  await press(app, 'CPR in Progress');
  await press(app, 'Defib', 'Space');
  await press(app, 'Analyze Now');
  await press(app, 'VFIB', 'Space');
  await press(app, 'Return to Compressions');
  await press(app, '120J', 'Space');
  await press(app, 'Done');
  await press(app, 'Clear and Deliver Shock');
  await press(app, 'Start Compressions, Cycle 2');
  // The new screen takes the focus itself, so the next Tab starts from its content.
  await expect(app.getByRole('main')).toBeFocused();
  await expect(button(app, 'Unlock Epinephrine')).toBeVisible();
  await press(app, 'Interventions');
  await app.getByTestId('group-Vitals').press('Enter');
  await expect(app.getByRole('main')).toBeFocused();
});
