/**
 * Random codes, and patients with a stroke, a heart attack or sepsis, whom a colleague watches on a second phone. The
 * watcher opens the event at some moment, loses the network, leaves the app and restarts it, and takes the event over.
 * The phones' clocks differ by minutes. Whenever both phones are connected, they must soon show the same.
 * More events: `SEED=100 EVENTS=300 npx jest randomWatchers`.
 * @jest-environment node
 */
import './nodePhone';

import {sepsisProtocol} from '../../server/protocols/sepsis';
import {strokeProtocol} from '../../server/protocols/stroke';

import {codeHere} from '@/core/codeHere';
import {CareTypeIds} from '@/core/storageKeys';
import {careTypeOf} from '@/eventlists/careTypes';
import type {DocSections, DocumentEntry} from '@/scenariomodel/document';
import {getEventsOutcome} from '@/scenariomodel/outcomes';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {questionOf} from '@/scenariomodel/utils';

import {randomNumbers} from './randomNumbers';
import type {SeparatePhone} from './separatePhones';
import {
  ask,
  done,
  endSimulation,
  endStall,
  newPhone,
  on,
  pass,
  setNetwork,
  stall,
  startSimulation,
  switchOff,
  switchOn,
} from './simulatedPhones';

jest.mock('expo-crypto', () => ({getRandomValues: jest.requireActual('node:crypto').randomFillSync}));

const FIRST_SEED = Number(process.env.SEED ?? 1);
const EVENTS = Number(process.env.EVENTS ?? 2);
const STEPS = 40;
/** Seconds until both phones show the same. The end of a pathway, and its resumption, may be told a minute later. */
const soon = (isCode: boolean) => (isCode ? 15 : 100);

const [ANN, BOB] = ['ann@north.example', 'bob@north.example'] as const;
const {CODE_BLUE_CARE_TYPE_ID: CODE} = CareTypeIds;

// The simulation is started once for all tests of the file; `play` resets the server at the start
// of each event.
beforeAll(() => startSimulation('2026-03-05T10:00:00Z'));
afterAll(endSimulation);

type Operations = SeparatePhone['operations'];
type Acts = Record<string, (it: Operations) => unknown>;

/**
 * The document's sections and their rows come as JSON texts, as the screens get them, and are
 * parsed here for comparison and for choosing a row to strike out.
 */
function sectionsOn(phone: SeparatePhone): [title: string, rows: DocumentEntry[]][] {
  const {getDocSections, getSectionData} = phone.shows();
  const {sections}: DocSections = JSON.parse(getDocSections(phone.event()));
  return sections.map(({text}) => [text, JSON.parse(getSectionData()(phone.event(), text)!)]);
}

/** What the screens of a code show beside its document. */
function timersOn(phone: SeparatePhone) {
  const {withClockTexts, miniTimerCount, miniTimerState, miniTimerText} = phone.shows();
  const event = phone.event();
  const now = phone.now();
  const {custom, answers} = withClockTexts(event, now);
  // One phone leads the code while the other watches, so this would always differ. `leading` is
  // therefore counted as `watching`, and other values must agree.
  const here = codeHere(phone.state());
  return {
    clocks: [custom.TOTAL_TIME_DISPLAY, custom.ROSC_COUNTDOWN_DISPLAY, answers[600]?.display],
    timers: [200, 202, 203].map((id) =>
      [
        miniTimerCount(event, id),
        miniTimerState(questionOf(event, id)!, event, now),
        miniTimerText(questionOf(event, id)!, event, now),
      ].join(' '),
    ),
    flags: Object.entries(event.custom).filter(([name]) => /CB_MODE|SHOW_AMIO|PALS/.test(name)),
    here: here === 'leading' ? 'watching' : here,
  };
}

function shownOn(phone: SeparatePhone): Record<string, unknown> {
  const {typeId, serverId, initials, room, patient, status, ownerId} = phone.event();
  const {active, archived} = phone.state().events;
  // Found by the id from the server, which both phones share. Without a card the result is
  // undefined, which `differences` accepts on either side.
  const entry = [...active, ...archived].find(({scenario}) => scenario.serverId === serverId);
  // `!!deleted` makes a missing mark equal to false, so that an entry never struck out matches one
  // that was restored.
  const row = ({id, text, answer, time, user, deleted}: DocumentEntry) =>
    [id, text, answer, time, user?.id, !!deleted].join(' | ');
  // Timers and sections are compared for codes only; for other types the spread of `false` adds
  // nothing.
  return {
    event: [initials, room, patient, status, ownerId, getEventsOutcome(phone.event())],
    ...(typeId === CODE && {
      ...timersOn(phone),
      sections: sectionsOn(phone).map(([title, rows]) => [title, rows.map(row)]),
    }),
    mailed: phone.document(),
    card: entry && [
      getEventsOutcome(entry.scenario),
      careTypeOf(typeId).clock(entry.scenario.answers, phone.now()),
      entry.status,
    ],
  };
}

/**
 * Lists each differing value with its path: `{event: ['A B']}` against `{event: ['C D']}` gives
 * `.event.0: "A B" - "C D"`. As the JSON texts are compared first, a property that is undefined
 * equals one that is missing.
 */
function differences(one: any, other: any, path = ''): string[] {
  // the watcher may not have looked at the lists yet
  if (JSON.stringify(one) === JSON.stringify(other) || (path === '.card' && !(one && other))) return [];
  const isDeep = (value: unknown): value is object => typeof value === 'object' && value !== null;
  if (!isDeep(one) || !isDeep(other)) return [`${path}: ${JSON.stringify(one)} - ${JSON.stringify(other)}`];
  // The names of both sides are joined, so that a row which only one phone has is found as well;
  // the other side then reads as undefined.
  const both = {...other, ...one};
  return Object.keys(both).flatMap((name) =>
    differences(Reflect.get(one, name), Reflect.get(other, name), `${path}.${name}`),
  );
}

async function play(typeId: number, seed: number): Promise<void> {
  // All choices come from this one sequence, so a seed repeats the same event. An added or removed
  // draw changes everything that is drawn after it.
  const random = randomNumbers(seed);
  const oneOf = <T>(list: readonly T[]): T => list[random(list.length)]!;
  const diary: string[] = [];
  await ask('/control/reset');
  const isCode = typeId === CODE;
  // Three codes in four are live. For these the watcher's clock gets an offset from −180,000 to
  // 180,000 in steps of 10,000, as `random(37) - 18` runs from −18 to 18.
  const isLive = isCode && random(4) > 0;
  // only live messages say how the clocks differ
  let [leader, watcher] = [newPhone(ANN), newPhone(BOB, isLive ? (random(37) - 18) * 10_000 : 0)];
  // `isWatched` tells that the watcher has opened the event since its last start, `isAway` that
  // its app is in the background. The phones are compared only if the first holds and the second
  // does not.
  let isWatched = false;
  let isAway = false;

  // Serves the first start and the restarts alike. Without live messages no features are given,
  // and the watcher learns of changes by asking the server.
  async function start(device: typeof leader): Promise<number> {
    const id = await switchOn(device);
    on(device, ({operations}) => {
      operations.setFeatureAdminData(isLive ? ['RealTimeDocument', 'Handoff'] : []);
      operations.setSepsisMetadata(sepsisProtocol);
      operations.setStrokeMetadata(strokeProtocol);
    });
    return id;
  }
  const ownerId = await start(leader);
  await start(watcher);
  on(leader, ({operations}) => operations.create({typeId, initials: 'A B', room: '12', ownerId}));
  // The event needs this time to reach the server, whose id for it is read below and used for the
  // rest of the play.
  await pass(4);
  const isChild = isCode && random(2) === 1;
  if (isCode)
    on(leader, ({operations}) => (isChild ? operations.choosePediatric() : operations.chooseAdult()));
  const {serverId} = leader.phone.event();
  const {Token} = await ask('/v1/token', {email: ANN, password: 'Secret99'});
  // Shares the event with the second user, in the name of the first, whose token is sent along.
  await ask('/v1/patient/scenario/user/email', {patient_scenario_id: serverId, email: BOB}, Token);

  // These read `leader` at each call, so after a takeover they speak of the new leader's copy and
  // clock.
  const event = () => leader.phone.event();
  const time = () => on(leader, (phone) => phone.now().toISOString());
  const historyOf = (id: number) => event().answers[id]?.history ?? [];
  const open = (device: typeof leader) =>
    done(on(device, ({operations}) => operations.getScenario(serverId)));

  const inEveryCode: Acts = {
    'strikes out or restores'(it) {
      // Any row of any section; a document without rows gives undefined, and rows without an id
      // are passed over.
      const row = oneOf(on(leader, sectionsOn).flatMap(([, rows]) => rows));
      if (!row?.id) return;
      if (row.deleted) it.handleRestoreEntry({id: row.id});
      else it.handleDeleteEntry({...row, id: row.id});
    },
    comments: (it) =>
      it.updateNotes('EVENT_COMMENTS', [
        ...(event().answers.EVENT_COMMENTS ?? []),
        {text: 'Backboard', time: time()},
      ]),
    weighs: (it) => isChild && it.enterWeight({answer: oneOf(['10', '20', '70']), estimatedWeight: false}),
  };
  // The place in this list is the value of `CB_MODE` at which the acts are possible, so the order
  // must not change.
  const byMode: Acts[] = [
    {
      'finds a pulse': (it) => it.answerPulse(isChild ? 1 : true),
      'finds no pulse': (it) => it.answerPulse(isChild ? 0 : false),
      'finds compressions under way': (it) => it.beginArrest(true),
    },
    {'loses the pulse': (it) => it.respArrestLostPulse(time()), 'presses END': (it) => it.endCode()},
    {
      'begins a cycle': (it) => it.startCycle(),
      'gives epinephrine': (it) => it.pressDrug(202),
      'gives amiodarone': (it) => it.pressDrug(203),
      pauses: (it) => it.prematureStopCompressions(),
      analyses(it) {
        // The same entry serves as the present answer and as the last one of the history, which is
        // extended rather than replaced.
        const entry = {answer: random(2), deviceTime: time(), analyze: time()};
        it.analyzeNow({...entry, history: [...historyOf(201), entry]});
      },
      'names the rhythm'(it) {
        leader.phone.open('RhythmAndShockCB');
        const value = 1 + random(4);
        it.chooseRhythm({history: [...historyOf(300), {value, time: time()}]});
        const shocks = [...historyOf(301), {text: 'Clear and Deliver Shock', value: 200, time: time()}];
        // Rhythms 1 and 2 are followed by a shock. The answer is the number of shocks so far, the
        // new one included.
        if (value < 3) it.takeShockStep({answer: shocks.length, history: shocks});
      },
      'presses END': (it) => !random(3) && it.endCode(),
    },
    {
      'loses the pulse again': (it) => it.roscLostPulse(time()),
      'begins care': (it) => it.initiateCare(),
      // Two draws in three do nothing, so that codes last long enough for the other acts to
      // happen.
      finishes: (it) => !random(3) && it.finalizeCode(),
    },
  ];
  const inPathways: Acts = {
    answers(it) {
      const question = oneOf(event().steps.flatMap(({questions}) => questions));
      // Undefined stands for a question type that is not played here: nothing is answered, but
      // `concludeAnew` runs all the same.
      const value = oneOf(valuesFor(question));
      diary.push(`  ${question.name}: ${value}`);
      if (value !== undefined) it.answer(question, value);
      it.concludeAnew();
    },
    'ends the event': (it) => !random(3) && event().status === 'active' && it.archiveScenario(),
    'takes it up again': (it) => event().status !== 'active' && it.reactivateScenario(),
  };
  const valuesFor = ({type, options = []}: QuestionDefinition): unknown[] => {
    if (/^(boolean|checkBox)/.test(type)) return [true, false];
    if (type.startsWith('triQuestion')) return [0, 1, 2];
    if (type.startsWith('boolSelectTime')) return [new Date(Date.parse(time()) - 3_600_000).toISOString()];
    // A choice from a list is answered by its place, not its text: three options give 0, 1 and 2.
    // The lookahead leaves out lists that allow several choices.
    return /^drop(?!DownMulti)/.test(type) ? options.map((_, place) => place) : [undefined];
  };

  function acts(): Acts {
    const naming: Acts = {
      'names the patient': (it) =>
        it.updateScenarioPatient(
          event().patient_scenario_id,
          oneOf(['A B', 'C D']),
          oneOf(['12', '13']),
          '',
          {},
        ),
    };
    if (!isCode) return random(6) ? inPathways : naming;
    const mode = event().custom.CB_MODE!;
    const isEnded = historyOf(103).at(-1)?.answer === 'end';
    // Once END is pressed in a mode below 3, the outcome is the only act offered. Outcome 0 is
    // drawn three times in four.
    if (mode < 3 && isEnded) return {'says how it ended': (it) => it.chooseOutcome(oneOf([0, 0, 0, 1]))};
    // One draw in four yields 0 and so leads to the general acts; a mode without an entry in
    // `byMode` does too.
    return (random(4) && byMode[mode]) || {...inEveryCode, ...naming};
  }

  const isReachable = (device: typeof leader) => device.hasNetwork && !device.stalled;
  const areConnected = () => isWatched && !isAway && isReachable(leader) && isReachable(watcher);
  const repairs: Acts = {
    'the network is back'() {
      for (const device of [leader, watcher]) {
        endStall(device);
        if (!device.hasNetwork) setNetwork(device, true);
      }
    },
    async 'the watcher comes back'() {
      if (isAway) on(watcher, (phone) => phone.appState('active'));
      isAway = false;
      // Opening comes before `isWatched` is set, and both need a reachable watcher. Otherwise the
      // event stays unopened until this repair is drawn again.
      if (!isWatched && isReachable(watcher)) await open(watcher);
      isWatched ||= isReachable(watcher);
    },
  };
  // Drawn only while both phones are connected. Several of them end that state, and then repairs
  // are drawn instead.
  const disturbances: Acts = {
    'the watcher loses the network': () => setNetwork(watcher, false),
    'the leader loses the network': () => setNetwork(leader, false),
    'the watcher hears nothing': () => stall(watcher),
    'the leader is not heard': () => stall(leader),
    'the watcher looks at the lists': (_) => on(watcher, ({operations}) => void operations.loadActive()),
    'the watcher leaves the app'() {
      if (!isAway) on(watcher, (phone) => phone.appState('background'));
      isAway = true;
    },
    async 'the watcher restarts'() {
      if (!isReachable(watcher)) return;
      await start(watcher);
      // The restarted phone is in the foreground but has not opened the event, so nothing is
      // compared until the watcher comes back.
      isWatched = isAway = false;
    },
    async 'the leader restarts'() {
      // after a takeover, a restarted phone no longer knows how the clocks differ
      if (!isReachable(leader) || leader.ahead) return;
      await start(leader);
      await open(leader);
      if (isCode) await done(on(leader, async ({operations}) => operations.resumeCode()));
    },
    async 'the watcher takes over'() {
      if (!areConnected()) return;
      // With live messages the watcher asks and the leader accepts; if no request has arrived
      // after a second, the roles stay. In a pathway the watcher takes the event at once. A code
      // that is not live is never taken over.
      if (isLive) {
        on(watcher, ({operations}) => operations.requestHandoff());
        await pass(1);
        const [requester] = leader.phone.state().socket.handoffRequesters;
        if (!requester) return;
        on(leader, ({operations}) => operations.acceptHandoff(requester));
      } else if (!isCode) {
        on(watcher, ({operations}) => operations.takeOwnership());
        await pass(1);
        // a message tells the owner until now
        await done(on(leader, ({operations}) => operations.askServer(serverId)));
      } else return;
      // Comes last, since the steps above still need the old roles. From here on the acts are done
      // on the phone that has taken over.
      [leader, watcher] = [watcher, leader];
    },
  };

  /** Lets the time pass. Who watches without live messages asks the server now and then, as the document does. */
  async function wait(seconds: number): Promise<void> {
    for (let second = 0; second < seconds; second++) {
      on(leader, (phone) => phone.answerAll());
      // Second 0 counts too, so each call of `wait` asks at least once. The single seconds waited
      // before a comparison thus ask every second.
      if (!isLive && isWatched && !isAway && second % 10 === 0)
        on(watcher, ({operations}) => void operations.updateScenarioAnswers());
      await pass(1);
    }
  }

  for (let step = 0; step < STEPS; step++) {
    // While connected, three draws in four are acts and one is a disturbance; otherwise acts and
    // repairs are equally likely. The lists hold functions, so that `acts` makes its own draws
    // only when it is chosen.
    const kinds = areConnected() ? [acts, acts, acts, () => disturbances] : [acts, () => repairs];
    const happenings = oneOf(kinds)();
    const name = oneOf(Object.keys(happenings));
    diary.push(`${time().slice(11, 19)} ${name}`);
    await on(leader, ({operations}) => happenings[name]!(operations));
    await wait(oneOf([1, 2, 5, 30, 100]));
    if (!areConnected()) continue;
    const compare = () => differences(on(leader, shownOn), on(watcher, shownOn));
    // A difference may exist for a while: the phones get up to 15 seconds for a code and 100 for a
    // pathway, and the wait ends as soon as they agree.
    for (let waited = 0; compare().length && waited < soon(isCode); waited++) await wait(1);
    const found = compare();
    // The diary of all steps comes first, then at most 20 differences, so that the failure can be
    // followed from the beginning.
    if (found.length) throw new Error([...diary, ...found.slice(0, 20)].join('\n'));
  }
  if (process.env.DIARY) process.stdout.write(`${diary.join('\n')}\n`);
  // Neither phone nor any timer may run on into the next seed.
  [leader, watcher].forEach(switchOff);
  jest.clearAllTimers();
}

/**
 * `SEED=100 EVENTS=300` gives the seeds 100 to 399, each a test of its own for each of the four
 * types.
 */
const seeds = Array.from({length: EVENTS}, (_, place) => FIRST_SEED + place);

describe.each([
  ['a code', CODE],
  ['sepsis', CareTypeIds.SEPSIS_CARE_TYPE_ID],
  ['a stroke', CareTypeIds.STROKE_CARE_TYPE_ID],
  ['a heart attack', CareTypeIds.HEART_ATTACK_CARE_TYPE_ID],
])('%s', (_, typeId) => {
  test.each(seeds)('looks the same on both phones: %i', (seed) => play(typeId, seed));
});
