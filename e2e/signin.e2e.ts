/*
 * Signs people in and out with a password, a PIN, a finger or the page of their hospital, and
 * checks that none of it gets in the way of a running resuscitation. The test server is told to
 * refuse, lose or hold answers, or to end a session, and the app must show a way on. A reload
 * stands for starting the app again with what the phone has stored. Where an event was started,
 * its owner on the server is polled at the end, as the event may arrive there later than the
 * screen changes; comparing the whole list also shows that it was saved once.
 */
import type {Page} from '@playwright/test';

import {PASSWORD} from '../server/accounts';
import type {TestServer} from '../server/testing';

import {
  acceptTerms,
  button,
  expect,
  login,
  menuRow,
  openPasswordLogin,
  run,
  setPin,
  showPage,
  signIn,
  signInAtHospital,
  startPage,
  test,
  typePin,
  withSensor,
} from './app';

/** The owners of all events on the server. */
const owners = async (server: TestServer): Promise<number[]> =>
  (await server.control('/events')).map((event: any) => event.owner_id);

test('a new user sets a PIN, accepts the terms and starts; the PIN opens the app again', async ({
  app,
  server,
}) => {
  await expect(app.getByText('Expert Guidance, Better Outcomes')).toBeVisible();
  await signIn(app, 'cat@north.example');

  await button(app, 'Pin, 0 of 4 digits').click();
  // Eight digits fill both fields: 0731 and, as the repetition, 0732, which differs in the last
  // digit.
  await typePin(app, '07310732');
  await button(app, 'Set PIN').click();
  await expect(app.getByText('Pins must match to continue.')).toBeVisible();
  await button(app, 'OK').click();
  await setPin(app, '0731');

  await expect(app.getByText('Morvane Health Terms of Use')).toBeVisible();
  // Before anything is done with the terms there is no button that leads on.
  await expect(button(app, 'Continue')).toHaveCount(0);
  await acceptTerms(app);
  await expect(startPage(app)).toBeVisible();
  await app.reload();
  await expect(app.getByText('Enter Pin for cat@north.example')).toBeVisible();
  // The same digits as the PIN, with the zero at the other end. The zero in front has to count,
  // which it wouldn't if the PIN were kept as a number.
  await typePin(app, '7310');
  // Five tries are allowed, and this was the first wrong one.
  await expect(app.getByText('Invalid Pin. 4 attempts left before pin is disabled.')).toBeVisible();
  await typePin(app, '0731');
  await expect(startPage(app)).toBeVisible();
});

/** Once the server has told the app who Sam is. */
async function startAgain(app: Page): Promise<void> {
  // Nothing on the screen tells when the app has noted Sam, so its storage is polled. Reloaded too
  // early, the app wouldn't know whose hospital page to open.
  const remembered = () => app.evaluate(() => localStorage.getItem('morvane.USER_QUICK_LOGINS'));
  await expect.poll(remembered).toContain('sam@sso.example');
  await app.reload();
}

test('people of a hospital with a sign-in page of its own sign in there', async ({app}) => {
  await openPasswordLogin(app);
  await app.getByPlaceholder('Email').fill('ann@north.example');
  await button(app, 'Single sign-on').click();
  // Ann's address belongs to a hospital without such a page. The form stays usable, and Sam's
  // address simply replaces hers.
  await expect(app.getByText('This email address signs in with a password.')).toBeVisible();

  await app.getByPlaceholder('Email').fill('sam@sso.example');
  await button(app, 'Single sign-on').click();
  await signInAtHospital(app);
  await expect(app.getByText('Set up Personal Identification Number (PIN)')).toBeVisible();

  await startAgain(app); // without a PIN, the hospital's page is the way in again
  await expect(app.frameLocator('iframe').getByPlaceholder('Password')).toBeVisible();
});

test('a hospital’s page whose sign-in has failed can be used again, in the middle of a code too', async ({
  app,
  server,
}) => {
  await openPasswordLogin(app, 'sam@sso.example');
  await app.getByPlaceholder('Email').fill('sam@sso.example');
  await button(app, 'Single sign-on').click();
  await signInAtHospital(app);
  await startAgain(app);
  await button(app, 'RRT CODE').click();
  await button(app, 'Adult').click();
  await app.getByTestId('PatientBox').click();

  // The fault hits the app's request for a token and not the hospital's page. Sam gets through
  // there, and the sign-in fails afterwards.
  await server.control('/faults', {path: '/token', status: 500});
  await signInAtHospital(app);
  await expect(app.getByText('ERROR could not login. Please try again.')).toBeVisible();
  await button(app, 'Try Again').click();
  await signInAtHospital(app);
  await expect(app.getByTestId('PatientInfo')).toBeVisible();
  // 13 is Sam. One entry means that the failed try and the second one left a single event.
  await expect.poll(() => owners(server)).toEqual([13]);
});

test('in a code on a colleague’s phone, too, the hospital’s page is found, and leads back into the code', async ({
  app,
  server,
}) => {
  await openPasswordLogin(app);
  await button(app, 'RRT CODE').click();
  // This phone knows no user, and the code opens without the choice of Adult that tests with a
  // known user go through.
  await button(app, 'CPR in Progress').click();
  await app.getByTestId('PatientBox').click();
  await app.getByPlaceholder('Email').fill('sam@sso.example');
  await button(app, 'Single sign-on').click();
  await signInAtHospital(app);
  await expect(app.getByTestId('PatientInfo')).toBeVisible();
  // The sign-in led to the patient's data, which lie on top of the code; one step back must show
  // it still running.
  await app.getByTestId('HeaderBarBack').click();
  await expect(app.getByTestId('EndCode')).toBeVisible();
  await expect.poll(() => owners(server)).toEqual([13]);
});

/** Goes from any screen with tabs to the question whether to sign out. */
async function askToSignOut(app: Page): Promise<void> {
  await app.getByRole('tab', {name: 'Settings'}).click();
  await button(app, 'SIGN OUT').click();
}

test('signed out, the phone is ready for somebody of a hospital with a sign-in page, and back', async ({
  app,
}) => {
  await signIn(app, 'ann@north.example');
  await askToSignOut(app);
  await expect(app.getByText('Are you sure you want to sign out?')).toBeVisible();
  await button(app, 'Sign Out').click();

  await expect(button(app, 'LOGIN')).toBeVisible();
  await app.getByPlaceholder('Email').fill('sam@sso.example');
  await button(app, 'Single sign-on').click();
  await signInAtHospital(app);
  await setPin(app, '5555');

  await app.getByRole('tab', {name: 'Settings'}).click();
  await menuRow(app, 'Login & Security').click();
  await expect(menuRow(app, 'Update Password')).toBeDisabled(); // the password belongs to the hospital

  await app.getByTestId('HeaderBarBack').click();
  await button(app, 'SIGN OUT').click();
  await button(app, 'Sign Out').click();
  // The last user decides what a signed-out phone shows. After Sam it is his hospital's page, and
  // Switch User leads from there to the form for a password.
  await expect(app.frameLocator('iframe').getByPlaceholder('Password')).toBeVisible();
  await button(app, 'Switch User').click();
  await login(app, 'ann@north.example');
  await app.getByRole('tab', {name: 'Settings'}).click();
  await menuRow(app, 'Login & Security').click();
  // The row was disabled for Sam on this same phone, so this shows that it follows the user who is
  // signed in now.
  await expect(menuRow(app, 'Update Password')).toBeEnabled();
});

// Because the page remembers its user, it could let the next person in as Sam without a question.
// That is why these tests look for the password field and not just for the page.
test.describe('the hospital’s page, which keeps its user signed in', () => {
  const asksForPassword = (app: Page) =>
    expect(app.frameLocator('iframe').getByPlaceholder('Password')).toBeVisible();
  const isLocked = (app: Page) => expect(app.getByText('Enter Pin for sam@sso.example')).toBeVisible();

  test.beforeEach(async ({app}) => {
    // The clock has to be replaced before the app is used, as the tests below move it by minutes.
    await app.clock.install();
    await openPasswordLogin(app, 'sam@sso.example');
    await app.getByPlaceholder('Email').fill('sam@sso.example');
    await button(app, 'Single sign-on').click();
    await signInAtHospital(app, 'sam@sso.example', true);
    await setPin(app, '5555');
    // The sign-in has to be finished before a test signs out or locks the app.
    await expect(app.getByRole('tab', {name: 'Settings'})).toBeVisible();
  });

  async function leaveFor15Minutes(app: Page): Promise<void> {
    await showPage(app, false);
    // Jumps ahead without waiting. The page is hidden at that time, so the app sees a user who was
    // away and not one who was idle.
    await app.clock.fastForward(15 * 60_000);
    await showPage(app, true);
  }

  /** With a network the app starts anew behind the lock. */
  async function lock(app: Page): Promise<void> {
    // Starts to listen before leaving; a load that came before the listener would be missed, and
    // the wait would run into its timeout. Without a network no load comes, so tests that are
    // offline call leaveFor15Minutes themselves.
    const startsAnew = app.waitForEvent('load');
    await leaveFor15Minutes(app);
    await startsAnew;
    await isLocked(app);
  }

  test('asks for the password again after a sign-out and for who comes to the locked app', async ({app}) => {
    await askToSignOut(app);
    await button(app, 'Sign Out').click();
    await asksForPassword(app);
    await signInAtHospital(app, 'sam@sso.example', true);
    await expect(startPage(app)).toBeVisible();

    await lock(app);
    // Whoever presses this needn't be Sam, although the app was locked and not signed out.
    await button(app, 'Switch User').click();
    await asksForPassword(app);
  });

  test('asks for it, too, when a sign-in failed and somebody comes back later', async ({app, server}) => {
    await askToSignOut(app);
    await button(app, 'Sign Out').click();
    await asksForPassword(app);
    // The hospital's page has accepted Sam by the time the app's own request fails, so the page
    // remembers somebody whom the app has not signed in.
    await server.control('/faults', {path: '/token', status: 500});
    await signInAtHospital(app, 'sam@sso.example', true);
    await expect(button(app, 'Try Again')).toBeVisible();
    // The sign-out came before, so no PIN lock is expected here, and lock would wait for it in
    // vain.
    await leaveFor15Minutes(app);
    await asksForPassword(app);
  });

  test('asks who it is in a code that a colleague starts on the locked phone, under its clocks', async ({
    app,
    server,
  }) => {
    await server.control('/account', {email: 'fay@fenmarch.example', entity_id: 15}); // the colleague
    await lock(app);
    await button(app, 'RRT CODE').click();
    await button(app, 'Adult').click();
    await button(app, 'CPR in Progress').click();
    await app.getByTestId('PatientBox').click();
    await asksForPassword(app);
    await expect(app.getByText('Log in to continue')).toBeVisible();
    // The code's clock has to stay in view above the sign-in. The seconds are left open, such as
    // "1m:52s", since the clock runs on while the test works.
    await expect(app.getByText(/^1m:\d\ds$/)).toBeVisible();

    // The code is ended without a sign-in. The hospital's page comes up again after it, and the
    // colleague's sign-in leads on to the staff of that code.
    await app.getByTestId('NavigationHeaderBack').click();
    await app.getByTestId('EndCode').click();
    await button(app, 'End').click();
    await button(app, 'Patient Deceased').click();
    await button(app, 'Confirm').click();
    await signInAtHospital(app, 'fay@fenmarch.example');
    await expect(app.getByText('Resuscitation Staff', {exact: true})).toBeVisible();
  });

  test('waits until the code is over if there was no network to start the app anew before it', async ({
    app,
    context,
  }) => {
    await context.setOffline(true);
    // Without a network the app can't load anew, so Sam's page is still the old one when the code
    // begins.
    await leaveFor15Minutes(app);
    await button(app, 'RRT CODE').click();
    await button(app, 'Adult').click();
    await button(app, 'CPR in Progress').click();
    // The network is back during the code, but starting anew now would disturb it. The app puts
    // the sign-in off and offers no button to try.
    await context.setOffline(false);
    await app.getByTestId('PatientBox').click();
    await expect(app.getByText('Please login once the resuscitation is over.')).toBeVisible();
    await expect(button(app, 'Try Again')).toHaveCount(0);
    await expect(app.getByText(/^1m:\d\ds$/)).toBeVisible();
  });

  test('leads to a word about what the last user’s phone has not sent', async ({app, server}) => {
    await server.control('/account', {email: 'fay@fenmarch.example', entity_id: 15}); // a colleague
    // What is sent to this path fails, so the event made in the next step stays on the phone as
    // unsaved data of Sam.
    await app.route('**/patient/scenario', (route) => route.abort());
    await run(app, 'create', {typeId: 2, ownerId: 13});
    await lock(app);
    await button(app, 'Switch User').click();
    await signInAtHospital(app, 'fay@fenmarch.example');
    await expect(app.getByText('Some event data of sam@sso.example has not been saved yet.')).toBeVisible();
  });

  test('costs nobody the PIN or RRT CODE without a network, in any tab', async ({app, context}) => {
    await context.setOffline(true);
    await leaveFor15Minutes(app);
    await isLocked(app);
    // Lets ten seconds of timers run, so that anything that would replace the lock for want of a
    // network has had its chance.
    await app.clock.runFor(10_000);
    await button(app, 'RRT CODE').click();
    await expect(button(app, 'Adult')).toBeVisible();
    await app.getByTestId('HeaderBarBack').click();
    // The PIN is checked without the server, as the network is still off.
    await typePin(app, '5555');
    await expect(app.getByRole('tab', {name: 'Settings'})).toBeVisible();

    await context.setOffline(false);
    // A second tab of the same context shares the storage, so it asks for Sam's PIN as well. The
    // network is needed to load it.
    const other = await context.newPage();
    await other.goto(app.url());
    await typePin(other, '5555');
    await expect(startPage(other)).toBeVisible();
    // Offline again, so the other tab can't learn of the sign-out from the server and has to
    // notice it on the phone itself.
    await context.setOffline(true);
    await askToSignOut(app);
    await button(app, 'Sign Out').click();
    await expect(button(other, 'RRT CODE')).toBeVisible();
    await expect(startPage(other)).toBeHidden();
    // The hospital's page can load now, and in the other tab, too, it must ask for the password.
    await context.setOffline(false);
    await asksForPassword(other);
  });
});

test('in an expired session a sign-out says where unsaved data waits', async ({app, server}) => {
  await signIn(app, 'ann@north.example');
  await expect(startPage(app)).toBeVisible();
  // Ends Ann's session on the server alone. The app finds out with its next request, which
  // starting a code brings about.
  await server.control('/expire', {user_id: 7});
  await app.getByTestId('StartScenario3').click();
  await expect(app.getByText('Session Expired. Click to Login Again.')).toBeVisible();
  await app.getByTestId('HeaderBarBack').click();
  await askToSignOut(app);
  await expect(app.getByText('What has not been saved yet waits on this phone')).toBeVisible();
  // Cancelling must leave her signed in, with the same button to press again.
  await button(app, 'Cancel').click();
  await expect(button(app, 'SIGN OUT')).toBeVisible();

  await button(app, 'SIGN OUT').click();
  await button(app, 'Sign Out').click();
  await login(app, 'ann@north.example');
  await expect(button(app, 'Resume Resuscitation')).toBeVisible(); // her own code is still on the phone
  // The code couldn't be saved in the expired session. It is sent after the new sign-in, and once.
  await expect.poll(() => owners(server)).toEqual([7]);
});

test('signed out without a network, the next sign-in works as soon as there is one', async ({
  app,
  context,
  server,
}) => {
  await signIn(app, 'ann@north.example');
  await expect(startPage(app)).toBeVisible();
  await context.setOffline(true);
  await askToSignOut(app);
  // The server can't be told of this sign-out, and the phone must still let go of Ann.
  await button(app, 'Sign Out').click();
  await login(app, 'bob@north.example');
  await expect(app.getByText('Login connectivity issues. Try again.')).toBeVisible();

  await context.setOffline(false);
  await login(app, 'bob@north.example');
  await expect(startPage(app)).toBeVisible();
  await app.getByTestId('StartScenario3').click();
  // The event must be Bob's (8), with nothing left over from Ann's session.
  await expect.poll(() => owners(server)).toEqual([8]);
});

test('every failed sign-in says what to do, and the next one works', async ({app, server}) => {
  await openPasswordLogin(app);
  // The unknown address comes last, because the button to register is looked for right after the
  // loop.
  const failures: [email: string, password: string, text: string][] = [
    ['ann@north.example', 'wrong', 'Invalid Username/Password. Please try again.'],
    ['locked@north.example', PASSWORD, 'Account temporarily locked. Select Forgot Password to unlock'],
    ['nobody@north.example', PASSWORD, 'This email address has not yet been registered.'],
  ];
  // There is no reload between the tries, so the form has to recover from one refusal before it
  // takes the next.
  for (const [email, password, text] of failures) {
    await login(app, email, password);
    await expect(app.getByText(text)).toBeVisible();
  }
  await expect(button(app, 'Register')).toBeVisible();

  // With three pings lost the app gives up and blames the connection, not the password.
  await server.control('/faults', {path: '/ping', drop: true, times: 3});
  await login(app, 'ann@north.example');
  await expect(app.getByText('Login connectivity issues. Try again.')).toBeVisible();
  // The message has to go away by itself, so that it doesn't stand beside the next try.
  await expect(app.getByText('Login connectivity issues. Try again.')).toBeHidden();
  await login(app, 'ann@north.example');
  await expect(startPage(app)).toBeVisible();
});

test('a server that takes long lets the user press again', async ({app, server}) => {
  await app.clock.install();
  await openPasswordLogin(app);
  await server.control('/faults', {path: '/token', hold: true});
  await login(app, 'ann@north.example');
  await expect(app.getByText('LOADING...')).toBeVisible();
  // The answer is held, so the app must give up on its own within these 31 seconds, which pass on
  // its clock without real waiting.
  await app.clock.runFor(31_000);
  const failed = app.getByText('ERROR could not login. Please try again.');
  await expect(failed).toBeVisible();
  // The fields are still filled in, so pressing again is enough.
  await button(app, 'LOGIN').click();
  await expect(failed).toBeHidden();
  await server.control('/faults/release');
  // The app's clock is moved on for whatever still has to run after the late answer.
  await app.clock.runFor(10_000);
  await expect(startPage(app)).toBeVisible();
});

test('after the session has ended the same user signs in and is back at work', async ({app, server}) => {
  await signIn(app, 'ann@north.example');
  await expect(startPage(app)).toBeVisible();
  await server.control('/expire', {user_id: 7});
  await app.getByTestId('StartScenario3').click();
  // The notice is itself the way to the form, which knows the address; the password alone is
  // typed.
  await app.getByText('Session Expired. Click to Login Again.').click();
  await expect(app.getByPlaceholder('Email')).toHaveValue('ann@north.example');
  await expect(button(app, 'Code Blue')).toHaveCount(0); // one is already running
  await app.getByPlaceholder('Password').fill(PASSWORD);
  await button(app, 'LOGIN').click();
  // Signing in leads back into the running code and not to the start page.
  await expect(app.getByTestId('CBPathway')).toBeVisible();
  await expect.poll(() => owners(server)).toEqual([7]);
});

test('a code started beside a slow sign-in stays open, and belongs to whoever signed in', async ({
  app,
  server,
}) => {
  // Gives false for requests to other paths, and for this path the status, or "waits" while the
  // answer is held. A held sign-in first shows up as "waits" and later as 200.
  const answered = async (path: string) =>
    (await server.control('/requests')).map((one: any) => one.path === path && (one.status ?? 'waits'));

  await openPasswordLogin(app);
  await server.control('/faults', {path: '/token', hold: true});
  await login(app, 'cat@north.example'); // she has no PIN yet, and hasn't accepted the terms
  // The request must be at the server before the code starts. One that was not sent yet would be
  // given up, as the next test shows.
  await expect.poll(() => answered('/token')).toContain('waits');
  await button(app, 'RRT CODE').click();
  await expect(app.getByTestId('DiagnosticScreenCB')).toBeVisible();

  await server.control('/faults/release');
  await expect.poll(() => answered('/user')).toContain(200);
  await expect.poll(() => owners(server)).toEqual([9]);
  // Looked at once the server's answer about the user is in, because that is when the setting of a
  // PIN or the terms could have come up over the code.
  await expect(app.getByTestId('DiagnosticScreenCB')).toBeVisible();
});

test('a sign-in that was not sent yet is given up when a code starts', async ({app, server}) => {
  const requests = async () =>
    (await server.control('/requests')).map((one: any) => `${one.path} ${one.status}`);
  await openPasswordLogin(app);
  // The ping goes out before the password does, so holding it stops the sign-in at a point where
  // it can still be given up.
  await server.control('/faults', {path: '/ping', hold: true});
  await login(app, 'ann@north.example');
  await expect.poll(requests).toContain('/ping undefined');
  await button(app, 'RRT CODE').click();
  await server.control('/faults/release');
  // The ping has its answer now, and a sign-in that was still alive would go on from here.
  await expect.poll(requests).toContain('/ping 200');
  await expect(app.getByTestId('DiagnosticScreenCB')).toBeVisible();

  // if the first sign-in weren't given up, it would be sent before this one
  await app.getByTestId('PatientBox').click();
  await login(app, 'ann@north.example');
  await expect.poll(() => owners(server)).toEqual([7]);
  // Two sign-ins were begun, and one token was given out.
  expect((await requests()).filter((request: string) => request === '/token 200')).toHaveLength(1);
});

test('terms that come up late wait until the code is over', async ({app, server}) => {
  await server.control('/account', {email: 'ann@north.example', eula: true});
  await signIn(app, 'ann@north.example');
  await expect(startPage(app)).toBeVisible();
  // The terms count as accepted when Ann first signs in and as open after the reload, so the app
  // starts from what it stored and hears the news late.
  await server.control('/account', {email: 'ann@north.example', eula: false});
  // Up to nine requests are held, so the answer stays away even if the app asks several times.
  await server.control('/faults', {method: 'GET', path: '/user', hold: true, times: 9});
  await app.reload();
  await typePin(app, '1234');
  await app.getByTestId('StartScenario3').click();
  await expect(app.getByTestId('CBPathway')).toBeVisible();
  await server.control('/faults/release');
  await expect.poll(() => owners(server)).toEqual([7]); // sent after the server's answer about the user
  await expect(app.getByTestId('CBPathway')).toBeVisible();
});

test('five wrong PINs lock the app, for fingers too', async ({app}) => {
  await withSensor(app);
  await signIn(app, 'ann@north.example');
  await expect(startPage(app)).toBeVisible();
  // Evaluate hands over a single argument, so name and value travel as a pair. The app reads these
  // entries when it starts, which is why a reload follows.
  const store = (name: string, value: string) =>
    app.evaluate((entry) => localStorage.setItem(`morvane.${entry[0]}`, entry[1]!), [name, value]);

  await store('TOUCH_ID_ENABLED', 'true');
  await app.reload(); // a recognised finger opens the app at once
  await expect(startPage(app)).toBeVisible();

  await store('FAILED_PIN_ATTEMPTS', '5');
  await app.reload();
  await expect(app.getByText('Max Attempts Reached. Pin disabled.')).toBeVisible();
  // This is the right PIN. After five failures it must not open the app, and the button for a
  // finger is gone as well.
  await typePin(app, '1234');
  await expect(app.getByText('Max attempts reached. Pin disabled.')).toBeVisible();
  await expect(button(app, 'Use Touch ID®')).toHaveCount(0);

  await store('FAILED_PIN_ATTEMPTS', '0');
  // With the finger left on, the app would open at once after the reload and no PIN would be asked
  // for.
  await store('TOUCH_ID_ENABLED', 'false');
  await app.reload();
  await expect(app.getByText('Enter Pin for')).toBeVisible();
  for (const left of [4, 3, 2, 1]) {
    await typePin(app, '0000');
    // Stops before the plural, so that it fits "4 attempts" as well as "1 attempt".
    await expect(app.getByText(`Invalid Pin. ${left} attempt`)).toBeVisible();
  }
  await typePin(app, '0000');
  await expect(app.getByText('Max attempts reached. Pin disabled.')).toBeVisible();
  await button(app, 'LOGIN').click();
  // The password remains as the way in, and the address is already there.
  await expect(app.getByPlaceholder('Email')).toHaveValue('ann@north.example');
});

const PIN_LINK = 'use pin to login';

test('who leaves the PIN screen by mistake, or chooses a saved account, gets in', async ({app, server}) => {
  await openPasswordLogin(app);
  // Both become saved accounts, and Ann is the last to use the phone. Choosing Bob therefore has
  // to change the address in the form.
  for (const email of ['bob@north.example', 'ann@north.example']) {
    await login(app, email);
    await askToSignOut(app);
    await button(app, 'Sign Out').click();
  }
  await expect(button(app, PIN_LINK)).toHaveCount(0);
  await button(app, 'Select a saved account').click();
  await button(app, 'Bob Ray MD').click();
  await expect(app.getByPlaceholder('Email')).toHaveValue('bob@north.example');
  await login(app, 'ann@north.example');
  await expect(startPage(app)).toBeVisible();
  await app.reload();
  // Both buttons lead away from the PIN screen, and the link must bring Ann back from either.
  for (const way of ['Switch User', 'Forgot Pin']) {
    await button(app, way).click();
    await button(app, PIN_LINK).click();
  }
  await typePin(app, '1234');
  await expect(startPage(app)).toBeVisible();

  await server.control('/expire', {user_id: 7});
  await app.reload();
  await expect(button(app, 'LOGIN')).toBeVisible(); // the server refuses the stored sign-in
  // A PIN opens a sign-in that the phone has stored. The server no longer accepts this one, so the
  // link must not be offered.
  await expect(button(app, PIN_LINK)).toHaveCount(0);
});

test('after a code from before the sign-in, the PIN leads on and the next code can begin', async ({
  app,
  server,
}) => {
  await openPasswordLogin(app);
  await login(app, 'ann@north.example');
  await expect(startPage(app)).toBeVisible();
  // Puts Ann behind the PIN, so that the code below is started before anybody has signed in again.
  await app.reload();
  await button(app, 'RRT CODE').click();
  await button(app, 'Adult').click();
  await button(app, 'CPR in Progress').click();
  await app.getByTestId('PatientBox').click();
  await login(app, 'locked@north.example');
  // The match has to be exact: the form outside a code continues this sentence with advice on
  // Forgot Password, and a loose match would accept that text, too.
  await expect(app.getByText('Account temporarily locked.', {exact: true})).toBeVisible();
  // A code is running, so a second one must not be offered. The button comes back below, after the
  // first has ended.
  await expect(button(app, 'RRT CODE')).toHaveCount(0);
  await app.getByTestId('NavigationHeaderBack').click();
  await app.getByTestId('EndCode').click();
  await button(app, 'End').click();
  await button(app, 'Patient Deceased').click();
  await button(app, 'Confirm').click();
  await expect(app.getByText('Log in to continue')).toBeVisible();
  await expect(button(app, 'RRT CODE')).toBeVisible();
  await button(app, PIN_LINK).click();
  await typePin(app, '1234');
  await button(app, 'Resuscitation Staff Entry').click();
  await expect(app.getByText('Resuscitation Staff', {exact: true})).toBeVisible();
  // The code ended before Ann entered her PIN, and it is still saved as hers.
  await expect.poll(() => owners(server)).toEqual([7]);
});
