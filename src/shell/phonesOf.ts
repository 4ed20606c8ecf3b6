/** Phones for tests with the local server. They start with what they have stored, sign in, and are waited for. */
import {PASSWORD} from '../../server/accounts';
import {until as comesTrue, type TestServer} from '../../server/testing';

import {finishNow} from '@/core/afterFrame';
import {RequestQueue} from '@/core/queue';
import {UserApi} from '@/core/requests/users';
import {storeGet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';

import {StartupLoadTable} from './boot/startupTable';
import {createAppStore} from './testing';

const {KEY_MAP, ACTIVE_EVENTS, ARCHIVED_EVENTS, EVENT_RECORD, OUTBOX, UNFINISHED_ENTRIES} = StorageKeys;
const EVENTS: readonly string[] = [
  KEY_MAP,
  ACTIVE_EVENTS,
  ARCHIVED_EVENTS,
  EVENT_RECORD,
  OUTBOX,
  UNFINISHED_ENTRIES,
];

export type Phone = ReturnType<typeof createAppStore>;

export interface StoredEvent {
  patient_scenario_id: number;
  owner_id: number;
  members: number[];
  status: string;
  scenario: any;
  /** Pictures by their numbers, as Base64 text. */
  images: Record<number, string>;
}

export function phonesOf(server: () => TestServer) {
  /** Makes the queue look for work at once, instead of once a second. */
  const until = (what: string, holds: () => unknown) =>
    comesTrue(what, async () => (await holds()) || void RequestQueue.createQueue(server().url));

  return {
    until,

    /** Signs a user in on a phone, as the sign-in screens do. */
    async signIn({dispatch, operations, getState}: Phone, email: string, isOtherUser = false) {
      const login = UserApi.login(email, PASSWORD, undefined, '1.0', 'ios').promise;
      RequestQueue.createQueue(server().url);
      const {data} = await login;
      dispatch({type: 'SET_USER_ID', payload: data!.user_id});
      dispatch({type: 'SET_CURRENT_USER', payload: email});
      dispatch({
        type: 'SET_USER_NAME',
        payload: {firstName: data!.first_name, lastName: data!.last_name, title: data!.title},
      });
      operations.setFeatureAdminData(['Handoff']); // as every account of the server has it
      dispatch({type: 'SET_USER_LOGGED_IN', payload: true});
      operations.setTokenExpired(false);
      operations.closeSocket();
      await operations.updateListsAtSignIn({isOtherUser});
      return getState().user.UserId;
    },

    /** Starts a phone with what it has stored. */
    async startPhone(): Promise<Phone> {
      finishNow(); // users leave an app before they close it
      const phone = createAppStore();
      RequestQueue.setTokenExpired(phone.operations.setTokenExpired);
      for (const {key, read, present, absent} of StartupLoadTable.filter((entry) =>
        EVENTS.includes(entry.key),
      )) {
        const text = await storeGet(key);
        await (text === null ? absent?.() : present(read(text)));
      }
      RequestQueue.createQueue(server().url);
      return phone;
    },

    serverEvents: (): Promise<StoredEvent[]> => server().control('/events'),

    allSent: ({getState}: Phone) =>
      until('everything is sent', () => {
        const {active, isCreatingScenario} = getState().events;
        return !isCreatingScenario && active.length > 0 && active.every(({pending}) => pending === false);
      }),

    settled: (path: string, status: number) =>
      until(`${path} gives ${status}`, async () => {
        const requests = await server().control('/requests');
        return requests.some((sent: any) => sent.path === path && sent.status === status);
      }),
  };
}
