/** What the app remembers from its last run, in the order in which it is read. */
import {setPALSMetadata} from '@/account/user/doses';
import {endLeftSessions} from '@/account/user/leftSessions';
import {startUserState} from '@/account/user/state';
import {
  keepCodeDoses,
  setFailedPinAttempts,
  setHeartAttackMetadata,
  setSepsisMetadata,
  setStrokeMetadata,
} from '@/account/user/setters';
import {setFirstLaunch, setQuickLogins, setSsoLogin, setUnsavedWarning} from '@/core/app/setters';
import {hasUnsavedEvents} from '@/core/app/unsaved';
import {settings} from '@/core/belongings';
import {loadUnreadNews, type StoredNews} from '@/core/eventNews';
import {checkedAnswers, isRecord, recordsOf} from '@/core/fromOutside';
import {Logger} from '@/core/logger';
import {setInitialNotice, setUserNotification} from '@/core/notices/operations';
import type {UserNotification} from '@/core/notices/state';
import {RequestQueue, type KeyMapEntry} from '@/core/queue';
import {LocalNoticeScheduler} from '@/core/reminders';
import {dispatch, getState} from '@/core/runtime';
import {storeSet} from '@/core/storage';
import {StorageKeys} from '@/core/storageKeys';
import {loadRecords, withLocalId} from '@/scenariomodel/events/records';
import type {EventListEntry} from '@/scenariomodel/events/state';
import {loadOutbox, type Waiting} from '@/scenariomodel/outbox';
import type {KeptEntry} from '@/scenariomodel/unfinished';

import {checkLastVersion} from './lastVersion';
import {flag, like, list, number, record, records, text, type Reader} from './readers';
import {refreshTouchIdAvailable} from './sensor';

export interface StartupEntry {
  key: string;
  /** Makes the value from its stored text. If it gives undefined, the entry is skipped and the text stays stored. */
  read: Reader<any>;
  encrypted?: boolean;
  present: (value: any) => unknown;
  absent?: () => unknown;
}

function entry<T>(
  key: keyof typeof StorageKeys,
  read: Reader<T>,
  present: (value: T) => unknown,
  absent?: () => unknown,
): StartupEntry {
  return {key: StorageKeys[key], read, present, absent};
}

const storeFalse = (key: keyof typeof StorageKeys) => () => storeSet(StorageKeys[key], 'false');

/** Whose the phone is goes into the state only: another tab of a browser may be storing somebody else. */
export const StartupLoadTable: readonly StartupEntry[] = [
  // This comes first: on a new phone it clears the storage, and nothing below finds anything.
  entry('LAST_VERSION_USED', text, checkLastVersion, () => checkLastVersion()),
  entry('FIRST_LAUNCH', flag, (value) => dispatch(setFirstLaunch(value)), storeFalse('FIRST_LAUNCH')),
  entry('SSO_LOGIN', flag, (value) => dispatch(setSsoLogin(value)), storeFalse('SSO_LOGIN')),
  entry('USER_NOTIFICATIONS', records<UserNotification>, loadUserNotifications),
  // This comes before the lists of events, which add the pairs that it lacks.
  entry('KEY_MAP', records<KeyMapEntry>, (map) => RequestQueue.setKmap(map)),
  entry('ACTIVE_EVENTS', records<EventListEntry>, loadEvents('SET_EVENT_ACTIVE')),
  entry('ARCHIVED_EVENTS', records<EventListEntry>, loadEvents('SET_EVENT_ARCHIVED')),
  entry('OUTBOX', records<Waiting>, (stored) => dispatch(loadOutbox(stored))),
  entry('UNFINISHED_ENTRIES', records<KeptEntry>, (payload) => dispatch({type: 'SET_UNFINISHED', payload})),
  entry('UNREAD_NEWS', records<StoredNews>, loadUnreadNews),
  entry('LOCAL_NOTICE_MAP', record, (map) => LocalNoticeScheduler.setMap(map)),
  entry('PREVIOUS_USER', text, (payload) => dispatch({type: 'SET_PREVIOUS_USER', payload})),
  entry('USER_INFO', record, (info) => dispatch({type: 'SET_USER_INFO', payload: info as never})),
  // Each record has its own key. Nothing is stored under this one.
  entry('EVENT_RECORD', text, loadUnsent, loadUnsent),
  entry('SEPSIS_METADATA', record, (value) => dispatch(setSepsisMetadata(value))),
  entry('STROKE_METADATA', record, (value) => dispatch(setStrokeMetadata(value))),
  entry('HEARTATTACK_METADATA', record, (value) => dispatch(setHeartAttackMetadata(value))),
  entry('CODE_DOSES', record, (value) => dispatch(keepCodeDoses(value))), // before the newest table
  entry('PALS_METADATA', record, (value) => dispatch(setPALSMetadata(value))),
  entry('USER_QUICK_LOGINS', list, (logins) => dispatch(setQuickLogins(logins))),
  {...entry('USER_TOKEN', text, loadToken), encrypted: true},
  {...entry('LEFT_SESSIONS', list, endLeftSessions), encrypted: true},
  entry('PUSH_ADDRESS', text, (payload) => dispatch({type: 'SET_PUSH_ADDRESS', payload})),
  entry('FAILED_PIN_ATTEMPTS', number, (count) => dispatch(setFailedPinAttempts(count))),
  ...Object.entries(settings).map(settingEntry),
  entry('TOUCH_ID_AVAILABLE', text, refreshTouchIdAvailable, () => refreshTouchIdAvailable()),
  entry('SET_AUDIO_AVAILABLE', text, () => undefined, storeFalse('SET_AUDIO_AVAILABLE')),
];

function settingEntry([field, {key}]: [string, {key: string}]): StartupEntry {
  const read = like(startUserState[field as keyof typeof startUserState]);
  return {key, read, present: (value) => dispatch({type: 'SET_SETTINGS', payload: {[field]: value}})};
}

function loadToken(payload: string): void {
  RequestQueue.setToken(payload);
  dispatch({type: 'SET_API_TOKEN', payload});
}

/** Puts the events into the state only, because they are already stored. */
function loadEvents(type: 'SET_EVENT_ACTIVE' | 'SET_EVENT_ARCHIVED') {
  return (stored: EventListEntry[]): void => {
    const payload = stored.filter(({scenario}) => isRecord(scenario)).map(checkedEvent);
    dispatch({type, payload});
  };
}

async function loadUnsent(): Promise<void> {
  await dispatch(loadRecords(true));
  if (hasUnsavedEvents(getState().events)) dispatch(setUnsavedWarning(true));
}

/** Fills in what an older version has left out. */
const checkedEvent = ({scenario, ...entry}: EventListEntry): EventListEntry => ({
  ...entry,
  scenario: withLocalId({
    ...scenario,
    answers: checkedAnswers(scenario.answers),
    custom: isRecord(scenario.custom) ? scenario.custom : {},
    transferHistory: recordsOf(scenario.transferHistory),
  }),
});

/** Adds the notification that has opened the app to the stored list. */
function loadUserNotifications(stored: UserNotification[]): void {
  const {initialNotice} = getState().notice;
  Logger.logDebug(`${stored.length} stored notifications`);
  if (initialNotice) {
    dispatch(setInitialNotice(null));
    dispatch(setUserNotification([...stored, initialNotice as UserNotification]));
  } else {
    dispatch(setUserNotification(stored));
  }
}
