/** @jest-environment node */
import {hurry} from '@/shell/nodePhone';

import WebSocket from 'ws';

import type {Scenario} from '@/scenariomodel/types';

import {PASSWORD} from '../../../server/accounts';
import {startTestServer, until, type TestServer} from '../../../server/testing';

// The factory loads Node's crypto itself, because Jest moves this call above the imports. Like
// getRandomValues, randomFillSync fills the array it gets and returns it.
jest.mock('expo-crypto', () => ({getRandomValues: jest.requireActual('node:crypto').randomFillSync}));
hurry();

const CODE = 3;
const ANN = {id: 7, email: 'ann@north.example'};
const BOB = {id: 8, email: 'bob@north.example'};
const CAT = {id: 9, email: 'cat@north.example'};
const DAN = {id: 10, email: 'dan@south.example'};

/** A connection that can lead nowhere and still look open, as after a loss of the network. */
class PhoneSocket extends WebSocket {
  /**
   * The latest connection of each user. The phones share this map although their modules are
   * separate, as they all take the class from globalThis.
   */
  static byUser = new Map<number, PhoneSocket>();
  dead = false;

  /**
   * A message with a token tells whose connection this is: the user's id stands in the middle part
   * of the token. Once dead, the socket swallows messages without an error, so the sender notices
   * nothing.
   */
  override send(text: string) {
    const {token} = JSON.parse(text);
    if (token) {
      const {user_id} = JSON.parse(Buffer.from(token.split('.')[1], 'base64url').toString());
      PhoneSocket.byUser.set(user_id, this);
    }
    if (!this.dead) super.send(text);
  }
  /**
   * A dead socket passes on no event, not even its own closing, so closeHandler doesn't run and
   * the app goes on believing in the connection.
   */
  override emit(event: string, ...given: any[]) {
    return this.dead || super.emit(event, ...given);
  }
}

type Phone = Awaited<ReturnType<typeof startPhone>>;

/**
 * The tests run in order on one event and these three phones. Each starts from the owner, the
 * followers and the comments that the one before it left, so none can run alone or change places.
 */
let server: TestServer;
let ann: Phone;
let bob: Phone;
let cat: Phone;

/** An app of its own, signed in: nothing is shared with the other phones. */
async function startPhone(user: typeof ANN) {
  let parts!: {
    testing: typeof import('@/shell/testing');
    queue: typeof import('@/core/queue');
    users: typeof import('@/core/requests/users');
    dialogs: typeof import('@/platform/dialogs');
    background: typeof import('@/shell/background');
  };
  // Each phone gets its own module registry. State kept in modules, such as `accepted` in
  // connection.ts or the unread news, would otherwise be common to all phones.
  jest.isolateModules(() => {
    parts = {
      testing: jest.requireActual('@/shell/testing'),
      queue: jest.requireActual('@/core/queue'),
      users: jest.requireActual('@/core/requests/users'),
      dialogs: jest.requireActual('@/platform/dialogs'),
      background: jest.requireActual('@/shell/background'),
    };
  });
  const app = parts.testing.createAppStore();
  const {RequestQueue} = parts.queue;
  RequestQueue.createQueue(server.url);
  // The signed-in flag comes last, when the login has been answered and the id, the e-mail and the
  // features are in place. The function is also returned, so that somebody else can sign in on the
  // same phone.
  async function signIn({id, email}: typeof ANN) {
    await parts.users.UserApi.login(email, PASSWORD, undefined, '1.0', 'ios').promise;
    app.operations.setUserId(id);
    app.operations.setCurrentUser(email);
    app.operations.setFeatureAdminData(['RealTimeDocument', 'Handoff']);
    app.operations.setUserLoggedIn(true);
  }
  await signIn(user);
  return {
    ...app,
    signIn,
    // Titles of the dialogs that are still open. They pile up over the tests until forgetDialogs
    // closes them.
    told: () => parts.dialogs.openDialogs().map(({title}) => title),
    comment: () => commentsOn(app.getState().scenario).at(-1)?.text,
    forgetDialogs: () => parts.dialogs.openDialogs().forEach((dialog) => parts.dialogs.closeDialog(dialog)),
    /** As the router tells the app. */
    appState: parts.background.handleAppStateChange,
    // The flag goes first: closeHandler sends the open event's entries only while a user is signed
    // in, and the server is about to close.
    stop() {
      app.operations.setUserLoggedIn(false);
      app.operations.closeSocket();
      RequestQueue.stop();
    },
  };
}

/** How often phones have asked for the owner of an event, and were answered. */
async function ownerQuestions(): Promise<number> {
  const requests: {path: string; status?: number}[] = await server.control('/requests');
  return requests.filter(({path, status}) => path === '/patient/scenario/owner' && status).length;
}

/** Whose the open event is. */
const serverKnows = ({id}: typeof ANN) =>
  until('the server has heard of the owner', async () => {
    // Ann's phone supplies the event's id whoever is asked about, so she must have the event open.
    const {serverId} = ann.getState().scenario;
    const events: any[] = await server.control('/events');
    return events.find((event) => event.patient_scenario_id === serverId).owner_id === id;
  });

const commentsOn = ({answers}: Pick<Scenario, 'answers'>) => answers.EVENT_COMMENTS ?? [];

/**
 * Hands over the phone's whole list with one comment added. It doesn't wait for anything; only
 * `sees` on another phone shows that the comment has arrived.
 */
const document = (phone: Phone, text: string) =>
  phone.operations.updateNotes('EVENT_COMMENTS', [...commentsOn(phone.getState().scenario), {text}]);
/**
 * Looks at the last comment only. A test therefore waits for one text before it documents the
 * next, which would hide it.
 */
const sees = (phone: Phone, text: string) => until(`"${text}" is seen`, () => phone.comment() === text);
const open = (phone: Phone) => phone.getState().socket.open;

/** A phone may be back before anybody looks: only its new connection tells that it was away. */
async function loseConnection(...users: (typeof ANN)[]): Promise<void> {
  const connectionsOf = () => users.map(({id}) => PhoneSocket.byUser.get(id));
  // Taken before the drop, to be compared by identity. A new socket enters the map when it sends
  // its token, so "back" doesn't yet mean that the phone follows the event again.
  const lost = connectionsOf();
  await Promise.all(users.map(({id}) => server.control('/socket/drop', {user_id: id})));
  await until('all are back', () => connectionsOf().every((now, place) => now !== lost[place]));
}

beforeAll(async () => {
  server = await startTestServer();
  // config.ts reads the environment once, when it is loaded. Both addresses and the socket class
  // must be in place before startPhone loads a phone's modules.
  process.env.EXPO_PUBLIC_API = server.url;
  process.env.EXPO_PUBLIC_SOCKET = server.socketUrl;
  globalThis.WebSocket = PhoneSocket as never;
  await server.control('/account', {email: CAT.email, eula: true});
  // The phones can start side by side, because startPhone loads its modules before its first
  // await, so no two registries are open at once.
  [ann, bob, cat] = (await Promise.all([ANN, BOB, CAT].map(startPhone))) as [Phone, Phone, Phone];
});

afterAll(async () => {
  // A phone is undefined if the start failed; the server must be closed even then.
  [ann, bob, cat].forEach((phone) => phone?.stop());
  await server.close();
});

test('followers see what the owner of a code documents', async () => {
  ann.operations.create({typeId: CODE, initials: 'A B', room: '12', ownerId: ANN.id});
  // The id comes from the server after the upload, and the other phones can open the event only by
  // it.
  await until('the server knows the event', () => ann.getState().scenario.serverId);
  const {serverId} = ann.getState().scenario;

  await ann.operations.addUserToScenario(CODE, BOB.id, BOB.email, 'Bob', 'Ray');
  await ann.operations.addUserToScenario(CODE, CAT.id, CAT.email, 'Cat', 'Moe');
  await Promise.all([bob, cat].map((phone) => phone.operations.getScenario(serverId)));
  await until('all three are connected', () => ann.getState().socket.socketUsers.length === 3);

  document(ann, 'epinephrine given');
  await Promise.all([sees(bob, 'epinephrine given'), sees(cat, 'epinephrine given')]);
});

test('after a lost connection followers see the next update', async () => {
  await loseConnection(ANN, BOB, CAT);
  // closeHandler took Ann herself off her own list, so three users can't be left over from before
  // the loss.
  await until('all follow again', () => ann.getState().socket.socketUsers.length === 3);
  document(ann, 'shock delivered');
  await Promise.all([sees(bob, 'shock delivered'), sees(cat, 'shock delivered')]);
});

test('the event passes to whom the owner accepts, and the others go on with the new owner', async () => {
  bob.operations.requestHandoff();
  cat.operations.requestHandoff();
  await until('both ask', () => ann.getState().socket.handoffRequesters.length === 2);

  ann.operations.acceptHandoff(BOB.id);
  await until('Ann watches', () => ann.getState().scenario.ownerId === BOB.id);
  await until('Cat is told', () => !cat.getState().socket.handoffInitiated);
  expect(bob.getState()).toMatchObject({scenario: {ownerId: BOB.id}, socket: {socketType: 0}});
  expect(ann.getState().socket).toMatchObject({socketType: 1, isPriorOwner: true, handoffRequesters: []});
  // Ann gave the event away herself and is told nothing. Cat's request ends with a dialog too,
  // though nobody refused it.
  expect([ann, bob, cat].map((phone) => phone.told())).toEqual([
    [],
    ['Handoff Accepted'],
    ['Handoff Cancelled'],
  ]);

  document(bob, 'pulse is back');
  await Promise.all([sees(ann, 'pulse is back'), sees(cat, 'pulse is back')]);
  expect(cat.getState().scenario.ownerId).toBe(BOB.id);
});

test('who no longer owns the event changes nothing on any phone', async () => {
  const {serverId} = bob.getState().scenario;
  // Both the sender and the owner in the data are Ann, who did own this event until the test
  // before.
  const forged = {answers: {EVENT_COMMENTS: [{text: 'forged'}]}, custom: {}, ownerId: ANN.id, serverId};
  const message = {
    type: 'EVENT_UPDATE',
    from: ANN.id,
    patient_scenario_id: serverId,
    data: JSON.stringify(forged),
  };
  // Counted before the message goes out, so that only the questions it causes are waited for.
  const askedBefore = await ownerQuestions();
  await server.control('/socket/send', {message});
  await until('the others have asked the server', async () => (await ownerQuestions()) >= askedBefore + 2);
  // That nothing changes can't be waited for, so the phones get a moment to act on the server's
  // answers.
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect([ann, bob, cat].map((phone) => phone.comment())).toEqual(Array(3).fill('pulse is back'));
  expect([ann, bob, cat].map((phone) => phone.getState().scenario.ownerId)).toEqual(Array(3).fill(BOB.id));
  // This dialog is still open from the handoff; no second one has joined it.
  expect(bob.told()).toEqual(['Handoff Accepted']);
});

describe('from here on Bob runs the code', () => {
  beforeEach(() => {
    [ann, bob, cat].forEach((phone) => phone.forgetDialogs());
  });
  // Waits on Bob's phone, so it serves only while Bob is the owner. Where Ann or Cat owns the
  // event, the tests write the request out.
  const asks = (phone: Phone, user: typeof ANN) => {
    phone.operations.requestHandoff();
    return until('the owner is asked', () => bob.getState().socket.handoffRequesters.includes(user.id));
  };
  const nobodyAsks = () =>
    until('nobody asks any more', () => !bob.getState().socket.handoffRequesters.length);
  const waits = (phone: Phone) => phone.getState().socket.handoffInitiated;

  /** The server has no newer copy for a while: followers depend on what the owner's phone sends them. */
  const uploadsFail = () =>
    server.control('/faults', {method: 'PUT', path: '/patient/scenario/value', drop: true, times: 1000});

  test('a request that is refused', async () => {
    await asks(cat, CAT);
    bob.operations.rejectHandoff(CAT.id);
    await until('Cat is told', () => !waits(cat));
    expect(cat.told()).toEqual(['Handoff Rejected']);
    // No wait is needed, as rejectHandoff takes the requester off the list before it sends the
    // refusal.
    expect(bob.getState().socket.handoffRequesters).toEqual([]);
  });

  test('who has asked, but was not accepted, takes nothing', async () => {
    await asks(cat, CAT);
    const askedBefore = await ownerQuestions();
    const message = {type: 'HANDOFF_COMPLETE', from: CAT.id, to: BOB.id};
    const {serverId: patient_scenario_id} = bob.getState().scenario;
    // Goes to Bob alone. Cat is among his requesters, but he has accepted nobody, so her word that
    // the handoff is complete must not move the event.
    await server.control('/socket/send', {user_id: BOB.id, message: {...message, patient_scenario_id}});
    await until('Bob has asked the server', async () => (await ownerQuestions()) > askedBefore);
    expect(bob.getState()).toMatchObject({scenario: {ownerId: BOB.id}, socket: {socketType: 0}});
    // Ends the request, so that the next test begins with none.
    bob.operations.rejectHandoff(CAT.id);
    await until('Cat is told', () => !waits(cat));
  });

  test('a request ends when the phone is locked, and when another event is opened', async () => {
    await asks(cat, CAT);
    cat.appState('background');
    await nobodyAsks();
    expect(waits(cat)).toBe(false);
    cat.appState('active');

    await asks(cat, CAT);
    // Opening the event that is open already is enough to end the request. It isn't awaited,
    // because what counts is that Bob's list empties.
    void cat.operations.getScenario(cat.getState().scenario.serverId);
    await nobodyAsks();
    // Cat's own phone ended both requests, so there is nothing to tell her.
    expect(cat.told()).toEqual([]);
  });

  test('a follower who was away for a second, or opens the code late, sees what the owner sees', async () => {
    await uploadsFail();
    // Not loseConnection, which would wait until Cat is back: the entry is to be made while she
    // may still be away.
    await server.control('/socket/drop', {user_id: CAT.id});
    document(bob, 'atropine given');
    await sees(ann, 'atropine given');
    await sees(cat, 'atropine given');

    ann.operations.socketUnsubscribe();
    document(bob, 'second line placed');
    // Once Cat has it, the update has gone out without Ann. With uploads failing, what Ann sees
    // after opening the event can't come from the server's copy.
    await sees(cat, 'second line placed');
    await ann.operations.getScenario(ann.getState().scenario.serverId);
    await sees(ann, 'second line placed');
    await server.control('/faults/clear');
  });

  test('a connection that looks open, but leads nowhere after a loss of the network, is replaced', async () => {
    await uploadsFail();
    PhoneSocket.byUser.get(CAT.id)!.dead = true;
    document(bob, 'intubated');
    await sees(ann, 'intubated');
    // Ann's copy shows that the update was sent, so Cat's silent socket is what kept it from her.
    expect(cat.comment()).not.toBe('intubated');
    // Stands for the loss and return of the network. The socket that replaces the old one starts
    // with `dead` false.
    cat.operations.setConnected(false);
    cat.operations.setConnected(true);
    await sees(cat, 'intubated');
    await server.control('/faults/clear');
  });

  test('what the owner enters while the acceptance is on its way is not lost', async () => {
    await asks(ann, ANN);
    // The event as acceptHandoff would send it, without the steps, but taken before the entry
    // below. Bob's phone never accepts here; the server delivers this older copy in his name.
    const {steps: _steps, ...accepted} = bob.getState().scenario;
    const {serverId} = accepted;
    const device = async () =>
      (await server.control('/events')).find((event: any) => event.patient_scenario_id === serverId).scenario
        .answers[201]?.answer;
    bob.operations.answer({id: 201, type: 'selectDevice'}, {answer: 1});
    // From here on the server knows more than the acceptance does: answer 201 is 1 there and
    // missing in the copy that Ann is about to get.
    await until('the server has the entry', async () => (await device()) === 1);

    const message = {type: 'ACCEPT_HANDOFF', from: BOB.id, to: ANN.id, patient_scenario_id: serverId};
    await server.control('/socket/send', {
      user_id: ANN.id,
      message: {...message, data: JSON.stringify(accepted)},
    });
    await until('Ann runs the code', () => ann.getState().scenario.ownerId === ANN.id);
    // Ann's first entry rests on the older copy. Neither it nor its upload may wipe out answer
    // 201, which the waits below check on her phone and on the server.
    document(ann, 'taken over');
    await sees(bob, 'taken over');
    await until('Ann has the entry', () => ann.getState().scenario.answers[201]?.answer === 1);
    await until('the server still has it', async () => (await device()) === 1);

    // Gives the code back to Bob, from whom the next test starts.
    bob.operations.requestHandoff();
    await until('Ann is asked', () => ann.getState().socket.handoffRequesters.includes(BOB.id));
    ann.operations.acceptHandoff(BOB.id);
    await until('Ann watches', () => ann.getState().scenario.ownerId === BOB.id);
    await until('Cat knows', () => cat.getState().scenario.ownerId === BOB.id);
    [ann, bob, cat].forEach((phone) => phone.forgetDialogs());
  });

  test('a new owner of whom the server hears late keeps the code, and who only watches follows', async () => {
    await serverKnows(BOB); // or his word would meet the faults
    const take = {method: 'POST', path: '/patient/scenario/take'};
    // One fault drops the request to take the event, the other answers it with status 500. Until
    // they are cleared, the server goes on naming Bob as the owner.
    await server.control('/faults', {...take, drop: true});
    await server.control('/faults', {...take, status: 500, times: 1000});
    await asks(ann, ANN);
    bob.operations.acceptHandoff(ANN.id);
    await until('Ann runs the code', () => ann.getState().scenario.ownerId === ANN.id);
    await until('Bob watches', () => bob.getState().scenario.ownerId === ANN.id);
    // Bob's phone hears from the server that the event is still his, and must go on watching all
    // the same.
    await bob.operations.askServer(bob.getState().scenario.serverId);
    expect(bob.getState().scenario.ownerId).toBe(ANN.id);
    await server.control('/faults/clear');
    // Nobody presses anything here: Ann's phone has to repeat its request by itself once the
    // faults are gone.
    await serverKnows(ANN);
    await until('Cat knows', () => cat.getState().scenario.ownerId === ANN.id);
    expect(bob.getState().scenario.ownerId).toBe(ANN.id);
    expect([ann, bob, cat].map((phone) => phone.told())).toEqual([['Handoff Accepted'], [], []]);
  });

  test("when the owner's phone is dead somebody takes the code; on its return the phone only watches", async () => {
    await server.control('/socket/drop', {user_id: ANN.id});
    // The phone keeps the event with Ann as its owner, which is what a dead phone would come back
    // with.
    ann.operations.setUserLoggedIn(false);
    bob.operations.takeOwnership();
    document(bob, 'Bob goes on');
    await sees(cat, 'Bob goes on');
    document(bob, 'and on');
    await sees(cat, 'and on');

    // The flag must be set before the socket starts. For a user who isn't signed in,
    // startHandoffSocket drops the old connection and usually stops following the event.
    ann.operations.setUserLoggedIn(true);
    ann.operations.startHandoffSocket();
    document(ann, 'written by a phone that knows nothing');
    await until('Ann is told', () => ann.told().length);
    await until('Ann watches', () => ann.getState().scenario.ownerId === BOB.id);
    expect(ann.told()).toEqual(['Event Ownership Changed']);
    await sees(ann, 'and on');
    // What Ann wrote as the supposed owner has reached neither of the others.
    expect([bob, cat].map((phone) => phone.comment())).toEqual(['and on', 'and on']);
    document(bob, 'pulse again');
    await Promise.all([sees(ann, 'pulse again'), sees(cat, 'pulse again')]);

    // Cat owns the code from here on, as the last test expects.
    await asks(cat, CAT);
    bob.operations.acceptHandoff(CAT.id);
    await until('Bob watches', () => bob.getState().scenario.ownerId === CAT.id);
  });

  test('a user who signs out takes the request along; the next user of the phone says and hears nothing', async () => {
    // cancelHandoff addresses the owner that the phone knows, so Ann's phone has to have heard of
    // Cat before it asks.
    await until('Ann knows the owner', () => ann.getState().scenario.ownerId === CAT.id);
    ann.operations.requestHandoff();
    await until('Cat is asked', () => cat.getState().socket.handoffRequesters.includes(ANN.id));
    await ann.operations.logout();
    await until('nobody asks any more', () => !cat.getState().socket.handoffRequesters.length);
    await until('Ann is gone', () => !cat.getState().socket.socketUsers.includes(ANN.id));

    // The variable `ann` now stands for her phone with Dan signed in.
    await ann.signIn(DAN);
    await until('Dan is connected', () => open(ann));
    // A new connection runs closeHandler and socketResubscribe, the places where something left
    // over from Ann would be sent or followed again.
    await loseConnection(DAN);
    document(cat, 'for the team only');
    // Bob's copy proves that the update went out, so its absence on Dan's phone means something.
    await sees(bob, 'for the team only');
    expect(ann.comment()).not.toBe('for the team only');
    const messages: {from: number; message: {type: string}}[] = await server.control('/sockets');
    expect(messages.filter(({from, message}) => from === DAN.id && message.type !== 'PONG')).toEqual([]);
  });
});
