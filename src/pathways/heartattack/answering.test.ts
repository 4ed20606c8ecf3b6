/*
 * Runs the answering operations against a real app store and checks the outcomes, clocks, dialogs
 * and routes they leave behind. The helper open loads a heart attack event into a fresh store; a
 * test then enters values through enter, which dispatches the operation, and reads the result back
 * from the state. The clock stands still at NOW, so nothing ticks by itself: where a clock's
 * effect matters, the test calls heartAttackTick after the entry. Outcomes are compared by id,
 * with null for one that is absent or taken back.
 */
import {openDialogs} from '@/platform/dialogs';
import * as phone from '@/platform/reminders';
import {HeartAttackProtocol} from '@/protocols/heartAttack';
import {startScenario} from '@/scenariomodel/scenario/state';
import type {ScenarioAnswers, OutcomeKey} from '@/scenariomodel/types';
import {createAppStore} from '@/shell/testing';

import {
  answerFibrinolysis,
  answerFinding,
  answerOrder,
  answerReach,
  answerScore,
  answerSymptom,
  decideOnFibrinolysis,
  takeRiskOver,
} from './answering';
import {afterReach} from './routing';

// Jest hoists this call above the imports, so the operations get the mocked module too. The
// factory must not use constants of this file such as NOW.
jest.mock('@/platform/reminders', () => ({
  scheduleReminder: jest.fn(async () => undefined),
  cancelReminder: jest.fn(async () => undefined),
}));

const NOW = new Date('2024-03-05T16:00:00Z');
/**
 * Counts back from NOW, so ago(60) is 15:00 UTC. A negative number gives a time ahead: ago(-2) is
 * two minutes after NOW.
 */
const ago = (minutes: number) => new Date(NOW.getTime() - minutes * 60_000).toISOString();
const [YES, NO] = [{answer: true}, {answer: false}];
/**
 * The fourth finding, 53140, is left out on purpose: it is not asked for when these three are
 * answered with no.
 */
const NEGATIVE = {53110: NO, 53120: NO, 53130: NO};

const questions = HeartAttackProtocol.steps.flatMap((step) => step.questions);
/**
 * An id that the protocol lacks yields undefined here, and the operations then fail on reading
 * question.id.
 */
const question = (id: number) => questions.find((each) => each.id === id)!;

/**
 * The user who is logged in has the id 7 and so has the event's ownerId. That makes this store the
 * owner's, whose ticks record outcomes; a test that needs a mere watcher loads the event with
 * another ownerId.
 */
function open(answers: ScenarioAnswers = {}) {
  const opened: string[] = [];
  const app = createAppStore((route) => opened.push(route));
  app.operations.setUserInfo(7, 'Ann', 'Lee', '', 'RN');
  app.operations.setUserLoggedIn(true);
  const event = {...startScenario, ...HeartAttackProtocol, patient_scenario_id: 'local', serverId: 42};
  app.dispatch({type: 'SET_SCENARIO', payload: {...event, status: 'active', typeId: 5, ownerId: 7, answers}});
  // A function, not a value, since the state is replaced on each change and a copy taken here
  // would stay at the answers of the start.
  const stored = () => app.getState().scenario.answers;
  return {
    ...app,
    opened,
    stored,
    // A key that was never set and one that was taken back both come out as null.
    ids: (...keys: OutcomeKey[]) => keys.map((key) => stored()[key]?.id ?? null),
    custom: () => app.getState().scenario.custom,
    enter: (by: typeof answerSymptom, id: number, value: unknown) => app.dispatch(by(question(id), value)),
  };
}

// Clearing forgets the calls of earlier tests but keeps the mocks' implementations, so the arrival
// test counts just its own reminders.
beforeEach(() => {
  jest.useFakeTimers({now: NOW});
  jest.clearAllMocks();
});
afterEach(() => jest.useRealTimers());

test('none of the other symptoms stands alone, and is the outcome of the step', () => {
  const {enter, stored, ids} = open();
  // The lists go through one store in turn, so each row also shows what becomes of the row before.
  // The option picked last wins: [1, 3, 7] shrinks to [7], but [7, 2] to [2], because 7 had been
  // there first.
  const lists = [[1, 3, 7], [7, 2], [2], [2, 7], []].map((list) => {
    enter(answerSymptom, 51030, list);
    return [stored()[51030]?.selectedIndexes, ...ids('stepOneOutcome')];
  });
  // 60 comes and goes with option 7. The empty list takes it back as well and leaves no
  // selectedIndexes.
  expect(lists).toEqual([
    [[7], 60],
    [[2], null],
    [[2], null],
    [[7], 60],
    [undefined, null],
  ]);
  for (const [hasPain, outcome] of [
    [false, 60],
    [true, null],
  ]) {
    // Outcome 60 is set anew in each round, so that the answer about the pain has something to
    // keep or to take back. Either answer clears 51030, but by a plain null that does not run the
    // effect of that question; hence 60 survives a no and falls with a yes.
    enter(answerSymptom, 51030, [7]);
    enter(answerSymptom, 51010, hasPain);
    expect([stored()[51030], ...ids('stepOneOutcome')]).toEqual([null, outcome]);
  }
});

test('arrival and onset start their clocks, and the arrival its reminders', () => {
  const {enter, getState, stored, operations} = open({53110: YES, stepThreeOutcome: {id: 50}});
  // A bare yes names no time: it starts no clock and plans no reminder. The three calls counted
  // below come from the time entered next.
  enter(answerSymptom, 51050, true);
  enter(answerSymptom, 51050, ago(10));
  const planned = jest.mocked(phone.scheduleReminder).mock.calls.map(([, at]) => new Date(at).getTime());
  // Minutes from NOW. With the arrival 10 minutes back, they lie 30, 60 and 90 minutes after it.
  expect(planned.map((at) => (at - NOW.getTime()) / 60_000)).toEqual([20, 50, 80]);

  // A number is an estimate, and one above 0 means more than 12 hours. It takes effect at once,
  // without a tick.
  enter(answerSymptom, 51040, 1);
  expect(stored().stepThreeSecondaryOutcome).toMatchObject({id: 52});
  // A yes without a time stops the onset clock and drops the estimate, so nothing is left to show.
  enter(answerSymptom, 51040, true);
  expect(getState().heartAttackTimer.HeartAttackDisplayTimeOnset).toBe('-- : --');
  enter(answerSymptom, 51040, ago(60));
  // The shown times are worked out in the tick, and so is the limit: at one hour it takes back the
  // 52 that the estimate had set.
  operations.heartAttackTick();
  expect(getState().heartAttackTimer).toMatchObject({
    HeartAttackDisplayTime: '10m:00s',
    HeartAttackDisplayTimeOnset: '1h:00m',
    HeartAttackOnsetGreaterThan12Hours: false,
  });
  expect(stored().stepThreeSecondaryOutcome).toBeNull();
  // The arrival clock stops on false alone, the onset clock on whatever is not a time.
  enter(answerSymptom, 51050, false);
  enter(answerSymptom, 51040, false);
  expect(getState().heartAttackTimer).toMatchObject({
    ArrivalTimerRunning: false,
    HeartAttackOnsetTimerRunning: false,
  });
});

test('the clot-dissolving drug is offered only while the onset is known to lie within 12 hours', () => {
  // The owner's patient has a STEMI and no catheter in reach, which leaves the onset as the one
  // thing that decides the route.
  const owner = open({53110: YES, stepThreeOutcome: {id: 50}, 54110: NO});
  const watcher = open();
  const routes = (entries: unknown[]) =>
    entries.map((entry) => {
      owner.enter(answerSymptom, 51040, entry);
      owner.operations.heartAttackTick();
      // The watcher gets the scenario but not the owner's clock state, and is no owner since its
      // user is 7 as well. It must reach the same route from the answers alone.
      watcher.dispatch({type: 'SET_SCENARIO', payload: {...owner.getState().scenario, ownerId: 8}});
      watcher.operations.heartAttackTick();
      const {HeartAttackDisplayTimeOnset: shown} = watcher.getState().heartAttackTimer;
      return [afterReach(owner.getState()), afterReach(watcher.getState()), shown];
    });
  // One row per entry, in order, in the same two stores. Exactly 12 hours (720 minutes) already
  // counts as over, an onset without time or estimate is treated like one that is over, and a time
  // ahead of NOW shows as zero and counts as under.
  const [OFFERED, PCI] = ['HeartAttackFibrCriteria', 'HeartAttackPCIOnly'];
  // the last time is one that a phone whose clock is ahead has entered
  expect(routes([ago(60), false, 0, true, ago(60), 1, ago(12 * 60), false, true, ago(-2)])).toEqual([
    [OFFERED, OFFERED, '1h:00m'],
    [PCI, PCI, '-- : --'],
    [OFFERED, OFFERED, '<12h'],
    [PCI, PCI, '-- : --'],
    [OFFERED, OFFERED, '1h:00m'],
    [PCI, PCI, '>12h'],
    [PCI, PCI, '12h:00m'],
    [PCI, PCI, '-- : --'],
    [PCI, PCI, '-- : --'],
    [OFFERED, OFFERED, '0m:00s'],
  ]);
});

/**
 * Three entries give 3 × 2 × 1 = 6 orders. The first item is removed by identity, so equal
 * primitives in the list would vanish together; the entries used here are distinct arrays.
 */
const inAllOrders = <Item>(items: readonly Item[]): Item[][] =>
  items.length < 2
    ? [[...items]]
    : items.flatMap((first) =>
        inAllOrders(items.filter((item) => item !== first)).map((others) => [first, ...others]),
      );

test.each([
  ['an hour ago, and no catheter is in reach after all', 60, [true, false], null],
  ['an hour ago, and a catheter is in reach after all', 60, [false, true], 52],
  ['13 hours ago', 780, [false], 52],
])('a STEMI that began %s comes to the same, whatever was known first', (_, minutes, inReach, treatment) => {
  // The orders vary between the entries, while the values inside one keep their sequence: the last
  // reach and the time of the onset are what must count in the end.
  const entries = [
    [answerFinding, 53110, [true]],
    [answerReach, 54110, inReach],
    [answerSymptom, 51040, [true, ago(minutes)]],
  ] as const;
  for (const order of inAllOrders(entries)) {
    // A fresh store for each order, or the outcomes of the previous one would leak into the next.
    const {enter, operations, ids} = open();
    for (const [by, id, values] of order)
      for (const value of values) {
        enter(by, id, value);
        // Ticking after each value lets the clock record its outcome at every stage in between, so
        // a wrong intermediate one has to be corrected by the later answers.
        operations.heartAttackTick();
      }
    expect(ids('stepThreeOutcome', 'stepThreeSecondaryOutcome')).toEqual([50, treatment]);
  }
});

test('nitro warns at each press; labs that come into question are ordered anew', () => {
  const {enter, stored} = open({52071: YES, 52072: YES});
  enter(answerOrder, 52040, true);
  // Switching the order off warns too, and stores null instead of a no.
  enter(answerOrder, 52040, false);
  expect(openDialogs().map((dialog) => 'title' in dialog && dialog.title)).toEqual(['Caution', 'Caution']);
  expect(stored()[52040]).toBeNull();
  // Just the one question after 52060 is cleared; 52072 comes second and keeps its yes.
  enter(answerOrder, 52060, true);
  expect([stored()[52071], stored()[52072]]).toEqual([null, YES]);
});

test('from a STEMI to the catheter, to fibrinolysis, and back once 12 hours have passed', () => {
  const {enter, ids, dispatch, opened} = open();
  const outcomes = () =>
    ids('stepThreeOutcome', 'stepThreeSecondaryOutcome', 'stepFourOutcome', 'stepFourSecondaryOutcome');
  // Option 0 estimates less than 12 hours, without which no clot-dissolving drug would come into
  // question later.
  enter(answerSymptom, 51040, 0);
  enter(answerFinding, 53110, true);
  expect(outcomes()).toEqual([50, null, null, null]);
  enter(answerReach, 54110, true);
  expect(outcomes()).toEqual([50, 52, null, null]);
  enter(answerReach, 54110, false);
  expect(outcomes()).toEqual([50, null, null, null]);

  // All inclusion criteria are met and no absolute exclusion applies. The relative exclusion in
  // 54330 does not stand in the way of 54.
  enter(answerFibrinolysis, 54310, [0, 1, 2]);
  enter(answerFibrinolysis, 54320, [7]);
  enter(answerFibrinolysis, 54330, [0]);
  dispatch(decideOnFibrinolysis());
  expect(outcomes()).toEqual([50, null, 54, null]);
  enter(answerFibrinolysis, 54020, true);
  expect(outcomes()).toEqual([50, null, 54, 62]);
  enter(answerFibrinolysis, 54020, false);
  // With one inclusion criterion missing, the decision turns round: 54 goes and 52 comes in its
  // place.
  enter(answerFibrinolysis, 54310, [0, 1]);
  dispatch(decideOnFibrinolysis());
  expect(outcomes()).toEqual([50, 52, null, null]);

  enter(answerFibrinolysis, 54310, [0, 1, 2]);
  // The criteria are complete again, so it is the onset alone, now estimated at over 12 hours,
  // that leads to the catheter.
  enter(answerSymptom, 51040, 1);
  dispatch(decideOnFibrinolysis());
  expect(outcomes()).toEqual([50, 52, null, null]);
  expect(opened).toEqual(['HeartAttackFibrChecklist', 'HeartAttackPCIOnly', 'HeartAttackPCIOnly']);
});

test.each([
  ['another kind of heart attack', answerFinding, 53110, false, true],
  ['an earlier bleeding in the head', answerFibrinolysis, 54320, [0], [7]],
] as const)(
  '%s: nobody is a candidate for the drug any more, unless it was given',
  (_, by, id, found, not) => {
    const {enter, ids, dispatch} = open();
    enter(answerSymptom, 51040, 0);
    enter(answerFinding, 53110, true);
    enter(answerFibrinolysis, 54310, [0, 1, 2]);
    enter(answerFibrinolysis, 54320, [7]);
    // Decides first and enters afterwards, so the value meets a standing 54. The harmless value
    // has to go first in the array below, as the other one withdraws the candidate.
    const after = (value: unknown) => {
      dispatch(decideOnFibrinolysis());
      enter(by, id, value);
      return ids('stepFourOutcome')[0];
    };
    expect([after(not), after(found)]).toEqual([54, null]);
    // 54 is gone by now. After the criteria are restored and the drug is marked as given, the next
    // decision sets 54 again, and the finding can no longer remove it.
    enter(by, id, not);
    enter(answerFibrinolysis, 54020, true);
    expect(after(found)).toBe(54);
  },
);

test.each<[string, (event: ReturnType<typeof open>) => void, (number | null)[]]>([
  ['nothing else was learnt', () => {}, [null, 54]],
  [
    'the onset lies 13 hours back',
    ({enter, operations}) => {
      enter(answerSymptom, 51040, ago(780));
      operations.heartAttackTick();
    },
    [52, null],
  ],
  ['a catheter is in reach', ({enter}) => enter(answerReach, 54110, true), [52, null]],
])('the drug was given, which turns out to be wrong; meanwhile %s', (_, learn, decision) => {
  const event = open();
  const {enter, ids, dispatch} = event;
  enter(answerSymptom, 51040, ago(60));
  enter(answerFinding, 53110, true);
  enter(answerReach, 54110, false);
  enter(answerFibrinolysis, 54310, [0, 1, 2]);
  enter(answerFibrinolysis, 54320, [7]);
  dispatch(decideOnFibrinolysis());
  enter(answerFibrinolysis, 54020, true);
  // What is learnt while the drug counts as given is stored but moves no outcome, hence the same
  // three ids in each case.
  learn(event);
  const outcomes = () => ids('stepThreeOutcome', 'stepThreeSecondaryOutcome', 'stepFourOutcome');
  expect(outcomes()).toEqual([50, null, 54]);
  // Onset and reach are looked at again here: 13 hours or a catheter in reach turn [null, 54] into
  // [52, null].
  enter(answerFibrinolysis, 54020, false);
  expect(outcomes()).toEqual([50, ...decision]);
});

test('a score without findings makes a NON-STEMI from 4 points on; corrected to 3 it takes that back', () => {
  const {enter, ids, custom, dispatch} = open(NEGATIVE);
  const both = () => [custom().heart_score, ...ids('stepFiveOutcome', 'stepThreeOutcome')];
  // 2 points are a low risk, 59, so taking the risk over changes nothing.
  enter(answerScore, 55110, 2);
  dispatch(takeRiskOver());
  expect(both()).toEqual([2, 59, null]);
  // Two more findings make 4 points and risk 58. The outcome of step three waits until the risk is
  // taken over.
  enter(answerScore, 55141, [0, 1]);
  expect(both()).toEqual([4, 58, null]);
  dispatch(takeRiskOver());
  expect(both()).toEqual([4, 58, 51]);
  enter(answerFinding, 53140, [5, 2]);
  expect(both()).toEqual([4, 58, 51]);
  enter(answerScore, 55141, [0, 1, 6, 2]);
  expect(both()).toEqual([7, 57, 51]);
  // 2 + 1 = 3 points fall below the limit of 4, and the NON-STEMI that rested on the score goes
  // with them.
  enter(answerScore, 55141, [0]);
  expect(both()).toEqual([3, 59, null]);
});

test.each([0, 1, 2, 'a time'])(
  'an onset that is corrected to %j leaves a NON-STEMI and its orders',
  (onset) => {
    const {enter, ids, dispatch, operations} = open({...NEGATIVE, 54510: YES});
    enter(answerSymptom, 51040, ago(60));
    operations.heartAttackTick();
    enter(answerScore, 55110, 2);
    enter(answerScore, 55141, [0, 1]);
    dispatch(takeRiskOver());
    // The clock is stopped before the correction, so an estimate is not measured against the old
    // time.
    enter(answerSymptom, 51040, false);
    enter(answerSymptom, 51040, onset === 'a time' ? ago(780) : onset);
    operations.heartAttackTick();
    // Even an onset over 12 hours ago brings no 52 here: 51 stays, and the choice between catheter
    // and drug does not arise.
    expect(ids('stepThreeOutcome', 'stepThreeSecondaryOutcome', 'stepFiveOutcome')).toEqual([51, null, 58]);
  },
);

test('a low score takes no NON-STEMI back that was found', () => {
  // The yes at 53120 is a finding of its own, so 0 points lower the risk to 59 but leave 51 alone.
  const {enter, ids} = open({53110: NO, 53120: YES, stepThreeOutcome: {id: 51}});
  enter(answerScore, 55110, 0);
  expect(ids('stepFiveOutcome', 'stepThreeOutcome')).toEqual([59, 51]);
});
