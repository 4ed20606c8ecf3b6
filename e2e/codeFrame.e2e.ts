import {button, expect, test} from './app';
import {enterWeight, joinCompressions, passes, startCode} from './code';

test.use({hasTouch: true});

test('a quick comment in a code: phrases and "Save" count although the press takes the line out of use', async ({
  app,
  sentEvent,
}) => {
  await startCode(app);
  const line = app.getByPlaceholder('Add a comment...');

  await app.getByTestId('FooterComment').tap();
  await button(app, 'Backboard Placed').tap();
  await app.keyboard.type(' at once ');
  await button(app, 'Close').tap();
  await expect(line).toHaveCount(0);

  await app.getByTestId('FooterComment').tap();
  await expect(line).toHaveValue('Backboard Placed at once ');
  await button(app, 'Save').tap();
  await expect(line).toHaveCount(0);

  await app.getByTestId('FooterComment').tap();
  await app.keyboard.type('  ');
  await app.keyboard.press('Enter');
  await expect(line).toBeFocused();

  await expect
    .poll(async () => {
      const event = await sentEvent();
      return event?.answers?.EVENT_COMMENTS?.map(({text}: {text: string}) => text);
    })
    .toEqual(['Backboard Placed at once']);
});

test('a child who was taken for an adult gets doses by weight without a new code', async ({app}) => {
  await joinCompressions(app);
  await passes(app, 20);
  await button(app, 'Back').tap();
  await button(app, 'Pediatric (Weight-Based)').tap();
  await expect(app.getByText('Enter weight and type')).toBeVisible();
  await expect(app.getByText('1m:40s')).toBeVisible();
  await enterWeight(app, '12');
  await app.getByRole('radio', {name: 'Defib', exact: true}).tap();
  await expect(button(app, 'Back')).toHaveCount(0);
});
