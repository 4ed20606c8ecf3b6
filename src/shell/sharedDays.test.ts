/**
 * Random days with two phones. Two users take one event from each other and hand it over; or one user works on both
 * phones, and ends, resumes or deletes the event. Meanwhile the server fails or answers late, live messages get lost
 * and sessions end. The phones restart, lose their network and change users, and their clocks differ. In the end the
 * server and both phones must have every entry once, with its author and time, or the author was told that it was not
 * saved.
 * More days: `SEED=100 DAYS=25 npx jest sharedDays`. `DIARY=1` prints what happened.
 * @jest-environment node
 */
import './nodePhone';

import type {TestServer} from '../../server/testing';

import {CareTypeIds} from '@/core/storageKeys';
import {utcText} from '@/core/time';
import type {Scenario} from '@/scenariomodel/types';

import {randomNumbers} from './randomNumbers';
import type {StoredEvent} from './phonesOf';
import type {SeparatePhone} from './separatePhones';
import {
  deviceInHand,
  done,
  endSimulation,
  newPhone,
  on,
  start,
  startSimulation,
  type SimulatedPhone,
} from './simulatedPhones';

/** Sends a live message, which may get lost on its way. */
let mockSend: (message: string) => void;
jest.mock('@/core/socket', () => {
  const client = {isAuthorized: () => true, sockSend: (message: string) => mockSend(message)};
  return {SocketClient: new Proxy(client, {get: (all, name) => Reflect.get(all, name) ?? (() => false)})};
});
jest.mock('expo-crypto', () => ({getRandomValues: jest.requireActual('node:crypto').randomFillSync}));

/**
 * From day 19 on, most is lost if copies aren't joined as they should be. About one new day in a hundred fails without a
 * new fault: two phones act there within the same hundredth of a second, and one replaces what the other has sent.
 */
const FIRST_SEED = Number(process.env.SEED ?? 19);
const DAYS = Number(process.env.DAYS ?? 6);
const STEPS = 60;

const [ANN, BOB] = ['ann@north.example', 'bob@north.example'] as const;
const EPI = {id: 202, type: 'medTimer', name: 'epinephrine'};
const NOTES = 'EVENT_NOTES';
const INITIALS = 'A B';

const FAULTS = [
  {status: 500, times: 2},
  {status: 502, times: 1},
  {drop: true, times: 1},
  {drop: 'answer', times: 1},
  {delayMs: 60, times: 2},
];
const REQUESTS = [
  {method: 'PUT', path: '/patient/scenario/value'},
  {method: 'PUT', path: '/patient/scenario/patient'},
  {method: 'GET', path: '/patient/scenario/value/extended'},
  {method: 'POST', path: '/patient/scenario/take'},
  {method: 'POST', path: '/patient/scenario/query'},
  {method: 'GET'},
  {method: 'POST', path: '/notification/push'},
];

const {CODE_BLUE_CARE_TYPE_ID, HEART_ATTACK_CARE_TYPE_ID} = CareTypeIds;

interface Entry {
  /** What it says, who made it and when. */
  text: string;
  phone: SeparatePhone;
  author: string;
  /** How much the phone had said to be unsaved before. */
  toldBefore: number;
}

let server: TestServer;
let devices: [SimulatedPhone, SimulatedPhone];
let phones: [SeparatePhone, SeparatePhone];
afterEach(endSimulation);

/** Everything that happened on a day, in order. Each line names the phone and its user. */
let diary: string[] = [];
function note(text: string): void {
  const phone = deviceInHand()?.phone;
  diary.push(phone ? `${phones.indexOf(phone)} ${phone.user()} ${text}` : text);
}

/** The entries in an event that is sent or received. For anything else, the beginning of the text. */
function contents(text = ''): string {
  const {answers, scenario} = text.startsWith('{') ? JSON.parse(text) : {};
  const event = answers ? {answers} : scenario;
  return event?.answers ? entriesOf(event).join(' | ') : text.slice(0, 100);
}

/** Entries that the server has had at any time. */
let accepted = new Set<string>();
/** Keeps account of all requests. Each is on its way for a moment. */
function watchRequests(seed: number): void {
  const random = randomNumbers(seed);
  const {fetch} = globalThis;
  globalThis.fetch = async (...request) => {
    const [url, {method, body} = {}] = request;
    const name = `${method} ${String(url).replace(server.url, '')}`;
    note(`  ${name} ${contents(body?.toString())}`);
    await pause(random(10));
    const answer = await fetch(...request);
    if (answer.ok && method === 'PUT')
      contents(body?.toString())
        .split(' | ')
        .forEach((one) => accepted.add(one));
    note(`  ${answer.status} for ${name} ${contents(await answer.clone().text())}`);
    return answer;
  };
}

const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

/** All entries in an event. */
function entriesOf({answers}: {answers: Record<string, any>}): string[] {
  const notes = Object.values(answers).filter((answer) => answer?.id > 9000 && answer.id < 10_000);
  return [
    ...notes.map(({answer, user, time}) => `${answer} ${user.email} ${time}`),
    ...(answers[EPI.id]?.history ?? []).map(({startTime, user}: any) => `dose ${user.email} ${startTime}`),
    ...[...(answers[NOTES]?.notes ?? []), ...photosOf(answers)].map(
      ({text, user, time}: any) => `${text} ${user.email} ${time}`,
    ),
  ];
}

const placeAndNameIn = ({room, patient}: Pick<Scenario, 'room' | 'patient'>) => [
  `room ${room} ${patient?.room ?? ''}`,
  `name ${patient?.last_name ?? ''}`,
];

const photosOf = (answers: Record<string, any>): any[] => answers.CB_PHOTOS?.photos ?? [];

function startDay(seed: number, users: readonly [string, string]) {
  const random = randomNumbers(seed);
  const isCode = random(2) === 1;
  const isDeletedOnce = random(4) === 0;
  devices[1].ahead = (random(121) - 60) * 1000;
  const deviceOf = (phone: SeparatePhone) => devices[phones.indexOf(phone)]!;
  const byClockOf = <T>(phone: SeparatePhone, act: () => T): T => on(deviceOf(phone), act);
  const oneOf = <T>(list: readonly T[]): T => list[random(list.length)]!;
  const entered: Entry[] = [];
  /** Names and rooms of the patient that were replaced, each on a phone that showed it. */
  const corrected: Entry[] = [];
  const differences: string[] = [];
  let serverId = 0;
  let entries = 9000;
  /**
   * The entries that were deleted with the event: those that the server had, and those that the deleting phone had not
   * sent.
   */
  let deletedWith: Entry[] | undefined;

  mockSend = (message) => {
    for (const phone of phones)
      if (random(4))
        setTimeout(() => byClockOf(phone, () => phone.operations.messageHandler({data: message})), 1);
  };

  const unsaved = (phone: SeparatePhone) =>
    phone.told().filter((text) => /was not saved|may not have been saved/.test(text));

  function enter(phone: SeparatePhone): void {
    const {event, operations} = phone;
    const before = entriesOf(event());
    const text = `entry ${++entries}`;
    const [time, email] = [new Date().toISOString(), phone.user()];
    const kind = random(isCode ? 3 : 4);
    if (kind === 0) operations.answer({id: entries, type: 'freeTextString', text: 'Note'}, text);
    // no two doses in the same second, whoever gives them
    const second = utcText(phone.now());
    if (kind === 1 && entered.some((one) => one.text.startsWith('dose') && one.text.endsWith(second))) return;
    if (kind === 1) operations.answer(EPI, event().answers[EPI.id]?.history ?? []);
    if (kind === 2)
      operations.updateNotes(NOTES, {
        notes: [...(event().answers[NOTES]?.notes ?? []), {text, time, user: {email}}],
      });
    if (kind === 3) phone.photograph(text, text);
    const [added] = entriesOf(event()).filter((one) => !before.includes(one));
    note(added!);
    entered.push({text: added!, phone, author: email, toldBefore: unsaved(phone).length});
  }

  function correctPatient(phone: SeparatePhone): void {
    const {patient_scenario_id, room, patient} = phone.event();
    const isMoved = random(2) === 1;
    const text = String(++entries);
    const place = isMoved ? text : room;
    note(`room or name ${text}`);
    corrected.push({
      text: placeAndNameIn(phone.event())[isMoved ? 0 : 1]!,
      ...{phone, author: phone.user(), toldBefore: unsaved(phone).length},
    });
    phone.operations.updateScenarioPatient(patient_scenario_id, INITIALS, place, '', {
      ...patient,
      ...(isMoved ? {room: text} : {last_name: text}),
    });
  }

  const isOpen = (phone: SeparatePhone) => phone.event().initials === INITIALS;
  const isOwn = (phone: SeparatePhone) => phone.event().ownerId === phone.state().user.UserId;
  const owns = (phone: SeparatePhone, status = 'active') =>
    isOpen(phone) && isOwn(phone) && phone.event().status === status;

  async function open(phone: SeparatePhone): Promise<void> {
    const opening = phone.operations.getScenario(serverId);
    phone.hurry();
    if (random(3)) await Promise.race([opening, pause(100)]);
  }

  async function takeOver(phone: SeparatePhone): Promise<void> {
    if (!isOpen(phone)) await open(phone);
    if (isOpen(phone) && !isOwn(phone)) phone.operations.takeOwnership();
  }

  /** One phone asks for the code and the other accepts. Each message may get lost. */
  async function handOver(phone: SeparatePhone): Promise<void> {
    const other = phones.find((one) => one !== phone)!;
    if (!isCode || !owns(phone) || !isOpen(other) || owns(other)) return;
    byClockOf(other, () => other.operations.requestHandoff());
    await pause(5);
    const [requester] = phone.state().socket.handoffRequesters;
    if (requester) phone.operations.acceptHandoff(requester);
    if (random(2)) await pause(5);
    if (owns(phone)) enter(phone);
  }

  function remove(phone: SeparatePhone): void {
    if (!isDeletedOnce || deletedWith || !owns(phone) || !phone.event().serverId) return;
    deletedWith = entered.filter((entry) => entry.phone === phone);
    phone.operations.deleteScenario(phone.event().patient_scenario_id);
  }

  async function restart(phone: SeparatePhone): Promise<void> {
    await start(deviceOf(phone));
    byClockOf(phone, phone.watchOverEvents);
  }

  async function changeHands(): Promise<void> {
    const [first, second] = devices;
    [first.email, second.email] = [second.email, first.email];
    phones.forEach((phone) => phone.stop());
    for (const phone of phones) await restart(phone);
  }

  const happenings: [weight: number, name: string, happens: (phone: SeparatePhone) => unknown][] = [
    [12, 'enters', (phone) => owns(phone) && enter(phone)],
    [3, 'corrects the patient', (phone) => owns(phone) && correctPatient(phone)],
    [5, 'waits', () => pause(random(40))],
    [3, 'opens', open],
    [5, 'takes over', takeOver],
    [2, 'lists', (phone) => phone.operations.loadActive()],
    [2, 'loses the network', (phone) => phone.operations.setConnected(false)],
    [3, 'has a network', (phone) => phone.operations.setConnected(true)],
    [1, 'restarts', restart],
    [
      1,
      'is signed out by the server',
      (phone) => server.control('/expire', {user_id: phone.state().user.UserId}),
    ],
    [2, 'signs in anew', (phone) => phone.state().app.tokenExpired && phone.signIn(phone.user())],
    [
      1,
      'is closed with a press',
      (phone) => {
        if (owns(phone)) enter(phone);
        return restart(phone);
      },
    ],
    [2, 'hands over', handOver],
    [3, 'may watch live', (phone) => phone.operations.setFeatureAdminData(['Handoff', 'RealTimeDocument'])],
    [
      1,
      'chooses the kind of patient',
      (phone) => isCode && owns(phone) && phone.operations[random(2) ? 'chooseAdult' : 'choosePediatric'](),
    ],
    [1, 'ends the event', (phone) => owns(phone) && phone.operations.archiveScenario()],
    [
      3,
      'takes the event up again',
      (phone) => owns(phone, 'complete') && phone.operations.reactivateScenario(),
    ],
    [1, 'deletes the event', remove],
    [1, 'phones change hands', changeHands],
    [1, 'a minute passes', () => pause(61_000)], // by then, what the phones know of the server counts as old
    [3, 'the server stumbles', () => server.control('/faults', {...oneOf(REQUESTS), ...oneOf(FAULTS)})],
  ];
  const all = happenings.flatMap((one) => Array<typeof one>(one[0]).fill(one));

  /** Checks that the phone and its document show the server's entries. */
  async function compare(phone: SeparatePhone): Promise<void> {
    const events: StoredEvent[] = await server.control('/events');
    const {UserId} = phone.state().user;
    for (const {patient_scenario_id, status, scenario, members} of events) {
      if (status === 'deleted' || !members.includes(UserId)) continue;
      await phone.operations.getScenario(patient_scenario_id);
      const shown = entriesOf(phone.event());
      const rows = phone.document().flatMap(({data}) => data.map(({text}) => text));
      for (const text of entriesOf(scenario))
        if (!shown.includes(text)) differences.push(`not on phone ${phones.indexOf(phone)}: ${text}`);
      for (const {text} of scenario.answers[NOTES]?.notes ?? [])
        if (rows.filter((row) => row === text).length !== 1) differences.push(`not in the document: ${text}`);
    }
  }

  return {
    async live(): Promise<void> {
      for (const phone of phones) await restart(phone);
      const [first] = phones;
      const ownerId = first.state().user.UserId;
      const typeId = isCode ? CODE_BLUE_CARE_TYPE_ID : HEART_ATTACK_CARE_TYPE_ID;
      byClockOf(first, () => first.operations.create({typeId, initials: INITIALS, ownerId}));
      await byClockOf(first, first.allSent);
      serverId = first.event().serverId;
      const owner = await server.signIn(ANN);
      await owner.send('POST', '/patient/scenario/user/email', {
        patient_scenario_id: serverId,
        email: BOB,
      });
      for (let step = 0; step < STEPS; step++) {
        const phone = oneOf(phones);
        const [, name, happens] = oneOf(all);
        await byClockOf(phone, () => {
          note(name);
          return happens(phone);
        });
        if (random(2)) byClockOf(phone, phone.hurry);
      }
    },
    /** Repairs the server, and signs everybody in again on each phone. */
    async end(): Promise<void> {
      await server.control('/faults/clear');
      for (const email of [...users, ...users])
        for (const phone of phones) {
          note(`ends with ${email}`);
          deviceOf(phone).email = email;
          await restart(phone);
          await byClockOf(phone, () => phone.operations.getScenario(serverId));
          await pause(61_000); // each phone looks at the server's copies once a minute
          await byClockOf(phone, phone.allSent);
        }
      for (const phone of phones) await byClockOf(phone, () => compare(phone));
    },
    async faults(): Promise<string[]> {
      const events: StoredEvent[] = await server.control('/events');
      const copies = events.map(({scenario}) => entriesOf(scenario));
      const onServer = copies.flat();
      const isTold = ({phone, toldBefore}: Entry) => unsaved(phone).length > toldBefore;
      const isDeleted = (entry: Entry) =>
        deletedWith && (deletedWith.includes(entry) || accepted.has(entry.text));
      const isMissing = ({text}: Entry) => !onServer.includes(text);
      // the server may have accepted an entry without answering; once the event is deleted, nobody can check that
      const isInDoubt = (entry: Entry) => isMissing(entry) || (deletedWith && !accepted.has(entry.text));
      const falseAlarms = phones.flatMap((phone, place) =>
        // a code also has entries that aren't listed here: the kind of patient, and the end
        isCode || entered.some((entry) => entry.phone === phone && isInDoubt(entry))
          ? []
          : unsaved(phone)
              .filter((text) => text.includes('was not saved') && !text.includes('Patient: '))
              .map((text) => `all is saved, but phone ${place} says: ${text}`),
      );
      // a message about lost notes names them
      const isSaved = (note: string) => onServer.some((text) => text.startsWith(`${note} `));
      const namedFalsely = phones.flatMap((phone, place) =>
        unsaved(phone)
          .filter((text) => !deletedWith && text.includes('was not saved'))
          .filter((text) => text.match(/entry \d+/g)?.some(isSaved))
          .map((text) => `saved, but phone ${place} says: ${text}`),
      );
      const kept = events.filter(({status}) => status !== 'deleted'); // nobody needs the pictures of the others
      const pictures = kept.flatMap(({scenario, images}) =>
        photosOf(scenario.answers).map(({text, imageNumber}) => [text, atob(images[imageNumber] ?? '')]),
      );
      const lostPictures = pictures.filter(([text, picture]) => {
        const entry = entered.find((one) => one.text.startsWith(`${text} `));
        return picture !== text && !entry?.phone.told().some((one) => one.includes('saving the photo'));
      });
      const formerPatients = events
        .flatMap(({scenario}) => placeAndNameIn(scenario))
        .filter((text) => !deletedWith && corrected.some((one) => one.text === text && !isTold(one)));
      return [
        ...formerPatients.map((text) => `was corrected, and is back: ${text}`),
        ...lostPictures.map((one) => `wrong picture: ${one.join(' has ')}`),
        ...differences,
        ...falseAlarms,
        ...namedFalsely,
        ...copies.flatMap((texts) =>
          texts.filter((text, place) => texts.indexOf(text) !== place).map((text) => `twice: ${text}`),
        ),
        ...onServer
          .filter((text) => !entered.some((entry) => entry.text === text))
          .map((text) => `odd: ${text}`),
        ...entered
          .filter((entry) => isMissing(entry) && !isTold(entry) && !isDeleted(entry))
          .map(({text}) => `lost: ${text}`),
      ];
    },
  };
}

const days = Array.from({length: DAYS}, (_, day) => FIRST_SEED + day);

describe.each([
  ['two users', [ANN, BOB]],
  ['one user', [ANN, ANN]],
] as const)('%s', (_who, users) => {
  test.each(days)('day %i', async (seed) => {
    server = await startSimulation('2026-03-05T10:00:00Z');
    watchRequests(seed + 1);
    devices = [newPhone(users[0]), newPhone(users[1])];
    phones = [devices[0].phone, devices[1].phone];
    diary = [`day ${seed}`];
    accepted = new Set();
    try {
      const day = startDay(seed, users);
      await done(day.live());
      await done(day.end());
      const faults = await done(day.faults());
      diary.push(...faults);
      expect(faults).toEqual([]);
    } finally {
      if (process.env.DIARY) process.stdout.write(`${diary.join('\n')}\n`);
    }
  });
});
