/**
 * Days at random: two users with two phones take one event from each other, or one user works on both phones, while the server stumbles, answers late or
 * not at all, and the phones restart, lose their network and change hands. Every entry has to be on the server once,
 * under its author's name and with its time; or its author, no longer the owner, was told that it was not saved.
 * More days: `SEED=100 DAYS=300 npx jest sharedDays`; `DIARY=1` prints what happened on them.
 * @jest-environment node
 */
import './nodePhone';

import {startTestServer, until, type TestServer} from '../../server/testing';

import {CareTypeIds} from '@/core/storageKeys';
import {utcText} from '@/core/time';

import {randomNumbers} from './randomNumbers';
import {separatePhone, type SeparatePhone} from './separatePhones';

jest.mock('@/core/socket', () => ({SocketClient: new Proxy({}, {get: () => () => false})}));
jest.mock('expo-crypto', () => ({getRandomValues: jest.requireActual('node:crypto').randomFillSync}));

const FIRST_SEED = Number(process.env.SEED ?? 1);
const DAYS = Number(process.env.DAYS ?? 4);
const STEPS = 60;

const [ANN, BOB] = ['ann@north.example', 'bob@north.example'] as const;
const EPI = {id: 9000, type: 'medTimer', name: 'epinephrine'};
const COMMENTS = 'EVENT_COMMENTS';

const FAULTS = [
  {status: 500, times: 2},
  {status: 502, times: 1},
  {drop: true, times: 1},
  {drop: 'answer', times: 1},
  {delayMs: 60, times: 2},
];
const REQUESTS = [
  {method: 'PUT', path: '/patient/scenario/value'},
  {method: 'GET', path: '/patient/scenario/value/extended'},
  {method: 'POST', path: '/patient/scenario/take'},
  {method: 'POST', path: '/patient/scenario/query'},
  {method: 'GET'},
  {method: 'POST', path: '/notification/push'},
];

interface Entry {
  /** What it says, who made it and when. */
  text: string;
  phone: SeparatePhone;
  author: string;
  /** What the author had been told by then. */
  toldBefore: number;
}

let server: TestServer;
let phones: [SeparatePhone, SeparatePhone];
beforeAll(async () => {
  server = await startTestServer();
  phones = [separatePhone(server), separatePhone(server)];
});
afterAll(async () => {
  phones.forEach((phone) => phone.stop());
  await server.close();
});

let underWay = 0;
const {fetch} = globalThis;
globalThis.fetch = (...request) => {
  underWay += 1;
  return fetch(...request).finally(() => (underWay -= 1));
};

const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

/** Everything that was entered, as it stands in an event. */
function entriesOf({answers}: {answers: Record<string, any>}): string[] {
  const notes = Object.values(answers).filter((answer) => answer?.id > 9000 && answer.id < 10_000);
  return [
    ...notes.map(({answer, user, time}) => `${answer} ${user.email} ${time}`),
    ...(answers[EPI.id]?.history ?? []).map(({startTime, user}: any) => `dose ${user.email} ${startTime}`),
    ...(answers[COMMENTS] ?? []).map(({text, user, time}: any) => `${text} ${user.email} ${time}`),
  ];
}

/** What the server got of the event, and what it said. */
async function uploads(): Promise<string[]> {
  const requests: any[] = await server.control('/requests');
  const about = requests.filter(({path}) => path.startsWith('/patient/scenario'));
  return about.map(({user_id, method, path, status, body}) =>
    [user_id, method, path, status, ...(body?.answers ? entriesOf(body) : [])].join(' '),
  );
}

function startDay(seed: number, users: readonly [string, string]) {
  const random = randomNumbers(seed);
  const oneOf = <T>(list: readonly T[]): T => list[random(list.length)]!;
  const entered: Entry[] = [];
  const diary: string[] = [];
  const note = (phone: SeparatePhone | undefined, text: string) =>
    diary.push(`${phone ? phones.indexOf(phone) : '-'} ${phone?.user() ?? ''} ${text}`);
  let serverId = 0;
  let entries = 9000;

  const unsaved = (phone: SeparatePhone) => phone.told().filter((text) => text.includes('was not saved'));

  function enter(phone: SeparatePhone): void {
    const {event, operations} = phone;
    const before = entriesOf(event());
    const text = `entry ${++entries}`;
    const [time, email] = [new Date().toISOString(), phone.user()];
    const kind = random(3);
    if (kind === 0) operations.answer({id: entries, type: 'freeTextString', text: 'Note'}, text);
    if (kind === 1 && entered.some((one) => one.text === `dose ${email} ${utcText()}`)) return; // no two a second
    if (kind === 1) operations.answer(EPI, event().answers[EPI.id]?.history ?? []);
    if (kind === 2)
      operations.updateNotes(COMMENTS, [...(event().answers[COMMENTS] ?? []), {text, time, user: {email}}]);
    const [added] = entriesOf(event()).filter((one) => !before.includes(one));
    note(phone, added!);
    entered.push({text: added!, phone, author: email, toldBefore: unsaved(phone).length});
  }

  const isOpen = (phone: SeparatePhone) => phone.event().serverId === serverId;
  const owns = (phone: SeparatePhone) => isOpen(phone) && phone.event().ownerId === phone.state().user.UserId;

  async function open(phone: SeparatePhone): Promise<void> {
    const opening = phone.operations.getScenario(serverId);
    phone.hurry();
    if (random(3)) await Promise.race([opening, pause(100)]);
  }

  async function takeOver(phone: SeparatePhone): Promise<void> {
    if (!isOpen(phone)) await open(phone);
    if (isOpen(phone) && !owns(phone)) phone.operations.takeOwnership();
  }

  async function changeHands(): Promise<void> {
    const [first, second] = phones.map((phone) => phone.user());
    phones.forEach((phone) => phone.stop());
    for (const [place, user] of [second!, first!].entries()) {
      await phones[place]!.start();
      await phones[place]!.signIn(user);
    }
  }

  const happenings: [weight: number, name: string, happens: (phone: SeparatePhone) => unknown][] = [
    [12, 'enters', (phone) => owns(phone) && enter(phone)],
    [5, 'waits', () => pause(random(40))],
    [3, 'opens', open],
    [5, 'takes over', takeOver],
    [2, 'lists', (phone) => phone.operations.loadActive()],
    [2, 'loses the network', (phone) => phone.operations.setConnected(false)],
    [3, 'has a network', (phone) => phone.operations.setConnected(true)],
    [
      1,
      'restarts',
      async (phone) => {
        await phone.start();
        await phone.signIn(phone.user());
      },
    ],
    [1, 'phones change hands', changeHands],
    [
      1,
      'a minute passes',
      async () => {
        // no request is on its way for longer than that
        await until('all requests are answered', () => !underWay);
        await pause(20);
        passAMinute();
      },
    ],
    [3, 'the server stumbles', () => server.control('/faults', {...oneOf(REQUESTS), ...oneOf(FAULTS)})],
  ];
  const all = happenings.flatMap((one) => Array<typeof one>(one[0]).fill(one));

  return {
    diary,
    async live(): Promise<void> {
      for (const [place, phone] of phones.entries()) {
        await phone.start();
        await phone.signIn(users[place]!);
      }
      const [first] = phones;
      const ownerId = first.state().user.UserId;
      first.operations.create({typeId: CareTypeIds.HEART_ATTACK_CARE_TYPE_ID, initials: 'A B', ownerId});
      await first.allSent();
      serverId = first.event().serverId;
      const owner = await server.signIn(ANN);
      await owner.send('POST', '/patient/scenario/user/email', {
        patient_scenario_id: serverId,
        email: BOB,
      });
      for (let step = 0; step < STEPS; step++) {
        const phone = oneOf(phones);
        const [, name, happens] = oneOf(all);
        note(phone, name);
        await happens(phone);
        if (random(2)) phone.hurry();
      }
    },
    /** The server works again, and everybody signs in once more on each phone. */
    async end(): Promise<void> {
      await server.control('/faults/clear');
      phones.forEach((phone) => phone.stop());
      for (const email of [...users, ...users]) {
        for (const phone of phones) {
          note(phone, `ends with ${email}`);
          await phone.start();
          const sent = () => phone.state().events.active.flatMap(({lastSeen}) => lastSeen ?? []);
          const before = sent();
          await phone.signIn(email);
          await phone.until('it has looked after what was sent', () =>
            sent().every((one) => !before.includes(one)),
          );
          await phone.allSent();
          await pause(10);
          phone.stop();
        }
      }
    },
    async faults(): Promise<string[]> {
      const [event] = await server.control('/events');
      const onServer = entriesOf(event.scenario);
      const isTold = ({phone, toldBefore}: Entry) => unsaved(phone).length > toldBefore;
      return [
        ...onServer.filter((text, place) => onServer.indexOf(text) !== place).map((text) => `twice: ${text}`),
        ...onServer
          .filter((text) => !entered.some((entry) => entry.text === text))
          .map((text) => `odd: ${text}`),
        ...entered
          .filter((entry) => !onServer.includes(entry.text) && !isTold(entry))
          .map(({text}) => `lost: ${text}`),
      ];
    },
  };
}

const present = Date.now;
let minutes = 0;
/** What the phones have seen of the server is old then. */
function passAMinute(): void {
  minutes += 1;
  Date.now = () => present() + minutes * 61_000;
}
afterEach(() => {
  Date.now = present;
  minutes = 0;
});

const days = Array.from({length: DAYS}, (_, day) => FIRST_SEED + day);

describe.each([
  ['two users', [ANN, BOB]],
  ['one user', [ANN, ANN]],
] as const)('%s', (_who, users) => {
  test.each(days)('day %i', async (seed) => {
    await server.control('/reset');
    for (const phone of phones) await phone.clear();
    const day = startDay(seed, users);
    await day.live();
    await day.end();
    const faults = await day.faults();
    if (process.env.DIARY) process.stdout.write(`${[...day.diary, ...(await uploads())].join('\n')}\n`);
    expect(faults).toEqual([]);
  });
});
