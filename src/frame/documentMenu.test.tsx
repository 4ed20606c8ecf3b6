/*
 * Checks which actions the document menu offers to whom, and what e-mailing and sharing send off.
 * openMenu fills a real store with an account, its rights and a code owned by user 7, then renders
 * the menu with mocked navigate and close functions. The sharing test holds the requests open and
 * settles them one by one, to see the marks in the store between the steps. Dialogs and spies
 * outlast a single test, so both are cleared after each.
 */
import {act} from 'react';
import {Provider} from 'react-redux';

import {Logger} from '@/core/logger';
import {UserApi} from '@/core/requests/users';
import {cancelDialogs, openDialogs} from '@/platform/dialogs';
import {setScenario} from '@/scenariomodel/scenario/load';
import {codeBlue, record} from '@/scenariomodel/testing/code';
import {createAppStore} from '@/shell/testing';
import {LayerHost} from '@/ui/LayerHost';
import {buttons, press, show} from '@/ui/testPage';

import {DocumentMenu, hasMenu} from './DocumentMenu';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

/**
 * Each field left out takes the default of openMenu: the owner, in a hospital with a record, who
 * may send e-mail.
 */
interface Account {
  id?: number;
  emr?: boolean;
  roles?: number[];
  features?: string[];
  /** 0: none, as the answer to a sign-in has it. */
  hospital?: number;
}

function openMenu(
  {id = 7, emr = true, roles = [], features = ['Email'], hospital = 1}: Account = {},
  patient: object = {},
) {
  const [navigate, close] = [jest.fn(), jest.fn()];
  const phone = createAppStore(navigate);
  const {operations, dispatch} = phone;
  operations.setUserLoggedIn(true);
  operations.setUserInfo(id, 'Ann', 'Lee', '', 'RN', {entity_id: hospital});
  dispatch({type: 'SET_FEATURE_ACCESS', payload: features});
  dispatch({type: 'SET_EMR_CONNECTION', payload: emr});
  dispatch({type: 'SET_USER_ROLES', payload: roles});
  const time = new Date().toISOString();
  // The answers hold one free text, one choice stored as the number 0, and a deletion mark for an
  // entry of 909. The 0 is a real answer and must not be taken for a missing one.
  const code = codeBlue({
    908: record(908, 'cbFreeText', {history: [{value: 'Found at home', time}], time}),
    909: record(909, 'radioMultiChoice', {history: [{value: 0, time}], time}),
    EVENT_DOC_DELETED_ENTRIES: {'909-0': {time: '2024-03-05T16:02:13Z'}},
  });
  dispatch(setScenario({...code, patient_scenario_id: 'a', ownerId: 7, patient: patient as never}));
  show(
    <Provider store={phone.store as never}>
      <LayerHost>
        <DocumentMenu onClose={close} />
      </LayerHost>
    </Provider>,
  );
  return {...phone, navigate, close};
}

afterEach(() => {
  act(cancelDialogs);
  jest.restoreAllMocks();
});

const REMOVE = 'Entered in Error/Training';

// Removal is for the owner alone, while role 3 gives user 8 the other two. The missing e-mail
// feature counts only with a hospital: the owner without one may still send mail. Sharing needs
// the connection to a record.
test.each<[string, Account, string[]]>([
  ['the owner', {}, [REMOVE, 'Email Document', 'Share to EMR']],
  ['an administrator', {id: 8, roles: [3]}, ['Email Document', 'Share to EMR']],
  ['anybody else', {id: 8}, []],
  ['an owner without e-mail', {features: []}, [REMOVE, 'Share to EMR']],
  ['an owner without a hospital', {features: [], emr: false, hospital: 0}, [REMOVE, 'Email Document']],
  ['a hospital without a record', {id: 8, emr: false}, ['Email Document']],
])('%s is offered what they may do', (_who, account, items) => {
  const {getState} = openMenu(account);
  expect(buttons()).toEqual(['Close', ...items]);
  // hasMenu has to agree with the list, since a menu with nothing but Close would be of no use.
  expect(hasMenu(getState())).toBe(items.length > 0);
});

test('the e-mail has the comment and the witness as texts, once it is known who the patient is', async () => {
  const {navigate, close} = openMenu();
  await press('Email Document');
  expect(close).toHaveBeenCalled(); // it may have been opened over the form of an e-mail
  const [route, {goToPage}] = navigate.mock.lastCall;
  expect(route).toBe('PatientInfo');
  // The details of the patient get a callback instead of a route; calling it stands for finishing
  // that form and leads on to the mail.
  goToPage();
  const [screen, {eventDocument, scenarioId}] = navigate.mock.lastCall;
  expect([screen, scenarioId]).toEqual(['EmailDocumentScreen', 'a']);
  const earlier = eventDocument.find(({key}: {key: string}) => key === 'Pre-Doc Interventions').data;
  // Choice 0 of question 909 arrives as its words, and the free text moves from the history to
  // text. Both have a null answer.
  expect(earlier).toMatchObject([
    {question_id: 909, text: 'Witnessed Arrest', answer: null},
    {question_id: 908, text: 'Found at home', answer: null},
  ]);
});

test('two documents on their way to the record keep their own marks; a failure logs nothing of them', async () => {
  const patient = {emr_patient_id: 'P-1', internal_patient_id: '', emr_stay_id: null, last_name: 'Hale'};
  const {getState, dispatch} = openMenu({}, patient);
  // Each request leaves its resolve and reject here in the order of sending, so the test decides
  // when and how it ends.
  const ends: {resolve: (result: object) => void; reject: (result: object) => void}[] = [];
  const send = jest
    .spyOn(UserApi, 'sendEmrDocument')
    .mockImplementation(
      () => ({promise: new Promise((resolve, reject) => ends.push({resolve, reject}))}) as never,
    );
  const logged = jest.spyOn(Logger, 'logError');
  const marks = () => getState().user.EmrSendingScenarioIds;

  await press('Share to EMR');
  act(() => void dispatch({type: 'SET_EMR_SENDING_SCENARIO_IDS', payload: [...marks(), 'b']}));
  await press('Share to EMR');
  // The list may hold the same id twice, one mark for each sending. When the first ends, a single
  // "a" goes and ["b", "a"] remains; removing by value would also unmark the second, which is
  // still on its way.
  expect(marks()).toEqual(['a', 'b', 'a']);
  expect(send).toHaveBeenLastCalledWith('P-1', undefined, 'a', {
    preNih: null,
    postNih: null,
    data: expect.arrayContaining([expect.objectContaining({key: 'Pre-Doc Interventions'})]),
  });
  // The mark was stored as 16:02:13 UTC and is sent as local text, six hours earlier in CST.
  expect(JSON.stringify(send.mock.lastCall)).toContain('"deleted":{"time":"3/5/2024 10:02:13 CST"}');
  await act(async () => ends[0]!.resolve({ok: true}));
  expect(marks()).toEqual(['b', 'a']);
  // The failure also carries a config, as a request's error may. The log line below may hold the
  // problem and the status, but nothing of that.
  await act(async () => ends[1]!.reject({ok: false, problem: 'SERVER_ERROR', status: 500, config: 'token'}));
  expect(marks()).toEqual(['b']);
  expect(openDialogs().map(({title}) => title)).toEqual(['EMR Document Sent', 'Error Sending EMR Document']);
  expect(logged.mock.calls).toEqual([['Could not send EMR document SERVER_ERROR 500']]);
});

test('a patient who was typed in has no record to share to', async () => {
  // An empty record id counts as none: the user is asked to choose a patient, and no mark is set
  // because nothing has been sent.
  const {getState} = openMenu({}, {last_name: 'Hale', emr_patient_id: ''});
  await press('Share to EMR');
  expect(openDialogs().at(-1)!.title).toBe('Choose EMR Patient');
  expect(getState().user.EmrSendingScenarioIds).toEqual([]);
});
