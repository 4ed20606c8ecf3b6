/*
 * Follows heart attacks from the home screen: opening, archiving, deleting, working without a
 * network and being taken over by a colleague. heartAttack puts an event straight on the server,
 * and the app under test then signs in and finds it as a card. A colleague's action is a request
 * to the server followed by a call of handleNotification, which plays the push message. Going home
 * and opening an event both wait for the new screen, so that the next step doesn't meet the old
 * one.
 */
import type {Page} from '@playwright/test';

import type {TestServer} from '../server/testing';

import {button, call, expect, run, signIn, startPage, test} from './app';

const card = (app: Page, text: string) => app.getByTestId('EventCard').filter({hasText: text});

/** Makes a heart attack that Ann has started on another phone, half an hour ago. */
async function heartAttack(server: TestServer, initials: string): Promise<number> {
  // The clock of the app isn't set in these tests, so the time is taken from now. The card should
  // read 31 minutes, and less than one minute may pass until it is read.
  const arrival = new Date(Date.now() - 31 * 60_000).toISOString();
  const patient = {initials, room: '12', facility: 'North Main Campus'};
  // The same arrival is entered twice, as an answer and as the outcome of the first step.
  const answers = {51050: {id: 51050, selectionText: arrival}, stepOneOutcome: {id: 50, time: arrival}};
  const scenario = {...patient, typeId: 5, version: 1, answers, custom: {}, steps: []};
  const ann = await server.signIn('ann@north.example');
  const {data} = await ann.send('POST', '/patient/scenario', {...patient, care_scenario_id: 5, scenario});
  return data.patient_scenario_id;
}

/** Opens an event from its card, and waits until its first screen replaces the loading screen. */
async function openEvent(app: Page): Promise<void> {
  await card(app, 'PT: JD').click();
  await expect(app.getByTestId('EventCard')).toHaveCount(0);
  await expect(app.getByText('Loading...')).toHaveCount(0);
}

/**
 * Leaves by the home button or the Events tab, whichever is there. Both may be, and a click on two
 * matches would be an error, hence first().
 */
async function goHome(app: Page): Promise<void> {
  await app
    .getByTestId('HomeButton')
    .or(app.getByRole('tab', {name: 'Events'}))
    .first()
    .click();
  await expect(app.getByRole('radio', {name: 'ACTIVE', exact: true})).toBeVisible();
}

test('an event is opened from the home, archived by a push message, taken up again and deleted', async ({
  app,
  server,
}) => {
  const event = await heartAttack(server, 'JD');
  await signIn(app, 'ann@north.example');
  await expect(startPage(app)).toBeVisible();
  await goHome(app);
  await expect(app.getByText('Action that needs attention immediately')).toBeVisible();
  const clock = card(app, 'PT: JD').getByTestId('CardClock');
  const before = await clock.textContent();
  expect(before).toMatch(/^31m:\d\ds$/);
  // The expectation is tried again until the text changes, which shows that the clock on the card
  // is running.
  await expect(clock).not.toHaveText(before!);
  await openEvent(app);

  const ann = await server.signIn('ann@north.example');
  // The status changes on the server first. The message carries just its type and the id as text,
  // so it can't tell the app more than which event to archive.
  await ann.send('PUT', '/patient/scenario/status', {patient_scenario_id: event, status: 'complete'});
  await run(app, 'handleNotification', {data: {type: 'EVENT_ARCHIVE', patient_scenario_id: String(event)}});
  await expect(app.getByText('Event Archived')).toBeVisible();
  await button(app, 'OK').click();
  await goHome(app);
  await expect(app.getByText('No Active Events')).toBeVisible();
  await app.getByRole('radio', {name: 'ARCHIVED'}).click();
  await openEvent(app);

  await button(app, 'Reactivate Event').click();
  await button(app, 'Yes').click();
  // The button belongs to an archived event. Its absence shows that the event is active again
  // before the test looks for it under ACTIVE.
  await expect(button(app, 'Reactivate Event')).toHaveCount(0);
  await goHome(app);
  await app.getByRole('radio', {name: 'ACTIVE', exact: true}).click();
  await openEvent(app);
  await call(app, 'navigate', 'DocumentView');
  await button(app, 'Entered In Error / Training').click();
  await button(app, 'OK').click();
  await expect(app.getByText('No Active Events')).toBeVisible();
  // Deleting is a status as well: the event is still in the server's list.
  await expect.poll(() => server.control('/events')).toMatchObject([{status: 'deleted'}]);
});

test('without a network the home says so, and still opens what the phone keeps', async ({
  app,
  server,
  context,
}) => {
  await heartAttack(server, 'JD');
  await signIn(app, 'ann@north.example');
  await expect(startPage(app)).toBeVisible();
  await goHome(app);
  await expect(card(app, 'PT: JD')).toBeVisible();
  // The phone can keep only what it has received, so the requests have to be finished before the
  // network goes.
  await app.waitForLoadState('networkidle');
  await context.setOffline(true);
  await expect(app.getByText('Offline Mode: Data not synced')).toBeVisible();
  await openEvent(app);
  await expect(app.getByTestId('HomeButton').locator('img')).toBeAttached(); // the first time that it shows
  // Going home and opening have to work without any answer from the server, as the network stays
  // off until the end.
  await goHome(app);
  await expect(card(app, 'PT: JD')).toBeVisible();
});

test('who has gone home from an event stays there when a colleague takes it over', async ({app, server}) => {
  const event = await heartAttack(server, 'JD');
  await signIn(app, 'ann@north.example');
  await expect(startPage(app)).toBeVisible();
  await goHome(app);
  await openEvent(app);
  // The app has had the event open before the message comes, which is the case in which it could
  // wrongly lead back into it.
  await goHome(app);
  const bob = await server.signIn('bob@north.example');
  await bob.send('POST', '/patient/scenario/take', {patient_scenario_id: event});
  const body = 'Bob Ray MD has taken ownership of a Heart Attack patient. Select to open event.';
  const data = {type: 'EVENT_TAKEN', patient_scenario_id: String(event)};
  await run(app, 'handleNotification', {title: 'Event Transferred', body, data});
  await button(app, 'Dismiss').click();
  // The card shows both things at once: the app is still on the home screen, and the new owner has
  // arrived there.
  await expect(card(app, 'PT: JD')).toContainText('Owner: Bob Ray MD');
});
