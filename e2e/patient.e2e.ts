/*
 * Checks that the patient form never holds up the care around it, and that what is entered there
 * arrives. In the tests with a code, the form is opened while the clock of the code runs on, and
 * the results are read from the event that was sent. The last test instead changes one event from
 * two devices of the same user while a colleague looks on.
 */
import type {Page} from '@playwright/test';

import {button, expect, phone, test} from './app';
import {
  analyze,
  clock,
  enterWeight,
  joinCompressions,
  option,
  passes,
  searchPatient,
  startCompressions,
  startCycle,
  together,
} from './code';
import {startPathway} from './pathway';

const openPatient = (app: Page) => app.getByTestId('PatientBox').click();

test('a patient is found in the record while compressions go on', async ({app, server, sentEvent}) => {
  await startCompressions(app, 'Pediatric (Weight-Based)');
  await passes(app, 10);
  await openPatient(app);
  // Fragments of two parts of the name are enough to narrow the search to one patient.
  await searchPatient(app, 'co li');
  await expect(app.getByText('1 Results')).toBeVisible();
  await passes(app, 10);
  // The hold is set before the tap, so the answer from the record is kept back while "Home" is
  // pressed. It is released only after the clock has shown 20 seconds, the two steps of 10.
  await server.control('/faults', {path: '/external/patient', hold: true});
  await app.getByTestId('0select').click();
  await button(app, 'Home').click(); // the code can't wait for the record
  await expect(clock(app)).toHaveText('0m:20s');
  await server.control('/faults/release');

  // The form is closed by now, yet the late answer must still fill in the patient and also set
  // answer 1000, the weight, to 14.
  await expect
    .poll(sentEvent)
    .toMatchObject({patient: {last_name: 'Cole', emr_patient_id: '70003'}, answers: {1000: {answer: '14'}}});
  await expect(app.getByTestId('PatientBox')).toHaveText('Cole, L 14 KG');
  await expect(option(app, 200, 'time')).toBeVisible();

  await openPatient(app);
  // Data from the record can't be edited in the form; the way to another patient is the reset,
  // which leads back to the search.
  await expect(app.getByTestId('lastName')).not.toBeEditable();
  await expect(app.getByTestId('mrn')).toHaveValue('1070003');
  await button(app, 'Reset Patient').click();
  await expect(app.getByTestId('searchTextBox')).toBeVisible();
});

test('a patient is typed in while compressions go on', async ({app, sentEvent}) => {
  await startCompressions(app, 'Pediatric (Weight-Based)');
  await enterWeight(app, '12');
  await openPatient(app);
  await app.getByTestId('manualTab').click();
  await app.getByTestId('lastName').fill('Marsh');
  // Typed key by key and without slashes, as on a number pad. February 30 has all its digits but
  // does not exist, so only "Save" brings up the message.
  await app.getByTestId('dob').pressSequentially('02302020');
  await app.getByTestId('room').fill('7');
  // The field already holds the 12 entered before, and typing key by key would add to it. The keys
  // of "12.5" also pass through "12.", which must not lose the point.
  await app.getByTestId('weight').fill('');
  await app.getByTestId('weight').pressSequentially('12.5');
  await passes(app, 30);
  await button(app, 'Save').click();
  await expect(app.getByText('Invalid date. Please Try Again.')).toBeVisible();

  await app.getByTestId('dob').fill('02/28/2020');
  await button(app, 'Save').click();
  await expect(app.getByTestId('PatientBox')).toHaveText('Marsh 12.5 KG');
  // The 30 seconds spent in the form, and the refused save, have cost the code no time.
  await expect(clock(app)).toHaveText('0m:30s');
  await expect
    .poll(sentEvent)
    .toMatchObject({patient: {last_name: 'Marsh', room: '7'}, answers: {1000: {answer: '12.5'}}});
});

test('who is called away from the form because a drug is due finds the typed text again', async ({app}) => {
  await joinCompressions(app);
  await analyze(app, 'Defib');
  const nextCycle = async () => {
    await button(app, 'PEA').click();
    await passes(app, 1); // a double tap on the rhythm must not start a cycle
    await startCycle(app);
  };
  await nextCycle();
  await button(app, 'Epinephrine: 1mg START').click();
  await passes(app, 120);
  await button(app, 'OK').click();
  await nextCycle();

  await openPatient(app);
  await app.getByTestId('manualTab').click();
  await app.getByTestId('lastName').fill('Marsh');
  // Since the drug was started, 120, 1 and 60 seconds have passed, about three minutes, and its
  // button is back in place of the form.
  await passes(app, 60);
  await expect(button(app, 'Epinephrine: 1mg START')).toBeVisible();
  await openPatient(app);
  // The form comes back with its text and without a tap on the manual tab, because it was
  // interrupted and not closed.
  await expect(app.getByTestId('lastName')).toHaveValue('Marsh');

  // Closing by hand is different: it discards the text, so the manual form is empty the next time.
  await app.getByTestId('closePatientInfo').click();
  await openPatient(app);
  await app.getByTestId('manualTab').click();
  await expect(app.getByTestId('lastName')).toHaveValue('');
});

test('a name that is corrected on a tablet and a room that the phone tells late both hold, also for a colleague', async ({
  app: ann,
  server,
  browser,
}) => {
  await startPathway(ann, 5);
  const tablet = await phone(browser, server, 'ann@north.example');
  const bob = await phone(browser, server, 'bob@north.example');
  const {minutesPass, soon, press} = together(server, ann, tablet, bob);
  const [{patient_scenario_id}] = await server.control('/events');
  const sender = await server.signIn('ann@north.example');
  await sender.send('POST', '/patient/scenario/user/email', {
    patient_scenario_id,
    email: 'bob@north.example',
  });
  // Both open the event before anything changes, so they hold the old name and room, Marsh in 12,
  // when the edits begin.
  for (const page of [tablet, bob]) {
    await page.getByRole('tab', {name: 'Events'}).click();
    await press(page.getByTestId('EventCard'));
  }
  const change = async (page: Page, field: string, text: string) => {
    await press(page.getByTestId('PatientStrip').getByRole('button').first());
    await page.getByTestId(field).fill(text);
    await button(page, 'Save').click();
  };

  // The phone saves room 14 without a connection, and ten minutes later the tablet, which knows
  // nothing of it, saves the new name. The older change reaches the server last.
  await ann.context().setOffline(true);
  await change(ann, 'room', '14');
  await minutesPass(10);
  await change(tablet, 'lastName', 'Diaz');
  await minutesPass(10);
  await ann.context().setOffline(false);
  await soon(async () => {
    const [{scenario}] = await server.control('/events');
    // Neither save may undo the other. The name also shows in `initials`, and the room is held
    // both in the event and in its patient, so all the copies have to agree.
    expect(scenario).toMatchObject({initials: 'Dia', room: '14', patient: {last_name: 'Diaz', room: '14'}});
  });
  await minutesPass(2);
  await soon(async () => {
    for (const page of [ann, tablet, bob]) {
      // Needs "Dia" as a whole word, which "Diaz" is not, and a separate 14 anywhere after it;
      // `[^]*` also runs across line breaks.
      expect(await page.locator('body').innerText()).toMatch(/\bDia\s[^]*\b14\b/);
    }
  });
});
