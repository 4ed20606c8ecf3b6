/**
 * Heart attacks as teams treat them: with a catheter, with the clot-dissolving drug, too late for it, or with neither.
 */
import type {Page} from '@playwright/test';

import {button, expect, START, test} from './app';
import {comes, option, passes} from './code';
import {
  answerNow,
  choose,
  findStemi,
  next,
  NO,
  order,
  startPathway,
  step,
  tick,
  YES,
  uploadsTo,
} from './pathway';

const HOURS = 3600_000;

const sees = (app: Page, text: string) => expect(app.getByText(text, {exact: true})).toBeVisible();

/**
 * Says no to the catheter and fills in the three lists of criteria. Continue must be missing until
 * the last list has an answer. It stops before Continue, so that a caller can go on or let time
 * pass first. The treatment is the button of the step: 4stepbutton1 when it is new, 4stepbutton2
 * when it was begun before.
 */
async function askForFibrinolysis(app: Page, treatment = '4stepbutton1'): Promise<void> {
  await step(app, treatment);
  await option(app, 54110, NO).click();
  await next(app);
  await tick(app, 54310, 0, 1, 2);
  await tick(app, 54320, 7);
  await expect(button(app, 'Continue')).toHaveCount(0);
  await tick(app, 54330, 4);
  await sees(app, 'Relative Exclusions Present');
}

const catheter = /^Complete Checklist and provide PCI/;

test('a STEMI near a catheter', async ({app}) => {
  await startPathway(app, 5);
  await step(app, '2stepbutton1');
  // These two orders together bring up a caution, which has to be closed before the next question
  // can be answered.
  await order(app, 52010, 52040);
  await sees(app, 'Caution');
  await button(app, 'OK').click();
  await option(app, 52060, YES).click();
  await next(app);
  await order(app, 52071);
  await next(app);
  await findStemi(app);
  await step(app, '4stepbutton1');
  await option(app, 54110, YES).click();
  await next(app);
  await expect(app.getByText(catheter)).toBeVisible();
  await order(app, 54011, 54012, 54013, 54014, 54015);
  await option(app, 54017, YES).click();
  await next(app);
  // The number at the end of the button's id follows the state of the step: 1 before it is begun,
  // 2 while something is open, 3 when it is completed.
  await expect(app.getByTestId('4stepbutton3')).toHaveText('Completed');
});

test('a STEMI far from a catheter gets the drug in spite of a relative exclusion', async ({app}) => {
  await startPathway(app, 5);
  await findStemi(app);
  await askForFibrinolysis(app);
  await next(app);
  await sees(app, 'Complete checklist and give Fibronlytic treatment.');
  await order(app, 54011, 54012, 54013);
  // This answer makes the difference between a list of orders and a therapy that has begun.
  await option(app, 54020, YES).click();
  await next(app);
  await sees(app, 'FIBRONLYTIC THERAPY INITIATED');
  await expect(app.getByTestId('4stepbutton3')).toHaveText('Completed');
});

test('a statin that was ordered for the catheter is no Lovenox once the drug is given instead', async ({
  app,
}) => {
  await startPathway(app, 5);
  await findStemi(app);
  await step(app, '4stepbutton1');
  await option(app, 54110, YES).click();
  await next(app);
  // These are ordered for the catheter and the step is left unfinished, so the plan can still
  // change to the drug.
  await order(app, 54011, 54012, 54014);
  await next(app);
  await askForFibrinolysis(app, '4stepbutton2');
  await next(app);
  // What both treatments share has to stay ordered, as ASA does. The tick of the statin must not
  // turn up at Lovenox in the other list.
  const isOrdered = (text: RegExp) => app.getByRole('checkbox', {name: text, checked: true});
  await expect(isOrdered(/^ASA/)).toBeVisible();
  await expect(isOrdered(/^Lovenox/)).toHaveCount(0);
  await option(app, 54020, YES).click();
  await next(app);
  await expect(app.getByTestId('4stepbutton2')).toBeVisible(); // neither heparin nor Lovenox was given
});

test('twelve hours pass while the criteria for the drug are open', async ({app}) => {
  await startPathway(app, 5);
  await findStemi(app);
  await askForFibrinolysis(app);
  // The jump ends a little short of twelve hours, because pauseAt needs a time that still lies
  // ahead. It then stops the clock one second before the limit, so that the single second below
  // crosses it.
  await app.clock.fastForward(12 * HOURS - 3000);
  await app.clock.pauseAt(new Date(START.getTime() + 12 * HOURS - 1000));
  await expect(app.getByText('11h:59m')).toHaveCount(2); // since arrival and since onset
  await sees(app, 'Relative Exclusions Present');
  await passes(app, 1);
  await sees(app, 'Chest pain has lasted more than 12 hours.');
  // The criteria were met a second ago, but Continue must now lead to the catheter and no longer
  // to the drug.
  await next(app);
  await expect(app.getByText(catheter)).toBeVisible();
  await next(app);
  // The limit holds after leaving too: the step that is opened again still gives the reason.
  await step(app, '4stepbutton2');
  await expect(option(app, 54110, NO)).toBeVisible();
  await sees(app, 'Chest pain has lasted more than 12 hours.');
});

test('without findings the HEART score leads on, also after the event was opened again', async ({
  app,
  server,
  sentEvent,
}) => {
  await startPathway(app, 5);
  await step(app, '1stepbutton1');
  await answerNow(app, 51040);
  await button(app, 'Back').click();
  await step(app, '3stepbutton1');
  // No to all three questions leaves no finding, so the treatment step asks for the score instead
  // of offering a treatment.
  for (const question of [53110, 53120, 53130]) await option(app, question, NO).click();
  await next(app);
  await button(app, 'Back').click();
  await step(app, '4stepbutton1');
  await sees(app, 'Run Heart Score');
  await next(app);

  // 3 points: history 2, ECG 0, age 1, troponin 0, no risk factor
  await step(app, '5stepbutton1');
  // the list opens under the second tap, which must not choose anything in it
  await option(app, 55110, 'list').dblclick();
  // More than one Close can be on the page, and the one of the open list is the last.
  await button(app, 'Close').last().click();
  // Nothing may be chosen yet. Otherwise the second tap would have gone through to an entry of the
  // list.
  await expect(option(app, 55110, 'list')).toHaveText(/Not Selected/);
  // The second number is the place in the list, counted from 0. Here it equals the points of the
  // answer: 2 + 0 + 1 + 0 = 3.
  for (const [question, place] of [
    [55110, 2],
    [55120, 0],
    [55130, 1],
    [55135, 0],
  ] as const)
    await choose(app, question, place);
  // Four answers aren't enough: the risk factors need one too, even if it is that there are none.
  await expect(button(app, 'Continue')).toHaveCount(0);
  await tick(app, 55141, 7);
  await next(app);
  await sees(app, 'LOW RISK HEART SCORE');
  await next(app);
  await step(app, '4stepbutton1');
  await sees(app, 'Low Probability of Heart Attack');
  await next(app);

  // one risk factor more: 4 points
  await step(app, '5stepbutton3');
  // The first risk factor takes the place of none, which gives 3 + 1 = 4 and moves the result from
  // low to intermediate.
  await tick(app, 55141, 0);
  await sees(app, '4 Pts');
  await next(app);
  await sees(app, 'INTERMEDIATE RISK HEART SCORE');
  await next(app);
  await step(app, '4stepbutton1');
  await sees(app, 'Non-STEMI');
  await next(app);

  // atherosclerosis and high blood pressure: 7 points
  await step(app, '5stepbutton3');
  await tick(app, 55141, 1, 6);
  await next(app);
  await sees(app, 'HIGH RISK HEART SCORE');
  // This is the qualifier that the treatment step names below.
  await tick(app, 53140, 3);
  await next(app);
  await step(app, '4stepbutton1');
  await sees(app, 'Non-STEMI with qualifier.');
  await order(app, 54530, 54531, 54532, 54533, 54534, 54535);
  await next(app);
  await expect(app.getByTestId('4stepbutton3')).toHaveText('Completed');

  // The last order has to reach the server before the uploads are counted. If it came later, it
  // would be taken for one that opening the event had caused.
  await expect.poll(sentEvent).toMatchObject({answers: {54535: {}}});
  const before = await uploadsTo(server);
  await button(app, 'Back').click();
  await comes(app.getByTestId('EventCard'));
  await app.getByTestId('EventCard').click();
  await comes(app.getByText('7 Pts', {exact: true}));
  // Two seconds on the open event give its clocks the chance to send something, which the count at
  // the end would show.
  await passes(app, 2);
  await step(app, '4stepbutton3');
  await order(app, 54536);
  await expect.poll(sentEvent).toMatchObject({answers: {54536: {}}});
  expect(await uploadsTo(server)).toBe(before + 1); // neither opening the event nor its clocks have sent anything
});
