import {defineConfig} from '@playwright/test';

import tests from '../playwright.config';

/** `npm run bench` measures the app as last built. */
export default defineConfig(tests, {testDir: '.', testMatch: '*.bench.ts', workers: 1});
