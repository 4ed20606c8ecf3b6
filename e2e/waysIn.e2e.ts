/**
 * Every way to sign in, with the network lost at each step, or with a slow server. There must always be a button that
 * leads on.
 */
import type {Page} from '@playwright/test';

import {PASSWORD} from '../server/accounts';

import {
  acceptTerms,
  button,
  expect,
  login,
  menuRow,
  openPasswordLogin,
  run,
  setPin,
  signInAtHospital,
  startPage,
  test,
  typePin,
  withSensor,
} from './app';

const SAM = 'sam@sso.example';

/** Signs Sam in on that page, up to the first screen. */
async function samSignsIn(app: Page): Promise<void> {
  await openPasswordLogin(app, SAM);
  await app.getByPlaceholder('Email').fill(SAM);
  await button(app, 'Single sign-on').click();
  await signInAtHospital(app);
  // The first sign-in of an account asks for a new PIN, so the tabs at the bottom can't show
  // before this step.
  await setPin(app, '5555');
  await expect(app.getByRole('tab', {name: 'Settings'})).toBeVisible();
}

test.describe('the hospital’s page', () => {
  const SET_PIN = 'Set up Personal Identification Number (PIN)';
  // Makes the phone look as if Sam had used single sign-on here before. A page must be open first,
  // since localStorage belongs to its address. The app reads the entries when it starts, so each
  // test reloads after this.
  const samIsKnown = async (app: Page) => {
    await openPasswordLogin(app, SAM);
    await app.evaluate((email) => {
      localStorage.setItem('morvane.SSO_LOGIN', 'true');
      localStorage.setItem('morvane.USER_QUICK_LOGINS', JSON.stringify([email]));
    }, SAM);
  };

  for (const [fault, address, answer] of [
    ['the network is lost before its address is known', '**/entity/auth/**'],
    ['a guest network refuses to tell its address', '**/entity/auth/**', {status: 403, body: 'Forbidden'}],
    ['the network is lost before it is there', '**/signon?**'],
  ] as const) {
    test(`is asked for again when ${fault}`, async ({app}) => {
      await samIsKnown(app);
      // Two of the cases name no answer, and their request is cut off as if the network were gone.
      // The guest network does answer, with a 403, and the app has to treat that as a lost
      // connection too.
      await app.route(address, (route) => (answer ? route.fulfill(answer) : route.abort()));
      await app.reload();
      await expect(app.getByText('Login connectivity issues. Try again.')).toBeVisible();
      // The route must go before the button is pressed, or the second try would be lost like the
      // first.
      await app.unroute(address);
      await button(app, 'Try Again').click();
      await signInAtHospital(app);
      await expect(app.getByText(SET_PIN)).toBeVisible();
    });
  }

  test('can be loaded again when it shows a fault of its own', async ({app}) => {
    await samIsKnown(app);
    // Unlike a lost request, a 502 with a body still loads as a page. The message therefore stands
    // inside the frame, and the way on is the app's own button for loading the page again.
    await app.route('**/signon?**', (route) => route.fulfill({status: 502, body: 'Bad Gateway'}));
    await app.reload();
    await expect(app.frameLocator('iframe').getByText('Bad Gateway')).toBeVisible();
    await app.unroute('**/signon?**');
    await button(app, 'Reload Page').click();
    await signInAtHospital(app);
    await expect(app.getByText(SET_PIN)).toBeVisible();
  });

  test('is found from the password, which a first sign-in asks for when the network was lost', async ({
    app,
  }) => {
    await button(app, 'Login').click();
    await app.getByPlaceholder('Email').fill(SAM);
    // The network is lost just for the question whether this address belongs to a hospital with
    // its own page. Without an answer the app falls back to the password, where single sign-on has
    // to be on offer.
    await app.route('**/entity/auth/**', (route) => route.abort());
    await button(app, 'Proceed').click();
    await expect(app.getByPlaceholder('Password')).toBeVisible();
    await app.unroute('**/entity/auth/**');
    await button(app, 'Single sign-on').click();
    await signInAtHospital(app);
    await expect(app.getByText(SET_PIN)).toBeVisible();
  });

  test('its code signs in as soon as the network is back, and a code that is used up leads to the page', async ({
    app,
    server,
  }) => {
    await samIsKnown(app);
    await app.reload();
    // The first round signs in at the hospital and loses the ping, and the second tries again and
    // loses the token request. Neither reaches the server, so the code from the hospital's page is
    // still unused after both.
    for (const address of ['**/ping', '**/token']) {
      await app.route(address, (route) => route.abort());
      if (address === '**/ping') await signInAtHospital(app);
      else await button(app, 'Try Again').click();
      await expect(button(app, 'Try Again')).toBeVisible();
      await app.unroute(address);
    }
    await server.control('/faults', {path: '/token', drop: 'answer'});
    await button(app, 'Try Again').click(); // the server has used the code up, but its answer was lost
    await expect(button(app, 'Try Again')).toBeVisible();
    // The same code is sent again and refused, because the server has already accepted it once.
    // Only after this refusal does Try Again lead back to the hospital's page for a new code.
    await button(app, 'Try Again').click();
    await expect(app.getByText('Invalid Username/Password.')).toBeVisible();
    await button(app, 'Try Again').click();
    await signInAtHospital(app);
    await expect(app.getByText(SET_PIN)).toBeVisible();
  });

  test('renews an ended session, and nobody else’s sign-in there changes anything', async ({app, server}) => {
    await server.control('/account', {email: 'fay@fenmarch.example', entity_id: 15}); // a colleague
    await samSignsIn(app);
    await app.getByRole('tab', {name: 'Create Event'}).click();
    await expect(startPage(app)).toBeVisible();
    // User 13 is Sam, as the owner at the end of the test shows. His session ends on the server,
    // and the phone learns of it when it next sends something.
    await server.control('/expire', {user_id: 13});
    await app.getByTestId('StartScenario3').click();
    await app.getByText('Session Expired. Click to Login Again.').click();
    await expect(app.getByPlaceholder('Email').first()).toHaveValue(SAM);

    // The colleague's sign-in is a valid one, but it does not belong to the session that ended.
    // Accepting it would put Sam's open event under her name.
    await signInAtHospital(app, 'fay@fenmarch.example');
    await expect(app.getByText('Somebody else has signed in there.')).toBeVisible();
    expect(await server.control('/events')).toEqual([]);
    await button(app, 'Try Again').click();
    await signInAtHospital(app);
    // After the right sign-in Sam is back in the event he had begun, not on the start page.
    await expect(app.getByTestId('CBPathway')).toBeVisible();
    const owners = async () => (await server.control('/events')).map((event: any) => event.owner_id);
    await expect.poll(owners).toEqual([13]);
  });
});

/** Presses a button while one kind of request gets lost, and again when the network is back. */
async function pressTwice(app: Page, address: string, name: string, told: string): Promise<void> {
  await app.route(address, (route) => route.abort());
  await button(app, name).click();
  // The message has to show before the route is removed. Otherwise the first request might still
  // get through, and the second press would prove nothing.
  await expect(app.getByText(told)).toBeVisible();
  await app.unroute(address);
  // Nothing is typed again between the two presses, so the form must have kept its entries.
  await button(app, name).click();
}

test('a password signs in when LOGIN is pressed again, also in a session that has ended', async ({
  app,
  server,
}) => {
  await openPasswordLogin(app);
  // Fills in the password once and presses LOGIN three times: the first press loses the ping, the
  // second the token request, and the third signs in. The e-mail address is left to the caller,
  // because an ended session already knows it.
  const losesEach = async () => {
    await app.getByPlaceholder('Password').fill(PASSWORD);
    await app.route('**/ping', (route) => route.abort());
    await button(app, 'LOGIN').click();
    await expect(app.getByRole('alert')).toContainText('Try again.');
    await app.unroute('**/ping');
    await pressTwice(app, '**/token', 'LOGIN', 'ERROR could not login. Please try again.');
  };
  await app.getByPlaceholder('Email').fill('ann@north.example');
  await losesEach();
  await expect(startPage(app)).toBeVisible();

  await server.control('/expire', {user_id: 7});
  await app.getByTestId('StartScenario3').click();
  await app.getByText('Session Expired. Click to Login Again.').click();
  await losesEach();
  const types = async () => (await server.control('/events')).map((event: any) => event.care_scenario_id);
  // The event was begun after the session had ended, so it reaches the server only once the new
  // sign-in has worked.
  await expect.poll(types).toEqual([3]);
});

test('a registration goes on after each loss, with the PIN and the password that were accepted', async ({
  app,
}) => {
  await openPasswordLogin(app);
  await login(app, 'nina@north.example');
  await button(app, 'Register').click();
  await pressTwice(app, '**/check/email?**', 'SUBMIT', 'ERROR Could not register email');
  for (const name of ['First Name', 'Last Name', 'Organization'])
    await app.getByPlaceholder(name).fill('Nina');
  await button(app, 'Role: not chosen').click();
  await button(app, 'RN').click();
  await app.getByPlaceholder('Password', {exact: true}).fill('Secret77');
  await app.getByPlaceholder('Confirm Password').fill('Secret77');
  await app.route('**/token', (route) => route.abort()); // the first sign-in follows at once
  await pressTwice(app, '**/reg/user', 'REGISTER', 'ERROR Could not register account.');

  // The second REGISTER made the account, but the sign-in that follows it was cut off by the token
  // route. The app must offer a way on to the login form instead of a second registration.
  await button(app, 'Continue').click();
  await expect(app.getByPlaceholder('Email')).toHaveValue('nina@north.example');
  await app.unroute('**/token');
  // The password is the one typed before the first loss, which shows that the repeated
  // registration sent it unchanged.
  await login(app, 'nina@north.example', 'Secret77');

  await button(app, 'Pin, 0 of 4 digits').click();
  // These are the four digits 2468 twice, once for the PIN and once to confirm it.
  await typePin(app, '24682468');
  await pressTwice(app, '**/user/pin', 'Set PIN', 'The server has not answered. Please set your PIN again.');
  await acceptTerms(app);
  await expect(startPage(app)).toBeVisible();
  await app.reload();
  // The reload asks for the PIN that was sent twice, and 2468 must open the app.
  await typePin(app, '2468');
  await expect(startPage(app)).toBeVisible();
});

test('a password that could not be changed in an ended session is the old one after the sign-in', async ({
  app,
  server,
}) => {
  await openPasswordLogin(app);
  await login(app, 'ann@north.example');
  await expect(startPage(app)).toBeVisible();
  // The session ends before the form is opened, so the change of password is the request that gets
  // refused.
  await server.control('/expire', {user_id: 7});
  await app.getByRole('tab', {name: 'Settings'}).click();
  await menuRow(app, 'Login & Security').click();
  await menuRow(app, 'Update Password').click();
  await app.getByPlaceholder('Enter Current Password').fill(PASSWORD);
  await app.getByPlaceholder('Enter New Password').fill('Another99');
  await app.getByPlaceholder('Confirm New Password').fill('Another99');
  await button(app, 'Update Password').click();
  await expect(app.getByRole('alert')).toHaveText('Session expired. Your password has not changed.');
  await app.getByText('Session Expired. Click to Login Again.').click();
  await app.getByPlaceholder('Password').fill(PASSWORD);
  await button(app, 'LOGIN').click();
  // The sign-in leads back to the form for the new password, so the change can be tried again. The
  // test leaves it there, with the old password still in force.
  await expect(app.getByPlaceholder('Enter New Password')).toBeVisible();
  await app.reload();
  await typePin(app, '1234');
  await app.getByRole('tab', {name: 'Settings'}).click();
  // The PIN alone would say nothing about the password. Signing out brings back the full login,
  // which puts the old password to the test once more.
  await button(app, 'SIGN OUT').click();
  await button(app, 'Sign Out').click();
  await login(app, 'ann@north.example');
  await expect(startPage(app)).toBeVisible();
});

test('the PIN, a finger and RRT CODE need no network, and what was entered there arrives later', async ({
  app,
  server,
}) => {
  await withSensor(app);
  await openPasswordLogin(app);
  await login(app, 'ann@north.example');
  await expect(startPage(app)).toBeVisible();

  const address = '**/v1/**';
  // Only the requests to the server are cut off. The app's own files still load, which the reloads
  // below depend on.
  await app.route(address, (route) => route.abort());
  await app.reload();
  await typePin(app, '1234');
  await expect(startPage(app)).toBeVisible();
  await run(app, 'create', {typeId: 5, ownerId: 7});

  await app.evaluate(() => localStorage.setItem('morvane.TOUCH_ID_ENABLED', 'true'));
  await app.reload();
  // No PIN is typed after this reload, so the finger alone has opened the app, without asking the
  // server.
  await expect(startPage(app)).toBeVisible();

  // With the finger still switched on, the reload would go straight to the start page. The code
  // has to begin on the lock screen, before anybody has signed in.
  await app.evaluate(() => localStorage.setItem('morvane.TOUCH_ID_ENABLED', 'false'));
  await app.reload();
  await button(app, 'RRT CODE').click();
  await button(app, 'Adult').click();
  await button(app, 'CPR in Progress').click();
  // The patient's data need a sign-in even while a code is running, so this press leads to the
  // login form. After the sign-in the same page opens.
  await app.getByTestId('PatientBox').click();
  await login(app, 'ann@north.example');
  await expect(app.getByText('We experienced a login error. Try again.')).toBeVisible();
  await app.unroute(address);
  await button(app, 'LOGIN').click();
  await expect(app.getByTestId('PatientInfo')).toBeVisible();
  const events = async () =>
    (await server.control('/events'))
      .map((event: any) => `${event.owner_id} ${event.care_scenario_id}`)
      .sort();
  // One event was made behind the PIN and one without any sign-in, both while the server was out
  // of reach. Each must arrive once, and both as Ann's.
  await expect.poll(events).toEqual(['7 3', '7 5']);
});

test('a finger whose code the server has used up, unheard, leads to the password', async ({app, server}) => {
  await withSensor(app);
  await openPasswordLogin(app);
  await login(app, 'ann@north.example');
  await expect(startPage(app)).toBeVisible();
  await run(app, 'setTouchIdEnabled', true);
  await app.getByRole('tab', {name: 'Settings'}).click();
  await button(app, 'SIGN OUT').click();
  await button(app, 'Sign Out').click();
  // The server handles the request, but its answer never arrives, so the code is spent without the
  // phone knowing it. A single press must still end in a message that names the password as the
  // way on.
  await server.control('/faults', {path: '/nonce', drop: 'answer'});
  await button(app, 'Use Touch ID®').click();
  await expect(app.getByText('Invalid nonce. Please log in using your password')).toBeVisible();
  await login(app, 'ann@north.example');
  await expect(startPage(app)).toBeVisible();
});

test('with a server that takes its time there is something to press after half a minute', async ({
  app,
  server,
}) => {
  // The clock is installed before the app loads, so that the app's timers run on it and half a
  // minute can be skipped.
  await app.clock.install();
  await openPasswordLogin(app, SAM);
  await app.getByPlaceholder('Email').fill(SAM);
  await server.control('/faults', {path: '/entity/auth/', hold: true});
  await button(app, 'Single sign-on').click();
  await expect(app.getByText('Loading...')).toBeVisible();
  // The server is still holding back its answer here, so the password field must appear without
  // waiting for it.
  await expect(app.getByPlaceholder('Password')).toBeVisible();
  await server.control('/faults/release');
  await server.control('/faults', {path: '/token', hold: true});
  await signInAtHospital(app);
  // The spinner shows that the request is on its way. Moving the clock sooner could pass the half
  // minute before its timer has even started.
  await app.getByRole('progressbar').waitFor();
  // One second more than half a minute, so that a limit of 30 seconds has certainly run out.
  await app.clock.runFor(31_000);
  await button(app, 'Try Again').click();
  // The second sign-in starts while the first token request is still held. The release below then
  // lets the late answer and the new one come together, and the app has to end up at the PIN all
  // the same.
  await signInAtHospital(app);
  await server.control('/faults/release');
  await app.clock.runFor(2000);

  await button(app, 'Pin, 0 of 4 digits').click();
  await typePin(app, '24682468');
  await server.control('/faults', {path: '/user/pin', hold: true});
  await button(app, 'Set PIN').click();
  await app.getByText('LOADING...').waitFor();
  await app.clock.runFor(31_000);
  await expect(app.getByText('The server has not answered. Please set your PIN again.')).toBeVisible();
  await server.control('/faults/release');
  // The digits are not typed again, so the form must have kept them through the wait.
  await button(app, 'Set PIN').click();
  await app.clock.runFor(2000);
  await expect(app.getByRole('tab', {name: 'Settings'})).toBeVisible();
});
