/** A stroke and a heart attack from the arrival to the mail: whatever was decided stands there once, with who and when. */
import type {Page} from '@playwright/test';

import type {TestServer} from '../server/testing';

import {button, expect, test} from './app';
import {comes, option, passes, soon} from './code';
import {
  answerFirstSteps,
  choose,
  findStemi,
  meetCriteria,
  next,
  NO,
  openEligibility,
  startPathway,
  step,
  tick,
  YES,
} from './pathway';

const HOUR = 3600_000;
const BY = 'Ann Lee';

/** Mails the document, and gives its outcomes. The server's copy of the event must hold the same. */
async function mailedOutcomes(app: Page, server: TestServer): Promise<string[]> {
  await app.getByRole('tab', {name: 'Document'}).click();
  await comes(button(app, 'Share'));
  await button(app, 'Share').click();
  await button(app, 'Email').click();
  await passes(app, 1);
  await app.getByTestId('MailAddress').fill('bob@north.example');
  await button(app, 'SEND').click();
  await comes(app.getByText('Email has been sent'));
  const [{content}] = await server.control('/mails');
  const [{text: title, data}] = content.data;
  expect(title).toBe('Outcomes');
  await soon(app, async () => {
    const [{scenario}] = await server.control('/events');
    // Keys ending in "Outcome" hold the decisions; those without a value are skipped, because the
    // mail must not list them.
    const decided = Object.entries<any>(scenario.answers).filter(
      ([key, one]) => key.endsWith('Outcome') && one,
    );
    const listed = data.filter(({key}: {key?: string}) => key);
    // Both lists are sorted, as the mail has an order of its own. The pairs sort as text, by key
    // and then by name.
    expect(listed.map(({key, user}: any) => [key, user.name]).sort()).toEqual(
      decided.map(([key, {user}]) => [key, user.name]).sort(),
    );
  });
  // Keeps the order of the mail, so the callers check the sequence of the lines as well as their
  // words.
  return data.map(({text, time, user}: any) => `${time} ${text} by ${user?.name}`);
}

test('a stroke whose drug was ordered in time, and whose scale was corrected since', async ({
  app,
  server,
}) => {
  await startPathway(app, 2);
  await answerFirstSteps(app, 5);
  await openEligibility(app);
  await meetCriteria(app);
  await next(app);
  await app.clock.runFor(60_000);
  await option(app, 5420, 0).click();
  await next(app);
  await app.clock.runFor(60_000);
  await step(app, '2stepbutton2');
  // The five points were place 3 in question 5201 and place 2 in 5204. Setting 5204 back to 0
  // leaves only the three, after the drug was ordered at 10:01.
  await choose(app, 5204, 0);
  await next(app);
  // The clock goes to about 15:02, yet the mail must say 14:30, four and a half hours after the
  // last normal time of 10:00. The line bears the time at which the limit was reached, not when
  // the app was next looked at.
  await app.clock.fastForward(5 * HOUR);
  await passes(app, 2);
  await expect(app.getByText('PATIENT IS AN IV TPA CANDIDATE')).toBeVisible();
  expect(await mailedOutcomes(app, server)).toEqual([
    `3/5/2026 14:30 CST PATIENT IS NOT AN IV TPA CANDIDATE by ${BY}`,
    `3/5/2026 10:00 CST PATIENT IS AN IV TPA CANDIDATE by ${BY}`,
    `3/5/2026 10:01 CST IV TPA ORDERED by ${BY}`,
  ]);
});

test('a heart attack with a low score that turns out to be a STEMI, and gets the drug', async ({
  app,
  server,
}) => {
  await startPathway(app, 5);
  await step(app, '5stepbutton1');
  await choose(app, 55110, 0);
  // The step is left by "Back" instead of "Continue", and its low score must still be in the mail,
  // stamped 10:00.
  await button(app, 'Back').click();
  await app.clock.runFor(60_000);
  await findStemi(app);
  await step(app, '4stepbutton1');
  await option(app, 54110, NO).click();
  await next(app);
  await tick(app, 54310, 0, 1, 2);
  await tick(app, 54320, 7);
  await tick(app, 54330, 14);
  await next(app);
  await app.clock.runFor(60_000);
  await option(app, 54020, YES).click();
  await option(app, 54022, YES).click();
  await next(app);
  // The order is not by time: the low score from 10:00 comes last, after the lines of 10:01 and
  // 10:02.
  expect(await mailedOutcomes(app, server)).toEqual([
    `3/5/2026 10:01 CST STEMI by ${BY}`,
    `3/5/2026 10:01 CST FIBRONLYTIC CANDIDATE by ${BY}`,
    `3/5/2026 10:02 CST FIBRONLYTIC THERAPY INITIATED by ${BY}`,
    `3/5/2026 10:00 CST LOW RISK HEART SCORE by ${BY}`,
  ]);
});
