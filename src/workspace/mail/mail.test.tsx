/*
 * Checks how refusals of the server are understood, and drives both forms that mail a document
 * through sending, refusal and a new sign-in. Before each test a new store is filled with a
 * signed-in, connected user and an open event, and the two server requests are replaced by spies.
 * The tests type and press as a user would, then look at the page and at what the spy called send
 * received. A refusal has to be set up with refuse before the press that is to meet it.
 */
import {act} from 'react';
import {Provider} from 'react-redux';

import {ScenarioApi} from '@/core/requests/scenarios';
import {UserApi} from '@/core/requests/users';
import type {DocumentSection} from '@/scenariomodel/document';
import {setScenario} from '@/scenariomodel/scenario/load';
import {ann, codeBlue} from '@/scenariomodel/testing/code';
import {createAppStore} from '@/shell/testing';
import {LayerHost} from '@/ui/LayerHost';
import {buttons, pageText, press, show, type} from '@/ui/testPage';

import {EmailDocumentScreen} from '../screens/EmailDocumentScreen';
import {failureOf} from './documentMail';
import {EmailDocumentModal} from './EmailDocumentModal';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

// Status 401 alone doesn't mean an expired sign-in, as the first two rows show: the text of the
// answer counts too. The fourth row has no body at all, and the fifth is refused although its text
// contains "data", because the problem isn't a CLIENT_ERROR.
test.each([
  [{problem: 'CLIENT_ERROR', status: 401, data: 'no token'}, 'signInExpired'],
  [{problem: 'CLIENT_ERROR', status: 401, data: 'login first'}, 'refused'],
  [{problem: 'CLIENT_ERROR', status: 400, data: {error: 'no data'}}, 'noData'],
  [{problem: 'CLIENT_ERROR', status: 400}, 'refused'],
  [{problem: 'SERVER_ERROR', status: 500, data: 'data'}, 'refused'],
  [{problem: 'TIMEOUT_ERROR'}, 'refused'],
] as const)('%j means %s', (result, meaning) => {
  expect(failureOf(result)).toBe(meaning);
});

const document: DocumentSection[] = [
  {
    text: 'Cycle 1',
    key: 'Cycle 1',
    data: [{id: 1, time: 'as shown', deleted: {time: 'as shown', user: ann}}],
  },
];

let phone: ReturnType<typeof createAppStore>;
let send: jest.SpyInstance;

beforeEach(() => {
  // The user without an e-mail has to be dropped by addressesOf; an undefined address would make
  // the search for suggestions throw.
  const users = [{email: 'ann@north.example'}, {email: 'bob@north.example'}, {}];
  jest.spyOn(UserApi, 'getEntityUsers').mockReturnValue({promise: Promise.resolve({data: users})} as never);
  // Unless a test says otherwise, mails succeed.
  send = jest.spyOn(ScenarioApi, 'email').mockReturnValue({promise: Promise.resolve({ok: true})} as never);
  phone = createAppStore();
  phone.operations.setConnected(true);
  phone.operations.setUserLoggedIn(true);
  phone.operations.setDefaultSenderEmail('records@north.example');
  // The modal sends the id of this event, so the check after the wait finds the same event open
  // and reads the content a second time.
  phone.dispatch(setScenario({...codeBlue({}), patient_scenario_id: 'a', ownerId: 7}));
});

/**
 * Holds for one mail; the one after it succeeds again. The rejected promise is made only when the
 * mail is sent, so it doesn't exist before there is a handler for it.
 */
const refuse = (status: number, data = '') =>
  send.mockImplementationOnce(() => ({promise: Promise.reject({problem: 'CLIENT_ERROR', status, data})}));

async function showForm(form: React.ReactNode): Promise<void> {
  // The asynchronous act lets the promise with the users settle, so that their addresses are there
  // before the first letter is typed.
  await act(async () =>
    show(
      <Provider store={phone.store as never}>
        <LayerHost>{form}</LayerHost>
      </Provider>,
    ),
  );
}

test('a refused mail keeps what was filled in, also while the sheet is closed, and goes out again', async () => {
  const sheet = (visible: boolean) => (
    <EmailDocumentModal visible={visible} onCancel={() => undefined} readDocument={() => document} />
  );
  await showForm(sheet(true));
  await type('MailAddress', 'BOB');
  // Suggestions respect letter case, so "BOB" finds nobody, while "north" is part of both
  // addresses.
  expect(buttons()).not.toContain('bob@north.example');
  await type('MailAddress', 'north');
  expect(buttons()).toEqual(expect.arrayContaining(['ann@north.example', 'bob@north.example']));
  await press('bob@north.example');
  await type('MailSubject', 'Bed 4');
  // The label shows the format in force, so this press switches from HTML to plain text and leads
  // to plain_text: true below.
  await press('HTML Format.');

  // The answer doesn't contain "data", so it counts as refused and not as noData.
  refuse(400, 'Not a valid email');
  await press('SEND');
  expect(pageText()).toContain('Verify Email And Try Again');
  await press('SEND');
  expect(pageText()).toContain('Email has been sent');
  expect(send).toHaveBeenCalledTimes(2);
  expect(send).toHaveBeenLastCalledWith({
    patient_scenario_id: 'a',
    to_email: 'bob@north.example',
    plain_text: true,
    subject: 'Bed 4',
    content: {preNih: null, postNih: null, data: document, addAttachment: false},
  });
  await press('SEND ANOTHER EMAIL');
  // Starting another mail clears only the outcome; the chosen format is still there.
  expect(buttons()).toContain('Text Format.');
});

test('the document of a code goes out with a PDF', async () => {
  await showForm(<EmailDocumentScreen eventDocument={document} scenarioId="a" />);
  await press('Send Email');
  const {content} = send.mock.lastCall![0];
  expect(content).toMatchObject({addAttachment: true, preNih: undefined, data: document});
});

test('an expired sign-in is asked for anew, and what was filled in comes back', async () => {
  await showForm(<EmailDocumentScreen eventDocument={document} scenarioId="a" />);
  refuse(401, 'token is expired');
  await type('MailSubject', 'Bed 4');
  await press('Send Email');
  expect(pageText()).toContain('Session Expired. Must be logged in to email document.');
  expect(buttons()).not.toContain('Send Email');
  // Stands in for the new sign-in: the hindrance goes away and the form is drawn again with its
  // subject.
  act(() => void phone.operations.setTokenExpired(false));
  await press('Send Email');
  expect(send.mock.lastCall![0]).toMatchObject({subject: 'Bed 4'});
});
