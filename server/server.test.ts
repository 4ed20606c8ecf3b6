/** @jest-environment node */
import WebSocket from 'ws';

import {PASSWORD} from './accounts';
import {freshData} from './data';
import {send, startTestServer, type TestServer} from './testing';
import {issueToken, readToken, stillCounts} from './tokens';

/**
 * Set only once `beforeAll` has run, so it can be used inside tests and hooks, but not in the
 * tables of `test.each`, which are read while the file loads.
 */
let server: TestServer;

// One server serves the whole file, which is quicker than one per test but leaves the tests
// sharing its state.
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());
// Returning the promise makes Jest wait for the reset. Tests rely on it: the first event they
// create is expected to have the id 1001, and lists of mails, pushes and requests must not hold
// leftovers.
beforeEach(() => server.control('/reset'));

/**
 * For requests without a session, or with a token chosen by hand. A refusal comes back as a status
 * and text instead of an exception, so tests can compare both in one step.
 */
const ask = (method: string, path: string, fields?: object, token?: string) =>
  send(server.url + path, method, fields, token);

describe('signing in', () => {
  // Only the first row has a wrong password. The last three use the valid one, so it is the state
  // of the account or its network that causes the refusal.
  test.each([
    ['ann@north.example', 'wrong', 403, 'Invalid username or password'],
    ['nobody@north.example', 'Secret99', 403, 'Account does not exist'],
    ['locked@north.example', 'Secret99', 403, 'Account is locked'],
    ['expired@north.example', 'Secret99', 403, 'Account has expired'],
    ['elsewhere@north.example', 'Secret99', 403, 'Unknown network'],
  ])('%s with %s is refused', async (email, password, status, data) => {
    // The exact text matters as well as the status, because the app looks for phrases in it.
    expect(await ask('POST', '/token', {email, password})).toEqual({status, data});
  });

  test('everybody works in the hospital that the e-mail address names', () => {
    const {accounts, entities} = freshData();
    for (const {email, entity_id} of accounts.filter(({email}) => !email.includes('larkspur'))) {
      expect(email).toContain(`@${entities.find((entity) => entity.entity_id === entity_id)?.domain}`);
    }
  });

  test('five wrong passwords lock the account until a new password is asked for', async () => {
    const email = 'bob@north.example';
    // The attempts run one after another, so five failures are complete before the next line. That
    // line signs in with the right password, which shows that the lock holds even then.
    for (let i = 0; i < 5; i++) await ask('POST', '/token', {email, password: 'wrong'});
    await expect(server.signIn(email)).rejects.toThrow('Account is locked');
    // Merely asking for a new password lifts the lock. The old password works again afterwards, as
    // the next line shows.
    await ask('GET', '/user/password/token', {email});
    await expect(server.signIn(email)).resolves.toMatchObject({id: 8});
  });

  test('a one-time code signs in once, and only its own user', async () => {
    const email = 'ann@north.example';
    const {nonce} = (await ask('POST', '/token', {email, password: 'Secret99'})).data;
    const refused = {status: 401, data: 'Not a valid nonce'};
    // The wrong user tries first. As the owner still succeeds on the next line, a failed attempt
    // doesn't use up the code; the third request shows that a successful one does.
    expect(await ask('POST', '/nonce', {email: 'bob@north.example', nonce})).toEqual(refused);
    expect((await ask('POST', '/nonce', {email, nonce})).data).toMatchObject({user_id: 7});
    expect(await ask('POST', '/nonce', {email, nonce})).toEqual(refused);
  });

  test("a hospital's own page hands out a code that is exchanged once", async () => {
    const {data: check} = await ask('GET', '/entity/auth/', {email: 'sam@sso.example'});
    expect(check.auth_type).toBe('saml');
    // `redirect_uri` stands last and empty so that each call can append its own address. The parts
    // are joined with "&", so `saml_url` has to bring its own "?".
    const page = `${check.saml_url}&client_id=${check.saml_client_id}&redirect_uri=`;
    // The body goes out as a form, as a browser would send it. Redirects aren't followed, since
    // the code is in the Location header of the redirect itself.
    const signOn = (address: string, password: string) =>
      fetch(address, {
        method: 'POST',
        body: new URLSearchParams({email: 'sam@sso.example', password}),
        redirect: 'manual',
      });
    // The password is right here, so the refusal is due to the foreign return address alone. The
    // next line turns this round: right address, wrong password, and no redirect.
    expect((await signOn(`${page}http://elsewhere.example/`, 'Secret99')).status).toBe(400);
    expect((await signOn(page + check.saml_redirect_url, 'wrong')).headers.get('location')).toBeNull();
    const address = (await signOn(page + check.saml_redirect_url, 'Secret99')).headers.get('location')!;
    expect(address.startsWith(check.saml_redirect_url)).toBe(true);

    // The code is whatever follows "code=" in the address. It takes the place of a password, which
    // is sent as null, and the second exchange of the same code must fail.
    const exchange = {cog_token: address.split('code=')[1], entity_id: check.entity_id, password: null};
    expect((await ask('POST', '/token', exchange)).data).toMatchObject({email: 'sam@sso.example'});
    expect((await ask('POST', '/token', exchange)).status).toBe(403);
  });
});

describe('tokens', () => {
  // The server gives this same answer for a token that has run out, was ended or can't be read.
  // Only a request without a token gets another text.
  const expired = {status: 401, data: 'token is expired'};

  test('last for their time, and count only with the right signature', () => {
    const data = freshData();
    const token = issueToken(data, data.accounts[0]!, 60);
    const claims = readToken(token, data.tokenKey);
    expect(claims).toMatchObject({user_id: 7, feature_access: expect.arrayContaining(['Handoff'])});
    // The token lasts 60 seconds. Checking at 58 leaves two seconds for the time that passes
    // between issuing and checking; 61 is just past the end.
    expect(stillCounts(data, claims, Date.now() + 58_000)).toBe(true);
    expect(stillCounts(data, claims, Date.now() + 61_000)).toBe(false);

    // Keeps the head and signature of a real token but swaps the claims in the middle, changing
    // user 7 to 8. The signature no longer fits, so reading gives null.
    const [head, , signed] = token.split('.');
    const forged = Buffer.from(JSON.stringify({...claims, user_id: 8})).toString('base64url');
    expect(readToken(`${head}.${forged}.${signed}`, data.tokenKey)).toBeNull();
  });

  test('expire by the server’s clock, which also dates what is kept', async () => {
    // The clock has to be set before signing in, because the life of the token is counted from it.
    await server.control('/clock', {time: '2026-03-05T16:00:00Z'});
    const ann = await server.signIn('ann@north.example');
    await ann.send('POST', '/patient/scenario', newCode);
    expect(await server.control('/events')).toMatchObject([{created_on: '2026-03-05T16:00:00Z'}]);
    // Exactly one hour later. The test needs tokens that last no longer than that; the default of
    // `createServer` is 3600 seconds.
    await server.control('/clock', {time: '2026-03-05T17:00:00Z'});
    expect(await ann.send('GET', '/token/valid')).toEqual(expired);
  });

  test('a user whose tokens were made to expire is asked to sign in again, others are not', async () => {
    // Both sign in before the tokens are expired, so the second account shows that only the named
    // user is affected.
    const [ann, bob] = [await server.signIn('ann@north.example'), await server.signIn('bob@north.example')];
    await server.control('/expire', {user_id: ann.id});
    expect(await ann.send('GET', '/token/valid')).toEqual(expired);
    expect((await bob.send('GET', '/token/valid')).status).toBe(200);
  });

  test('signing out ends the session with its refreshed tokens, and no other', async () => {
    const [phone, tablet] = [
      await server.signIn('ann@north.example'),
      await server.signIn('ann@north.example'),
    ];
    // Refreshed before signing out, and the sign-out is sent with the older token. The refreshed
    // one must end with it, as both belong to one session, while the tablet's separate session for
    // the same account goes on.
    const refreshed = (await phone.send('POST', '/refresh')).data.Token;
    await phone.send('POST', '/logout');
    expect(await ask('GET', '/user', {}, refreshed)).toEqual(expired);
    expect((await tablet.send('GET', '/user')).status).toBe(200);
  });
});

/**
 * The smallest body that creates an event here. Kind 3 is a code, in the numbering of the reports.
 * Tests further up can use this constant because their bodies run only after the whole file has
 * loaded.
 */
const newCode = {
  care_scenario_id: 3,
  initials: 'A B',
  room: '4',
  facility: '',
  patient: null,
  scenario: {typeId: 3},
};

describe('events', () => {
  test('belong to their owner until somebody takes them over', async () => {
    const [ann, bob] = [await server.signIn('ann@north.example'), await server.signIn('bob@north.example')];
    const dan = await server.signIn('dan@south.example');
    // Serves as request fields and, spread into larger objects, as part of the expected answers.
    const event = {patient_scenario_id: 1001};
    expect((await ann.send('POST', '/patient/scenario', newCode)).data).toMatchObject(event);

    const update = {...event, answers: {'103': {answer: 'start'}}};
    expect((await ann.send('PUT', '/patient/scenario/value', update)).status).toBe(200);
    const refused = {status: 400, data: 'not the owner'};
    // This user works in the same hospital and may read the event, but only the owner may write.
    // The read below still finds the first answers, so the refused write with empty answers left
    // no trace.
    expect(await bob.send('PUT', '/patient/scenario/value', {...event, answers: {}})).toEqual(refused);
    // An account of another hospital may not even read the event.
    expect((await dan.send('GET', '/patient/scenario/value/extended', event)).status).toBe(403);
    expect((await bob.send('GET', '/patient/scenario/value/extended', event)).data).toMatchObject({
      owner_id: 7,
      user_has_access: false,
      scenario: update,
    });

    // The answer names the previous owner, not the new one. From then on the roles are reversed:
    // the update that worked before is refused to its first owner, and the owner's id is 8.
    const taken = await bob.send('POST', '/patient/scenario/take', event);
    expect(taken.data).toMatchObject({user_id: 7, user_name: 'Ann Lee RN'});
    expect(await ann.send('PUT', '/patient/scenario/value', update)).toEqual(refused);
    expect((await ann.send('GET', '/patient/scenario/owner', event)).data).toEqual({...event, owner_id: 8});
  });

  test('are not stored with a row that the hospital could not read', async () => {
    const ann = await server.signIn('ann@north.example');
    await ann.send('POST', '/patient/scenario', newCode);
    // `fields` is spread after the default time, so a row can replace it. A time of undefined
    // disappears in JSON, which is how a row without a time is sent.
    const put = async (fields: object) => {
      const document = [{time: '2026-03-05T16:00:00Z', ...fields}];
      return (await ann.send('PUT', '/patient/scenario/value', {patient_scenario_id: 1001, document})).status;
    };
    // The wrong rows are close relatives of the right ones, with one flaw each: a missing step, an
    // id as text, a time with an offset instead of "Z", no time, a step in place of the user, and
    // a time zone after the written date. Keeping the flaws single shows which rule refused the
    // row.
    const [right, wrong] = [
      [
        {question_id: 200, step: 2},
        {question_id: 99, step: 1, time: '2026-03-05T16:00:00.123Z'},
        {question_id: 806},
        {outcome_id: 13, user_id: 7},
        {question_id: 1013, step: 10, userdata: 'March 5th 2026, 10:00 AM '},
      ],
      [
        {question_id: 200},
        {question_id: '200', step: 2},
        {question_id: 200, step: 2, time: '2026-03-05T10:00:00-06:00'},
        {question_id: 806, time: undefined},
        {outcome_id: 13, step: 5},
        {question_id: 1013, step: 10, userdata: 'March 5th 2026, 10:00 AM CST'},
      ],
    ];
    // `Promise.all` keeps the order of the rows, so the position of a differing status in the
    // failure message points to the row. Each request sends its own complete document and doesn't
    // depend on the others.
    expect(await Promise.all(right.map(put))).toEqual(right.map(() => 200));
    expect(await Promise.all(wrong.map(put))).toEqual(wrong.map(() => 400));
  });

  test('stay hidden from whoever has only named an address of the hospital, until it is confirmed', async () => {
    const ann = await server.signIn('ann@north.example');
    await ann.send('POST', '/patient/scenario', newCode);
    const email = 'anybody@north.example';
    // `signIn` takes only an e-mail address, so the new account must be registered with the
    // password shared by the test accounts.
    await ask('POST', '/reg/user', {email, password: PASSWORD});
    const newcomer = await server.signIn(email);
    // Looks at the hospital in three ways: one event, the list of events, and the list of
    // colleagues. It is called twice with the same session, so confirming the address must take
    // effect without signing in again.
    const seen = async () => [
      (await newcomer.send('GET', '/patient/scenario/value/extended', {patient_scenario_id: 1001})).status,
      (await newcomer.send('POST', '/admin/scenario/entity/query')).data.length,
      (await newcomer.send('GET', '/entity/users')).data.length > 0,
    ];
    expect(await seen()).toEqual([403, 0, false]);
    // The token is read from the first mail since the reset, the way the newcomer would find it.
    const [{content}] = await server.control('/mails');
    await ask('POST', '/user/confirm', {email, token: content.token});
    expect(await seen()).toEqual([200, 1, true]);
  });

  test('are listed for their team, or for the whole hospital, by status', async () => {
    const [ann, bob] = [await server.signIn('ann@north.example'), await server.signIn('bob@north.example')];
    // Created one at a time, so the ids are sure to be 1001, 1002 and 1003. The second is then
    // shared with the other user and the third completed, which leaves the first active and
    // unshared.
    for (let i = 0; i < 3; i++) await ann.send('POST', '/patient/scenario', newCode);
    await ann.send('POST', '/patient/scenario/user/email', {
      patient_scenario_id: 1002,
      email: 'bob@north.example',
    });
    await ann.send('PUT', '/patient/scenario/status', {patient_scenario_id: 1003, status: 'complete'});

    const listed = async (query: object) =>
      (await bob.send('POST', '/patient/scenario/query', query)).data.new_scenarios.map(
        (row: {patient_scenario_id: number}) => row.patient_scenario_id,
      );
    // Without `with_entity` only the shared event is listed. With it, 1001 joins in the next
    // check, and the completed 1003 can be found although this user isn't in its team.
    expect(await listed({statuses: ['active']})).toEqual([1002]);
    expect(await listed({statuses: ['active'], with_entity: true, sort_by_date: true})).toEqual([1002, 1001]);
    expect(await listed({statuses: ['complete'], with_entity: true})).toEqual([1003]);
  });

  test('tell their team by push message, but not the sender', async () => {
    const ann = await server.signIn('ann@north.example');
    await ann.send('POST', '/patient/scenario', newCode);
    const event = {patient_scenario_id: 1001};
    // Must come before the notification, because the push goes to those who are members at the
    // time it is sent.
    await ann.send('POST', '/patient/scenario/user/email', {...event, email: 'bob@north.example'});
    await ann.send('POST', '/notification/all', {
      ...event,
      title: 'Done',
      body: 'All done',
      type: 'EVENT_ARCHIVE',
    });
    // The event's id arrives as text, since `sendPush` converts it. Comparing the full list also
    // shows that being added to the team left no push of its own.
    expect(await server.control('/pushes', {user_id: 8})).toEqual([
      {title: 'Done', body: 'All done', data: {type: 'EVENT_ARCHIVE', patient_scenario_id: '1001'}},
    ]);
    expect(await server.control('/pushes', {user_id: 7})).toEqual([]);
  });
});

test('the record of a patient keeps its times until everything begins anew', async () => {
  // Signs in on every call, because moving the clock by years would make an earlier token run out.
  const weighedAt = async () => {
    const ann = await server.signIn('ann@north.example');
    return (await ann.send('GET', '/external/patient', {patient_id: '70001'})).data.vitals[0].read_at;
  };
  const first = await weighedAt();
  await server.control('/clock', {time: '2030-03-05T16:00:00Z'});
  expect(await weighedAt()).toBe(first);
  await server.control('/reset');
  // The clock is set after the reset, and the record still follows it: the weight was read 20
  // hours before 16:00 on March 5th, at 20:00 the day before. So its times aren't fixed at the
  // moment of the reset.
  await server.control('/clock', {time: '2030-03-05T16:00:00Z'});
  expect(await weighedAt()).toBe('2030-03-04T20:00:00Z');
});

describe('the live socket', () => {
  interface Phone {
    say(message: object): void;
    /** Waits for the next message of this type. */
    hear(type: string): Promise<Record<string, unknown>>;
    closed: Promise<unknown>;
  }

  // Returns as soon as the token is sent, not when it is accepted. Callers that expect success
  // wait for AUTH_OK before they go on.
  async function connect(token: string): Promise<Phone> {
    const socket = new WebSocket(server.socketUrl);
    const heard: Record<string, unknown>[] = [];
    // Does nothing until `hear` waits with an empty queue and puts its own resolver here. Messages
    // that arrive earlier simply stay in `heard`.
    let wake = () => {};
    socket.on('message', (text) => {
      heard.push(JSON.parse(String(text)));
      wake();
    });
    // Listens for the close before waiting for the open, so that an early close isn't missed. The
    // promise resolves to the close code.
    const closed = new Promise((resolve) => socket.on('close', resolve));
    await new Promise((resolve) => socket.on('open', resolve));
    socket.send(JSON.stringify({token}));
    return {
      say: (message) => socket.send(JSON.stringify(message)),
      hear: async (type) => {
        // Takes messages in order of arrival and throws away those of other types, so calls must
        // follow the order in which messages come. Waiting for EVENT_USERS_CHANGE, for example,
        // discards an AUTH_OK still in the queue. Only one call may wait at a time on a phone, as
        // a second would replace `wake`. A message that never comes ends in Jest's timeout.
        for (;;) {
          const message = heard.shift();
          if (message?.type === type) return message;
          if (!message) await new Promise<void>((resolve) => (wake = resolve));
        }
      },
      closed,
    };
  }

  test('carries updates to followers, handoff messages to the one they name, and no false names', async () => {
    const [ann, bob] = [await server.signIn('ann@north.example'), await server.signIn('bob@north.example')];
    await ann.send('POST', '/patient/scenario', newCode);
    const event = {patient_scenario_id: 1001};
    const [owner, follower] = [await connect(ann.token), await connect(bob.token)];
    await Promise.all([owner.hear('AUTH_OK'), follower.hear('AUTH_OK')]);
    owner.say({type: 'SUBSCRIBE', ...event});
    // Waiting here fixes the order of the two subscriptions. The owner then gets [7] for itself
    // and [7, 8] once the follower has joined.
    expect(await owner.hear('EVENT_USERS_CHANGE')).toMatchObject({id_list: [7]});
    follower.say({type: 'SUBSCRIBE', ...event});
    expect(await owner.hear('EVENT_USERS_CHANGE')).toMatchObject({id_list: [7, 8]});

    owner.say({type: 'EVENT_UPDATE', ...event, from: 7, data: '{}'});
    expect(await follower.hear('EVENT_UPDATE')).toEqual({
      type: 'EVENT_UPDATE',
      ...event,
      from: 7,
      data: '{}',
    });
    // User 8 claims to be user 7. This message must reach nobody, while the honest request after
    // it goes to the one it names.
    follower.say({type: 'ACCEPT_HANDOFF', ...event, from: 7, to: 7});
    follower.say({type: 'REQUEST_HANDOFF', ...event, from: 8, to: 7});
    expect(await owner.hear('REQUEST_HANDOFF')).toMatchObject({from: 8});
    // `hear` would have dropped a forged message silently, so the log of receivers is checked:
    // none for the first handoff message, user 7 for the second.
    const log: {to: number[]; message: {type: string}}[] = await server.control('/sockets');
    expect(log.filter(({message}) => /HANDOFF/.test(message.type)).map(({to}) => to)).toEqual([[], [7]]);

    await server.control('/socket/drop');
    await Promise.all([owner.closed, follower.closed]);
  });

  test('tells nothing more to a consultant who was taken off the event', async () => {
    // The consultant belongs to another hospital, so access to this event comes from the
    // membership alone.
    const [ann, dan] = [await server.signIn('ann@north.example'), await server.signIn('dan@south.example')];
    await ann.send('POST', '/patient/scenario', newCode);
    const event = {patient_scenario_id: 1001};
    const membership = {...event, email: 'dan@south.example'};
    await ann.send('POST', '/patient/scenario/user/email', membership);
    const [owner, consultant] = [await connect(ann.token), await connect(dan.token)];
    await Promise.all([owner.hear('AUTH_OK'), consultant.hear('AUTH_OK')]);
    consultant.say({type: 'SUBSCRIBE', ...event});
    // Makes sure that the subscription exists before the membership is removed. Otherwise the test
    // could pass without a follower to cut off.
    await consultant.hear('EVENT_USERS_CHANGE');
    await ann.send('POST', '/patient/scenario/user/remove', membership);
    owner.say({type: 'EVENT_UPDATE', ...event, data: '{}'});
    // Subscribing again gives the owner an answer to wait for. It was sent after the update on the
    // same socket, so once it arrives the update has been dealt with and the log can be read.
    owner.say({type: 'SUBSCRIBE', ...event});
    expect(await owner.hear('EVENT_USERS_CHANGE')).toMatchObject({id_list: [7]});
    const log: {to: number[]; message: {type: string}}[] = await server.control('/sockets');
    expect(log.find(({message}) => message.type === 'EVENT_UPDATE')!.to).toEqual([]);
  });

  test('closes for a token that does not count', async () => {
    const phone = await connect('no.such.token');
    // `connect` itself succeeds, because the token is sent only after the socket is open. The
    // refusal shows as close code 4401, from the range left to applications.
    expect(await phone.closed).toBe(4401);
  });
});

describe('faults', () => {
  test('answer in place of the server, as often as asked, and with cross-origin headers', async () => {
    await server.control('/faults', {method: 'GET', path: '/ping', times: 2, status: 500, body: 'broken'});
    // The requests run one after another: the first two use up the fault, and the third reaches
    // the real route. The first calls `fetch` directly because its headers are needed below.
    const answers = [await fetch(`${server.url}/ping`), await ask('GET', '/ping'), await ask('GET', '/ping')];
    expect(answers.map(({status}) => status)).toEqual([500, 500, 200]);
    expect((answers[0] as Response).headers.get('access-control-allow-origin')).toBe('*');
  });

  test('hold an answer back, which then tells how things were when it was asked for', async () => {
    const [ann, bob] = [await server.signIn('ann@north.example'), await server.signIn('bob@north.example')];
    await ann.send('POST', '/patient/scenario', newCode);
    const event = {patient_scenario_id: 1001};
    await server.control('/faults', {path: '/patient/scenario/value/extended', hold: true});
    let answered = false;
    // Deliberately not awaited, since the answer is held back. The flag records when it does
    // arrive, and `finally` passes the result on unchanged.
    const late = ann.send('GET', '/patient/scenario/value/extended', event).finally(() => (answered = true));
    // Asks for the log until the held request appears in it. Without this wait the takeover could
    // reach the server first, and the late answer would rightly name owner 8.
    while ((await server.control('/requests')).at(-1).path !== '/patient/scenario/value/extended');
    await bob.send('POST', '/patient/scenario/take', event);
    expect(answered).toBe(false);
    await server.control('/faults/release');
    // Still the first owner, although the takeover was completed before the release: the answer
    // was worked out first and only its delivery was delayed.
    expect((await late).data).toMatchObject({owner_id: 7});
  });

  // With `true` the connection drops before the request is carried out, so no event exists. With
  // "answer" the event is made and only the reply is lost. The phone sees the same failure in both
  // cases.
  test.each([
    [true, 0],
    ['answer', 1],
  ])('drop the connection (%s) with %i events made', async (drop, made) => {
    const ann = await server.signIn('ann@north.example');
    await server.control('/faults', {method: 'POST', path: 'patient/scenario', drop});
    // "fetch failed" is the message that Node's `fetch` gives for a broken connection, as opposed
    // to an answer with an error status.
    await expect(ann.send('POST', '/patient/scenario', newCode)).rejects.toThrow('fetch failed');
    expect(await server.control('/events')).toHaveLength(made);
    // The request is logged with its user and body in both cases, even when no event came of it.
    expect((await server.control('/requests')).at(-1)).toMatchObject({user_id: 7, body: {room: '4'}});
  });
});
