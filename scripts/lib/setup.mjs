/** What `npm start` and `npm test` need on a fresh machine. Uses nothing but Node itself. */
import {spawn, spawnSync} from 'node:child_process';
import {createHash} from 'node:crypto';
import {existsSync, readFileSync, writeFileSync} from 'node:fs';
import {createServer} from 'node:net';
import {networkInterfaces} from 'node:os';
import path from 'node:path';
import {fileURLToPath} from 'node:url';

export const root = path.resolve(path.dirname(fileURLToPath(import.meta.url)), '../..');

const OLDEST_NODE = [20, 19];

export function fail(message) {
  console.error(`\n${message}\n`);
  process.exit(1);
}

function checkNode() {
  const [major, minor] = process.versions.node.split('.').map(Number);
  if (major > OLDEST_NODE[0] || (major === OLDEST_NODE[0] && minor >= OLDEST_NODE[1])) return;
  fail(`This needs Node ${OLDEST_NODE.join('.')} or later; here is ${process.versions.node}.`);
}

/** Installs the dependencies when they are missing or older than the lock file. */
function checkDependencies() {
  const lock = createHash('sha256')
    .update(readFileSync(path.join(root, 'package-lock.json')))
    .digest('hex');
  const mark = path.join(root, 'node_modules', '.installed-lock');
  if (existsSync(mark) && readFileSync(mark, 'utf8') === lock) return;
  console.log('Installing the dependencies (once, and after each change of them) ...');
  const {status} = spawnSync('npm', ['ci', '--no-fund', '--no-audit', '--loglevel=error'], {
    cwd: root,
    stdio: 'inherit',
    shell: process.platform === 'win32',
  });
  if (status !== 0) fail('The dependencies could not be installed: npm says why above.');
  writeFileSync(mark, lock);
}

export function prepare() {
  checkNode();
  checkDependencies();
}

/** Starts a command of the project's own dependencies. */
export function run(command, args, options = {}) {
  const file = path.join(root, 'node_modules', '.bin', command);
  return spawn(file, args, {
    cwd: root,
    ...options,
    shell: process.platform === 'win32',
    env: {...process.env, EXPO_NO_TELEMETRY: '1', EXPO_OFFLINE: '1', ...options.env},
  });
}

export const isPortFree = (port) =>
  new Promise((resolve) => {
    const probe = createServer()
      .once('error', () => resolve(false))
      .once('listening', () => probe.close(() => resolve(true)))
      .listen(port);
  });

/** This computer's address in its own network, for a phone beside it. */
export function networkAddress() {
  const addresses = Object.values(networkInterfaces()).flat();
  return addresses.find((address) => address?.family === 'IPv4' && !address.internal)?.address;
}
