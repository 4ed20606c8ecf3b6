import type {Locator, Page} from '@playwright/test';

import {PASSWORD} from '../server/accounts';

import {expect, test} from './app';

const place = async (one: Locator) => (await one.boundingBox())!;

async function openPasswordLogin(app: Page): Promise<void> {
  await app.evaluate(() => localStorage.setItem('morvane.LAST_LOGIN', 'ann@north.example'));
  await app.reload();
  await app.getByPlaceholder('Email').fill('ann@north.example');
}

async function signIn(app: Page): Promise<void> {
  await openPasswordLogin(app);
  await app.getByPlaceholder('Password').fill(PASSWORD);
  await app.getByRole('button', {name: 'LOGIN'}).click();
  await expect(app.getByText('Start a New Event')).toBeVisible();
}

test('a message moves nothing that a finger is about to press', async ({app}) => {
  await openPasswordLogin(app);
  const login = app.getByRole('button', {name: 'LOGIN'});
  const before = await place(login);
  for (const email of ['ann@north.example', 'nobody@north.example']) {
    await app.getByPlaceholder('Email').fill(email);
    await app.getByPlaceholder('Password').fill('wrong');
    await login.click();
    await expect(app.getByRole('alert')).toContainText(/Invalid|registered/);
    expect(await place(login)).toEqual(before);
  }
});

test('held sideways, the PIN and what is said about it stand beside the keys', async ({app}) => {
  await signIn(app);
  await app.setViewportSize({width: 844, height: 390});
  await app.reload();
  for (const digit of '0000') await app.getByRole('button', {name: digit, exact: true}).click();
  await expect(app.getByText('Invalid Pin.')).toBeInViewport({ratio: 1});
  await expect(app.getByLabel('Pin, 0 of 4 digits')).toBeInViewport({ratio: 1});
  const key = await place(app.getByRole('button', {name: '1', exact: true}));
  const boxes = await place(app.getByLabel('Pin, 0 of 4 digits'));
  expect(boxes.x + boxes.width).toBeLessThan(key.x);
});

test('a low strip is pressed a little below it, and never in place of the button above', async ({
  app,
  server,
}) => {
  await signIn(app);
  await app.getByRole('tab', {name: 'Settings'}).click();
  await expect(app.getByRole('tab', {name: 'Settings', selected: true})).toBeVisible();
  await app.getByRole('button', {name: 'Account'}).click();
  await server.control('/expire', {user_id: 7});
  await app.getByRole('tab', {name: 'Create Event'}).click();
  await app.getByTestId('StartScenario3').click();
  const strip = app.getByTestId('ConnectionBanner');
  await expect(strip).toBeVisible();
  await app.getByRole('tab', {name: 'Settings'}).click();
  await app.getByRole('button', {name: 'Account'}).click();

  const {y} = await place(strip);
  const back = await place(app.getByTestId('HeaderBarBack'));
  await app.mouse.click(back.x + 20, y - 3);
  await expect(app.getByRole('button', {name: 'Account'})).toBeVisible();
  await app.mouse.click(200, y + 46);
  await expect(app.getByPlaceholder('Password')).toBeVisible();
});
