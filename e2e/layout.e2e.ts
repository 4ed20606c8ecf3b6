/*
 * Measures where controls stand on phones of several sizes, held upright and sideways, and whether
 * they can be seen and pressed there. Most checks compare boxes from place, taken before and after
 * something changes, such as a message, a lost connection or the next step of a code. The helpers
 * that start a code or a pathway bring the app to the screen in question, and passes lets a new
 * screen settle before it is pressed or judged.
 */
import type {Locator} from '@playwright/test';

import {button, expect, login, openPasswordLogin, signIn, startPage, test, typePin} from './app';
import {analyze, enterWeight, option, passes, startCode, startCompressions} from './code';
import {answerNow, startPathway, step, YES} from './pathway';

/**
 * A hidden element has no box, so reading a coordinate of the result fails at once.
 */
const place = async (one: Locator) => (await one.boundingBox())!;

for (const [held, width, height] of [
  ['upright', 390, 844],
  ['sideways', 844, 390],
] as const) {
  test(`held ${held}, a message moves nothing that a finger is about to press`, async ({app}) => {
    await app.setViewportSize({width, height});
    await openPasswordLogin(app);
    const before = await place(button(app, 'LOGIN'));
    // A wrong password and an unknown address bring different messages. Neither may shift the
    // button from where it stood without one.
    for (const email of ['ann@north.example', 'nobody@north.example']) {
      await login(app, email, 'wrong');
      await expect(app.getByRole('alert')).toContainText(/Invalid|registered/);
      expect(await place(button(app, 'LOGIN'))).toEqual(before);
      await expect(button(app, 'LOGIN')).toBeInViewport({ratio: 1});
    }
  });
}

test('held sideways, the PIN and what is said about it stand beside the keys', async ({app}) => {
  await signIn(app, 'ann@north.example');
  await expect(startPage(app)).toBeVisible();
  await app.setViewportSize({width: 844, height: 390});
  await app.reload();
  await typePin(app, '0000');
  await expect(app.getByText('Invalid Pin.')).toBeInViewport({ratio: 1});
  await expect(app.getByLabel('Pin, 0 of 4 digits')).toBeInViewport({ratio: 1});
  const key = await place(button(app, '1'));
  const boxes = await place(app.getByLabel('Pin, 0 of 4 digits'));
  // The boxes for the digits must end to the left of the first key.
  expect(boxes.x + boxes.width).toBeLessThan(key.x);
});

test('held sideways, each step of a code is in sight, and a second tap takes none', async ({app}) => {
  await app.setViewportSize({width: 740, height: 360});
  await startCode(app);
  // The second tap falls on the next question, which must not take it as an answer.
  await button(app, 'Adult').dblclick();
  await expect(button(app, 'Breathing')).toBeInViewport({ratio: 1});
  await button(app, 'Breathing').dblclick();
  await expect(app.getByText('Pulse?')).toBeVisible();
  await button(app, 'CPR in Progress').click();
  await analyze(app, 'Defib');
  // A new screen ignores presses at first, so time has to pass before the tap that counts.
  await passes(app, 1);
  await button(app, 'VTACH').dblclick();
  await expect(button(app, 'Return to Compressions')).toBeInViewport({ratio: 1});
  await passes(app, 1);
  await button(app, 'Return to Compressions').dblclick();
  await passes(app, 1);
  const energy = app.getByRole('radio', {name: '120J', exact: true});
  await expect(energy).toBeInViewport({ratio: 1});
  await energy.click();
  await button(app, 'Done').dblclick();
  for (const [width, height] of [
    [568, 320],
    [740, 360],
  ] as const) {
    await app.setViewportSize({width, height});
    await expect(button(app, 'Clear and Deliver Shock')).toBeInViewport({ratio: 1});
  }
  await passes(app, 1);
  // Measured before the press, since the button is gone afterwards. The start control that follows
  // must lie within its width, so the thumb finds it without moving sideways.
  const shock = await place(button(app, 'Clear and Deliver Shock'));
  await button(app, 'Clear and Deliver Shock').click();
  const next = await place(option(app, 200, 'start'));
  expect(next.x).toBeGreaterThanOrEqual(shock.x);
  expect(next.x + next.width).toBeLessThanOrEqual(shock.x + shock.width);
  const isUnderBar = async (one: Locator) => {
    // Measured anew on each call, because the bar may stand elsewhere on the next screen.
    const bar = await place(app.getByTestId('TotalTimerHeader'));
    return (await place(one)).y >= bar.y + bar.height;
  };
  expect(await isUnderBar(option(app, 200, 'start'))).toBe(true);
  await expect(app.getByTestId('MoreBelow')).toHaveCount(0);
  await option(app, 200, 'start').click();
  expect(await isUnderBar(button(app, 'Interventions'))).toBe(true);
});

test('a low strip is pressed a little below it, and never in place of the button above', async ({
  app,
  server,
}) => {
  await signIn(app, 'ann@north.example');
  await expect(startPage(app)).toBeVisible();
  await app.getByRole('tab', {name: 'Settings'}).click();
  await expect(app.getByRole('tab', {name: 'Settings', selected: true})).toBeVisible();
  // The expired session is noticed when the new event is to be saved, and that brings up the
  // strip.
  await server.control('/expire', {user_id: 7});
  await app.getByRole('tab', {name: 'Create Event'}).click();
  await app.getByTestId('StartScenario3').click();
  const strip = app.getByTestId('ConnectionBanner');
  await expect(strip).toBeVisible();
  await app.getByTestId('HeaderBarBack').click();
  await app.getByRole('tab', {name: 'Settings'}).click();
  await button(app, /^Account/).click();

  const {y} = await place(strip);
  const back = await place(app.getByTestId('HeaderBarBack'));
  // Three pixels above the strip is still the back button: the press must lead back to the list
  // with Account, and not to the sign-in.
  await app.mouse.click(back.x + 20, y - 3);
  await expect(button(app, /^Account/)).toBeVisible();
  // 46 pixels below the upper edge of the strip, a press still counts for it and asks for the
  // password.
  await app.mouse.click(200, y + 46);
  await expect(app.getByPlaceholder('Password')).toBeVisible();
});

test('what moves when the connection is lost takes no press for a moment', async ({app, context}) => {
  await signIn(app, 'ann@north.example');
  await expect(startPage(app)).toBeVisible();
  const {x, y, width, height} = await place(app.getByTestId('StartScenario2'));
  // Waits until the scenario is, or is not, what a press would hit at the place where it stood at
  // first.
  const isUnderThumb = (wanted: boolean) =>
    app.waitForFunction(
      ([left, top, isWanted]) =>
        Boolean(document.elementFromPoint(left, top)?.closest('[data-testid=StartScenario2]')) === isWanted,
      [x + width / 2, y + height / 2, wanted] as const,
    );
  await isUnderThumb(true);
  // Begun before the connection is cut and awaited after it, since the state lasts only a moment
  // and could be over before a later check.
  const isKept = isUnderThumb(false);
  await context.setOffline(true);
  await isKept;
  await isUnderThumb(true);
});

test('on a small phone a list says that it goes on below, up to its end', async ({app}) => {
  await app.setViewportSize({width: 360, height: 640});
  await startPathway(app, 5);
  await step(app, '2stepbutton1');
  await passes(app, 1);
  await expect(app.getByTestId('MoreBelow')).toBeVisible();
  await option(app, 52060, YES).scrollIntoViewIfNeeded();
  await app.mouse.move(180, 300);
  // Farther than the list is long, so it ends at the bottom, where the hint has to go.
  await app.mouse.wheel(0, 2000);
  await passes(app, 1);
  await expect(app.getByTestId('MoreBelow')).toHaveCount(0);
});

test('on the smallest phone the clocks of a stroke are whole', async ({app}) => {
  await app.setViewportSize({width: 320, height: 568});
  await startPathway(app, 2);
  await step(app, '1stepbutton1');
  for (const question of [5104, 5105]) await answerNow(app, question);
  // Both clocks were started by the answers above and now stand at 50 minutes. The pattern leaves
  // the seconds open, as a few pass along the way.
  await app.clock.fastForward(50 * 60_000);
  await passes(app, 1);
  const clocks = app.getByText(/^50m:\d\ds$/);
  await expect(clocks).toHaveCount(2);
  // A text wider than its box has a larger scrollWidth, so a difference of 0 means that nothing is
  // cut off.
  for (const clock of await clocks.all())
    expect(await clock.evaluate(({scrollWidth, clientWidth}) => scrollWidth - clientWidth)).toBe(0);
});

test('on the smallest phone a child’s doses are named standard ones in full', async ({app, server}) => {
  // Set before the code starts, so the app meets the unusable dose data when it needs them and
  // falls back on the standard doses.
  await server.control('/account', {email: 'ann@north.example', info: {PalsMetadata: 'broken'}});
  await app.setViewportSize({width: 320, height: 568});
  await startCompressions(app, 'Pediatric (Weight-Based)');
  await enterWeight(app, '12.5');
  const label = app.getByText('Standard doses');
  expect(await label.evaluate(({scrollWidth, clientWidth}) => scrollWidth - clientWidth)).toBe(0);
  const {x, width, height} = await place(label);
  expect(height).toBe(16); // one line
  // The label must end before the time of the code begins.
  expect(x + width).toBeLessThan((await place(app.getByTestId('CodeTime'))).x);
});
