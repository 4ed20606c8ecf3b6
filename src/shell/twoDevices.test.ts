/**
 * One user has the same pathway open on a phone and on a tablet, and each must know what was entered on the other.
 * @jest-environment node
 */
import './nodePhone';

import {CareTypeIds} from '@/core/storageKeys';

import {
  ask,
  done,
  endSimulation,
  newPhone,
  on,
  pass,
  setNetwork,
  startSimulation,
  switchOn,
  type SimulatedPhone,
} from './simulatedPhones';

// Node's randomFillSync fills the given array in place and returns it, as getRandomValues does, so
// it can stand in without a device.
jest.mock('expo-crypto', () => ({getRandomValues: jest.requireActual('node:crypto').randomFillSync}));

/**
 * The id is also the key under which the answer is found in the event's answers.
 */
const EXCLUSION = {id: 54320, type: 'freeTextString', text: 'Absolute exclusion'};
/**
 * Both devices and their one event are shared by all tests here. Each test goes on from the rooms,
 * names and entries that the one before has left, so the order of the tests matters.
 */
let phone: SimulatedPhone;
let tablet: SimulatedPhone;

beforeAll(async () => {
  await startSimulation('2026-03-05T10:00:00Z');
  [phone, tablet] = [newPhone('ann@north.example'), newPhone('ann@north.example')];
  const ownerId = await switchOn(phone);
  const typeId = CareTypeIds.HEART_ATTACK_CARE_TYPE_ID;
  on(phone, ({operations}) => operations.create({typeId, initials: 'A B', room: '12', ownerId}));
  // The event needs its three seconds to reach the server. Only then does it have the serverId by
  // which the tablet asks for it below.
  await pass(3);
  await switchOn(tablet);
  await done(on(tablet, ({operations}) => operations.getScenario(phone.phone.event().serverId)));
  for (const device of [phone, tablet]) on(device, ({watchOverEvents}) => watchOverEvents());
});
afterAll(endSimulation);

/**
 * Counts the requests for the whole event that have reached the server so far. It doesn't tell the
 * devices apart, so only the difference between two calls says something.
 */
const looks = async () =>
  (await done(ask('/control/requests'))).filter(({path}: {path: string}) => path.endsWith('/extended'))
    .length;

test('an open pathway is asked for once a minute, and then has what the other device has entered', async () => {
  for (const device of [phone, tablet]) on(device, ({open}) => open('HeartAttackFibrChecklist'));
  on(phone, ({operations}) => operations.answer(EXCLUSION, 'hemorrhage'));
  await pass(3);
  const before = await looks();
  await pass(60);
  // Two more within 60 seconds: one look by the phone and one by the tablet.
  expect(await looks()).toBe(before + 2);
  expect(tablet.phone.event().answers[EXCLUSION.id]).toMatchObject({answer: 'hemorrhage'});
});

test.each([
  ['of the record, in a dead spot', {emr_patient_id: '70002'}, {emr_patient_id: '70005'}, false],
  ['with a typed name, in a dead spot', {last_name: 'Diaz'}, {last_name: 'Marsh'}, false],
  ['with a typed name, refused for the moment', {last_name: 'Diaz'}, {last_name: 'Marsh'}, true],
])(
  'a patient who is corrected on the tablet stays so when the phone tells the room late: %s',
  async (...given) => {
    // The first item is only the title of the row. The patients are those that the phone tells and
    // that the tablet corrects; the flag chooses between a refusal and a lost network.
    const [, wrong, right, isRefused] = given;
    // Room and patient travel in one request. Without a room given, the device sends the one it
    // knows itself, which may be older than what the other device has entered.
    const name = (device: SimulatedPhone, patient: object, room = device.phone.event().room) =>
      on(device, ({operations, event}) =>
        operations.updateScenarioPatient(event().patient_scenario_id, '', room, '', {...patient, room}),
      );
    // Puts the room back to 12, as the row before has left it at 14. The 70 seconds cover the
    // tablet's look once a minute, so that both devices start with the same patient.
    name(phone, wrong, '12');
    await pass(70);
    // Just one PUT is refused, with a 503. The phone then loses its network five seconds later, so
    // its room is still told late.
    const fault = {method: 'PUT', path: '/patient/scenario/patient', status: 503, times: 1};
    if (isRefused) await done(ask('/control/faults', fault));
    else setNetwork(phone, false);
    name(phone, wrong, '14');
    await pass(5);
    setNetwork(phone, false);
    // In the dead spot the tablet still has room 12 and sends it along with the right patient. In
    // the end the room has to come from the phone and the patient from the tablet, though each
    // request carried both.
    name(tablet, right);
    await pass(600);
    setNetwork(phone, true);
    await pass(70);
    const [{scenario}] = await done(ask('/control/events'));
    for (const event of [scenario, phone.phone.event(), tablet.phone.event()])
      expect(event).toMatchObject({room: '14', patient: {...right, room: '14'}});
  },
);

/**
 * Tells only a last name and a room, without the id of a record. The room is again the device's
 * own unless one is given.
 */
const name = (device: SimulatedPhone, last_name: string, room = device.phone.event().room) =>
  on(device, ({operations, event}) =>
    operations.updateScenarioPatient(event().patient_scenario_id, '', room, '', {last_name, room}),
  );

/** The device loses its network once such a request has arrived. */
async function loseNetworkAfter(
  path: string,
  device: SimulatedPhone,
  act: () => Promise<void>,
): Promise<void> {
  const {fetch} = globalThis;
  // Requests of both devices come through here, and the path alone decides. While act runs, only
  // the given device should therefore send to that path.
  globalThis.fetch = async (...request) => {
    const answer = await fetch(...request);
    // The answer has been awaited by now, so the server has already handled the request when the
    // network goes. Cutting it before the fetch would test a request that never arrived.
    if (String(request[0]).endsWith(path)) device.hasNetwork = false;
    return answer;
  };
  await act();
  // Put back once act is over, so that later requests to the same path no longer cut the network.
  globalThis.fetch = fetch;
}

describe('a name that was told right before a dead spot', () => {
  const tellAndLoseNetwork = () =>
    loseNetworkAfter('/scenario/patient', phone, async () => {
      name(phone, 'Berg', '14');
      await pass(2);
    });
  async function isEverywhere(patient: object): Promise<void> {
    setNetwork(phone, true);
    // Longer than the minute between two looks, so that the tablet, too, has asked for the event
    // since the phone came back.
    await pass(70);
    const [{scenario}] = await done(ask('/control/events'));
    for (const event of [scenario, phone.phone.event(), tablet.phone.event()])
      expect(event.patient).toMatchObject(patient);
  }

  test('and is corrected there, stays so, whatever is entered elsewhere', async () => {
    await tellAndLoseNetwork();
    name(phone, 'Bergman');
    // An entry of the tablet changes the event on the server without touching the patient. It must
    // not make the server's Berg look newer than the phone's Bergman.
    on(tablet, ({operations}) => operations.answer(EXCLUSION, 'recent surgery'));
    await pass(10);
    await isEverywhere({last_name: 'Bergman'});
  });

  test('and is corrected elsewhere, stays so, whatever the room is there', async () => {
    await tellAndLoseNetwork();
    // The same name with a new room: only the room is news, as Berg has reached the server before.
    // When this arrives late, it may change 14 to 16 but must not bring Berg back over Marsh.
    name(phone, 'Berg', '16');
    await pass(70);
    name(tablet, 'Marsh');
    await pass(10);
    await isEverywhere({last_name: 'Marsh', room: '16'});
  });
});

/**
 * Gives each id a text of its own, so that an entry can be recognized by its key in the answers.
 */
const enter = (device: SimulatedPhone, id: number) =>
  on(device, ({operations}) => operations.answer({id, type: 'freeTextString', text: 'Note'}, `note ${id}`));
/**
 * The server still takes what is sent but fails whenever it is asked for the whole event. The
 * count is only high enough to last until the faults are cleared.
 */
const SHOWS_NOTHING = {method: 'GET', path: '/patient/scenario/value/extended', status: 500, times: 10_000};

describe('after an outage of the server', () => {
  beforeAll(async () => {
    for (const device of [phone, tablet]) await done(on(device, ({signIn}) => signIn(device.email)));
  });

  test.each([
    [2, '14'],
    [8, '14'],
    [30, '14'],
    [90, '14'],
    [2, '12'],
    [8, '12'],
    [30, '12'],
    [90, '12'],
  ])(
    'of %i s, the right patient stays, whom only the tablet knew; the phone had room %s',
    async (seconds, room) => {
      // Each row gets its own id, for example 9100 + 30 + 12 = 9142. The event lives on between
      // the rows, so a shared id would be found even if this row's entry had been lost.
      const entry = 9100 + seconds + Number(room);
      name(phone, 'Diaz', '12');
      await pass(60);
      setNetwork(phone, false);
      // With room 12 the phone has only its entry waiting. With room 14 a request with the
      // outdated name Diaz waits as well, and only its room may count.
      if (room !== '12') name(phone, 'Diaz', room);
      enter(phone, entry);
      name(tablet, 'Marsh');
      // Marsh gets five seconds to reach the server before it starts to refuse everything. The
      // phone comes back only during the outage, so it can't have heard of her.
      await pass(5);
      await done(ask('/control/faults', {status: 503, times: 10_000}));
      setNetwork(phone, true);
      await pass(seconds);
      await done(ask('/control/faults/clear'));
      await pass(90);
      const [{scenario}] = await done(ask('/control/events'));
      for (const event of [scenario, phone.phone.event(), tablet.phone.event()]) {
        expect(event).toMatchObject({room, patient: {last_name: 'Marsh'}});
        expect(event.answers).toHaveProperty(String(entry));
      }
    },
  );

  test('the patient stays who was corrected last, on the phone during the outage', async () => {
    name(phone, 'Diaz');
    await pass(60);
    setNetwork(phone, false);
    name(tablet, 'Marsh');
    await pass(5);
    await done(ask('/control/faults', {status: 503, times: 10_000}));
    setNetwork(phone, true);
    await pass(1);
    // Berg is entered after Marsh, by a phone that has not been able to learn of Marsh. The later
    // correction has to win, unlike in the rows above, where the phone's name was the older one.
    name(phone, 'Berg');
    await pass(2);
    await done(ask('/control/faults/clear'));
    await pass(90);
    const [{scenario}] = await done(ask('/control/events'));
    for (const event of [scenario, phone.phone.event(), tablet.phone.event()])
      expect(event.patient).toMatchObject({last_name: 'Berg'});
  });

  test('a name stays that is corrected in a dead spot, once the server has taken one and shown nothing', async () => {
    await done(ask('/control/faults', SHOWS_NOTHING));
    enter(phone, 9200);
    await pass(2);
    // Olsen is taken by the server, but the phone can't see that, since each look at the event
    // fails. The correction to Olson must still count as newer than what the server has.
    await loseNetworkAfter('/scenario/patient', phone, async () => {
      name(phone, 'Olsen');
      await pass(30);
    });
    setNetwork(phone, false);
    await done(ask('/control/faults/clear'));
    name(phone, 'Olson');
    enter(tablet, 9201);
    await pass(10);
    setNetwork(phone, true);
    await pass(70);
    const [{scenario}] = await done(ask('/control/events'));
    for (const event of [scenario, phone.phone.event(), tablet.phone.event()])
      expect(event.patient).toMatchObject({last_name: 'Olson'});
  });
});

test('a server that can not show the event gets what is entered within half a minute, and soon has all of it', async () => {
  const onServer = async () =>
    Object.keys((await done(ask('/control/events')))[0].scenario.answers).map(Number);
  await done(ask('/control/faults', SHOWS_NOTHING));
  // The index gives the ids 9001 to 9005. A round takes 30 + 90 seconds, and the devices take
  // turns, so each has entries that the other can't fetch until the fault is cleared.
  for (const [minute, device] of [phone, tablet, phone, tablet, phone].entries()) {
    enter(device, 9001 + minute);
    await pass(30);
    expect(await onServer()).toContain(9001 + minute);
    await pass(90);
  }
  await done(ask('/control/faults/clear'));
  await pass(60);
  const all = [9001, 9002, 9003, 9004, 9005];
  expect(await onServer()).toEqual(expect.arrayContaining(all));
  for (const {phone: its} of [phone, tablet])
    expect(Object.keys(its.event().answers).map(Number)).toEqual(expect.arrayContaining(all));
});

describe('the pictures of photos', () => {
  const photograph = (device: SimulatedPhone, title: string, picture: string) =>
    on(device, (its) => its.photograph(title, picture));
  async function picturesThere(): Promise<string[]> {
    const [{scenario, images}] = await done(ask('/control/events'));
    // The server keeps a photo's title in the entry and its picture apart, in base64. Joining them
    // by imageNumber shows whether a title still leads to its own picture.
    return scenario.answers.CB_PHOTOS.photos.map(
      ({text, imageNumber}: any) => `${text}: ${atob(images[imageNumber])}`,
    );
  }

  test('that were taken without a network stay, though one phone loses it again before its entry is there', async () => {
    for (const device of [phone, tablet]) setNetwork(device, false);
    photograph(phone, 'ECG 1', 'on the phone');
    photograph(tablet, 'ECG 2', 'on the tablet');
    await done(
      ask('/control/faults', {method: 'PUT', path: '/patient/scenario/value', status: 503, times: 2}),
    );
    setNetwork(phone, true);
    await pass(3);
    // The tablet's picture arrives, but its network goes before the entry that names it. Later the
    // entry has to find that picture again.
    await loseNetworkAfter('/scenario/image', tablet, async () => {
      setNetwork(tablet, true);
      await pass(3);
    });
    setNetwork(tablet, false);
    const [photo] = phone.phone.event().answers.CB_PHOTOS!.photos!;
    // Only title and time change; the spread keeps whatever else ties the photo to its picture.
    const edited = {...photo, text: 'ECG 1, better', time: new Date().toUTCString()};
    on(phone, ({operations}) => operations.updateNotes('CB_PHOTOS', {photos: [edited]}));
    await pass(130);
    setNetwork(tablet, true);
    await pass(130);
    // Compared as a whole, so a photo that was doubled by a second try would fail here too.
    expect(await picturesThere()).toEqual(['ECG 1, better: on the phone', 'ECG 2: on the tablet']);
  });

  test.each([
    ['with a network', 'ECG 3', () => pass(3)],
    [
      'whose network goes before the entry is there',
      'ECG 4',
      () => loseNetworkAfter('/scenario/image', tablet, () => pass(3)),
    ],
  ])('stay as they were taken anew on the other device, %s', async (_, title, wait) => {
    photograph(phone, title, 'blurred');
    await pass(3);
    // The tablet must have the blurred photo first, so that its own one under the same title is a
    // retake.
    await done(on(tablet, ({operations}) => operations.getScenario(phone.phone.event().serverId)));
    photograph(tablet, title, 'sharp');
    await wait();
    // loseNetworkAfter sets only the flag. Passing that same flag on keeps the first row connected
    // and the second one cut off.
    setNetwork(tablet, tablet.hasNetwork);
    await pass(70);
    setNetwork(tablet, true);
    await pass(130);
    expect(await picturesThere()).toContain(`${title}: sharp`);
  });
});

// This has to stay the last test, as it deletes the event that all others share.
test('an event that is deleted there is gone within a minute, also right after its patient was corrected', async () => {
  await done(ask('/control/faults', SHOWS_NOTHING));
  const {patient_scenario_id: localId} = phone.phone.event();
  on(phone, ({operations}) => operations.updateScenarioPatient(localId, '', '15', '', {last_name: 'Berg'}));
  for (const id of [9006, 9007]) {
    await pass(3);
    enter(phone, id);
  }
  await pass(5);
  // The deletion comes five seconds after the last entry, while the phone still can't fetch the
  // event. The server keeps the event and marks it as deleted.
  on(phone, ({operations}) => operations.deleteScenario(localId));
  await pass(60);
  const [{status}] = await done(ask('/control/events'));
  expect(status).toBe('deleted');
});
