/**
 * The wrong patient is chosen, and corrected after ten minutes of work. Nothing of the first patient may stay: on the
 * owner's phone, on the server, or on the phone of a colleague who watches and then takes the event over.
 */
import type {Browser, Page} from '@playwright/test';

import type {TestServer} from '../server/testing';

import {button, expect, login, phone, START, test} from './app';
import {clock, findArrest, option, searchPatient, startCycle, together} from './code';
import {answerFirstSteps, findStemi, NO, YES} from './pathway';

const BOB = 'bob@north.example';

type Phones = ReturnType<typeof together>;

/**
 * Insists on a single result before it takes the first one, so a name that fits several patients
 * fails here instead of choosing the wrong one.
 */
async function choose(ann: Page, name: string): Promise<void> {
  await searchPatient(ann, name);
  await expect(ann.getByText('1 Results')).toBeVisible();
  await ann.getByTestId('0select').click();
}

/** Makes an event of Ann's that Bob watches from the tenth minute on. */
async function wrongPatient(
  {app: ann, server, browser}: {app: Page; server: TestServer; browser: Browser},
  typeId: number,
  name: string,
  work: (phones: Phones) => Promise<void>,
) {
  // The server stands at `START` while the phone begins a minute earlier. That minute is used up
  // by signing in and opening the event, because `pauseAt` below can only move forward. The reload
  // comes after the install, so the app starts on the fake clock.
  await server.control('/clock', {time: START.toISOString()});
  await ann.clock.install({time: new Date(START.getTime() - 60_000)});
  await ann.reload();
  await login(ann, 'ann@north.example');
  await ann.getByTestId(`StartScenario${typeId}`).click();
  // A code begins without a patient, so `name` is not used for type 3 and `work` chooses the
  // patient later.
  const isCode = typeId === 3;
  if (!isCode) await choose(ann, name);
  await expect(isCode ? button(ann, 'Adult') : ann.getByTestId(/^(stepButton1|1stepbutton1)$/)).toBeVisible();
  await ann.clock.pauseAt(START);
  const bob = await phone(browser, server, BOB);
  const phones = together(server, ann, bob);
  // The work and the ten minutes after it come before Bob is added to the event, so he first sees
  // it with the wrong patient's data already in it.
  await work(phones);
  await phones.minutesPass(10);

  const [{patient_scenario_id}] = await server.control('/events');
  // Ann signs in a second time through the server's interface, so that Bob is added without
  // touching the page under test.
  const sender = await server.signIn('ann@north.example');
  await sender.send('POST', '/patient/scenario/user/email', {patient_scenario_id, email: BOB});
  await bob.getByRole('tab', {name: 'Events'}).click();
  await phones.press(bob.getByTestId('EventCard'));
  await phones.shows(bob.getByRole('tab', {name: 'Team'}));
  // Ann's page comes back as `ann` along with the helpers that move both phones and the server
  // together. The tests need those from here on, since moving one page alone would let the clocks
  // drift apart.
  return {ann, bob, ...phones};
}

/**
 * The patient is reached by the box or by the strip, whichever the current screen has. `isFed`
 * stands for the case in which a second button, "Reset", has to confirm; only the sepsis test that
 * works by the record passes it.
 */
async function correct(ann: Page, name: string, isFed = false): Promise<void> {
  await ann.getByTestId('PatientBox').or(ann.getByTestId('PatientStrip').getByRole('button').first()).click();
  await button(ann, 'Reset Patient').click();
  if (isFed) await button(ann, 'Reset').click();
  await choose(ann, name);
}

/**
 * Matches the first patient's name, also in its short form "I Ber", and values that came with it.
 * Upper and lower case count as the same.
 */
const OF_BERG = /berg|I Ber|70001|room 214|102\.3|86\/50/i;

/**
 * Looks at the whole visible text of the pages and at the whole first event as JSON, so a leftover
 * in a field that no screen shows is found too. `soon` repeats the check, which gives uploads and
 * downloads time to arrive.
 */
async function expectNothingOf(first: RegExp, server: TestServer, {soon}: Phones, ...pages: Page[]) {
  await soon(async () => {
    for (const page of pages) expect(await page.locator('body').innerText()).not.toMatch(first);
    const [event] = await server.control('/events');
    expect(JSON.stringify(event)).not.toMatch(first);
  });
}

test('sepsis by the record: its outcome and readings are those of the right patient', async ({
  app,
  server,
  browser,
}) => {
  const fixtures = {app, server, browser};
  // The callback runs before `wrongPatient` has returned, so it works on `app`, the same page that
  // is later called `ann`.
  const {ann, bob, ...phones} = await wrongPatient(fixtures, 6, 'berg', async ({press, shows}) => {
    await press(app.getByTestId('stepButton1'));
    await press(button(app, 'Continue'));
    await press(button(app, 'Begin Evaluating for Infection'));
    await press(option(app, 2102, 'list'));
    await press(option(app, 2102, 1));
    await button(app, 'Close').last().click();
    await press(button(app, 'Continue'));
    await press(app.getByTestId('stepButton3'));
    await press(button(app, 'Continue'));
    await shows(app.getByText('PATIENT HAS SEVERE SEPSIS'));
  });
  await phones.shows(bob.getByText('SEVERE SEPSIS', {exact: true}));

  await correct(ann, 'marsh', true);
  await phones.shows(ann.getByTestId('stepButton1'));
  await expectNothingOf(OF_BERG, server, phones, ann, bob);
  // The outcome rested on the first patient's readings, so it has to fall back to pending on both
  // phones and not merely lose the name.
  for (const page of [ann, bob]) await expect(page.getByText('Outcome Pending')).toBeVisible();
  await expect(bob.getByText('Pneumonia')).toBeVisible(); // this was chosen by hand

  await bob.getByRole('tab', {name: 'Team'}).click();
  await phones.press(button(bob, 'Take ownership of this event'));
  await phones.press(bob.getByRole('tab', {name: 'Sepsis'}));
  await phones.press(bob.getByTestId('stepButton1'));
  // Bob now works with the second patient's own readings: 98.6 F leads to "NO SIRS", where the
  // first patient had ended in severe sepsis. This shows that the values were replaced and not
  // just removed.
  await phones.shows(bob.getByText('98.6 F'));
  await phones.shows(bob.getByText('NO SIRS'));
  await expectNothingOf(OF_BERG, server, phones, ann, bob);
});

const [SEPSIS, STROKE, HEART_ATTACK] = [1, 2, 5];

// Each row becomes a test of its own. `as const` keeps the rows as tuples, so that name, type and
// work keep their separate types in the loop.
for (const [name, typeId, work] of [
  [
    'sepsis by hand',
    SEPSIS,
    async (ann: Page) => {
      await ann.getByTestId('stepButton1').click();
      for (const [question, answer] of [
        [1101, YES],
        [1102, YES],
        [1103, NO],
        [1104, 2],
      ] as const)
        await option(ann, question, answer).click();
      await button(ann, 'Continue').click();
    },
  ],
  ['stroke', STROKE, (ann: Page) => answerFirstSteps(ann, 2)],
  ['heart attack', HEART_ATTACK, findStemi],
] as const)
  test(`${name}: all that was entered stays, with the name of the right patient`, async ({
    app,
    server,
    browser,
  }) => {
    const fixtures = {app, server, browser};
    // `pass` is handed on so that `findStemi` moves all clocks together; by default it would move
    // only the page it is given. The other two rows ignore it.
    const {ann, bob, ...phones} = await wrongPatient(fixtures, typeId, 'berg', ({pass}) => work(app, pass));
    const entered = async () => {
      const [{scenario}] = await server.control('/events');
      // Drops empty answers, so a key that is missing and a key without a value compare as equal.
      return Object.fromEntries(Object.entries(scenario.answers).filter(([, answer]) => answer));
    };
    const before = await entered();
    // Guards the comparisons below: two empty sets of answers would be equal as well.
    expect(Object.keys(before).length).toBeGreaterThan(3);
    // Leaves the event and opens it again from its card, so the correction starts from the list of
    // steps, where the strip shows the patient.
    await ann.getByTestId('HomeButton').click();
    await phones.press(ann.getByTestId('EventCard'));
    await phones.shows(ann.getByTestId('PatientStrip'));
    await correct(ann, 'marsh');
    await expectNothingOf(OF_BERG, server, phones, ann, bob);
    expect(await entered()).toEqual(before);
    await phones.shows(bob.getByText('J Mar'));

    await bob.getByRole('tab', {name: 'Team'}).click();
    await phones.press(button(bob, 'Take ownership of this event'));
    // With the ten minutes in `wrongPatient` this makes thirty since the steps were answered. The
    // heart attack text expected on Bob's phone must then carry the corrected name.
    await phones.minutesPass(20);
    if (typeId === HEART_ATTACK) await expect(bob.getByText('Heart Attack J Mar')).toBeVisible();
    await expectNothingOf(OF_BERG, server, phones, ann, bob);
    expect(await entered()).toEqual(before);
  });

test("a child's code: the weight is that of the right child, and nothing else changes", async ({
  app,
  server,
  browser,
}) => {
  const fixtures = {app, server, browser};
  const {ann, bob, ...phones} = await wrongPatient(fixtures, 3, '', async ({press, shows}) => {
    await findArrest(app, 'Pediatric (Weight-Based)');
    await startCycle(app);
    await press(app.getByTestId('PatientBox'));
    await choose(app, 'cole');
    await shows(app.getByText('14 KG'));
  });
  await button(ann, 'OK').click(); // the cycle is over
  const time = await clock(ann).textContent();
  await correct(ann, 'fenn');
  await phones.shows(ann.getByText('3.46 KG'));
  // `parseInt` stops at the "m", so "10m:05s" counts as 10 and whole minutes are compared. A clock
  // that had started again from zero would fail.
  expect(parseInt((await clock(ann).textContent())!)).toBeGreaterThanOrEqual(parseInt(time!));
  // The word boundary keeps a weight such as "114 kg" from counting as the first child's 14 kg.
  await expectNothingOf(/cole|70003|PEDS 7|\b14 kg/i, server, phones, ann, bob);
  await phones.soon(async () => {
    const [{scenario}] = await server.control('/events');
    // An array in `toMatchObject` must have the same length, so the history holds one entry, 3.46,
    // and the first child's 14 is gone from it.
    expect(scenario.answers[1000].history).toMatchObject([{answer: '3.46'}]);
  });
});

test('typed first and then found: the same patient, in no room until the owner says one', async ({
  app: ann,
  server,
  browser,
}) => {
  await ann.clock.install({time: new Date(START.getTime() - 60_000)});
  await ann.reload();
  await login(ann, 'ann@north.example');
  await ann.getByTestId('StartScenario6').click();
  await ann.getByTestId('manualTab').click();
  await ann.getByTestId('lastName').fill('Berg');
  await ann.getByTestId('room').fill('12');
  await button(ann, 'Save').click();
  await expect(ann.getByTestId('stepButton1')).toBeVisible();
  await ann.clock.pauseAt(START);
  const bob = await phone(browser, server, BOB);
  const {pass, soon, press, shows} = together(server, ann, bob);
  const [{patient_scenario_id}] = await server.control('/events');
  const sender = await server.signIn('ann@north.example');
  await sender.send('POST', '/patient/scenario/user/email', {patient_scenario_id, email: BOB});

  const openPatient = () => press(ann.getByTestId('PatientStrip').getByRole('button').first());
  await openPatient();
  await ann.getByTestId('searchTab').click();
  await choose(ann, 'Berg, I');
  await button(ann, 'OK').click();
  await press(ann.getByTestId('stepButton1'));
  await press(button(ann, 'Continue'));
  await bob.getByRole('tab', {name: 'Events'}).click();
  await pass(60);
  // `exact` matters here: with the typed room 12 still attached, the text would be longer and
  // would not match.
  await shows(bob.getByText('PT: I Ber', {exact: true}));

  // Leaves the patient out on purpose, so that the change of room below may alter the patient but
  // neither the answers nor `custom`.
  const care = async () => {
    const [{scenario}] = await server.control('/events');
    return {answers: scenario.answers, custom: scenario.custom};
  };
  const before = await care();
  expect(Object.keys(before.answers).length).toBeGreaterThan(3);
  await openPatient();
  await ann.getByTestId('room').fill('121');
  await button(ann, 'Save').click();
  await pass(60);
  await shows(bob.getByText('PT: I Ber | 121'));
  await soon(async () => expect(await care()).toEqual(before));
});
