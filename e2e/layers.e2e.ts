/*
 * Checks what happens when alerts, sheets, pages and pickers lie over each other: which one gets
 * Tab, what closes first, and where the focus goes afterwards. Layers are opened partly by
 * pressing and partly by calling into the app, so an alert can appear at a chosen moment. The
 * tests read the reachable controls through tabbed. tapTwice covers the related case in which the
 * screen changes under a finger between two taps.
 */
import type {Locator, Page} from '@playwright/test';

import {button, call, expect, run, signIn, startPage, test} from './app';
import {joinCompressions, passes} from './code';

/** The names of everything that Tab reaches. It goes around more than once. */
async function tabbed(app: Page): Promise<string[]> {
  // A set keeps each name once, in the order in which Tab first reached it, so comparing with a
  // list also checks that order. Elements without an aria-label are left out.
  const names = new Set<string>();
  for (let press = 0; press < 30; press++) {
    await app.keyboard.press('Tab');
    const name = await app.evaluate(() => document.activeElement?.getAttribute('aria-label'));
    if (name) names.add(name);
  }
  return [...names];
}

test('an alert over an open page and an open time picker is seen and pressed, and keeps Tab to itself', async ({
  app,
}) => {
  await signIn(app, 'cat@north.example');
  await expect(app.getByText('Set up Personal Identification Number (PIN)')).toBeVisible();
  await button(app, 'Help').click();
  const help = app.getByPlaceholder('Describe the issue');
  await help.fill('Cannot open');
  // From the start of the field two characters are typed one by one. If the cursor jumped to the
  // end in between, they would land in the wrong place.
  await help.press('Home');
  await help.pressSequentially('I ');
  await expect(help).toHaveValue('I Cannot open'); // the cursor stays in the field

  const data = {type: 'EVENT_ADD', patient_scenario_id: '1'};
  const body = 'Bob Ray has added you to a Stroke patient.';
  await call(app, 'deliverPush', {title: 'New Stroke Event', body, data});
  const alert = app.getByRole('dialog', {name: 'New Stroke Event'});
  await expect(alert).toBeVisible();
  // A key meant for the field below arrives just after the alert. It must not press a button
  // there, so both are still found by Tab.
  await app.keyboard.press('Enter');
  expect(await tabbed(app)).toEqual(['Go to Event', 'Dismiss']);
  await button(app, 'Dismiss').click();
  await expect(alert).toHaveCount(0);
  await expect(help).toBeFocused();

  await call(app, 'askForTime', 'Last known well', null);
  await app.getByRole('radio', {name: 'Hour 00'}).click();
  // Kept for a comparison after the alert, which must not reset the picker.
  const chosen = await app.getByTestId('chosenTime').textContent();
  await call(app, 'showDialog', 'Stop Compressions', 'Check the pulse.');
  expect(await tabbed(app)).toEqual(['OK']);
  await button(app, 'OK').click();
  await expect(app.getByTestId('chosenTime')).toHaveText(chosen!);
  // Tab belongs to the picker again once the alert above it is gone.
  expect(await tabbed(app)).toContain('Confirm');
  await button(app, 'Cancel').click();
  await expect(help).toHaveValue('I Cannot open');
});

test('Escape and the way back of the browser close what lies on top, and leave neither an alert nor a screen', async ({
  app,
}) => {
  await signIn(app, 'cat@north.example');
  const screen = app.getByText('Set up Personal Identification Number (PIN)');
  await expect(screen).toBeVisible();
  const help = app.getByRole('dialog', {name: 'Help'});
  for (const leave of [() => app.keyboard.press('Escape'), () => app.goBack()]) {
    await button(app, 'Help').click();
    await app.getByPlaceholder('Describe the issue').fill('Cannot open');
    await call(app, 'showDialog', 'Stop Compressions', 'Check the pulse.');
    // The alert has to be answered: leaving doesn't close it, and OK is still there to be pressed.
    // The second time, leaving closes the help page, and the third time the screen itself stays.
    await leave();
    await button(app, 'OK').click();
    await expect(help).toBeVisible();
    await leave();
    await expect(help).toHaveCount(0);
    await leave();
    await expect(screen).toBeVisible();
  }
});

test('Tab stays on the sign-in sheet, away from the welcome cards under it', async ({app}) => {
  const cards = app.getByTestId('welcomeCards');
  await button(app, 'Login').click();
  await expect(app.getByRole('dialog', {name: 'Login'})).toBeVisible();
  expect(await tabbed(app)).toEqual(expect.arrayContaining(['Close', 'Remember Me', 'Proceed']));
  // This name belongs to the button on the cards, which can still be seen under the sheet.
  expect(await tabbed(app)).not.toContain('Login');
  await expect(cards).toBeVisible();
  await button(app, 'Close').click();
  await expect(button(app, 'Login')).toBeFocused();
});

/**
 * Taps twice like a thumb: slower than a double click, so the first tap has already changed the screen. The page itself
 * makes the second tap, by the app's clock. From here, it would come too late on a busy machine.
 */
async function tapTwice(app: Page, what: Locator): Promise<void> {
  await what.click({trial: true}); // waits until it stands still and nothing covers it
  const {x, y, width, height} = (await what.boundingBox())!;
  const place = {x: x + width / 2, y: y + height / 2};
  // Prepared in the page before the first tap, so the second follows it without a round trip to
  // the test.
  const secondTap = await app.evaluateHandle(({x, y}) => {
    // An animation without a target, used as a timer of 200 ms.
    const again = new Animation(new KeyframeEffect(null, null, 200));
    // Capturing sees the click before a handler of the app can stop it, and once keeps the second
    // tap from starting a third.
    document.addEventListener('click', () => again.play(), {capture: true, once: true});
    // The element is looked up when the time is over, so the tap hits whatever stands there by
    // then.
    const pressed = again.finished.then(() => (document.elementFromPoint(x, y) as HTMLElement).click());
    // Wrapped in an object, because evaluateHandle would wait for a bare promise, and the first
    // tap would never come.
    return {pressed};
  }, place);
  await app.mouse.click(place.x, place.y);
  await secondTap.evaluate(({pressed}) => pressed);
}

test('who taps "Back" twice goes back once, and opens nothing that stands there', async ({app}) => {
  await joinCompressions(app);
  await app.getByRole('tab', {name: 'Document'}).click();
  await passes(app, 1);
  await tapTwice(app, app.getByTestId('HeaderBarBack'));
  await expect(app.getByTestId('MainCompressionCB')).toBeVisible(); // the patient is now where the arrow was
});

test('the bell tapped twice opens the notifications, and one deleted twice is one', async ({app}) => {
  await signIn(app, 'ann@north.example');
  await expect(startPage(app)).toBeVisible();
  for (const title of ['first', 'second', 'third'])
    await run(app, 'addUserNotification', {title, body: 'About it', patient_scenario_id: 1});
  await tapTwice(app, button(app, 'Notifications, 3'));
  await app.getByTestId('moreNotice').first().click();
  await tapTwice(app, button(app, 'Delete third'));
  // Of three, two remain. Had the second tap reached the notice that moved up, there would be one.
  await expect(app.getByTestId('openNotice')).toHaveCount(2);
  await expect(app.getByText('Notifications')).toBeVisible();
});
