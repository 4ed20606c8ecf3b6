/** Several phones at once in one test: each has its own modules, storage and waiting requests, as real ones do. */
import type {TestServer} from '../../server/testing';

import type {Phone} from './phonesOf';

type Parts = {
  phones: typeof import('./phonesOf');
  queue: typeof import('@/core/queue');
  dialogs: typeof import('@/platform/dialogs');
  storage: typeof import('@/core/storage');
  background: typeof import('./background');
};

export function separatePhone(server: TestServer) {
  let parts!: Parts;
  jest.isolateModules(() => {
    parts = {
      phones: jest.requireActual('./phonesOf'),
      queue: jest.requireActual('@/core/queue'),
      dialogs: jest.requireActual('@/platform/dialogs'),
      storage: jest.requireActual('@/core/storage'),
      background: jest.requireActual('./background'),
    };
  });
  const {RequestQueue} = parts.queue;
  const {startPhone, signIn, until} = parts.phones.phonesOf(() => server);
  let app!: Phone;
  let user = '';

  const phone = {
    /** Switches the phone on, or off and on again: it has what it has stored. */
    async start(): Promise<void> {
      app = await startPhone();
    },
    /** Gives the user's id. */
    async signIn(email: string): Promise<number> {
      app.operations.setConnected(true);
      const id = await signIn(app, email, email !== user);
      user = email;
      return id;
    },
    user: () => user,
    until,
    get operations() {
      return app.operations;
    },
    event: () => app.getState().scenario,
    state: () => app.getState(),
    /** What the user was told, title and text. */
    told: () => parts.dialogs.openDialogs().map(({title, message}) => `${title}: ${message ?? ''}`),
    /** Answers the newest question. */
    press(text: string): void {
      const dialog = parts.dialogs.openDialogs().at(-1);
      if (dialog?.kind !== 'question') throw new Error('Nothing is asked');
      parts.dialogs.closeDialog(dialog, dialog.buttons.find((button) => button.text === text)?.onPress);
    },
    /** The app is left, and comes back. */
    appState: parts.background.handleAppStateChange,
    /** The queue looks for work at once, not within its usual second. */
    hurry: () => RequestQueue.createQueue(server.url),
    allSent: () =>
      until('everything is sent', () => {
        const {active, archived, isCreatingScenario} = app.getState().events;
        return !isCreatingScenario && ![...active, ...archived].some(({pending}) => pending);
      }),
    stop: () => RequestQueue.stop(),
    /** As a new one. */
    clear: () => parts.storage.storeClear(),
  };
  return phone;
}

export type SeparatePhone = ReturnType<typeof separatePhone>;
