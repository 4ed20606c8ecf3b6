/**
 * Two codes from the first touch to the mailed document. The times are seconds since the start. The expected results
 * were calculated by hand, so every wrong second, dose or total shows.
 */
import type {Page} from '@playwright/test';

import {button, expect, test} from './app';
import {
  analyze,
  clock,
  comes,
  enterWeight,
  findArrest,
  mailedLines,
  namePatient,
  option,
  passes,
  searchPatient,
  serverRows,
  startCode,
  startCycle,
} from './code';

/** Goes from the rhythm to the next cycle, in eleven seconds. */
async function shock(app: Page, rhythm: string, energy: string): Promise<void> {
  // Called at 35, this chooses the rhythm at 40 and the energy at 43, shocks at 45 and starts the
  // cycle at 46. A changed pause here moves the later times that both tests expect.
  await passes(app, 5);
  await button(app, rhythm).click();
  await button(app, 'Return to Compressions').click();
  await passes(app, 3);
  await expect(button(app, 'Done')).toBeDisabled();
  await app.getByRole('radio', {name: energy, exact: true}).click();
  await button(app, 'Done').click();
  await passes(app, 2);
  // Two quick presses still have to leave one shock: the expected rows hold a single 10413 for
  // this second.
  await button(app, 'Clear and Deliver Shock').dblclick();
  await passes(app, 1);
  await startCycle(app);
}

/**
 * Answers the prompt that is due 120 seconds after a cycle's start, at 166 for the one begun at
 * 46. The second of the OK is recorded as Compressions Stopped.
 */
async function acknowledgeEndOfCycle(app: Page): Promise<void> {
  await expect(app.getByText('Stop Compressions')).toBeVisible();
  await button(app, 'OK').click();
}

/** Finds the patient in the hospital's record. A code without a patient asks for one before its last page. */
async function findPatient(app: Page): Promise<void> {
  await searchPatient(app, 'co li');
  await app.getByTestId('0select').click();
  // The next page has to be there before the caller presses its Skip button.
  await comes(app.getByText('Transferred To'));
}

test('an adult: three shocks, both drugs, a pulse that is lost once more, and the staff', async ({
  app,
  server,
  sentEvent,
}) => {
  await startCode(app);
  // The answers fall at 5 and 10. The missing pulse at 10 starts the pulseless time, from which
  // the clock and the first-dose times are counted.
  await findArrest(app, 'Adult', 5); // 10
  await passes(app, 5);
  await startCycle(app); // 15
  await passes(app, 20);
  await analyze(app, 'Defib'); // 35
  await shock(app, 'VFIB', '120J'); // the cycle starts at 46
  await expect(button(app, 'Unlock Epinephrine')).toBeVisible();
  await passes(app, 120);
  await acknowledgeEndOfCycle(app); // 166
  await shock(app, 'VTACH', '200J'); // 177
  await passes(app, 3);
  await button(app, 'Epinephrine: 1mg START').click(); // 180
  await expect(button(app, 'Unlock Amiodarone')).toBeVisible();
  await passes(app, 117);
  await acknowledgeEndOfCycle(app); // 297
  await shock(app, 'VFIB', '360J'); // 308
  await passes(app, 3);
  // The last epinephrine was at 180 and it is now 311. Of the 180 seconds until the next dose 131
  // are gone, which leaves 49.
  await expect(option(app, 202, 'time')).toHaveText('0m:49s');
  await button(app, 'Amiodarone: 300mg START').click(); // 311
  await passes(app, 60);
  // 371 - 10 = 361 seconds since the pulse was found missing. The new cycles and doses haven't set
  // this clock back.
  await expect(clock(app)).toHaveText('6m:01s');
  await button(app, 'Epinephrine: 1mg START').click(); // 371
  await passes(app, 57);
  await acknowledgeEndOfCycle(app); // 428
  await passes(app, 5);
  await button(app, 'Has Pulse').click();
  await button(app, 'End').click(); // 433
  // 433 - 10 = 423 seconds. The pulseless time ends with this button, not with Patient
  // Resuscitated seven seconds later.
  await expect(app.getByText('Resuscitation completed after 7m:03s')).toBeVisible();
  await passes(app, 7);
  await button(app, 'Patient Resuscitated').click(); // 440

  await passes(app, 60);
  // The clock now counts down: 20 minutes of care since 440, less the 60 seconds that have passed.
  await expect(clock(app)).toHaveText('19m:00s');
  await button(app, 'Lost Pulse').click(); // 500
  await passes(app, 10);
  await button(app, 'Yes').click(); // 510
  await passes(app, 5);
  // The clock counts from the lost pulse at 500, not from the Yes at 510, so it shows 15 seconds
  // and not 5.
  await expect(clock(app)).toHaveText('0m:15s');
  await startCycle(app); // 515
  await passes(app, 25);
  // The code ends in the middle of a cycle. That stops the compressions too, so a 204 row is
  // expected at 540, without a rhythm after it.
  await app.getByTestId('EndCode').click();
  await button(app, 'End').click(); // 540
  // Both spells without a pulse count: 423 + 40 = 463 seconds. The 67 seconds between them don't.
  await expect(app.getByText('Resuscitation completed after 7m:43s')).toBeVisible();
  await passes(app, 2);
  await button(app, 'Patient Resuscitated').click(); // 542
  await passes(app, 3);
  await app.getByTestId('EndCode').click();
  await button(app, 'Yes').click(); // 545

  await passes(app, 5);
  await option(app, 501, 0).fill('Ann Archer');
  await option(app, 501, 5).fill('Bo Reed');
  await button(app, 'Save').click(); // 550
  await namePatient(app);
  await app.getByRole('radio', {name: 'ED', exact: true}).click();
  await button(app, 'Save').click(); // 551

  // The rows may arrive after the last click, so they are asked for until they match. The 802 rows
  // hold a cycle's seconds of compressions without the pause for the rhythm: 15 to 35 and 40 to 45
  // give 25, then 46 to 166 and 171 to 176 give 125. The rows 801, 805 and 806 count from 10 to
  // the first shock, epinephrine and amiodarone: 35, 170 and 301.
  await expect
    .poll(async () => serverRows(await sentEvent()))
    .toEqual([
      '1 100 9 @5',
      '1 102 2 @10',
      '1 103 1 @10',
      '1 103 2 @433',
      '1 103 1 @500',
      '1 103 2 @540',
      '2 200 1 @15',
      '2 200 1 @46',
      '2 200 1 @177',
      '2 200 1 @308',
      '2 200 1 @515',
      '2 202 1 mg @180',
      '2 202 1 mg @371',
      '2 203 300 mg @311',
      '2 204 1 @35',
      '2 204 1 @166',
      '2 204 1 @297',
      '2 204 1 @428',
      '2 204 1 @540',
      '3 300 19 @171',
      '3 300 18 @302',
      '3 300 25 @433',
      '3 300 18 @40',
      '3 10412 1 @40',
      '3 301 1 @43',
      '3 10413 1 @45',
      '3 10412 1 @171',
      '3 301 1 @174',
      '3 10413 1 @176',
      '3 10412 1 @302',
      '3 301 1 @305',
      '3 10413 1 @307',
      '5 outcome 13 @440',
      '5 outcome 13 @542',
      '5 501 11106 Ann Archer @550',
      '5 501 11111 Bo Reed @550',
      '6 602 1 @500',
      '7 700 1 @440',
      '7 700 2 @500',
      '7 700 1 @542',
      '7 700 2 @545',
      '7 702 1 @440',
      '7 702 1 @542',
      '9 1001 2 @0',
      '10 1010 1 ED @551',
      '804 @10',
      '800 5 @15',
      '802 25 @15',
      '802 125 @46',
      '802 125 @177',
      '802 120 @308',
      '802 25 @515',
      '801 35 @45',
      '805 170 @180',
      '806 301 @311',
      '803 423 @433',
      '803 40 @540',
    ]);
  // The mail puts the steps under headings and adds totals. Care lasted from 440 to 500 and from
  // 542 to 545, together 63 seconds or 1m:03s. The fourth rhythm check found a pulse, so four
  // checks make only three shocks.
  expect(await mailedLines(app, server)).toEqual([
    '# Initial Assessment',
    '0 Patient Type: Adult',
    '5 Is patient breathing?: Not Breathing',
    '10 Pulse?: No',
    '# Cycle 1',
    '15 CPR Initiated: Yes',
    '35 Compressions Stopped: Yes',
    '35 Device Attached and Analyzing: Defib: Yes',
    '40 Select Rhythm: VFIB',
    '40 Return to Compressions: Yes',
    '43 Charge to: 120 Joules',
    '45 Clear and Deliver Shock: Yes',
    '# Cycle 2',
    '46 CPR Resumed: Yes',
    '166 Compressions Stopped: Yes',
    '171 Select Rhythm: VTACH',
    '171 Return to Compressions: Yes',
    '174 Charge to: 200 Joules',
    '176 Clear and Deliver Shock: Yes',
    '# Cycle 3',
    '177 CPR Resumed: Yes',
    '180 Epinephrine: 1 mg',
    '297 Compressions Stopped: Yes',
    '302 Select Rhythm: VFIB',
    '302 Return to Compressions: Yes',
    '305 Charge to: 360 Joules',
    '307 Clear and Deliver Shock: Yes',
    '# Cycle 4',
    '308 CPR Resumed: Yes',
    '311 Amiodarone: 300 mg',
    '371 Epinephrine: 1 mg',
    '428 Compressions Stopped: Yes',
    '433 Select Rhythm: Has Pulse',
    '440 Patient Resuscitated',
    'Time Spent Pulseless: 7m:03s',
    '# Post-Resuscitation Care 1',
    '440 Post-Resuscitation Care Initiated: Yes',
    '500 Lost Pulse',
    '# Cycle 5',
    '515 CPR Resumed: Yes',
    '540 Compressions Stopped: Yes',
    '542 Patient Resuscitated',
    'Time Spent Pulseless: 0m:40s',
    '# Post-Resuscitation Care 2',
    '542 Post-Resuscitation Care Initiated: Yes',
    '# Outcome',
    '440 Patient Resuscitated',
    '542 Patient Resuscitated',
    '# Resuscitation Staff',
    '550 Lead Running Resuscitation: Ann Archer',
    '550 Recorder: Bo Reed',
    '# Post-Resuscitation Disposition',
    '551 Transferred To: ED',
    '# Totals',
    'Total Time Pulseless: 7m:43s',
    'Total Epinephrine Doses Given: 2',
    'Total Amiodarone Doses Given: 1',
    'Total Shocks Given: 3',
    'Total Unstable Patient Time: 0s',
    'Total Post-Resuscitation Care Time: 1m:03s',
  ]);
});

test('a child of 12.5 kg: an AED first, then a defibrillator, and a death', async ({
  app,
  server,
  sentEvent,
}) => {
  await startCode(app);
  await findArrest(app, 'Pediatric (Weight-Based)', 5); // 10
  await passes(app, 2);
  await startCycle(app); // 12
  await passes(app, 8);
  await enterWeight(app, '12.5'); // 20
  await passes(app, 10);
  await analyze(app, 'AED'); // 30
  await passes(app, 30);
  // Each press of plus records one shock of the AED at that second. The cycle goes on meanwhile:
  // the shocks at 60 and 90 both stand under Cycle 1.
  await option(app, 301, 'plus').click(); // 60
  await passes(app, 30);
  await expect(button(app, 'Unlock Epinephrine')).toBeVisible();
  await option(app, 301, 'plus').click(); // 90
  await passes(app, 5);
  // 12.5 kg at 0.01 mg per kg make 0.125 mg, and at 0.1 mg per ml that is 1.25 ml.
  await expect(option(app, 202, 'dose')).toHaveText('0.125mg | 1.25ml');
  await option(app, 202, 'start').click(); // 95
  await passes(app, 25);
  await button(app, 'Defib Arrived').click();
  await passes(app, 2);
  await button(app, 'Ok').click(); // 122
  await shock(app, 'VFIB', '50J (4J/kg)'); // 133
  await passes(app, 2);
  // 12.5 kg at 5 mg per kg make 62.5 mg, which is 1.25 ml at 50 mg per ml.
  await expect(option(app, 203, 'dose')).toHaveText('62.5mg | 1.25ml');
  await option(app, 203, 'start').click(); // 135
  await passes(app, 65);
  await app.getByTestId('EndCode').click();
  await button(app, 'End').click(); // 200
  await expect(app.getByText('Resuscitation completed after 3m:10s')).toBeVisible();
  await passes(app, 3);
  await button(app, 'Patient Deceased').dblclick(); // 203
  await passes(app, 4);
  // The death is recorded at 203, when it was chosen; the four seconds until Confirm don't move
  // it.
  await button(app, 'Confirm').click();
  await expect(app.getByText('Resuscitation Staff')).toBeVisible();
  await expect(clock(app)).toHaveText('-- : --');
  await button(app, 'Skip').click();
  await findPatient(app);
  await button(app, 'Skip').click();
  await expect.poll(sentEvent).toMatchObject({
    patient: {last_name: 'Cole', emr_patient_id: '70003'},
    answers: {1000: {answer: '12.5'}}, // the weight that the team has entered counts more than the one in the record
  });

  // The wait for the AED isn't taken off the compressions: 802 counts 12 to 122 and 127 to 132,
  // which is 110 + 5 = 115. The last cycle, 133 to 200, gives 67.
  await expect
    .poll(async () => serverRows(await sentEvent()))
    .toEqual([
      '1 100 9 @5',
      '1 102 2 @10',
      '1 103 1 @10',
      '1 103 2 @200',
      '2 200 1 @12',
      '2 200 1 @133',
      '2 202 0.125mg | 1.25ml @95',
      '2 203 62.5mg | 1.25ml @135',
      '2 204 1 @30',
      '2 204 1 @200',
      '3 300 18 @127',
      '3 10413 1 @60',
      '3 10413 1 @90',
      '3 10412 1 @127',
      '3 301 1 @130',
      '3 10413 1 @132',
      '5 outcome 14 @203',
      '9 1000 1 12.5 @20',
      '9 1001 1 @0',
      '804 @10',
      '800 2 @12',
      '802 115 @12',
      '802 67 @133',
      '801 50 @60',
      '805 85 @95',
      '806 125 @135',
      '803 190 @200',
    ]);
  // Staff and disposition were skipped, so their headings are missing. The three shocks are two of
  // the AED and one of the defibrillator, and 200 - 10 = 190 seconds make 3m:10s.
  expect(await mailedLines(app, server)).toEqual([
    '# Initial Assessment',
    '0 Patient Type: Pediatric',
    '5 Is patient breathing?: Not Breathing',
    '10 Has Pulse?: No',
    '# Cycle 1',
    '12 CPR Initiated: Yes',
    '20 Actual Weight Entry: 12.5 KG',
    '30 Compressions Stopped: Yes',
    '30 Device Attached and Analyzing: AED: Yes',
    '60 Clear and Deliver Shock: Yes',
    '90 Clear and Deliver Shock: Yes',
    '95 Epinephrine (IV/IO): 0.125mg',
    '122 Device Attached and Analyzing: Defib: Yes',
    '127 Select Rhythm: VFIB',
    '127 Return to Compressions: Yes',
    '130 Defibrillator Charge to: 50 Joules',
    '132 Clear and Deliver Shock: Yes',
    '# Cycle 2',
    '133 CPR Resumed: Yes',
    '135 Amiodarone: 62.5mg',
    '200 Compressions Stopped: Yes',
    '203 Patient Deceased',
    'Time Spent Pulseless: 3m:10s',
    '# Outcome',
    '203 Patient Deceased',
    '# Totals',
    'Total Time Pulseless: 3m:10s',
    'Total Epinephrine Doses Given: 1',
    'Total Amiodarone Doses Given: 1',
    'Total Shocks Given: 3',
    'Total Unstable Patient Time: 0s',
    'Total Post-Resuscitation Care Time: 0s',
  ]);
});
