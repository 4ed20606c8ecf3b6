/** What `npm start` and `npm test` need on a fresh machine. It only uses Node itself. */
import {spawn, spawnSync} from 'node:child_process';
import {existsSync, readFileSync} from 'node:fs';
import {createServer} from 'node:net';
import {networkInterfaces} from 'node:os';
import path from 'node:path';
import {fileURLToPath} from 'node:url';

export const root = path.resolve(path.dirname(fileURLToPath(import.meta.url)), '../..');

const OLDEST_NODE = [20, 19];
const INSTALLED = 'node_modules/.package-lock.json';

export function fail(message) {
  console.error(`\n${message}\n`);
  process.exit(1);
}

function checkNode() {
  const [major, minor] = process.versions.node.split('.').map(Number);
  if (major > OLDEST_NODE[0] || (major === OLDEST_NODE[0] && minor >= OLDEST_NODE[1])) return;
  fail(`This needs Node ${OLDEST_NODE.join('.')} or later; here is ${process.versions.node}.`);
}

const packagesOf = (file) => JSON.parse(readFileSync(path.join(root, file), 'utf8')).packages;

/** Whether the installed packages match the lock file. npm keeps its own list of them. */
function isInstalled() {
  if (!existsSync(path.join(root, INSTALLED))) return false;
  const installed = packagesOf(INSTALLED);
  return Object.entries(packagesOf('package-lock.json')).every(
    ([name, {version, optional}]) => name === '' || optional || installed[name]?.version === version,
  );
}

function checkDependencies() {
  if (isInstalled()) return;
  console.log('Installing the dependencies (once, and after each change of them) ...');
  const {status} = spawnSync('npm', ['ci', '--no-fund', '--no-audit', '--loglevel=error'], {
    cwd: root,
    stdio: 'inherit',
    shell: process.platform === 'win32',
  });
  if (status !== 0) fail('The dependencies could not be installed: npm says why above.');
}

export function prepare() {
  checkNode();
  checkDependencies();
}

/** Starts a command from the project's dependencies. */
export const run = (command, args, options = {}) =>
  spawn(path.join(root, 'node_modules', '.bin', command), args, {
    cwd: root,
    shell: process.platform === 'win32',
    ...options,
    env: {...process.env, EXPO_NO_TELEMETRY: '1', EXPO_OFFLINE: '1', ...options.env},
  });

export const isPortFree = (port) =>
  new Promise((resolve) => {
    const probe = createServer()
      .once('error', () => resolve(false))
      .once('listening', () => probe.close(() => resolve(true)))
      .listen(port);
  });

/** This computer's address in the local network, for a phone nearby. */
export function networkAddress() {
  const addresses = Object.values(networkInterfaces()).flat();
  return addresses.find((address) => address?.family === 'IPv4' && !address.internal)?.address;
}
