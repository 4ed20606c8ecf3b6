/** Strokes and heart attacks on the phones of colleagues who watch or take over. */
import type {Locator} from '@playwright/test';

import {button, expect, phone, START, test} from './app';
import {comes, passes, soon, together} from './code';
import {eventOfAnn, uploadsTo} from './pathway';

const BOB = 'bob@north.example';
const PROGRESS = {buttonStates: [2, 1, 3, 1, 1], completionCounts: [1, 0, 1, 0, 0]};
const entered = {time: '2026-03-05T15:00:00Z', user: {id: 7, name: 'Ann Lee'}};
const outcomeOf = (id: number) => ({id, ...entered});
/**
 * Gives an answer that holds a time, counted back from the start of the test clock. Parts of an
 * hour work too: ago(4.4) lies 4 h 24 min back.
 */
const ago = (hours: number) => {
  const time = new Date(START.getTime() - hours * 3600_000).toISOString();
  return {...entered, answer: true, SelectionText: time, selectedIndex: -1};
};
const [yes, no] = [true, false].map((answer) => ({...entered, answer}));

/**
 * Outcomes: 9 is no candidate for the drug, and 10 is one. 50 is a STEMI, 51 is none, 52 is only for the catheter, and
 * 58 is a HEART score of intermediate risk.
 */
for (const [name, typeId, shown, answers, added] of [
  [
    'a stroke that became too late for the drug',
    2,
    '5h:00m',
    {5104: ago(5), stepFourOutcome: outcomeOf(10)},
    {stepOneOutcome: {id: 9, time: '2026-03-05T15:30:01Z'}},
  ],
  [
    'a STEMI that became too late for the drug',
    5,
    '13h:00m',
    {51040: ago(13), 53110: yes, stepThreeOutcome: outcomeOf(50)},
    {stepThreeSecondaryOutcome: {id: 52, time: '2026-03-05T15:00:00Z'}},
  ],
  [
    'a STEMI for the catheter',
    5,
    '2h:00m',
    {
      ...{51040: ago(2), 53110: yes, 54110: yes},
      ...{stepThreeOutcome: outcomeOf(50), stepThreeSecondaryOutcome: outcomeOf(52)},
    },
    {},
  ],
  [
    'a risk without findings',
    5,
    '13h:00m',
    {
      51040: ago(13),
      53110: no,
      53120: no,
      53130: no,
      stepThreeOutcome: outcomeOf(51),
      stepFiveOutcome: outcomeOf(58),
    },
    {},
  ],
] as const)
  test(`${name} is watched and taken over: clocks record only a limit that has passed, once`, async ({
    server,
    browser,
  }) => {
    await eventOfAnn(server, BOB, {typeId, answers, custom: PROGRESS});
    // Reads the first event on the server, which is enough because each of these tests makes a
    // single one.
    const stored = async () => (await server.control('/events'))[0].scenario.answers;
    const before = await stored();
    const bob = await phone(browser, server, BOB);
    const press = async (what: Locator) => {
      await comes(what);
      await what.click();
    };

    await bob.getByRole('tab', {name: 'Events'}).click();
    await press(bob.getByTestId('EventCard'));
    await comes(bob.getByText(shown));
    await passes(bob, 15); // meanwhile the event is read again
    // The time limit has already passed in the first two cases, and Bob's phone shows it. Someone
    // who merely watches must not write that down, so there is no upload and the answers are as
    // they were.
    expect([await uploadsTo(server), await stored()]).toEqual([0, before]);

    await bob.getByRole('tab', {name: 'Team'}).click();
    await press(button(bob, 'Take ownership of this event'));
    // this upload says who took the event over from whom
    await soon(bob, async () => expect(await uploadsTo(server)).toBe(1));
    await passes(bob, 15);
    // The count stays at 1, so the outcome that the clock adds must have gone out together with
    // the change of owner, and is not sent again as time goes on.
    expect(await uploadsTo(server)).toBe(1);
    const after = await stored();
    expect(after).toMatchObject({...before, ...added});
    // toMatchObject lets further answers pass, so the keys are compared as well. For the stroke
    // they must be 5104, stepFourOutcome and the new stepOneOutcome. In the last two cases nothing
    // is added, so the keys stay the same.
    expect(Object.keys(after).sort()).toEqual(Object.keys({...before, ...added}).sort());
  });

test('a drug that nobody ordered comes too late, while everybody looks at the lists', async ({
  server,
  browser,
}) => {
  const candidate = {stepFourOutcome: outcomeOf(10)};
  // 11.9 hours are 11 h 54 min, a few minutes short of the twelve after which the card changes.
  const stemi = {51040: ago(11.9), stepThreeOutcome: outcomeOf(50), stepFourOutcome: outcomeOf(54)};
  for (const event of [
    {typeId: 2, answers: {5104: ago(4.4), ...candidate}},
    {typeId: 2, answers: {5104: ago(4.3), stepFourOutcome: outcomeOf(11)}, custom: {tpaOrdered: true}},
    {typeId: 5, answers: stemi},
  ])
    await eventOfAnn(server, BOB, {...event, custom: {...PROGRESS, ...event.custom}});
  const phones = [await phone(browser, server, 'ann@north.example'), await phone(browser, server, BOB)];
  const {minutesPass, shows, press} = together(server, ...phones);
  // Looks for each text on both phones. A text that stood on two cards of one list would fail as
  // well, because toBeVisible accepts a single match only.
  const outcomes = (...texts: string[]) =>
    Promise.all(
      phones.flatMap((page) =>
        texts.map((text) =>
          expect(page.getByTestId('EventCard').getByText(text, {exact: true})).toBeVisible(),
        ),
      ),
    );
  for (const page of phones) {
    await page.getByRole('tab', {name: 'Events'}).click();
    await shows(page.getByTestId('EventCard').first());
  }
  await outcomes('PATIENT IS AN IV TPA CANDIDATE', 'CONSIDER IV TPA', 'STEMI-FIBRONLYTIC CANDIDATE');
  // Seven minutes take the first stroke from 4 h 24 min to 4 h 31 min and the heart attack from 11
  // h 54 min to 12 h 1 min, and both cards change. The second stroke, whose drug was ordered, gets
  // from 4 h 18 min to 4 h 25 min and keeps its card.
  await minutesPass(7);
  await outcomes('PATIENT IS NOT AN IV TPA CANDIDATE', 'CONSIDER IV TPA', 'STEMI-PCI ONLY');

  const [, bob] = phones;
  await press(bob!.getByTestId('EventCard').filter({hasText: 'NOT AN IV TPA'}));
  const document = bob!.getByTestId('EventDocument');
  // The document keeps the earlier outcome beside the new one, while the card in the list shows
  // just the latest.
  for (const text of ['PATIENT IS NOT AN IV TPA CANDIDATE', 'PATIENT IS AN IV TPA CANDIDATE'])
    await shows(document.getByText(text, {exact: true}));
});
