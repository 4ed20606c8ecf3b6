/** Two users take turns in two tabs of one browser, which count as one phone. */
import type {Page} from '@playwright/test';

import type {TestServer} from '../server/testing';

import {button, expect, login, openPasswordLogin, run, startPage, test, typePin} from './app';

const ANN = 'ann@north.example';
const BOB = 'bob@north.example';

const asks = (tab: Page, email: string) => expect(tab.getByText(`Enter Pin for ${email}`)).toBeVisible();

async function openTab(app: Page): Promise<Page> {
  const tab = await app.context().newPage();
  await tab.goto(app.url());
  return tab;
}

/** Somebody else signs in on the locked phone. Bob has the same PIN. */
async function switchTo(tab: Page, email: string): Promise<void> {
  await button(tab, 'Switch User').click();
  await login(tab, email);
  await expect(startPage(tab)).toBeVisible();
}

async function signOut(tab: Page): Promise<void> {
  await tab.getByRole('tab', {name: 'Settings'}).click();
  await button(tab, 'SIGN OUT').click();
  await button(tab, 'Sign Out').click();
}

/** Owner and kind of each event. */
const events = async (server: TestServer): Promise<string[]> =>
  (await server.control('/events')).map((event: any) => `${event.owner_id} ${event.care_scenario_id}`).sort();

test('each sign-in and sign-out counts in all tabs, and every event has the right owner', async ({
  app,
  server,
}) => {
  await openPasswordLogin(app);
  await login(app, ANN);
  await expect(startPage(app)).toBeVisible();
  const other = await openTab(app);
  await asks(other, ANN);
  await switchTo(other, BOB);

  await asks(app, BOB);
  await typePin(app, '1234');
  await expect(startPage(app)).toBeVisible();
  await run(app, 'create', {typeId: 2, ownerId: 8});
  await expect.poll(() => events(server)).toEqual(['8 2']);
  await other.reload();
  await asks(other, BOB);
  await typePin(other, '1234');
  await expect(startPage(other)).toBeVisible();

  await signOut(other);
  await expect(button(app, 'LOGIN')).toBeVisible();
  await login(app, ANN);
  await asks(other, ANN);
  await run(app, 'create', {typeId: 5, ownerId: 7});
  await expect.poll(() => events(server)).toEqual(['7 5', '8 2']);
});

test('wrong PINs count together in all tabs, until somebody gets in', async ({app}) => {
  await openPasswordLogin(app);
  await login(app, ANN);
  await expect(startPage(app)).toBeVisible();
  await app.reload();
  await asks(app, ANN);
  const other = await openTab(app);
  await asks(other, ANN);
  const fail = async (tab: Page, left: string) => {
    await typePin(tab, '9999');
    await expect(tab.getByText(left)).toBeVisible();
  };
  await fail(app, '4 attempts left');
  await fail(other, '3 attempts left');
  await typePin(app, '1234');
  await expect(startPage(app)).toBeVisible();
  await expect(async () => {
    expect(await other.evaluate(() => localStorage.getItem('morvane.FAILED_PIN_ATTEMPTS'))).toBe('0');
  }).toPass();
  await fail(other, '4 attempts left');
});

test('a tab that leads a code goes on for its own user until the code is over', async ({app, server}) => {
  await openPasswordLogin(app);
  await login(app, ANN);
  await app.getByTestId('StartScenario3').click();
  await button(app, 'Adult').click();
  const other = await openTab(app);
  await asks(other, ANN);
  await switchTo(other, BOB);
  await run(other, 'create', {typeId: 2, ownerId: 8});

  await button(app, 'CPR in Progress').click();
  await expect.poll(() => events(server)).toEqual(['7 3', '8 2']);
  await signOut(other);
  await login(other, BOB);
  await expect(startPage(other)).toBeVisible();
  await app.getByTestId('EndCode').click();
  await button(app, 'End').click();
  await button(app, 'Patient Deceased').click();
  await button(app, 'Confirm').click();
  await expect(app.getByText('Resuscitation Staff')).toBeVisible();
  await button(app, 'Skip').click();
  const code = async () =>
    (await server.control('/events')).find((event: any) => event.owner_id === 7).scenario;
  await expect.poll(code).toMatchObject({answers: {500: {answer: 1}}});

  await app.getByTestId('manualTab').click();
  await app.getByTestId('lastName').fill('Marsh');
  await button(app, 'Save').click();
  await button(app, 'Skip').click();
  await asks(app, BOB);
  await expect.poll(() => events(server)).toEqual(['7 3', '8 2']);
});

test('a code that nobody has signed in for stays with its tab, where nobody else’s PIN opens anything', async ({
  app,
  server,
}) => {
  await openPasswordLogin(app);
  await login(app, ANN);
  await expect(startPage(app)).toBeVisible();
  await app.reload();
  await button(app, 'RRT CODE').click();
  await button(app, 'Adult').click();
  await button(app, 'CPR in Progress').click();

  const other = await openTab(app);
  await switchTo(other, BOB);
  await run(other, 'create', {typeId: 2, ownerId: 8});
  await expect.poll(() => events(server)).toEqual(['8 2']);

  await app.getByTestId('EndCode').click();
  await button(app, 'End').click();
  await button(app, 'Patient Deceased').click();
  await button(app, 'Confirm').click();
  await expect(button(app, 'RRT CODE')).toBeVisible();
  await expect(button(app, 'use pin to login')).toHaveCount(0);
  await login(app, ANN);
  await expect(app.getByText('Resuscitation Staff')).toBeVisible();
  await expect.poll(() => events(server)).toEqual(['7 3', '8 2']);
  await expect(startPage(other)).toBeVisible();
});
