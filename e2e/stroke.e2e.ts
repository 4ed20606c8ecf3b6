/** Strokes as teams treat them, from the first symptoms to the decision on the clot-dissolving drug. */
import type {TestServer} from '../server/testing';

import {button, expect, phone, test} from './app';
import {comes, option, passes, soon} from './code';
import {
  answerFirstSteps,
  meetCriteria,
  next,
  NO,
  openEligibility,
  startPathway,
  step,
  tick,
  YES,
} from './pathway';

/**
 * Picks the team alerts out of the requests the server has recorded, by the end of their path.
 */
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
  // The alert may reach the server after the screen has changed, so the count is checked through a
  // helper rather than once.
  await soon(app, async () => expect(await alerts(server)).toHaveLength(1));
});

test("what speaks against the drug is known on the user's other phone before it can be ordered there", async ({
  app,
  browser,
  server,
}) => {
  await startPathway(app, 2);
  await answerFirstSteps(app, 5);
  await openEligibility(app);
  await meetCriteria(app);
  // The other phone must open the event with the criteria already met. Without this wait it might
  // load an earlier state, and the test wouldn't show that a later answer reaches it.
  await soon(app, async () =>
    expect((await server.control('/events'))[0].scenario.answers[5414]).toBeTruthy(),
  );
  const other = await phone(browser, server, 'ann@north.example');
  await other.getByRole('tab', {name: 'Events'}).click();
  await comes(other.getByTestId('EventCard'));
  await other.getByTestId('EventCard').click();
  await comes(other.getByTestId('4stepbutton2'));
  await option(app, 5410, NO).click();
  // Looks for false itself, since an answer that merely exists could still be the earlier one.
  // After this the server holds the objection, and the other phone can be expected to learn of it.
  await soon(app, async () =>
    expect((await server.control('/events'))[0].scenario.answers[5410]).toMatchObject({answer: false}),
  );
  await step(other, '4stepbutton2');
  await passes(other, 1); // by itself the phone looks once a minute
  await next(other);
  // This answer was pressed on the first phone only, so a checked option here proves that it came
  // across.
  await expect(option(other, 5410, NO)).toBeChecked();
});

test('a question that comes in between takes no press that was meant for the next one', async ({app}) => {
  await startPathway(app, 2);
  await step(app, '1stepbutton1');
  for (const symptom of [5101, 5102]) await option(app, symptom, NO).click();
  const [third, next] = [option(app, 5103, NO), option(app, 5104, YES)];
  // Scrolls the options into view before they are measured; the presses below use viewport
  // coordinates and find nothing outside it.
  await third.hover();
  // Both places are taken before the first press, 10 pixels inside each corner. The second press
  // then hits whatever is drawn there by that time, as a finger would, and not the option that
  // used to be there.
  const places = [await third.boundingBox(), await next.boundingBox()].map((box) => [
    box!.x + 10,
    box!.y + 10,
  ]);
  // runs in the page, so that the second press follows at once even on a busy machine
  await app.evaluate(async (presses) => {
    for (const [x, y] of presses) {
      (document.elementFromPoint(x!, y!) as HTMLElement).click();
      await Promise.resolve(); // waits until the answer is drawn
    }
  }, places);
  await expect(app.getByTestId('OtherSymptoms')).toBeVisible();
  // An absence passes at once, so it is checked only after the question in between has appeared.
  await expect(button(app, 'Close')).toHaveCount(0);
});

test('the time for the drug runs out while its screen is open', async ({app}) => {
  await startPathway(app, 2);
  // With 4 points the advice is to highly consider the drug, where 5 points make the patient a
  // candidate.
  await answerFirstSteps(app, 4);
  await openEligibility(app);
  await meetCriteria(app);
  await next(app);
  const advice = app.getByText('Highly consider giving IV TPA');
  const tooLate = app.getByText('Patient is not an IV TPA Candidate');
  // 270 minutes are 4h:30m. The jump stops one second short, and the next second is run normally
  // so that the page's timers fire and redraw. At exactly 4h:30m the advice still stands; one
  // second later it is gone.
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
  // The question for the diagnosis appears only once the other cause is ticked.
  await expect(app.getByTestId('question-5416')).toHaveCount(0);
  await tick(app, 5412, 2);
  await app.getByTestId('question-5416').fill('Hypoglycemia');
  await next(app);
  await expect(app.getByText('Patient does not appear to be an IV TPA candidate')).toBeVisible();
  await option(app, 5421, 0).click();
  await next(app);
  await expect(app.getByText('PATIENT IS NOT AN IV TPA CANDIDATE')).toBeVisible();
  await expect(app.getByTestId('4stepbutton3')).toBeVisible();
  // Gives a wrongly sent alert time to go out. The check below looks just once, and without this
  // pause it could pass too early.
  await app.clock.runFor(2000);
  expect(await alerts(server)).toHaveLength(0);
});
