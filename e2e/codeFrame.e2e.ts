/*
 * Drives the comment line of a running code by touch: a draft has to outlive closing, a double tap
 * must not reach the screen behind, and the buttons for care have to work while the line has the
 * focus. The tests open the line through FooterComment, and the first one compares the result with
 * the texts in the sent event. Touch is switched on for the file because tap() fails without it.
 */
import {button, expect, test} from './app';
import {analyze, joinCompressions, passes, startCode, startCycle} from './code';

test.use({hasTouch: true});

test('a quick comment in a code: phrases and "Save" count although the press takes the line out of use', async ({
  app,
  sentEvent,
}) => {
  await startCode(app);
  const line = app.getByPlaceholder('Add a comment...');

  await app.getByTestId('FooterComment').tap();
  await button(app, 'Backboard Placed').tap();
  // These keys go to whatever has the focus, so the phrase that was tapped has to leave the focus
  // in the line.
  await app.keyboard.type(' at once ');
  await button(app, 'Close').tap();
  await expect(line).toHaveCount(0);

  await app.getByTestId('FooterComment').tap();
  // Closing keeps the draft with its last space; saving trims it, as the sent text below shows.
  await expect(line).toHaveValue('Backboard Placed at once ');
  await button(app, 'Save').tap();
  await expect(line).toHaveCount(0);

  await app.getByTestId('FooterComment').tap();
  await app.keyboard.type('  ');
  await app.keyboard.press('Enter');
  // A comment of nothing but spaces isn't saved: Enter leaves the line open, and the sent list
  // keeps its single text.
  await expect(line).toBeFocused();

  await expect
    .poll(async () => {
      const event = await sentEvent();
      return event?.answers?.EVENT_COMMENTS?.map(({text}: {text: string}) => text);
    })
    .toEqual(['Backboard Placed at once']);
});

test('a double tap that closes the comment presses nothing behind it', async ({app}) => {
  await joinCompressions(app);
  await analyze(app, 'Defib');
  await button(app, 'PEA').tap();
  await passes(app, 1);
  await startCycle(app);
  await app.getByTestId('FooterComment').tap();
  await passes(app, 1);
  await button(app, 'Close').dblclick();
  await passes(app, 1);
  // A trial tap checks that the button could be pressed and isn't covered, without pressing it.
  await button(app, 'Interventions').tap({trial: true});
  await expect(app.getByTestId('MainCompressionCB')).toBeVisible();
});

test('whoever writes a comment can press at once what the patient needs', async ({app}) => {
  await startCode(app);
  for (const answer of ['Adult', 'Respiratory Distress', 'Yes']) await button(app, answer).click();
  await passes(app, 1);
  await app.getByTestId('FooterComment').tap();
  await passes(app, 1);
  await expect(app.getByPlaceholder('Add a comment...')).toBeFocused();
  await button(app, 'Lost Pulse').click();
  await expect(app.getByText('Confirm Lost Pulse')).toBeVisible();
});
