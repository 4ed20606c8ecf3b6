/** Names under which the phone keeps its values. Installed phones hold values under them: they never change. */
export const StorageKeys = {
  /** E-mail of the last signed-in user. */
  PREVIOUS_USER: 'LAST_LOGIN',
  USER_INFO: 'USER_INFO',
  KEY_MAP: 'KEY_MAP',
  /** Encrypted. */
  USER_TOKEN: 'USER_TOKEN',
  /** Encrypted: tokens of sessions that users have left, until the server has ended them. */
  LEFT_SESSIONS: 'LEFT_SESSIONS',
  /** Whose push messages come to this phone, as the server knows it. */
  PUSH_ADDRESS: 'PUSH_ADDRESS',
  /** "false" once the app has started before. */
  FIRST_LAUNCH: 'FIRST_TIME',
  SSO_LOGIN: 'SSO_LOGIN',
  /** Encrypted. */
  USER_PIN: 'USER_PIN',
  TOUCH_ID_AVAILABLE: 'TOUCH_ID_AVAILABLE',
  TOUCH_ID_ENABLED: 'TOUCH_ID_ENABLED',
  FAILED_PIN_ATTEMPTS: 'FAILED_PIN_ATTEMPTS',
  LAST_VERSION_USED: 'LAST_VERSION_USED',
  FACILITY_NAMES: 'FACILITY_NAMES',
  ENTITY_FACILITIES: 'ENTITY_FACILITIES',
  ENTITY_TRANS_FACILITIES: 'ENTITY_TRANS_FACILITIES',
  DEFAULT_SENDER_EMAIL: 'DEFAULT_SENDER_EMAIL',
  SEPSIS_METADATA: 'SEPSIS_METADATA',
  STROKE_METADATA: 'STROKE_METADATA',
  HEARTATTACK_METADATA: 'HEARTATTACK_METADATA',
  PALS_METADATA: 'PALS_METADATA',
  /** Older tables of doses, which children who are being treated keep. */
  CODE_DOSES: 'CODE_DOSES',
  EMR_CONNECTION: 'EMR_CONNECTION',
  /** "MM/DD/YYYY", UTC. */
  EXPIRATION_DATE: 'EXPIRATION_DATE',
  /** Whether the account has the spoken prompts of a code. */
  SET_AUDIO_AVAILABLE: 'SET_AUDIO_AVAILABLE',
  AUDIO_AVAILABLE: 'AUDIO_AVAILABLE',
  USER_QUICK_LOGINS: 'USER_QUICK_LOGINS',
  PHONE_NUMBERS: 'PHONE_NUMBERS',
  ACTIVE_EVENTS: 'ACTIVE_EVENTS',
  ARCHIVED_EVENTS: 'ARCHIVED_EVENTS',
  /** Followed by an event's local id: what the server may lack of it. */
  EVENT_RECORD: 'EVENT_RECORD___',
  /** Photos, messages to the team and requests for help that the server has not got yet. */
  OUTBOX: 'OUTBOX',
  /** Followed by the name of one: its picture, or its text, which is encrypted. */
  OUTBOX_CONTENT: 'OUTBOX_CONTENT___',
  /** What is typed and not finished. */
  UNFINISHED_ENTRIES: 'UNFINISHED_ENTRIES',
  /** News of events, such as what was not saved, until its user has read it. */
  UNREAD_NEWS: 'UNREAD_NEWS',
  FEATURE_ACCESS: 'FEATURE_ACCESS',
  LOCAL_NOTICE_MAP: 'LOCAL_NOTICE_MAP',
  USER_NOTIFICATIONS: 'USER_NOTIFICATIONS',
  /** These two are followed by an event's local id. */
  DEVICE_LOG_ENTRY: 'DEVICE_LOG_ENTRY___',
  DEVICE_LOG_ENTRY_SIZE: 'DEVICE_LOG_ENTRY_SIZE___',
} as const;

/** What lies under these says itself whose it is. */
const OF_EVERYBODY = [
  StorageKeys.EVENT_RECORD,
  StorageKeys.OUTBOX,
  StorageKeys.UNFINISHED_ENTRIES,
  StorageKeys.UNREAD_NEWS,
  StorageKeys.LEFT_SESSIONS,
] as const;

/** A key may be followed by a name. */
export const isOfEverybody = (key: string): boolean => OF_EVERYBODY.some((one) => key.startsWith(one));

/** The kinds of event. There is no 4. */
export const CareTypeIds = {
  SEPSIS_CARE_TYPE_ID: 1,
  STROKE_CARE_TYPE_ID: 2,
  CODE_BLUE_CARE_TYPE_ID: 3,
  HEART_ATTACK_CARE_TYPE_ID: 5,
  SEPSIS_EMR_CARE_TYPE_ID: 6,
} as const;

/** The reminders that an event can have, one of each. */
export const NoticeSlotKeys = {
  HEART_ATTACK_30_MINUTE: 'HEART_ATTACK_30_MINUTE',
  HEART_ATTACK_60_MINUTE: 'HEART_ATTACK_60_MINUTE',
  HEART_ATTACK_90_MINUTE: 'HEART_ATTACK_90_MINUTE',
  SEPSIS_THREE_HOUR_NOTICE: 'SEPSIS_THREE_HOUR_NOTICE',
  SEPSIS_SIX_HOUR_NOTICE: 'SEPSIS_SIX_HOUR_NOTICE',
  STROKE_NORMAL_NOTICE: 'STROKE_NORMAL_NOTICE',
  STROKE_FOUR_HOUR_NOTICE: 'STROKE_FOUR_HOUR_NOTICE',
} as const;

export type NoticeSlot = keyof typeof NoticeSlotKeys;
