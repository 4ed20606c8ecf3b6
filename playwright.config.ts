import {defineConfig} from '@playwright/test';

/** The exported app, served by the local server, in a phone's window. Each worker has a server of its own. */
export default defineConfig({
  testDir: 'e2e',
  testMatch: '*.e2e.ts',
  // Only a fault takes that long, however busy the machine is.
  timeout: 180_000,
  expect: {timeout: 30_000},
  fullyParallel: true,
  workers: 4,
  reporter: [['list']],
  use: {
    viewport: {width: 390, height: 844},
    locale: 'en-US',
    timezoneId: 'America/Chicago',
    screenshot: 'only-on-failure',
    launchOptions: {executablePath: process.env.CHROMIUM || undefined},
  },
});
