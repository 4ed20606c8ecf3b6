/** Sepsis from the first suspicion to both bundles, entered by hand and read from the medical record. */
import type {Locator, Page} from '@playwright/test';

import {button, call, expect, login, run, START, test} from './app';
import {option, passes} from './code';

const ANN = 7; // her id on the server
const [YES, NO] = [0, 1];
/**
 * In seconds; the clock of the page takes milliseconds.
 */
const HOUR = 3600;
const RED = 'rgb(200, 11, 45)';
const GREEN = 'rgb(45, 182, 114)';

const next = (app: Page, name = 'Continue') => button(app, name).click();
const step = (app: Page, number: number) => app.getByTestId(`stepButton${number}`);
/**
 * The line with the time zero. Its colour tells how the treatment stands: red when time runs
 * short, green when the part that is due is done.
 */
const clock = (app: Page) => app.getByTestId('PatientStrip').getByText('Time Zero:');
/**
 * One after the other, since an answer may bring up the question that the next one needs.
 */
const press = async (app: Page, ...answers: [question: number, place: number | string][]) => {
  for (const answer of answers) await option(app, ...answer).click();
};

async function start(app: Page, typeId: number, record?: object): Promise<void> {
  // The clock is installed a minute early and keeps running during the reload and the login, whose
  // timers need it. `pauseAt` then stops it exactly at START. It can't go back, so all the steps
  // between have to fit into that minute.
  await app.clock.install({time: new Date(START.getTime() - 60_000)});
  await app.reload();
  await login(app, 'ann@north.example');
  await expect(app.getByTestId('StartScenario1')).toBeVisible();
  const patient = record && {emr_patient_id: '70001'};
  await run(app, 'create', {typeId, ownerId: ANN, initials: 'J D', room: '12', patient});
  // The record is handed to the app after the event exists and before its steps are opened, so
  // they show its readings from the start.
  if (record) await run(app, 'setFullPatient', record);
  await call(app, 'navigate', record ? 'SepsisStepsEMR' : 'SepsisSteps');
  await expect(step(app, 1)).toBeVisible();
  await app.clock.pauseAt(START);
}

async function nameInfection(app: Page): Promise<void> {
  await press(app, [2102, 'list'], [2102, 1]);
  await button(app, 'Close').last().click();
  await next(app);
  await expect(app.getByText('Patient has Sepsis')).toBeVisible();
}

test('by hand: severe sepsis by its lactate, treated within three and six hours', async ({app}) => {
  await start(app, 1);
  await step(app, 1).click();
  await press(app, [1101, YES], [1102, YES], [1103, NO], [1104, 2]);
  await next(app);
  await next(app, 'Begin Evaluating for Infection');
  await nameInfection(app);
  // Naming the infection doesn't complete this step: without the answers below there is no way on.
  await expect(button(app, 'Continue')).toHaveCount(0);
  await press(app, [2163, 0], [2164, 'time']);
  await next(app, 'Confirm');
  await next(app);
  await expect(step(app, 2)).toHaveText('Completed');

  await step(app, 3).click();
  // No to the first question, so it is the lactate alone that makes the sepsis severe.
  await press(app, [3102, NO], [3103, 1]);
  await next(app);
  await expect(app.getByText('This Patient Has Severe Sepsis')).toBeVisible();
  await next(app, 'Begin Treatment Bundle');
  await expect(app.getByText('PATIENT HAS SEVERE SEPSIS')).toBeVisible();
  await expect(step(app, 3)).toHaveText('Completed');

  // 2.5 x 3600 x 1000 = 9,000,000 ms. `fastForward` fires each due timer at most once, instead of
  // every tick of these hours. The line is not red yet at two and a half hours, but is two seconds
  // later, half an hour before the first bundle is due.
  await app.clock.fastForward(2.5 * HOUR * 1000);
  await expect(clock(app)).not.toHaveCSS('color', RED);
  await passes(app, 2);
  await expect(clock(app)).toHaveCSS('color', RED);

  await step(app, 4).click();
  await expect(app.getByText('Initial Lactate level is ≥ 2')).toBeVisible();
  await press(app, [4103, 0], [4104, 0], [4101, 0]);
  await passes(app, 1);
  // Green already with the answers for three hours, while those for six hours are still open on
  // the next page.
  await expect(clock(app)).toHaveCSS('color', GREEN);
  await next(app);
  await press(app, [4105, NO], [4114, 0]);
  await next(app);
  await expect(app.getByText('BUNDLES COMPLETE')).toBeVisible();
  await expect(step(app, 4)).toHaveText('Completed');
});

/** Presses while a field is in use. The press leaves it, and what that stores is `shown` before the finger is up. */
async function leaveBy(app: Page, question: number, shown: Locator): Promise<void> {
  // A plain click would let go at once. Kept apart, the button goes up after the field has been
  // left and the page redrawn, when the answer may have moved or been drawn anew under the finger.
  await option(app, question, 0).hover();
  await app.mouse.down();
  await expect(shown).toBeVisible();
  await app.mouse.up();
}

test('the press that leaves a weight or a name counts, too', async ({app}) => {
  await start(app, 1);
  await call(app, 'navigate', 'EvaluateSevereSepsis');
  await press(app, [3102, YES]);
  await call(app, 'navigate', 'ThreeHourBundle');
  await press(app, [4103, 0]);
  const weight = app.getByTestId('PatientWeight').getByRole('textbox');
  await weight.fill('60');
  // Leaving the field stores the weight, and the volume follows from it: 60 x 30 = 1800.
  await leaveBy(app, 4102, app.getByText('60 kg x 30 mls = 1800 mls'));
  await expect(option(app, 4102, 0)).toBeChecked();
  // Puts the last tap on the same answer that is pressed next, so that a guard against double taps
  // would have the chance to swallow it.
  await press(app, [4103, 0]);
  await weight.fill('70');
  await leaveBy(app, 4103, app.getByText('70 kg x 30 mls = 2100 mls')); // where the last tap was
  await expect(option(app, 4103, 0)).toBeChecked();

  await call(app, 'navigate', 'InfectionResult');
  await app.getByTestId('ProviderNotified').getByRole('textbox').fill('Dr. Reed');
  await leaveBy(app, 2163, app.getByTestId('ProviderNotified2')); // a field for one more name comes below
  await expect(option(app, 2163, 0)).toBeChecked();
});

/**
 * Minutes from START, negative for the past: `at(-60)` is an hour before it.
 */
const at = (minutes: number) => new Date(START.getTime() + minutes * 60_000).toISOString();
const given = (InternalTypeID: number, minutes: number) => ({
  ...{InternalTypeID, administered: true, created_date: at(minutes)},
  ...{start_date: at(minutes), administered_on: at(minutes)},
});
/** Pneumonia with a low blood pressure, an hour ago. */
const record = {
  vitals: Object.entries({1: '102.3', 2: '118', 4: '26', 5: '86/50', 13: '68400'}).map(([type, reading]) => ({
    ...{vitals_type_id: Number(type), reading},
    read_at: at(-60),
  })),
  labs: [
    {LabID: 1, InternalAnalyteID: 9, Value: '15.2', LabDate: at(-50)},
    {LabID: 2, InternalAnalyteID: 6, Value: '4.2', LabDate: at(-50)},
    {LabID: 3, InternalTypeID: 7, Value: '', LabDate: at(-50)},
  ],
  iv_med_orders: [given(9, -40)],
};

test('from the record: septic shock, with the bolus that its weight asks for', async ({app}) => {
  await start(app, 6, record);
  await step(app, 1).click();
  // No question is answered by hand here: the readings of the record are enough to go on.
  await next(app);
  await next(app, 'Begin Evaluating for Infection');
  // Exactly an hour, because the vitals were read 60 minutes before the stopped clock.
  await expect(app.getByText('1h : 0m')).toBeVisible();
  await nameInfection(app);
  await press(app, [2163, 0]);
  await next(app);
  await expect(step(app, 2)).toHaveText('Completed');

  await step(app, 3).click();
  await expect(app.getByText('Criteria Met?')).toBeVisible();
  await press(app, [3102, 'readings']);
  // the list closes, and the ranges of the lactate appear under the thumb
  await option(app, 3102, 'reading-0').dblclick({position: {x: 300, y: 24}});
  await expect(option(app, 3102, 'reading-0')).toHaveCount(0);
  await expect(option(app, 3103, 2)).toBeChecked();
  await next(app);
  await expect(app.getByText('PATIENT HAS SEPTIC SHOCK')).toBeVisible();

  await step(app, 4).click();
  await expect(app.getByText('Patient has Septic Shock')).toBeVisible();
  // The reading of 68400 shows as 68 kg, and the volume uses the rounded weight: 68 x 30 = 2040,
  // not 68.4 x 30 = 2052.
  await expect(app.getByText('68 kg x 30 mls = 2040 mls')).toBeVisible();
  // The one answer given by hand before the line turns green. In the test by hand it took three on
  // this page; here the labs and the order of the record count.
  await press(app, [4102, 0]);
  await passes(app, 1);
  await expect(clock(app)).toHaveCSS('color', GREEN);
  await next(app);
  await press(app, [4115, YES], [4105, NO], [4114, 0]);
  await next(app);
  // Septic shock has this further page of answers, which the severe sepsis above did not ask for.
  await press(app, [4110, 0], [4112, 0]);
  await next(app);
  await expect(app.getByText('BUNDLES COMPLETE')).toBeVisible();
  await expect(step(app, 4)).toHaveText('Completed');
});
