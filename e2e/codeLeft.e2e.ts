/** A code that was left, by a slip, a crash or a phone in a pocket, and the ways back into it. */
import {readFileSync} from 'node:fs';

import type {Page} from '@playwright/test';

import {button, expect, login, openPasswordLogin, showPage, START, startPage, test, typePin} from './app';
import {clock, comes, joinCompressions, option, passes} from './code';

const MINUTE = 60_000;
const DOSES = JSON.parse(readFileSync('src/protocols/data/dose-table.json', 'utf8'));

/**
 * Hides the page, jumps the clock and shows the page again. fastForward fires a timer that is due
 * at most once, as after a sleep, whereas passes is used where the seconds should run.
 */
async function leaveFor(app: Page, minutes: number): Promise<void> {
  await showPage(app, false);
  await app.clock.fastForward(minutes * MINUTE);
  await showPage(app, true);
}

/** Goes from the first screen to the PIN of a phone that was used before. */
async function openPinLogin(app: Page): Promise<void> {
  await openPasswordLogin(app);
  // The wait has to begin before the login that causes the request, or a quick answer would be
  // missed. The pattern takes a URL that ends in /user or goes on with a query, but not a longer
  // path such as /user/email.
  const whatHospitalWants = app.waitForResponse(/\/user(\?|$)/);
  await login(app, 'ann@north.example');
  await whatHospitalWants;
  await expect(startPage(app)).toBeVisible();
  await app.reload();
  await expect(app.getByText('Enter Pin for')).toBeVisible();
}

test('care that was left for 16 minutes goes on with the PIN, and the pulse can be lost', async ({
  app,
  sentEvent,
}) => {
  await joinCompressions(app);
  await passes(app, 60);
  await app.getByTestId('EndCode').click();
  await button(app, 'End').click();
  await button(app, 'Patient Resuscitated').click();
  await expect(button(app, 'Lost Pulse')).toBeVisible();

  await leaveFor(app, 16);
  await passes(app, 2);
  // This is read before the PIN is typed, so the 16 minutes away must not have changed the mode of
  // the care. After the lost pulse the same field has to be 2.
  await expect.poll(sentEvent).toMatchObject({custom: {CB_MODE: 4}});
  await typePin(app, '1234');
  await passes(app, 2);
  await button(app, 'Resume Resuscitation').click();
  await comes(button(app, 'Lost Pulse'));
  await button(app, 'Lost Pulse').click();
  await passes(app, 1);
  await button(app, 'Yes').click();
  await passes(app, 1);
  await expect(option(app, 200, 'start')).toBeVisible();
  await expect.poll(sentEvent).toMatchObject({custom: {CB_MODE: 2}});
});

test('after a crash RRT CODE leads back into the same cycle, without a password', async ({app, server}) => {
  // The clock is installed before the app opens, so that all its timers belong to it. It isn't
  // paused here and goes on running between the steps.
  await app.clock.install({time: START});
  await openPinLogin(app);
  await button(app, 'RRT CODE').click();
  await button(app, 'Adult').click();
  await button(app, 'CPR in Progress').click();
  await app.clock.runFor(20_000);
  await app.reload();
  await button(app, 'RRT CODE').click();
  await expect(app.getByText('Continue Resuscitation?')).toBeVisible();
  await button(app, 'Continue').click();
  await expect(option(app, 200, 'time')).toBeVisible();
  // 20 seconds ran before the reload, and the clock ran on during it. Anything from 20 to 59
  // seconds passes, while a cycle that began anew would show less than 20.
  await expect(clock(app)).toHaveText(/^0m:[2-5]\ds$/);

  await leaveFor(app, 20);
  await expect(app.getByText('Enter Pin for')).toBeVisible();
  await button(app, 'RRT CODE').click();
  await button(app, 'Continue').click();
  // The 20 minutes away are added to the seconds from before, with up to two minutes of room for
  // the steps between.
  await expect(clock(app)).toHaveText(/^2[0-2]m:/);
  await leaveFor(app, 120);
  await button(app, 'RRT CODE').click();
  // After two more hours the old code is no longer offered. RRT CODE begins with the first
  // question of a new one.
  await expect(app.getByText('Adult or Pediatric?')).toBeVisible();
  // Nobody has entered the PIN since the reload, so the server must not have received an event.
  expect(await server.control('/events')).toEqual([]);
});

for (const isAdultOnly of [false, true])
  test(`RRT CODE by a slip: Back leads to the PIN, and nobody has an empty code (adults only: ${isAdultOnly})`, async ({
    app,
    server,
  }) => {
    // The account keeps its table as text, so the flag is added to the parsed table, which is then
    // made into text again. With the flag the question about adult or child is left out, and one
    // Back instead of two leads to the PIN.
    const PalsMetadata = JSON.stringify({...DOSES, quick_launch_adult_only: true});
    if (isAdultOnly) await server.control('/account', {email: 'ann@north.example', info: {PalsMetadata}});
    await openPinLogin(app);
    await button(app, 'RRT CODE').click();
    if (!isAdultOnly) await button(app, 'Adult').click();
    await expect(app.getByText('Is patient breathing?')).toBeVisible();
    await app.getByTestId('HeaderBarBack').click();
    if (!isAdultOnly) {
      await expect(app.getByText('Adult or Pediatric?')).toBeVisible();
      await app.getByTestId('HeaderBarBack').click();
    }
    await expect(app.getByText('Enter Pin for')).toBeVisible();
    await typePin(app, '1234');
    await expect(startPage(app)).toBeVisible();
    await app.getByRole('tab', {name: 'Events'}).click();
    // The list must have been loaded first. Otherwise the count of 0 below would also pass on a
    // list that is still empty.
    await expect(app.getByText(/Last Updated: \d/)).toBeVisible();
    await expect(app.getByText('Resuscitation')).toHaveCount(0);
    expect(await server.control('/events')).toEqual([]);
  });
