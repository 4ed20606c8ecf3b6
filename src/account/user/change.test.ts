/*
 * Checks which fields of the state and which stored values outlive a change of person or hospital,
 * and a sign-out. The tests fill a state with values that differ from the start, run an operation,
 * and compare the outcome with what withOnly yields for the holders that should stay. For the
 * storage, leftBy writes one marker under each key and reports the keys that still hold it
 * afterwards.
 */
import {beginWithOnly, withOnly, type Holder} from '@/core/belongings';
import {storeGetMany, storeSet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import type {Operation, StoreState} from '@/core/store';
import {createAppStore} from '@/shell/testing';

import {changeHospital, changePerson} from './change';
import {signOut} from './logout';

const EVERYBODY: Holder[] = ['phone', 'event', 'person', 'hospital', 'session'];

/** Whatever goes with each change. A new field stands here, or in the table of what stays. */
const NOBODYS: Partial<Record<keyof StoreState, string>> = {
  checklists: 'sepsis docContent docVisible docInfo docError',
  analytics:
    'dateType screeningPeriod startDate endDate targetScenario targetEntity subEntities outMessage bundleEvents ' +
    'outcomes infections scenarioCounts scenarioDayCounts txScreeningCompliance preNihScores codeblue sepsisLoad ' +
    'strokeLoad codeblueLoad dataTableData sepsisReport strokeReport dataTableLoad dataTableVisible reportFilter ' +
    'xlsxStatus xlsxError cbReportVisible strokeReportVisible resuscitationTypeFilter patientTypeFilter',
  audit: 'scenarios',
  portalscenario: 'lastUpdate isRefreshing scenarios current',
  activecs: 'modalVisible page pageHistory answers initials room facility',
  cseditor:
    'list id name active version editorParentID editorVisible editorNode nodes actions json jsonVisible saveStatus',
  reset: 'password confirmPassword status message',
  confirm: 'status message complete',
  events:
    'activeStatus activeOffset lastActiveSync archivedStatus archivedOffset lastArchiveSync emrPatientLatestScenario',
  user: 'FacilityNames EntityFacilities EntityTransFacilities DefaultSenderEmail refreshCBDocument',
  app: 'loginLoading',
  teams:
    'entityUsers loadingEntityUsers externalEntityUsers loadingExternalUsers loadingMembers filtered ' +
    'facilityFilterList facilityFilterId facilityFilterName selectedUser ownershipRequest',
  emr:
    'patientList listStatus statusMessage emrPatient openEmrPatientScenario loadingPatient myPatients patientEvents ' +
    'selectedPatientId loadingAdditional additionalEvents',
};
/**
 * These are the names in StorageKeys, not the keys they stand for.
 */
const NOBODYS_STORED = [
  ...['FACILITY_NAMES', 'ENTITY_FACILITIES', 'ENTITY_TRANS_FACILITIES', 'DEFAULT_SENDER_EMAIL'],
  ...['AUDIO_AVAILABLE', 'PHONE_NUMBERS'],
];

type Slices = Record<string, Record<string, unknown>>;

/** Every field holds something else than at the start. */
function filled(start: StoreState): StoreState {
  // Null becomes an object, 0 becomes 5 and an empty string becomes 'first', so a field put back
  // to its start can be told from one that stayed.
  const other = (value: unknown) => {
    if (typeof value === 'boolean') return !value;
    if (typeof value === 'number') return value + 5;
    return typeof value === 'string' ? `${value}first` : Array.isArray(value) ? ['first'] : {first: 'first'};
  };
  const slices = Object.entries(start as unknown as Slices).map(([name, slice]) => [
    name,
    Object.fromEntries(Object.entries(slice).map(([field, value]) => [field, other(value)])),
  ]);
  return Object.fromEntries(slices);
}

/**
 * Compares by identity: an array or object counts as the same only if it is the very one, not a
 * copy with equal content.
 */
const differing = (one: StoreState, other: StoreState): string[] =>
  Object.entries(one as unknown as Slices).flatMap(([name, slice]) =>
    Object.keys(slice)
      .filter((field) => slice[field] !== (other as unknown as Slices)[name]![field])
      .map((field) => `${name}.${field}`),
  );

let app: ReturnType<typeof createAppStore>;
let start: StoreState;
beforeEach(() => {
  app = createAppStore();
  // A copy of the outer object, because the tests write other slices into the one that getState
  // gives.
  start = {...app.getState()};
});

/** Which of all the values that a phone can store it still has after a change. */
async function leftBy(change: Operation): Promise<string[]> {
  // A key counts as left only while it holds exactly this text, so one that is rewritten drops out
  // just like one that is removed.
  for (const key of Object.values(StorageKeys)) await storeSet(key, 'first');
  app.dispatch(change);
  const stored = new Map(await storeGetMany(Object.values(StorageKeys)));
  return Object.entries(StorageKeys).flatMap(([name, key]) => (stored.get(key) === 'first' ? [name] : []));
}

// With all holders staying, only what belongs to none of them falls back to the start. A new field
// without a holder therefore fails here until NOBODYS names it.
test('somebody has decided of every field, and of all that is stored, with whom it goes', async () => {
  const full = filled(start);
  const nobodys = Object.entries(NOBODYS).flatMap(([slice, fields]) =>
    fields.split(' ').map((field) => `${slice}.${field}`),
  );
  expect(differing(full, withOnly(EVERYBODY, full, start)).sort()).toEqual(nobodys.sort());

  const left = await leftBy(beginWithOnly(...EVERYBODY));
  const gone = Object.keys(StorageKeys).filter((name) => !left.includes(name));
  expect(gone.sort()).toEqual(NOBODYS_STORED.sort());
});

/**
 * The test below sets 12 as the known hospital. So 12 makes a colleague and 'hospital' stays; 13
 * is another one, and null gives no number to compare, so both lose it.
 */
const CHANGES: [string, () => Operation, Holder[]][] = [
  ['a colleague', () => changePerson({entity_id: 12}), ['phone', 'event', 'hospital']],
  ['somebody of another hospital', () => changePerson({entity_id: 13}), ['phone', 'event']],
  ['somebody whose hospital is not known yet', () => changePerson(null), ['phone', 'event']],
  ['the same person in another hospital', () => changeHospital(), ['phone', 'event', 'person', 'session']],
];

test.each(CHANGES)('%s finds nothing of the former one but what stays', async (_who, change, staying) => {
  const full = filled(start);
  // The lists stay as at the start because changeHospital filters them by each entry's scenario,
  // which a filled-in 'first' doesn't have.
  const {active, archived} = start.events;
  Object.assign(app.getState(), full, {
    scenario: start.scenario,
    events: {...full.events, active, archived},
    user: {...full.user, Entity: {entity_id: 12}, CodeDoses: {}},
  });
  // Taken before the dispatch, so the expected state is worked out from the old slices even if the
  // store writes into the same object.
  const before = {...app.getState()};
  app.dispatch(change());
  expect(app.getState()).toEqual(withOnly(staying, before, start));
  // The change may clear more of the storage than beginWithOnly does for the same holders, but
  // nothing may remain that beginWithOnly clears.
  expect(await leftBy(beginWithOnly(...staying))).toEqual(expect.arrayContaining(await leftBy(change())));
});

test('a sign-out leaves all that is not the session’s to the next sign-in, as a restart does', async () => {
  const full = filled(start);
  Object.assign(app.getState(), {user: full.user, notice: full.notice});
  const before = {...app.getState()};
  const left = await leftBy(signOut());
  // 'session' is the one holder left out, so its fields are expected back at their start values.
  const expected = withOnly(['phone', 'event', 'person', 'hospital'], before, start);
  expect(app.getState().notice).toEqual(expected.notice);
  expect(app.getState().user).toEqual({
    ...expected.user,
    UserLoggedIn: false,
    TouchIdLaunchAtLogin: false,
  });
  const changed = Object.keys(StorageKeys).filter((name) => !left.includes(name));
  const written = ['ACTIVE_EVENTS', 'ARCHIVED_EVENTS', 'KEY_MAP'];
  expect(changed.sort()).toEqual([...written, 'PUSH_ADDRESS', 'USER_PIN', 'USER_TOKEN']);
});
