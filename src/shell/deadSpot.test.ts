/**
 * A phone that seems to have a network, where nothing comes through.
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
} from './simulatedPhones';

// These tests run in Node. Its randomFillSync also fills the array it is given and returns it, so
// it can serve as getRandomValues.
jest.mock('expo-crypto', () => ({getRandomValues: jest.requireActual('node:crypto').randomFillSync}));

beforeAll(() => startSimulation('2026-03-05T10:00:00Z'));
afterAll(endSimulation);

// The first column completes the title and also decides whether something is entered during the
// outage.
test.each([
  ['', 50],
  ['', 100],
  [' with an entry', 100],
])('an event that is taken up again%s there goes on for all soon after %i s', async (entry, seconds) => {
  // Both tests share one simulation, so each begins by emptying the server.
  await ask('/control/reset');
  const device = newPhone('ann@north.example');
  const ownerId = await switchOn(device);
  const typeId = CareTypeIds.HEART_ATTACK_CARE_TYPE_ID;
  on(device, ({operations}) => operations.create({typeId, initials: 'A B', room: '12', ownerId}));
  await pass(10);
  // The network still works for 5 seconds after this, so the server can learn that the event is
  // archived before the phone takes it up again.
  on(device, ({operations}) => operations.archiveScenario(false));
  await pass(5);
  device.hasNetwork = false;
  on(device, ({operations}) => {
    operations.reactivateScenario(false);
    if (entry) operations.answer({id: 9001, type: 'freeTextString', text: 'Note'}, 'seen again');
  });
  await pass(seconds);
  device.hasNetwork = true;
  await pass(15);
  // Asks the server, not the phone. The list must hold exactly one event, so taking it up again
  // may not leave a second one behind.
  const events = await done(ask('/control/events'));
  expect(events).toEqual([expect.objectContaining({status: 'active'})]);
});

test('what the new owner of a code is still taking in from the previous one is not called lost', async () => {
  await ask('/control/reset');
  const [ann, bob] = [newPhone('ann@north.example'), newPhone('bob@north.example')];
  const [ownerId, bobId] = [await switchOn(ann), await switchOn(bob)];
  for (const device of [ann, bob])
    on(device, ({operations}) => operations.setFeatureAdminData(['RealTimeDocument', 'Handoff']));
  on(ann, ({operations}) => {
    operations.create({typeId: CareTypeIds.CODE_BLUE_CARE_TYPE_ID, initials: 'A B', room: '12', ownerId});
    operations.chooseAdult();
    operations.beginArrest(true);
    operations.startCycle();
  });
  await pass(5);
  const {serverId} = ann.phone.event();
  const {Token} = await ask('/v1/token', {email: ann.email, password: 'Secret99'});
  // Puts Bob on the event by a direct request with Ann's token, so that his phone can open it.
  await ask('/v1/patient/scenario/user/email', {patient_scenario_id: serverId, email: bob.email}, Token);
  await done(on(bob, ({operations}) => operations.getScenario(serverId)));
  on(bob, ({operations}) => operations.requestHandoff());
  await pass(2);
  on(ann, ({operations}) => operations.acceptHandoff(bobId));
  // No time passes between Ann's consent and the loss of her network, so the handoff is still
  // under way when she is cut off.
  ann.hasNetwork = false;
  await pass(5);
  // Entered 5 seconds into the outage, so at first the note exists on Ann's phone alone.
  on(ann, ({operations}) => operations.answer({id: 9001, type: 'freeTextString', text: 'Note'}, 'seen'));
  await pass(5);
  setNetwork(ann, false);
  setNetwork(ann, true);
  await pass(20);
  // Both phones must agree in the end: Bob owns the code, and Ann's late note has reached him.
  for (const {phone} of [ann, bob])
    expect([phone.event().ownerId, phone.event().answers[9001]?.answer]).toEqual([bobId, 'seen']);
  // Ann gets one message and no more. It says that entries may not have been saved, and the
  // pattern allows nothing after that.
  expect(ann.phone.told()).toEqual([
    expect.stringMatching(/What you entered since \S+ may not have been saved\.$/),
  ]);
});
