/** A sign-in that has failed for lack of an answer is over: when the answer comes, somebody else may hold the phone. */
import type {Page} from '@playwright/test';

import {PASSWORD} from '../server/accounts';
import type {TestServer} from '../server/testing';

import {
  button,
  expect,
  login,
  openPasswordLogin,
  run,
  signInAtHospital,
  startPage,
  test,
  typePin,
} from './app';

const ANN = 'ann@north.example';
const BOB = 'bob@north.example';
const SAM = 'sam@sso.example';
/**
 * The owner_id of events that are saved for Bob. Ann's is 7.
 */
const BOBS_ID = 8;

/**
 * Requests that a sign-in waits for. The tests of the group below run once for each, with that one
 * held back.
 */
const WAITS = ['/ping', '/token'];

/** The server answers after 40 seconds. The user has waited 30 of them, and `next` is what follows. */
async function answerLate(
  app: Page,
  server: TestServer,
  {path, press, next}: {path: string; press: () => Promise<void>; next: () => Promise<void>},
): Promise<void> {
  // A request without a status has reached the server and is still waiting for its answer.
  const isHeld = async () =>
    (await server.control('/requests')).some((one: any) => one.path === path && !one.status);
  // Set before the press, or the request could be answered before the hold is in force.
  await server.control('/faults', {path, hold: true});
  await press();
  // The app's clock may move only once the request is held. Otherwise the 30 seconds could pass
  // before the app has asked at all.
  await expect.poll(isHeld).toBe(true);
  await app.clock.runFor(30_000);
  await expect(app.getByText('ERROR could not login. Please try again.')).toBeVisible();
  await next();
  // With the 30 seconds from before, this makes the 40 after which the answer is let go.
  await app.clock.runFor(10_000);
  await server.control('/faults/release');
  // First the late answer has to arrive, then the clock runs on, so that timers it may have
  // started show their effect before the test goes on.
  await app.waitForLoadState('networkidle');
  await app.clock.runFor(5000);
}

/**
 * The owners of all events on the server. The list shows both whether something was saved and for
 * whom, so [8] also rules out an event of Ann's.
 */
const owners = async (server: TestServer) =>
  (await server.control('/events')).map((event: any) => event.owner_id);

async function startCode(app: Page): Promise<void> {
  await button(app, 'RRT CODE').click();
  await button(app, 'CPR in Progress').click();
}

/** The code is still nobody's, and becomes Bob's. */
async function bobTakesCode(app: Page, server: TestServer): Promise<void> {
  expect(await owners(server)).toEqual([]);
  await app.getByTestId('PatientBox').click();
  await login(app, BOB);
  await app.clock.runFor(3000);
  await expect(app.getByTestId('PatientInfo')).toBeVisible();
  await expect.poll(() => owners(server)).toEqual([BOBS_ID]);
}

for (const path of WAITS) {
  test.describe(`an answer to ${path} that comes after the error`, () => {
    // Replaces the page's timers before a test opens anything, since runFor moves only a clock
    // that has been installed.
    test.beforeEach(({app}) => app.clock.install());

    // Each entry gives the screen for the title, the button that sends the sign-in there, and the
    // way to that screen.
    for (const [screen, name, open] of [
      [
        'the first screen',
        'Login',
        async (app: Page) => {
          await button(app, 'Login').click();
          await app.getByPlaceholder('Email').fill(ANN);
          await button(app, 'Proceed').click();
        },
      ],
      ['the password', 'LOGIN', (app: Page) => openPasswordLogin(app)],
      [
        'a code from before the sign-in',
        'LOGIN',
        async (app: Page) => {
          await openPasswordLogin(app);
          await startCode(app);
          // The code exists before anybody has signed in, and the box of the patient leads to the
          // sign-in for it.
          await app.getByTestId('PatientBox').click();
        },
      ],
    ] as const) {
      test(`leaves ${screen} to a colleague who is typing`, async ({app, server}) => {
        await open(app);
        const enter = async (email: string) => {
          await app.getByPlaceholder('Email').fill(email);
          await app.getByPlaceholder('Password').fill(PASSWORD);
        };
        await answerLate(app, server, {
          path,
          press: async () => {
            await enter(ANN);
            await button(app, name).click();
          },
          // Bob has typed over Ann's details but not pressed yet when her answer comes.
          next: () => enter(BOB),
        });
        // Had the late answer signed Ann in, this field would be gone or changed.
        await expect(app.getByPlaceholder('Email')).toHaveValue(BOB);
        await button(app, name).click();
        await expect(app.getByPlaceholder('Email')).toBeHidden();
        // A sign-in without an open code ends on the start page, where an event has yet to be
        // created. A code begun earlier goes to Bob without this step.
        if (await startPage(app).isVisible()) await app.getByTestId('StartScenario3').click();
        await app.clock.runFor(3000);
        await expect.poll(() => owners(server)).toEqual([BOBS_ID]);
      });
    }

    test('leaves a code that was begun meanwhile to whoever signs in for it', async ({app, server}) => {
      await openPasswordLogin(app);
      // Ann's answer is still out when the code is begun. bobTakesCode first checks that nobody
      // owns it, then signs Bob in.
      await answerLate(app, server, {path, press: () => login(app, ANN), next: () => startCode(app)});
      await bobTakesCode(app, server);
    });

    test('changes nothing after the hospital’s page, which is asked for again', async ({app, server}) => {
      await openPasswordLogin(app, SAM);
      await app.getByPlaceholder('Email').fill(SAM);
      await button(app, 'Single sign-on').click();
      // The hold begins after the hospital's page has opened, so it catches what follows the
      // sign-in there and not the way to it.
      await answerLate(app, server, {
        path,
        press: () => signInAtHospital(app),
        next: () => button(app, 'Try Again').click(),
      });
      await expect(app.frameLocator('iframe').getByPlaceholder('Email')).toBeVisible();
      expect(await owners(server)).toEqual([]);
    });

    test('leaves an ended session as it is, until the user presses again', async ({app, server}) => {
      await openPasswordLogin(app);
      await login(app, ANN);
      await expect(startPage(app)).toBeVisible();
      // Ends Ann's session on the server while the app still shows her as signed in.
      await server.control('/expire', {user_id: 7});
      await app.clock.runFor(1000); // the first list is there
      await app.getByTestId('StartScenario3').click();
      await expect(app.getByText('Adult or Pediatric?')).toBeVisible();
      await app.clock.runFor(3000);
      await app.getByText('Session Expired. Click to Login Again.').click();
      await answerLate(app, server, {
        path,
        press: async () => {
          await app.getByPlaceholder('Password').fill(PASSWORD);
          await button(app, 'LOGIN').click();
        },
        // Leaves the password before the answer arrives, which takes back the wish to sign in.
        next: () => app.getByTestId('HeaderBarBack').click(),
      });
      // The event still waits on the phone: the late answer must not renew the session. It is sent
      // only after the second sign-in below.
      expect(await owners(server)).toEqual([]);
      await app.getByText('Session Expired. Click to Login Again.').click();
      await app.getByPlaceholder('Password').fill(PASSWORD);
      await button(app, 'LOGIN').click();
      await app.clock.runFor(3000);
      await expect.poll(() => owners(server)).toEqual([7]);
    });
  });
}

test('who goes on to the PIN instead finds the phone as the last user has left it', async ({app, server}) => {
  await openPasswordLogin(app);
  await login(app, ANN);
  await expect(startPage(app)).toBeVisible();
  await app.reload();
  await button(app, 'Switch User').click();
  await server.control('/faults', {path: '/token', hold: true});
  // Listens before the login starts, as a request sent earlier would be missed.
  const isSent = app.waitForRequest('**/token');
  await login(app, BOB);
  await isSent;
  // Turns to the PIN while Bob's sign-in is on its way. When it is answered, the phone must still
  // belong to Ann, and the new event to user 7.
  await button(app, 'use pin to login').click();
  await server.control('/faults/release');
  await app.waitForLoadState('networkidle');
  await expect(app.getByText(ANN)).toBeVisible();
  await typePin(app, '1234');
  await app.getByTestId('StartScenario3').click();
  await expect.poll(() => owners(server)).toEqual([7]);
});

test('the warning about the last user’s unsent events may be read for as long as it takes', async ({app}) => {
  await app.clock.install();
  await openPasswordLogin(app);
  await login(app, ANN);
  await expect(startPage(app)).toBeVisible();
  // Nothing about patients gets through from here on, so the event created next for user 7 stays
  // unsent and causes the warning.
  await app.route('**/patient/**', (route) => route.abort());
  await run(app, 'create', {typeId: 5, ownerId: 7});
  await run(app, 'logout');
  await login(app, BOB);
  await expect(app.getByText('Unsaved Data Warning')).toBeVisible();
  // Longer than the 30 seconds after which an unanswered sign-in fails. The time spent reading
  // must not count towards them, so the button still works.
  await app.clock.runFor(40_000);
  await button(app, 'Login').click();
  await expect(startPage(app)).toBeVisible();
});
