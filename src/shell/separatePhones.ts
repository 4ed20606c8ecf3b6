/** Several phones in one test. Like real phones, each has its own modules, storage and waiting requests. */
import type {TestServer} from '../../server/testing';

import {StorageKeys} from '@/core/storageKeys';
import type {EarlierEntry} from '@/scenariomodel/answerForms';
import {recordsOf} from '@/scenariomodel/events/records';
import {isPending} from '@/scenariomodel/scenario/record';
import type {QuestionDefinition} from '@/scenariomodel/types';

import type {Phone} from './phonesOf';
import type {OpenRoute} from './routes';

const STORAGE = '@react-native-async-storage/async-storage';

/** Runs the app from start to end. Only what it has stored survives the end. */
function startApp(storage: object) {
  let isOver = false;
  const gone = async () => null;
  jest.resetModules(); // otherwise all phones would share the storage that the test has loaded
  const readable = new Proxy(storage, {get: (all, name) => (isOver ? gone : Reflect.get(all, name))});
  let app!: {
    phones: typeof import('./phonesOf');
    queue: typeof import('@/core/queue');
    dialogs: typeof import('@/platform/dialogs');
    storage: typeof import('@/core/storage');
    background: typeof import('./background');
    afterFrame: typeof import('@/core/afterFrame');
    present: typeof import('@/core/present');
    clocks: typeof import('@/scenariomodel/code/clocks');
    miniTimer: typeof import('@/scenariomodel/code/miniTimer');
    runtime: typeof import('@/core/runtime');
    document: typeof import('@/scenariomodel/document');
    unfinished: typeof import('@/scenariomodel/unfinished');
    photos: typeof import('@/workspace/photos/saving');
    beforeCode: typeof import('@/workspace/beforeCode/saving');
    account: typeof import('@/account/accountRequests');
  };
  jest.isolateModules(() => {
    jest.doMock(STORAGE, () => readable);
    app = {
      phones: jest.requireActual('./phonesOf'),
      queue: jest.requireActual('@/core/queue'),
      dialogs: jest.requireActual('@/platform/dialogs'),
      storage: jest.requireActual('@/core/storage'),
      background: jest.requireActual('./background'),
      afterFrame: jest.requireActual('@/core/afterFrame'),
      present: jest.requireActual('@/core/present'),
      clocks: jest.requireActual('@/scenariomodel/code/clocks'),
      miniTimer: jest.requireActual('@/scenariomodel/code/miniTimer'),
      runtime: jest.requireActual('@/core/runtime'),
      document: jest.requireActual('@/scenariomodel/document'),
      unfinished: jest.requireActual('@/scenariomodel/unfinished'),
      photos: jest.requireActual('@/workspace/photos/saving'),
      beforeCode: jest.requireActual('@/workspace/beforeCode/saving'),
      account: jest.requireActual('@/account/accountRequests'),
    };
  });
  return {
    ...app,
    async end({operations}: Phone): Promise<void> {
      app.afterFrame.finishNow(); // users leave an app before they close it
      await app.storage.storeKeys(); // waits for earlier writes
      isOver = true;
      app.queue.RequestQueue.stop();
      operations.resetScenario(); // stops the clocks of a code
      operations.setHandoffInitiated(false); // otherwise the phone would go on asking for the handoff
    },
  };
}

export function separatePhone(server: TestServer) {
  let storage!: object;
  jest.isolateModules(() => {
    storage = jest.requireActual(`${STORAGE}/jest/async-storage-mock`);
  });
  let app = startApp(storage);
  let phone: Phone | undefined;
  let user = '';
  /** What the user was told before the last restart. */
  let toldBefore: string[] = [];
  const known = () => {
    if (!phone) throw new Error('The phone is off');
    return phone;
  };
  const until = (what: string, holds: () => unknown) => app.phones.phonesOf(() => server).until(what, holds);
  const told = () => [
    ...toldBefore,
    ...app.dialogs.openDialogs().map(({title, message}) => `${title}: ${message ?? ''}`),
  ];

  async function switchOff(): Promise<void> {
    if (!phone) return;
    toldBefore = told();
    await app.end(phone);
    phone = undefined;
    app = startApp(storage);
  }

  return {
    /** Switches the phone on, or off and on again. It keeps what it has stored. */
    async start(): Promise<void> {
      await switchOff();
      phone = await app.phones.phonesOf(() => server).startPhone();
    },
    /** Signs a user in, and gives the user's id. */
    async signIn(email: string): Promise<number> {
      known().operations.setConnected(true);
      const id = await app.phones.phonesOf(() => server).signIn(known(), email, email !== user);
      user = email;
      return id;
    },
    user: () => user,
    until,
    get operations() {
      return known().operations;
    },
    event: () => known().getState().scenario,
    state: () => known().getState(),
    /** The time by which it enters and shows everything in the open event. */
    now: () => app.present.present(),
    /** What its screens show, by its own count of the time. */
    shows: () => ({...app.clocks, ...app.miniTimer, ...app.document.EventDocumentSelectors}),
    document: () => app.document.transform(known().getState().scenario),
    open: (route: OpenRoute) => app.runtime.navigate(route),
    /** The current route. */
    screen: () => app.runtime.screenShown()?.key,
    /** Types into a field, and is interrupted. */
    type: (text: string) => app.unfinished.keepUnfinished('a field', {value: text, text}),
    typed: () => app.unfinished.unfinishedAt('a field')?.value,
    /**
     * Takes a photo in the open event: of a heart attack, or of the rhythm with this number. One with a title that stands
     * there already is taken anew.
     */
    photograph(title: string, picture: string, rhythm?: number): void {
      const held = {
        picture: {uri: '', base64: btoa(picture)},
        eventId: known().getState().scenario.patient_scenario_id,
      };
      const {photoList, saveListedPhoto, saveRhythmPhoto} = app.photos;
      if (rhythm) void saveRhythmPhoto(held, rhythm, title);
      else {
        const place = photoList().findIndex(({text}) => text === title);
        saveListedPhoto(title, place < 0 ? photoList().length : place, held);
      }
    },
    /** Saves something that was done before the code. */
    saveEarlier: (question: QuestionDefinition, entry: EarlierEntry | undefined, time: Date) =>
      app.beforeCode.saveEntry(question, -1, entry, time),
    askForHelp: (message: string) => app.account.askForHelp(user, message),
    /** Everything on the phone that waits to be sent. */
    async storedTexts(): Promise<(string | null)[]> {
      const keys = (await app.storage.storeKeys()).filter((key) => key.startsWith(StorageKeys.OUTBOX));
      return (await app.storage.storeGetMany(keys)).map(([, text]) => text);
    },
    /** What the user was told: title and text. */
    told,
    /** Answers the newest question. */
    press(text: string): void {
      const dialog = app.dialogs.openDialogs().at(-1);
      if (dialog?.kind !== 'question') throw new Error('Nothing is asked');
      app.dialogs.closeDialog(dialog, dialog.buttons.find((button) => button.text === text)?.onPress);
    },
    /** Answers all questions with their last button. */
    answerAll(): void {
      for (const dialog of app.dialogs.openDialogs())
        if (dialog.kind === 'question') app.dialogs.closeDialog(dialog, dialog.buttons.at(-1)?.onPress);
    },
    /** Leaves the app, or comes back to it. */
    appState: (state: 'active' | 'background') => app.background.handleAppStateChange(state),
    /** Looks after the user's events from now on, as the app does from its start. */
    watchOverEvents: () => app.background.watchOverEvents(),
    /** Makes the queue look for work at once, instead of once a second. */
    hurry: () => app.queue.RequestQueue.createQueue(server.url),
    allSent: () =>
      until('everything is sent', () => {
        const state = known().getState();
        const {active, archived, isCreatingScenario} = state.events;
        return (
          !isCreatingScenario &&
          !recordsOf(state, state.user.UserId).some(isPending) &&
          ![...active, ...archived].some(({pending}) => pending)
        );
      }),
    stop: () => app.queue.RequestQueue.stop(),
    /** Makes the phone a new one, after it has finished writing. */
    async clear(): Promise<void> {
      await switchOff();
      await app.storage.storeClear();
    },
  };
}

export type SeparatePhone = ReturnType<typeof separatePhone>;
