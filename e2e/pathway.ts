/** The steps of a stroke or a heart attack, as a team answers them by touch. */
import type {Page} from '@playwright/test';

import type {TestServer} from '../server/testing';

import {button, expect, login, START} from './app';
import {option, passes} from './code';

export const [YES, NO] = [0, 1];

/** Starts a new event of Ann's, and opens its list of steps. The clock stops at `START`. */
export async function startPathway(app: Page, typeId: number): Promise<void> {
  await app.clock.install({time: new Date(START.getTime() - 60_000)});
  await app.reload();
  await login(app, 'ann@north.example');
  await app.getByTestId(`StartScenario${typeId}`).click();
  await app.getByTestId('manualTab').click();
  await app.getByTestId('lastName').fill('Marsh');
  await app.getByTestId('room').fill('12');
  await button(app, 'Save').click();
  await expect(app.getByTestId('1stepbutton1')).toBeVisible();
  await app.clock.pauseAt(START);
}

export const next = (app: Page) => button(app, 'Continue').click();

/** Opens a step by its number and its state, for example "1stepbutton3". */
export const step = (app: Page, state: string) => app.getByTestId(state).click();

export async function choose(app: Page, question: number, place: number): Promise<void> {
  await option(app, question, 'list').click();
  await option(app, question, place).click();
}

export async function tick(app: Page, question: number, ...places: number[]): Promise<void> {
  await option(app, question, 'list').click();
  for (const place of places) await option(app, question, place).click();
  await button(app, 'Close').last().click();
}

/** Answers yes, with the current minute. */
export async function answerNow(app: Page, question: number): Promise<void> {
  await option(app, question, YES).click();
  await option(app, question, 'time').click();
  await button(app, 'Confirm').click();
}

/** How often the event was uploaded since it was created. */
export const uploadsTo = async (server: TestServer): Promise<number> =>
  (await server.control('/requests')).filter(({path}: {path: string}) => path.endsWith('/scenario/value'))
    .length;

/** Makes an event that Ann has started on another phone, with a colleague in its team. */
export async function eventOfAnn(
  server: TestServer,
  colleague: string,
  event: {typeId: number; answers?: object; custom?: object},
): Promise<void> {
  const ann = await server.signIn('ann@north.example');
  const patient = {initials: 'JD', room: '12', facility: 'North Main Campus'};
  const scenario = {...patient, version: 1, answers: {}, custom: {}, steps: [], ...event};
  const fields = {...patient, care_scenario_id: event.typeId, scenario};
  const {patient_scenario_id} = (await ann.send('POST', '/patient/scenario', fields)).data;
  await ann.send('POST', '/patient/scenario/user/email', {patient_scenario_id, email: colleague});
  await server.control('/account', {email: colleague, eula: true, pin: 1234});
}

const SYMPTOMS = [5101, 5102, 5103];
const [LAST_NORMAL, ARRIVAL] = [5104, 5105];

/** Answers the first steps of a stroke: a weak arm, last known well just now, and these points for consciousness. */
export async function answerFirstSteps(app: Page, points: number): Promise<void> {
  await step(app, '1stepbutton1');
  for (const question of SYMPTOMS) await option(app, question, question === 5102 ? YES : NO).click();
  for (const question of [LAST_NORMAL, ARRIVAL]) {
    await answerNow(app, question);
  }
  await next(app);
  await step(app, '2stepbutton1');
  await choose(app, 5201, 3);
  if (points > 3) await choose(app, 5204, points - 3);
  await next(app);
  await step(app, '3stepbutton1');
  await option(app, 5301, 0).click();
  await next(app);
}

export async function openEligibility(app: Page): Promise<void> {
  await step(app, '4stepbutton1');
  await choose(app, 5401, 0);
  await button(app, 'Continue: still missing is INR').click();
  await choose(app, 5402, 0);
  await next(app);
  await expect(app.getByText('Is the Patient IV TPA Eligible?')).toBeVisible();
}

export async function meetCriteria(app: Page): Promise<void> {
  await option(app, 5410, YES).click();
  await option(app, 5411, NO).click();
  await tick(app, 5412, 0, 1);
  await tick(app, 5413, 2);
  await tick(app, 5414, 2);
}

export async function order(app: Page, ...questions: number[]): Promise<void> {
  for (const question of questions) await option(app, question, 0).click();
}

/** Answers the first steps of a heart attack: chest pain since just now, and ST elevation. */
export async function findStemi(
  app: Page,
  pass: (seconds: number) => Promise<unknown> = (seconds) => passes(app, seconds),
): Promise<void> {
  await expect(app.getByTestId('4stepbutton0')).toBeDisabled();
  await step(app, '1stepbutton1');
  const onset = app.getByTestId('OnsetTime');
  const place = await onset.boundingBox();
  await option(app, 51010, YES).click();
  await expect(app.getByTestId('TypicalSymptoms')).toBeVisible();
  expect(await onset.boundingBox()).toEqual(place); // nothing moves under the thumb
  await tick(app, 51020, 0);
  for (const question of [51040, 51050]) {
    await expect(button(app, 'Continue')).toHaveCount(0);
    await answerNow(app, question);
  }
  await next(app);
  await expect(app.getByTestId('1stepbutton3')).toHaveText('Completed');
  await pass(2);
  await step(app, '3stepbutton1');
  await option(app, 53110, YES).click();
  await expect(app.getByText('Chest pain has lasted less than 12 hours.')).toBeVisible();
  await next(app);
}
