import {PASSWORD} from '../server/accounts';

import {button, call, expect, login, openPasswordLogin, showPage, START, startPage, test} from './app';

const MINUTE = 60_000;

test('fifteen minutes away lock the app, and no push message opens anything over the lock', async ({app}) => {
  await app.clock.install({time: START});
  await app.reload();
  await app.getByPlaceholder('Email').fill('ann@north.example');
  await app.getByPlaceholder('Password').fill(PASSWORD);
  await app.getByRole('button', {name: 'LOGIN'}).click();
  await expect(startPage(app)).toBeVisible();

  await showPage(app, false);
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
      const data = {type, patient_scenario_id: '1'};
      await call(app, 'deliverPush', {title: 'Resuscitation', body: 'Room 4', opened, data});
    }
  await app.clock.runFor(5000);
  await expect(locked).toBeVisible();
  await expect(app.getByText('Go to Event')).toHaveCount(0);
});

test('who has no PIN is asked for the password after fifteen minutes, and is back with it', async ({app}) => {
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
  await expect(app.getByPlaceholder('Email')).toHaveValue('cat@north.example');
  await app.getByPlaceholder('Password').fill(PASSWORD);
  await button(app, 'LOGIN').click();
  await expect(app.getByText('Set up Personal Identification Number (PIN)')).toBeVisible();
});
