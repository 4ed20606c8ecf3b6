/*
 * Checks the document of a running code on the phone that writes it and on a colleague's phone
 * that follows it. Entries are found by their accessible names, which hold text, time and author,
 * so the tests depend on exact seconds of the clock. Changes made by touch are compared with the
 * sent event, and entriesOf reads a whole phase so that both phones can be held against the same
 * list.
 */
import type {Page} from '@playwright/test';

import {button, expect, phone, test} from './app';
import {comes, passes, startCode, startCompressions, startCycle} from './code';

test.use({hasTouch: true});

test('in a running code an entry is commented, struck out and restored, and a quick comment edited, by touch', async ({
  app,
  sentEvent,
}) => {
  await startCompressions(app);
  await passes(app, 30);
  await app.getByTestId('FooterComment').tap();
  await button(app, 'Backboard Placed').tap();
  await button(app, 'Save').tap();
  await app.getByTestId('FooterDocument').tap();
  await passes(app, 1);

  // The name bears the start of the cycle, 10:00:00, although 30 seconds have passed since.
  const cycle = button(app, 'CPR Initiated, Yes, 3/5/2026 10:00:00 CST by A LEE RN');
  await cycle.tap();
  await button(app, 'Add Comment').tap();
  await app.keyboard.type('On the floor');
  await button(app, 'Save').tap();
  await expect(app.getByText('On the floor')).toBeVisible();
  // Struck out, restored and struck out again: the second Delete can be pressed only if Restore
  // has worked, and the entry ends as deleted.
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

  // The event may not be sent yet, so missing answers become undefined or an empty list and the
  // poll tries again. The comment on the cycle stays stored under 200-1 although the entry itself
  // is struck out.
  await expect
    .poll(async () => {
      const event = await sentEvent();
      const {EVENT_COMMENTS, EVENT_DOC_COMMENTS, EVENT_DOC_DELETED_ENTRIES} = event?.answers ?? {};
      return [
        EVENT_COMMENTS?.[0].text,
        EVENT_DOC_COMMENTS?.['200-1']?.[0].text,
        Object.keys(EVENT_DOC_DELETED_ENTRIES ?? {}),
      ];
    })
    .toEqual(['Backboard Placed late', 'On the floor', ['200-1']]);
});

test('what an entry offers comes into sight, also of the lowest one on the screen', async ({app}) => {
  await app.setViewportSize({width: 320, height: 568});
  await startCompressions(app);
  await passes(app, 1);
  await app.getByTestId('FooterDocument').tap();
  await passes(app, 1);
  const entry = app.getByRole('button', {name: /^CPR Initiated/});
  // The row is put at the lower edge, so what opens beneath it would lie out of sight unless the
  // app scrolls.
  await entry.evaluate((row) => row.scrollIntoView({block: 'end'}));
  await entry.tap();
  await expect(button(app, 'Add Comment')).toBeInViewport({ratio: 1});
});

/** Opens a phase of the code, and reads its entries. */
async function entriesOf(page: Page, phase: string): Promise<(string | null)[]> {
  const bar = page.getByTestId(`section-${phase}`);
  if ((await bar.getAttribute('aria-expanded')) === 'false') await bar.click();
  await passes(page, 1);
  const named = bar.locator('xpath=../../..').locator('[aria-label]');
  return named.evaluateAll(([, ...entries]) => entries.map((entry) => entry.getAttribute('aria-label')));
}

test('a colleague follows the document on a second phone, phase by phase', async ({app, server, browser}) => {
  await startCode(app);
  const bob = await phone(browser, server, 'bob@north.example');
  // Each phone has a clock of its own. Both are moved together, so that the second phone's timers
  // run while the first one writes.
  const pass = (seconds: number) => Promise.all([app, bob].map((page) => passes(page, seconds)));
  const comment = async (text: string) => {
    await app.getByTestId('FooterComment').tap();
    await app.getByTestId('CommentText').fill(text);
    await button(app, 'Save').tap();
  };
  await button(app, 'Adult').tap();
  await button(app, 'Respiratory Distress').tap();
  await pass(1);
  await button(app, 'Yes').tap();
  await pass(9);
  await comment('Pale'); // 10

  // The id exists only on the server, so it is read there. Ann then adds Bob to the event by a
  // request of her own, without touching the screen of the running code.
  const [{patient_scenario_id}] = await server.control('/events');
  const ann = await server.signIn('ann@north.example');
  await ann.send('POST', '/patient/scenario/user/email', {patient_scenario_id, email: 'bob@north.example'});
  await bob.getByRole('tab', {name: 'Events'}).click();
  await comes(bob.getByTestId('EventCard'));
  await bob.getByTestId('EventCard').click();
  await comes(bob.getByText('Documentation of Event'));

  await passes(app, 2);
  await button(app, 'Lost Pulse').tap(); // 12, however late the answer
  // The answer comes at 12 + 5 = 17, and five seconds more lead to the cycle at 22. The document
  // must show 12 for the lost pulse.
  await pass(5);
  await button(app, 'Yes').tap();
  await pass(5);
  await startCycle(app); // 22
  await comment('On the floor');
  await pass(2);

  // The second is put in as it is, without a leading zero, so this holds for 10 to 59.
  const line = (text: string, second: number) => `${text}, 3/5/2026 10:00:${second} CST by A LEE RN`;
  await app.getByTestId('FooterDocument').tap();
  await pass(1);
  await comes(bob.getByTestId('section-Cycle 1'));
  for (const page of [app, bob]) {
    expect(await entriesOf(page, 'Unstable Patient')).toEqual([line('Pale', 10), line('Lost Pulse', 12)]);
    const cycle = [line('CPR Initiated, Yes', 22), line('On the floor', 22)];
    // Just the first two entries are compared, as others may follow in the cycle. The comment has
    // the same second as the start and must stand after it.
    expect((await entriesOf(page, 'Cycle 1')).slice(0, 2)).toEqual(cycle);
  }
  // A list of patterns checks the number and order of the tabs too, so a fourth tab would fail.
  await expect(bob.getByRole('tab')).toHaveText([/Events/, /Document/, /Team/]);
  await expect(button(bob, 'Add to Notes')).toHaveCount(0);
});
