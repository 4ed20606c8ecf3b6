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
  startSimulation,
  switchOn,
  type SimulatedPhone,
} from './simulatedPhones';

jest.mock('cookie', () => ({})); // only for requests with cookies, and Jest can't read it
jest.mock('expo-crypto', () => ({getRandomValues: jest.requireActual('node:crypto').randomFillSync}));

const EXCLUSION = {id: 54320, type: 'freeTextString', text: 'Absolute exclusion'};
let phone: SimulatedPhone;
let tablet: SimulatedPhone;

beforeAll(async () => {
  await startSimulation('2026-03-05T10:00:00Z');
  [phone, tablet] = [newPhone('ann@north.example'), newPhone('ann@north.example')];
  const ownerId = await switchOn(phone);
  const typeId = CareTypeIds.HEART_ATTACK_CARE_TYPE_ID;
  on(phone, ({operations}) => operations.create({typeId, initials: 'A B', room: '12', ownerId}));
  await pass(3);
  await switchOn(tablet);
  await done(on(tablet, ({operations}) => operations.getScenario(phone.phone.event().serverId)));
  for (const device of [phone, tablet]) on(device, ({watchOverEvents}) => watchOverEvents());
});
afterAll(endSimulation);

const looks = async () =>
  (await done(ask('/control/requests'))).filter(({path}: {path: string}) => path.endsWith('/extended'))
    .length;

test('an open pathway is asked for once a minute, and then has what the other device has entered', async () => {
  for (const device of [phone, tablet]) on(device, ({open}) => open('HeartAttackFibrChecklist'));
  on(phone, ({operations}) => operations.answer(EXCLUSION, 'hemorrhage'));
  await pass(3);
  const before = await looks();
  await pass(60);
  expect(await looks()).toBe(before + 2);
  expect(tablet.phone.event().answers[EXCLUSION.id]).toMatchObject({answer: 'hemorrhage'});
});
