/**
 * One shift on a ward. Three phones and the server use all areas of the app side by side, and their clocks go together.
 * In the evening the phones, the server and the mailed documents must agree.
 */
import type {Page} from '@playwright/test';

import {PASSWORD} from '../server/accounts';

import {
  acceptTerms,
  button,
  expect,
  login,
  newPhone,
  phone,
  run,
  setPin,
  showPage,
  signIn,
  START,
  startPage,
  test,
  typePin,
} from './app';
import {analyze, clock, enterWeight, option, startCycle, together} from './code';
import {
  answerFirstSteps,
  findStemi,
  meetCriteria,
  next,
  openEligibility,
  order,
  step,
  tick,
  YES,
} from './pathway';

/**
 * The ids under which the server knows the three; owners, members and pushes are compared with
 * them.
 */
const [ANN, BOB, CAT] = [7, 8, 9];
const [SEPSIS, STROKE, CODE, HEART_ATTACK] = [1, 2, 3, 5];

/**
 * The answers of the event that is open on a phone. The texts of clocks are left out, because each phone writes its
 * own.
 */
const answersOn = async (page: Page): Promise<object> =>
  withoutClocks(
    await page.evaluate(() => {
      // The store is found by trying module numbers until one exports setRuntime; its state holds
      // the open event.
      const load = (globalThis as any).__r;
      for (let id = 0; ; id++) if (load(id)?.setRuntime) return load(id).getState().scenario.answers;
    }),
  );

/**
 * The replacer drops the key "display" at any depth: {a: {display: "1m", value: 1}} becomes {a:
 * {value: 1}}. The trip through JSON also removes undefined fields, so both sides must pass
 * through here before they are compared.
 */
const withoutClocks = (answers: object) =>
  JSON.parse(JSON.stringify(answers, (key, value) => (key === 'display' ? undefined : value)));

/**
 * The mail names a user by id, while the phone writes the name and title; this table makes the two
 * comparable.
 */
const initials: Record<number, string> = {[ANN]: 'A LEE RN', [BOB]: 'B RAY MD', [CAT]: 'C MOE PA'};

/**
 * Drops empty parts and turns line breaks and runs of spaces into one space, so that a mail put
 * together from fields equals the text of a row on the screen.
 */
const inOneLine = (...texts: (string | null | undefined)[]) =>
  texts.filter(Boolean).join(' ').replace(/\s+/g, ' ');

/** All entries in a mailed document, such as "Arm drift? Yes 3/5/2026 10:00 CST by A LEE RN". */
const entriesOf = ({content}: any): string[] =>
  content.data
    .flatMap((section: any) => section.data)
    .filter((row: any) => row.user)
    .map(({text, answer, time, user}: any) => inOneLine(text, answer, time, 'by', initials[user.id]));

/** The same entries, as the phone shows them. */
const entriesShown = async (page: Page): Promise<string[]> => {
  // The pattern finds the part of a row that holds time and name; its parent also has the question
  // and the answer.
  const rows = page.getByText(/ CST by /).locator('xpath=..');
  return (await rows.allInnerTexts()).map((text) => inOneLine(text));
};

test('one shift on three phones, and all of them hold the same', async ({server, browser}) => {
  // The steps build on one another and can't be split into tests, so the one test gets four
  // minutes.
  test.setTimeout(240_000);
  await server.control('/clock', {time: START.toISOString()});
  await server.control('/account', {email: 'cat@north.example', features: ['Email']});
  const ann = await phone(browser, server, 'ann@north.example');
  const bob = await phone(browser, server, 'bob@north.example');
  const cat = await newPhone(browser, server);
  const {pass, minutesPass, soon, shows, press} = together(server, ann, bob, cat);

  // Keyed by kind of care, which works as long as the shift has one event of each kind; a second
  // one would hide the first.
  const events = async () =>
    Object.fromEntries((await server.control('/events')).map((event: any) => [event.scenario.typeId, event]));
  const startFor = async (page: Page, typeId: number, lastName: string) => {
    await press(page.getByTestId(`StartScenario${typeId}`));
    await press(page.getByTestId('manualTab'));
    await page.getByTestId('lastName').fill(lastName);
    await page.getByTestId('room').fill('12');
    await button(page, 'Save').click();
  };
  const member = (page: Page, text: string) => page.getByTestId('TeamMember').filter({hasText: text});
  const openCard = async (page: Page, text: string) => {
    await press(page.getByRole('tab', {name: 'Events'}));
    await press(page.getByTestId('EventCard').filter({hasText: text}));
  };
  /** The mailed entries, by kind of care. */
  const mailed: Record<number, string[]> = {};
  /** Checks that the phone shows what was mailed, and has the same answers as the server. */
  const agrees = async (page: Page, typeId: number) => {
    // The server's event is read once, and then the phone is given time to match it. What was
    // entered must therefore have reached the server before this is called.
    const event = (await events())[typeId];
    await soon(async () => expect(await answersOn(page)).toEqual(withoutClocks(event.scenario.answers)));
    // Closed sections are opened first, so that their entries can be read. The list of sections is
    // taken without waiting, which is why the answers are compared before it.
    for (const section of await page.getByTestId(/^section-/).all())
      if ((await section.getAttribute('aria-expanded')) === 'false') await section.click();
    // The order counts too. The mail of this kind of event must have been stored in mailed
    // beforehand.
    await soon(async () => expect(await entriesShown(page)).toEqual(mailed[typeId]));
  };
  const signOut = async (page: Page) => {
    await press(page.getByRole('tab', {name: 'Settings'}));
    await press(button(page, 'SIGN OUT'));
    await shows(page.getByText('Are you sure you want to sign out?'));
    await button(page, 'Sign Out').click();
    await shows(button(page, 'LOGIN'));
  };

  await test.step('Cat has her first day', async () => {
    await signIn(cat, 'cat@north.example');
    await setPin(cat, '2580');
    await acceptTerms(cat);
    await expect(startPage(cat)).toBeVisible();
    // Cat's clock stands at the server's time from here on and goes on when the test moves it.
    await cat.clock.pauseAt(START);
  });

  await test.step('in the morning she screens for sepsis', async () => {
    await startFor(cat, SEPSIS, 'Marsh');
    await press(cat.getByTestId('stepButton1'));
    // The place in the list is added to the first id: questions 1101 and 1102 get answer 0, and
    // 1103 and 1104 get answer 1.
    for (const [place, answer] of [0, 0, 1, 1].entries()) await option(cat, 1101 + place, answer).click();
    await next(cat);
    await press(button(cat, 'Begin Evaluating for Infection'));
    await tick(cat, 2101, 0);
    await next(cat);
    await shows(cat.getByText('Patient has Sepsis'));
  });

  await test.step('Ann’s stroke is a candidate for the drug', async () => {
    await startFor(ann, STROKE, 'Stone');
    await shows(ann.getByTestId('1stepbutton1'));
    await answerFirstSteps(ann, 5);
    await openEligibility(ann);
    await meetCriteria(ann);
    await next(ann);
    await option(ann, 5420, 0).click();
    await next(ann);
    await shows(ann.getByText('PATIENT IS AN IV TPA CANDIDATE'));
  });

  await test.step('Bob’s heart attack is on the way to the catheter', async () => {
    await startFor(bob, HEART_ATTACK, 'Hart');
    await shows(bob.getByTestId('1stepbutton1'));
    await findStemi(bob, pass);
    await step(bob, '4stepbutton1');
    await option(bob, 54110, YES).click();
    await next(bob);
    await shows(bob.getByText(/^Complete Checklist and provide PCI/));
    await order(bob, 54011, 54012, 54013, 54014, 54015);
    await option(bob, 54017, YES).click();
    await next(bob);
    await expect(bob.getByTestId('4stepbutton3')).toHaveText('Completed');
  });

  await test.step('an hour later his phone is locked', async () => {
    // The page is hidden before the time passes and shown after it, because the lock comes up on
    // the return from a long absence.
    await showPage(bob, false);
    await minutesPass(70);
    await showPage(bob, true);
    await shows(bob.getByText('Enter Pin for bob@north.example'));
  });

  await test.step('a child has no pulse: he starts at once, and signs in while compressions go on', async () => {
    await button(bob, 'RRT CODE').click();
    await press(button(bob, 'Pediatric (Weight-Based)'));
    await press(button(bob, 'CPR in Progress'));
    await pass(10); // the reminder of the heart attack has disappeared by then
    // The doses below follow from this weight.
    await enterWeight(bob, '12.5');
    await bob.getByTestId('PatientBox').click();
    await button(bob, 'Sign In to Add the Name').click();
    // No email is typed, so the form must already know that the phone is Bob's; the checks of the
    // owner below depend on it.
    await bob.getByPlaceholder('Password').fill(PASSWORD);
    await button(bob, 'LOGIN').click();
    await press(bob.getByTestId('manualTab'));
    await bob.getByTestId('lastName').fill('Little');
    await button(bob, 'Save').click();
  });

  await test.step('his colleagues come to it', async () => {
    await press(bob.getByRole('tab', {name: 'Team'}));
    for (const [page, id, name] of [
      [ann, ANN, 'Ann Lee'],
      [cat, CAT, 'Cat Moe'],
    ] as const) {
      // Cuts off the first name and the space, so "Ann Lee" is searched as "Lee". This relies on
      // first names of three letters.
      await bob.getByLabel('Search by Name').fill(name.slice(4));
      await press(button(bob, `Add ${name}`).first());
      const pushes = () => server.control('/pushes', {user_id: id});
      // The newest push may still be an older one, or there may be none yet, so it is awaited
      // before it is handed on.
      await soon(async () => expect((await pushes()).at(-1)?.data.type).toBe('EVENT_ADD'));
      // No push service reaches the browser; the message is taken from the server and given to the
      // app's handler directly.
      await run(page, 'handleNotification', (await pushes()).at(-1));
      await button(page, 'Go to Event').click();
    }
  });

  await test.step('Ann asks for the code, and has no network when Bob accepts: it stays his', async () => {
    await press(button(ann, 'Request Handoff'));
    await button(ann, 'OK').click();
    // The field still holds "Moe" from the last search, and Ann's row has to be found in the list.
    await bob.getByLabel('Search by Name').fill('');
    await press(member(bob, 'Handoff Requested'));
    await button(bob, 'Accept Handoff').click();
    await ann.context().setOffline(true);
    // Being offline stops new connections, and dropping the open socket lets the server notice at
    // once that Ann is gone. In the other order her phone could connect again in between.
    await server.control('/socket/drop', {user_id: ANN});
    await shows(bob.getByText('User is not connected and cannot accept the handoff request'));
    await button(bob, 'Yes').click(); // by now there is nobody to hand it to
    await shows(ann.getByText('Offline Mode: Data not synced'));
    expect((await events())[CODE].owner_id).toBe(BOB);
  });

  await test.step('he accepts again, and the server is the last to hear of it', async () => {
    // Two requests that would record the new owner get lost. Ann's phone therefore learns of the
    // handoff first, and the owner on the server has to be awaited further down.
    await server.control('/faults', {path: '/patient/scenario/take', drop: true, times: 2});
    await ann.context().setOffline(false);
    // The short timeout keeps one try brief, so that soon can repeat it while the connection comes
    // back.
    await soon(() => expect(button(bob, 'Accept Handoff')).toBeEnabled({timeout: 300}));
    await button(bob, 'Accept Handoff').click();
    await button(bob, 'Yes').click();
    await shows(ann.getByText('The handoff was accepted.'));
    await button(ann, 'OK').click();
    await soon(async () => expect((await events())[CODE].owner_id).toBe(ANN));
    await shows(button(bob, 'Request Handoff'));
    // Ann owns the code now, so her clock is the measure for the other two.
    for (const page of [bob, cat]) await expect(clock(page)).toHaveText((await clock(ann).textContent())!);
  });

  await test.step('in the lift there is no network', async () => {
    await ann.context().setOffline(true);
    await shows(ann.getByText('Offline Mode: Data not synced'));
    await analyze(ann, 'Defib');
    await button(ann, 'VFIB').click();
    await button(ann, 'Return to Compressions').click();
    await pass(3);
    // 2 J for each of the 12.5 kg make 25 J, and the button that the app offers for this step
    // reads 30J.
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
    // Bob must still see no dose. Otherwise the "Doses 1" below wouldn't show that it came over
    // when Ann's network returned.
    await expect(bob.getByTestId('MiniMedTimer-202')).toContainText('Doses 0');
    await ann.context().setOffline(false);
    for (const page of [bob, cat]) await shows(page.getByTestId('MiniMedTimer-202').getByText('Doses 1'));
  });

  await test.step('the child has a pulse again, and Bob’s phone lies in a pocket', async () => {
    await ann.getByTestId('EndCode').click();
    await button(ann, 'End').click();
    await press(button(ann, 'Patient Resuscitated'));
    for (const page of [bob, cat]) await shows(page.getByText('Post-Resuscitation Care 1'));
    await showPage(bob, false);
    await minutesPass(15);
    await showPage(bob, true);
    await shows(bob.getByText('Enter Pin for bob@north.example'));
    await typePin(bob, '1234');
    // The first end led into the care after resuscitation; this second one ends that care, too.
    await ann.getByTestId('EndCode').click();
    await button(ann, 'Yes').click();
    await press(button(ann, 'Skip'));
    await shows(ann.getByText('Post-Resuscitation Disposition'));
    await press(button(ann, 'Skip'));
    await shows(ann.getByText('Post-Resuscitation Checklist'));
  });

  await test.step('each mails the documents of their events', async () => {
    await press(button(ann, 'Document Menu'));
    await press(button(ann, 'Email Document'));
    await press(button(ann, 'Send Email'));
    await shows(ann.getByText('Email has been sent'));
    // The newest mail is taken, so it has to be read after the notice that it was sent and before
    // anybody mails again.
    mailed[CODE] = entriesOf((await server.control('/mails')).at(-1));
    // 0.125 mg is 0.01 mg for each of the 12.5 kg. Ann gave the dose without a network, so the
    // entry also shows that it reached the document with her name and a time.
    expect(mailed[CODE]).toContainEqual(
      expect.stringMatching(/^Epinephrine \(IV\/IO\) 0\.125mg 3\/5\/2026 [\d:]+ CST by A LEE RN$/),
    );
    await press(ann.getByTestId('HeaderBarBack'));
    await press(ann.getByTestId('HomeButton'));
    await press(cat.getByTestId('HomeButton'));
    for (const [page, typeId, text] of [
      [ann, STROKE, 'Stroke'],
      [bob, HEART_ATTACK, 'Heart Attack'],
      [cat, SEPSIS, 'Sepsis'],
    ] as const) {
      await openCard(page, text);
      await press(page.getByRole('tab', {name: 'Document'}));
      await press(button(page, 'Share'));
      await press(button(page, 'Email'));
      await press(button(page, 'SEND'));
      await shows(page.getByText('Email has been sent'));
      mailed[typeId] = entriesOf((await server.control('/mails')).at(-1));
      await press(button(page, 'Close'));
      await agrees(page, typeId);
    }
  });

  await test.step('all three hold the same code', async () => {
    // Ann mailed this document alone, and all three phones are measured against that one mail.
    for (const page of [ann, bob, cat]) {
      await press(page.getByTestId('HomeButton'));
      await openCard(page, 'Resuscitation');
      await agrees(page, CODE);
    }
    const {[SEPSIS]: sepsis, [STROKE]: stroke, [CODE]: code, [HEART_ATTACK]: heartAttack} = await events();
    // The code began as Bob's and must have ended as Ann's; the other three stay with whoever
    // started them.
    expect([sepsis, stroke, code, heartAttack].map((event) => event.owner_id)).toEqual([CAT, ANN, ANN, BOB]);
    // A plain sort compares numbers as text, which gives the right order here because the ids have
    // one digit.
    expect(code.members.sort()).toEqual([ANN, BOB, CAT]);
  });

  await test.step('in the evening Ann signs out, and Cat finds her own events on that phone, and nothing else', async () => {
    await press(ann.getByTestId('HomeButton'));
    await signOut(ann);
    // Looks through every stored value, whatever its key, for the first letters of Ann's patient
    // Stone in quotes. Nothing of the kind may stay on the phone for the next user.
    expect(
      await ann.evaluate(() => Object.values(localStorage).filter((text) => text.includes('"Sto"'))),
    ).toEqual([]);
    await login(ann, 'cat@north.example');
    await shows(startPage(ann));
    await ann.reload();
    await shows(ann.getByText('Enter Pin for cat@north.example'));
    // Cat set this PIN on her own phone, so it must have come to Ann's phone with the account.
    await typePin(ann, '2580');
    await openCard(ann, 'Sepsis');
    await press(ann.getByRole('tab', {name: 'Document'}));
    await agrees(ann, SEPSIS);
    await press(ann.getByTestId('HomeButton'));
    await press(ann.getByRole('tab', {name: 'Events'}));
    await shows(ann.getByTestId('EventCard').filter({hasText: 'Resuscitation'}));
    // Her sepsis and the code she was a member of; Ann's stroke and Bob's heart attack must not be
    // listed.
    await expect(ann.getByTestId('EventCard')).toHaveCount(2);
  });

  await test.step('Ann signs in again, and finds hers', async () => {
    await signOut(ann);
    await login(ann, 'ann@north.example');
    await openCard(ann, 'Stroke');
    await press(ann.getByRole('tab', {name: 'Document'}));
    // The patient was gone from the phone's storage after the sign-out, so the answers have to
    // come back from the server.
    await agrees(ann, STROKE);
  });
});
