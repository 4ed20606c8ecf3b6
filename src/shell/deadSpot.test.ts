/**
 * A phone that seems to have a network, where nothing comes through.
 * @jest-environment node
 */
import './nodePhone';

import {CareTypeIds} from '@/core/storageKeys';

import {ask, done, endSimulation, newPhone, on, pass, startSimulation, switchOn} from './simulatedPhones';

jest.mock('cookie', () => ({})); // only for requests with cookies, and Jest can't read it
jest.mock('expo-crypto', () => ({getRandomValues: jest.requireActual('node:crypto').randomFillSync}));

beforeAll(() => startSimulation('2026-03-05T10:00:00Z'));
afterAll(endSimulation);

test.each([
  ['', 50],
  ['', 100],
  [' with an entry', 100],
])('an event that is taken up again%s there goes on for all soon after %i s', async (entry, seconds) => {
  await ask('/control/reset');
  const device = newPhone('ann@north.example');
  const ownerId = await switchOn(device);
  const typeId = CareTypeIds.HEART_ATTACK_CARE_TYPE_ID;
  on(device, ({operations}) => operations.create({typeId, initials: 'A B', room: '12', ownerId}));
  await pass(10);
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
  const events = await done(ask('/control/events'));
  expect(events).toEqual([expect.objectContaining({status: 'active'})]);
});
