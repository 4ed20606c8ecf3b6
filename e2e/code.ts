/** The steps of a code, as a team takes them by touch. The test controls the page's clock. */
import type {Locator, Page} from '@playwright/test';

import type {TestServer} from '../server/testing';

import {button, expect, login, START} from './app';

/** Goes from the first screen to "Adult or Pediatric?". The clock stops at `START`. */
export async function startCode(app: Page, email = 'ann@north.example'): Promise<void> {
  await app.clock.install({time: new Date(START.getTime() - 60_000)});
  await app.reload();
  await login(app, email);
  await app.getByTestId('StartScenario3').click();
  await expect(app.getByText('Adult or Pediatric?')).toBeVisible();
  await app.clock.pauseAt(START);
}

/**
 * Answers that the patient doesn't breathe and has no pulse, so compressions come next. Waits `pause` seconds before
 * each answer.
 */
export async function findArrest(app: Page, patient = 'Adult', pause = 0): Promise<void> {
  await button(app, patient).click();
  for (const answer of ['Not Breathing', 'No']) {
    await passes(app, pause);
    await button(app, answer).click();
  }
}

export const startCycle = (app: Page) => option(app, 200, 'start').click();

/** Goes from the first screen to the first cycle of compressions, within the first second. */
export async function startCompressions(app: Page, patient = 'Adult'): Promise<void> {
  await startCode(app);
  await findArrest(app, patient);
  await startCycle(app);
}

/** The same for compressions that were running before the app was opened. */
export async function joinCompressions(app: Page, patient = 'Adult'): Promise<void> {
  await startCode(app);
  await button(app, patient).click();
  await button(app, 'CPR in Progress').click();
}

export const passes = (app: Page, seconds: number) => app.clock.runFor(seconds * 1000);

/** Waits for the result of a request, while the page's clock goes on. */
export const soon = (page: Page, check: () => Promise<unknown>) =>
  expect(async () => {
    await passes(page, 1);
    await check();
  }).toPass();

/** Waits for something that appears after a request. */
export const comes = (what: Locator) => soon(what.page(), () => expect(what).toBeVisible({timeout: 300}));

/** Types the name of a patient, once the phone has the hospital's patients. */
export async function searchPatient(app: Page, name: string): Promise<void> {
  const field = app.getByTestId('searchTextBox');
  await expect(async () => {
    if (!(await field.isEditable())) await passes(app, 1);
    await field.fill(name, {timeout: 300});
  }).toPass();
}

/** Moves the clocks of several phones and of the server together. All start at `START`. */
export function together(server: TestServer, ...phones: Page[]) {
  let now = START.getTime();
  const setServer = (seconds: number) => {
    now += seconds * 1000;
    return server.control('/clock', {time: new Date(now).toISOString()});
  };
  const pass = (seconds: number) =>
    Promise.all([setServer(seconds), ...phones.map((page) => passes(page, seconds))]);
  /** Lets time pass without a touch. The time passes in steps, so that each phone can keep its session. */
  const minutesPass = async (minutes: number) => {
    for (let left = minutes; left > 0; left -= 10) {
      const seconds = Math.min(left, 10) * 60;
      await Promise.all([
        setServer(seconds),
        ...phones.map((page) => page.clock.fastForward(seconds * 1000)),
      ]);
      await pass(1);
    }
  };
  /** Waits for the result of a request, while all clocks go on. */
  const soon = (check: () => Promise<unknown>) =>
    expect(async () => {
      await pass(1);
      await check();
    }).toPass();
  const shows = (what: Locator) => soon(() => expect(what).toBeVisible({timeout: 300}));
  /** A patient's record that arrives just now hides the screen for a second, so the clocks go on until the press. */
  const press = (what: Locator) =>
    soon(async () => {
      await expect(what).toBeVisible({timeout: 300});
      await what.click({timeout: 3000});
    });
  return {pass, minutesPass, soon, shows, press};
}

/** Finds the button of an option by the question's id and the option's position. */
export const option = (app: Page, question: number, place: number | string) =>
  app.getByTestId(`question-${question}-${place}`);

/** Starts the analysis of a device: "AED", "Defib" or "Telemetry (Neonate Only)". */
export async function analyze(app: Page, device: string): Promise<void> {
  await app.getByRole('radio', {name: device, exact: true}).click();
  await button(app, 'Analyze Now').click();
}

export async function enterWeight(app: Page, kilograms: string): Promise<void> {
  await option(app, 1000, 'weight').fill(kilograms);
  await option(app, 1000, 'continue').click();
}

/** The time at the top of the screen. */
export const clock = (app: Page) => app.getByTestId('CodeTime');

/** Names the patient. A code without one asks for it before the last page. */
export async function namePatient(app: Page): Promise<void> {
  await app.getByTestId('manualTab').click();
  await app.getByTestId('lastName').fill('Marsh');
  await button(app, 'Save').click();
  await passes(app, 1);
}

const second = (time: unknown) => Math.floor((Date.parse(String(time)) - START.getTime()) / 1000);

interface ServerRow {
  user_id: number;
  step?: number;
  question_id?: number;
  outcome_id?: number;
  answer_id?: number[];
  userdata?: string;
  time: string;
}

/** The rows of the code on the server: step, question, answer and second. Ann must have entered all of them. */
export function serverRows(event: any): string[] {
  const rows: ServerRow[] = event?.document ?? [];
  expect(rows.filter(({user_id}) => user_id !== 7)).toEqual([]);
  return rows
    .filter(({question_id}) => question_id !== 99) // the time when the app was opened
    .map(({step, question_id, outcome_id, answer_id, userdata, time}) => {
      const value = userdata === time ? undefined : userdata;
      const what = [step, question_id ?? `outcome ${outcome_id}`, answer_id?.join(), value];
      return `${what.filter((part) => part !== undefined && part !== '').join(' ')} @${second(time)}`;
    });
}

interface MailedRow {
  text: string;
  answer?: string | null;
  time?: string;
}

/** Mails the document, and gives its lines by the title of their section. Each has second, text and answer. */
export async function mailedLines(app: Page, server: TestServer): Promise<string[]> {
  await app.getByTestId('DocumentMenuButton').click();
  await button(app, 'Email Document').click();
  await passes(app, 1);
  await app.getByTestId('MailAddress').fill('bob@north.example');
  await button(app, 'Send Email').click();
  await expect.poll(async () => (await passes(app, 1), (await server.control('/mails')).length)).toBe(1);
  const [{content}] = await server.control('/mails');
  const line = ({text, answer, time}: MailedRow) => {
    const said = answer == null ? text : `${text}: ${answer}`;
    return time === undefined ? said : `${second(time)} ${said}`;
  };
  return content.data.flatMap(({text, data}: {text: string; data: MailedRow[]}) => [
    `# ${text}`,
    ...data.filter((row) => row.text !== 'App Launched').map(line),
  ]);
}
