/**
 * A code changes hands while one of the two phones loses its network. Whoever leads now decides how it goes on.
 * @jest-environment node
 */
import './nodePhone';

import {CareTypeIds} from '@/core/storageKeys';
import {totalPulselessText} from '@/scenariomodel/code/clocks';
import {drugTimerState} from '@/scenariomodel/code/drugTimer';
import {CodeBlueModes, Questions} from '@/scenariomodel/keys';

import type {SeparatePhone} from './separatePhones';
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

jest.mock('expo-crypto', () => ({getRandomValues: jest.requireActual('node:crypto').randomFillSync}));

const {MODE_CB, MODE_ROSC} = CodeBlueModes;

let ann: SimulatedPhone;
let bob: SimulatedPhone;
let bobId: number;

beforeAll(() => startSimulation('2026-03-05T10:00:00Z'));
afterAll(endSimulation);

beforeEach(async () => {
  await ask('/control/reset');
  [ann, bob] = [newPhone('ann@north.example'), newPhone('bob@north.example')];
  const ownerId = await switchOn(ann);
  bobId = await switchOn(bob);
  for (const device of [ann, bob])
    on(device, ({operations}) => operations.setFeatureAdminData(['RealTimeDocument', 'Handoff']));
  on(ann, ({operations}) => {
    operations.create({typeId: CareTypeIds.CODE_BLUE_CARE_TYPE_ID, initials: 'A B', room: '12', ownerId});
    operations.chooseAdult();
    operations.beginArrest(true);
    operations.startCycle();
  });
  await pass(10);
  const {serverId} = ann.phone.event();
  const {Token} = await ask('/v1/token', {email: ann.email, password: 'Secret99'});
  await ask('/v1/patient/scenario/user/email', {patient_scenario_id: serverId, email: bob.email}, Token);
  await done(on(bob, ({operations}) => operations.getScenario(serverId)));
});

/** Bob asks for the code and gets it. One of the phones loses its network before he can confirm that. */
async function handOver(lost: SimulatedPhone): Promise<void> {
  on(bob, ({operations}) => operations.requestHandoff());
  await pass(2);
  for (const socket of bob.sockets) {
    const {send} = socket;
    socket.send = (text) => {
      lost.hasNetwork = false;
      socket.send = send;
      socket.send(text);
    };
  }
  on(ann, ({operations}) => operations.acceptHandoff(bobId));
  await pass(1);
  expect([ann, bob].map(({phone}) => phone.event().ownerId === bobId)).toEqual([false, true]);
}

async function comeBack(device: SimulatedPhone): Promise<void> {
  setNetwork(device, false);
  setNetwork(device, true);
  await pass(20);
}

function seeRhythm({operations, event, open}: SeparatePhone): void {
  const history = event().answers[Questions.RHYTHM]?.history ?? [];
  operations.stopCycle();
  open('RhythmAndShockCB');
  operations.chooseRhythm({history: [...history, {value: 3, time: new Date().toISOString()}]});
}

function comment({operations}: SeparatePhone): void {
  operations.updateCustom('CB_COMMENTS_OPEN', true);
  operations.addComments({text: 'IV is in', time: new Date().toISOString()});
}

function pulseIsBack({operations}: SeparatePhone): void {
  operations.endCode();
  operations.chooseOutcome(0);
}

function pulseIsLost({operations}: SeparatePhone): void {
  operations.roscLostPulse();
  operations.startCycle();
}

function goOnCompressing(phone: SeparatePhone): void {
  seeRhythm(phone);
  phone.operations.startCycle();
}

const nothing = () => undefined;

test.each<[string, ...acts: ((phone: SeparatePhone) => void)[]]>([
  ['has lost the pulse again, and she comments', pulseIsBack, pulseIsLost, comment],
  ['has a pulse back, and she comments', nothing, pulseIsBack, comment],
  ['has a pulse back, and she names a rhythm', nothing, pulseIsBack, seeRhythm],
  ['has a pulse back, and she goes on with compressions', nothing, pulseIsBack, goOnCompressing],
  ['goes on with compressions, and she names a rhythm', nothing, goOnCompressing, seeRhythm],
])('what Ann enters before she hears that Bob leads changes nothing for him: he %s', async (_, ...acts) => {
  const [common, his, hers] = acts;
  on(ann, common!);
  await pass(5);
  await handOver(ann);
  on(bob, his!);
  await pass(5);
  on(ann, hers!);
  await pass(5);
  const shown = ({event, screen}: SeparatePhone) => {
    const {custom, answers} = event();
    const drug = drugTimerState(Questions.EPINEPHRINE, event(), new Date());
    const {running, startTime} = answers[Questions.COMPRESSIONS]!;
    const clocks = [drug, running, startTime, answers[Questions.TIME_PULSELESS]];
    return [screen(), clocks, {...custom, TOTAL_TIME_DISPLAY: ''}];
  };
  const before = shown(bob.phone);
  await comeBack(ann);
  expect(shown(bob.phone)).toEqual(before);
  const {answers} = bob.phone.event();
  const entered = hers === comment ? answers.EVENT_COMMENTS : answers[Questions.RHYTHM]?.history;
  expect(entered?.some(({user}) => user?.id !== bobId)).toBe(true);
});

test('a pulse that came back before the new owner found the network is back on all phones', async () => {
  await handOver(bob);
  await pass(10);
  on(ann, pulseIsBack);
  const total = totalPulselessText(ann.phone.event().answers, new Date());
  await pass(10);
  await comeBack(bob);
  const [{scenario}] = await done(ask('/control/events'));
  for (const {custom, answers} of [scenario, ann.phone.event(), bob.phone.event()])
    expect([custom.CB_MODE, answers[500]?.answer, totalPulselessText(answers, new Date())]).toEqual([
      MODE_ROSC,
      0,
      total,
    ]);
  expect(bob.phone.screen()).toBe('RoscCB');
  expect(bob.phone.told()).toEqual(['Handoff Accepted: The handoff was accepted.']);
});

test.each([
  ['by whoever leads it: at once', false, ['EVENT_ARCHIVE']],
  ['by whoever has led it, without a network: never', true, []],
])('the team hears of the end of a code that is pressed %s', async (_, isHandedOver, heard) => {
  if (isHandedOver) await handOver(ann);
  await pass(10);
  on(ann, ({operations, event}) => {
    const {patient_scenario_id: localId} = event();
    operations.notifyAllScenarioUsers('Resuscitation Event Completed', '', 'EVENT_ARCHIVE', localId);
    operations.endCode();
  });
  await pass(isHandedOver ? 10 : 1);
  if (isHandedOver) await comeBack(ann);
  const pushes = await done(ask('/control/pushes', {user_id: bobId}));
  expect(pushes.map(({data}: any) => data.type).filter((type: string) => type !== 'EVENT_ADD')).toEqual(
    heard,
  );
  expect(bob.phone.event().custom.CB_MODE).toBe(MODE_CB);
});
