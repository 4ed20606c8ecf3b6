/*
 * Checks what an absence of fifteen minutes does to the app: a user with a PIN meets the PIN
 * prompt, one without a PIN meets the password form, and a half-typed password is cleared, while
 * reminders keep coming. The tests steer a fake clock instead of waiting. An absence is made in a
 * fixed order: hide the page, move the clock, show the page again, so that the time passes while
 * the page is hidden.
 */
import {PASSWORD} from '../server/accounts';

import {
  button,
  call,
  expect,
  login,
  openPasswordLogin,
  phone,
  run,
  showPage,
  START,
  startPage,
  test,
  typePin,
} from './app';

const MINUTE = 60_000;

test('fifteen minutes away lock the app, and no push message opens anything over the lock', async ({app}) => {
  await app.clock.install({time: START});
  await app.reload();
  await app.getByPlaceholder('Email').fill('ann@north.example');
  await app.getByPlaceholder('Password').fill(PASSWORD);
  await app.getByRole('button', {name: 'LOGIN'}).click();
  await expect(startPage(app)).toBeVisible();

  await showPage(app, false);
  // One second short of the limit, 14:59 away, must not lock, while the full 15:00 below must.
  // Together they pin the limit to the second.
  await app.clock.fastForward(15 * MINUTE - 1000);
  await showPage(app, true);
  await expect(startPage(app)).toBeVisible();

  await showPage(app, false);
  await app.clock.fastForward(15 * MINUTE);
  await showPage(app, true);
  const locked = app.getByText('Enter Pin for');
  await expect(locked).toBeVisible();

  for (const type of ['EVENT_ADD', 'EVENT_TAKEN', 'EVENT_CHANGE', 'EVENT_ALERT'])
    for (const opened of [false, true]) {
      // Four types, each with `opened` false and true, make eight messages, all delivered while
      // the lock is showing.
      const data = {type, patient_scenario_id: '1'};
      await call(app, 'deliverPush', {title: 'Resuscitation', body: 'Room 4', opened, data});
    }
  // Gives timers five seconds, so that a screen opened with a delay would be there before the
  // count of zero is checked.
  await app.clock.runFor(5000);
  await expect(locked).toBeVisible();
  await expect(app.getByText('Go to Event')).toHaveCount(0);
});

test('reminders outlast a reload, also behind the lock, and a sign-out', async ({browser, server}) => {
  await server.control('/reset');
  const ann = await server.signIn('ann@north.example');
  // The time in answer 51050 lies 20 minutes before `START`, so the marks at 30, 60 and 90 minutes
  // fall 10, 40 and 70 minutes after it. Those are the values given to `timeIs` below.
  const answers = {51050: {selectionText: new Date(START.getTime() - 20 * MINUTE).toISOString()}};
  const scenario = {typeId: 5, ownerId: ann.id, room: '12', answers, custom: {}, status: 'active'};
  await ann.send('POST', '/patient/scenario', {care_scenario_id: 5, scenario});
  const app = await phone(browser, server, 'ann@north.example');
  const reminder = (minutes: number) =>
    app.getByRole('alert').filter({hasText: `Heart Attack ${minutes} minute`});
  // The extra second puts the clock just past the mark. `pauseAt` only jumps forward, so the
  // minutes must rise from call to call, and the clock stands still until `resume`.
  const timeIs = (minutes: number) => app.clock.pauseAt(START.getTime() + minutes * MINUTE + 1000);
  await app.clock.resume();
  // Waits until the last reminder, 90, is stored; a reload before that could lose what the test is
  // about.
  await expect
    .poll(() => app.evaluate(() => localStorage.getItem('morvane.LOCAL_NOTICE_MAP')))
    .toContain('90');

  // Blocked before the reload, so the reminders that follow can't depend on a fresh list of events
  // from the server.
  await app.route('**/patient/scenario/query', (route) => route.abort());
  await app.reload();
  await typePin(app, '1234');
  await expect(startPage(app)).toBeVisible();
  await timeIs(10);
  await expect(reminder(30)).toBeVisible();

  await app.clock.resume();
  await showPage(app, false);
  await app.clock.fastForward(15 * MINUTE);
  await showPage(app, true);
  await expect(app.getByText('Enter Pin for')).toBeVisible();
  await timeIs(40);
  await expect(reminder(60)).toBeVisible();

  await app.clock.resume();
  await typePin(app, '1234');
  await expect(startPage(app)).toBeVisible();
  await run(app, 'logout');
  await expect(app.getByPlaceholder('Password')).toBeVisible();
  await timeIs(70);
  await expect(reminder(90)).toBeVisible();
});

test('a password that somebody has typed and left is gone after fifteen minutes', async ({app}) => {
  await app.clock.install({time: START});
  await openPasswordLogin(app);
  await app.getByPlaceholder('Password').fill(PASSWORD);
  for (const [minutes, left] of [
    [14, PASSWORD],
    [15, ''],
  ] as const) {
    // The field is not filled again between the rounds: the 14 minutes must leave the text, and
    // only the second absence, of 15, may empty it.
    await showPage(app, false);
    await app.clock.fastForward(minutes * MINUTE);
    await showPage(app, true);
    await expect(app.getByPlaceholder('Password')).toHaveValue(left);
  }
});

test('who has no PIN is asked for the password after fifteen minutes, and is back in the code with it', async ({
  app,
}) => {
  await app.clock.install({time: START});
  await openPasswordLogin(app);
  await button(app, 'RRT CODE').click();
  await expect(app.getByText('Is patient breathing?')).toBeVisible();
  await app.getByTestId('PatientBox').click();
  await login(app, 'cat@north.example'); // signs in for the patient, and sets no PIN during a code
  await expect(app.getByTestId('PatientInfo')).toBeVisible();
  await showPage(app, false);
  await app.clock.fastForward(15 * MINUTE);
  await showPage(app, true);
  // The address is kept and only the password has to be typed again.
  await expect(app.getByPlaceholder('Email')).toHaveValue('cat@north.example');
  await app.getByPlaceholder('Password').fill(PASSWORD);
  await button(app, 'LOGIN').click();
  await expect(button(app, 'Resume Resuscitation')).toBeVisible(); // before a PIN is asked for
});
