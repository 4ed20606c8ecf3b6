import {button, expect, test} from './app';
import {passes, startCode, startCycle} from './code';

test.use({hasTouch: true});

test('in a running code an entry is commented, struck out and restored, and a quick comment edited, by touch', async ({
  app,
  server,
}) => {
  await startCode(app);
  await button(app, 'Adult').tap();
  await button(app, 'Not Breathing').tap();
  await button(app, 'No').tap();
  await startCycle(app);
  await passes(app, 30);
  await app.getByTestId('FooterComment').tap();
  await button(app, 'Backboard Placed').tap();
  await button(app, 'Save').tap();
  await app.getByTestId('FooterDocument').tap();
  await passes(app, 1);

  const cycle = button(app, 'CPR Initiated, Yes, 3/5/2026 10:00:00 CST by A LEE RN');
  await cycle.tap();
  await button(app, 'Add Comment').tap();
  await app.keyboard.type('On the floor');
  await button(app, 'Save').tap();
  await expect(app.getByText('On the floor')).toBeVisible();
  await button(app, 'Delete').tap();
  await button(app, 'Restore').tap();
  await button(app, 'Delete').tap();
  await expect(cycle).toHaveCount(0);

  await app.getByRole('button', {name: /^Backboard Placed/}).tap();
  await button(app, 'Edit Comment').tap();
  await app.keyboard.press('End');
  await app.keyboard.type(' late');
  await button(app, 'Save').tap();
  await expect(app.getByText(/by A LEE RN \(Last Edited\)/)).toBeVisible();

  await expect
    .poll(async () => {
      await passes(app, 1);
      const [event] = await server.control('/events');
      const {EVENT_COMMENTS, EVENT_DOC_COMMENTS, EVENT_DOC_DELETED_ENTRIES} = event?.scenario.answers ?? {};
      return [
        EVENT_COMMENTS?.[0].text,
        EVENT_DOC_COMMENTS?.['200-1']?.[0].text,
        Object.keys(EVENT_DOC_DELETED_ENTRIES ?? {}),
      ];
    })
    .toEqual(['Backboard Placed late', 'On the floor', ['200-1']]);
});
