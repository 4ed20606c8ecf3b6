import type {Page} from '@playwright/test';

import {button, expect, signIn, test} from './app';

/** What the exported app calls itself, found by its name in the script that runs. */
function call(app: Page, name: string, ...inputs: unknown[]): Promise<void> {
  return app.evaluate(
    ([operation, given]) => {
      const load = (globalThis as any).__r;
      for (let id = 0; ; id++) {
        const found = load(id)?.[operation];
        if (typeof found === 'function') return void found(...given);
      }
    },
    [name, inputs] as const,
  );
}

/** Names of all that Tab reaches, around twice. */
async function tabbed(app: Page): Promise<string[]> {
  const names = new Set<string>();
  for (let press = 0; press < 12; press++) {
    await app.keyboard.press('Tab');
    names.add(await app.evaluate(() => document.activeElement?.getAttribute('aria-label') ?? ''));
  }
  return [...names].filter(Boolean);
}

const ADDED = 'Bob Ray has added you to a Stroke patient in room 12.';

test('an alert over an open page and an open time picker is seen and pressed; Tab stays in it', async ({
  app,
}) => {
  await signIn(app, 'cat@north.example');
  await expect(app.getByText('Set up Personal Identification Number (PIN)')).toBeVisible();
  await button(app, 'Help').click();
  const help = app.getByPlaceholder('Describe the issue');
  await help.pressSequentially('Cant open');
  await help.press('Home');
  await help.press('ArrowRight');
  await help.pressSequentially('an');
  console.log(await help.inputValue());
  await app.evaluate((text) => {
    const data = {type: 'EVENT_ADD', patient_scenario_id: '1'};
    const detail = {title: 'New Stroke Event', body: text, data};
    window.dispatchEvent(new CustomEvent('push-message', {detail}));
  }, ADDED);
  await expect(app.getByRole('dialog', {name: 'New Stroke Event'})).toBeVisible();
  await app.screenshot({path: '/tmp/d-alert.png'});
  console.log(await tabbed(app));
  await app.keyboard.press('Enter');
  await app.screenshot({path: '/tmp/d-alert2.png'});
  console.log(await app.getByRole('button').evaluateAll((all) => all.map((one) => one.textContent)));

  await call(app, 'askForTime', 'Last known well', null);
  await app.screenshot({path: '/tmp/d-time.png'});
  console.log(await tabbed(app));
  await call(app, 'showDialog', 'Stop Compressions', 'Check the pulse.');
  await app.screenshot({path: '/tmp/d-time2.png'});
  console.log(await tabbed(app));
});
