/*
 * Checks that starting a cycle is kept on the phone when the page reloads in the same moment, and
 * reaches the server after the PIN is entered.
 */
import {button, expect, test, typePin} from './app';
import {option, passes, startCode} from './code';

test('a press counts, also when the app is closed before it could show or send anything', async ({
  app,
  server,
  sentEvent,
}) => {
  await startCode(app);
  await button(app, 'Adult').click();
  await button(app, 'Not Breathing').click();
  await button(app, 'No').click();
  const cyclesOnServer = async () => (await sentEvent())?.answers[200]?.dosageCount ?? 0;
  // The server must first hold the event with no cycle, so that the 1 at the end can come only
  // from the press.
  await expect
    .poll(async () => [await cyclesOnServer(), (await server.control('/events')).length])
    .toEqual([0, 1]);

  // The page's clock stands still, so no frame is drawn and no timer ends.
  const reloaded = app.waitForEvent('load');
  // Both calls run in one script, leaving no gap for a request between them.
  await option(app, 200, 'start').evaluate((start: HTMLElement) => {
    start.click();
    location.reload();
  });
  await reloaded;
  await passes(app, 1);
  await typePin(app, '1234');
  await expect.poll(cyclesOnServer).toBe(1);
});
