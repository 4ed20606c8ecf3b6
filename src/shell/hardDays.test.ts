/**
 * Random days with one phone and two users. They start, open, end and take over events, and sign in and out. Meanwhile
 * the server fails, answers get lost and the app restarts. In the end the server must have every entry once, in the
 * right event and under the right name, or its author was told that it was not saved. More days: `SEED=100 DAYS=200 npx
 * jest hardDays`.
 * @jest-environment node
 */
import './ownTime';

import {startServerHere, type TestServer} from '../../server/testing';

import {RequestQueue} from '@/core/queue';
import {storeClear} from '@/core/storage';
import {CareTypeIds} from '@/core/storageKeys';
import * as dialogs from '@/platform/dialogs';
import {recordsOf} from '@/scenariomodel/events/records';
import {isPending} from '@/scenariomodel/scenario/record';

import {phonesOf, type Phone, type StoredEvent} from './phonesOf';
import {randomNumbers} from './randomNumbers';

jest.mock('@/core/socket', () => ({SocketClient: new Proxy({}, {get: () => () => false})}));

const FIRST_SEED = Number(process.env.SEED ?? 1);
const DAYS = Number(process.env.DAYS ?? 4);
const STEPS = 90;
/** A day on which an entry was once lost: a user opened an event before his unsent entries were restored. */
const ONCE_LOST = process.env.SEED ? [] : [60025];

const {CODE_BLUE_CARE_TYPE_ID, HEART_ATTACK_CARE_TYPE_ID} = CareTypeIds;
const USERS = ['ann@north.example', 'bob@north.example'];
const ANN_ID = 7;

const FAULTS = [
  {status: 500, times: 2},
  {status: 403, body: 'Account is locked', times: 2},
  {drop: true, times: 1},
  {drop: 'answer', times: 1},
  {delayMs: 60, times: 2},
];
const REQUESTS = [
  {method: 'POST', path: '/patient/scenario'},
  {method: 'PUT', path: '/patient/scenario/value'},
  {method: 'POST', path: '/patient/scenario/query'},
  {method: 'GET', path: '/patient/scenario/value/extended'},
  {method: 'PUT', path: '/patient/scenario/status'},
  {method: 'POST', path: '/patient/scenario/take'},
];

let server: TestServer;
const {until, signIn, startPhone, serverEvents} = phonesOf(() => server);
beforeAll(async () => {
  server = await startServerHere();
});
afterAll(async () => {
  RequestQueue.stop();
  await server.close();
});

const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

function startDay(seed: number) {
  const random = randomNumbers(seed);
  const oneOf = <T>(list: readonly T[]): T | undefined => list[random(list.length || 1)];
  /** All entries, as "text by author": by the event's initials, then by question. */
  const entered = new Map<string, Map<number, string>>();
  /** Who has ended which event, as "initials by user". */
  const ended = new Set<string>();
  /** The last entry of each user who has since been told that something was not saved. */
  const told = new Map<string, number>();
  let questions = 9000;
  let phone!: Phone;
  let user = '';
  let userId = 0;
  jest.spyOn(dialogs, 'showDialog').mockImplementation((_title, message) => {
    if (message?.includes('was not saved')) told.set(user, questions);
  });

  async function arrive(email: string): Promise<void> {
    phone.operations.setConnected(true);
    const isOther = email !== user;
    userId = await signIn(phone, email, isOther);
    user = email;
  }

  function newEvent(): string {
    const initials = `E${entered.size}`;
    entered.set(initials, new Map());
    return initials;
  }

  function enter(author = user): void {
    const {initials} = phone.getState().scenario;
    const id = ++questions;
    phone.operations.answer({id, type: 'freeTextString', text: 'Note'}, `note ${id}`);
    entered.get(initials)!.set(id, `note ${id} by ${author}`);
  }

  const owns = (status: string) => {
    const {scenario} = phone.getState();
    return scenario.ownerId === userId && scenario.status === status;
  };
  const create = () =>
    phone.operations.create({
      typeId: HEART_ATTACK_CARE_TYPE_ID,
      initials: newEvent(),
      room: '1',
      ownerId: userId,
    });

  async function restart(): Promise<void> {
    phone = await startPhone();
    await arrive(user);
  }

  async function signOut(): Promise<void> {
    await phone.operations.logout();
    const next = oneOf(USERS)!;
    if (random(2)) {
      const {UserId} = phone.getState().user;
      phone.operations.cbQuickLaunch({typeId: CODE_BLUE_CARE_TYPE_ID, initials: newEvent(), ownerId: UserId});
      enter(next);
      if (!random(3)) phone = await startPhone();
    }
    await arrive(next);
    RequestQueue.unpause();
  }

  /**
   * Takes an event over from a user who has nothing unsent in it. This test doesn't cover what the server refuses after
   * a takeover.
   */
  async function takeOver(): Promise<void> {
    const event = oneOf(
      (await serverEvents()).filter(({status, owner_id, scenario}) => {
        const questionIds = [...entered.get(scenario.initials)!.keys()];
        const isSent = scenario.version === undefined && questionIds.every((id) => scenario.answers[id]);
        return status === 'active' && owner_id !== userId && isSent && !isEnded(scenario.initials);
      }),
    );
    if (!event) return;
    const {patient_scenario_id, owner_id} = event;
    const owner = await server.signIn(USERS[owner_id === ANN_ID ? 0 : 1]!);
    await owner.send('POST', '/patient/scenario/user/email', {patient_scenario_id, email: user});
    phone.operations.setConnected(true);
    const opened = phone.operations.getScenario(patient_scenario_id);
    RequestQueue.createQueue(server.url);
    if (random(2)) await opened;
    const {scenario} = phone.getState();
    if (scenario.serverId !== patient_scenario_id || scenario.ownerId === userId) return;
    if (!random(3)) phone.operations.setConnected(false);
    phone.operations.takeOwnership();
    enter();
    if (!random(3)) create();
  }

  const isEnded = (initials: string) => [...ended].some((one) => one.startsWith(`${initials} `));
  const end = () => {
    ended.add(`${phone.getState().scenario.initials} by ${userId}`);
    phone.operations.archiveScenario();
  };
  const reactivate = () => {
    ended.delete(`${phone.getState().scenario.initials} by ${userId}`);
    phone.operations.reactivateScenario();
  };

  const open = () => {
    const entry = oneOf(phone.getState().events.active.filter(({scenario}) => scenario.serverId > 0));
    if (entry) void phone.operations.getScenario(entry.scenario.serverId);
  };

  const happenings: [weight: number, happens: () => unknown][] = [
    [10, () => owns('active') && enter()],
    [4, () => pause(random(40))],
    [3, create],
    [3, open],
    [3, () => phone.operations.loadActive()],
    [1, () => phone.operations.loadArchived(7)],
    [1, () => owns('active') && end()],
    [1, () => owns('complete') && reactivate()],
    [2, takeOver],
    [2, signOut],
    [1, restart],
    [1, () => arrive(oneOf(USERS)!)],
    [1, () => phone.operations.setConnected(random(2) === 1)],
    [2, () => server.control('/faults', {...oneOf(REQUESTS), ...oneOf(FAULTS)})],
  ];
  const all = happenings.flatMap(([weight, happens]) => Array<() => unknown>(weight).fill(happens));

  return {
    /**
     * Whether an event is over that nobody has ended, or goes on although its owner has ended it. Whoever ends an event
     * without a network may have lost it to a colleague before: there it goes on.
     */
    hasWrongStatus: ({status, scenario: {initials}, owner_id}: StoredEvent) =>
      status === 'complete' ? !isEnded(initials) : ended.has(`${initials} by ${owner_id}`),
    /**
     * What the server must have, by the event's initials. A user who was told of a loss had opened a colleague's event.
     */
    expected: (there: readonly string[]) =>
      [...entered].map(([initials, notes]) => [
        initials,
        [...notes].flatMap(([id, text]) => {
          const isTold = id <= (told.get(text.split(' by ')[1]!) ?? 0);
          return isTold && !there.includes(text) ? [] : [text];
        }),
      ]),
    async live(): Promise<void> {
      phone = await startPhone();
      await arrive(USERS[0]!);
      for (let step = 0; step < STEPS; step++) {
        await oneOf(all)!();
        if (random(2)) RequestQueue.createQueue(server.url); // makes the queue look for work at once
      }
    },
    /** Repairs the server, and signs everybody in once more. */
    async end(): Promise<void> {
      await server.control('/faults/clear');
      for (const email of [...USERS, ...USERS]) {
        phone = await startPhone();
        await arrive(email);
        phone.operations.loadActive();
        await until(`everything of ${email} is sent`, () => {
          const {active, archived, activeStatus, isCreatingScenario} = phone.getState().events;
          return (
            activeStatus > 1 &&
            !isCreatingScenario &&
            !recordsOf(phone.getState(), userId).some(isPending) &&
            ![...active, ...archived].some((one) => one.pending)
          );
        });
        await until('doubles are removed', async () => {
          const isOpen = ({status, owner_id}: StoredEvent) => status !== 'deleted' && owner_id === userId;
          const open = (await serverEvents()).filter(isOpen); // the phone removes events of the other user
          return new Set(open.map(({scenario}) => scenario.initials)).size === open.length;
        });
      }
    },
  };
}

const days = Array.from({length: DAYS}, (_, day) => FIRST_SEED + day);
test.each([...days, ...ONCE_LOST])('day %i', async (seed) => {
  await server.control('/reset');
  await storeClear();
  const day = startDay(seed);
  await day.live();
  await day.end();

  const events = (await serverEvents()).filter(({status}) => status !== 'deleted');
  const onServer = events.map(({scenario}): [string, string[]] => [
    scenario.initials,
    Object.values<any>(scenario.answers)
      .filter(({id}) => id > 9000 && id < 10_000)
      .map(({answer, user}) => `${answer} by ${user.email}`),
  ]);
  const expected = day.expected(onServer.flatMap(([, texts]) => texts));
  const byInitials = (one: unknown[], other: unknown[]) => String(one[0]).localeCompare(String(other[0]));
  expect(onServer.sort(byInitials)).toEqual(expected.sort(byInitials));
  expect(events.filter(day.hasWrongStatus)).toEqual([]);
});
