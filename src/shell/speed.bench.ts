/**
 * Measures speed and tests nothing: `npm run bench`.
 * @jest-environment node
 */
import './nodePhone';

import {performance} from 'node:perf_hooks';
import {setFlagsFromString} from 'node:v8';
import {runInNewContext} from 'node:vm';

import {Logger} from '@/core/logger';
import {getLocalID, getServerID} from '@/core/queue/keyMap';
import {RequestQueue, type KeyMapEntry} from '@/core/queue';
import {utcText} from '@/core/time';
import {storeAnswer} from '@/scenariomodel/scenario/setters';
import {codeBlue, longCode} from '@/scenariomodel/testing/code';
import type {Scenario} from '@/scenariomodel/types';

import {createAppStore} from './testing';

beforeAll(() => Logger.setLogLevel(0));

/**
 * Gives the mean time of one run in milliseconds. The count goes into each run so that it can ask
 * for something new. Nothing is awaited, so work that a run leaves for later isn't in the figure.
 */
function timed(runs: number, run: (count: number) => void): number {
  const start = performance.now();
  for (let count = 0; count < runs; count++) run(count);
  return (performance.now() - start) / runs;
}

/**
 * Writes past Jest's console, which would add the place of the call to each line.
 */
const report = (text: string) => process.stdout.write(`${text}\n`);

test('look-ups in a key map of 10,000 entries', () => {
  const map: KeyMapEntry[] = Array.from({length: 10_000}, (_, count) => ({
    localID: `local-${count}`,
    serverID: count,
  }));
  // Steps of 7 spread the look-ups over the list and wrap round at its end: run 1428 asks for
  // place 9996, run 1429 for place 3. Every id exists, so no look-up fails.
  const byLocal = timed(2000, (count) => getServerID(map, `local-${(count * 7) % 10_000}`));
  const byServer = timed(2000, (count) => getLocalID(map, (count * 7) % 10_000));
  // The times are in milliseconds, so 1000 turns them into microseconds.
  report(
    `key map: ${(byLocal * 1000).toFixed(1)} µs by local id, ${(byServer * 1000).toFixed(1)} µs by server id`,
  );
});

test('one action in a two-hour code', () => {
  const {store, getState} = createAppStore();
  const user = {id: 7, email: 'ann@north.example', name: 'Ann Bell', title: 'RN'};
  const entries = (type: string, count: number) => ({
    type,
    history: Array.from({length: count}, (_, value) => ({value, startTime: utcText(), user})),
  });
  // These are 140 entries in four histories, plus the start of the code.
  const answers = {
    200: entries('compressionTimer', 60),
    202: entries('medTimer', 30),
    203: entries('medTimer', 10),
    301: entries('shockSequence', 40),
    103: {type: 'multiTotalTimer', history: [{answer: 'start', time: utcText()}]},
  };
  const scenario = {...getState().scenario, patient_scenario_id: 'a', typeId: 3, answers} as Scenario;
  // All 60 entries refer to one scenario object, and the same list fills the active and the
  // archived events.
  const list = Array.from({length: 60}, () => ({
    status: 'active',
    owner_id: 7,
    created_on: utcText(),
    scenario,
  }));
  store.dispatch({type: 'SET_EVENT_ACTIVE', payload: list});
  store.dispatch({type: 'SET_EVENT_ARCHIVED', payload: list});
  store.dispatch({type: 'SET_ANSWERS', payload: scenario.answers});
  for (let screen = 0; screen < 500; screen++)
    store.dispatch({type: 'ADD_NAV_ARRAY', payload: 'MainCompressionCB'});

  // Each run passes a new `custom` object with another count, so consecutive runs never set the
  // same value.
  const act = (count: number) =>
    store.dispatch({type: 'SET_CUSTOM', payload: {...getState().scenario.custom, CB_MODE: count}});
  // The first thousand runs warm up the engine, and their time is thrown away.
  timed(1000, act);
  report(`action: ${(timed(7200, act) * 1000).toFixed(1)} µs with all slices filled`);
});

test('an answer in a two-hour code, with 100 events in the lists', async () => {
  const {operations, dispatch, getState} = createAppStore();
  dispatch({type: 'SET_USER_ID', payload: 7});
  dispatch({type: 'SET_FEATURE_ACCESS', payload: ['RealTimeDocument']});
  // The default is evaluated at each call, so `longCode` runs once for each of the 100 events.
  const event = (localId: string, answers = longCode(600)): Scenario => ({
    ...codeBlue(answers),
    patient_scenario_id: localId,
    serverId: 1,
    ownerId: 7,
  });
  const entry = (scenario: Scenario) => ({status: 'active', owner_id: 7, created_on: utcText(), scenario});
  const events = Array.from({length: 100}, (_, place) => entry(event(`event ${place}`)));
  // Every local id maps to server id 1, which is also the `serverId` that the events carry.
  RequestQueue.setKmap(events.map(({scenario}) => ({localID: scenario.patient_scenario_id, serverID: 1})));
  dispatch({type: 'SET_SCENARIO', payload: events[0]!.scenario});
  operations.setEventActive(events);

  // Waits 50 ms of real time, in which the work that an answer has put off can run.
  const quiet = () => new Promise((resolve) => setTimeout(resolve, 50));
  const question = {id: 40600, type: 'cbFreeText', text: 'Rocuronium'};
  const answer = (count: number) =>
    operations.answer(question, {history: [{value: String(count), time: utcText()}]});
  // Warms up, then waits, so that the work of these five answers ends before the measurement
  // begins.
  timed(5, answer);
  await quiet();
  // Utilization counts the time in which the event loop is busy, so the pauses in `quiet` don't
  // count. For example, 300 ms of work over 30 runs gives 10 ms for an answer.
  const before = performance.eventLoopUtilization();
  const RUNS = 30;
  let atOnce = 0;
  for (let count = 0; count < RUNS; count++) {
    atOnce += timed(1, answer);
    await quiet();
  }
  const {active} = performance.eventLoopUtilization(before);
  report(
    `answer: ${(atOnce / RUNS).toFixed(1)} ms until the screen goes on, ${(active / RUNS).toFixed(1)} ms with all that follows`,
  );
  expect(getState().events.active).toHaveLength(100);
});

test('a second of a code that runs for two hours, with 500 entries', () => {
  // Dates and timers are moved by hand, but `performance` stays real. Otherwise `timed` would
  // measure the faked seconds.
  jest.useFakeTimers({now: Date.parse('2024-03-05T10:00:00Z'), doNotFake: ['performance', 'hrtime']});
  const {dispatch, operations, getState} = createAppStore();
  const code = codeBlue(longCode(500));
  // The cycle and the doses last an hour, so their texts change in every second of it.
  const steps = code.steps.map((step) => ({
    ...step,
    questions: step.questions.map((question) => ({...question, interval: 3600, maxDosage: 0})),
  }));
  const history = [{answer: 'start' as const, time: utcText()}];
  const event = {...code, steps, answers: {...code.answers, 103: {history}}};
  dispatch({type: 'SET_SCENARIO', payload: {...event, patient_scenario_id: 'long', custom: {CB_MODE: 2}}});

  function hour(): number {
    // Starts the three timers anew at the present faked time, because those of the hour before
    // have run out.
    for (const id of [200, 202, 203])
      dispatch(storeAnswer(id, {...code.answers[id], running: true, startTime: utcText()}));
    operations.startCBTimers(true);
    return timed(3600, () => jest.advanceTimersByTime(1000));
  }
  // `gc` appears only in contexts made after the flag is set, hence the new context. Collecting
  // first leaves in the figure what is still in use.
  const kilobytes = () => {
    setFlagsFromString('--expose-gc');
    runInNewContext('gc')();
    return process.memoryUsage().heapUsed / 1024;
  };
  // An unmeasured first hour, so that what is set up once doesn't count as growth in the second.
  hour();
  const before = kilobytes();
  const milliseconds = hour();
  const grown = kilobytes() - before;
  jest.useRealTimers();
  // Shows that the cycle ran to its end, so the hour measured had a running code in it.
  expect(getState().scenario.answers[200]?.running).toBe(false);
  report(`a second of a code: ${milliseconds.toFixed(3)} ms; an hour: ${Math.round(grown)} KB more in use`);
});
