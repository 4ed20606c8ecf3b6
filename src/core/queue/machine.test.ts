/*
 * Runs the request queue against a scripted server and a clock moved by hand, and checks what goes
 * out, in which order, with which token, and what callers and the app hear of it. A test builds a
 * phone, lines up answers, adds requests and lets time pass. The phone's transport notes a request
 * and hands it the next answer, whatever its path, so answers must be pushed in the order in which
 * the requests will go out. Pings are kept apart: they follow `state.offline`, use up no answer
 * and are not noted.
 */
import {Logger} from '@/core/logger';

import type {QueueHost} from './host';
import {NOT_SENT, OTHER_USER} from './item';
import {createMachine} from './machine';
import {TestClock} from './testClock';
import type {WireRequest} from './transport';
import type {KeyMapEntry, Method, QueuedRequest, RequestResult} from './types';

beforeAll(() => Logger.setLogLevel(0));

type Given = Partial<RequestResult>;
/**
 * A function is called when the request reaches the server, so a test can act while that request
 * is under way, such as signing out before it is answered.
 */
type Answer = Given | ((request: WireRequest) => Given | Promise<Given>);
const OK: Answer = {ok: true, status: 200};
const problem = (name: RequestResult['problem']): Given => ({ok: false, problem: name});
/**
 * The problem follows from the status: 404 gives CLIENT_ERROR, 503 gives SERVER_ERROR.
 */
const refusal = (status: number, data: unknown): Answer => ({
  ok: false,
  status,
  problem: status < 500 ? 'CLIENT_ERROR' : 'SERVER_ERROR',
  data,
});
/**
 * Stays open until the queue aborts the request, then resolves as cancelled. It does not reject,
 * so the queue gets an abort as an ordinary failed result.
 */
const untilAborted: Answer = ({signal}) =>
  new Promise((resolve) => {
    signal!.addEventListener('abort', () => resolve(problem('CANCEL_ERROR')));
  });
/**
 * The exact words matter: the same 401 with a capital T stands among UNKNOWN_REFUSALS below, where
 * the queue first has to ask whether the session still holds.
 */
const EXPIRED = refusal(401, 'token is expired');

/** A queue with a server whose answers are given beforehand; every further request succeeds. */
function phone({user = 0} = {}) {
  const clock = new TestClock();
  const sent: {at: number; request: WireRequest}[] = [];
  const answers: Answer[] = [];
  const told: string[] = [];
  // Tests change this while the queue runs. `user` is read anew whenever the queue asks who is
  // signed in. `offline` makes pings fail and nothing else: other requests still get their
  // scripted answer, so a dead network also needs problems pushed to `answers`.
  const state = {user, offline: false};
  const transport = async (request: WireRequest): Promise<RequestResult> => {
    // Pings leave before the recording below, so the queue may ask as often as it likes without
    // disturbing the expected paths or taking an answer meant for a request.
    if (request.url.endsWith('/ping')) {
      return state.offline ? {ok: false, problem: 'CONNECTION_ERROR'} : {ok: true, status: 200};
    }
    // Noted before the answer is awaited, so a request that still hangs counts as sent.
    sent.push({at: clock.now, request});
    const answer = answers.shift() ?? OK;
    // Success is the default and the answer overrides it: `{data: 'Welcome'}` arrives with ok
    // true, while a problem brings its own ok false.
    return {ok: true, ...(typeof answer === 'function' ? await answer(request) : answer)};
  };
  // Plays the app and logs its news in `told`. Its callbacks use `queue`, which is declared
  // further down, so none of these may run before createMachine has returned.
  const host: QueueHost = {
    signedInUser: () => state.user,
    tokenCame(token) {
      told.push(`token ${token}`);
      // As in the app, a new token goes back into the queue through setToken.
      queue.setToken(token);
    },
    tokenEnded: () => told.push('token ended'),
    // The key map also reports changes without new pairs, for instance after `forget`. Only real
    // gains are logged, so tests that expect an empty `told` are not upset by the others.
    keyMapChanged: (_map: KeyMapEntry[], gained) => gained.length && told.push(`ids ${gained.length}`),
    // Only the turn for the worse is logged; a connection that recovers leaves no trace in `told`.
    badConnection: (bad) => bad && told.push('bad connection'),
    ownerChanged: ({payload}: QueuedRequest) => told.push(`owner changed ${payload?.patient_scenario_id}`),
    // Closes the circle that runs through the store in the app: the queue finds that the server
    // answers, the app counts as connected, and the queue is told so.
    serverAnswers: () => queue.setConnected(true),
    sendAgain: () => told.push('send again'),
  };
  const queue = createMachine(transport, clock.after, host);
  queue.setTokenExpired((expired) => told.push(`token expired ${expired}`));
  // 'first' is the token that requests carry until another one comes.
  queue.createQueue('http://server/v1/', true, 'first');
  // Cuts the base address without its last slash, so 'first' and '/second' are both seen with one
  // slash in front.
  const paths = () => sent.map(({request}) => request.url.replace('http://server/v1', ''));
  return {clock, queue, sent, answers, told, state, paths};
}

/**
 * `more` is spread last and can replace the end point too, which the table of refusals below
 * relies on.
 */
const request = (
  method: Method,
  endPoint: string,
  payload?: QueuedRequest['payload'],
  more?: Partial<QueuedRequest>,
): QueuedRequest => ({
  method,
  endPoint,
  payload,
  ...more,
});
/**
 * Uploads are compared by the phone's id, 'a', but `localValues` has it exchanged on the way out.
 * Without a known pair it goes out as 0, so tests tell such uploads apart by `answer` and not by
 * the id in `sent`.
 */
const update = (id: string, answer: number) =>
  request(
    'PUT',
    '/patient/scenario/value',
    {patient_scenario_id: id, answer},
    {localValues: ['patient_scenario_id']},
  );
const signIn = () => request('POST', '/token', {email: 'ann@north.example'});
/**
 * Watches a promise without awaiting it, since a test that awaited it before moving the clock
 * could wait for ever. Resolved and rejected results land in the same field, and undefined means
 * that the caller has heard nothing yet.
 */
const outcome = (promise: Promise<RequestResult>) => {
  const seen: {result?: RequestResult | null} = {};
  promise.then(
    (result) => (seen.result = result),
    (result) => (seen.result = result),
  );
  return seen;
};

test('requests go out in order, one at a time, within a second', async () => {
  const {clock, queue, sent, paths} = phone();
  await clock.pass(100);
  queue.add(request('PUT', 'first'));
  queue.add(request('PUT', '/second'));
  expect(sent).toHaveLength(0);
  await clock.pass(1000);
  expect(paths()).toEqual(['/first', '/second']);
  expect(sent[0]!.request).toMatchObject({bearer: 'first', timeout: 60000});
});

// The read pulls the waiting upload along, which had not gone out by itself after 500 ms. If the
// read overtook it, the answer could lack what was just entered. The first upload is superseded,
// so only answer 2 goes out.
test('a question goes out at once, behind what was entered before it', async () => {
  const {clock, queue, sent, paths} = phone();
  await clock.pass(100);
  queue.add(update('a', 1));
  queue.add(update('a', 2));
  await clock.pass(500);
  expect(sent).toHaveLength(0);
  queue.add(request('GET', '/event'));
  await clock.pass(0);
  expect(paths()).toEqual(['/patient/scenario/value', '/event']);
  expect(sent[0]!.request.payload).toMatchObject({answer: 2});
});

test('nothing waits for a list that is being loaded: it is given up, and loaded again afterwards', async () => {
  const {clock, queue, answers, told, paths} = phone();
  const LIST = '/patient/scenario/query';
  // Only the first load hangs; the requests after it, the second load included, get the default
  // success.
  answers.push(untilAborted);
  const list = outcome(queue.add(request('POST', LIST)).promise);
  await clock.pass(9000);
  expect(paths()).toEqual([LIST]);
  queue.add(request('POST', '/patient/scenario'));
  queue.add(update('a', 1));
  await clock.pass(0);
  expect(paths().slice(1)).toEqual(['/patient/scenario', '/patient/scenario/value', LIST]);
  // The abort stays inside the queue: the caller gets the result of the second load, and the app
  // is not told of a bad connection.
  expect(list.result?.ok).toBe(true);
  expect(told).toEqual([]);
});

// Unlike a list, the aborted read is not repeated. Its caller gets CANCEL_ERROR and just two
// requests go out, because `leavePatient` takes it from the line when the patient_id differs.
test('the record of another patient doesn’t wait for a slow answer about the one before', async () => {
  const {clock, queue, answers, sent, told} = phone();
  answers.push(untilAborted);
  const read = (patient_id: string) =>
    outcome(queue.add(request('GET', 'external/patient', {patient_id})).promise);
  const first = read('a');
  await clock.pass(9000);
  const second = read('b');
  await clock.pass(0);
  expect([first.result?.problem, second.result?.ok, sent.length, told]).toEqual([
    'CANCEL_ERROR',
    true,
    2,
    [],
  ]);
});

test('an event made offline becomes one create and one update with the server id and the last answer', async () => {
  const {clock, queue, sent, answers, paths, state, told} = phone();
  // Both are needed: one makes the pings fail, the other tells the queue that it is offline. With
  // pings that succeed, the queue would soon go on by itself.
  state.offline = true;
  queue.setConnected(false);
  // The names in `waitFor` become fields of the returned request, each with a fresh local id. The
  // updates below use that id long before the server has given one.
  const event = queue.add(
    request('POST', '/patient/scenario', {}, {waitFor: ['patient_id', 'patient_scenario_id']}),
  ) as any;
  const updates = [1, 2, 3, 4, 5].map((answer) =>
    outcome(queue.add(update(event.patient_scenario_id, answer)).promise),
  );
  expect(queue.isCreating(event.patient_scenario_id)).toBe(true);
  await clock.pass(60_000);
  expect(sent).toHaveLength(0);

  // In order of use: the create is lost, its repeat meets an expired token, the sign-in brings a
  // new one, and the third create brings both server ids.
  answers.push(
    problem('CONNECTION_ERROR'),
    EXPIRED,
    {ok: true, data: {Token: 'second', user_id: 7}},
    {ok: true, data: {patient_id: 5, patient_scenario_id: 42}},
  );
  state.offline = false;
  await clock.pass(20_000);
  expect(told).toContain('token expired true');
  queue.add(signIn(), true);
  await clock.pass(5000);

  // The two failed creates are skipped. Four of the five updates never went out, as each newer one
  // superseded those before it.
  expect(paths().slice(2)).toEqual(['/token', '/patient/scenario', '/patient/scenario/value']);
  expect(sent.at(-1)!.request).toMatchObject({
    bearer: 'second',
    payload: {patient_scenario_id: 42, answer: 5},
  });
  // The status shows that this caller got the server's own answer; a superseded update would be
  // settled with a bare `{ok: true}`.
  expect(updates.at(-1)!.result?.status).toBe(200);
  expect(queue.getServerIdFromKmap(event.patient_scenario_id)).toBe(42);
  expect(queue.addServerKey('42')).toBe(event.patient_scenario_id);
  expect(queue.isCreating(event.patient_scenario_id)).toBe(false);
});

test('an event that the server answers with nothing is created again until it has an id there', async () => {
  const {clock, queue, answers, paths} = phone();
  const localIds = {patient_scenario_id: 'a'};
  // Neither of the first two answers holds a pair: one has no data, the other has text where an
  // object is needed. Both count as success, yet the create is sent until the third brings 42,
  // since later updates would have no id to go by.
  answers.push(OK, {data: 'Welcome'}, {data: {patient_scenario_id: 42}});
  const {promise} = queue.add(
    request('POST', '/patient/scenario', {}, {waitFor: ['patient_scenario_id'], localIds}),
  );
  const created = outcome(promise);
  await clock.pass(5000);
  expect(created.result).toMatchObject({ok: true});
  expect(paths()).toHaveLength(3);
  expect(queue.getServerIdFromKmap('a')).toBe(42);
});

test('older uploads of the same event and older queries are answered as done, without being sent', async () => {
  const {clock, queue, paths} = phone();
  const old = outcome(queue.add(update('a', 1)).promise);
  queue.add(update('b', 1));
  queue.add(update('a', 2));
  const query = outcome(queue.add(request('POST', '/patient/scenario/query', {max: 1})).promise);
  queue.add(request('POST', '/patient/scenario/query', {max: 2}));
  // Of five requests three go out: the upload of b, the second of a and the second query. Uploads
  // must name the same event to supersede each other; queries do so whatever they ask for.
  await clock.pass(1000);
  expect(old.result).toEqual({ok: true});
  expect(query.result).toEqual({ok: true});
  expect(paths()).toHaveLength(3);
});

test('a request that the network loses is sent six times, ever more slowly, and then given back', async () => {
  const {clock, queue, sent, answers, state, told} = phone();
  // Keeps pings from succeeding, which would shorten the waits, as the next test shows.
  state.offline = true;
  answers.push(...Array<Answer>(6).fill(problem('NETWORK_ERROR')));
  const retries: unknown[] = [];
  const lost = outcome(
    queue.add(request('GET', '/lost', undefined, {onRetrying: (...retry) => retries.push(retry)})).promise,
  );
  queue.add(request('GET', '/next'));
  await clock.pass(60_000);
  expect(retries).toEqual([
    [1, 'NETWORK_ERROR', 2000],
    [2, 'NETWORK_ERROR', 4000],
    [3, 'NETWORK_ERROR', 8000],
    [4, 'NETWORK_ERROR', 8000],
    [5, 'NETWORK_ERROR', 8000],
  ]);
  const waits = sent.map(({at}, place) => at - (sent[place - 1]?.at ?? at));
  // Five repeats after the first try take 2 + 4 + 8 + 8 + 8 = 30 seconds. The last 0 is '/next',
  // which leaves as soon as the lost request is given back.
  expect(waits).toEqual([0, 2000, 4000, 8000, 8000, 8000, 0]);
  expect(lost.result?.problem).toBe('NETWORK_ERROR');
  expect(told).toContain('bad connection');
});

test('a server that answers again ends the long waits', async () => {
  const {clock, queue, sent, answers} = phone();
  // Here pings succeed. Without them the third wait would be 8000, as in the test before; a ping
  // answered meanwhile brings it back to 2000.
  answers.push(...Array<Answer>(3).fill(problem('TIMEOUT_ERROR')));
  queue.add(request('GET', '/slow'));
  await clock.pass(30_000);
  const waits = sent.map(({at}, place) => at - (sent[place - 1]?.at ?? at));
  expect(waits).toEqual([0, 2000, 4000, 2000]); // a ping in between has set the wait back
});

// `goesOn` means that '/next' leaves without help, and `stays` that the failed request is sent
// again after unpause. With neither, the queue halts and drops the request, so that only '/next'
// follows once it is unpaused.
test.each<[string, Answer, Partial<QueuedRequest>, {stays?: boolean; goesOn?: boolean; told?: string[]}]>([
  ['a refusal', refusal(404, 'not found'), {}, {goesOn: true}],
  ['a fault of the server', refusal(500, 'oops'), {}, {goesOn: true}],
  ['an expired token', EXPIRED, {}, {stays: true, told: ['token expired true']}],
  ['an expired token at the start of the app', EXPIRED, {endPoint: 'token/valid'}, {goesOn: true}],
  ['another owner', refusal(400, 'You are Not The Owner'), {}, {goesOn: true, told: ['owner changed 3']}],
  ['a token that is none', refusal(403, 'Invalid token'), {}, {told: ['token expired true']}],
  ['an event of others', refusal(403, 'no access to this event'), {}, {goesOn: true}],
  ['a refused sign-in', refusal(403, 'Invalid user'), {endPoint: '/nonce'}, {}],
  ['an unknown sign-in', refusal(404, 'no user'), {endPoint: '/token'}, {}],
  ['an expired credential of its own', EXPIRED, {bearer: 'help'}, {goesOn: true}],
])('%s: the caller is told, and the queue knows how to go on', async (_name, answer, more, expected) => {
  const {clock, queue, answers, told, paths} = phone({user: 7});
  answers.push(answer);
  const first = outcome(queue.add(request('POST', '/some', {patient_scenario_id: 3}, more)).promise);
  queue.add(request('GET', '/next'));
  await clock.pass(5000);
  // Holds for the request that stays as well: its caller hears of the failure at once, although
  // the queue sends it again later.
  expect(first.result?.ok).toBe(false);
  expect(told).toEqual(expected.told ?? []);
  expect(paths().slice(1)).toEqual(expected.goesOn ? ['/next'] : []);
  queue.unpause();
  await clock.pass(1000);
  expect(paths().slice(1)).toEqual(expected.stays ? ['/some', '/next'] : ['/next']);
});

/**
 * Refusals of 401 or 403 that leave open whether the session has ended. Halting on each would lock
 * people out for a mistyped password, and ignoring each would send the rest of the line into a
 * dead session.
 */
const UNKNOWN_REFUSALS = [
  refusal(403, 'Passwords do not match'),
  refusal(403, 'Account is locked'),
  refusal(403, {error: 'invalid'}),
  refusal(401, 'Token is expired'),
  refusal(401, 'unauthorized'),
];

test.each<[string, Answer, string[]]>([
  ['stands', OK, ['/some', '/token/valid', '/next']],
  ['can not be asked for', problem('TIMEOUT_ERROR'), ['/some', '/token/valid', '/next']],
  ['is refused by a guest network', refusal(403, 'Forbidden'), ['/some', '/token/valid', '/next']],
  ['has ended', EXPIRED, ['/some', '/token/valid']],
])(
  'after a refusal that may mean anything the server is asked: the session %s',
  async (_name, answer, sent) => {
    for (const unknown of UNKNOWN_REFUSALS) {
      const {clock, queue, answers, told, paths} = phone({user: 7});
      // The second answer goes to '/token/valid', which the queue asks by itself. Only a clear
      // EXPIRED there halts it; a timeout or a guest network's 403 proves nothing, and '/next'
      // goes out.
      answers.push(unknown, answer);
      queue.add(request('POST', '/some'));
      queue.add(request('GET', '/next'));
      await clock.pass(5000);
      expect(paths()).toEqual(sent);
      expect(told).toEqual(answer === EXPIRED ? ['token expired true'] : []);
    }
  },
);

describe('a new password', () => {
  const change = (queue: ReturnType<typeof phone>['queue']) =>
    outcome(queue.add(request('PUT', '/user/password', {}, {nowOrNever: true})).promise);
  // NOT_SENT tells the caller that the server never saw the password, unlike a refusal or a lost
  // answer.
  const NEVER_SENT = {ok: false, data: NOT_SENT};

  test.each<[string, (of: ReturnType<typeof phone>) => void]>([
    ['without a network', ({queue}) => queue.setConnected(false)],
    ['in a session that has ended', ({queue}) => queue.pause()],
    ['on a phone that has no session', ({queue}) => queue.setToken('')],
  ])('is refused at once %s, and never sent later', async (_name, happens) => {
    const one = phone({user: 7});
    happens(one);
    const done = change(one.queue);
    await one.clock.pass(0);
    expect(done.result).toMatchObject(NEVER_SENT);
    // Connecting and signing in lift all three obstacles, so a password still kept in the line
    // would go out in the minute that follows.
    one.queue.setConnected(true);
    one.queue.add(signIn(), true);
    await one.clock.pass(60_000);
    expect(one.paths()).toEqual(['/token']);
  });

  test('does not outlast the session or the network that an earlier request loses', async () => {
    for (const fault of [EXPIRED, problem('NETWORK_ERROR')]) {
      const {clock, queue, answers, paths, state} = phone({user: 7});
      state.offline = true;
      // More faults than the upload has tries, so no default success can slip in and clear the way
      // for the password.
      answers.push(...Array<Answer>(9).fill(fault));
      queue.add(update('a', 1));
      const done = change(queue);
      await clock.pass(30_000);
      expect(done.result).toMatchObject(NEVER_SENT);
      // Compared as sets because the number of tries differs: the expired token halts the queue,
      // while the network error is repeated.
      expect(new Set(paths())).toEqual(new Set(['/patient/scenario/value']));
    }
  });

  // An ordinary request would be repeated in both cases. Here the first try may already have
  // changed the password, so the caller gets the real problem, and not even a new sign-in brings a
  // second try.
  test.each([
    ['is lost', problem('CONNECTION_ERROR')],
    ['says that the session has ended', EXPIRED],
  ])('is sent one time, also when the answer %s', async (_name, answer) => {
    const {clock, queue, answers, paths} = phone({user: 7});
    answers.push(answer);
    const done = change(queue);
    await clock.pass(2000);
    expect(done.result).toMatchObject(answer);
    queue.add(signIn(), true);
    await clock.pass(60_000);
    expect(paths()).toEqual(['/user/password', '/token']);
  });
});

test('a forgotten password that is refused at the lock says nothing of the session', async () => {
  const {clock, queue, answers, paths} = phone({user: 7});
  answers.push(refusal(403, 'Invalid address'));
  queue.add(request('GET', '/user/password/token'), true);
  queue.add(request('PUT', '/upload'));
  await clock.pass(5000);
  // The 403 has words that the queue does not know, yet no '/token/valid' follows: this request
  // does not depend on the session, so its refusal is no reason to doubt it.
  expect(paths()).toEqual(['/user/password/token', '/upload']);
});

describe('what the server has to decide', () => {
  const EVENT = {patient_scenario_id: 'a'};
  const lasting = (endPoint: string, status?: string) =>
    request('PUT', endPoint, {...EVENT, status}, {lasting: true});

  // Eight losses are more than the six tries after which an ordinary request is given back. The
  // locked account has an OK behind it because that refusal makes the queue ask '/token/valid'
  // first.
  test.each<[string, Answer[]]>([
    ['a fault of the server', [refusal(500, 'oops'), refusal(502, 'bad gateway')]],
    ['a proxy that finds nothing', [refusal(404, '<h1>Not Found</h1>')]],
    ['a proxy that wants a sign-in of its own', [refusal(403, '<p>Invalid session</p>')]],
    ['an account that is locked for a while', [refusal(403, 'Account is locked'), OK]],
    ['a network that loses everything', Array(8).fill(problem('CONNECTION_ERROR'))],
    ['an unknown failure', Array(8).fill(problem('UNKNOWN_ERROR'))],
  ])('outlasts %s, while others go ahead', async (_name, faults) => {
    const {clock, queue, answers, paths} = phone({user: 7});
    answers.push(...faults);
    const done = outcome(queue.add(lasting('/patient/scenario/status')).promise);
    await clock.pass(100_000);
    expect(done.result).toMatchObject({ok: true});
    // One request for each listed answer and the last, successful try. For the locked account that
    // is the status, the question about the session and the status again: 2 + 1 = 3.
    expect(paths()).toHaveLength(faults.length + 1);
  });

  // A plain 404 from the server is a decision and ends the request; the HTML page of a proxy in
  // the table above is not.
  test('comes to an end with its answer', async () => {
    const {clock, queue, answers, paths} = phone({user: 7});
    answers.push(refusal(404, 'no such event'));
    const done = outcome(queue.add(lasting('/patient/scenario/status')).promise);
    await clock.pass(60_000);
    expect(done.result).toMatchObject({status: 404});
    expect(paths()).toHaveLength(1);
  });

  test('keeps its order: a status that is repeated never undoes a later one', async () => {
    const {clock, queue, answers, sent} = phone({user: 7});
    answers.push(refusal(500, 'oops'));
    // The 500 sends 'complete' to rest, and `isHeldBack` then keeps 'active' behind it, as both
    // are lasting and about event a. Otherwise the repeated 'complete' would arrive last and undo
    // 'active'. The plain upload isn't lasting and passes: it is the undefined below.
    for (const status of ['complete', 'active']) queue.add(lasting('/patient/scenario/status', status));
    queue.add(update('a', 1));
    await clock.pass(60_000);
    expect(sent.map(({request}) => request.payload?.status)).toEqual([
      'complete',
      undefined,
      'complete',
      'active',
    ]);
  });

  test('an event is taken over before anything of it goes up', async () => {
    const {clock, queue, answers, paths} = phone({user: 7});
    answers.push(refusal(500, 'oops'));
    queue.add(lasting('/patient/scenario/take'));
    queue.add(update('a', 1));
    queue.add(update('b', 1));
    await clock.pass(60_000);
    const [take, value] = ['/patient/scenario/take', '/patient/scenario/value'];
    // The first upload to go is that of b. The one of a is held back while the take-over of a
    // rests, and follows its second try.
    expect(paths()).toEqual([take, value, take, value]);
  });
});

test('what was given up for a reason that passes is asked for again, once', async () => {
  const {clock, queue, answers, told} = phone({user: 7});
  // The two 503 pass with time, the 404 does not. Two passing failures still lead to one 'send
  // again', and not within the first five seconds.
  answers.push(refusal(503, 'restarting'), refusal(503, 'restarting'), refusal(404, 'no such event'));
  for (const id of ['a', 'b', 'c']) queue.add(update(id, 1));
  await clock.pass(5000);
  expect(told).toEqual([]);
  await clock.pass(60_000);
  expect(told).toEqual(['send again']);
});

test('what is not found in odd words is asked for ever more rarely, but never given up', async () => {
  const {clock, queue, answers, sent} = phone({user: 7});
  // More refusals than the hour may use up, or the default success would end the test early.
  answers.push(...Array<Answer>(30).fill(refusal(404, 'Unknown record')));
  const done = outcome(queue.add(request('PUT', '/patient/scenario/status', {}, {lasting: true})).promise);
  await clock.pass(3_600_000);
  expect(sent.length).toBeGreaterThan(10);
  expect(sent.length).toBeLessThan(20);
  // Empties the script, so the next try succeeds. It has to come within 310 seconds, which limits
  // how long the waits may grow.
  answers.length = 0;
  await clock.pass(310_000);
  expect(done.result).toMatchObject({ok: true});
});

test('a request without a known reason to fail does not block the queue for ever', async () => {
  const {clock, queue, answers, paths} = phone();
  answers.push(...Array<Answer>(6).fill(problem('UNKNOWN_ERROR')));
  queue.add(request('GET', '/odd'));
  queue.add(request('GET', '/next'));
  await clock.pass(10_000);
  // Six tries fit into ten seconds here, where a lost network takes thirty. A lasting request
  // would go on after the sixth.
  expect(paths()).toEqual([...Array(6).fill('/odd'), '/next']);
});

describe('sign-in', () => {
  test('of somebody else, in a session that is only renewed, changes nothing and ends at once', async () => {
    const {clock, queue, answers, sent, told, paths} = phone({user: 7});
    // The second answer signs in user 8, although `onlyFor` asks for 7. The queue keeps the old
    // state and sends '/logout' with the foreign token, so that the session just opened does not
    // live on.
    answers.push(EXPIRED, {ok: true, data: {Token: 'of bob', user_id: 8}});
    queue.add(update('a', 1));
    await clock.pass(2000);
    const renewed = outcome(queue.add({...signIn(), onlyFor: 7}, true).promise);
    await clock.pass(5000);
    expect(renewed.result).toMatchObject({ok: false, data: OTHER_USER});
    expect(paths()).toEqual(['/patient/scenario/value', '/token', '/logout']);
    expect(sent.at(-1)!.request.bearer).toBe('of bob');
    expect(told).toEqual(['token expired true']);

    answers.push({ok: true, data: {Token: 'of ann', user_id: 7}});
    queue.add({...signIn(), onlyFor: 7}, true);
    await clock.pass(5000);
    // The upload has outlasted both the expired token and the wrong user, and goes out once user 7
    // is back.
    expect(paths().slice(3)).toEqual(['/token', '/patient/scenario/value']);
  });

  test('goes out before what waits, but behind the last sign-out', async () => {
    const {clock, queue, paths} = phone();
    queue.pause();
    queue.add(request('GET', '/last-of-ann'));
    queue.logout();
    queue.add(request('GET', '/code'));
    queue.add(signIn(), true);
    await clock.pass(1000);
    // The sign-in goes in right behind the sign-out mark: ahead of '/code', which needs it, but
    // after the last request of the user before, which still goes out with the old token.
    expect(paths()).toEqual(['/last-of-ann', '/token', '/code']);
  });

  test('is not held up by an upload whose token has expired', async () => {
    const {clock, queue, answers, paths, told} = phone({user: 7});
    queue.pause();
    queue.add(request('PUT', '/upload'));
    queue.logout();
    queue.add(signIn(), true); // before anybody knows of the expired token
    answers.push(EXPIRED, {ok: true, data: {Token: 'second', user_id: 7}});
    await clock.pass(2000);
    // '/upload' stands before the sign-out mark and is tried first. Its 401 must not block the
    // sign-in behind it, which brings the token for the second try.
    expect(paths()).toEqual(['/upload', '/token', '/upload']);
    expect(told).toContain('token second');

    answers.push(EXPIRED);
    queue.add(request('PUT', '/another'));
    await clock.pass(2000);
    queue.add(signIn(), true); // now everybody knows
    answers.push({ok: true, data: {Token: 'third', user_id: 7}});
    await clock.pass(2000);
    expect(paths().slice(3)).toEqual(['/another', '/token', '/another']);
  });

  test.each<[string, QueuedRequest, Answer]>([
    ['a forgotten password', request('GET', '/user/password/token'), OK],
    ['a sign-in code that is too old', request('POST', '/nonce'), refusal(401, 'Not a valid nonce')],
    ['a wrong password', signIn(), refusal(403, 'Invalid user')],
  ])('is what a code waits for that was started before: %s is none', async (_name, asked, answer) => {
    const {clock, queue, answers, paths, sent} = phone(); // the token is that of the user who has locked the phone
    queue.pause();
    queue.add(request('POST', '/code'));
    answers.push(answer);
    queue.add(asked, true);
    await clock.pass(5000);
    // No such outcome releases '/code', not even the success of a forgotten password. It would go
    // out with the token 'first', in the name of whoever locked the phone.
    expect(paths()).toEqual([asked.endPoint]);

    answers.push({ok: true, data: {Token: 'second', user_id: 8}});
    queue.add(signIn(), true);
    await clock.pass(2000);
    expect(paths().slice(1)).toEqual(['/token', '/code']);
    expect(sent.at(-1)!.request.bearer).toBe('second');
  });

  test('lets a code go that was started while it was on its way', async () => {
    const {clock, queue, answers, paths} = phone();
    // Runs while the sign-in is on its way, so '/code' joins after the request went out but before
    // its answer, and the pause set here must not outlast that answer.
    answers.push(() => {
      queue.pause();
      queue.add(request('POST', '/code'));
      return {data: {Token: 'second', user_id: 7}};
    });
    queue.add(signIn(), true);
    await clock.pass(2000);
    expect(paths()).toEqual(['/token', '/code']);
  });

  test('is what the rest of a signed-out user waits for: without a token it would be refused and lost', async () => {
    const {clock, queue, answers, paths, state} = phone({user: 7});
    answers.push(EXPIRED);
    queue.add(request('PUT', '/photo'));
    await clock.pass(1000);
    queue.logout();
    queue.add(request('POST', '/logout'));
    await clock.pass(1000);
    state.user = 0;
    // Lifts the pause but must not free '/photo', whose token has expired. Requests that need no
    // session, like '/user/confirm', still go.
    queue.unpause();
    queue.add(request('POST', '/user/confirm'), true);
    await clock.pass(5000);
    expect(paths()).toEqual(['/photo', '/logout', '/user/confirm']);

    answers.push({ok: true, data: {Token: 'second', user_id: 7}});
    queue.add(signIn(), true);
    await clock.pass(2000);
    // '/photo' is kept because the same user, 7, signs in again; somebody else's sign-in would
    // drop it.
    expect(paths().slice(3)).toEqual(['/token', '/photo']);
  });

  test('that could not be sent never changes the user later', async () => {
    const {clock, queue, answers, paths, told} = phone();
    answers.push(problem('NETWORK_ERROR'));
    const first = outcome(queue.add(signIn(), true).promise);
    await clock.pass(1000);
    expect(first.result).toBeUndefined(); // waits for the next resume
    // Comes before unpause, which would otherwise send the waiting sign-in again and change the
    // user when nobody expects it any more.
    queue.cancelSignIns();
    queue.unpause();
    await clock.pass(10_000);
    expect(first.result?.problem).toBe('CANCEL_ERROR');
    expect(paths()).toEqual(['/token']);
    expect(told).not.toContain('token second');
  });

  test('that is given up sends nothing of a code from before it in the name of who was here last', async () => {
    const {clock, queue, answers, paths, told} = phone();
    queue.pause();
    queue.add(request('POST', '/code'));
    answers.push(untilAborted);
    queue.add(signIn(), true);
    await clock.pass(1000);
    queue.cancelSignIns();
    await clock.pass(10_000);
    expect(paths()).toEqual(['/token']);
    expect(told).toEqual([]);

    // The answer is the default success without a token. A sign-in that succeeds is enough to
    // release '/code', while the cancelled one left it waiting.
    queue.add(signIn(), true);
    await clock.pass(2000);
    expect(paths()).toEqual(['/token', '/token', '/code']);
  });

  test('that is under way when the user signs out signs nobody in', async () => {
    const {clock, queue, answers, told} = phone({user: 7});
    answers.push(() => {
      queue.logout();
      return {data: {Token: 'late', user_id: 7}};
    });
    const late = outcome(queue.add(signIn(), true).promise);
    await clock.pass(1000);
    // The answer itself is a success, but the sign-out came first, so the caller is told of a
    // cancel and the token 'late' never reaches the app.
    expect(late.result?.problem).toBe('CANCEL_ERROR');
    expect(told).toEqual([]);
  });

  test('of somebody else drops what the user before left, and keeps a code from before sign-in', async () => {
    const {clock, queue, answers, paths, state} = phone({user: 7});
    queue.pause();
    const left = outcome(queue.add(request('PUT', '/by-ann')).promise);
    // Set between the two adds on purpose: '/by-ann' joins as a request of user 7, '/code' as one
    // of nobody. User 8 therefore takes over the second and cancels the first.
    state.user = 0;
    queue.add(request('POST', '/code'));
    answers.push({ok: true, data: {Token: 'second', user_id: 8}});
    queue.add(signIn(), true);
    await clock.pass(2000);
    expect(paths()).toEqual(['/token', '/code']);
    expect(left.result?.problem).toBe('CANCEL_ERROR');
  });

  test('is no other answer that renews the token: who owned an event before is nobody who signs in', async () => {
    const {clock, queue, answers, paths, sent} = phone({user: 7});
    answers.push({ok: true, data: {Token: 'second', user_id: 8}});
    queue.add(request('POST', '/patient/scenario/take'));
    queue.add(request('POST', '/photo'));
    await clock.pass(2000);
    // The new token is taken, but user_id 8 is no sign-in here. If it counted as one, '/photo' of
    // user 7 would be dropped.
    expect(paths()).toEqual(['/patient/scenario/take', '/photo']);
    expect(sent.at(-1)!.request.bearer).toBe('second');
  });
});

test('a sign-out ends its own session and no other', async () => {
  const {clock, queue, sent, answers, told} = phone({user: 7});
  const logout = request('POST', '/logout', {});
  queue.logout();
  queue.resume(logout);
  await clock.pass(1000);
  expect(told).toEqual(['token ended']);
  expect(queue.getToken()).toBe('');

  queue.setToken('second');
  queue.setConnected(false);
  queue.resume(logout);
  // The sign-out was handed over while 'second' was valid and keeps that token, though it leaves
  // only after 'third' has come. Its 401 concerns 'second' alone, so 'third' stays and the app
  // hears nothing new.
  queue.setToken('third');
  queue.setConnected(true);
  answers.push(EXPIRED);
  await clock.pass(1000);
  expect(sent.at(-1)!.request.bearer).toBe('second');
  expect(queue.getToken()).toBe('third');

  // the server has ended that session by itself: it isn't asked again
  const asked = sent.length;
  await clock.pass(600_000);
  expect([sent.length, told]).toEqual([asked, ['token ended']]);
});

test('a call for help goes out although the queue is paused, and its answer changes no token', async () => {
  const {clock, queue, answers, told, sent, paths} = phone();
  queue.pause();
  queue.add(request('GET', '/waits'));
  // The bearer of its own takes it past the pause and past '/waits', and also keeps the token in
  // its answer from being adopted.
  queue.add(request('POST', '/user/feedback', {message: 'help'}, {bearer: 'help'}));
  answers.push({ok: true, data: {Token: 'foreign'}});
  await clock.pass(1000);
  expect(paths()).toEqual(['/user/feedback']);
  expect(sent[0]!.request.bearer).toBe('help');
  expect(told).toEqual([]);
});

test.each([true, false])(
  'a sign-out and a call for help reach the server although somebody else signs in first (drops all: %s)',
  async (clear) => {
    const {clock, queue, answers, sent, state} = phone({user: 7});
    queue.setConnected(false);
    state.offline = true;
    queue.add(request('POST', '/user/feedback', {message: 'help'}, {bearer: 'help'}));
    queue.logout(clear);
    queue.resume(request('POST', '/logout', {}));
    state.user = 0;
    queue.add(signIn(), true);
    // Answers by address, because the order of the sign-out, the call for help and the sign-in is
    // left open here. Only '/token' gets a token.
    answers.push((asked) => ({
      data: asked.url.endsWith('/token') ? {Token: 'second', user_id: 8} : undefined,
    }));
    // The same function serves the first three requests, and a fourth would meet a 503.
    answers.push(answers[0]!, answers[0]!, refusal(503, 'restarting'));
    state.offline = false;
    await clock.pass(60_000);
    const reached = sent.map(({request: {url, bearer}}) => `${url.split('/').at(-1)} ${bearer}`);
    // Order and extra requests don't matter. The sign-out must carry 'first', the token of the
    // session it ends, even if 'second' has already come.
    expect(reached).toEqual(expect.arrayContaining(['feedback help', 'logout first']));
    expect(queue.getToken()).toBe('second');
  },
);

test.each([true, false])(
  'a token that is under way at a sign-out is nobody’s (drops all: %s)',
  async (clear) => {
    const {clock, queue, answers, told} = phone({user: 7});
    let answered = false;
    answers.push(() => {
      queue.logout(clear);
      answered = true;
      return {data: {Token: 'late'}};
    });
    const refresh = outcome(queue.add(request('POST', '/refresh')).promise);
    queue.add(request('GET', '/dropped'));
    await clock.pass(1000);
    // Shows that the sign-out really happened during the request; without it, the empty `told`
    // would also pass if nothing had been sent.
    expect(answered).toBe(true);
    expect(refresh.result?.ok).toBe(true);
    expect(told).toEqual([]);
  },
);

test('while offline the queue asks the server itself and goes on as soon as it answers', async () => {
  const {clock, queue, paths, state} = phone();
  state.offline = true;
  queue.setConnected(false);
  queue.add(request('GET', '/waits'));
  await clock.pass(30_000);
  expect(paths()).toEqual([]);
  state.offline = false;
  // Nothing but the queue's own pings can notice the change, so one has to come within these six
  // seconds and lead through `serverAnswers` to '/waits'.
  await clock.pass(6000);
  expect(paths()).toEqual(['/waits']);
});

test('a code from before a sign-in belongs to whoever signed in, and not to the next user', async () => {
  const {clock, queue, answers, paths, state} = phone();
  queue.pause();
  const created = outcome(queue.add(request('POST', '/patient/scenario')).promise);
  const signInAs = async (user: number) => {
    // In the first round the second answer meets the create, which is lost and waits for a repeat
    // as a request of user 7. In the second round it stays unused, since the sign-in of user 8
    // cancels the create before that repeat.
    answers.push({data: {Token: `of ${user}`, user_id: user}}, problem('CONNECTION_ERROR'));
    queue.add(signIn(), true, false);
    await clock.pass(1000);
    // Follows the answer, as in the app: during the sign-in itself the former user, or nobody,
    // still counts as signed in.
    state.user = user;
  };
  await signInAs(7);
  await signInAs(8);
  await clock.pass(60_000);
  expect(created.result).toMatchObject({problem: 'CANCEL_ERROR'});
  expect(paths()).toEqual(['/token', '/patient/scenario', '/token']);
});
