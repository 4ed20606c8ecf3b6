/** @jest-environment node */
import '@/shell/ownTime';

import {startServerHere, type TestServer, type TestUser} from '../../server/testing';

import {RequestQueue} from '@/core/queue';
import {storeClear} from '@/core/storage';
import {ReportLoadStatus, ReportRange, ReportStatus, ReportTypeIds} from '@/scenariomodel/constants';
import {codeBlue} from '@/scenariomodel/testing/code';
import {phonesOf, type Phone} from '@/shell/phonesOf';

import {FileSaver} from './analytics/spreadsheet';
import {findFirst, findNode, treeOf} from './definition/lookup';
import {actionTypes, nodeTypes} from './definition/tables';
import {NodeType} from './definition/types';
import {getScenarios} from './scenarios/operations';

const {STFAIL, STSUCCESS} = ReportStatus;
const {CSSEPSIS, CSSTROKE, CSCODEBLUE} = ReportTypeIds;
const ANN = 'ann@north.example';
const NORTH = 12;
const PEDIATRIC = {1001: {id: 1001, type: 'radioBoolean', answer: true}};

let server: TestServer;
let ann: TestUser;
let phone: Phone;
const {signIn, startPhone, serverEvents, until} = phonesOf(() => server);

beforeAll(async () => {
  server = await startServerHere();
});
beforeEach(async () => {
  await server.control('/reset');
  await storeClear();
  ann = await server.signIn(ANN);
  phone = await startPhone();
  await signIn(phone, ANN);
});
afterAll(async () => {
  RequestQueue.stop();
  await server.close();
});

async function anEvent(care_scenario_id: number, scenario: object = {answers: {}}): Promise<number> {
  const event = {care_scenario_id, initials: 'AB', room: '12', facility: 'North Main Campus', scenario};
  return (await ann.send('POST', '/patient/scenario', event)).data.patient_scenario_id;
}

const sentTo = async (path: string) =>
  (await server.control('/requests')).filter((request: {path: string}) => request.path === path);

test('the figures of the chosen hospital, kind of care and span', async () => {
  await anEvent(CSSEPSIS);
  await anEvent(CSSTROKE);
  const {operations, getState} = phone;

  await operations.updateTargetEntity(null);
  expect(await sentTo('/facility/sepsis/all')).toHaveLength(0);
  await operations.updateTargetEntity(NORTH);
  expect(getState().analytics).toMatchObject({
    sepsisLoad: STSUCCESS,
    scenarioCounts: [{status: 'active', total: 1}],
  });
  const [{query}] = await sentTo('/facility/sepsis/all');
  expect(query).toMatchObject({
    care_scenario_id: '1',
    entity_id: '12',
    subEntities: 'true',
    eightHour: 'true',
  });
  expect(query.start).toMatch(/^\d{4}-\d\d-\d\d$/);

  await operations.getSepsisReport();
  expect(getState().analytics).toMatchObject({
    sepsisReport: [{room: '12'}],
    dataTableLoad: STSUCCESS,
    dataTableVisible: true,
  });
  operations.updateDateType(ReportRange.DATERANGE);
  operations.setEndDate(new Date('2020-03-05T12:00:00Z'));
  await operations.getSepsisReport();
  expect(getState().analytics).toMatchObject({sepsisReport: [], dataTableLoad: STSUCCESS});

  await server.control('/faults', {path: '/facility/stroke/report', status: 500, body: 'out of order'});
  await operations.getStrokeReport();
  expect(getState().analytics).toMatchObject({dataTableLoad: STFAIL, dataTableVisible: false});

  operations.resetAnalytics();
  expect(getState().analytics).toMatchObject({targetEntity: null, scenarioCounts: null});
});

test('figures of code blues: by patient, and with the rows that the server lacks', async () => {
  const {answers} = codeBlue();
  const adult = await anEvent(CSCODEBLUE, {answers});
  const child = await anEvent(CSCODEBLUE, {answers: PEDIATRIC});
  await ann.send('PUT', '/patient/scenario/status', {patient_scenario_id: adult, status: 'complete'});
  const {operations, getState} = phone;
  operations.setTargetScenario(CSCODEBLUE);
  operations.updatePatientFilter('Pediatric');
  await operations.updateTargetEntity(NORTH);
  expect(getState().analytics.codeblue).toMatchObject({events: [{patient_scenario_id: child}]});

  const rowsOf = async (id: number) =>
    (await serverEvents()).find(({patient_scenario_id}) => Number(patient_scenario_id) === id)!.scenario
      .document;
  await until('the rows of the finished code are there', () => rowsOf(adult));
  expect(await rowsOf(adult)).toContainEqual(expect.objectContaining({question_id: 301, step: 3}));
  expect(await rowsOf(child)).toBeUndefined();

  const savefile = jest.spyOn(FileSaver, 'savefile');
  await operations.getReportXLSX();
  expect(getState().analytics.xlsxStatus).toBe(STSUCCESS);
  const [file, name] = savefile.mock.calls[0]!;
  expect(name).toBe('Morvane Resuscitation Report');
  expect(Buffer.concat(file.parts).toString()).toContain('North Main Campus');
  expect((await sentTo('/facility/codeblue/report/xlsx'))[0].query).toMatchObject({
    cbfilter: 'Pediatric',
    resuscitationTypeFilter: '',
  });
});

test('a reviewer loads the sepsis events, reads a document and saves one part of the review', async () => {
  const id = await anEvent(CSSEPSIS, {answers: {1: {id: 1}}});
  const {operations, getState} = phone;
  await operations.getSepsisCheckLists();
  operations.setCheckListValues({psid: 5, step: 'note', progress_note_updated: true});
  operations.setCheckListValues({
    psid: id,
    step: 'note',
    progress_note_updated: true,
    validation_notes: 'of another part',
  });
  const row = {patient_scenario_id: id, step: 'note', progress_note_updated: true, validation_notes: ''};
  expect(getState().checklists.sepsis).toMatchObject([row]);
  operations.setSepsisCheckLists([]);
  await operations.getSepsisCheckLists();
  expect(getState().checklists.sepsis).toMatchObject([row]);
  expect(await sentTo('/facility/sepsis/checklist')).toHaveLength(1);

  const stroke = await anEvent(CSSTROKE, {
    answers: {5201: {id: 5201, type: 'dropDownCounter', selectedIndex: 2, time: '2026-03-05T10:00:00Z'}},
  });
  await operations.showDocument(stroke);
  expect(getState().checklists).toMatchObject({
    docVisible: true,
    docInfo: {scenarioId: stroke, typeId: CSSTROKE, room: '12', preNih: 2, postNih: 0, totalId: ''},
  });
  await operations.showDocument(5);
  expect(getState().checklists.docInfo.scenarioId).toBe(stroke);

  await operations.updateScenarioLogs({});
  expect(getState().audit.scenarios).toHaveLength(2);
});

test('a password is reset and an address confirmed, each with its refusal', async () => {
  const {operations, getState, dispatch} = phone;
  operations.setResetPass('NewSecret7');
  await operations.resetPassword();
  expect(getState().reset).toMatchObject({status: STFAIL, message: 'Passwords did not match'});
  operations.setResetConfirmPass('NewSecret7');
  await operations.resetPassword();
  expect(getState().reset).toMatchObject({status: STSUCCESS, message: 'New password has been saved'});
  dispatch({type: 'SET_CURRENT_USER', payload: 'nobody@north.example'});
  await operations.resetPassword();
  expect(getState().reset).toMatchObject({status: STFAIL, message: expect.stringContaining('not valid')});

  await ann.send('GET', '/user/confirm');
  const [{content}] = await server.control('/mails');
  await operations.confirmEmail(ANN, 'wrong');
  expect(getState().confirm).toMatchObject({status: STFAIL, complete: false});
  await operations.confirmEmail(ANN, content.token);
  expect(getState().confirm).toEqual({
    status: STSUCCESS,
    message: 'Your account has been confirmed',
    complete: true,
  });
});

test('a listed definition keeps to what an editor offers, and runs', async () => {
  const {operations, getState, dispatch} = phone;
  await dispatch(getScenarios());
  const [check] = getState().portalscenario.scenarios;
  const {nodes, actions} = treeOf(check!)!;
  const typeOf = (id: string) => findNode(id, nodes)?.type ?? 0;
  for (const node of nodes) {
    const {childNodes, hasActions, hasAnswers} = nodeTypes.find(({type}) => type === node.type)!;
    const allowed = hasAnswers ? [NodeType.NTANSWER] : childNodes;
    expect(allowed).toEqual(expect.arrayContaining(node.nodes.map(typeOf)));
    expect(hasActions || node.actions.length === 0).toBe(true);
  }
  for (const {action_type, target} of actions) {
    expect(actionTypes.find(({type}) => type === action_type)!.targets).toContain(typeOf(target));
  }

  operations.setCurrentScenario(check!);
  operations.setScenarioPage(findFirst(NodeType.NTPAGE, nodes)!.id);
  operations.setAnswer('droop', 'yes', 1);
  expect(getState().activecs).toMatchObject({page: 'call', pageHistory: ['ask']});
});

test('definitions are listed, edited and saved', async () => {
  const {operations, getState, dispatch} = phone;
  await dispatch(getScenarios());
  const {scenarios, isRefreshing} = getState().portalscenario;
  expect([scenarios.map(({name}) => name), isRefreshing]).toEqual([['Facial Droop Check'], false]);

  operations.setScenario(1); // its tree is read already
  expect(getState().cseditor).toMatchObject({name: 'Facial Droop Check', nodes: {length: 9}});
  await operations.getScenarios();
  operations.setScenario(2); // has no tree
  expect(getState().cseditor.name).toBe('Facial Droop Check');

  operations.newScenario();
  operations.newSNode(NodeType.NTCARESCENARIO, 'Burns');
  operations.setScenarioName('Burns');
  await operations.saveScenario();
  const {id, list, saveStatus} = getState().cseditor;
  expect([list.length, saveStatus]).toEqual([3, ReportLoadStatus.SUCCESS]);
  operations.newScenario();
  operations.setScenario(id);
  expect(getState().cseditor).toMatchObject({id, name: 'Burns', nodes: [{title: 'Burns', parent_id: ''}]});

  await server.control('/faults', {path: '/scenario', status: 500});
  await operations.saveScenario();
  expect(getState().cseditor.saveStatus).toBe(ReportLoadStatus.FAIL);
});
