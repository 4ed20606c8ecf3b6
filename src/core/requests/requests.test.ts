/*
 * Checks what the request functions hand to the queue, without sending anything.
 * `RequestQueue.add` is replaced by a spy, and the tests read the recorded calls: the table
 * compares the request itself, the last test the priority, the retry flag and the callback. The
 * calls are cleared after each test, because the checks count from the first one.
 */
import {RequestQueue} from '@/core/queue';

import {FacilityApi} from './facility';
import {ScenarioApi} from './scenarios';
import {UserApi} from './users';

const add = jest.spyOn(RequestQueue, 'add').mockImplementation((request) => request as never);
afterEach(() => add.mockClear());

/**
 * Written out here and not imported from the catalogue, so that a changed field name there makes
 * the tests fail.
 */
const LOCAL = {localValues: ['patient_scenario_id']};
const id = 'patient_scenario_id';

// Each row holds a name, the call, method and path, the payload, and further options of the
// request. Server ids, such as 42, must come without `localValues`.
test.each<[string, () => unknown, string, Record<string, unknown> | undefined, object?]>([
  [
    'a photo, with what is usual',
    () => ScenarioApi.saveDocumentImage('a', 'image'),
    'POST patient/scenario/image',
    {[id]: 'a', image: 'image', image_number: 0, file_type: 'jpg'},
    LOCAL,
  ],
  [
    'completed events of the hospital',
    () => ScenarioApi.getEntityCompletedScenarios('2024-03-05'),
    'POST /patient/scenario/query',
    {
      statuses: ['complete', 'inactive', 'archive'],
      start_date: '2024-03-05',
      show_outcomes: true,
      use_json: true,
      with_entity: true,
    },
  ],
  [
    'an event by its server id',
    () => ScenarioApi.getScenario(42),
    'GET /patient/scenario/value/extended',
    {[id]: 42},
  ],
  [
    'a push to one user',
    () => UserApi.sendNotificationByUserId(7, 'Title', 'Body', 'EVENT_ADD', 'a'),
    'POST notification/push',
    {target_ids: [7], title: 'Title', body: 'Body', type: 'EVENT_ADD', [id]: 'a'},
    {...LOCAL, awaitsSignIn: true},
  ],
  [
    'the user, with the versions of the protocols',
    () => UserApi.info(),
    'GET /user',
    {
      sepsis_metadata_version: 5,
      stroke_metadata_version: 5,
      heartattack_metadata_version: 3,
      pals_metadata_version: 1,
    },
  ],
  ['the list of definitions', () => FacilityApi.getScenarios(), 'GET /scenarios?all=true', undefined],
  [
    'a link to a patient',
    () => FacilityApi.linkExternalPatient('S', 'P', 'E'),
    'PUT /external/patient/link',
    {system: 'S', patient_id: 'P', external_id: 'E'},
  ],
])('%s', (_name, call, sent, payload, more = {}) => {
  call();
  const [method, endPoint] = sent.split(' ');
  // `toEqual` treats an undefined field like a missing one, so a request without a payload passes
  // too. An unexpected option that is set, such as `lasting: true`, fails.
  expect(add.mock.calls[0]![0]).toEqual({method, endPoint, payload, onRetrying: undefined, ...more});
});

test('sign-in goes first, the check of the token gives up early, and the rest waits its turn', () => {
  const onRetrying = jest.fn();
  UserApi.login('ann@north.example', 'secret', undefined, '1.0', 'ios');
  UserApi.validateToken(onRetrying);
  UserApi.agreeEULA();
  expect(add.mock.calls.map(([, priority, retry]) => [priority, retry])).toEqual([
    [true, undefined],
    [undefined, false],
    [undefined, undefined],
  ]);
  // The portal argument was left out, so the fixed `false` has to survive.
  expect(add.mock.calls[0]![0].payload).toEqual({
    email: 'ann@north.example',
    password: 'secret',
    app_version: '1.0',
    platform: 'ios',
    portal: false,
  });
  expect(add.mock.calls[1]![0].onRetrying).toBe(onRetrying);
});
