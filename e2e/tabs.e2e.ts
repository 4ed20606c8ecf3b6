/** Two users take turns in two tabs of one browser, which count as one phone. */
import type {Page} from '@playwright/test';

import type {TestServer} from '../server/testing';

import {button, expect, login, openPasswordLogin, run, startPage, test, typePin} from './app';
import {option} from './code';

const ANN = 'ann@north.example';
const BOB = 'bob@north.example';

/**
 * The prompt tells two things at once: that the tab is locked, and whose PIN it wants. Ann and Bob
 * share a PIN, so the address in the prompt is what tells their locked screens apart.
 */
const asks = (tab: Page, email: string) => expect(tab.getByText(`Enter Pin for ${email}`)).toBeVisible();

/**
 * A page made in the same browser context shares localStorage with the first, which makes the two
 * count as one phone. A page from a new context would be another phone.
 */
async function openTab(app: Page): Promise<Page> {
  const tab = await app.context().newPage();
  await tab.goto(app.url());
  return tab;
}

/** Somebody else signs in on the locked phone. Bob has the same PIN. */
async function switchTo(tab: Page, email: string): Promise<void> {
  await button(tab, 'Switch User').click();
  await login(tab, email);
  await expect(startPage(tab)).toBeVisible();
}

async function signOut(tab: Page): Promise<void> {
  await tab.getByRole('tab', {name: 'Settings'}).click();
  // This press only brings up the question whether to sign out. The next one, on the button in
  // mixed case, confirms it.
  await button(tab, 'SIGN OUT').click();
  await button(tab, 'Sign Out').click();
}

/** Owner and kind of each event. */
const events = async (server: TestServer): Promise<string[]> =>
  (await server.control('/events')).map((event: any) => `${event.owner_id} ${event.care_scenario_id}`).sort();

test('each sign-in and sign-out counts in all tabs, and every event has the right owner', async ({
  app,
  server,
}) => {
  await openPasswordLogin(app);
  await login(app, ANN);
  await expect(startPage(app)).toBeVisible();
  const other = await openTab(app);
  await asks(other, ANN);
  await switchTo(other, BOB);

  // Nobody has touched this tab since Ann's start page showed, so it must have locked itself and
  // changed its prompt when Bob signed in next door.
  await asks(app, BOB);
  await typePin(app, '1234');
  await expect(startPage(app)).toBeVisible();
  await run(app, 'create', {typeId: 2, ownerId: 8});
  await expect.poll(() => events(server)).toEqual(['8 2']);
  // A reload locks the tab again. The prompt must name Bob, who signed in last, and not Ann, for
  // whom this tab was first opened.
  await other.reload();
  await asks(other, BOB);
  await typePin(other, '1234');
  await expect(startPage(other)).toBeVisible();

  await signOut(other);
  // The sign-out happened in the other tab. This one has to drop its open start page and fall back
  // to the login form, since no user is left for whom a PIN could be asked.
  await expect(button(app, 'LOGIN')).toBeVisible();
  await login(app, ANN);
  await asks(other, ANN);
  await run(app, 'create', {typeId: 5, ownerId: 7});
  // The list is sorted as text, so Ann's later event '7 5' stands before Bob's '8 2'. A wrong
  // owner in either event would change one of the strings.
  await expect.poll(() => events(server)).toEqual(['7 5', '8 2']);
});

test('wrong PINs count together in all tabs, until somebody gets in', async ({app}) => {
  await openPasswordLogin(app);
  await login(app, ANN);
  await expect(startPage(app)).toBeVisible();
  await app.reload();
  await asks(app, ANN);
  const other = await openTab(app);
  await asks(other, ANN);
  // Types a wrong PIN and waits for the number of tries left. Waiting for the message also makes
  // sure that this try has been counted before the next tab takes its turn.
  const fail = async (tab: Page, left: string) => {
    await typePin(tab, '9999');
    await expect(tab.getByText(left)).toBeVisible();
  };
  await fail(app, '4 attempts left');
  // This is the first wrong PIN in this tab but the second on the phone. A count kept per tab
  // would say 4 here.
  await fail(other, '3 attempts left');
  await typePin(app, '1234');
  await expect(startPage(app)).toBeVisible();
  // The right PIN in one tab resets the count, but the other tab may see the new value a moment
  // later. Without this wait, the next wrong PIN could count on from two failures and show 2
  // attempts left instead of 4.
  await expect(async () => {
    expect(await other.evaluate(() => localStorage.getItem('morvane.FAILED_PIN_ATTEMPTS'))).toBe('0');
  }).toPass();
  await fail(other, '4 attempts left');
});

test('a tab that leads a code goes on for its own user until the code is over', async ({app, server}) => {
  await openPasswordLogin(app);
  await login(app, ANN);
  await app.getByTestId('StartScenario3').click();
  await button(app, 'Adult').click();
  const other = await openTab(app);
  await asks(other, ANN);
  await switchTo(other, BOB);
  await run(other, 'create', {typeId: 2, ownerId: 8});

  // The code's first entry is made after Bob has signed in on the phone. Its event must still come
  // out as '7 3', because the tab began the code for Ann.
  await button(app, 'CPR in Progress').click();
  await expect.poll(() => events(server)).toEqual(['7 3', '8 2']);
  // Bob's sign-out and new sign-in would lock an idle tab. The tab that leads the code has to
  // ignore both, as the steps below go on without a prompt.
  await signOut(other);
  await login(other, BOB);
  await expect(startPage(other)).toBeVisible();
  await app.getByTestId('EndCode').click();
  await button(app, 'End').click();
  await button(app, 'Patient Deceased').click();
  await button(app, 'Confirm').click();
  await expect(app.getByText('Resuscitation Staff')).toBeVisible();
  await button(app, 'Skip').click();
  // Picks the code by its owner, as Bob's event is on the server too. The poll above has already
  // made sure that an event of owner 7 exists.
  const code = async () =>
    (await server.control('/events')).find((event: any) => event.owner_id === 7).scenario;
  await expect.poll(code).toMatchObject({answers: {500: {answer: 1}}});

  await app.getByTestId('manualTab').click();
  await app.getByTestId('lastName').fill('Marsh');
  await button(app, 'Save').click();
  await button(app, 'Skip').click();
  // With the last form skipped the code is over, and the tab stops being Ann's. It now asks for
  // the PIN of the user who is signed in on the phone.
  await asks(app, BOB);
  await expect.poll(() => events(server)).toEqual(['7 3', '8 2']);
});

test('a code that nobody has signed in for stays with its tab, where nobody else’s PIN opens anything', async ({
  app,
  server,
}) => {
  await openPasswordLogin(app);
  await login(app, ANN);
  await expect(startPage(app)).toBeVisible();
  // The reload locks the tab, so that the code below is begun from the lock screen, without a PIN
  // and therefore without an owner.
  await app.reload();
  await button(app, 'RRT CODE').click();
  await button(app, 'Adult').click();
  await button(app, 'CPR in Progress').click();

  const other = await openTab(app);
  await switchTo(other, BOB);
  await run(other, 'create', {typeId: 2, ownerId: 8});
  // Ann's name was on the prompt when the code began, yet nothing is uploaded for her, and nothing
  // is given to Bob either. The code waits in its tab.
  await expect.poll(() => events(server)).toEqual(['8 2']);

  await app.getByTestId('EndCode').click();
  await button(app, 'End').click();
  await button(app, 'Patient Deceased').click();
  await button(app, 'Confirm').click();
  await expect(button(app, 'RRT CODE')).toBeVisible();
  // Bob is the phone's user now, so a PIN here would be his. The check comes after the wait for
  // RRT CODE, because a count of 0 also holds on a screen that has not been drawn yet.
  await expect(button(app, 'use pin to login')).toHaveCount(0);
  await login(app, ANN);
  await expect(app.getByText('Resuscitation Staff')).toBeVisible();
  await expect.poll(() => events(server)).toEqual(['7 3', '8 2']);
  // Ann's sign-in was for the waiting code alone, so Bob's tab stays open and does not ask for a
  // PIN.
  await expect(startPage(other)).toBeVisible();
});

/** Opens another tab in which Ann is signed in too. */
async function openOwnTab(app: Page): Promise<Page> {
  const tab = await openTab(app);
  await typePin(tab, '1234');
  await expect(startPage(tab)).toBeVisible();
  return tab;
}

/**
 * The first question is answered in the tab that gets closed, and the other three, 1102 to 1104,
 * in the one that stays open.
 */
const [TEMPERATURE, ...OTHERS] = [1101, 1102, 1103, 1104] as const;
const [YES, NO] = [0, 1]; // the places of the buttons

/** Opens Ann's only event at its first questions. */
async function openSepsis(tab: Page, server: TestServer): Promise<void> {
  const [{patient_scenario_id: id}] = await server.control('/events');
  await run(tab, 'getScenario', id);
  await tab.getByTestId('stepButton1').click();
}

/** Closes a tab that has no network, once its last entry is on the phone. */
async function closeAfter(tab: Page, entry: string): Promise<void> {
  // Each key is joined with its value, so the pattern finds a record's key followed by the entry
  // in its JSON. The entry is used as a pattern, not as plain text, so characters with a special
  // meaning need care.
  await expect
    .poll(() => tab.evaluate(() => Object.entries(localStorage).join()))
    .toMatch(new RegExp(`EVENT_RECORD.*${entry}`));
  await tab.close();
}

test('what a closed tab could not send joins what another one enters, and nothing is lost at the next start', async ({
  app,
  server,
}) => {
  const answers = async () => {
    // Taking the list apart also checks it: a second event, made by sending the same record twice,
    // would end up in others and fail the test.
    const [{scenario}, ...others] = await server.control('/events');
    expect(others).toEqual([]);
    return [TEMPERATURE, ...OTHERS].map((id) => scenario.answers[id]?.answer);
  };
  await openPasswordLogin(app);
  await login(app, ANN);
  await expect(startPage(app)).toBeVisible();
  const closed = await openOwnTab(app);
  await run(closed, 'create', {typeId: 1, ownerId: 7, initials: 'J D', room: '12'});
  await expect.poll(() => events(server)).toEqual(['7 1']);
  await openSepsis(app, server);
  // Both tabs have the event open before the network goes, so each starts from the same copy
  // without the other's answer.
  await openSepsis(closed, server);

  await app.context().setOffline(true);
  await option(closed, TEMPERATURE, YES).click();
  await closeAfter(closed, '"1101":{');
  await option(app, OTHERS[0], YES).click();
  await app.context().setOffline(false);
  for (const id of OTHERS.slice(1)) await option(app, id, NO).click();
  // The first answer was given in the closed tab and can only have come through this one. Place 0
  // is stored as true and place 1 as false, except for 1104, which stores the place itself, here
  // 1.
  await expect.poll(answers).toEqual([true, true, false, 1]);
  await expect(option(app, TEMPERATURE, YES)).toBeChecked();
  // The open tab now changes what the closed one had entered. From here on the leftover record is
  // older than the server's answer, and the next start must not bring its true back.
  await option(app, TEMPERATURE, NO).click();
  await expect.poll(answers).toEqual([false, true, false, 1]);

  await app.reload();
  await typePin(app, '1234');
  await app.getByRole('tab', {name: 'Events'}).click();
  // The list has to be up to date before the events are counted. Otherwise a second copy of the
  // patient could turn up after the check.
  await expect(app.getByText(/Last Updated: \d/)).toBeVisible();
  await expect(app.getByText('J D')).toHaveCount(1);
  expect(await answers()).toEqual([false, true, false, 1]);
});

test('a code that was begun without a sign-in is found in the other tab once its own is closed, and only then', async ({
  app,
  server,
}) => {
  await openPasswordLogin(app);
  await login(app, ANN);
  await expect(startPage(app)).toBeVisible();
  const [closed, third] = [await openTab(app), await openTab(app)];
  for (const tab of [closed, third]) await asks(tab, ANN);
  await app.reload();
  await asks(app, ANN);
  await button(closed, 'RRT CODE').click();
  await button(closed, 'Adult').click();
  await button(closed, 'CPR in Progress').click();

  await button(app, 'RRT CODE').click();
  // The closed tab is still open at this point and leads its code, so this one is offered a new
  // code and not that one. Going back leaves no code begun here.
  await expect(app.getByText('Adult or Pediatric?')).toBeVisible();
  await app.getByTestId('HeaderBarBack').click();
  await asks(app, ANN);
  await closeAfter(closed, '"200":{');
  await button(app, 'RRT CODE').click();
  await expect(app.getByText('Continue Resuscitation?')).toBeVisible();
  // Storage is read through the third tab, which takes no part in the code until later. The key is
  // noted before Continue, to see afterwards that it has gone.
  const stored = () =>
    third.evaluate(() => Object.keys(localStorage).filter((key) => key.includes('RECORD___0')));
  const [left] = await stored();
  await button(app, 'Continue').click();
  await expect(option(app, 200, 'time')).toBeVisible();
  await expect.poll(stored).not.toContain(left);
  // The code now belongs to the tab that continued it, so a third tab must be offered a new one.
  // Two tabs with the same code would each write their own version.
  await button(third, 'RRT CODE').click();
  await expect(third.getByText('Adult or Pediatric?')).toBeVisible();
  await app.reload();
  await asks(app, ANN);
  await typePin(app, '1234');
  await expect.poll(() => events(server)).toEqual(['7 3']);
});

test('an event that a closed tab could not send goes out from another one', async ({app, server}) => {
  await openPasswordLogin(app);
  await login(app, ANN);
  await expect(startPage(app)).toBeVisible();
  const [closed, third] = [await openOwnTab(app), await openOwnTab(app)];
  await app.context().setOffline(true);
  await run(closed, 'create', {typeId: 1, ownerId: 7, initials: 'J D', room: '12'});
  await closeAfter(closed, 'J D');
  // The phone is still offline, so this tab can know the event only from what the closed one left
  // in storage.
  await app.getByRole('tab', {name: 'Events'}).click();
  await expect(app.getByText('J D')).toHaveCount(1);
  await app.context().setOffline(false);
  await expect.poll(() => events(server)).toEqual(['7 1']);
  await third.getByRole('tab', {name: 'Events'}).click();
  for (const tab of [app, third]) await expect(tab.getByText('J D')).toHaveCount(1);
  // Two open tabs could each have sent the leftover event. The server is asked once more after
  // both lists have shown it, to catch a second copy that came late.
  expect(await events(server)).toEqual(['7 1']);
});
