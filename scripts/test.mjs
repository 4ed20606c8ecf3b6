/**
 * `npm test`: runs everything that must pass before a change lands. `npm test -- types unit` runs single steps. The
 * output of a step appears when the step ends. After a failure, read its first lines.
 */
import {cpSync, mkdtempSync, rmSync, symlinkSync} from 'node:fs';
import {tmpdir} from 'node:os';
import path from 'node:path';

import {findChromium} from './lib/chromium.mjs';
import {fail, prepare, root, run} from './lib/setup.mjs';

prepare();

const steps = {
  types: () => command('tsc', ['--noEmit']),
  lint: () => command('eslint', ['--max-warnings', '0', '.']), // without a cache: the types of one file decide on others
  format: () => command('prettier', ['--check', '--log-level', 'warn', '.']),
  unit: () => command('jest', ['--ci']),
  screens: () => command('jest', ['--ci', '--config', 'jest.phones.js']),
  web: () => command('expo', ['export', '--platform', 'web', '--output-dir', 'dist/web']),
  phones: () =>
    command('expo', ['export', '--platform', 'android', '--platform', 'ios', '--output-dir', 'dist/phones']),
  native: nativeProjects,
  browser: browserTests,
};

/** The steps of one row run side by side. The browser tests need the exported app. */
const order = [['types', 'lint', 'format'], ['unit'], ['web', 'screens'], ['phones', 'native'], ['browser']];

function command(name, args, options = {}) {
  return new Promise((resolve) => {
    const child = run(name, args, {
      stdio: ['ignore', 'pipe', 'pipe'],
      ...options,
      env: {CI: '1', ...options.env},
    });
    const output = [];
    child.stdout.on('data', (data) => output.push(data));
    child.stderr.on('data', (data) => output.push(data));
    child.on('error', (error) => resolve({ok: false, text: String(error)}));
    child.on('close', (code) => resolve({ok: code === 0, text: Buffer.concat(output).toString()}));
  });
}

/** Generates the Android and iOS projects in a copy, so the work tree doesn't change. */
async function nativeProjects() {
  const copy = mkdtempSync(path.join(tmpdir(), 'native-projects-'));
  const left = new Set(['node_modules', 'dist', 'android', 'ios', '.git', '.expo', 'test-results']);
  cpSync(root, copy, {recursive: true, filter: (file) => !left.has(path.relative(root, file))});
  symlinkSync(path.join(root, 'node_modules'), path.join(copy, 'node_modules'), 'junction');
  const result = await command('expo', ['prebuild', '--no-install'], {cwd: copy});
  rmSync(copy, {recursive: true, force: true});
  return result;
}

async function browserTests() {
  const chromium = findChromium();
  if (!chromium) {
    return {
      ok: false,
      text: 'The browser tests need Chromium or Chrome: install one, or name it in the setting CHROMIUM.',
    };
  }
  return command('playwright', ['test'], {env: {CHROMIUM: chromium}});
}

const count = (text, word) => {
  const found = [...text.matchAll(new RegExp(`^(?:Tests:.*?|\\s*)(\\d+) ${word}\\b`, 'gm'))];
  return found.reduce((sum, match) => sum + Number(match[1]), 0);
};

const asked = process.argv.slice(2);
const unknown = asked.filter((name) => !Object.hasOwn(steps, name));
if (unknown.length)
  fail(`No such step: ${unknown.join(', ')}. The steps are ${Object.keys(steps).join(', ')}.`);

const tests = ['unit', 'screens', 'browser'];
const totals = {passed: 0, failed: 0};
const broken = [];
for (const group of order) {
  const names = group.filter((name) => !asked.length || asked.includes(name));
  await Promise.all(
    names.map(async (name) => {
      const start = Date.now();
      const {ok, text} = await steps[name]();
      if (tests.includes(name)) {
        totals.passed += count(text, 'passed');
        totals.failed += count(text, 'failed');
      }
      if (!ok) broken.push(name);
      if (!ok || tests.includes(name)) console.log(text.trimEnd());
      console.log(`${ok ? 'ok    ' : 'FAILED'} ${name} (${Math.round((Date.now() - start) / 1000)} s)`);
    }),
  );
}

console.log(`\n${totals.passed} passed, ${Math.max(totals.failed, broken.length)} failed`);
if (broken.length) fail(`Not all holds: ${broken.join(', ')}.`);
