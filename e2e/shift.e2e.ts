/** One shift on a ward: three phones, whose clocks go together, use the areas of the app side by side. */
import type {Page} from '@playwright/test';

import {PASSWORD} from '../server/accounts';

import {button, expect, login, phone, run, showPage, test, typePin} from './app';
import {analyze, clock, enterWeight, option, startCycle, together} from './code';
import {answerFirstSteps, meetCriteria, next, openEligibility} from './pathway';

const [ANN, BOB, CAT] = [7, 8, 9];
const [SEPSIS, STROKE, CODE] = [1, 2, 3];

test.use({actionTimeout: 5000});

/** The answers of the event that is open on a phone. */
const answersOn = (page: Page): Promise<object> =>
  page.evaluate(() => {
    const load = (globalThis as any).__r;
    for (let id = 0; ; id++) if (load(id)?.setRuntime) return load(id).getState().scenario.answers;
  });

/** Without the texts of running timers, which each phone writes for itself. */
const entries = (answers: object) =>
  JSON.parse(JSON.stringify(answers, (key, value) => (key === 'display' ? undefined : value)));

test('sepsis, a stroke and a child’s code on three phones, and all of them hold the same', async ({
  server,
  browser,
}) => {
  test.setTimeout(180_000);
  await server.control('/reset');
  await server.control('/account', {email: 'cat@north.example', eula: true, pin: 1234});
  const ann = await phone(browser, server, 'ann@north.example');
  const bob = await phone(browser, server, 'bob@north.example');
  const cat = await phone(browser, server, 'cat@north.example');
  const {pass, soon, shows, press} = together(ann, bob, cat);
  const events = async () =>
    Object.fromEntries((await server.control('/events')).map((event: any) => [event.scenario.typeId, event]));
  const startFor = async (page: Page, typeId: number, lastName: string) => {
    await page.getByTestId(`StartScenario${typeId}`).click();
    await press(page.getByTestId('manualTab'));
    await page.getByTestId('lastName').fill(lastName);
    await page.getByTestId('room').fill('12');
    await button(page, 'Save').click();
  };

  // in the morning Bob's phone is locked, and Cat screens for sepsis
  await bob.reload();
  await shows(bob.getByText('Enter Pin for bob@north.example'));
  await startFor(cat, SEPSIS, 'Marsh');
  await press(cat.getByTestId('stepButton1'));
  for (const [place, answer] of [0, 0, 1, 1].entries()) await option(cat, 1101 + place, answer).click();
  await next(cat);
  await press(button(cat, 'Begin Evaluating for Infection'));
  await press(cat.getByTestId('stepButton2'));
  await option(cat, 2101, 'list').click();
  await option(cat, 2101, 0).click();
  await button(cat, 'Close').last().click();
  await next(cat);
  await shows(cat.getByText('Patient has Sepsis'));

  // Ann's stroke is a candidate for the drug
  await startFor(ann, STROKE, 'Stone');
  await shows(ann.getByTestId('1stepbutton1'));
  await answerFirstSteps(ann, 5);
  await openEligibility(ann);
  await meetCriteria(ann);
  await next(ann);
  await option(ann, 5420, 0).click();
  await next(ann);
  await shows(ann.getByText('PATIENT IS AN IV TPA CANDIDATE'));

  // a child without a pulse: Bob starts at once, and signs in while compressions go on
  await button(bob, 'RRT CODE').click();
  await press(button(bob, 'Pediatric (Weight-Based)'));
  await press(button(bob, 'CPR in Progress'));
  await pass(5);
  await enterWeight(bob, '12.5');
  await bob.getByTestId('PatientBox').click();
  await bob.getByPlaceholder('Password').fill(PASSWORD);
  await button(bob, 'LOGIN').click();
  await press(bob.getByTestId('manualTab'));
  await bob.getByTestId('lastName').fill('Little');
  await button(bob, 'Save').click();

  // the colleagues come to it
  await press(bob.getByRole('tab', {name: 'Team'}));
  for (const [page, id, name] of [
    [ann, ANN, 'Ann Lee'],
    [cat, CAT, 'Cat Moe'],
  ] as const) {
    await bob.getByLabel('Search by Name').fill(name.slice(4));
    await press(button(bob, `Add ${name}`).first());
    const pushes = () => server.control('/pushes', {user_id: id});
    await soon(async () => expect((await pushes()).at(-1)?.data.type).toBe('EVENT_ADD'));
    await run(page, 'handleNotification', (await pushes()).at(-1));
    await button(page, 'Go to Event').click();
  }

  // Ann takes the code over, and Cat watches
  await press(button(ann, 'Request Handoff'));
  await button(ann, 'OK').click();
  await bob.getByLabel('Search by Name').fill('');
  await press(bob.getByTestId('TeamMember').filter({hasText: 'Handoff Requested'}));
  await button(bob, 'Accept Handoff').click();
  await button(bob, 'Yes').click();
  await shows(ann.getByText('The handoff was accepted.'));
  await button(ann, 'OK').click();
  await soon(async () => expect((await events())[CODE].owner_id).toBe(ANN));
  await shows(clock(cat));
  for (const page of [bob, cat]) await expect(clock(page)).toHaveText((await clock(ann).textContent())!);

  // in the lift there is no network
  await ann.context().setOffline(true);
  await shows(ann.getByText('Offline Mode: Data not synced'));
  await analyze(ann, 'Defib');
  await button(ann, 'VFIB').click();
  await button(ann, 'Return to Compressions').click();
  await pass(3);
  await ann.getByRole('radio', {name: '30J (2J/kg)'}).click();
  await button(ann, 'Done').click();
  await pass(2);
  await button(ann, 'Clear and Deliver Shock').dblclick();
  await pass(1);
  await startCycle(ann);
  await press(button(ann, 'Unlock Epinephrine'));
  await press(button(ann, 'Ok'));
  await press(option(ann, 202, 'start'));
  await pass(10);
  await expect(bob.getByTestId('MiniMedTimer-202')).toContainText('Doses 0');
  await ann.context().setOffline(false);
  for (const page of [bob, cat]) await shows(page.getByTestId('MiniMedTimer-202').getByText('Doses 1'));

  // the child has a pulse again, and Bob's phone lies in a pocket
  await ann.getByTestId('EndCode').click();
  await button(ann, 'End').click();
  await press(button(ann, 'Patient Resuscitated'));
  for (const page of [bob, cat]) await shows(page.getByText('Post-Resuscitation Care 1'));
  await showPage(bob, false);
  await Promise.all([ann, bob, cat].map((page) => page.clock.fastForward(15 * 60_000)));
  await showPage(bob, true);
  await shows(bob.getByText('Enter Pin for bob@north.example'));
  await typePin(bob, '1234');
  await ann.getByTestId('EndCode').click();
  await button(ann, 'Yes').click();
  await press(button(ann, 'Skip'));
  await shows(ann.getByText('Post-Resuscitation Disposition'));
  await press(button(ann, 'Skip'));
  await shows(ann.getByText('Post-Resuscitation Checklist'));

  // in the evening Ann signs out, and in again
  await press(ann.getByTestId('HomeButton'));
  await pass(1);
  await press(ann.getByRole('tab', {name: 'Settings'}));
  await press(button(ann, 'SIGN OUT'));
  await shows(ann.getByText('Are you sure you want to sign out?'));
  await button(ann, 'Sign Out').click();
  await shows(button(ann, 'LOGIN'));
  await login(ann, 'ann@north.example');
  await shows(ann.getByText('Start a New Event'));
  const {[SEPSIS]: sepsis, [STROKE]: stroke, [CODE]: code} = await events();
  expect([sepsis.owner_id, stroke.owner_id, code.owner_id]).toEqual([CAT, ANN, ANN]);
  expect(code.members.sort()).toEqual([ANN, BOB, CAT]);
  const holds = (page: Page, event: typeof code) =>
    soon(async () => expect(entries(await answersOn(page))).toEqual(entries(event.scenario.answers)));
  const openCard = async (page: Page, text: string) => {
    await press(page.getByRole('tab', {name: 'Events'}));
    await press(page.getByTestId('EventCard').filter({hasText: text}));
  };
  await openCard(ann, 'Stroke');
  await holds(ann, stroke);
  await press(ann.getByTestId('HomeButton'));
  for (const page of [ann, bob]) await openCard(page, 'Resuscitation');
  for (const page of [ann, bob, cat]) {
    await holds(page, code);
    await page.getByTestId('section-Cycle 1').click();
    await shows(page.getByText(/by B RAY MD$/).first());
  }
  await openCard(cat, 'Sepsis');
  await holds(cat, sepsis);
});
