/*
 * Drives the request for the patient list with a stubbed API and fake timers: repeated attempts,
 * one request at a time, and answers that arrive after the session has changed. userWith signs a
 * user in with a connected record system and queues the answers, which the requests use up in
 * order. Advancing the timers asynchronously lets waiting promises settle along with the timers.
 */
import {ExternalPatientApi} from '@/core/requests/externalPatients';
import {createAppStore} from '@/shell/testing';

const hits = [{lastname: 'Ng'}, null, {lastname: 'Abe'}]; // some servers leave an empty place

/** A user of a hospital with a record system, whose answers come one by one. */
function userWith(answers: object[], features = ['EMRShowAllPatients']) {
  const app = createAppStore();
  const {dispatch, operations} = app;
  operations.setFeatureAdminData(features);
  operations.setUserLoggedIn(true);
  operations.setEmrConnection(true);
  dispatch({type: 'SET_API_TOKEN', payload: 'ann'});
  // The reset removes calls and queued answers that an earlier test may have left on the same
  // method.
  const asked = jest.spyOn(ExternalPatientApi, 'getPatientList').mockReset();
  answers.forEach((answer) => asked.mockResolvedValueOnce(answer as never));
  return {...app, asked, emr: () => app.getState().emr};
}

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('a list that fails is asked for again until it comes', async () => {
  const {operations, asked, emr} = userWith([{ok: false}, {ok: false}, {ok: true, data: hits}]);
  operations.getPatientList();
  // One millisecond short of a second: the first request has failed, the second is still to come.
  await jest.advanceTimersByTimeAsync(999);
  expect([asked.mock.calls.length, emr().listStatus]).toEqual([1, 'ERROR']);
  expect(emr().statusMessage).toMatch('Trying again');
  await jest.advanceTimersByTimeAsync(10_000);
  expect(asked).toHaveBeenCalledTimes(3);
  // The empty place is gone and the names are sorted.
  expect(emr()).toMatchObject({
    listStatus: 'SUCCESS',
    statusMessage: '',
    patientList: [{lastname: 'Abe'}, {lastname: 'Ng'}],
  });
});

test('the list is asked for once at a time, and the old one stays until the new one comes', async () => {
  let answer!: (result: object) => void;
  const {operations, asked, emr} = userWith([{ok: true, data: hits}]);
  operations.getPatientList();
  await jest.advanceTimersByTimeAsync(0);
  // The promise stays open until answer is called, which keeps this request under way during the
  // next two calls.
  asked.mockReturnValueOnce(new Promise((resolve) => (answer = resolve as never)));
  operations.getPatientList();
  operations.getPatientList();
  // One call for the first list and one for the second; the last call adds none. Both old patients
  // are still there.
  expect([asked.mock.calls.length, emr().patientList.length]).toEqual([2, 2]);
  answer({ok: true, data: [{lastname: 'Berg'}]});
  await jest.advanceTimersByTimeAsync(0);
  expect(emr().patientList).toEqual([{lastname: 'Berg'}]);
  asked.mockResolvedValueOnce({ok: true, data: []});
  operations.getPatientList();
  // With the answer in, the way is free for another request.
  expect(asked).toHaveBeenCalledTimes(3);
});

test('a record system that stays away is asked less and less often, by the next user at once again', async () => {
  const {operations, asked} = userWith([]);
  asked.mockResolvedValue({ok: false});
  operations.getPatientList();
  await jest.advanceTimersByTimeAsync(10 * 60_000);
  // Asking every second would make about 600 requests in these ten minutes.
  expect(asked.mock.calls.length).toBeLessThan(20);
  operations.forgetPatients();
  asked.mockClear();
  operations.getPatientList();
  await jest.advanceTimersByTimeAsync(1000);
  // The request itself and its first repetition: forgetting the patients has also reset the long
  // wait.
  expect(asked).toHaveBeenCalledTimes(2);
  operations.forgetPatients();
});

test('a list that arrives after the session was renewed counts', async () => {
  const {operations, dispatch, emr} = userWith([{ok: true, data: hits}]);
  operations.getPatientList();
  // The token changes while the answer is on its way, but the user stays the same, unlike after
  // signing out.
  dispatch({type: 'SET_API_TOKEN', payload: 'ann, renewed'});
  await jest.advanceTimersByTimeAsync(0);
  expect(emr().listStatus).toBe('SUCCESS');
});

test('without a connection it waits for one', async () => {
  const {operations, asked} = userWith([{ok: true, data: hits}]);
  operations.setConnected(false);
  operations.getPatientList();
  await jest.advanceTimersByTimeAsync(3000);
  expect(asked).not.toHaveBeenCalled();
  operations.setConnected(true);
  // Nobody asks for the list again; the call made offline is carried out within a second of the
  // connection's return.
  await jest.advanceTimersByTimeAsync(1000);
  expect(asked).toHaveBeenCalledTimes(1);
});

test('who may not see all patients gets no list', () => {
  // The feature that userWith grants by default is replaced by another one.
  const {operations, asked, emr} = userWith([], ['CodeBlueAudio']);
  operations.getPatientList();
  expect([asked.mock.calls.length, emr().listStatus]).toEqual([0, 'EMPTY']);
});

test('whoever signs in next sees none of the last user’s patients, not even late ones', async () => {
  const {operations, emr} = userWith([{ok: true, data: hits}]);
  operations.setFullPatient({patient_id: '1'});
  operations.setEmrPatient({patient_id: '1'});
  operations.getPatientList();
  // Signing out is not awaited, so the list's answer is still under way when it begins and arrives
  // while the timers advance.
  void operations.signOut();
  await jest.advanceTimersByTimeAsync(5000);
  expect(emr()).toMatchObject({patientList: [], fullPatient: null, emrPatient: null, listStatus: 'EMPTY'});
});
