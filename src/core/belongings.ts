/**
 * Says whose each thing on the phone is. When another person, hospital or event comes, only what is named here stays.
 * Every other field begins anew.
 */
import {logFailure} from './logger';
import {storeRemove, storeSet} from './storage';
import {StorageKeys} from './storageKeys';
import type {Operation, StoreState} from './store';

/**
 * The phone's are also requests that are under way, and the way back from the screen on display. The session's go with a
 * sign-out; all else waits for the next sign-in, as it does across a restart.
 */
export type Holder = 'phone' | 'event' | 'person' | 'hospital' | 'session';
type Holders = Holder | readonly Holder[];

type Slices = {
  [Slice in keyof StoreState]?: Holders | {[Field in keyof StoreState[Slice]]?: Holders};
};

interface Setting {
  key: string;
  of: Holder;
}

/**
 * With its line here, a field of the user's state outlives a sign-out and a restart. The phone keeps it as JSON. It is a
 * number, a text or a switch.
 */
export const settings: {readonly [Field in keyof StoreState['user']]?: Setting} = {
  TouchIdEnabled: {key: StorageKeys.TOUCH_ID_ENABLED, of: 'person'},
  EmrConnection: {key: StorageKeys.EMR_CONNECTION, of: 'hospital'},
};

const settingsBy = (name: (field: string, setting: Setting) => string): Record<string, Holder> =>
  Object.fromEntries(Object.entries(settings).map(([field, one]) => [name(field, one), one.of]));

/** Runs after each action. */
export function keepSettings(user: StoreState['user'], before: StoreState['user']): void {
  if (user === before) return;
  for (const [name, {key}] of Object.entries(settings)) {
    const value = user[name as keyof typeof user];
    if (value === before[name as keyof typeof user]) continue;
    storeSet(key, JSON.stringify(value)).catch((error) => logFailure(`Could not keep ${key}`, error));
  }
}

/**
 * Without features nobody is asked whether the patient is a child. So a colleague's features stay until the user's own
 * ones come.
 */
const FEATURES = ['person', 'hospital'] as const;

const slices: Slices = {
  scenario: 'event',
  timer: 'event',
  sepsisTimer: 'event',
  heartAttackTimer: 'event',
  indexedDB: 'phone',
  user: {
    ...settingsBy((field) => field),
    UserId: 'person',
    CurrentUser: 'session',
    FirstName: 'person',
    LastName: 'person',
    Title: 'person',
    Organization: 'person',
    userRoles: 'session',
    CurrentEULA: 'session',
    PinSet: 'session',
    FailedPinAttempts: 'person',
    UnverifiedEntityUser: 'session',
    NotifyUnverifiedEntityUser: 'session',
    EmrSendingScenarioIds: 'session',
    userInfoLoaded: 'session',
    debriefConfigured: 'session',
    FeatureAccess: FEATURES,
    Entity: 'hospital',
    SepsisMetadata: 'hospital',
    StrokeMetadata: 'hospital',
    HeartAttackMetadata: 'hospital',
    PALSMetadata: 'hospital',
    CodeDoses: 'hospital',
    UserLoggedIn: 'phone',
    TouchIdAvailable: 'phone',
    TouchIdLaunchAtLogin: 'phone',
    CurrentScenario: 'phone',
  },
  events: {
    // each event is its owner's: `updateListsAtSignIn` keeps them apart
    active: 'phone',
    archived: 'phone',
    records: 'phone',
    isCreatingScenario: 'phone',
    patientModalVisible: 'event',
    newScenarioType: 'person',
    eventsView: 'person',
    archivedView: 'person',
  },
  notice: {
    notifications: 'person',
    selectedNotice: 'person',
    initialNotice: 'person',
    showNoticeTray: 'session',
  },
  emr: {
    fullPatient: 'person',
    // a form that may be open, as it was typed
    unsavedPatient: 'person',
    unsavedWeight: 'person',
    unsavedOf: 'person',
    newPatient: 'person',
  },
  teams: {members: 'person', membersOf: 'person'},
  socket: {
    open: 'phone',
    socketType: 'event',
    socketUsers: 'event',
    following: 'event',
    hasShownLatest: 'event',
    handoffInitiated: 'event',
    handoffAskedOf: 'event',
    handoffRequesters: 'event',
    handoffAcceptedFor: 'event',
    handoffAskedAgain: 'event',
    handedOver: 'event',
    handoffEnabled: 'event',
    handoffInProcess: 'event',
    isPriorOwner: 'event',
  },
  app: {
    booting: 'phone',
    firstLaunch: 'phone',
    connected: 'phone',
    badConnection: 'phone',
    entriesNotKept: 'phone',
    token: 'phone',
    tokenValid: 'phone',
    fcmToken: 'phone',
    pushAddress: 'phone',
    outbox: 'phone', // each is its user's
    unfinished: 'phone', // likewise
    keymap: 'phone',
    ssoLogin: 'phone',
    quickLogins: 'phone',
    previousUser: 'phone',
    backgroundTimestamp: 'phone',
    history: 'phone',
    navArray: 'phone',
    lastRoute: 'phone',
    currentScreen: 'phone',
    lastPatientRoute: 'phone',
    lastActivePage: 'phone',
    inviteLastPage: 'phone',
    documentLastPage: 'phone',
    backButtonTarget: 'phone',
    loggingEnabled: 'person',
    tokenExpired: 'person',
    unsavedWarning: 'person',
    cbQuickLaunched: 'event',
    quickLaunchedFrom: 'event',
    disableActiveTab: 'event',
    eventSeenAt: 'event',
    eventWhenLeft: 'event',
    hideFooter: 'event',
    loadingEventGuid: 'event',
  },
};

const stored: {[Key in keyof typeof StorageKeys]?: Holders} = {
  FIRST_LAUNCH: 'phone',
  LAST_VERSION_USED: 'phone',
  SSO_LOGIN: 'phone',
  USER_QUICK_LOGINS: 'phone',
  PREVIOUS_USER: 'phone',
  USER_TOKEN: 'phone',
  LEFT_SESSIONS: 'phone',
  PUSH_ADDRESS: 'phone',
  TOUCH_ID_AVAILABLE: 'phone',
  KEY_MAP: 'phone',
  ACTIVE_EVENTS: 'phone',
  ARCHIVED_EVENTS: 'phone',
  EVENT_RECORD: 'phone',
  UNFINISHED_ENTRIES: 'phone',
  UNREAD_NEWS: 'phone',
  OUTBOX: 'phone',
  OUTBOX_CONTENT: 'phone',
  USER_INFO: 'person',
  USER_PIN: 'session',
  FAILED_PIN_ATTEMPTS: 'person',
  LOCAL_NOTICE_MAP: 'person',
  USER_NOTIFICATIONS: 'person',
  DEVICE_LOG_ENTRY: 'person',
  DEVICE_LOG_ENTRY_SIZE: 'person',
  EXPIRATION_DATE: 'person',
  FEATURE_ACCESS: FEATURES,
  SET_AUDIO_AVAILABLE: FEATURES,
  SEPSIS_METADATA: 'hospital',
  STROKE_METADATA: 'hospital',
  HEARTATTACK_METADATA: 'hospital',
  PALS_METADATA: 'hospital',
  CODE_DOSES: 'hospital',
};

const isOf = (holders: Holders | undefined, staying: readonly Holder[]): boolean =>
  [holders ?? []].flat().some((holder) => staying.includes(holder));

/** The state with the start values of whatever isn't held by one of these. */
export function withOnly(staying: readonly Holder[], state: StoreState, start: StoreState): StoreState {
  const entries = Object.entries(start).map(([name, startSlice]) => {
    const slice = name as keyof StoreState;
    const holders = slices[slice];
    if (typeof holders !== 'object' || Array.isArray(holders))
      return [slice, isOf(holders as Holders, staying) ? state[slice] : startSlice];
    const kept = Object.entries(state[slice]).filter(([field]) =>
      isOf((holders as Record<string, Holders>)[field], staying),
    );
    return [slice, {...startSlice, ...Object.fromEntries(kept)}];
  });
  return Object.fromEntries(entries);
}

function removeStored(isGone: (holders: Holders | undefined) => boolean): void {
  const named = Object.entries(StorageKeys).map(([name, key]) => [key, stored[name as keyof typeof stored]]);
  const holders: Record<string, Holders | undefined> = {
    ...Object.fromEntries(named),
    ...settingsBy((_field, {key}) => key),
  };
  for (const key of Object.keys(holders)) {
    if (!isGone(holders[key])) continue;
    storeRemove(key).catch((error) => logFailure(`Could not remove ${key}`, error));
  }
}

/** What the phone has stored goes with it. Keys that an id follows are for their writers to remove. */
export const beginWithOnly =
  (...staying: Holder[]): Operation =>
  (dispatch) => {
    dispatch({type: 'BEGIN_WITH_ONLY', payload: staying});
    removeStored((holders) => !isOf(holders, staying));
  };

/** Runs at a sign-out. */
export const forgetSession = (): Operation => (dispatch) => {
  dispatch({type: 'BEGIN_WITH_ONLY', payload: ['phone', 'event', 'person', 'hospital']});
  removeStored((holders) => isOf(holders, ['session']));
};
