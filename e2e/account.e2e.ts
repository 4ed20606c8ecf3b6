/*
 * Drives the account screens in the browser against the local test server: changing a PIN,
 * registering, forgetting users and setting a new password. The tests go through the helpers of
 * `app.ts` and steer the server with `server.control`, where `/faults` makes a path fail or holds
 * its answer, and `/mails` and `/requests` tell what it has done. A fault has to be set just
 * before the action that should meet it, since the steps leading there send requests too. What the
 * phone remembers lies in `localStorage`, and a reload makes the app read it again.
 */
import type {Page} from '@playwright/test';

import {
  acceptTerms,
  button,
  call,
  expect,
  login,
  menuRow,
  openPasswordLogin,
  setPin,
  signIn,
  startPage,
  test,
  typePin,
} from './app';

/**
 * Signs in with the password and walks through the settings menu to the PIN page. The page takes
 * eight digits without a button between them: four for the new PIN and four to repeat it.
 */
async function openPinChange(app: Page): Promise<void> {
  await signIn(app, 'ann@north.example');
  await expect(startPage(app)).toBeVisible();
  await app.getByRole('tab', {name: 'Settings'}).click();
  await menuRow(app, 'Login & Security').click();
  await menuRow(app, 'Update PIN').click();
}

test('a PIN is changed; each refusal is told, and the old one stays in force until then', async ({
  app,
  server,
}) => {
  // 05780579 reads as 0578 and then 0579, so the two halves differ. 00000000 does match itself and
  // is refused for what it is. After a refusal the entry is empty again, so the next eight digits
  // start from the first place.
  await openPinChange(app);
  await typePin(app, '05780579');
  await expect(app.getByText('ERROR PINs do not match.')).toBeVisible();
  await typePin(app, '00000000');
  await expect(app.getByText('0000 can’t be a PIN.')).toBeVisible();
  await expect(app.getByLabel('Pin, 0 of 4 digits')).toBeVisible();

  // No step clears the faults, yet the last attempt below has to succeed: a fault must be used up
  // by the request that it answers.
  await server.control('/faults', {path: '/user/pin', status: 500});
  await typePin(app, '05780578');
  await expect(app.getByText('ERROR Could not update PIN.')).toBeVisible();

  await server.control('/faults', {path: '/user/pin', status: 401, body: 'no such token'});
  await typePin(app, '05780578');
  await expect(app.getByText('Session Expired. Click to Login Again.')).toBeVisible();
  await expect(app.getByText('Session expired. Your PIN has not changed.')).toBeVisible();

  // Offline, another PIN is tried, 0579. If it were kept by mistake, 0578 would not open the app
  // at the end.
  await app.context().setOffline(true);
  await typePin(app, '05790579');
  await expect(app.getByText('Not sent. Your PIN has not changed.')).toBeVisible();
  await app.context().setOffline(false);
  // The next attempt has to wait until the app knows that it is online again, or it could end as
  // not sent too.
  await expect(app.getByText('Offline Mode: Data not synced')).toBeHidden();

  await typePin(app, '05780578');
  await expect(app.getByText('PIN has been updated successfully.')).toBeVisible();
  await expect(button(app, 'SIGN OUT')).toBeVisible();
  // The reload locks the app, which shows which PIN is in force. The former one, 1234, now costs
  // an attempt, and 0578 opens the start page with its leading zero intact.
  await app.reload();
  await typePin(app, '1234');
  await expect(app.getByText('Invalid Pin. 4 attempts left')).toBeVisible();
  await typePin(app, '0578');
  await expect(startPage(app)).toBeVisible();
});

test('a PIN that is accepted late takes nobody out of a code', async ({app, server}) => {
  await openPinChange(app);
  // The held answer leaves the app at UPDATING... while the user closes the page and starts a
  // code. The release then lets the success arrive in the middle of that code.
  await server.control('/faults', {path: '/user/pin', hold: true});
  await typePin(app, '05780578');
  await expect(app.getByText('UPDATING...')).toBeVisible();
  await button(app, 'Close').click();
  await app.getByRole('tab', {name: 'Create Event'}).click();
  await app.getByTestId('StartScenario3').click();
  await server.control('/faults/release');
  const answered = async () =>
    (await server.control('/requests')).some((one: any) => one.path === '/user/pin' && one.status === 200);
  // The page should show nothing of the answer, so the server is asked whether it was given.
  // Without this and the wait below, the last check would pass before the answer could do any
  // harm.
  await expect.poll(answered).toBe(true);
  await app.waitForTimeout(1500); // longer than the message about a success is shown
  await expect(app.getByTestId('CBPathway')).toBeVisible();
});

/**
 * Fills fields by their placeholder, replacing what they held, so a caller can correct a single
 * field. The match must be exact: otherwise "Password" would also find "Confirm Password", and
 * Playwright refuses to fill when two fields match.
 */
async function fillIn(app: Page, fields: Record<string, string>): Promise<void> {
  for (const [name, text] of Object.entries(fields)) {
    await app.getByPlaceholder(name, {exact: true}).fill(text);
  }
}

/** Opens the registration by signing in with an unknown address, and fills in the form. */
async function openRegistration(app: Page, email: string): Promise<void> {
  await openPasswordLogin(app);
  await login(app, email);
  await button(app, 'Register').click();
  // Nothing is typed before SUBMIT: the address comes along from the failed sign-in, and the next
  // line checks that it reached the form.
  await button(app, 'SUBMIT').click();
  await expect(app.getByPlaceholder('Email')).toHaveValue(email);
  await fillIn(app, {'First Name': 'Nina', 'Last Name': 'Ode'});
  await app.getByPlaceholder('Last Name').press('Enter');
  // Choosing the title moves the focus on to the organization, which the next line checks.
  await button(app, 'RN').click();
  await expect(app.getByPlaceholder('Organization')).toBeFocused();
  await fillIn(app, {Organization: 'North', Password: 'Secret99', 'Confirm Password': 'Secret99'});
}

test('a new person registers, hears of the confirmation, and signs in with a PIN from then on', async ({
  app,
  server,
}) => {
  await openRegistration(app, 'nina@north.example');
  // Secret98 differs from Secret99 in its last digit. Then secretsecret matches its repetition,
  // but has neither a capital nor a digit. The third try is sent with Enter instead of the button.
  await fillIn(app, {'Confirm Password': 'Secret98'});
  await button(app, 'REGISTER').click();
  await expect(app.getByText('ERROR Passwords do not match')).toBeVisible();
  await fillIn(app, {Password: 'secretsecret', 'Confirm Password': 'secretsecret'});
  await button(app, 'REGISTER').click();
  await expect(app.getByText('ERROR Password is not complex enough.')).toBeVisible();
  await fillIn(app, {Password: 'Secret99', 'Confirm Password': 'Secret99'});
  await app.getByPlaceholder('Confirm Password').press('Enter');

  await expect(app.getByText('Verification Incomplete')).toBeVisible();
  const mails = async () => (await server.control('/mails')).map((mail: any) => `${mail.to} ${mail.subject}`);
  // Exactly one mail: the two refused tries must not have sent any.
  expect(await mails()).toEqual(['nina@north.example Verify Account']);
  await button(app, 'Continue').click();
  await setPin(app, '2468');
  // This returns after the server has answered about the terms. A reload before that could bring
  // the question back in place of the start page.
  await acceptTerms(app);
  await expect(startPage(app)).toBeVisible();
  await app.reload();
  await expect(app.getByText('Enter Pin for nina@north.example')).toBeVisible();
  await typePin(app, '2468');
  await expect(startPage(app)).toBeVisible();
});

test('a new person whose first sign-in fails signs in by hand', async ({app, server}) => {
  await openRegistration(app, 'nina@north.example');
  // The fault comes after the form is open, because `openRegistration` makes a sign-in attempt of
  // its own that could use it up. Registering succeeds, and the sign-in behind Continue fails and
  // leads to the login page with the address filled in.
  await server.control('/faults', {path: '/token', status: 500});
  await button(app, 'REGISTER').click();
  await button(app, 'Continue').click();
  await expect(app.getByPlaceholder('Email')).toHaveValue('nina@north.example');
  await login(app, 'nina@north.example');
  await expect(app.getByText('Set up Personal Identification Number (PIN)')).toBeVisible();
});

test('a registration that is answered after its form was left changes nothing', async ({app, server}) => {
  await openRegistration(app, 'nina@north.example');
  await server.control('/faults', {path: '/reg/user', hold: true});
  await button(app, 'REGISTER').click();
  await app.getByTestId('HeaderBarBack').click();
  const registered = async () => (await server.control('/mails')).length;
  // The mail proves that the server has handled the registration while its answer is still held.
  // Releasing earlier could let the answer come before the case is set up.
  await expect.poll(registered).toBe(1);
  await server.control('/faults/release');
  await app.waitForTimeout(500);
  await expect(button(app, 'SUBMIT')).toBeVisible();
  // `openPasswordLogin` stored ann's address. Nina's would stand here if the late answer had still
  // signed her in or been remembered.
  expect(await app.evaluate(() => localStorage.getItem('morvane.LAST_LOGIN'))).toBe('ann@north.example');
});

test('addresses that can’t register are told why', async ({app, server}) => {
  await openPasswordLogin(app);
  await login(app, 'nobody@nowhere.example');
  await button(app, 'Register').click();
  // The two equal messages have a different one between them. Side by side, the second could be
  // taken for seen while the first was still on the screen.
  const answers = [
    ['nobody@nowhere.example', 'Not a valid work email.'],
    ['ann@north.example', 'Email is already registered.'],
    ['ann@freemail.example', 'Not a valid work email.'],
  ] as const;
  for (const [email, text] of answers) {
    await app.getByPlaceholder('name@hospital.example').fill(email);
    await button(app, 'SUBMIT').click();
    await expect(app.getByText(text)).toBeVisible();
  }
  await server.control('/faults', {path: '/user/check/email', status: 500});
  await button(app, 'SUBMIT').click();
  await expect(app.getByText('ERROR Could not register email')).toBeVisible();
  await button(app, 'I already have an account').click();
  await expect(button(app, 'LOGIN')).toBeVisible();
});

test('the phone forgets who has signed in on it', async ({app}) => {
  await openPasswordLogin(app);
  // Saved users come in two shapes: an object, shown as "Ann RN", and a bare address, shown as it
  // is. The app has to list both.
  const saved = [
    {email: 'ann@north.example', firstName: 'Ann', title: 'RN'},
    'bob@north.example',
    'cat@north.example',
  ];
  await app.evaluate(
    (list) => localStorage.setItem('morvane.USER_QUICK_LOGINS', list),
    JSON.stringify(saved),
  );
  await app.reload();
  await button(app, 'Manage Users').click();
  await expect(button(app, 'Remove Users')).toBeDisabled();
  for (const name of ['Ann RN', 'bob@north.example', 'cat@north.example']) {
    await app.getByRole('checkbox', {name}).click();
  }
  await button(app, 'Remove Users').click();
  await expect(app.getByText('Are you sure you want to forget these users?')).toBeVisible();
  // The question repeats the chosen users above the page, so bob's checkbox exists twice and the
  // last one belongs to the question. Unticking it there leaves ann and cat to be removed.
  await app.getByRole('checkbox', {name: 'bob@north.example'}).last().click(); // changes their mind
  // Names match by case here, so this is the button of the question and not "Remove Users" on the
  // page behind it.
  await button(app, 'REMOVE USERS').click();
  await expect(app.getByRole('checkbox')).toHaveCount(1);
  await app.getByTestId('ModuleHeaderBack').click();
  // Ann signed in last but is forgotten, so the field offers bob, the one user left.
  await expect(app.getByPlaceholder('Email')).toHaveValue('bob@north.example');
  await expect(button(app, 'Manage Users')).toHaveCount(0);
});

test('a password can be set anew without the old one', async ({app, server}) => {
  await signIn(app, 'ann@north.example');
  await expect(startPage(app)).toBeVisible();
  await call(app, 'navigate', 'SetPassword');
  // The first pair is both too short and unequal, and the mismatch is what gets told. short12 has
  // seven characters, one too few; toosimple has nine and fails on complexity.
  const refusals = [
    ['short', 'other', 'ERROR: Passwords do not match.'],
    ['short12', 'short12', 'ERROR: Password must be at least 8 characters long.'],
    ['toosimple', 'toosimple', 'ERROR Password is not complex enough. Please try again.'],
  ] as const;
  for (const [password, again, text] of refusals) {
    await fillIn(app, {Password: password, 'Re-enter Password': again});
    await button(app, 'Set Password').click();
    await expect(app.getByText(text)).toBeVisible();
  }
  await server.control('/faults', {path: '/user/set/password', status: 401, body: 'no such token'});
  await fillIn(app, {Password: 'Another77', 'Re-enter Password': 'Another77'});
  await button(app, 'Set Password').click();
  await expect(app.getByText('Session Expired. Click to Login Again.')).toBeVisible();

  // The fields still hold Another77, so Enter sends it once more without the fault. The login
  // below with that password shows that the server has taken it.
  await app.getByPlaceholder('Re-enter Password').press('Enter');
  await app.getByTestId('ModuleHeaderBack').click();
  await login(app, 'ann@north.example', 'Another77');
  await expect(startPage(app)).toBeVisible();
});
