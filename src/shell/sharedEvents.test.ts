/**
 * Two phones and one event: who owns it, and what happens to the entries of both.
 * @jest-environment node
 */
import './ownTime';

import {startServerHere, type TestServer} from '../../server/testing';

import {CareTypeIds} from '@/core/storageKeys';

import {separatePhone, type SeparatePhone} from './separatePhones';

jest.mock('@/core/socket', () => ({
  SocketClient: new Proxy({}, {get: (_, name) => () => name === 'isAuthorized'}),
}));
jest.mock('expo-crypto', () => ({getRandomValues: jest.requireActual('node:crypto').randomFillSync}));

const HEART_ATTACK = CareTypeIds.HEART_ATTACK_CARE_TYPE_ID;
const [ANN, BOB] = ['ann@north.example', 'bob@north.example'];
const EPI = {id: 202, type: 'medTimer', name: 'epinephrine'};

let server: TestServer;
let first: SeparatePhone;
let second: SeparatePhone;
beforeAll(async () => {
  server = await startServerHere();
});
beforeEach(async () => {
  await server.control('/reset');
  [first, second] = [separatePhone(server), separatePhone(server)];
  await first.start();
  await second.start();
});
afterEach(() => {
  for (const phone of [first, second]) {
    phone.operations.resetScenario(); // stops the clocks of a code
    phone.stop();
  }
});
afterAll(() => server.close());

const note = (phone: SeparatePhone, id: number, text = `note ${id}`) =>
  phone.operations.answer({id, type: 'freeTextString', text: 'Note'}, text);

/** All doses are part of one answer. */
function giveDose(phone: SeparatePhone): void {
  phone.operations.answer(EPI, phone.event().answers[EPI.id]?.history ?? []);
}

async function onServer() {
  const [event] = await server.control('/events');
  const answers = Object.values<any>(event.scenario.answers).filter(
    (answer) => answer?.id > 9000 || answer?.id === EPI.id,
  );
  const entries = answers.flatMap(({id, answer, history, user}) =>
    history
      ? history.map((dose: any) => `dose ${dose.value} by ${dose.user.name}`)
      : [`${answer ?? id} by ${user.name}`],
  );
  return {owner: event.owner_id, status: event.status, entries};
}

/** An event of Ann's that Bob has open too. */
async function shared(typeId: number = HEART_ATTACK) {
  const ann = await first.signIn(ANN);
  first.operations.create({typeId, initials: 'A B', room: '12', ownerId: ann});
  note(first, 9001);
  await first.allSent();
  const {serverId} = first.event();
  const sender = await server.signIn(ANN);
  await sender.send('POST', '/patient/scenario/user/email', {patient_scenario_id: serverId, email: BOB});
  const bob = await second.signIn(BOB);
  await opened(second, serverId);
  return {ann, bob, serverId};
}

async function opened(phone: SeparatePhone, serverId: number): Promise<void> {
  const opening = phone.operations.getScenario(serverId);
  phone.hurry();
  await opening;
}

test.each([
  ['stroke', CareTypeIds.STROKE_CARE_TYPE_ID],
  ['code', CareTypeIds.CODE_BLUE_CARE_TYPE_ID],
])('a phone and a tablet enter in turn, seconds apart, in one %s: nothing gets lost', async (_, typeId) => {
  const ownerId = await first.signIn(ANN);
  first.operations.create({typeId, initials: 'A B', room: '12', ownerId});
  note(first, 9001);
  note(first, 9002);
  await first.allSent();
  await second.signIn(ANN);
  await opened(second, first.event().serverId);
  const {patient_scenario_id: localId} = second.event();
  second.operations.updateScenarioPatient(localId, '', '14', '', {first_name: 'Joan', last_name: 'Marsh'});
  note(second, 9003);
  second.operations.answer({id: 9001, type: 'freeTextString'}, null); // taken back
  await second.allSent();
  second.stop(); // its screen goes off

  note(first, 9004);
  await first.allSent();
  const [{scenario}] = await server.control('/events');
  expect(scenario).toMatchObject({room: '14', patient: {last_name: 'Marsh'}});
  expect((await onServer()).entries).toEqual([9002, 9003, 9004].map((id) => `note ${id} by Ann Lee`));
  expect(first.event().patient).toMatchObject({last_name: 'Marsh'});
});

test('a phone that signs in late adds its entries to those of the other phone', async () => {
  const ann = await first.signIn(ANN);
  first.operations.create({typeId: HEART_ATTACK, initials: 'A B', room: '12', ownerId: ann});
  note(first, 9001);
  await first.allSent();
  const {serverId} = first.event();
  await server.control('/faults', {path: '/patient/scenario/value', status: 500, times: 1});
  note(first, 9002);
  await first.until('the upload was refused', async () =>
    (await server.control('/requests')).some(({status}: any) => status === 500),
  );
  first.stop(); // switched off

  await second.signIn(ANN);
  await opened(second, serverId);
  note(second, 9003);
  await second.allSent();
  second.operations.archiveScenario(false);
  await second.until('the event is over', async () => (await onServer()).status === 'complete');

  await first.start();
  await first.signIn(ANN);
  await first.allSent();
  expect(await onServer()).toEqual({
    owner: ann,
    status: 'complete',
    entries: ['note 9001 by Ann Lee', 'note 9002 by Ann Lee', 'note 9003 by Ann Lee'],
  });
});

test('what its owner has not sent stays when a colleague looks at the event on the same phone meanwhile', async () => {
  const {serverId} = await shared();
  first.operations.setConnected(false);
  note(first, 9002);
  await first.signIn(BOB);
  await opened(first, serverId);
  await first.signIn(ANN);
  await first.allSent();
  expect((await onServer()).entries).toEqual(['note 9001 by Ann Lee', 'note 9002 by Ann Lee']);
});

test("after a takeover nothing is uploaded before the previous owner's entries have come", async () => {
  const {bob} = await shared();
  giveDose(first);
  await first.allSent();
  await server.control('/faults', {path: '/patient/scenario/value/extended', status: 500, times: 1});
  second.operations.takeOwnership();
  giveDose(second);
  await second.until('the dose has arrived', async () => (await onServer()).entries.length === 3);
  expect(await onServer()).toMatchObject({
    owner: bob,
    entries: ['dose 1 by Ann Lee', 'dose 2 by Bob Ray', 'note 9001 by Ann Lee'],
  });
});

test.each([
  ['after a look at the server’s copy', 'takes', ''],
  ['after a live message from an older phone of its owner', 'takes', 'EVENT_UPDATE'],
  ['when such a phone hands it over', 'is given', 'ACCEPT_HANDOFF'],
])('whoever takes a code over %s removes nothing that the screen did not show', async (_, way, type) => {
  const {ann, bob, serverId} = await shared(CareTypeIds.CODE_BLUE_CARE_TYPE_ID);
  const older = {...first.event(), steps: undefined};
  note(first, 9002);
  await first.allSent();
  second.operations.setFeatureAdminData(['RealTimeDocument', 'Handoff']);
  const looking = second.operations.askServer(serverId);
  second.hurry();
  await looking;
  if (way === 'is given') second.operations.requestHandoff();
  const message = {type, from: ann, patient_scenario_id: serverId, data: JSON.stringify(older)};
  if (type) second.operations.messageHandler({data: JSON.stringify(message)});
  if (way === 'takes') second.operations.takeOwnership();
  await second.until('the event is Bob’s', async () => (await onServer()).owner === bob);
  note(second, 9003);
  await second.allSent();
  expect((await onServer()).entries).toEqual([
    'note 9001 by Ann Lee',
    'note 9002 by Ann Lee',
    'note 9003 by Bob Ray',
  ]);
});

test('a user who has lost an event is told what was not saved, even after a restart', async () => {
  for (const restarts of [false, true]) {
    await server.control('/reset');
    const {bob} = await shared();
    first.operations.setConnected(false);
    note(first, 9002);
    second.operations.takeOwnership();
    note(second, 9003);
    await second.allSent();
    if (restarts) {
      await first.start();
      await first.signIn(ANN);
    } else first.operations.setConnected(true);
    await first.until('Ann is told', () => first.told().some((text) => text.includes('was not saved')));
    expect(first.told().filter((text) => text.includes('not saved'))).toEqual([
      expect.stringMatching(
        restarts
          ? /^Event Ownership Changed: Someone has taken ownership of a Heart Attack patient\. What you entered since \d\d:\d\d was not saved\.$/
          : /^Event Ownership Changed: Someone has taken ownership of this event\. Switching to read only view\. What you entered since \d\d:\d\d was not saved\.$/,
      ),
    ]);
    expect(await onServer()).toMatchObject({
      owner: bob,
      entries: ['note 9001 by Ann Lee', 'note 9003 by Bob Ray'],
    });
    await first.allSent();
    first.stop();
    second.stop();
    [first, second] = [separatePhone(server), separatePhone(server)];
    await first.start();
    await second.start();
  }
});

test('a patient who was corrected in a dead spot during a takeover is named to whoever lost the event, once', async () => {
  const {bob} = await shared();
  first.operations.setConnected(false);
  const {patient_scenario_id: localId} = first.event();
  first.operations.updateScenarioPatient(localId, '', '14', '', {first_name: 'Joan', last_name: 'Marsh'});
  first.operations.answer({id: 9001, type: 'freeTextString'}, null);
  second.operations.takeOwnership();
  await second.until('the event is Bob’s', async () => (await onServer()).owner === bob);
  await second.allSent();
  first.operations.setConnected(true);
  await first.until('Ann is told', () => first.told().length > 0);
  await first.allSent();
  expect(first.told()).toEqual([
    'Event Ownership Changed: Someone has taken ownership of this event. Switching to read only view. What you entered was not saved:\nPatient: Joan Marsh, room 14',
  ]);
  const sent = (await server.control('/requests')).map(({path}: any) => path);
  expect(sent).not.toContain('/patient/scenario/patient'); // the patient is Bob’s to name
});

test.each([
  ['at once', false, ''],
  ['also where the new owner was seen before', true, ''],
  ['with what was entered', false, ' What you entered since \\d\\d:\\d\\d was not saved\\.'],
])('whoever ends an event that a colleague owns by now hears that it goes on, %s', async (...given) => {
  const [, isSeen, unsaved] = given;
  const {bob} = await shared();
  first.operations.setConnected(false);
  second.operations.takeOwnership();
  await second.until('the event is Bob’s', async () => (await onServer()).owner === bob);
  if (unsaved) note(first, 9002);
  first.operations.archiveScenario(false);
  if (isSeen) await server.control('/faults', {path: '/patient/scenario/status', status: 500, times: 1});
  first.operations.setConnected(true);
  await first.until('Ann is told', () => first.told().length > 0);
  await first.allSent();
  expect(first.told()).toEqual([
    expect.stringMatching(
      `^Event Ownership Changed: Someone has taken ownership of a Heart Attack patient\\.${unsaved} The event was not ended\\.$`,
    ),
  ]);
  expect(await onServer()).toMatchObject({owner: bob, status: 'active'});
  first.operations.loadActive();
  await first.until('it is active again', () => first.state().events.active[0]?.scenario.ownerId === bob);
});

test('an event that a watcher takes up again goes on, although the server fails at first', async () => {
  await shared();
  first.operations.archiveScenario(false);
  await first.allSent();
  const {serverId} = second.event();
  await opened(second, serverId);
  await server.control('/faults', {path: '/patient/scenario/status', status: 500, times: 1000});
  second.operations.reactivateScenario(false);
  const refreshed = second.operations.updateScenarioAnswers();
  second.hurry();
  await refreshed;
  await server.control('/faults/clear');
  await second.allSent();
  expect((await onServer()).status).toBe('active');
  expect([second.event().status, second.told()]).toEqual(['active', []]);
});

test.each(['', ', and enters something'])(
  'whoever takes an event up again without a network%s does not reopen what its new owner has ended since',
  async (entry) => {
    const {bob} = await shared();
    first.operations.setConnected(false);
    if (entry) note(first, 9002);
    first.operations.archiveScenario(false);
    first.operations.reactivateScenario(false);
    second.operations.takeOwnership();
    await second.until('the event is Bob’s', async () => (await onServer()).owner === bob);
    second.operations.archiveScenario(false);
    await second.until('the event is over', async () => (await onServer()).status === 'complete');
    const {now} = Date;
    const clock = jest.spyOn(Date, 'now').mockImplementation(() => now() + 61_000);
    first.operations.setConnected(true);
    await first.allSent();
    clock.mockRestore();
    expect(await onServer()).toMatchObject({owner: bob, status: 'complete'});
  },
);

test.each([
  ['what the new owner has not got', 'was not saved', () => note(first, 9003)],
  ['nothing where the new owner has all of it', '', () => undefined],
  ['nothing where the new owner shows all of it', '', () => note(first, 9003), true],
])(
  'whoever has handed an event over before all was sent hears %s',
  async (_, news, enterMore, isShown = false) => {
    const {ann, bob, serverId} = await shared();
    await server.control('/faults', {path: '/patient/scenario/value', status: 500, times: 99});
    note(first, 9002);
    first.operations.addHandoffRequester(bob);
    first.operations.acceptHandoff(bob);
    enterMore();
    const message = {type: 'HANDOFF_COMPLETE', from: bob, to: ann, patient_scenario_id: serverId};
    first.operations.messageHandler({data: JSON.stringify(message)});
    first.operations.setFeatureAdminData(['RealTimeDocument']);
    const update = {...message, type: 'EVENT_UPDATE', to: undefined, data: JSON.stringify(first.event())};
    if (isShown) first.operations.messageHandler({data: JSON.stringify(update)});
    const look = () => {
      const looked = first.operations.askServer(serverId);
      first.hurry();
      return looked;
    };
    await look(); // there, Ann still owns it
    second.operations.takeOwnership();
    await second.until('the server knows the new owner', async () => (await onServer()).owner === bob);
    await look();
    await first.until('nothing waits any more', () =>
      first.state().events.active.every((one) => !one.pending),
    );
    expect(first.told().join()).toContain(news);
    expect(first.told()).toHaveLength(news ? 1 : 0);
  },
);

test('watchers learn of a new owner, of the end and of a new start once, though the messages come late', async () => {
  const {serverId} = await shared();
  const looked = async () => {
    const looking = second.operations.updateScenarioAnswers();
    second.hurry();
    await looking;
  };
  const hears = (type: string) => {
    const data = {type, patient_scenario_id: String(serverId)};
    second.operations.handleNotification({title: 'Heart Attack Event', body: 'News', data});
    return looked();
  };
  const cat = await server.signIn('cat@north.example');
  await cat.send('POST', '/patient/scenario/take', {patient_scenario_id: serverId});
  await looked();
  expect([second.event().ownerId, second.event().status]).toEqual([cat.id, 'active']);

  await cat.send('PUT', '/patient/scenario/status', {patient_scenario_id: serverId, status: 'complete'});
  await looked();
  await second.until('Bob is told', () => second.told().length > 0);
  expect(second.told()).toEqual([
    'Event Archived: This Heart Attack event has been archived. Switching to archive view.',
  ]);
  expect([second.event().status, second.screen()]).toEqual(['complete', 'DocumentView']);
  await hears('EVENT_ARCHIVE');

  await cat.send('PUT', '/patient/scenario/status', {patient_scenario_id: serverId, status: 'active'});
  await looked();
  expect([second.event().status, second.screen()]).toEqual(['active', 'DocumentView']);
  await hears('EVENT_REACTIVE');
  expect(second.told().slice(1)).toEqual([
    'Event Reactived: This Heart Attack event has been reactived. Switching to active view.',
  ]);
});

test('an event that has just arrived counts as new, even in an old list', async () => {
  const {serverId} = await shared();
  const listed = '2024-03-05T10:00:00Z';
  second.operations.loadActive();
  await second.until('the list has come', () => second.state().events.active.length > 0);
  second.operations.setLastActiveSync(listed);
  await opened(second, serverId);
  const seenAt = second.state().app.eventSeenAt;
  expect(seenAt > listed).toBe(true);
  second.operations.openFromEvents(serverId);
  expect(second.state().app.eventSeenAt).toBe(seenAt);
});

test('no event opens over a note that is being written, when a colleague takes it', async () => {
  const {bob, serverId} = await shared();
  first.open('ManageNotesLegacy');
  second.operations.takeOwnership();
  await second.until('the event is Bob’s', async () => (await onServer()).owner === bob);
  const asked = first.operations.askServer(serverId);
  first.hurry();
  await asked;
  expect([first.event().ownerId, first.screen()]).toEqual([bob, 'ManageNotesLegacy']);
  first.press('Dismiss');
  expect([first.told(), first.screen()]).toEqual([[], 'ManageNotesLegacy']);
});

test.each([
  ["leaves the event to a colleague's newer one", false],
  ['saves what was entered since', true],
])('a takeover that could not be sent for minutes %s', async (_, enters) => {
  const {bob, serverId} = await shared();
  second.operations.setConnected(false);
  second.operations.takeOwnership();
  if (enters) note(second, 9002);
  const cat = await server.signIn('cat@north.example');
  await cat.send('POST', '/patient/scenario/take', {patient_scenario_id: serverId});

  const {now} = Date;
  const clock = jest.spyOn(Date, 'now').mockImplementation(() => now() + 61_000);
  second.operations.setConnected(true);
  await second.allSent();
  const owner = enters ? bob : cat.id;
  await second.until('both agree on the owner', async () => {
    const {ownerId} = second.event();
    return ownerId === owner && (await onServer()).owner === owner;
  });
  clock.mockRestore();
  expect((await onServer()).entries).toHaveLength(enters ? 2 : 1);
  expect(second.told()).toEqual(
    enters
      ? []
      : ['Event Ownership Changed: Someone has taken ownership of this event. Switching to read only view.'],
  );
});

test.each([
  ['a note was written', true, false],
  ['a note was written and the app restarts', true, true],
  ['nothing was entered', false, false],
  ['nothing was entered and the app restarts', false, true],
])('an event that was taken over and ended without a network is over on the server: %s', async (...given) => {
  const [, enters, restarts] = given;
  const {bob} = await shared();
  second.operations.setConnected(false);
  second.operations.takeOwnership();
  if (enters) note(second, 9002);
  second.operations.archiveScenario(false);
  if (restarts) {
    await second.start();
    await second.signIn(BOB);
  }
  const {now} = Date;
  const clock = jest.spyOn(Date, 'now').mockImplementation(() => now() + 61_000);
  second.operations.setConnected(true);
  await second.until('the event is Bob’s', async () => (await onServer()).owner === bob);
  await second.allSent();
  clock.mockRestore();
  const {status, entries} = await onServer();
  expect([status, entries.length]).toEqual(['complete', enters ? 2 : 1]);
});

test('an event that was ended after the session is over once its user has signed out and in again', async () => {
  const {ann} = await shared();
  await server.control('/expire', {user_id: ann});
  note(first, 9002);
  await first.until('the session is over', () => first.state().app.tokenExpired);
  first.operations.archiveScenario(false);
  await first.operations.logout(true); // the phone offers this once the session is over
  await first.signIn(ANN);
  await first.allSent();
  expect((await onServer()).status).toBe('complete');
});

test('the same where the session has ended meanwhile: the colleague keeps the event', async () => {
  const {bob, serverId} = await shared();
  second.operations.setConnected(false);
  second.operations.takeOwnership();
  const cat = await server.signIn('cat@north.example');
  await cat.send('POST', '/patient/scenario/take', {patient_scenario_id: serverId});
  await server.control('/expire', {user_id: bob});
  second.operations.setTokenExpired(true); // the queue reports this
  const {now} = Date;
  const clock = jest.spyOn(Date, 'now').mockImplementation(() => now() + 61_000);
  second.operations.setConnected(true);
  await second.until('the token is refused', async () =>
    (await server.control('/requests')).some(({status}: any) => status === 401),
  );
  await second.signIn(BOB);
  second.operations.setTokenExpired(false);
  await second.until('Bob watches', () => second.event().ownerId !== bob || second.told().length > 0);
  clock.mockRestore();
  expect([second.event().ownerId, (await onServer()).owner]).toEqual([cat.id, cat.id]);
});

test('a watcher who saw an event change owners can take it over, even if the request goes out late', async () => {
  const {bob, serverId} = await shared();
  const history = async () => {
    const [{scenario}] = await server.control('/events');
    return scenario.transferHistory.map((entry: any) => entry.target_user_id);
  };
  const cat = await server.signIn('cat@north.example');
  await cat.send('POST', '/patient/scenario/take', {patient_scenario_id: serverId});
  const [{scenario}] = await server.control('/events');
  const transferHistory = [{target_user_id: cat.id, target_user_name: 'Cat', time: '2024-03-05T10:00:00Z'}];
  const taken = {...scenario, ownerId: cat.id, transferHistory};
  await cat.send('PUT', '/patient/scenario/value', {patient_scenario_id: serverId, ...taken});
  expect(await history()).toEqual([cat.id]);
  const asked = second.operations.askServer(serverId);
  second.hurry();
  await asked;
  await second.until('Bob sees the new owner', () => second.event().transferHistory.length === 1);

  second.operations.setConnected(false);
  second.operations.takeOwnership();
  const {now} = Date;
  const clock = jest.spyOn(Date, 'now').mockImplementation(() => now() + 61_000);
  second.operations.setConnected(true);
  await second.until('the event is Bob’s', async () => (await history()).length === 2);
  clock.mockRestore();
  expect(await history()).toEqual([cat.id, bob]);
  expect(second.told()).toEqual([]);
});

test.each([
  ['at once', 0],
  ['minutes later', 120_000],
])(
  "what was entered after the acceptance of a handover goes up again %s, not the new owner's copy on display",
  async (_, wait) => {
    const {ann, bob, serverId} = await shared();
    await server.control('/faults', {path: '/patient/scenario/value', status: 500, times: 99});
    first.operations.addHandoffRequester(bob);
    first.operations.acceptHandoff(bob);
    const shown = {...first.event(), ownerId: bob};
    note(first, 9002);
    await first.until('the upload was refused', async () =>
      (await server.control('/requests')).some(({status}: any) => status === 500),
    );
    first.operations.setFeatureAdminData(['RealTimeDocument']);
    const message = {from: bob, patient_scenario_id: serverId};
    for (const news of [
      {...message, type: 'HANDOFF_COMPLETE', to: ann},
      {...message, type: 'EVENT_UPDATE', data: JSON.stringify(shown)},
    ])
      first.operations.messageHandler({data: JSON.stringify(news)});
    await server.control('/faults/clear');
    const {now} = Date;
    const clock = jest.spyOn(Date, 'now').mockImplementation(() => now() + wait);
    first.operations.syncLists(true);
    await first.allSent();
    clock.mockRestore();
    expect((await onServer()).entries).toEqual(['note 9001 by Ann Lee', 'note 9002 by Ann Lee']);
    expect(first.event().answers).not.toHaveProperty('9002');
  },
);

test.each(['EVENT_TAKEN', 'EVENT_ARCHIVE'])('an %s push that comes late costs no entry', async (type) => {
  const {ann, serverId} = await shared();
  await server.control('/faults', {path: '/patient/scenario/value', status: 500, times: 1});
  note(first, 9002);
  first.operations.handleNotification({
    title: 'Event Transferred',
    body: 'Bob Ray has taken ownership.',
    data: {type, patient_scenario_id: String(serverId)},
  });
  await first.until('the note has arrived', async () => (await onServer()).entries.length === 2);
  expect(first.event()).toMatchObject({ownerId: ann, status: 'active'});
  expect(first.told()).toEqual([]);
  note(first, 9004);
  await first.allSent();
  expect((await onServer()).entries).toHaveLength(3);
});

test('an owner stays in the event when an earlier removal is heard of late, and leaves it when it is gone', async () => {
  const {serverId} = await shared();
  first.operations.setCurrentScenario('Document View');
  const hear = (type: string) =>
    first.operations.handleNotification({
      title: 'Removed',
      body: 'You were removed.',
      data: {type, patient_scenario_id: String(serverId)},
    });
  const questions = async () =>
    (await server.control('/requests')).filter(({path}: any) => path.endsWith('/extended')).length;
  const before = await questions();
  hear('EVENT_REMOVE');
  first.hurry();
  await first.until('the server was asked', async () => (await questions()) > before);
  note(first, 9002);
  await first.allSent();
  expect(first.told()).toEqual([]);
  expect(first.state().events.active).toHaveLength(1);

  const otherPhone = await server.signIn(ANN);
  await otherPhone.send('PUT', '/patient/scenario/status', {
    patient_scenario_id: serverId,
    status: 'deleted',
  });
  hear('EVENT_DELETE');
  await first.until('the event has left the list', () => first.state().events.active.length === 0);
  expect(first.told()).toEqual(['Removed: You were removed.']);
});

test('a user working on an event that was deleted on another phone is told, and leaves it', async () => {
  const {serverId} = await shared();
  const otherPhone = await server.signIn(ANN);
  const status = {patient_scenario_id: serverId, status: 'deleted'};
  await otherPhone.send('PUT', '/patient/scenario/status', status);
  note(first, 9002);
  await first.until('the event has left the list', () => first.state().events.active.length === 0);
  expect(first.told()).toEqual([
    expect.stringMatching(
      /^Event Removed: This event was deleted on another phone\. What you entered since \d\d:\d\d was not saved\.$/,
    ),
  ]);
});

test.each([
  ['at once', 0],
  ['after a look at the server', 61_000],
])(
  'a running code that its owner deletes on another phone goes on with every entry, found %s',
  async (_, later) => {
    const ownerId = await first.signIn(ANN);
    first.operations.create({typeId: CareTypeIds.CODE_BLUE_CARE_TYPE_ID, initials: 'A B', ownerId});
    note(first, 9001);
    await first.allSent();
    const deleted = first.event().serverId;
    await second.signIn(ANN);
    await opened(second, deleted);
    second.operations.deleteScenario(second.event().patient_scenario_id);
    const events = (): Promise<any[]> => server.control('/events');
    await second.until('the code is deleted', async () => (await events())[0].status === 'deleted');

    const {now} = Date;
    const clock = jest.spyOn(Date, 'now').mockImplementation(() => now() + later);
    note(first, 9002);
    giveDose(first);
    await first.until('the code is there again', async () => (await events()).length === 2);
    note(first, 9003);
    await first.allSent();
    clock.mockRestore();

    const [, anew, ...others] = await events();
    expect(others).toEqual([]);
    expect(anew).toMatchObject({owner_id: ownerId, status: 'active', care_scenario_id: 3});
    expect(Object.keys(anew.scenario.answers)).toEqual(
      expect.arrayContaining(['9001', '9002', '9003', `${EPI.id}`]),
    );
    expect(first.event()).toMatchObject({serverId: anew.patient_scenario_id, status: 'active'});
    expect(first.told()).toEqual([
      'Event Removed: This event was deleted on another phone. It goes on here as a new event, with all entries.',
    ]);
  },
);

test.each([HEART_ATTACK, CareTypeIds.CODE_BLUE_CARE_TYPE_ID])(
  'an event of type %i that is deleted before the server has agreed to its takeover stays deleted',
  async (typeId) => {
    await shared(typeId);
    await server.control('/faults', {path: '/patient/scenario/take', delayMs: 100, times: 1});
    second.operations.takeOwnership();
    second.operations.deleteScenario(second.event().patient_scenario_id);
    await second.until('the previous owner is told', async () =>
      (await server.control('/requests')).some(({path}: any) => path === '/notification/push'),
    );
    await second.allSent();
    expect(await server.control('/events')).toMatchObject([{status: 'deleted'}]);
    expect(second.told()).toEqual([]);
  },
);

test.each([
  ['is gone', 'deleted', false],
  ["stays a colleague's who has taken it since", 'active', true],
])('an event that was taken over and deleted without a network %s', async (_, status, isTaken) => {
  const {serverId} = await shared();
  const cat = await server.signIn('cat@north.example');
  second.operations.setConnected(false);
  second.operations.takeOwnership();
  note(second, 9002);
  second.operations.deleteScenario(second.event().patient_scenario_id);
  if (isTaken) await cat.send('POST', '/patient/scenario/take', {patient_scenario_id: serverId});
  await second.start();
  await second.signIn(BOB);
  await second.allSent();
  expect((await onServer()).status).toBe(status);
});

test('an event opens also after a restart, when another phone of its owner has gone on with it', async () => {
  await first.signIn(ANN);
  first.operations.create({typeId: HEART_ATTACK, initials: 'A B', ownerId: first.state().user.UserId});
  await first.allSent();
  const {serverId} = first.event();
  await second.signIn(ANN);
  await opened(second, serverId);
  const chestPain = first.event().steps[0]!.questions.find(({type}) => type === 'boolean')!;
  first.operations.answer(chestPain, true);
  await first.allSent();
  await first.start();
  note(second, 9002);
  await second.allSent();
  await first.signIn(ANN);
  await opened(first, serverId);
  expect(Object.keys(first.event().answers)).toEqual(expect.arrayContaining([`${chestPain.id}`, '9002']));
});

test('what the owner writes into the document of a code on one phone outlives what the other one sends', async () => {
  const ownerId = await first.signIn(ANN);
  first.operations.create({typeId: CareTypeIds.CODE_BLUE_CARE_TYPE_ID, initials: 'A B', ownerId});
  note(first, 9001);
  await first.allSent();
  await second.signIn(ANN);
  await opened(second, first.event().serverId);
  const comment = (row: string) => {
    const comments = second.event().answers.EVENT_DOC_COMMENTS;
    second.operations.updateNotes('EVENT_DOC_COMMENTS', {...comments, [row]: [{text: 'Seen'}]});
  };
  comment('9001');
  second.operations.handleDeleteEntry({id: '9001'});
  await second.allSent();
  note(first, 9002);
  await first.allSent();

  const look = second.operations.updateScenarioAnswers();
  second.hurry();
  await look;
  expect(second.event().answers).toHaveProperty('9002');
  comment('9002');
  await second.allSent();
  const [{scenario}] = await server.control('/events');
  expect(scenario.answers).toMatchObject({
    9002: {answer: 'note 9002'},
    EVENT_DOC_COMMENTS: {9001: [{text: 'Seen'}], 9002: [{text: 'Seen'}]},
    EVENT_DOC_DELETED_ENTRIES: {9001: {user: {id: ownerId}}},
  });
});

test('a user who was given a code can open it again without a network, and go on', async () => {
  const {ann, bob, serverId} = await shared(CareTypeIds.CODE_BLUE_CARE_TYPE_ID);
  second.operations.requestHandoff();
  second.operations.setConnected(false);
  const message = {type: 'ACCEPT_HANDOFF', from: ann, to: bob, patient_scenario_id: serverId};
  second.operations.messageHandler({data: JSON.stringify({...message, data: JSON.stringify(first.event())})});
  note(second, 9002);
  second.operations.openFromEvents(serverId);
  expect(second.event().ownerId).toBe(bob);
  second.operations.setConnected(true);
  await second.allSent();
  expect(await onServer()).toMatchObject({
    owner: bob,
    entries: ['note 9001 by Ann Lee', 'note 9002 by Bob Ray'],
  });
});

test('a code that was deleted on another phone goes on as a new one also after a restart', async () => {
  const ownerId = await first.signIn(ANN);
  first.operations.create({typeId: CareTypeIds.CODE_BLUE_CARE_TYPE_ID, initials: 'A B', ownerId});
  await first.allSent();
  const {serverId, patient_scenario_id: localId} = first.event();
  await second.signIn(ANN);
  await opened(second, serverId);
  note(second, 9001);
  await second.allSent();
  first.operations.deleteScenario(localId);
  const events = (): Promise<any[]> => server.control('/events');
  await first.until('the code is deleted', async () => (await events())[0].status === 'deleted');

  await server.control('/faults', {method: 'POST', path: '/patient/scenario', status: 500, times: 99});
  note(second, 9002);
  await second.until('the code is a new one', () => second.told().length);
  await opened(second, serverId); // from an old message
  note(second, 9003);
  await second.start();
  await server.control('/faults/clear');
  await second.signIn(ANN);
  await second.allSent();
  const [, anew, ...others] = await events();
  expect(others).toEqual([]);
  expect(Object.keys(anew.scenario.answers)).toEqual(expect.arrayContaining(['9001', '9002', '9003']));
});

test('a code taken over without a network goes on as a new one when it was deleted meanwhile', async () => {
  const ownerId = await first.signIn(ANN);
  first.operations.create({typeId: CareTypeIds.CODE_BLUE_CARE_TYPE_ID, initials: 'A B', ownerId});
  note(first, 9001);
  await first.allSent();
  const {serverId, patient_scenario_id: localId} = first.event();
  const ann = await server.signIn(ANN);
  await ann.send('POST', '/patient/scenario/user/email', {patient_scenario_id: serverId, email: BOB});
  const bob = await second.signIn(BOB);
  await opened(second, serverId);
  second.operations.setConnected(false);
  second.operations.takeOwnership();
  note(second, 9002);

  first.operations.deleteScenario(localId);
  const events = (): Promise<any[]> => server.control('/events');
  await first.until('the code is deleted', async () => (await events())[0].status === 'deleted');
  await second.start();
  await second.signIn(BOB);
  await second.allSent();
  const [, anew, ...others] = await events();
  expect(others).toEqual([]);
  expect(anew).toMatchObject({owner_id: bob, status: 'active'});
  expect(Object.keys(anew.scenario.answers)).toEqual(expect.arrayContaining(['9001', '9002']));
});

test.each(['', ' and the phone was restarted'])(
  'an event whose creation was answered to nobody%s is there once, with what another phone has entered in it',
  async (restarts) => {
    await first.signIn(ANN);
    await server.control('/faults', {path: '/patient/scenario', drop: 'answer', times: 1});
    first.operations.create({typeId: HEART_ATTACK, initials: 'A B', ownerId: first.state().user.UserId});
    note(first, 9001);
    const events = (): Promise<any[]> => server.control('/events');
    await second.until('the event is there', async () => (await events()).length);
    if (restarts) first.stop();
    await second.signIn(ANN);
    await opened(second, (await events())[0].patient_scenario_id);
    note(second, 9002);
    await second.allSent();
    if (restarts) {
      await first.start();
      await first.signIn(ANN);
    }
    for (const phone of [first, second]) phone.watchOverEvents(); // one of two simultaneous uploads may be replaced
    await first.allSent();
    await first.until('all is there', async () => (await onServer()).entries.length === 2);
    expect(await events()).toHaveLength(1);
  },
);

describe('what a phone has just sent, of an event that it left', () => {
  /** The owner's other phone gets the event before note 9002 has arrived, and sends it after that. */
  async function replaced() {
    const {ann, serverId} = await shared();
    await second.signIn(ANN);
    await opened(second, serverId);
    const [{scenario}] = await server.control('/events');
    note(first, 9002);
    await first.allSent();
    first.operations.resetScenario();
    const later = {...scenario.answers[9001], id: 9003, answer: 'note 9003'};
    const event = {...scenario, patient_scenario_id: serverId, answers: {...scenario.answers, 9003: later}};
    await (await server.signIn(ANN)).send('PUT', '/patient/scenario/value', event);
    return ann;
  }
  const listed = () => first.state().events.active.length;
  async function listsAnew(): Promise<void> {
    const {active} = first.state().events;
    first.operations.loadActive();
    await first.until('the list is there', () => first.state().events.active !== active);
    first.operations.syncLists();
  }

  test('comes back when the other phone has ended the event meanwhile', async () => {
    const owner = await replaced();
    second.operations.archiveScenario(false);
    await second.until('the event is over', async () => (await onServer()).status === 'complete');
    expect((await onServer()).entries).not.toContain('note 9002 by Ann Lee');
    await listsAnew();
    await first.until('the note is there', async () => (await onServer()).entries.length === 3);
    expect(await onServer()).toMatchObject({owner, status: 'complete'});
  });

  test('comes back when the event was ended here, and taken up again', async () => {
    const {serverId} = await shared();
    await second.signIn(ANN);
    await opened(second, serverId);
    note(first, 9002);
    await first.allSent();
    first.operations.archiveScenario(false);
    await first.until('the event is over', async () => (await onServer()).status === 'complete');
    await first.allSent();
    note(second, 9003);
    await second.allSent();
    first.operations.reactivateScenario();
    await first.allSent();
    first.operations.resetScenario();
    await listsAnew();
    await first.until('the note is there', async () => (await onServer()).entries.length === 3);
  });

  test('comes back when the phone was restarted, and has seen it on the server before', async () => {
    const {serverId} = await shared();
    const [{scenario}] = await server.control('/events');
    note(first, 9002);
    await first.allSent();
    await first.start();
    await first.signIn(ANN);
    await first.until('it is seen', () =>
      Object.values(first.state().events.records).every(({sent}) => !sent),
    );
    const event = {...scenario, patient_scenario_id: serverId};
    await (await server.signIn(ANN)).send('PUT', '/patient/scenario/value', event);
    expect((await onServer()).entries).toHaveLength(1);
    await opened(first, serverId);
    await first.until('the note is there', async () => (await onServer()).entries.length === 2);
  });

  test('is named to its author once a colleague has taken the event, unless that one has it', async () => {
    await replaced();
    const {serverId} = second.event();
    const take = async () =>
      (await server.signIn(BOB)).send('POST', '/patient/scenario/take', {patient_scenario_id: serverId});
    await take();
    await opened(first, serverId);
    await first.until('Ann is told', () => first.told().length);
    expect(first.told().join()).toMatch(/since \d\d:\d\d was not saved\.$/);

    first.operations.takeOwnership();
    await first.allSent();
    note(first, 9004);
    await first.allSent();
    await take();
    await opened(first, serverId);
    expect(first.told().at(-1)).not.toContain('saved');
  });

  test('goes with an event that the other phone has deleted', async () => {
    await replaced();
    second.operations.deleteScenario(second.event().patient_scenario_id);
    await second.until('the event is deleted', async () => (await onServer()).status === 'deleted');
    await listsAnew();
    await first.until('nothing is looked after', () =>
      Object.values(first.state().events.records).every(({sent}) => !sent),
    );
    await listsAnew();
    expect(listed()).toBe(0);
  });
});

describe('an event that its owner has ended on another phone', () => {
  async function onTwoPhones(typeId: number, begin: () => void) {
    const ownerId = await first.signIn(ANN);
    first.operations.create({typeId, initials: 'A B', ownerId});
    begin();
    await first.allSent();
    await second.signIn(ANN);
    await opened(second, first.event().serverId);
  }
  const aMinuteLater = () => {
    const {now} = Date;
    return jest.spyOn(Date, 'now').mockImplementation(() => now() + 61_000);
  };

  test('says so after the next entry, which is kept', async () => {
    await onTwoPhones(HEART_ATTACK, () => note(first, 9001));
    second.operations.archiveScenario(false);
    await second.until('the event is over', async () => (await onServer()).status === 'complete');
    const clock = aMinuteLater();
    note(first, 9002);
    await first.until('Ann is told', () => first.told().length);
    await first.allSent();
    clock.mockRestore();
    expect(first.told()).toEqual([
      'Event Archived: This Heart Attack event was ended on another phone. What you entered is kept in it. Switching to archive view.',
    ]);
    expect(first.event().status).toBe('complete');
    expect(await onServer()).toMatchObject({
      status: 'complete',
      entries: ['note 9001 by Ann Lee', 'note 9002 by Ann Lee'],
    });
  });

  test.each(['END', 'archived'])('goes on where it is a running code (%s)', async (way) => {
    await onTwoPhones(CareTypeIds.CODE_BLUE_CARE_TYPE_ID, () => {
      first.operations.chooseAdult();
      first.operations.beginArrest(true);
      first.operations.startCycle();
    });
    if (way === 'archived') second.operations.archiveScenario(false);
    else {
      second.operations.endCode(false);
      second.operations.finalizeCode(false, false);
    }
    await second.allSent();
    const [ended] = await server.control('/events');
    expect(ended.scenario.answers[103].history.at(-1).answer).toBe('end');

    const clock = aMinuteLater();
    for (const id of [9002, 9003]) {
      note(first, id);
      await first.until('Ann is told', () => first.told().length);
      await first.allSent();
    }
    clock.mockRestore();
    expect(first.told()).toEqual([
      'Event Ended: This Resuscitation event was ended on another phone. It goes on here until you press END.',
    ]);
    const [event] = await server.control('/events');
    expect(event.status).toBe('active');
    for (const {answers, custom} of [event.scenario, first.event()]) {
      expect(answers[103].history).toEqual([expect.objectContaining({answer: 'start'})]);
      expect(answers[200]).toMatchObject({running: true, dosageCount: 1});
      expect([answers[9002], answers[9003]]).toEqual([expect.anything(), expect.anything()]);
      expect(custom.CB_MODE).toBe(2);
    }
  });
});

test('whoever is taken off an event with unsent work hears that it was not saved', async () => {
  const {serverId} = await shared();
  first.operations.setConnected(false);
  note(first, 9002);
  const bob = await server.signIn(BOB);
  await bob.send('POST', '/patient/scenario/user/remove', {patient_scenario_id: serverId, email: ANN});
  await server.control('/account', {email: ANN, entity_id: 99});
  first.operations.setConnected(true);
  first.operations.handleNotification({
    title: 'Removed',
    body: 'You were removed.',
    data: {type: 'EVENT_REMOVE', patient_scenario_id: String(serverId)},
  });
  const unsaved = () => first.told().filter((text) => text.includes('was not saved'));
  await first.until('Ann is told', () => unsaved().length);
  expect(unsaved()).toEqual([
    expect.stringMatching(
      /^Event Removed: You no longer have access to a Heart Attack patient.*\. What you entered since \d\d:\d\d was not saved\.$/,
    ),
  ]);
  await first.allSent();
});

test.each([
  ['works elsewhere by now', 99],
  ['still works at the hospital', 12],
])(
  'whoever was taken off an event that they watch sees it no more, also where the message is lost, and %s',
  async (_, entity_id) => {
    const {serverId} = await shared();
    const ann = await server.signIn(ANN);
    await ann.send('POST', '/patient/scenario/user/remove', {patient_scenario_id: serverId, email: BOB});
    await server.control('/account', {email: BOB, entity_id});
    const look = second.operations.updateScenarioAnswers();
    second.hurry();
    await look;
    expect(second.told()).toEqual(['Event Removed: You no longer have access to a Heart Attack patient.']);
    expect(second.screen()).toBe('EventsMain');
    expect(second.state().events.active).toEqual([]);
  },
);

test('a previous owner who was never in the team goes on watching', async () => {
  const {bob, serverId} = await shared();
  const cat = await server.signIn('cat@north.example');
  await cat.send('POST', '/patient/scenario/user/remove', {patient_scenario_id: serverId, email: ANN});
  second.operations.takeOwnership();
  await second.until('the event is Bob’s', async () => (await onServer()).owner === bob);
  await second.allSent();
  for (const look of [() => first.operations.askServer(serverId), first.operations.updateScenarioAnswers]) {
    const looking = look();
    first.hurry();
    await looking;
  }
  expect(first.event()).toMatchObject({serverId, ownerId: bob});
  expect(first.told()).toEqual([expect.stringMatching(/^Event Ownership Changed/)]);
});

test('an event that was ended here is over, also while the server still calls it active', async () => {
  const {serverId} = await shared();
  const status = {method: 'PUT', path: '/patient/scenario/status'};
  await server.control('/faults', {...status, status: 500, times: 99});
  first.operations.archiveScenario(false);
  await opened(first, serverId); // from a push message
  expect((await onServer()).status).toBe('active');
  expect(first.event()).toMatchObject({serverId, status: 'complete'});
});

test('a flag that waits for the next answer to go up outlives a look at the older copy of the server', async () => {
  const ann = await first.signIn(ANN);
  first.operations.create({typeId: HEART_ATTACK, initials: 'A B', room: '12', ownerId: ann});
  note(first, 9001);
  await first.allSent();
  for (const value of ['first', 'second']) {
    first.operations.updateCustom('treatmentMessage', value);
    const look = first.operations.askServer(first.event().serverId);
    first.hurry();
    await look;
    expect(first.event().custom.treatmentMessage).toBe(value);
  }
});
