/** @jest-environment node */
import '@/shell/ownTime';
import {mockNetwork} from '@/shell/nodePhone';

import AsyncStorage from '@react-native-async-storage/async-storage';

import {PASSWORD} from '../../server/accounts';
import {sepsisProtocol} from '../../server/protocols/sepsis';
import {strokeProtocol} from '../../server/protocols/stroke';
import {startServerHere, until, type TestServer} from '../../server/testing';

import {finishNow} from '@/core/afterFrame';
import {RequestQueue} from '@/core/queue';
import {UserApi} from '@/core/requests/users';
import {navigate} from '@/core/runtime';
import {storeSet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import {calcDosage, getAdultJoules, hasStandardDoses} from '@/protocols';
import {tableOf} from '@/protocols/testing';
import {setScenario} from '@/scenariomodel/scenario/load';
import type {ProtocolDefinition} from '@/scenariomodel/types';
import {loadStoredState} from '@/shell/boot/loader';
import {connect} from '@/shell/start';
import {createAppStore} from '@/shell/testing';

jest.mock('@/core/serverAnswers', () => ({serverAnswers: async () => mockNetwork.up}));
jest.mock('@/core/socket', () => ({SocketClient: new Proxy({}, {get: () => () => false})}));

jest.mock('@/shell/pushListeners', () => ({}));

const ANN = 'ann@north.example';
const BOB = 'bob@north.example';
const DAN = 'dan@south.example';
const EPINEPHRINE = '41703';
const STANDARD_DOSE = '0.1mg | 1ml'; // for 10 kg

/** A hospital's table that gives so many milligrams per kilogram. */
const doses = (perKg: number) =>
  JSON.stringify(tableOf({calc_name: EPINEPHRINE, calc: `%KG% * ${perKg}`, display: '%C1%mg'}));
/** A hospital's protocol, known by the text of its first step. */
const questions = ({steps: [first, ...others], custom}: ProtocolDefinition, text: string) =>
  JSON.stringify({custom, steps: [{...first, text}, ...others]});
const GOOD = {
  PalsMetadata: doses(2),
  SepsisMetadata: questions(sepsisProtocol, 'own sepsis'),
  StrokeMetadata: questions(strokeProtocol, 'own stroke'),
};
const OTHERS = {
  PalsMetadata: doses(9),
  SepsisMetadata: questions(sepsisProtocol, 'others'),
  StrokeMetadata: questions(strokeProtocol, 'others'),
};
type Sent = Partial<Record<keyof typeof GOOD, string | null>> & {entity?: unknown};

let server: TestServer;
let app: ReturnType<typeof createAppStore>;

beforeAll(async () => {
  server = await startServerHere();
});
afterAll(async () => {
  RequestQueue.stop();
  await server.close();
});
beforeEach(async () => {
  mockNetwork.up = true;
  await server.control('/reset');
  for (const email of [ANN, BOB]) await sends(GOOD, email);
  await AsyncStorage.clear();
  await storeSet(StorageKeys.LAST_VERSION_USED, '');
  await start();
});
afterEach(() => app.operations.setUserLoggedIn(false));

const sends = (info: Sent, email = ANN) => server.control('/account', {email, info});
const fails = (fault: object) => server.control('/faults', {method: 'GET', path: '/user', ...fault});
const asked = async (answered = true): Promise<number> =>
  (await server.control('/requests')).filter((one: any) => one.path === '/user' && (one.status || !answered))
    .length;

/** Switches the phone on. */
async function start(): Promise<void> {
  finishNow(); // whoever closes an app leaves it first
  app = createAppStore();
  const navigator = connect(app.store);
  RequestQueue.createQueue(server.url);
  await loadStoredState();
  navigator.start('NewLogin');
}

async function login(email: string, inCode = false): Promise<void> {
  const answer = await UserApi.login(email, PASSWORD, undefined, '1.0', 'ios').promise;
  app.operations.login(email, answer, {stayHere: inCode, insideCode: inCode});
}

const known = () => until('the user information is there', () => app.getState().user.userInfoLoaded);

async function signIn(email = ANN): Promise<void> {
  await login(email);
  await known();
}

/** A child of 10 kg is being treated. */
function treatChild(): void {
  app.operations.create({typeId: 3, ownerId: app.getState().user.UserId});
  app.operations.choosePediatric();
  navigate('MainCompressionCB');
  app.operations.enterWeight({answer: '10', estimatedWeight: false});
}

const dose = () => calcDosage(EPINEPHRINE, 10).calcResult;
const hasLabel = () => hasStandardDoses(app.getState().user.PALSMetadata);
/** The dose, the questions, and whether the user is told that the doses are the standard ones. */
const inUse = () => {
  const {SepsisMetadata, StrokeMetadata} = app.getState().user;
  return [dose(), SepsisMetadata?.steps?.[0]?.text, StrokeMetadata?.steps?.[0]?.text, hasLabel()];
};
const OWN = ['20mg', 'own sepsis', 'own stroke', false];

describe('the last good doses and questions hold when the server sends', () => {
  const cut = (text: string) => text.slice(0, -9);
  const withoutExclusions = questions(strokeProtocol, '').replace('ExclusionCriteria', 'Bleeding');
  const answers: [string, () => Promise<unknown>][] = [
    [
      'texts that are cut off',
      () =>
        sends({
          PalsMetadata: cut(doses(3)),
          SepsisMetadata: cut(questions(sepsisProtocol, '')),
          StrokeMetadata: '{',
        }),
    ],
    [
      'nothing in them',
      () =>
        sends({
          PalsMetadata: 'null',
          SepsisMetadata: '{}',
          StrokeMetadata: '{"custom": {}, "steps": []}',
          entity: {},
        }),
    ],
    [
      'none of them, and a table without a dose',
      () =>
        sends({
          PalsMetadata: '{"bands": [], "calculations": []}',
          SepsisMetadata: null,
          StrokeMetadata: null,
        }),
    ],
    [
      'a table without doses for children',
      () => sends({...GOOD, PalsMetadata: '{"bands": [], "calculations": [{"calc_name": "301_adult"}]}'}),
    ],
    [
      'a stroke without its criteria for exclusion',
      () => sends({...GOOD, StrokeMetadata: withoutExclusions}),
    ],
    [
      'wrong types',
      () =>
        sends({
          PalsMetadata: '{"bands": [{"weight_min": "3"}], "calculations": []}',
          SepsisMetadata: '{"steps": 5}',
          StrokeMetadata: '{"steps": [1, null, {"questions": "many"}]}',
          entity: 'North',
        }),
    ],
    ['a status of 500', () => fails({status: 500, times: 99})],
    ['the page of a guest network', () => fails({status: 200, body: 'Welcome to our guests', times: 99})],
    ['another user’s answer', () => fails({status: 200, body: {user_id: 10, ...OTHERS}, times: 99})],
  ];
  const moments: [string, () => Promise<unknown>][] = [
    ['at sign-in', async () => (await app.operations.logout(), await login(ANN))],
    ['when the PIN unlocks', async () => (app.operations.setUserLoggedIn(false), await unlock())],
    ['during a child’s code', async () => (treatChild(), await login(ANN, true))],
    ['after a restart', async () => (await start(), await unlock())],
  ];
  const unlock = () => app.operations.submitPin('1234');

  test.each(
    answers.flatMap(([what, answer]) => moments.map(([when, act]) => [what, when, answer, act] as const)),
  )('%s %s', async (_what, _when, answer, act) => {
    await signIn();
    expect(inUse()).toEqual(OWN);
    await answer();
    const before = await asked();
    app.operations.setUserInfoLoaded(false);
    await act();
    await until(
      'the answer was heard',
      async () => app.getState().user.userInfoLoaded || (await asked()) > before + 1,
    );
    expect(inUse()).toEqual(OWN);
    await start();
    expect(inUse()).toEqual(OWN);
    expect(app.getState().user.Entity?.domain).toBe('north.example'); // chooses the questions of a code
  });
});

test('without an answer nothing waits, the doses are named standard ones, and the hospital’s come between two screens', async () => {
  await fails({status: 500, times: 3});
  await login(ANN);
  treatChild();
  expect([dose(), hasLabel()]).toEqual([STANDARD_DOSE, true]);
  await until('the code is sent', async () => (await server.control('/events')).length > 0);
  await known();
  expect([dose(), hasLabel()]).toEqual([STANDARD_DOSE, true]);
  navigate('Interventions');
  expect([dose(), hasLabel()]).toEqual(['20mg', false]);
});

test.each([
  ['newer ones come', doses(2), '20mg', doses(3), '30mg'],
  ['the hospital has none any more', doses(2), '20mg', null, STANDARD_DOSE],
  ['the hospital has its first ones', null, STANDARD_DOSE, doses(3), '30mg'],
])(
  'a child who is being treated keeps the doses when %s, and the next child gets those',
  async (_what, first, own, PalsMetadata, next) => {
    await sends({...GOOD, PalsMetadata: first});
    await signIn();
    treatChild();
    await sends({...GOOD, PalsMetadata});
    const goesOn = async () => {
      app.operations.setUserInfoLoaded(false);
      await login(ANN, true);
      await known();
      navigate('Interventions');
      navigate('MainCompressionCB');
    };
    await goesOn();
    expect(dose()).toBe(own);
    const event = app.getState().scenario;
    await start();
    app.store.dispatch(setScenario(event) as never);
    await goesOn();
    expect(dose()).toBe(own);
    treatChild();
    expect(dose()).toBe(next);
  },
);

describe('a child’s epinephrine, an adult’s energies and the label of standard doses', () => {
  const ofAdults = {calc_name: '301_adult', calc: '150||200', display: '%C1%||%C2%'};
  const whole = JSON.stringify(tableOf({calc_name: EPINEPHRINE, calc: '5', display: '%C1%mg'}, ofAdults));
  const [USUAL, OWN_JOULES] = [
    [120, 200, 300, 360],
    ['150', '200'],
  ];
  type Seen = [dose: string, joules: unknown, label: boolean];

  test.each<[string, string | null, first: Seen, later: Seen]>([
    ['a good table', whole, ['5mg', OWN_JOULES, false], ['5mg', OWN_JOULES, false]],
    [
      'half a table',
      JSON.stringify({bands: [], calculations: [ofAdults]}),
      [STANDARD_DOSE, OWN_JOULES, true],
      ['20mg', OWN_JOULES, false],
    ],
    [
      'a table without this drug',
      whole.replace(EPINEPHRINE, '41502'),
      ['', OWN_JOULES, false],
      ['', OWN_JOULES, false],
    ],
    ['a broken table', whole.slice(0, -9), [STANDARD_DOSE, USUAL, true], ['20mg', USUAL, false]],
    ['no table', null, [STANDARD_DOSE, USUAL, false], [STANDARD_DOSE, USUAL, false]],
  ])('after %s', async (_what, PalsMetadata, first, later) => {
    const seen = () => [dose(), getAdultJoules(), hasLabel()];
    await sends({PalsMetadata});
    await signIn();
    expect(seen()).toEqual(first);
    await start();
    expect(seen()).toEqual(first);
    for (const table of [doses(2), PalsMetadata]) {
      await sends({PalsMetadata: table});
      app.operations.setUserInfoLoaded(false);
      await signIn();
    }
    expect(seen()).toEqual(later);
    await start();
    expect(seen()).toEqual(later);
  });
});

test('a hospital without a table of its own has the standard doses, which need no name', async () => {
  await signIn();
  await sends({PalsMetadata: '{}'});
  app.operations.setUserInfoLoaded(false);
  await signIn();
  expect([dose(), hasLabel()]).toEqual([STANDARD_DOSE, false]);
});

test('contacts that the hospital no longer has stand in no question, also when its questions are not sent again', async () => {
  const contacts = () =>
    app
      .getState()
      .user.StrokeMetadata?.steps?.flatMap(({questions}) => questions)
      .find(({name}) => name === 'NeurologistConsult')?.options;
  await sends({});
  await signIn();
  expect(contacts()).toMatchObject([{text: 'Dr Hale'}, {text: 'Other'}]);
  await sends({StrokeMetadata: 'cut', entity: {entity_id: 12, communications: []}});
  app.operations.setUserInfoLoaded(false);
  await signIn();
  expect(contacts()).toMatchObject([{text: 'Other'}]);
});

describe('on a phone that knows the first hospital', () => {
  const missing = () => fails({status: 500, times: 99});

  test('a colleague has its doses and questions at once', async () => {
    await signIn();
    await missing();
    await app.operations.logout();
    await login(BOB);
    expect(inUse()).toEqual(OWN);
  });

  test('somebody of another hospital has none of them, also after a restart', async () => {
    await signIn();
    await missing();
    await app.operations.logout();
    await login(DAN);
    const NONE = [STANDARD_DOSE, undefined, undefined, true];
    expect(inUse()).toEqual(NONE);
    await start();
    expect(inUse()).toEqual(NONE);
  });

  test('a user who has moved gets the new one’s alone', async () => {
    await signIn();
    const entity = {entity_id: 13, name: 'South Hospital', domain: 'south.example'};
    await sends({PalsMetadata: 'cut', SepsisMetadata: 'cut', StrokeMetadata: 'cut', entity});
    app.operations.setUserInfoLoaded(false);
    await signIn();
    expect(inUse()).toEqual([STANDARD_DOSE, undefined, undefined, true]);
    const {EntityFacilities, EntityTransFacilities, DefaultSenderEmail} = app.getState().user;
    expect([EntityFacilities, EntityTransFacilities, DefaultSenderEmail]).toEqual([[], [], '']);
  });
});

test('a late answer counts only for the user who has asked', async () => {
  await fails({status: 500, times: 1});
  await fails({hold: true, times: 1});
  await login(ANN);
  await until('it is asked again', async () => (await asked(false)) > 1);
  await app.operations.logout();
  await signIn(DAN);
  await server.control('/faults/release');
  await until('all are answered', async () => (await asked()) > 2);
  expect(app.getState().user).toMatchObject({UserId: 10, FirstName: 'Dan', Entity: {entity_id: 13}});
});
