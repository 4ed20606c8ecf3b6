/** Strokes as a team leads them, from the first symptoms to the decision on the clot-dissolving drug. */
import type {Page} from '@playwright/test';

import type {TestServer} from '../server/testing';

import {button, expect, test} from './app';
import {option} from './code';
import {answerNow, choose, next, NO, startPathway, step, tick, YES} from './pathway';

const SYMPTOMS = [5101, 5102, 5103];
const [LAST_NORMAL, ARRIVAL] = [5104, 5105];

/** A weak arm, last well just now, and as many points on the scale of consciousness as given. */
async function answerFirstSteps(app: Page, points: number): Promise<void> {
  await step(app, '1stepbutton1');
  for (const question of SYMPTOMS) await option(app, question, question === 5102 ? YES : NO).click();
  for (const question of [LAST_NORMAL, ARRIVAL]) {
    await answerNow(app, question);
  }
  await next(app);
  await step(app, '2stepbutton1');
  await choose(app, 5201, 3);
  if (points > 3) await choose(app, 5204, points - 3);
  await next(app);
  await step(app, '3stepbutton1');
  await option(app, 5301, 0).click();
  await next(app);
}

async function openEligibility(app: Page): Promise<void> {
  await step(app, '4stepbutton1');
  await choose(app, 5401, 0);
  await expect(button(app, 'Continue')).toHaveCount(0);
  await choose(app, 5402, 0);
  await next(app);
  await expect(app.getByText('Is the Patient IV TPA Eligible?')).toBeVisible();
}

async function meetCriteria(app: Page): Promise<void> {
  await option(app, 5410, YES).click();
  await option(app, 5411, NO).click();
  await tick(app, 5412, 0, 1);
  await tick(app, 5413, 2);
  await tick(app, 5414, 2);
}

const alerts = async (server: TestServer) =>
  (await server.control('/requests')).filter(({path}: {path: string}) => path.endsWith('notification/all'));

test('a stroke of 5 points gets the drug, and the team hears of it once', async ({app, server}) => {
  await startPathway(app, 2);
  await answerFirstSteps(app, 5);
  await expect(app.getByTestId('1stepbutton3')).toHaveText('Completed');
  await openEligibility(app);
  await meetCriteria(app);
  await next(app);
  await expect(app.getByText('Patient is an IV TPA Candidate')).toBeVisible();
  await option(app, 5420, 0).click();
  await next(app);
  await expect(app.getByText('PATIENT IS AN IV TPA CANDIDATE')).toBeVisible();
  await expect(app.getByTestId('4stepbutton3')).toBeVisible();
  await expect(async () => {
    await app.clock.runFor(1000);
    expect(await alerts(server)).toHaveLength(1);
  }).toPass();
});

test('the time for the drug runs out while its screen is open', async ({app}) => {
  await startPathway(app, 2);
  await answerFirstSteps(app, 4);
  await openEligibility(app);
  await meetCriteria(app);
  await next(app);
  const advice = app.getByText('Highly consider giving IV TPA');
  const tooLate = app.getByText('Patient is not an IV TPA Candidate');
  await app.clock.fastForward(270 * 60_000 - 1000);
  await app.clock.runFor(1000);
  await expect(app.getByText('4h:30m').last()).toBeVisible();
  await expect(advice).toBeVisible();
  await app.clock.runFor(1000);
  await expect(tooLate).toBeVisible();
  await expect(advice).toHaveCount(0);
  await next(app);
  await expect(app.getByText('NOT AN IV TPA CANDIDATE')).toBeVisible();
});

test('deficits with another cause ask for the diagnosis, and rule the drug out', async ({app, server}) => {
  await startPathway(app, 2);
  await answerFirstSteps(app, 5);
  await openEligibility(app);
  await meetCriteria(app);
  await expect(app.getByTestId('question-5416')).toHaveCount(0);
  await tick(app, 5412, 2);
  await app.getByTestId('question-5416').fill('Hypoglycemia');
  await next(app);
  await expect(app.getByText('Patient does not appear to be an IV TPA candidate')).toBeVisible();
  await option(app, 5421, 0).click();
  await next(app);
  await expect(app.getByText('PATIENT IS NOT AN IV TPA CANDIDATE')).toBeVisible();
  await expect(app.getByTestId('4stepbutton3')).toBeVisible();
  await app.clock.runFor(2000);
  expect(await alerts(server)).toHaveLength(0);
});
