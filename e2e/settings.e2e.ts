/*
 * Drives the settings pages of the app in a browser, signed in as Ann, and compares what the
 * screen says with what the test server received. The tests reach their page through openSetting,
 * which walks from the Settings tab through two levels of the menu. Where an answer has to fail or
 * come late, a fault is set through server.control just before the press that it should hit. The
 * requests and mails that the server kept are then read back, because the screen alone can't show
 * what was sent.
 */
import type {Page} from '@playwright/test';

import {PASSWORD} from '../server/accounts';
import {button, expect, menuRow, run, signIn, test} from './app';

/** Opens a setting, starting at the first page of the menu. */
async function openSetting(app: Page, group: string, name: string): Promise<void> {
  await app.getByRole('tab', {name: 'Settings'}).click();
  await menuRow(app, group).click();
  await menuRow(app, name).click();
}

test('a password is changed; each refusal says why', async ({app, server}) => {
  await signIn(app, 'ann@north.example');
  await openSetting(app, 'Login & Security', 'Update Password');
  await expect(app.getByPlaceholder('Enter Current Password')).toBeFocused();
  await expect(button(app, 'Update Password')).toBeDisabled();

  // Fill replaces what is in a field, so the same form can be used again after a refusal. Leaving
  // out the third value repeats the new password correctly.
  const change = async (current: string, chosen: string, again = chosen) => {
    await app.getByPlaceholder('Enter Current Password').fill(current);
    await app.getByPlaceholder('Enter New Password').fill(chosen);
    await app.getByPlaceholder('Confirm New Password').fill(again);
    await button(app, 'Update Password').click();
  };
  // The rows also fix which refusal wins. The first breaks three rules at once (wrong current
  // password, 5 characters, no match) and must report the mismatch; the second has 7 characters
  // and a wrong current password, and must report the length.
  const refusals = [
    ['x', 'short', 'other', 'ERROR New passwords do not match.'],
    ['x', 'seven77', 'seven77', 'ERROR New password must be at least 8 characters.'],
    ['x', 'Another99', 'Another99', 'ERROR Current password is not correct. Please try again.'],
    [PASSWORD, 'onlyletters', 'onlyletters', 'ERROR Password is not complex enough.'],
  ] as const;
  for (const [current, chosen, again, reason] of refusals) {
    await change(current, chosen, again);
    await expect(app.getByRole('alert')).toHaveText(reason);
  }
  // The fault is used up by one request: the same values are refused here and accepted in the next
  // try, so the refusal can't come from the values.
  await server.control('/faults', {path: '/user/password', status: 403});
  await change(PASSWORD, 'Another99');
  await expect(app.getByRole('alert')).toHaveText('ERROR Could not update password.');

  await change(PASSWORD, 'Another99');
  await expect(app.getByRole('alert')).toHaveText('Password has been updated successfully.');
  await expect(app.getByPlaceholder('Enter Current Password')).toHaveValue('');
  await button(app, 'CANCEL').click();
  await expect(menuRow(app, 'Update PIN')).toBeVisible(); // the page of the menu from which it was opened
});

test('an answer that comes late leaves the profile form as it is, and nobody is taken back to it', async ({
  app,
  server,
}) => {
  await signIn(app, 'ann@north.example');
  await openSetting(app, 'Account', 'Profile');
  // Returns while the server still holds the answer. The fault has to be set before the press, or
  // the answer could arrive at once.
  const save = async (firstName: string) => {
    await button(app, 'Edit Profile').click();
    await expect(button(app, 'Save Changes')).toBeDisabled();
    await app.getByPlaceholder('First Name').fill(firstName);
    await expect(app.getByText('First Name *')).toBeVisible();
    await server.control('/faults', {path: '/user', method: 'PUT', hold: true});
    await button(app, 'Save Changes').click();
  };
  // Counts over the whole test, which is why the expected numbers below go on from 2 to 3 and 4.
  const saved = async () =>
    (await server.control('/requests')).filter((one: any) => one.method === 'PUT' && one.status === 200)
      .length;
  const answersCome = async (saves: number) => {
    await server.control('/faults/release');
    await expect.poll(saved).toBe(saves);
  };

  await save('Anna');
  // A second press while the first answer is held sends the change again, so two saves are
  // answered after the release.
  await button(app, 'Save Changes').click();
  await answersCome(2);
  await expect(button(app, 'Edit Profile')).toBeVisible();
  await expect(app.getByText('Anna', {exact: true})).toBeVisible();

  await save('Anne');
  // Cancelling doesn't withdraw the request. The old name shows until the held answer brings the
  // new one, and that answer must not open the form again.
  await button(app, 'CANCEL').click();
  await expect(app.getByText('Anna', {exact: true})).toBeVisible();
  await answersCome(3);
  await expect(app.getByText('Anne', {exact: true})).toBeVisible(); // the server has it now
  await expect(button(app, 'Edit Profile')).toBeVisible();

  await save('Annie');
  await app.getByRole('tab', {name: 'Events'}).click();
  await answersCome(4);
  await expect(app.getByRole('tab', {name: 'Events'})).toHaveAttribute('aria-selected', 'true');
  await openSetting(app, 'Account', 'Profile');
  await expect(app.getByText('Annie', {exact: true})).toBeVisible();
});

test('who has not confirmed the address gets the link again, on the events home and in the profile', async ({
  app,
  server,
}) => {
  await server.control('/account', {email: 'ann@north.example', verified: false});
  await signIn(app, 'ann@north.example');
  await expect(app.getByRole('tab', {name: 'Events'})).toBeVisible();
  await run(app, 'setNotifyUnverifiedEntityUser', true);
  await app.getByRole('tab', {name: 'Events'}).click();
  await button(app, 'Resend Verification Link').click();
  await expect(app.getByText('Verification email sent')).toBeVisible();
  await button(app, 'OK').click();

  await openSetting(app, 'Account', 'Profile');
  await button(app, 'Resend Verification Link').click();
  await expect(app.getByRole('alert')).toHaveText('Verification email sent');
  // Both places show the same words, so the two mails are the proof that each press reached the
  // server.
  expect(await server.control('/mails')).toHaveLength(2);
});

test('a problem report brings the log and the events, and no secret', async ({app, server}) => {
  // Modules of the bundle are reached by number through the global __r, so the numbers are tried
  // from 0 until one exports a Logger. Logging is on before the sign-in, so that the search for
  // the password below covers a log that was written during it.
  await app.evaluate(() => {
    const load = (globalThis as any).__r;
    for (let id = 0; ; id++) if (load(id)?.Logger) return load(id).Logger.setLoggingEnabled(true);
  });
  await signIn(app, 'ann@north.example');
  await openSetting(app, 'Help Center', 'Report a Problem');
  // Written straight into the storage under the app's prefix; the report must carry the entry
  // without that prefix.
  await app.evaluate(() => localStorage.setItem('morvane.DEVICE_LOG_ENTRY___7', '{"patient":null}'));
  await app.getByRole('checkbox', {name: 'Enable Logging'}).click();
  await app.getByRole('checkbox', {name: 'Attach Device Log'}).click();
  await app.getByPlaceholder('Type Your Feedback Here').fill('The beat is too quiet.');
  // The refused try has a second use: it leaves an error in the log, which the report of the next
  // try must contain.
  await server.control('/faults', {path: '/user/feedback', status: 400});
  await button(app, 'Send feedback').click();
  await expect(app.getByText('Something went wrong. Please try again!')).toBeVisible();

  await button(app, 'Try Again').click();
  await app.getByPlaceholder('Type Your Feedback Here').fill('The beat is too quiet.');
  await button(app, 'Send feedback').click();
  await expect(app.getByText('Your feedback has been sent!')).toBeVisible();
  const [{content}] = await server.control('/mails');
  // The s flag lets the dot cross line breaks, as the log may have many lines before the error.
  expect(content).toMatch(
    /^The beat is too quiet\.<br>\r\n<br>\r\nLogs<br>\r\n<br>\r\n\[.*Could not send feedback email/s,
  );
  expect(content).toMatch(/<br>\r\n\|{5}DEVICE_LOG_ENTRY___7\|{5}\{"patient":null\}$/);
  expect(content).not.toContain(PASSWORD);
  const token = await app.evaluate(() => {
    const load = (globalThis as any).__r;
    for (let id = 0; ; id++) if (load(id)?.RequestQueue) return load(id).RequestQueue.getToken();
  });
  // Without a real token the next check would prove nothing.
  expect(token).toBeTruthy();
  expect(content).not.toContain(token);
});

test('the help page opens inside the app', async ({app}) => {
  // The help site is answered by the test itself. The route must stand before the page is opened,
  // since it catches later requests.
  await app.route('https://help.morvane.example/**', (route) =>
    route.fulfill({contentType: 'text/html', body: '<h1>How can we help?</h1>'}),
  );
  await signIn(app, 'ann@north.example');
  await openSetting(app, 'Help Center', "FAQ's");
  await expect(app.frameLocator('iframe').getByText('How can we help?')).toBeVisible();
  await app.getByTestId('HeaderBarBack').click();
  await expect(menuRow(app, 'Report a Problem')).toBeVisible();
});
