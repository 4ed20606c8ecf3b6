/**
 * One code on two phones. It is followed live and handed over. The phones lose their network, go to the background and
 * restart, and the code must go on. The test sets the clock.
 * @jest-environment node
 */
import {hurry, setDateByHand} from './nodePhone';

import WebSocket from 'ws';

import {startTestServer, type TestServer} from '../../server/testing';

import {pressShock, startShockCycle, type ShockPress} from '@/questiontypes/operations';
import {withClockTexts} from '@/scenariomodel/code/clocks';
import {drugTimerState} from '@/scenariomodel/code/drugTimer';
import type {QuestionDefinition, Scenario} from '@/scenariomodel/types';

import {separatePhone, type SeparatePhone} from './separatePhones';

// randomFillSync fills the given array and returns it, as getRandomValues does, so Node can stand
// in for the native module. It is fetched inside the factory, because jest lifts this call above
// the imports.
jest.mock('expo-crypto', () => ({getRandomValues: jest.requireActual('node:crypto').randomFillSync}));
hurry();

const ANN = 'ann@north.example';
const BOB = 'bob@north.example';

/** New connections fail while the phone has no network. */
class PhoneSocket extends WebSocket {
  /**
   * One switch for both phones, read when a socket is created. A connection that is already open
   * stays open, so a phone that is to go offline also needs its socket dropped or closed.
   */
  static hasNetwork = true;
  constructor(address: string) {
    super(PhoneSocket.hasNetwork ? address : 'ws://127.0.0.1:1');
  }
}

/**
 * A time of the one day on which the tests play, in UTC: 10:00:08 becomes 2026-03-05T10:00:08Z.
 * Milliseconds may be given too, as in 10:02:28.000, where the app's own text has them.
 */
const time = (clock: string) => `2026-03-05T${clock}Z`;

/**
 * The first seven tests carry a single code from 10:00 to 10:57 and hand these variables on, so
 * they need their order and do not run alone. Later tests begin events of their own, on the same
 * phones and the same server.
 */
let server: TestServer;
let ann: SeparatePhone;
let bob: SeparatePhone;
let annId: number;
let bobId: number;
let serverId: number;

beforeAll(async () => {
  setDateByHand(new Date(time('10:00:00')));
  server = await startTestServer();
  // separatePhone loads a fresh copy of the app for each phone, so the socket's address and class
  // have to be in place first.
  process.env.EXPO_PUBLIC_SOCKET = server.socketUrl;
  globalThis.WebSocket = PhoneSocket as never;
  [ann, bob] = [separatePhone(server), separatePhone(server)];
  annId = await switchOn(ann, ANN);
  bobId = await switchOn(bob, BOB);
});
afterAll(async () => {
  for (const phone of [ann, bob]) {
    phone.operations.closeSocket();
    phone.stop();
  }
  await server.close();
  jest.useRealTimers();
});

async function switchOn(phone: SeparatePhone, email: string): Promise<number> {
  // start also restarts a phone that is on. The phone keeps its storage and loses its store, so
  // the sign-in, the features and the socket have to be set up again. Read phone.operations anew
  // after this, since it belongs to the store of the running app.
  await phone.start();
  const id = await phone.signIn(email);
  phone.operations.setFeatureAdminData(['RealTimeDocument', 'Handoff']);
  phone.operations.startHandoffSocket();
  return id;
}

/** Sets the clock to this time. */
function at(clock: string): string {
  // This moves the date without firing timers. What should follow from the new time may show up
  // only once the phones' own timers run, which is why an until or bothShow often comes next.
  jest.setSystemTime(new Date(time(clock)));
  return time(clock);
}

/**
 * Bob's queue is pushed at each look, so the wait does not depend on its one look per second.
 * Ann's phone does the waiting but is not hurried.
 */
const until = (what: string, holds: () => unknown) => ann.until(what, () => (bob.hurry(), holds()));

const record = (phone: SeparatePhone, id: number) => phone.event().answers[id];
const question = (phone: SeparatePhone, id: number) =>
  phone
    .event()
    .steps.flatMap((step) => step.questions)
    .find((one) => one.id === id) as QuestionDefinition;

/** The time without a pulse, the time in the cycle, and the time until the next epinephrine. */
function clocks(phone: SeparatePhone): string {
  // Computed from the phone's own copy of the event, so the expected texts on both phones mean
  // that the entries have arrived. With the pulse lost at 10:00:08 and a cycle of two minutes
  // begun at 10:00:20, 10:01:00 gives 0m:52s and 1m:20s. The dash stands for a clock that is not
  // running, here 202 before a first dose.
  const {custom, answers} = withClockTexts(phone.event(), new Date());
  const left = [200, 202].map((id) => (answers[id]?.running ? answers[id].display : '-'));
  return [custom.TOTAL_TIME_DISPLAY, ...left].join(' ');
}

const bothShow = async (expected: string) => {
  // When the wait gives up, the comparison is made once more, so that the failure shows the texts
  // of both phones and not merely that time ran out.
  await until(`both show ${expected}`, () => [ann, bob].every((phone) => clocks(phone) === expected)).catch(
    () => expect([ann, bob].map(clocks)).toEqual([expected, expected]),
  );
};

/** "start 10:00:08", "10:00:20 Ann Lee" */
const timesIn = ({answers}: Pick<Scenario, 'answers'>, id: number): string[] =>
  (answers[id]?.history ?? answers[id]?.answer ?? []).map(({answer, startTime, time: made, user}: any) =>
    answer === 'end' || answer === 'start'
      ? `${answer} ${(startTime ?? made).slice(11, 19)}`
      : [(startTime ?? made).slice(11, 19), user?.name].filter(Boolean).join(' '),
  );

const times = (phone: SeparatePhone, id: number) => timesIn(phone.event(), id);

/**
 * Goes through the presses of the shock control, where each press starts from the cycle that the
 * one before returned. Only an outcome with a report reaches the event, and the record is read
 * again for each press because the step before may have changed it. One call leaves three entries
 * of the same time under 301.
 */
function shock(phone: SeparatePhone, clock: string): void {
  let cycle = startShockCycle(false);
  const presses: ShockPress[] = [
    {press: 'phase'},
    {press: 'choose', choice: {kind: 'listed', value: 200, position: 1}},
    {press: 'done'},
    {press: 'phase'},
  ];
  at(clock);
  for (const press of presses) {
    const outcome = pressShock(question(phone, 301), record(phone, 301), {cycle, press}, new Date())!;
    cycle = outcome.cycle;
    if (outcome.report) phone.operations.takeShockStep(outcome.report, outcome.besides);
  }
}

/**
 * The history handed over is the whole list, so the earlier entries are copied in front of the new
 * one. The answer 1 leads to RhythmAndShockCB, whereas an entry with 0, as in the test at
 * 13:06:30, leads to AedCB.
 */
function analyze(phone: SeparatePhone, clock: string): void {
  const now = at(clock);
  const entry = {answer: 1, deviceTime: now, analyze: now};
  phone.operations.analyzeNow({...entry, history: [...(record(phone, 201)?.history ?? []), entry]});
}

/**
 * Needs a cycle that was begun before: the entry notes the count of record 200, and without that
 * record this throws.
 */
function seeRhythm(phone: SeparatePhone, clock: string, value: number): void {
  const entry = {value, time: at(clock), cycle: record(phone, 200).dosageCount};
  phone.operations.chooseRhythm({history: [...(record(phone, 300)?.history ?? []), entry]});
}

const newest = async (): Promise<Scenario> => (await server.control('/events')).at(-1).scenario;

async function invite(email: string): Promise<void> {
  const sender = await server.signIn(ANN);
  await sender.send('POST', '/patient/scenario/user/email', {patient_scenario_id: serverId, email});
}

test('Ann begins the code, and Bob sees what she sees', async () => {
  ann.operations.create({typeId: 3, initials: 'A B', room: '12', ownerId: annId});
  ann.operations.chooseAdult();
  await ann.allSent();
  serverId = ann.event().serverId;
  await invite(BOB);
  // The request goes through Bob's queue, which looks for work once a second. So the promise is
  // kept, the queue is hurried, and only then is the promise awaited.
  const opening = bob.operations.getScenario(serverId);
  bob.hurry();
  await opening;
  await until('both are connected', () => ann.state().socket.socketUsers.length === 2);

  at('10:00:08');
  ann.operations.answerPulse(false);
  at('10:00:20');
  ann.operations.startCycle();
  at('10:01:00');
  await bothShow('0m:52s 1m:20s -');

  analyze(ann, '10:01:30');
  seeRhythm(ann, '10:01:40', 1);
  shock(ann, '10:01:50');
  at('10:02:00');
  ann.operations.startCycle();
  await bothShow('1m:52s 2m:00s -');
  expect(bob.told()).toEqual([]);
});

test('Bob takes the code over in the middle of a cycle', async () => {
  at('10:02:28');
  ann.type('Calcium Chloride: 1');
  at('10:02:30');
  bob.operations.requestHandoff();
  await until('Ann is asked', () => ann.state().socket.handoffRequesters.includes(bobId));
  ann.operations.acceptHandoff(bobId);
  await until('Ann watches', () => ann.event().ownerId === bobId);
  // What Ann had typed but not entered goes to Bob as a comment that says it is not finished. It
  // carries her id and the time of typing, 10:02:28, not that of the handoff at 10:02:30.
  expect(bob.event().answers.EVENT_COMMENTS).toMatchObject([
    {text: 'Calcium Chloride: 1, not finished', time: time('10:02:28.000'), user: {id: annId}},
  ]);
  await bothShow('2m:22s 1m:30s -');
  // Without this the dialog would still be open, and the next wait, which looks for any message at
  // all, would end at once.
  bob.press('OK');

  at('10:04:00');
  await until('the cycle is over', () => bob.told().length);
  // The cycle from 10:02:00 runs out at 10:04:00, and only the phone that leads is told.
  expect([ann.told(), bob.told()]).toEqual([
    [],
    ['Stop Compressions:  Check Pulse \n Analyze Rhythm \n Change Compressors'],
  ]);
  at('10:04:05');
  bob.press('OK');
  seeRhythm(bob, '10:04:10', 1);
  shock(bob, '10:04:15');
  at('10:04:20');
  bob.operations.startCycle();
  await bothShow('4m:12s 2m:00s -');
});

test('three minutes without a network: Bob goes on, and Ann sees it all afterwards', async () => {
  // Three things take Bob's phone offline: new sockets fail, his app is told so, and the server
  // drops the socket he has. Ann's open one is left alone.
  PhoneSocket.hasNetwork = false;
  bob.operations.setConnected(false);
  await server.control('/socket/drop', {user_id: bobId});
  at('10:04:30');
  bob.operations.pressDrug(202);
  at('10:06:20');
  await until('the cycle is over', () => bob.told().length);
  bob.press('OK');
  at('10:06:30');
  bob.operations.startCycle();
  at('10:07:30');
  // Shows that Bob's dose stayed on his phone as long as the network was gone.
  expect(record(ann, 202)).toBeUndefined();
  PhoneSocket.hasNetwork = true;
  bob.operations.setConnected(true);
  // At 10:07:30 one minute of the cycle from 10:06:30 is left. The dose of 10:04:30 is exactly
  // three minutes old, so its countdown has run out and shows a dash.
  await bothShow('7m:22s 1m:00s -');
  expect(times(ann, 202)).toEqual(['10:04:30 Bob Ray']);
});

test('after 14 minutes in the background the code goes on, and the clocks are right', async () => {
  at('10:08:00');
  bob.appState('background');
  // Fourteen minutes stay below the fifteen after which the app ends a code. The cycle from
  // 10:06:30 ran out meanwhile, and Bob is told of it a single time.
  at('10:22:00');
  bob.appState('active');
  await bothShow('21m:52s - -');
  expect(bob.told()).toHaveLength(1);
  at('10:22:05');
  bob.press('OK');
  at('10:22:10');
  bob.operations.startCycle();
  await bothShow('22m:02s 2m:00s -');
  await bob.allSent();
});

test('the app is closed and opened again: its owner watches, until a colleague has taken the code and handed it back', async () => {
  bob.operations.closeSocket();
  bob.type('Calcium Chloride: 1');
  bob.stop();
  await switchOn(bob, BOB);
  const opening = bob.operations.getScenario(serverId);
  bob.hurry();
  await opening;
  expect(bob.typed()).toBe('Calcium Chloride: 1');
  bob.type('');
  at('10:23:00');
  await bothShow('22m:52s 1m:10s -');
  at('10:24:30');
  // The cycle from 10:22:10 ran out at 10:24:10. Bob still owns the code, but since the restart
  // his phone only watches, so it gives no alarm.
  await bothShow('24m:22s - -');
  expect(bob.told()).toEqual([]);

  // Bob owns the code himself, so Ann takes it first and then gives it back on his request. After
  // that his phone leads, and he hears of the cycle that ended at 10:24:10.
  ann.operations.takeOwnership();
  await until('Bob knows', () => bob.event().ownerId === annId);
  await ann.allSent();
  bob.operations.requestHandoff();
  await until('Ann is asked', () => ann.state().socket.handoffRequesters.includes(bobId));
  at('10:25:00');
  ann.operations.acceptHandoff(bobId);
  await until('Ann watches', () => ann.event().ownerId === bobId);
  await until('Bob is told of the cycle', () => bob.told().some((text) => text.startsWith('Stop')));
  bob.press('OK');
  at('10:25:10');
  bob.operations.startCycle();
  await bothShow('25m:02s 2m:00s -');
  await bob.allSent();
});

test('whoever comes back after 15 minutes ends nothing that a colleague has gone on with', async () => {
  at('10:26:00');
  bob.appState('background');
  bob.operations.closeSocket();
  bob.operations.setConnected(false); // his phone sleeps
  at('10:30:00');
  ann.operations.takeOwnership();
  await ann.allSent();
  at('10:30:10');
  ann.operations.pressDrug(202);
  await ann.allSent();

  at('10:41:00');
  // Bob left at 10:26:00, so his fifteen minutes are over and his phone ends the code by itself.
  // The two faults keep that end unconfirmed, which lets the test see mode 4 before the server's
  // answer brings back mode 2 with Ann as owner.
  await server.control('/faults', {path: '/patient/scenario/value/extended', status: 500, times: 2});
  bob.appState('active');
  expect(bob.event().custom.CB_MODE).toBe(4); // nobody can confirm the end yet
  await until('Bob sees whose code it is', () => bob.event().ownerId === annId);
  expect(bob.event().custom.CB_MODE).toBe(2);
  bob.operations.setUserLoggedIn(true); // while the app is locked, nothing is told
  expect(bob.told().at(-1)).toBe(
    'Event Ownership Changed: Someone has taken ownership of this event. Switching to read only view.',
  );
  // The withdrawn end has left no entry here.
  expect(times(bob, 103)).toEqual(['start 10:00:08']);
  expect(times(bob, 202)).toEqual(['10:04:30 Bob Ray', '10:30:10 Ann Lee']);
});

test('after 15 minutes away the code ends, once, with everything that was entered', async () => {
  at('10:42:00');
  void ann.operations.resumeCode();
  await until('Ann leads', () => !ann.state().app.disableActiveTab);
  ann.operations.startCycle();
  ann.appState('background');
  at('10:57:00');
  ann.appState('active');
  await ann.allSent();

  await switchOn(bob, BOB);
  const opening = bob.operations.getScenario(serverId);
  bob.hurry();
  await opening;
  const [event] = await server.control('/events');
  expect(event).toMatchObject({owner_id: annId, scenario: {custom: {CB_MODE: 4}}});
  for (const copy of [event.scenario, ann.event(), bob.event()]) {
    // The end bears the time at which Ann left the app, 10:42:00, and not that of her return at
    // 10:57:00. The server and both phones have to agree on who did what and when, with no entry
    // doubled by the handovers. The threefold times under 301 are the entries of a single shock.
    expect(Object.fromEntries([103, 200, 202, 204, 300, 301].map((id) => [id, timesIn(copy, id)]))).toEqual({
      103: ['start 10:00:08', 'end 10:42:00'],
      200: [
        ...['10:00:20 Ann Lee', '10:02:00 Ann Lee', '10:04:20 Bob Ray', '10:06:30 Bob Ray'],
        ...['10:22:10 Bob Ray', '10:25:10 Bob Ray', '10:42:00 Ann Lee'],
      ],
      202: ['10:04:30 Bob Ray', '10:30:10 Ann Lee'],
      204: [
        ...['10:01:30 Ann Lee', '10:04:05 Bob Ray', '10:06:20 Bob Ray', '10:22:05 Bob Ray'],
        ...['10:25:00 Bob Ray', '10:42:00 Ann Lee'],
      ],
      300: ['10:01:40 Ann Lee', '10:04:10 Bob Ray'],
      301: [...Array(3).fill('10:01:50 Ann Lee'), ...Array(3).fill('10:04:15 Bob Ray')],
    });
    // Two shocks were given, though the history has six entries.
    expect(copy.answers[301].answer).toBe(2);
  }
});

test('an end that was never confirmed waits for the server across a restart, and falls if the code goes on', async () => {
  await switchOn(ann, ANN);
  at('11:00:00');
  ann.operations.create({typeId: 3, ownerId: annId});
  ann.operations.chooseAdult();
  at('11:00:10');
  ann.operations.beginArrest(true);
  await ann.allSent();
  const {serverId: second} = ann.event();

  // Signed in as Ann, Bob's phone plays her second one, and its comment at 11:14:00 shows that the
  // code goes on.
  await switchOn(bob, ANN); // her other phone
  const opening = bob.operations.getScenario(second);
  bob.hurry();
  await opening;

  ann.appState('background');
  ann.stop(); // her phone has no network
  at('11:14:00');
  bob.operations.updateNotes('EVENT_COMMENTS', [{text: 'Still at it', time: time('11:14:00')}]);
  await bob.allSent();

  at('11:16:00');
  ann.appState('active');
  // Almost sixteen minutes away end the code on this phone, but its queue stands still, so the end
  // has to outlast the restart in storage. Later it falls because the code went on elsewhere: the
  // server's copy stays in mode 2 and gets no end entry.
  expect(ann.event().custom.CB_MODE).toBe(4);
  await switchOn(ann, ANN);
  await ann.allSent();
  const copy = (await server.control('/events')).find(
    (event: {patient_scenario_id: number}) => event.patient_scenario_id === second,
  );
  expect(copy.scenario.custom.CB_MODE).toBe(2);
  expect(timesIn(copy.scenario, 103)).toEqual(['start 11:00:10']);
  expect(copy.scenario.answers.EVENT_COMMENTS).toHaveLength(1);
});

test('a colleague whose phone has an older version takes a code over and hands it back', async () => {
  bob.operations.closeSocket();
  await switchOn(ann, ANN);
  at('12:00:00');
  ann.operations.create({typeId: 3, ownerId: annId});
  ann.operations.chooseAdult();
  ann.operations.beginArrest(true);
  await ann.allSent();
  const event = {patient_scenario_id: ann.event().serverId};
  const [sender, cat] = [await server.signIn(ANN), await server.signIn('cat@north.example')];
  await sender.send('POST', '/patient/scenario/user/email', {...event, email: 'cat@north.example'});

  // Cat's phone is played by a bare socket that speaks the messages by hand: first the token,
  // after AUTH_OK the subscription, then the request.
  const socket = new WebSocket(server.socketUrl);
  const heard: {type: string; from?: number; data: string}[] = [];
  const hears = (type: string) => until(type, () => heard.some((message) => message.type === type));
  const say = (message: object) => socket.send(JSON.stringify({...event, from: cat.id, ...message}));
  socket.on('message', (text) => heard.push(JSON.parse(String(text))));
  await new Promise((resolve) => socket.on('open', resolve));
  socket.send(JSON.stringify({token: cat.token}));
  await hears('AUTH_OK');
  say({type: 'SUBSCRIBE'});
  say({type: 'REQUEST_HANDOFF', to: annId});
  await until('Ann is asked', () => ann.state().socket.handoffRequesters.includes(cat.id));
  ann.operations.acceptHandoff(cat.id);
  await hears('ACCEPT_HANDOFF');
  await cat.send('POST', '/patient/scenario/take', event);
  const taken = {...JSON.parse(heard.at(-1)!.data), ownerId: cat.id};
  // The list is emptied after the accepted event has been read from its last message. From here on
  // hears waits for new messages, and the check for EVENT_UPDATE below sees just what has come in
  // since the handoff.
  heard.length = 0;
  // an older version shows the code before it names the new owner
  say({type: 'EVENT_UPDATE', data: JSON.stringify(taken)});
  say({type: 'HANDOFF_COMPLETE', to: annId});
  await until('Ann watches', () => ann.event().ownerId === cat.id);

  at('12:01:00');
  const dose = {value: 1, dosage: '1 mg', startTime: time('12:01:00'), user: {id: cat.id, name: 'Cat Moe'}};
  const drug = {id: 202, type: 'medTimer', running: true, dosageCount: 1, startTime: dose.startTime};
  // An update carries the whole event, so the dose is laid over the answers received before and
  // the rest is kept.
  const data = JSON.stringify({...taken, answers: {...taken.answers, 202: {...drug, history: [dose]}}});
  say({type: 'EVENT_UPDATE', data});
  await until('Ann sees the dose', () => times(ann, 202).length);
  // An owner with an older version leaves the code when somebody else sends an update.
  expect(heard.filter(({type}) => type === 'EVENT_UPDATE')).toEqual([]);
  expect(ann.told()).toEqual([]);

  ann.operations.requestHandoff();
  await hears('REQUEST_HANDOFF');
  say({type: 'ACCEPT_HANDOFF', to: annId, data});
  await hears('HANDOFF_COMPLETE');
  await ann.allSent();
  const copy = (await server.control('/events')).at(-1);
  expect([copy.owner_id, timesIn(copy.scenario, 202)]).toEqual([annId, ['12:01:00 Cat Moe']]);
  socket.close();
});

describe('the app of whoever leads a code is closed and opened again', () => {
  /** Switches Ann's phone off and on again, and opens the code on it. */
  async function restart(clock: string, phone = ann): Promise<void> {
    phone.operations.closeSocket();
    phone.stop();
    at(clock);
    await switchOn(phone, ANN);
    await open(phone);
  }

  async function open(phone: SeparatePhone): Promise<void> {
    const opening = phone.operations.getScenario(serverId);
    phone.hurry();
    await opening;
    // Opening a code after a restart shows its document. Leading it again takes resume.
    expect(phone.screen()).toBe('DocumentView');
  }

  async function resume(phone = ann): Promise<void> {
    const resuming = phone.operations.resumeCode();
    phone.hurry();
    await resuming;
  }

  async function begin(clock: string): Promise<void> {
    // Bob's phone lets go of its last event first, so that its socket and clocks do not act in
    // this test. Ann's sign-in comes before the clock is set and so still bears the earlier time.
    bob.operations.closeSocket();
    bob.operations.resetScenario();
    await switchOn(ann, ANN);
    at(clock);
    ann.operations.create({typeId: 3, ownerId: annId});
    ann.operations.chooseAdult();
    await ann.allSent();
    serverId = ann.event().serverId;
  }

  test('and she goes on where the code stood, with the right clocks and each entry once', async () => {
    await begin('13:00:00');
    // separatePhone keeps the messages from before a restart, so those of earlier tests are cut
    // off by their number. A dialog that was answered before the restart is not among them.
    const toldBefore = ann.told().length;
    const told = () => ann.told().slice(toldBefore);
    const goesOn = async (clock: string, screen: string, shown?: string) => {
      await ann.allSent();
      await restart(clock);
      await resume();
      expect([clock, ann.screen()]).toEqual([clock, screen]);
      if (shown) await until(`${clock}: ${shown}`, () => clocks(ann) === shown);
    };
    await goesOn('13:00:10', 'CBPathway');

    ann.operations.answerPulse(true);
    await goesOn('13:01:00', 'RespArrestCB');
    expect(withClockTexts(ann.event(), new Date()).answers[600]).toMatchObject({
      running: true,
      display: '0m:50s',
    });

    ann.operations.respArrestLostPulse(time('13:01:00'));
    at('13:01:10');
    ann.operations.startCycle();
    // The code counts from the lost pulse at 13:01:00, not from the first answer, and 50 seconds
    // of the cycle from 13:01:10 are gone.
    await goesOn('13:02:00', 'MainCompressionCB', '1m:00s 1m:10s -');

    analyze(ann, '13:02:30');
    await goesOn('13:02:35', 'RhythmAndShockCB');
    seeRhythm(ann, '13:02:40', 1);
    await goesOn('13:02:45', 'RhythmAndShockCB');
    shock(ann, '13:02:50');
    await goesOn('13:02:55', 'MainCompressionCB', '1m:55s - -');

    at('13:03:00');
    ann.operations.startCycle();
    // The two presses with the answer between them make one dose: 202 has a single entry in the
    // end.
    ann.operations.pressDrug(202);
    ann.press('Ok');
    ann.operations.pressDrug(202);
    await goesOn('13:04:00', 'MainCompressionCB', '3m:00s 1m:00s 2m:00s');
    expect(told()).toEqual([]);

    await goesOn('13:05:30', 'MainCompressionCB');
    // Resuming at 13:05:30 catches up on the cycle that ended at 13:05:00. Her OK at 13:05:40 is
    // later found as an entry under 204.
    expect(told()).toEqual(['Stop Compressions:  Check Pulse \n Analyze Rhythm \n Change Compressors']);
    at('13:05:40');
    ann.press('OK');
    // Of the three minutes after the dose of 13:03:00, 15 seconds are left, and the restart does
    // not bring the answered message back.
    await goesOn('13:05:45', 'RhythmAndShockCB', '4m:45s - 0m:15s');
    expect(told()).toEqual([]);

    seeRhythm(ann, '13:05:50', 3);
    at('13:06:00');
    ann.operations.startCycle();
    const aed = {answer: 0, deviceTime: at('13:06:30'), analyze: time('13:06:30')};
    ann.operations.analyzeNow({...aed, history: [...record(ann, 201).history, aed]});
    await goesOn('13:06:40', 'AedCB', '5m:40s - -');

    at('13:07:00');
    ann.operations.endCode();
    await goesOn('13:07:10', 'EndCodeCB', '6m:00s - -');
    ann.operations.chooseOutcome(0);
    await goesOn('13:08:10', 'RoscCB');
    // One of the 20 minutes since the outcome was chosen at 13:07:10 is over.
    expect(withClockTexts(ann.event(), new Date()).custom.ROSC_COUNTDOWN_DISPLAY).toBe('19m:00s');

    ann.operations.finalizeCode();
    await ann.allSent();
    const copy = (await server.control('/events')).at(-1).scenario;
    for (const event of [copy, ann.event()])
      expect(
        Object.fromEntries([103, 200, 202, 204, 300, 602, 700].map((id) => [id, timesIn(event, id)])),
      ).toEqual({
        103: ['start 13:01:00', 'end 13:07:00'],
        200: ['13:01:10 Ann Lee', '13:03:00 Ann Lee', '13:06:00 Ann Lee'],
        202: ['13:03:00 Ann Lee'],
        204: ['13:02:30 Ann Lee', '13:05:40 Ann Lee', '13:06:30 Ann Lee'],
        300: ['13:02:40 Ann Lee', '13:05:50 Ann Lee'],
        602: ['13:01:00 Ann Lee'],
        700: ['start 13:07:10', 'end 13:08:10'],
      });
  });

  test.each([
    ['in the background', '14', true],
    ['in the background, without a network on the way back', '15', false],
    ['closed', '16', undefined],
  ])('care that was left for 16 minutes %s goes on, also for a colleague', async (_where, hour, isOnline) => {
    // begin signs in before it sets the clock. Without this line the session for hour 15 would
    // date from 14:20:00, where the test before ended, and run out at 15:20:00, in the middle of
    // the checks.
    at(`${hour}:00:00`); // a session lasts an hour
    await begin(`${hour}:00:00`);
    await invite(BOB);
    await switchOn(bob, BOB);
    await open(bob);
    ann.operations.answerPulse(false);
    at(`${hour}:01:00`);
    ann.operations.startCycle();
    ann.operations.pressDrug(202);
    ann.press('Ok');
    ann.operations.pressDrug(202);
    at(`${hour}:03:00`);
    ann.operations.endCode();
    ann.operations.chooseOutcome(0);
    await ann.allSent();

    // Either way she is back 16m:10s after the pulse returned: past the fifteen minutes that end a
    // code, but within the 20 minutes of care.
    if (isOnline === undefined) await restart(`${hour}:19:10`);
    else {
      ann.appState('background');
      ann.operations.setConnected(isOnline);
      at(`${hour}:19:10`);
      ann.appState('active');
      if (isOnline) await until('the end is confirmed', async () => (await newest()).custom.CB_MODE === 4);
      expect([ann.event().custom.CB_MODE, ann.screen()]).toEqual([4, 'NewPinLogin']);
      ann.operations.setUserLoggedIn(true);
      ann.operations.loginNav();
      expect(ann.screen()).toBe('DocumentView');
    }
    await resume();
    expect(ann.screen()).toBe('RoscCB');
    at(`${hour}:20:00`);
    ann.operations.roscLostPulse();
    // The network returns only now, so in the second case both the resuming and the lost pulse
    // were entered offline.
    ann.operations.setConnected(true);
    expect(ann.screen()).toBe('MainCompressionCB');
    await ann.allSent();
    await until('Bob sees the lost pulse', () => bob.event().custom.CB_MODE === 2);
    // The interim end leaves no trace: care runs from minute 3 to minute 20, and the code starts
    // anew at minute 20, on the server and on both phones.
    for (const event of [await newest(), ann.event(), bob.event()])
      expect([103, 200, 202, 204, 700].map((id) => timesIn(event, id))).toEqual([
        [`start ${hour}:00:00`, `end ${hour}:03:00`, `start ${hour}:20:00`],
        [`${hour}:01:00 Ann Lee`],
        [`${hour}:01:00 Ann Lee`],
        [`${hour}:03:00 Ann Lee`],
        [`start ${hour}:03:00`, `end ${hour}:20:00`],
      ]);
  });

  const comment = (phone: SeparatePhone, text: string) =>
    phone.operations.updateNotes('EVENT_COMMENTS', [
      ...(phone.event().answers.EVENT_COMMENTS ?? []),
      {text, time: new Date().toISOString(), user: {id: annId}},
    ]);
  const comments = ({answers}: Pick<Scenario, 'answers'>) =>
    answers.EVENT_COMMENTS?.map(({text}) => text).sort();
  const onServer = async () => (await server.control('/events')).at(-1);
  const loseNetwork = (phone: SeparatePhone) => {
    // Unlike PhoneSocket.hasNetwork this concerns one phone alone, so the other one keeps its
    // connection.
    phone.operations.closeSocket();
    phone.operations.setConnected(false);
  };
  const findNetwork = (phone: SeparatePhone) => {
    phone.watchOverEvents(); // one of two simultaneous uploads may be replaced
    phone.operations.setConnected(true);
    phone.operations.startHandoffSocket();
    phone.hurry();
  };

  // The lead changes at 14:00:30, 14:00:40 and 14:02:40. At the last change the first phone is
  // offline and goes on as if it led. When it is back, it has to give way, yet its comment from
  // that time must still get into the event.
  test('of her two phones only the one leads on which she has resumed it last', async () => {
    await begin('14:00:00');
    ann.operations.beginArrest(true);
    await ann.allSent();
    const other = bob;
    await switchOn(other, ANN);
    await open(other);
    at('14:00:30');
    await resume(other);
    expect(other.screen()).toBe('MainCompressionCB');
    await until('the first one shows the document', () => ann.screen() === 'DocumentView');
    expect(ann.told().at(-1)).toMatch(/^Resumed on Another Phone/);

    at('14:00:40');
    await resume();
    expect(ann.screen()).toBe('MainCompressionCB');
    await until('the other one shows the document', () => other.screen() === 'DocumentView');

    for (const phone of [ann, other]) phone.operations.setFeatureAdminData([]); // nobody may watch live
    loseNetwork(ann);
    at('14:02:30');
    comment(ann, 'from the lift');
    at('14:02:40');
    await resume(other);
    expect(other.screen()).toBe('MainCompressionCB');
    comment(other, 'on the ward');
    await other.allSent();
    expect(ann.screen()).toBe('MainCompressionCB');
    at('14:05:00'); // by then no phone checks any more whether the server still has it
    await other.operations.askServer(serverId);
    findNetwork(ann);
    await until('the first one shows the document', () => ann.screen() === 'DocumentView');
    await ann.allSent();
    expect(other.screen()).toBe('MainCompressionCB');
    expect(comments((await onServer()).scenario)).toEqual(['from the lift', 'on the ward']);
    await until('the one that leads has both', () => comments(other.event())?.length === 2);
    comment(ann, 'in the document');
    await until('it has what she adds on the other one', () => comments(other.event())?.length === 3);
  });

  test('an end in the lift stops no cycle on the phone that leads, and what was given there counts', async () => {
    await begin('14:30:00');
    ann.operations.beginArrest(true);
    ann.operations.startCycle();
    await ann.allSent();
    const other = bob;
    await switchOn(other, ANN);
    await open(other);
    loseNetwork(ann);
    await resume(other);
    at('14:32:00');
    other.operations.startCycle();
    other.operations.setFlags({EPINEPHRINE_LOCKED: true});
    await other.allSent();
    // Kept for the comparison below: the offline phone begins its own cycle at 14:32:10, which
    // must not replace the one from 14:32:00.
    const {startTime} = other.event().answers[200]!;

    at('14:32:10');
    ann.operations.startCycle();
    ann.operations.setFlags({EPINEPHRINE_LOCKED: false});
    ann.operations.pressDrug(202);
    at('14:32:20');
    ann.operations.endCode();
    ann.operations.finalizeCode(false, false);
    findNetwork(ann);
    await ann.allSent();
    await other.operations.askServer(serverId);
    // The merge has to take things apart: the dose and the unlocked epinephrine come over from the
    // offline phone, while its end of the code only leads to a message.
    await until('the dose has come', () => other.event().answers[202]);
    expect(other.told().at(-1)).toMatch(/^Event Ended/);
    expect(other.event().answers[200]).toMatchObject({running: true, startTime});
    expect(other.event().custom.EPINEPHRINE_LOCKED).toBe(false);
  });

  test('a colleague who has taken the code meanwhile keeps it, also where the server answers late or not at all', async () => {
    await begin('15:00:00');
    ann.operations.beginArrest(true);
    await ann.allSent();
    const event = {patient_scenario_id: serverId};
    const sender = await server.signIn(ANN);
    const cat = await server.signIn('cat@north.example');
    await sender.send('POST', '/patient/scenario/user/email', {...event, email: 'cat@north.example'});
    // No EVENT_RESUMPTIONS on the server means that Ann's attempt to resume was not recorded
    // against the new owner.
    const isTaken = async () => {
      await until('Ann watches', () => ann.screen() === 'DocumentView' && ann.event().ownerId === cat.id);
      expect(ann.told().at(-1)).toMatch(/^Event Ownership Changed/);
      const {owner_id, scenario} = await onServer();
      expect([owner_id, scenario.answers.EVENT_RESUMPTIONS]).toEqual([cat.id, undefined]);
    };
    const take = () => cat.send('POST', '/patient/scenario/take', event);
    const handBack = async () => {
      await sender.send('POST', '/patient/scenario/take', event);
      await restart('15:00:30');
    };

    await restart('15:00:20');
    await take();
    await resume();
    await isTaken();

    await handBack();
    await take();
    // The held request leaves resume without an answer. Her phone leads for the time being, and
    // has to give way once the answer comes.
    await server.control('/faults', {path: '/patient/scenario/value/extended', hold: true});
    await resume();
    expect(ann.screen()).toBe('MainCompressionCB');
    await server.control('/faults/release');
    await isTaken();

    await handBack();
    loseNetwork(ann);
    await take();
    await resume();
    expect(ann.screen()).toBe('MainCompressionCB');
    findNetwork(ann);
    await isTaken();
  });

  test('both of her phones know that she has it back from a colleague', async () => {
    at('16:30:00'); // a session lasts an hour
    await begin('16:30:00');
    ann.operations.beginArrest(true);
    await ann.allSent();
    const other = bob;
    await switchOn(other, ANN);
    await open(other);
    const cat = await server.signIn('cat@north.example');
    await cat.send('POST', '/patient/scenario/take', {patient_scenario_id: serverId});
    for (const phone of [ann, other]) void phone.operations.askServer(serverId);
    await until('both watch', () => [ann, other].every((phone) => phone.event().ownerId === cat.id));

    // Ownership goes from Ann to Cat and back, and the second phone has to follow both changes
    // before Ann leads on it.
    ann.operations.takeOwnership();
    await until('the other one knows', () => other.event().ownerId === annId);
    await resume(other);
    expect(other.screen()).toBe('MainCompressionCB');
  });

  const [VFIB, PEA] = [1, 3];
  // A row has three functions: common runs while both phones are in step, alone after the first
  // one has lost its network, and led on the other one before the two meet again. They must be
  // functions, since jest reads the table while it collects the tests, before beforeAll has set
  // ann.
  test.each<
    [what: string, hour: string, common: () => void, alone: () => void, led: (other: SeparatePhone) => void]
  >([
    [
      'the cycle after the rhythm',
      '17',
      () => seeRhythm(ann, '17:00:40', PEA),
      () => {
        at('17:00:50');
        ann.operations.startCycle();
      },
      (other) => expect(other.event().custom.ONLY_COMPRESSIONS).toBe(true),
    ],
    [
      'rhythm and cycle',
      '18',
      () => undefined,
      () => {
        seeRhythm(ann, '18:00:40', PEA);
        at('18:00:50');
        ann.operations.startCycle();
      },
      (other) => expect(other.screen()).toBe('RhythmAndShockCB'),
    ],
    [
      'the first of two shocks',
      '19',
      () => undefined,
      () => {
        seeRhythm(ann, '19:00:40', VFIB);
        shock(ann, '19:00:45');
      },
      (other) => {
        seeRhythm(other, '19:01:05', VFIB);
        shock(other, '19:01:10');
        at('19:01:15');
        other.operations.startCycle();
        // The leading phone knows of its own shock only, so the drug is still locked. With the
        // earlier shock from the other phone there are two, and the check at the end finds it
        // ready.
        expect(drugTimerState(202, other.event(), new Date())).toBe('locked');
      },
    ],
  ])(
    'the phone that leads offers what follows from the entries of her other one, which had no network: %s',
    async (_, hour, common, alone, led) => {
      const other = bob;
      at(`${hour}:00:00`); // a session lasts an hour
      await begin(`${hour}:00:00`);
      ann.operations.beginArrest();
      at(`${hour}:00:10`);
      ann.operations.startCycle();
      analyze(ann, `${hour}:00:30`);
      common();
      await ann.allSent();
      await switchOn(other, ANN);
      await open(other);
      loseNetwork(ann);
      alone();
      at(`${hour}:01:00`);
      await resume(other);
      led(other);
      await other.allSent();
      at(`${hour}:01:20`);
      findNetwork(ann);
      await until('the first one shows the document', () => ann.screen() === 'DocumentView');
      await ann.allSent();
      const looking = other.operations.askServer(serverId);
      other.hurry();
      await looking;
      expect(other.screen()).toBe('MainCompressionCB');
      // These flags have to follow from the merged entries, whatever the leading phone showed
      // before. In the first row ONLY_COMPRESSIONS was true until the other phone's cycle came in.
      expect(other.event().custom).toMatchObject({ONLY_COMPRESSIONS: false, SHOW_INTERVENTIONS: true});
      expect(drugTimerState(202, other.event(), new Date())).toBe('ready');
    },
  );
});
