/*
 * Holds the user's part of the store: its shape, its start values and the reducer that changes it.
 * An action's type picks an entry of the table; `into` entries put the payload into one field,
 * while the names and the user info are spread over several. What the phone has kept comes in
 * through `SET_SETTINGS`, laid over the state as it is. A reset leads back to the start values.
 * Nothing is stored or requested here; the setters and their callers do that.
 */
import {into, tableReducer} from '@/core/store';
import type {ProtocolDefinition} from '@/scenariomodel/types';

/** The hospital as the server's user record describes it; more fields arrive than are named here. */
export interface UserEntity {
  entity_id: number;
  name?: string;
  domain?: string;
  children?: unknown[];
  transfer_facilities?: unknown[];
  communications?: unknown[];
  default_send_email?: string;
  /**
   * Lets fields that aren't named above travel along untouched. They are typed as unknown, so code
   * has to check one before using it.
   */
  [field: string]: unknown;
}

/** Who uses the app and what the account may do. Holds no secret. */
export interface UserState {
  UserId: number;
  CurrentUser: string;
  FirstName: string;
  LastName: string;
  Title: string;
  Organization: string;
  /**
   * Null until a first answer brings one. After that an answer without an entity keeps the old
   * one.
   */
  Entity: UserEntity | null;
  userRoles: number[];
  UserLoggedIn: boolean;
  CurrentEULA: boolean;
  FailedPinAttempts: number;
  /**
   * The kind of sensor as text. `canUnlock` compares it with 'Touch ID' and 'Face ID', so another
   * spelling counts as no sensor.
   */
  TouchIdAvailable: string;
  /**
   * Not enough by itself: `canUnlock` also wants a known sensor in `TouchIdAvailable`.
   */
  TouchIdEnabled: boolean;
  TouchIdLaunchAtLogin: boolean;
  FeatureAccess: string[];
  /**
   * Partial, because the start value is an empty record, and null because the setter lets null
   * through. A reader must cope with both.
   */
  SepsisMetadata: Partial<ProtocolDefinition> | null;
  StrokeMetadata: Partial<ProtocolDefinition> | null;
  HeartAttackMetadata: Record<string, unknown> | null;
  /** The hospital's doses for children: {} where it has none of its own, null while the phone doesn't know them. */
  PALSMetadata: Record<string, unknown> | null;
  /** Older ones of children who were already being treated when the newer came, by the event's local id. */
  CodeDoses: Record<string, Record<string, unknown>>;
  FacilityNames: string[];
  EntityFacilities: unknown[];
  EntityTransFacilities: unknown[];
  DefaultSenderEmail: string;
  UnverifiedEntityUser: boolean;
  NotifyUnverifiedEntityUser: boolean;
  EmrConnection: boolean;
  EmrSendingScenarioIds: (string | number)[];
  /** The title of the scene on display. */
  CurrentScenario: string;
  /**
   * Set by `SET_FIRST_PIN_SETUP`. `changesOf` fills it from the server's `pin`, where 0 gives
   * false; it doesn't look at the PIN stored on the phone.
   */
  PinSet: boolean;
  userInfoLoaded: boolean;
  debriefConfigured: boolean;
  refreshCBDocument: boolean;
}

type UserName = {firstName: string; lastName: string; title: string};

/**
 * Names the same things `first` and `last` that `UserName` calls `firstName` and `lastName`. Both
 * payloads go through `named`, so they end in the same three fields.
 */
interface UserInfo {
  userId: number;
  first: string;
  last: string;
  organization: string;
  title: string;
  entity?: UserEntity | null;
}

/**
 * Frozen because a reset hands out this very object: a write to one of its fields would spoil the
 * start values for later resets. The freeze is shallow, so the arrays and records inside must not
 * be changed in place either.
 */
export const startUserState: UserState = Object.freeze({
  UserId: 0,
  CurrentUser: '',
  FirstName: '',
  LastName: '',
  Title: '',
  Organization: '',
  Entity: null,
  userRoles: [],
  UserLoggedIn: false,
  CurrentEULA: false,
  FailedPinAttempts: 0,
  TouchIdAvailable: '',
  TouchIdEnabled: false,
  TouchIdLaunchAtLogin: true,
  FeatureAccess: [],
  SepsisMetadata: {},
  StrokeMetadata: {},
  HeartAttackMetadata: {},
  PALSMetadata: null,
  CodeDoses: {},
  FacilityNames: [],
  EntityFacilities: [],
  EntityTransFacilities: [],
  DefaultSenderEmail: '',
  UnverifiedEntityUser: false,
  NotifyUnverifiedEntityUser: false,
  EmrConnection: false,
  EmrSendingScenarioIds: [],
  CurrentScenario: '',
  PinSet: false,
  userInfoLoaded: false,
  debriefConfigured: false,
  refreshCBDocument: false,
});

/** What the server doesn't know of somebody stands nowhere in a document. */
const named = (first: string | null, last: string | null, title: string | null) => ({
  FirstName: first ?? '',
  LastName: last ?? '',
  Title: title ?? '',
});

export const reducer = tableReducer(startUserState, {
  RESET_USER_STATE: () => startUserState,
  /** What the phone has kept of them. */
  SET_SETTINGS: (state, kept: Partial<UserState>) => ({...state, ...kept}),
  SET_USER_ID: into('UserId'),
  // A name that is null replaces the old one with an empty text. With first name 'Ann' and title
  // null, an earlier 'Dr' is gone and `Title` is ''.
  SET_USER_NAME: (state, {firstName, lastName, title}: UserName) => ({
    ...state,
    ...named(firstName, lastName, title),
  }),
  // Names and entity treat null differently: a null name empties its field, a null entity leaves
  // the known one. `setUserInfo` already fills in the entity, so this fallback matters for an
  // action that is dispatched without it.
  SET_USER_INFO: (state, {userId, first, last, organization, title, entity}: UserInfo) => ({
    ...state,
    UserId: userId,
    ...named(first, last, title),
    Organization: organization,
    Entity: entity ?? state.Entity,
  }),
  SET_CURRENT_USER: into('CurrentUser'),
  SET_USER_ORGANIZATION: into('Organization'),
  SET_USER_ROLES: into('userRoles'),
  SET_USER_LOGGED_IN: into('UserLoggedIn'),
  SET_AGREED_TO_EULA: into('CurrentEULA'),
  SET_FAILED_PIN_ATTEMPTS: into('FailedPinAttempts'),
  SET_TOUCH_ID_AVAILABLE: into('TouchIdAvailable'),
  SET_TOUCH_ID_ENABLED: into('TouchIdEnabled'),
  SET_TOUCH_ID_LAUNCH_AT_LOGIN: into('TouchIdLaunchAtLogin'),
  SET_FEATURE_ACCESS: into('FeatureAccess'),
  SET_SEPSIS_METADATA: into('SepsisMetadata'),
  SET_STROKE_METADATA: into('StrokeMetadata'),
  SET_HEARTATTACK_METADATA: into('HeartAttackMetadata'),
  SET_PALS_METADATA: into('PALSMetadata'),
  SET_CODE_DOSES: into('CodeDoses'),
  SET_FACILITY_NAMES: into('FacilityNames'),
  SET_ENTITY_FACILITIES: into('EntityFacilities'),
  SET_ENTITY_TRANS_FACILITIES: into('EntityTransFacilities'),
  SET_DEFAULT_SENDER_EMAIL: into('DefaultSenderEmail'),
  SET_UNVERIFIED_ENTITY_USER: into('UnverifiedEntityUser'),
  SET_NOTIFY_UNVERIFIED_ENTITY_USER: into('NotifyUnverifiedEntityUser'),
  SET_EMR_CONNECTION: into('EmrConnection'),
  SET_EMR_SENDING_SCENARIO_IDS: into('EmrSendingScenarioIds'),
  SET_CURRENT_SCENARIO: into('CurrentScenario'),
  SET_FIRST_PIN_SETUP: into('PinSet'),
  SET_USER_INFO_LOADED: into('userInfoLoaded'),
  SET_DEBRIEF_CONFIGURED: into('debriefConfigured'),
  SET_REFRESH_CB_DOCUMENT: into('refreshCBDocument'),
});
