/** Events change owners between three phones, whose clocks go together. */
import type {Page} from '@playwright/test';

import type {TestServer} from '../server/testing';

import {button, call, expect, phone, run, test} from './app';
import {analyze, clock, startCode, startCycle, together} from './code';
import {eventOfAnn} from './pathway';

const BOB = {id: 8, email: 'bob@north.example'};
const CAT = {id: 9, email: 'cat@north.example'};

/** The owner of each event, by kind of care. */
const ownersOf = async (server: TestServer): Promise<Record<number, number>> =>
  Object.fromEntries(
    (await server.control('/events')).map((event: any) => [event.scenario.typeId, event.owner_id]),
  );

/** The seconds left of a cycle or a dose, as the small timers show them. */
async function secondsLeft(page: Page, timer: number): Promise<number> {
  const text = await page.getByTestId(`MiniMedTimer-${timer}`).textContent();
  const [, minutes, seconds] = /(\d)m:(\d+)s/.exec(text!)!;
  return Number(minutes) * 60 + Number(seconds);
}

const member = (page: Page, text: string) => page.getByTestId('TeamMember').filter({hasText: text});
const tab = (page: Page, name: string) => page.getByRole('tab', {name});

test('a code goes to a colleague once epinephrine was announced, and a third takes a sepsis event over', async ({
  app: ann,
  server,
  browser,
}) => {
  await eventOfAnn(server, CAT.email, {typeId: 1});
  await startCode(ann);
  const bob = await phone(browser, server, BOB.email);
  const cat = await phone(browser, server, CAT.email);
  const {pass, soon, shows, press} = together(server, ann, bob, cat);

  await button(ann, 'Adult').click();
  await button(ann, 'CPR in Progress').click();
  await analyze(ann, 'Defib');
  await button(ann, 'PEA').click();
  await pass(1); // a double tap on the rhythm must not start a cycle
  await startCycle(ann);
  await button(ann, 'Epinephrine: 1mg START').click();

  // Bob is added to the team, and joins.
  await tab(ann, 'Team').click();
  await shows(member(ann, 'Ann Lee'));
  await ann.getByLabel('Search by Name').fill('ray');
  await press(button(ann, 'Add Bob Ray').first());
  await soon(async () => expect(await server.control('/pushes', {user_id: BOB.id})).toHaveLength(1));
  await run(bob, 'handleNotification', (await server.control('/pushes', {user_id: BOB.id}))[0]);
  await button(bob, 'Go to Event').click();

  // He asks for the code, and is refused.
  await press(button(bob, 'Request Handoff'));
  await button(bob, 'OK').click();
  await ann.getByLabel('Search by Name').fill('');
  await press(member(ann, 'Handoff Requested'));
  await button(ann, 'Reject Handoff').click();
  await button(ann, 'Yes').click();
  await shows(bob.getByText('The handoff was rejected.'));
  await expect(button(ann, 'Accept Handoff')).toHaveCount(0);
  await button(bob, 'OK').click();

  // He asks again.
  await press(bob.getByTestId('EventCard'));
  await press(button(bob, 'Request Handoff'));
  await button(bob, 'OK').click();
  await shows(button(ann, 'Accept Handoff'));

  // Meanwhile Cat takes over the sepsis event. At first its team can't be loaded.
  await tab(cat, 'Events').click();
  await press(cat.getByTestId('EventCard'));
  await shows(tab(cat, 'Team'));
  await server.control('/faults', {path: '/patient/scenario/users', status: 400});
  await tab(cat, 'Team').click();
  await shows(cat.getByText('Nobody is listed yet.'));
  await shows(member(cat, 'Owner').filter({hasText: 'Ann Lee'}));
  await button(cat, 'Take ownership of this event').click();
  await soon(async () => expect(await ownersOf(server)).toEqual({1: CAT.id, 3: 7}));
  await call(cat, 'navigate', 'Invite');
  await shows(member(cat, 'Owner').filter({hasText: 'Cat Moe'}));
  await expect(cat.getByText('TEAM SETTINGS')).toHaveCount(0);

  // A new cycle starts, and Bob is accepted 3 s before the next dose.
  await pass(await secondsLeft(ann, 200));
  await button(ann, 'OK').click();
  await button(ann, 'PEA').click();
  await pass(1); // a double tap on the rhythm must not start a cycle
  await startCycle(ann);
  await tab(ann, 'Team').click();
  await press(member(ann, 'Handoff Requested'));
  await pass((await secondsLeft(ann, 202)) - 3);
  await button(ann, 'Accept Handoff').click();
  await button(ann, 'Yes').click();
  await pass(4);
  await expect(ann.getByTestId('MiniMedTimer-202')).toContainText('DUE');
  await expect(button(ann, 'Reject Handoff')).toBeVisible();
  await pass(1);
  await expect(bob.getByText('The handoff was accepted.')).toBeVisible();
  await button(bob, 'OK').click();
  await expect(button(bob, 'Epinephrine: 1mg START')).toBeVisible();
  await shows(button(ann, 'Request Handoff'));
  await expect(clock(ann)).toHaveText((await clock(bob).textContent())!);
  await soon(async () => expect(await ownersOf(server)).toEqual({1: CAT.id, 3: BOB.id}));
});
