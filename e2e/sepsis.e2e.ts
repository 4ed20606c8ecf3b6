/** Sepsis from the first suspicion to the infection, with and without the medical record. */
import type {Locator, Page} from '@playwright/test';

import type {TestServer} from '../server/testing';

import {button, call, expect, login, run, test} from './app';
import {option} from './code';

const ANN = 7; // her id on the server
/**
 * The ids of the four questions of the screen. `screen` takes its answers in this order.
 */
const [TEMPERATURE, HEART_RATE, BREATHS, WHITE_CELLS] = [1101, 1102, 1103, 1104];
const SKIN = 2101;
/**
 * Places of the answers within a question, not values of their own. NO and PENDING are both 1,
 * because the white cells have other answers than the rest.
 */
const [YES, NO, PENDING, NORMAL] = [0, 1, 1, 2];

const next = (app: Page) => button(app, 'Continue').click();
const step = (app: Page, number: number) => app.getByTestId(`stepButton${number}`);

async function startSepsis(app: Page, typeId: number, patient = {}): Promise<void> {
  // Begins from a fresh page and waits for the start screen after the login, so that the event is
  // created in an app that is ready for it.
  await app.reload();
  await login(app, 'ann@north.example');
  await expect(app.getByTestId('StartScenario2')).toBeVisible();
  await run(app, 'create', {typeId, ownerId: ANN, initials: 'J D', room: '12', patient});
}

async function screen(app: Page, ...answers: number[]): Promise<void> {
  await startSepsis(app, 1);
  await call(app, 'navigate', 'SepsisSteps');
  await step(app, 1).click();
  const questions = [TEMPERATURE, HEART_RATE, BREATHS, WHITE_CELLS];
  for (const [place, answer] of answers.entries()) {
    // Checked before each answer: nobody can go on until the last question is answered. After the
    // loop, `next` waits for the button.
    await expect(button(app, 'Continue')).toHaveCount(0);
    await option(app, questions[place]!, answer).click();
  }
  await next(app);
}

test('without SIRS the event is done after its first step', async ({app}) => {
  // One criterion of four, with the white cells known to be normal, is not enough, since SIRS
  // takes two.
  await screen(app, NO, YES, NO, NORMAL);
  await expect(app.getByText('This patient does not have SIRS')).toBeVisible();
  await next(app);
  await expect(app.getByText('PATIENT DOES NOT HAVE SIRS')).toBeVisible();
  await expect(step(app, 2)).toBeDisabled();
  await expect(step(app, 1)).toHaveText('Completed');
});

test('one criterion may be SIRS while white cells are pending; a sign of infection makes it sepsis', async ({
  app,
}) => {
  // One criterion is met and the white cells could still be the second. The steps later show this
  // as 1/3, as just three of the four are known.
  await screen(app, YES, NO, NO, PENDING);
  await expect(app.getByText('Patient May Have SIRS')).toBeVisible();
  await app.getByRole('checkbox', {name: 'Lactate'}).click();
  await button(app, 'Begin Evaluating for Infection').click();
  // The first press opens the list of the signs, the second picks one. `last()` takes the Close of
  // the list when another one lies beneath it.
  await option(app, SKIN, 'list').click();
  await option(app, SKIN, 0).click();
  await button(app, 'Close').last().click();
  await next(app);
  await call(app, 'navigate', 'SepsisSteps');
  await expect(app.getByText('1/3 SIRS - WBC PENDING')).toBeVisible();
  await expect(app.getByText('PATIENT HAS SEPSIS')).toBeVisible();
});

/** Asks the record system again, and waits until the screen is back. */
async function refresh(app: Page, shown: Locator): Promise<void> {
  await app.getByText('Refresh').click();
  // The old screen must be gone first. Without this wait, the next line would accept it before the
  // new answer has arrived.
  await expect(shown).toHaveCount(0);
  await expect(shown).toBeVisible();
}

async function openFed(app: Page, patientId: string): Promise<void> {
  await startSepsis(app, 6, {emr_patient_id: patientId});
  await call(app, 'navigate', 'SepsisStepsEMR');
  await refresh(app, step(app, 1));
  await step(app, 1).click();
}

test('other vitals of the record are other answers, and another time zero', async ({app}) => {
  await openFed(app, '70001');
  await expect(app.getByText('102.3 F')).toBeVisible();
  // This test runs on the real clock, so a minute may turn over on the way: 0m and 1m are both
  // right.
  await expect(app.getByText(/^1h : [01]m$/)).toBeVisible();
  await app.getByTestId('vitalSets').click();
  await app.getByRole('radio', {name: /T 98.4, HR 84, RR 16/}).click();
  await expect(app.getByText('98.4 F')).toBeVisible();
  await expect(app.getByText('NO SIRS')).toBeVisible();
  // With normal vitals there is no SIRS, and so no time zero to count from.
  await expect(app.getByText(/^1h : [01]m$/)).toHaveCount(0);
  await next(app);
  await expect(step(app, 2)).toBeDisabled();
});

const HOUR = 3_600_000;
const read_at = new Date(Date.now() - HOUR).toISOString();
/**
 * The place in the list picks the type: 1 is the temperature, 2 the heart rate, 4 the breaths. The
 * heart rate of 98 is above 90 and the one criterion that is met.
 */
const vitals = ['98.4', '98', '16'].map((reading, place) => ({
  vitals_type_id: [1, 2, 4][place],
  reading,
  read_at,
}));
/**
 * Uses the faults of the test server to put a complete reply in place of the record. It holds for
 * 100 requests, so an earlier reply has to be cleared before another takes over.
 */
const answerRecord = (server: TestServer, labs: object[], read: object[] = vitals) =>
  server.control('/faults', {
    ...{path: 'external/patient', status: 200, times: 100},
    body: {vitals: read, labs},
  });

test('a refresh moves a pending white-cell count on, and keeps what was answered by hand', async ({
  app,
  server,
}) => {
  await answerRecord(server, []);
  await openFed(app, '70005');
  await expect(app.getByText('MAY HAVE SIRS')).toBeVisible();
  await app.getByTestId(`question-${BREATHS}-0`).click();
  // Exact, because "MAY HAVE SIRS" also contains the word. Breaths answered by hand make the
  // second criterion next to the heart rate.
  await expect(app.getByText('SIRS', {exact: true})).toBeVisible();
  // Takes the second criterion away again, so that the SIRS after the refresh has to come from the
  // white cells: 15.2 is above the limit of 12.
  await app.getByTestId(`question-${BREATHS}-1`).click();
  await server.control('/faults/clear');
  await answerRecord(server, [{LabID: 1, InternalAnalyteID: 9, Value: '15.2', LabDate: read_at}]);
  await refresh(app, app.getByText('SIRS Screen'));
  await expect(app.getByText('15.2 Count')).toBeVisible();
  await expect(app.getByText('SIRS', {exact: true})).toBeVisible();
});

test('a chosen set of vitals that the record has lost is to be chosen anew', async ({app, server}) => {
  const warning = app.getByText('Previously selected vitals are no longer available.');
  const now = Date.now();
  // Readings are matched to types by place, and those left out at the end are absent: `readAt(60,
  // '102.3', '118')` is a set without breaths.
  const readAt = (minutes: number, ...readings: string[]) =>
    readings.map((reading, place) => ({
      vitals_type_id: [1, 2, 4][place],
      reading,
      read_at: new Date(now - minutes * 60_000).toISOString(),
    }));
  const complete = readAt(90, '98.4', '84', '16');
  await answerRecord(server, [], [...complete, ...readAt(60, '102.3', '118')]);
  await openFed(app, '70005');
  await button(app, 'No').click(); // to the newer ones: they are chosen in the list
  await app.getByTestId('vitalSets').click();
  await app.getByRole('radio', {name: /T 102.3/}).click();
  await expect(app.getByText('102.3 F')).toBeVisible();
  await server.control('/faults/clear');
  // The set from 90 minutes ago stays, the chosen one from 60 is gone, and one from 30 is new. The
  // app must ask for a choice rather than quietly take another set.
  await answerRecord(server, [], [...complete, ...readAt(30, '101.5', '95', '22')]);
  await refresh(app, app.getByText('SIRS Screen'));
  await expect(warning).toBeVisible();
  await app.getByTestId('vitalSets').click();
  await app.getByRole('radio', {name: /T 101.5/}).click();
  await expect(app.getByText('101.5 F')).toBeVisible();
  // The warning goes away with the new choice, without another refresh.
  await expect(warning).toHaveCount(0);
});
