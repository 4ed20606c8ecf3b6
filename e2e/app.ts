/** The exported app in a phone's window, with a local server of its own and the page's clock in the test's hand. */
import {test as base, type Page} from '@playwright/test';

import {PASSWORD} from '../server/accounts';
import {startTestServer, type TestServer} from '../server/testing';

export const START = new Date('2026-03-05T16:00:00Z');

interface Fixtures {
  /** The page with the app open on its first screen. */
  app: Page;
}

export const test = base.extend<Fixtures, {server: TestServer}>({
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
    await server.control('/reset');
    await page.goto(new URL('/', server.url).href);
    await run(page);
  },
});

export {expect} from '@playwright/test';

export const button = (app: Page, name: string) => app.getByRole('button', {name, exact: true});

/** From the welcome cards on. */
export async function signIn(app: Page, email: string): Promise<void> {
  await button(app, 'Login').click();
  await app.getByPlaceholder('Email').fill(email);
  await button(app, 'Proceed').click();
  await app.getByPlaceholder('Password').fill(PASSWORD);
  await button(app, 'Login').click();
}
