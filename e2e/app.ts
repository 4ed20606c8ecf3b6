/** The exported app in a window the size of a phone, with its own local server. The test controls the page's clock. */
import {expect, test as base, type Browser, type Page} from '@playwright/test';

import {PASSWORD} from '../server/accounts';
import {startTestServer, type TestServer} from '../server/testing';

export const START = new Date('2026-03-05T16:00:00Z');

interface Fixtures {
  /** The page with the app on its first screen. */
  app: Page;
  /** The newest event on the server, once the app has sent it. */
  sentEvent: () => Promise<any>;
  /** The server begins each test anew. The phones that a test has started would go on beside the next one. */
  anew: void;
}

export const test = base.extend<Fixtures, {server: TestServer}>({
  anew: [
    async ({browser, server}, run) => {
      await server.control('/reset');
      await run();
      for (const phone of browser.contexts()) await phone.close();
    },
    {auto: true},
  ],
  server: [
    // eslint-disable-next-line no-empty-pattern -- Playwright reads the names from the pattern
    async ({}, run) => {
      const server = await startTestServer({webDir: 'dist/web'});
      await run(server);
      await server.close();
    },
    {scope: 'worker'},
  ],
  app: async ({page, server}, run) => {
    await page.goto(new URL('/', server.url).href);
    await run(page);
  },
  sentEvent: ({app, server}, run) =>
    run(async () => {
      await app.clock.runFor(1000); // the app sends when the page's clock moves
      return (await server.control('/events')).at(-1)?.scenario;
    }),
});

export {expect};

export const button = (app: Page, name: string | RegExp) => app.getByRole('button', {name, exact: true});

/** Finds a row of the settings menu. After its name, the row may list its contents. */
export const menuRow = (app: Page, name: string) => button(app, new RegExp(`^${name}(,|$)`));

export const startPage = (app: Page) => app.getByRole('heading', {name: 'Start a New Event'});

/** Signs in, starting at the welcome cards. */
export async function signIn(app: Page, email: string): Promise<void> {
  await button(app, 'Login').click();
  await app.getByPlaceholder('Email').fill(email);
  await button(app, 'Proceed').click();
  await app.getByPlaceholder('Password').fill(PASSWORD);
  await button(app, 'Login').click();
}

export async function typePin(app: Page, pin: string): Promise<void> {
  for (const digit of pin) await button(app, digit).click();
}

/** Sets a PIN during the first sign-in. */
export async function setPin(app: Page, pin: string): Promise<void> {
  await button(app, 'Pin, 0 of 4 digits').click();
  await typePin(app, pin + pin);
  await button(app, 'Set PIN').click();
}

/** Waits until the server has heard of it: otherwise the next start asks again. */
export async function acceptTerms(app: Page): Promise<void> {
  const isHeard = app.waitForResponse(/user\/eula/);
  await app.getByRole('checkbox').click();
  await button(app, 'Continue').click();
  await isHeard;
}

/** Opens the password screen, as a user finds it who has used the phone before. */
export async function openPasswordLogin(app: Page, previousUser = 'ann@north.example'): Promise<void> {
  await expect(button(app, 'Login')).toBeVisible();
  await app.evaluate((email) => localStorage.setItem('morvane.LAST_LOGIN', email), previousUser);
  await app.reload();
  await expect(button(app, 'LOGIN')).toBeVisible();
}

export async function login(app: Page, email: string, password = PASSWORD): Promise<void> {
  await app.getByPlaceholder('Email').fill(email);
  await app.getByPlaceholder('Password').fill(password);
  await button(app, 'LOGIN').click();
}

/** Signs in on the hospital's own page. By the keyboard: for a moment nothing can be pressed where the last tap was. */
export async function signInAtHospital(app: Page, email = 'sam@sso.example', stays = false): Promise<void> {
  const page = app.frameLocator('iframe');
  if (stays) await page.getByLabel('Stay signed in').check();
  await page.getByPlaceholder('Email').fill(email);
  await page.getByPlaceholder('Password').fill(PASSWORD);
  await page.getByPlaceholder('Password').press('Enter');
}

/** A new phone on which nobody has used the app. Its clock is shortly before `START`. */
export async function newPhone(browser: Browser, server: TestServer): Promise<Page> {
  const page = await (await browser.newContext()).newPage();
  await page.clock.install({time: new Date(START.getTime() - 60_000)});
  await page.goto(new URL('/', server.url).href);
  return page;
}

/** Another phone, signed in, with its clock at the same second. */
export async function phone(browser: Browser, server: TestServer, email: string): Promise<Page> {
  const page = await newPhone(browser, server);
  await openPasswordLogin(page, email);
  await login(page, email);
  await expect(startPage(page)).toBeVisible();
  await page.clock.pauseAt(START);
  return page;
}

/** Brings the app to the foreground, or puts it into the background. */
export const showPage = (app: Page, shown: boolean) =>
  app.evaluate(
    (visibilityState) => {
      Object.defineProperty(document, 'visibilityState', {value: visibilityState, configurable: true});
      document.dispatchEvent(new Event('visibilitychange'));
    },
    shown ? 'visible' : 'hidden',
  );

/** Calls a function of the exported app. It is found by its name in the running script. */
export function call(app: Page, name: string, ...inputs: unknown[]): Promise<void> {
  return app.evaluate(
    ([operation, given]) => {
      const load = (globalThis as any).__r;
      for (let id = 0; ; id++) {
        const found = load(id)?.[operation];
        if (typeof found === 'function') return void found(...given);
      }
    },
    [name, inputs] as const,
  );
}

/** Gives the page a fingerprint sensor that accepts everybody. In a browser the app has none. */
export const withSensor = (app: Page) =>
  app.addInitScript(() => {
    let define: (...module: any[]) => void;
    Object.defineProperty(globalThis, '__d', {
      get: () => define,
      set(original: typeof define) {
        define = (make, ...rest) =>
          original(
            (...given: any[]) => {
              make(...given);
              const {exports} = given.find((one) => one?.exports);
              if (!exports.checkPerson) return;
              exports.sensorKind = async () => 'Touch ID';
              exports.checkPerson = async () => true;
            },
            ...rest,
          );
      },
    });
  });

/** Runs an operation of the app, as its screens do. */
export const run = (app: Page, name: string, ...inputs: unknown[]) =>
  app.evaluate(
    ([operation, given]) => {
      const load = (globalThis as any).__r;
      for (let id = 0; ; id++) {
        const found = load(id);
        if (found?.setRuntime) return void found.operations()[operation](...given);
      }
    },
    [name, inputs] as const,
  );
