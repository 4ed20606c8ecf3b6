/*
 * Checks what reaches the phone's storage and what comes back: encrypted values, the device log
 * with the problem report made from it, and writes that the phone refuses. Tests often write
 * through one function and look at the raw text through `storeGet`. The store is emptied before
 * each test, and a mock in place of the error log records the calls. For a full phone the
 * platform's `storeSet` is made to fail once.
 */
import * as phone from '@/platform/storage';

import {deviceLogText, logEventToDeviceLog} from './deviceLog';
import {Logger} from './logger';
import {
  encryptedGet,
  encryptedRemove,
  encryptedSet,
  EncryptedAsyncStorage,
  storeClear,
  storeGet,
  storeKeys,
  storeSet,
} from './storage';
import {StorageKeys} from './storageKeys';

beforeAll(() => Logger.setLogLevel(0));
const logged = jest.spyOn(Logger, 'logError').mockImplementation(() => undefined);
beforeEach(async () => {
  await storeClear();
  logged.mockClear();
});
afterEach(() => jest.restoreAllMocks);

test('reads what OpenSSL has encrypted under the same passphrase', async () => {
  // A fixed text, not one just written here. Round trips would still pass if the format changed on
  // both sides; this test would not.
  await storeSet('secret', 'U2FsdGVkX1+NahnldEE/qX+ABEhTtQ5fsGrYwSfIfng=');
  expect(await encryptedGet('secret', 'test-pass')).toBe('café 123');
});

test('a value is hidden anew each time, and both interfaces read it', async () => {
  await encryptedSet(StorageKeys.USER_TOKEN, 'token ✓');
  const first = await storeGet(StorageKeys.USER_TOKEN);
  await new EncryptedAsyncStorage().setItem(StorageKeys.USER_TOKEN, 'token ✓');
  // The same text is stored differently each time, so stored values can't be compared to see
  // whether something has changed.
  expect(await storeGet(StorageKeys.USER_TOKEN)).not.toBe(first);
  expect(await encryptedGet(StorageKeys.USER_TOKEN)).toBe('token ✓');
  expect(await new EncryptedAsyncStorage().getItem(StorageKeys.USER_TOKEN)).toBe('token ✓');
});

// Three depths of damage: no Base64 at all, Base64 without the salted header, and a header with
// its eight-byte salt but only nine bytes after it.
test.each(['not Base64!', btoa('no salted form'), btoa('Salted__12345678too short')])(
  'a damaged value (%s) reads as none',
  async (damaged) => {
    await storeSet('secret', damaged);
    expect(await encryptedGet('secret')).toBeNull();
    expect(logged).toHaveBeenCalledWith('EncryptedAsyncStorage error decrypting ');
  },
);

test('empty text stays empty, and what is no text is refused', async () => {
  await encryptedSet('secret', '');
  expect(await storeGet('secret')).toBe('');
  expect(await encryptedGet('secret')).toBeNull();
  await encryptedSet('number', 1234 as never);
  expect(await storeGet('number')).toBeNull();
  expect(logged).toHaveBeenCalledTimes(2);
});

test('the device log keeps the largest upload of an event, without the patient', async () => {
  const upload = {patient_scenario_id: 'a', patient: {room: '12 "B"'}, initials: 'AB', answers: {1: 'first'}};
  const later = {...upload, room: '12', answers: {1: 'a longer answer'}};
  // Five characters longer than the first upload but 17 shorter than the second, so it must be
  // measured against the largest so far.
  const smaller = {...upload, initials: 'A much longer name', answers: {}};
  for (const each of [upload, later, smaller]) await logEventToDeviceLog(each);
  const {patient_scenario_id, answers} = later;
  expect(JSON.parse((await storeGet(`${StorageKeys.DEVICE_LOG_ENTRY}a`))!)).toEqual({
    ...{patient_scenario_id, answers},
    ...{patient: null, initials: null, room: null},
  });
  // The size kept is that of the upload as it came in, not of the shorter entry with its fields
  // set to null.
  const size = await storeGet(`${StorageKeys.DEVICE_LOG_ENTRY_SIZE}a`);
  expect(Number(size)).toBe(JSON.stringify(later).length);
});

test('a problem report says what happened, but names neither patient nor staff', async () => {
  const user = {id: 7, email: 'ann@north.example', name: 'Ann Lee', title: 'RN'};
  await logEventToDeviceLog({
    patient_scenario_id: 'a',
    patient: {first_name: 'Marsh', dob: '1950-02-01', emr_patient_id: 'P4711'},
    initials: 'A Mar',
    facility: 'North',
    answers: {
      103: {type: 'multiTotalTimer', history: [{answer: 'start', time: '2024-03-05T16:02:00Z'}]},
      301: {
        type: 'shockSequence',
        history: [
          {text: 'Clear and Deliver Shock'},
          {text: 'Clear, said Ann'},
          {text: 'Charge to', value: 200},
        ],
      },
      202: {type: 'medTimer', history: [{startTime: '2024-03-05T16:02:30Z', dosage: '300 mg', user}]},
      501: {type: 'cbStaff', answer: ['Ann Lee']},
      2164: {type: 'boolTimer', answer: 'Tue Feb 06 2024 10:00:00 GMT-0600 (Central Standard Time)'},
      5301: {type: 'dropDownMultiSelect', names: ['Ann Lee']},
      5302: {type: 'freeText', answer: '00471100'},
      EVENT_COMMENTS: [{text: 'Mr Marsh fell', time: '2024-03-05T16:03:00Z', user}],
      EVENT_DOC_COMMENTS: {'202-0': [{text: 'Ann gave it'}]},
      CB_PHOTOS: {photos: [{text: 'Marsh', imageNumber: 3}]},
    },
    endCodeDispostion: {familyNotified: 'Marsh, 555-4711'},
    custom: {vitals: {1: {reading: '120/80', patient_id: 4711}}},
    transferHistory: [{source_user_id: 7, source_user_name: 'Ann Lee'}],
    document: [{question_id: 501, userdata: 'Ann Lee'}],
  });
  const report = await deviceLogText();
  // Fragments catch parts of names too: 'Mar' covers both 'Marsh' and the initials 'A Mar', and
  // 4711 the digits inside '00471100'.
  expect(report).not.toMatch(/Ann|Lee|Mar|1950|4711|north/);
  // What must survive. The user shrinks to an id, and 'Clear, said Ann' leaves an empty object
  // between the known phrases, so the entries keep their places.
  for (const known of [
    '{"startTime":"2024-03-05T16:02:30Z","dosage":"300 mg","user":{"id":7}}',
    '"answer":"Tue Feb 06 2024 10:00:00 GMT-0600',
    '"reading":"120/80"',
    '{"answer":"start","time":"2024-03-05T16:02:00Z"}',
    '[{"text":"Clear and Deliver Shock"},{},{"text":"Charge to","value":200}]',
  ])
    expect(report).toContain(known);
});

test.each([
  StorageKeys.ACTIVE_EVENTS,
  `${StorageKeys.EVENT_RECORD}7___a`, // of a user who is away
  StorageKeys.KEY_MAP,
  StorageKeys.PALS_METADATA,
])('on a full phone %s takes the place of the oldest device log', async (key) => {
  const entry = (day: string) => JSON.stringify({answers: {1: {time: `2024-03-${day}T10:00:00Z`}}});
  // The newer log is stored first and its key sorts first, so only the times inside the entries
  // tell which is oldest.
  await storeSet(`${StorageKeys.DEVICE_LOG_ENTRY}new`, entry('09'));
  await storeSet(`${StorageKeys.DEVICE_LOG_ENTRY}old`, entry('05'));
  await storeSet(`${StorageKeys.DEVICE_LOG_ENTRY_SIZE}old`, '50');
  // Taken before the spy is set, as calls after the refused one must reach the real function.
  const write = phone.storeSet;
  const full = jest.spyOn(phone, 'storeSet').mockRejectedValueOnce(new Error('full'));
  full.mockImplementation(write);
  await storeSet(key, '[1]');
  // The size goes with its log, while the newer log stays.
  expect((await storeKeys()).sort()).toEqual([key, 'DEVICE_LOG_ENTRY___new'].sort());
  full.mockRestore();
});

test('a second try on a full phone never takes the place of a newer value, nor brings back a removed one', async () => {
  const write = phone.storeSet;
  const full = jest.spyOn(phone, 'storeSet').mockRejectedValueOnce(new Error('full'));
  full.mockImplementation(write);
  // Both writes start without waiting for each other. The first is refused, and its second try
  // must not land on top of '[2]'.
  await Promise.all([storeSet(StorageKeys.ACTIVE_EVENTS, '[1]'), storeSet(StorageKeys.ACTIVE_EVENTS, '[2]')]);
  expect(await storeGet(StorageKeys.ACTIVE_EVENTS)).toBe('[2]');
  full.mockRejectedValueOnce(new Error('full'));
  // Here a removal follows the refused write; a second try that ignored it would bring the PIN
  // back.
  await Promise.all([encryptedSet(StorageKeys.USER_PIN, '1234'), encryptedRemove(StorageKeys.USER_PIN)]);
  expect(await storeGet(StorageKeys.USER_PIN)).toBeNull();
  full.mockRestore();
});
