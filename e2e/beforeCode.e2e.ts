/*
 * Checks the page on which a team enters, during a running code, what was done before it. Entries
 * are added, edited and removed by touch, then compared in three places: the rows on the screen,
 * the event sent to the server and, for a child, the mailed document. The page's clock stands
 * still after the start, so each wait for the app has to be made with `passes` or a helper that
 * moves the clock. The code starts at 16:00 UTC, which the screen shows as 10:00 CST, so an entry
 * at 09:40 reaches the server as 15:40.
 */
import type {Page} from '@playwright/test';

import {button, expect, run, test} from './app';
import {clock, comes, enterWeight, option, passes, startCompressions} from './code';

// Playwright's `tap` throws in a context without touch.
test.use({hasTouch: true});

/** Opens the page from the document of a code. The first cycle has been running for ten seconds. */
async function openPage(app: Page, patient: string): Promise<void> {
  await startCompressions(app, patient);
  // A child's code asks for the weight before it goes on; an adult's doesn't.
  if (patient !== 'Adult') await enterWeight(app, '12.5');
  await passes(app, 10);
  await app.getByTestId('FooterDocument').tap();
  await passes(app, 1);
  await app.getByTestId('add-Pre-Doc Interventions').tap();
  await passes(app, 1);
}

/** Saves the entry with a time in the hour before. */
async function saveAt(app: Page, minute: string): Promise<void> {
  await app.getByTestId('dateTimeField').tap();
  await passes(app, 1); // the picker draws its lists step by step
  // Hour 09 is the one before the code's start at 10:00 CST, so any minute chosen here lies before
  // the code.
  await app.getByRole('radio', {name: 'Hour 09'}).tap();
  await app.getByRole('radio', {name: `Minute ${minute}`}).tap();
  await button(app, 'Confirm').tap();
  await button(app, 'Save').tap();
  await passes(app, 1);
}

/** What the server knows about the time before the code: question, minute and answer. */
const rows = ({document}: any): unknown[] =>
  document
    .filter(({step}: {step: number}) => step === 8)
    .map(({question_id, time, answer_id}: {question_id: number; time: string; answer_id: number[]}) => [
      question_id,
      time.slice(11, 16),
      answer_id,
    ]);

/**
 * Finds a row by the beginning of its text, so the time and the name may be left out. The text is
 * read as a regular expression: a question mark that is meant literally needs a backslash, as in
 * `Pulse\\?`.
 */
const row = (app: Page, text: string) => app.getByRole('button', {name: new RegExp(`^${text}`)});

test('what was done for an adult before a running code is added, edited and removed, and the code goes on', async ({
  app,
  sentEvent,
}) => {
  await openPage(app, 'Adult');
  await button(app, 'CPR Start').tap();
  await saveAt(app, '40');
  await button(app, 'CPR Stop').tap();
  await saveAt(app, '41');
  // These four ask for a choice before the time. Epi for an adult has a fixed dose, so it is
  // entered separately below, and with 09:45 it falls before the Amio already saved at 09:46.
  for (const [name, choice, minute] of [
    ['Pulse', 'No', '42'],
    ['Rhythm', 'VFIB', '43'],
    ['Shock', '200J', '44'],
    ['Amio', '300 mg', '46'],
  ] as const) {
    await button(app, name).tap();
    await app.getByRole('radio', {name: choice, exact: true}).tap();
    await saveAt(app, minute);
  }
  await button(app, 'Epi').tap();
  await saveAt(app, '45');

  // The comment is written on the 300 mg entry first. Editing then changes both dose and time,
  // from 300 mg at 09:46 to 150 mg at 09:47, and the comment must survive that.
  await row(app, 'Amiodarone, 300 mg').tap();
  await button(app, 'Add Comment').tap();
  await app.keyboard.type('By the ambulance');
  await button(app, 'Save').tap();
  await button(app, 'Edit').tap();
  await app.getByRole('radio', {name: '150 mg', exact: true}).tap();
  await saveAt(app, '47');
  await row(app, 'Epinephrine 1mg').tap();
  await button(app, 'Edit').tap();
  await button(app, 'Remove').tap();

  await button(app, 'DONE').tap();
  await app.getByTestId('section-Pre-Doc Interventions').tap();
  // The removed epinephrine keeps its row and is marked as deleted, while the edited amiodarone
  // shows its new dose and time.
  for (const text of [
    'CPR Initiated, Initiated, 3/5/2026 09:40 CST by A LEE RN',
    'CPR Stopped, Yes, 3/5/2026 09:41 CST by A LEE RN',
    'Pulse\\?, No, 3/5/2026 09:42 CST by A LEE RN',
    "Patient's Heart Rhythm, VFIB, 3/5/2026 09:43 CST by A LEE RN",
    'Clear and Deliver Shock, 200 Joules, 3/5/2026 09:44 CST by A LEE RN',
    'Epinephrine 1mg, 1 mg, 3/5/2026 09:45 CST by A LEE RN, deleted',
    'Amiodarone, 150 mg, 3/5/2026 09:47 CST by A LEE RN',
  ]) {
    await expect(row(app, text)).toHaveCount(1);
  }
  await expect(app.getByText('By the ambulance')).toBeVisible();

  // the clocks of the code have gone on meanwhile
  const before = await clock(app).textContent();
  await passes(app, 5);
  await expect(clock(app)).not.toHaveText(before!);
  await app.getByText('Resuscitation', {exact: true}).tap();
  await expect(option(app, 200, 'time')).toBeVisible();

  // Each poll moves the page's clock by a second, which gives the app its chance to send. The old
  // amiodarone entry is found under a key with its first time, 15:46, although the entry itself
  // now says 15:47.
  await expect.poll(sentEvent).toMatchObject({
    answers: {
      902: {answer: [{time: '2026-03-05T15:40:00Z'}]},
      904: {history: [{value: 1, time: '2026-03-05T15:43:00Z'}]},
      905: {history: [{value: 200, time: '2026-03-05T15:44:00Z'}]},
      906: {answer: [{dosage: '1 mg', time: '2026-03-05T15:45:00Z'}]},
      907: {answer: [{dosage: '150 mg', answer_id: 110, time: '2026-03-05T15:47:00Z'}]},
      // what was corrected stays readable, with its comments
      EVENT_DOC_COMMENTS: {'907-0-2026-03-05T15:46:00Z': [{text: 'By the ambulance'}]},
      EVENT_DOC_DELETED_ENTRIES: {'907-0-2026-03-05T15:46:00Z': {row: {answer: '300 mg'}}},
    },
  });
  // The server's rows keep the removed epinephrine at 15:45. Amiodarone has one row, with the
  // corrected answer and time; the 300 mg are not among them. The order counts in this comparison.
  expect(rows(await sentEvent())).toEqual([
    [102, '15:42', [2]],
    [200, '15:40', [1]],
    [204, '15:41', [1]],
    [300, '15:43', [18]],
    [301, '15:44', [1]],
    [202, '15:45', [109]],
    [203, '15:47', [110]],
  ]);
});

test('what was done for a child before a code is in its document, also in the one that is mailed', async ({
  app,
  server,
  sentEvent,
}) => {
  await openPage(app, 'Pediatric (Weight-Based)');
  await button(app, 'Epi').tap();
  // For a child the dose is typed instead of chosen. The route may stay empty, as it does for Amio
  // below.
  await option(app, 906, 'dose').fill('0.12');
  await option(app, 906, 'route').fill('IO');
  await saveAt(app, '40');
  await button(app, 'Amio').tap();
  await option(app, 907, 'dose').fill('60');
  await saveAt(app, '41');
  await button(app, 'Shock').tap();
  await option(app, 905, 'joules').fill('25');
  await saveAt(app, '42');
  await button(app, 'Pulse').tap();
  await app.getByRole('radio', {name: '< 60 bpm with instability'}).tap();
  await saveAt(app, '43');

  await row(app, 'Epinephrine, 0.12 mg IO').tap();
  await button(app, 'Edit').tap();
  // An entry without a dose can't be saved.
  await option(app, 906, 'dose').fill('');
  await expect(button(app, 'Save')).toBeDisabled();
  await option(app, 906, 'dose').fill('0.1');
  await saveAt(app, '44');
  await row(app, 'Amiodarone, 60 mg').tap();
  await button(app, 'Edit').tap();
  await button(app, 'Remove').tap();

  // In `60 mg ?` the question mark makes the space before it optional: without a route the answer
  // ends in a space, which the button's name may or may not keep.
  for (const text of [
    'Pulse\\?, < 60 bpm with instability, 3/5/2026 09:43 CST by A LEE RN',
    'Clear and Deliver Shock, 25 Joules, 3/5/2026 09:42 CST by A LEE RN',
    'Epinephrine, 0.1 mg IO, 3/5/2026 09:44 CST by A LEE RN',
    'Amiodarone, 60 mg ?, 3/5/2026 09:41 CST by A LEE RN, deleted',
  ]) {
    await expect(row(app, text)).toHaveCount(1);
  }
  expect(rows(await sentEvent())).toEqual([
    [102, '15:43', [2]],
    [301, '15:42', [1]],
    [202, '15:44', [1]],
    [203, '15:41', [1]],
  ]);

  // Sets the patient directly, because a code without one would ask for a name before its last
  // page.
  await run(app, 'setPatientInfo', 'AB', '4', 'North Main Campus', {first_name: 'Ada', last_name: 'Bell'});
  await app.getByText('Resuscitation', {exact: true}).tap();
  await expect(option(app, 200, 'time')).toBeVisible();
  await app.getByTestId('EndCode').tap();
  await button(app, 'End').tap();
  // The clock stands still between touches, so every page on the way to the end gets a second to
  // appear.
  await passes(app, 1);
  await button(app, 'Patient Deceased').tap();
  await passes(app, 1);
  await button(app, 'Confirm').tap();
  await passes(app, 1);
  await button(app, 'Save').tap();
  await passes(app, 1);
  await app.getByTestId('DocumentMenuButton').tap();
  await button(app, 'Email Document').tap();
  await passes(app, 1);
  await app.getByTestId('MailAddress').fill('bob@north.example');
  await button(app, 'Send Email').tap();
  await comes(app.getByText('Email has been sent'));
  const [{content}] = await server.control('/mails');
  const at = (minute: string) => `3/5/2026 09:${minute} CST`;
  // The mail tells more than the server's rows: the corrected epinephrine appears twice, as 0.12
  // mg at 09:40 marked as deleted by Ann Lee, and as 0.1 mg at 09:44. The lines go by time, and
  // their number has to match as well.
  expect(content.data[0].data).toMatchObject([
    {text: 'Epinephrine', answer: '0.12 mg IO', time: at('40'), deleted: {user: {name: 'Ann Lee'}}},
    {text: 'Amiodarone', answer: '60 mg ', time: at('41'), deleted: {user: {name: 'Ann Lee'}}},
    {text: 'Clear and Deliver Shock', answer: '25 Joules', time: at('42')},
    {text: 'Pulse?', answer: '< 60 bpm with instability', time: at('43')},
    {text: 'Epinephrine', answer: '0.1 mg IO', time: at('44'), deleted: null},
  ]);
});
