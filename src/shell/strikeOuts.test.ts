/**
 * An entry of every kind is struck out, restored and entered anew. The leader's phone, a colleague's and the mailed
 * document always say the same.
 * @jest-environment node
 */
import {hurry} from './nodePhone';

import WebSocket from 'ws';

import {startTestServer, type TestServer} from '../../server/testing';

import {siteAdded, siteChoice} from '@/questiontypes/operations';
import {EventDocumentSelectors, type DocumentEntry} from '@/scenariomodel/document';
import type {QuestionDefinition} from '@/scenariomodel/types';

import {separatePhone, type SeparatePhone} from './separatePhones';

jest.mock('expo-crypto', () => ({getRandomValues: jest.requireActual('node:crypto').randomFillSync}));
hurry();

let server: TestServer;
let ann: SeparatePhone;
let bob: SeparatePhone;
let now = Date.parse('2026-03-05T10:00:00Z');

beforeAll(async () => {
  const timers = ['hrtime', 'nextTick', 'performance', 'queueMicrotask'] as const;
  const more = ['setImmediate', 'clearImmediate', 'setInterval', 'clearInterval', 'setTimeout'] as const;
  jest.useFakeTimers({now, doNotFake: [...timers, ...more, 'clearTimeout']});
  server = await startTestServer();
  process.env.EXPO_PUBLIC_SOCKET = server.socketUrl;
  globalThis.WebSocket = WebSocket as never;
  [ann, bob] = [separatePhone(server), separatePhone(server)];
  const annId = await switchOn(ann, 'ann@north.example');
  await switchOn(bob, 'bob@north.example');

  ann.operations.create({typeId: 3, initials: 'A B', room: '12', ownerId: annId});
  ann.operations.chooseAdult();
  await ann.allSent();
  const {serverId} = ann.event();
  const sender = await server.signIn('ann@north.example');
  await sender.send('POST', '/patient/scenario/user/email', {
    patient_scenario_id: serverId,
    email: 'bob@north.example',
  });
  const opening = bob.operations.getScenario(serverId);
  bob.hurry();
  await opening;
  await until('both are connected', () => ann.state().socket.socketUsers.length === 2);
  ann.operations.answerPulse(false);
  later(5);
  ann.operations.startCycle();
});
afterAll(async () => {
  for (const phone of [ann, bob]) {
    phone.operations.resetScenario();
    phone.operations.closeSocket();
    phone.stop();
  }
  await server.close();
  jest.useRealTimers();
});

async function switchOn(phone: SeparatePhone, email: string): Promise<number> {
  await phone.start();
  const id = await phone.signIn(email);
  phone.operations.setFeatureAdminData(['RealTimeDocument']);
  phone.operations.startHandoffSocket();
  return id;
}

const until = (what: string, holds: () => unknown) => ann.until(what, () => (bob.hurry(), holds()));

function later(seconds: number): void {
  now += seconds * 1000;
  jest.setSystemTime(now);
}

const questionOf = (id: number) =>
  ann
    .event()
    .steps.flatMap((step) => step.questions)
    .find((one) => one.id === id) as QuestionDefinition;

const isOf = (id: number) => (row: DocumentEntry) => String(row.id).split('-')[0] === String(id);

/** The rows of a question on the screen of a phone. */
function rowsOn(phone: SeparatePhone, id: number): DocumentEntry[] {
  const event = phone.event();
  const {sections} = JSON.parse(EventDocumentSelectors.getDocSections(event));
  return sections
    .filter(({text}: {text: string}) => text !== 'Totals')
    .flatMap(({text}: {text: string}) =>
      JSON.parse(EventDocumentSelectors.getSectionData()(event, text) ?? '[]'),
    )
    .filter(isOf(id));
}

const said = (rows: DocumentEntry[]) =>
  rows.map(({text, answer, deleted}) =>
    `${text}: ${answer ?? ''}${deleted ? ' DELETED' : ''}`.replace(/\s+/g, ' ').trim(),
  );

/** What both phones and the mail say of a question, once they agree. */
async function agreed(id: number): Promise<string[]> {
  const mailed = () => said(ann.document().flatMap(({data}) => data.filter(isOf(id))));
  const seen = () => [ann, bob].map((phone) => said(rowsOn(phone, id)));
  const isAgreed = () => seen().every((rows) => JSON.stringify(rows) === JSON.stringify(mailed()));
  await until('both phones and the mail agree', isAgreed).catch(() =>
    expect(seen()).toEqual([mailed(), mailed()]),
  );
  return mailed();
}

/** Answers a question as its view does: by what a press makes of the present answer. */
const press =
  <Press>(id: number, rule: (question: any, record: any, press: Press, now: Date) => any, given: Press) =>
  () => {
    const question = questionOf(id);
    ann.operations.answer(question, rule(question, ann.event().answers[id], given, new Date()));
  };

const tick = (id: number) => () => ann.operations.answer(questionOf(id), true);
const choose = (id: number, chosen: object) => () =>
  ann.operations.answer(questionOf(id), {...chosen, time: new Date().toISOString()});

test.each<[what: string, id: number, enter: () => void, entry: string, anew: () => void, rows: string[]]>([
  ['a test', 40300, tick(40300), 'ABG: Drawn', tick(40300), ['ABG: Drawn']],
  [
    'sedation',
    41150,
    choose(41150, {id: 1, value: 'Yes'}),
    'Sedation received within the hour?: Yes',
    choose(41150, {id: 1, value: 'Yes'}),
    ['Sedation received within the hour?: Yes'],
  ],
  [
    'a line that is on the other side',
    400,
    () => {
      press(400, siteAdded, {kind: 0})();
      press(400, siteChoice, {kind: 0, place: 0, group: 1, option: 0})();
    },
    'PIV #1: Side : Left',
    press(400, siteChoice, {kind: 0, place: 0, group: 1, option: 1}),
    ['PIV #1: Side : Right'],
  ],
])('%s', async (_what, id, enter, entry, anew, rows) => {
  later(5);
  enter();
  expect(await agreed(id)).toEqual([entry]);
  later(5);
  ann.operations.handleDeleteEntry(rowsOn(ann, id)[0] as never);
  expect(await agreed(id)).toEqual([`${entry} DELETED`]);
  ann.operations.handleRestoreEntry({id: rowsOn(ann, id)[0]!.id!});
  expect(await agreed(id)).toEqual([entry]);
  ann.operations.handleDeleteEntry(rowsOn(ann, id)[0] as never);
  later(5);
  anew();
  expect(await agreed(id)).toEqual(rows);
});
