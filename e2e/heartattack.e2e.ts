/** Heart attacks as a team leads them: to the catheter, to the clot-dissolving drug, too late for it, or none at all. */
import type {Locator, Page} from '@playwright/test';

import type {TestServer} from '../server/testing';

import {button, expect, phone, START, test} from './app';
import {option, passes} from './code';
import {answerNow, choose, next, NO, startPathway, step, tick, YES} from './pathway';

const HOURS = 3600_000;

const sees = (app: Page, text: string) => expect(app.getByText(text, {exact: true})).toBeVisible();

async function order(app: Page, ...questions: number[]): Promise<void> {
  for (const question of questions) await option(app, question, 0).click();
}

/** Chest pain since just now, and ST elevation. */
async function findStemi(app: Page): Promise<void> {
  await expect(app.getByTestId('4stepbutton0')).toBeDisabled();
  await step(app, '1stepbutton1');
  await option(app, 51010, YES).click();
  await tick(app, 51020, 0);
  for (const question of [51040, 51050]) {
    await expect(button(app, 'Continue')).toHaveCount(0);
    await answerNow(app, question);
  }
  await next(app);
  await expect(app.getByTestId('1stepbutton3')).toHaveText('Completed');
  await passes(app, 2);
  await step(app, '3stepbutton1');
  await option(app, 53110, YES).click();
  await sees(app, 'Chest pain has lasted less than 12 hours.');
  await next(app);
}

async function askForFibrinolysis(app: Page): Promise<void> {
  await step(app, '4stepbutton1');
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
  await expect(app.getByTestId('4stepbutton3')).toHaveText('Completed');
});

test('a STEMI far from a catheter gets the drug in spite of a relative exclusion', async ({app}) => {
  await startPathway(app, 5);
  await findStemi(app);
  await askForFibrinolysis(app);
  await next(app);
  await sees(app, 'Complete checklist and give Fibronlytic treatment.');
  await order(app, 54011, 54012, 54013, 54014);
  await option(app, 54020, YES).click();
  await next(app);
  await sees(app, 'FIBRONLYTIC CANDIDATE');
  await expect(app.getByTestId('4stepbutton3')).toHaveText('Completed');
});

test('twelve hours pass while the criteria for the drug are open', async ({app}) => {
  await startPathway(app, 5);
  await findStemi(app);
  await askForFibrinolysis(app);
  await app.clock.fastForward(12 * HOURS - 3000);
  await app.clock.pauseAt(new Date(START.getTime() + 12 * HOURS - 1000));
  await expect(app.getByText('11h:59m')).toHaveCount(2); // since arrival and since onset
  await sees(app, 'Relative Exclusions Present');
  await passes(app, 1);
  await sees(app, 'Chest pain has lasted more than 12 hours.');
  await next(app);
  await expect(app.getByText(catheter)).toBeVisible();
});

const uploadsTo = async (server: TestServer): Promise<number> =>
  (await server.control('/requests')).filter(({path}: {path: string}) => path.endsWith('/scenario/value'))
    .length;

/** A heart attack that Ann leads on another phone, with Bob on its team. */
async function eventOfAnn(server: TestServer, hours: number, answers: object): Promise<void> {
  const ann = await server.signIn('ann@north.example');
  const onset = new Date(START.getTime() - hours * HOURS).toISOString();
  const patient = {initials: 'JD', room: '12', facility: 'North Main Campus'};
  const scenario = {
    ...{...patient, typeId: 5, version: 1, steps: []},
    custom: {buttonStates: [2, 1, 3, 1, 1], completionCounts: [1, 0, 1, 0, 0]},
    answers: {51040: {answer: true, SelectionText: onset, selectedIndex: -1}, ...answers},
  };
  const {data} = await ann.send('POST', '/patient/scenario', {...patient, care_scenario_id: 5, scenario});
  const {patient_scenario_id} = data;
  await ann.send('POST', '/patient/scenario/user/email', {patient_scenario_id, email: BOB});
  await server.control('/account', {email: BOB, eula: true, pin: 1234});
}

const BOB = 'bob@north.example';
const outcomeOf = (id: number) => ({id, time: '2026-03-05T15:00:00Z', user: {id: 7, name: 'Ann Lee'}});
const no = {answer: false};

/** 50 is a STEMI, 51 none, 52 for the catheter only, 58 a HEART score of intermediate risk. */
for (const [name, hours, answers, added] of [
  [
    'a STEMI that became too late for the drug',
    13,
    {53110: {answer: true}, stepThreeOutcome: outcomeOf(50)},
    {stepThreeSecondaryOutcome: {id: 52, user: {name: 'Bob Ray'}}},
  ],
  [
    'a STEMI for the catheter',
    2,
    {53110: {answer: true}, stepThreeOutcome: outcomeOf(50), stepThreeSecondaryOutcome: outcomeOf(52)},
    {},
  ],
  [
    'a risk without findings',
    13,
    {53110: no, 53120: no, 53130: no, stepThreeOutcome: outcomeOf(51), stepFiveOutcome: outcomeOf(58)},
    {},
  ],
] as const)
  test(`${name} is watched and taken over: clocks record only a limit that has passed, once`, async ({
    server,
    browser,
  }) => {
    await server.control('/reset');
    await eventOfAnn(server, hours, answers);
    const stored = async () => (await server.control('/events'))[0].scenario.answers;
    const before = await stored();
    const bob = await phone(browser, server, BOB);
    const soon = (check: () => Promise<unknown>) =>
      expect(async () => {
        await passes(bob, 1);
        await check();
      }).toPass();
    const press = async (what: Locator) => {
      await soon(() => expect(what).toBeVisible({timeout: 300}));
      await what.click();
    };

    await bob.getByRole('tab', {name: 'Events'}).click();
    await press(bob.getByTestId('EventCard'));
    await soon(() => expect(bob.getByText(`${hours}h:00m`)).toBeVisible({timeout: 300}));
    await passes(bob, 15); // the event is read again meanwhile
    expect([await uploadsTo(server), await stored()]).toEqual([0, before]);

    await bob.getByRole('tab', {name: 'Team'}).click();
    await press(button(bob, 'Take ownership of this event'));
    await soon(async () => expect(await uploadsTo(server)).toBe(1)); // who took it over from whom
    await passes(bob, 15);
    expect(await uploadsTo(server)).toBe(1);
    const after = await stored();
    expect(after).toMatchObject({...before, ...added});
    expect(Object.keys(after).sort()).toEqual(Object.keys({...before, ...added}).sort());
  });

test('without findings the HEART score leads on, also after the event was opened again', async ({
  app,
  server,
}) => {
  await startPathway(app, 5);
  await step(app, '1stepbutton1');
  await answerNow(app, 51040);
  await button(app, 'Back').click();
  await step(app, '3stepbutton1');
  for (const question of [53110, 53120, 53130]) await option(app, question, NO).click();
  await next(app);
  await button(app, 'Back').click();
  await step(app, '4stepbutton1');
  await sees(app, 'Run Heart Score');
  await next(app);

  // 3 points: history 2, ECG 0, age 1, troponin 0, no risk factor
  await step(app, '5stepbutton1');
  for (const [question, place] of [
    [55110, 2],
    [55120, 0],
    [55130, 1],
    [55135, 0],
  ] as const)
    await choose(app, question, place);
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
  await tick(app, 53140, 3);
  await next(app);
  await step(app, '4stepbutton1');
  await sees(app, 'Non-STEMI with qualifier.');
  await order(app, 54530, 54531, 54532, 54533, 54534, 54535);
  await next(app);
  await expect(app.getByTestId('4stepbutton3')).toHaveText('Completed');

  await app.clock.resume();
  await button(app, 'Back').click();
  await app.waitForTimeout(1000);
  const before = await uploadsTo(server);
  await app.getByTestId('EventCard').click();
  await sees(app, '7 Pts');
  await app.waitForTimeout(2000); // two beats of the clocks
  await expect(app.getByTestId('4stepbutton3')).toHaveText('Completed');
  expect(await uploadsTo(server)).toBe(before);
});
