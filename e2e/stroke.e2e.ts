/** Strokes as a team leads them, from the first symptoms to the decision on the clot-dissolving drug. */
import type {TestServer} from '../server/testing';

import {expect, test} from './app';
import {option} from './code';
import {answerFirstSteps, meetCriteria, next, openEligibility, startPathway, tick} from './pathway';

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
