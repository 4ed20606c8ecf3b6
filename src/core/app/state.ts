import {field, sliceFields, type StateOf} from '@/core/store';
import type {KeyMapEntry} from '@/core/queue';
import type {Waiting} from '@/scenariomodel/outbox';
import type {Scenario} from '@/scenariomodel/types';
import type {KeptEntry} from '@/scenariomodel/unfinished';
import type {NavigationTarget, OpenRoute} from '@/shell/routes';

/** Somebody who signed in on this phone. Lists of older versions hold the bare e-mail. */
export interface QuickLogin {
  email: string;
  firstName?: string;
  lastName?: string;
  title?: string;
}

export interface NavigationHistory {
  entries: {pathname: string; state?: unknown}[];
  location: {pathname: string; state?: unknown};
}

type Way = NavigationTarget | null | undefined;

/** What belongs to the app as a whole rather than to a user or an event. */
const fields = {
  booting: field(true, 'SET_BOOTING'),
  history: field(undefined as NavigationHistory | undefined, 'SET_HISTORY'),
  keymap: field(undefined as KeyMapEntry[] | undefined, 'SET_KEYMAP'),
  token: field('', 'SET_API_TOKEN'),
  /** The server has not refused the stored sign-in. */
  tokenValid: field(false, 'SET_TOKEN_VALID'),
  tokenExpired: field(false, 'SET_TOKEN_EXPIRED'),
  /** The phone's address for push messages. */
  fcmToken: field('', 'SET_FCM_TOKEN'),
  /** The same with its user, as the server has heard it last. */
  pushAddress: field('', 'SET_PUSH_ADDRESS'),
  inviteLastPage: field(undefined as Way, 'SET_INVITE_LAST_PAGE'),
  documentLastPage: field(undefined as Way, 'SET_DOCUMENT_LAST_PAGE'),
  lastActivePage: field(undefined as Way, 'SET_LAST_ACTIVE_PAGE'),
  /** Route names in the order of visits. */
  navArray: field([] as string[]),
  lastRoute: field('', 'SET_LAST_ROUTE'),
  currentScreen: field('', 'SET_CURRENT_SCREEN'),
  lastPatientRoute: field('', 'SET_LAST_PATIENT_ROUTE'),
  /** Whether a problem report attaches the log. */
  loggingEnabled: field(true, 'SET_LOGGING_ENABLED'),
  quickLogins: field([] as readonly (QuickLogin | string)[], 'SET_QUICK_LOGINS'),
  loginLoading: field(false, 'SET_LOGIN_LOADING'),
  firstLaunch: field(true, 'SET_FIRST_LAUNCH'),
  ssoLogin: field(undefined as boolean | undefined, 'SET_SSO_LOGIN'),
  /** The server can be reached. */
  connected: field(true, 'SET_USER_CONNECTED'),
  /** Requests are being repeated. */
  badConnection: field(false, 'SET_BAD_CONNECTION'),
  /** The phone refuses to store what it would have to keep. */
  entriesNotKept: field(false, 'SET_ENTRIES_NOT_KEPT'),
  outbox: field([] as readonly Waiting[], 'SET_OUTBOX'),
  /** Typed into a field, and not entered yet. */
  unfinished: field([] as readonly KeptEntry[], 'SET_UNFINISHED'),
  previousUser: field('', 'SET_PREVIOUS_USER'),
  disableActiveTab: field(false, 'SET_DISABLE_ACTIVE_TAB'),
  /** Events wait to be sent. */
  unsavedWarning: field(false, 'SET_UNSAVED_WARNING'),
  /** Milliseconds. */
  backgroundTimestamp: field(undefined as number | undefined, 'SET_BACKGROUND_TIMESTAMP'),
  /** The open event as this phone had it then. */
  eventWhenLeft: field(undefined as Scenario | undefined, 'SET_EVENT_WHEN_LEFT'),
  hideFooter: field(false, 'SET_HIDE_FOOTER'),
  /** A load whose id is no longer this one stops. */
  loadingEventGuid: field('', 'SET_LOADING_EVENT_GUID'),
  /** When this phone last heard how the open event stands; empty when that was before the app started. */
  eventSeenAt: field('', 'SET_EVENT_SEEN_AT'),
  backButtonTarget: field(undefined as unknown, 'SET_BACK_BUTTON_TARGET'),
  /** The open code was started before sign-in. */
  cbQuickLaunched: field(false, 'SET_CB_QUICK_LAUNCHED'),
  /** The sign-in screen on which RRT CODE was pressed. */
  quickLaunchedFrom: field('NewPinLogin' as OpenRoute, 'SET_QUICK_LAUNCHED_FROM'),
};

export type AppState = StateOf<typeof fields>;

export const {reducer} = sliceFields(fields, {
  ADD_NAV_ARRAY: (state: AppState, route: string) => ({...state, navArray: [...state.navArray, route]}),
  ADD_QUICK_LOGIN: (state: AppState, login: QuickLogin) => ({
    ...state,
    quickLogins: [...state.quickLogins, login],
  }),
});
