/*
 * Checks how a phone that watches somebody else's event keeps up with the server, and how it takes
 * the event over. `follower` gives a store in which user 7 has event 42 of owner 8 open, and
 * replaces the request by one that waits for the test. So a test decides what happens between a
 * question and its answer. The spies are removed after each test, so no test sees another's
 * answers.
 */
import {RequestQueue} from '@/core/queue';
import {ScenarioApi} from '@/core/requests/scenarios';
import {UserApi} from '@/core/requests/users';
import {CodeBlueProtocolAdult, CodeBlueProtocolPediatric} from '@/protocols';
import {createAppStore} from '@/shell/testing';

import {setScenario} from './load';
import {startScenario} from './state';

const OWNER = 8;
const NEW_OWNER = 9;
const commented = (text: string) => ({answers: {EVENT_COMMENTS: [{text}]}, custom: {}});

/** Follows event 42. The test answers the questions to the server, in their order. */
function follower() {
  // Holds one function for each request, so its length tells how many questions were really asked.
  const answers: ((text: string) => Promise<void>)[] = [];
  jest.spyOn(ScenarioApi, 'getScenario').mockImplementation((() => {
    let settle!: (result: object) => void;
    answers.push(async (text) => {
      // The answer names no status, which is read as ''. So `showReceived` takes the event neither
      // for ended nor for resumed, and just shows the answers.
      settle({ok: true, data: {patient_scenario_id: 42, owner_id: OWNER, scenario: commented(text)}});
      // Lets the promise callbacks that wait for the answer run first, so the store is up to date
      // when the test goes on.
      await new Promise((resolve) => setTimeout(resolve, 0));
    });
    // The promise runs its function at once, so `settle` is set before a test can call it.
    return {promise: new Promise((resolve) => (settle = resolve))};
  }) as never);
  const app = createAppStore();
  app.operations.setUserId(7);
  const event = {...startScenario, patient_scenario_id: 'local', serverId: 42, typeId: 3, ownerId: OWNER};
  app.dispatch({type: 'SET_SCENARIO', payload: {...event, ...commented('old')}});
  return {...app, answers, comment: () => app.getState().scenario.answers.EVENT_COMMENTS?.[0]?.text};
}

afterEach(() => jest.restoreAllMocks());

test('one question at a time brings what was documented', async () => {
  const {operations, answers, comment} = follower();
  void operations.updateScenarioAnswers();
  void operations.updateScenarioAnswers();
  // Both calls see the same event, owner and load, so they share one question.
  expect(answers).toHaveLength(1);
  await answers[0]!('new');
  expect(comment()).toBe('new');
});

test('an answer never replaces a live update that came after the question', async () => {
  const {operations, getState, answers, comment} = follower();
  const {version} = getState().scenario;
  void operations.updateScenarioAnswers();
  // The live update has the same version as the copy before it. The answer is dropped because the
  // scenario in the store is no longer the object that was there when the question was asked.
  operations.followOwner({...startScenario, ...commented('live'), version});
  await answers[0]!('older');
  expect(comment()).toBe('live');
});

test('a new owner, or the event opened anew, does not wait for an earlier question', async () => {
  const {operations, answers, comment} = follower();
  void operations.updateScenarioAnswers();
  operations.setOwnerId(NEW_OWNER);
  void operations.updateScenarioAnswers();
  operations.setLoadingEventGuid('opened again');
  void operations.updateScenarioAnswers();
  // The owner and the load are part of a question's name. Each change makes a new name, so three
  // requests go out although none was answered.
  expect(answers).toHaveLength(3);
  await answers[0]!('of the owner before');
  expect(comment()).toBe('old');
  await answers[2]!('of the new owner');
  expect(comment()).toBe('of the new owner');
});

test('an event that goes on again is back in its list, also when the message of it was lost', async () => {
  const {dispatch, operations, getState} = follower();
  // The received event gets the local id that belongs to 42, so the open event must have the same
  // one.
  const localId = RequestQueue.addServerKey(42);
  // The type must not be that of a code, because `showReceived` resumes only other events this
  // way.
  const ended = {...getState().scenario, patient_scenario_id: localId, typeId: 5, status: 'complete'};
  dispatch({type: 'SET_SCENARIO', payload: ended});
  const entry = {...{patient_scenario_id: 42, owner_id: OWNER, created_on: ''}, scenario: ended};
  dispatch({type: 'SET_EVENT_ARCHIVED', payload: [{...entry, status: 'complete'}]});
  const data = {patient_scenario_id: 42, owner_id: OWNER, status: 'active', scenario: commented('new')};
  // Replaces the waiting request of `follower` by one that answers at once, so the update can be
  // awaited.
  jest
    .spyOn(ScenarioApi, 'getScenario')
    .mockReturnValue({promise: Promise.resolve({ok: true, data})} as never);
  await operations.updateScenarioAnswers();
  const {active, archived} = getState().events;
  expect([active, archived].map((list) => list.map(({status}) => status))).toEqual([['active'], []]);
});

test("an adult taken for a child at first has an adult's drugs again for whoever follows the code", () => {
  const {dispatch, getState} = follower();
  const followed = (isChild: boolean) => {
    // The steps must follow the answer in both directions: what is in the store from the call
    // before must not decide.
    dispatch(setScenario({...getState().scenario, answers: {1001: {answer: isChild}}}));
    return getState().scenario.steps;
  };
  expect(followed(true)).toBe(CodeBlueProtocolPediatric.steps);
  expect(followed(false)).toBe(CodeBlueProtocolAdult.steps);
});

// In the second case the server names user 7, who is taking over. So the previous owner, 8, must
// come from the phone's own copy.
test.each([
  ['a server that says nothing of them', null],
  ['one that is asked again, since its first answer was lost', {user_id: 7, user_name: 'Ann Lee'}],
])('the previous owner hears of a takeover also from %s', async (_, data) => {
  const {operations, getState} = follower();
  const answer = {promise: Promise.resolve({ok: true, status: 200, data})};
  jest.spyOn(ScenarioApi, 'takeOwnership').mockReturnValue(answer as never);
  const tell = jest.spyOn(UserApi, 'sendNotificationByUserId');
  operations.takeOwnership();
  // The takeover is not awaited itself. Its handlers were attached to this promise earlier, so
  // they run before the test goes on.
  await answer.promise;
  expect(getState().scenario.transferHistory).toMatchObject([{source_user_id: OWNER, target_user_id: 7}]);
  expect(tell).toHaveBeenCalledWith(OWNER, 'Event Transferred', expect.any(String), 'EVENT_TAKEN', 'local');
});
