/** Every way in with the network lost at each step, or a server that takes its time: something to press leads on. */
import type {Page} from '@playwright/test';

import {PASSWORD} from '../server/accounts';

import {button, expect, openPasswordLogin, setPin, startPage, test} from './app';

const SAM = 'sam@sso.example';

/** On the hospital's own page. */
async function signInThere(app: Page, email = SAM): Promise<void> {
  const page = app.frameLocator('iframe');
  await page.getByPlaceholder('Email').fill(email);
  await page.getByPlaceholder('Password').fill(PASSWORD);
  await page.getByRole('button', {name: 'Sign in'}).click();
}

/** Sam at the first screen after a sign-in on that page. */
async function samSignsIn(app: Page): Promise<void> {
  await openPasswordLogin(app, SAM);
  await app.getByPlaceholder('Email').fill(SAM);
  await button(app, 'Single sign-on').click();
  await signInThere(app);
  await setPin(app, '5555');
  await expect(app.getByRole('tab', {name: 'Settings'})).toBeVisible();
}

test.describe('the hospital’s page', () => {
  const SET_PIN = 'Set up Personal Identification Number (PIN)';
  const samIsKnown = async (app: Page) => {
    await openPasswordLogin(app, SAM);
    await app.evaluate((email) => {
      localStorage.setItem('morvane.SSO_LOGIN', 'true');
      localStorage.setItem('morvane.USER_QUICK_LOGINS', JSON.stringify([email]));
    }, SAM);
  };

  for (const [step, address] of [
    ['its address is known', '**/entity/auth/**'],
    ['it is there', '**/signon?**'],
  ] as const) {
    test(`is asked for again when the network is lost before ${step}`, async ({app}) => {
      await samIsKnown(app);
      await app.route(address, (route) => route.abort());
      await app.reload();
      await expect(app.getByText('Login connectivity issues. Try again.')).toBeVisible();
      await app.unroute(address);
      await button(app, 'Try Again').click();
      await signInThere(app);
      await expect(app.getByText(SET_PIN)).toBeVisible();
    });
  }

  test('its code signs in as soon as the network is back, and a code that is used up leads to the page', async ({
    app,
    server,
  }) => {
    await samIsKnown(app);
    await app.reload();
    for (const address of ['**/ping', '**/token']) {
      await app.route(address, (route) => route.abort());
      if (address === '**/ping') await signInThere(app);
      else await button(app, 'Try Again').click();
      await expect(button(app, 'Try Again')).toBeVisible();
      await app.unroute(address);
    }
    await server.control('/faults', {path: '/token', drop: 'answer'});
    await button(app, 'Try Again').click(); // used up, unheard
    await expect(button(app, 'Try Again')).toBeVisible();
    await button(app, 'Try Again').click();
    await expect(app.getByText('Invalid Username/Password.')).toBeVisible();
    await button(app, 'Try Again').click();
    await signInThere(app);
    await expect(app.getByText(SET_PIN)).toBeVisible();
  });

  test('renews an ended session, and nobody else’s sign-in there changes anything', async ({app, server}) => {
    await server.control('/account', {email: 'fay@fenmarch.example', entity_id: 15}); // a colleague
    await samSignsIn(app);
    await app.getByRole('tab', {name: 'Create Event'}).click();
    await expect(startPage(app)).toBeVisible();
    await server.control('/expire', {user_id: 13});
    await app.getByTestId('StartScenario3').click();
    await app.getByText('Session Expired. Click to Login Again.').click();
    await expect(app.getByPlaceholder('Email').first()).toHaveValue(SAM);

    await signInThere(app, 'fay@fenmarch.example');
    await expect(app.getByText('Somebody else has signed in there.')).toBeVisible();
    expect(await server.control('/events')).toEqual([]);
    await button(app, 'Try Again').click();
    await signInThere(app);
    await expect(app.getByTestId('CBPathway')).toBeVisible();
    const owners = async () => (await server.control('/events')).map((event: any) => event.owner_id);
    await expect.poll(owners).toEqual([13]);
  });
});
