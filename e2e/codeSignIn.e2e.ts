/** Signing in before, during and after a code. The code never waits for it. */
import type {Page} from '@playwright/test';

import {PASSWORD} from '../server/accounts';

import {button, expect, openPasswordLogin, START, test} from './app';
import {clock, joinCompressions, option, passes, startCode} from './code';

/**
 * Fills in the password alone: the email is either still there from the expired session or was
 * typed by the caller. The two seconds let the app's timers run after the press.
 */
const signInAgain = async (app: Page) => {
  await app.getByPlaceholder('Password').fill(PASSWORD);
  await button(app, 'LOGIN').click();
  await passes(app, 2);
};

/**
 * Gives the time so many seconds after START in the form that the event uses, without
 * milliseconds. The replacement matches .000 alone, so the seconds have to be whole.
 */
const at = (second: number) => new Date(START.getTime() + second * 1000).toISOString().replace('.000', '');

test('a death recorded in an expired session keeps its time, and the staff follows the sign-in', async ({
  app,
  server,
  sentEvent,
}) => {
  await joinCompressions(app);
  await passes(app, 10);
  // The session ends after the compressions have begun, so the end at 10 and the death at 15 are
  // both recorded without a valid one.
  await server.control('/expire', {user_id: 7});
  await app.getByTestId('EndCode').click();
  await button(app, 'End').click();
  await passes(app, 5);
  await button(app, 'Patient Deceased').click(); // 15
  await button(app, 'Confirm').click();
  await expect(app.getByTestId('TokenExpiredLogin')).toBeVisible();
  // Two minutes lie between the death and the sign-in. The history must still say 10 + 5 = 15
  // seconds, not the time at which the event could at last be sent.
  await passes(app, 120);
  await signInAgain(app);
  await expect(app.getByText('Resuscitation Staff')).toBeVisible();
  await expect.poll(sentEvent).toMatchObject({
    answers: {
      103: {
        history: [
          {answer: 'start', time: at(0)},
          {answer: 'end', time: at(10)},
        ],
      },
      500: {answer: 1, history: [{answer: 1, time: at(15)}]},
    },
  });
});

test('a code started in an expired session asks for whom, and needs no sign-in for its care', async ({
  app,
  server,
}) => {
  await startCode(app);
  await server.control('/expire', {user_id: 7});
  await app.getByTestId('HeaderBarBack').click();
  await passes(app, 3);
  await app.getByText('Session Expired. Click to Login Again.').click();
  await button(app, 'Code Blue').click();
  await button(app, 'Pediatric (Weight-Based)').click();
  await button(app, 'CPR in Progress').click();
  await passes(app, 5);
  // The clock counts from CPR in Progress. The expired session has neither held up the start nor
  // taken seconds from it.
  await expect(clock(app)).toHaveText('0m:05s');
  await app.getByTestId('EndCode').click();
  await button(app, 'End').click();
  await button(app, 'Patient Resuscitated').click(); // the care starts at once, even if the session has expired
  await expect(button(app, 'Lost Pulse')).toBeVisible();
});

test('a code from before the sign-in keeps its beat while somebody signs in for the patient', async ({
  app,
  sentEvent,
}) => {
  // Starting a minute early leaves time to open the app and reach the first question while the
  // clock runs. pauseAt can only go forward, so those steps have to be over before START.
  await app.clock.install({time: new Date(START.getTime() - 60_000)});
  await openPasswordLogin(app);
  await button(app, 'RRT CODE').click();
  await expect(app.getByText('Is patient breathing?')).toBeVisible();
  await app.clock.pauseAt(START);
  // The clock stands still at START now, which makes this press second 0 of the cycle.
  await button(app, 'CPR in Progress').click();
  await passes(app, 20);
  await app.getByTestId('PatientBox').click();
  await expect(app.getByText('Log in to continue')).toBeVisible();
  await passes(app, 10);
  // The cycle counts down from two minutes: the 20 seconds before the login screen and the 10 on
  // it leave 1m:30s.
  await expect(app.getByText('1m:30s')).toBeVisible();
  await app.getByPlaceholder('Email').fill('ann@north.example');
  await signInAgain(app);
  await expect(app.getByTestId('PatientInfo')).toBeVisible();
  await app.getByTestId('HeaderBarBack').click();
  await expect(option(app, 200, 'time')).toBeVisible();
  // The event is sent only after the sign-in, more than 30 seconds into the cycle, yet its start
  // must still be second 0.
  await expect.poll(sentEvent).toMatchObject({answers: {200: {history: [{startTime: at(0)}]}}});
});

test('the staff of a code that is over is entered from its document', async ({app, sentEvent}) => {
  await joinCompressions(app);
  await app.getByTestId('EndCode').click();
  await button(app, 'End').click();
  await button(app, 'Patient Deceased').click();
  await button(app, 'Confirm').click();
  // The staff is passed over here, so that its entry is still open when the document offers it
  // below.
  await button(app, 'Skip').click();
  await app.getByTestId('manualTab').click();
  await app.getByTestId('lastName').fill('Marsh');
  await button(app, 'Save').click();
  await passes(app, 1);
  await button(app, 'Skip').click();
  await button(app, 'Resuscitation Staff Entry').click();
  await option(app, 501, 0).fill('Ann Archer');
  await button(app, 'Save').click();
  await expect(button(app, 'Resuscitation Staff Entry, done')).toBeVisible();
  // One name was filled in, but the answer keeps all seven places, with empty texts for the rest.
  // toMatchObject also compares the length of an array, so a shorter list would fail.
  await expect
    .poll(sentEvent)
    .toMatchObject({answers: {501: {answer: ['Ann Archer', '', '', '', '', '', '']}}});
});
