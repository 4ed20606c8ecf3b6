/** `npm start`: runs the local server and the app, and prints the addresses and accounts to try it with. */
import {existsSync} from 'node:fs';
import path from 'node:path';

import {fail, isPortFree, networkAddress, prepare, root, run} from './lib/setup.mjs';

prepare();

const SERVER_PORT = Number(process.env.PORT ?? 8090);
const APP_PORT = Number(process.env.APP_PORT ?? 8081);

for (const [port, what, setting] of [
  [SERVER_PORT, 'the local server', 'PORT'],
  [APP_PORT, 'the app', 'APP_PORT'],
]) {
  if (!(await isPortFree(port))) {
    fail(
      `Port ${port}, which ${what} needs, is taken. Stop what uses it, or name another one in ${setting}.`,
    );
  }
}

// Reads these files as Expo would. Expo would also list all settings in its log.
for (const name of ['.env.development.local', '.env.local', '.env.development', '.env']) {
  if (existsSync(path.join(root, name))) process.loadEnvFile(path.join(root, name));
}

const server = run('tsx', ['server/main.ts'], {stdio: 'inherit', env: {PORT: String(SERVER_PORT)}});
const expo = run('expo', ['start', '--port', String(APP_PORT)], {
  stdio: 'inherit',
  env: {
    EXPO_PUBLIC_SERVER_PORT: String(SERVER_PORT),
    EXPO_PUBLIC_HELP_URL: '/help',
  },
});
const children = [server, expo];

const stop = () => children.forEach((child) => child.kill());
process.on('SIGINT', stop);
process.on('SIGTERM', stop);
children.forEach((child) =>
  child.on('exit', (code) => {
    stop();
    process.exit(code ?? 0);
  }),
);

// The addresses come last, below what the two processes print when they start.
const pause = () => new Promise((resolve) => setTimeout(resolve, 1000));
while (await isPortFree(APP_PORT)) await pause();
await pause();
const address = networkAddress();
console.log(`
  Browser   http://localhost:${APP_PORT}
  Phone     ${
    address
      ? `http://${address}:${APP_PORT} in its browser, or the code above with Expo Go; both in this network`
      : 'join this computer and the phone to one network, then start again'
  }

  Sign in with one of these, password Secret99:
    ann@north.example    nurse, PIN 1234, every feature
    bob@north.example    physician in the same hospital, PIN 1234
    cat@north.example    first sign-in: terms not accepted, no PIN
    dan@south.example    physician in a hospital without a record system, PIN 1234
    sam@sso.example      signs in on the hospital's own page
  Nurses in the hospitals with a code of their own, PIN 1234:
    eve@quillon.example, fay@fenmarch.example, gil@orrin.example,
    hal@talbeck.example, ida@mirefield.example, jon@wickmere.example
`);
