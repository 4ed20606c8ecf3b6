import type {LaunchData} from '@/core/push/messages';
import {field, sliceFields, type StateOf, type StoreState} from '@/core/store';

/** An entry of the in-app list. It has no id: the record itself is the entry. */
export interface UserNotification {
  /** When it came, "Tue, 05 Mar 2024 16:00:00 GMT". The notification that started the app has none. */
  fire_date?: string;
  title: string;
  body: string;
  /** The server's id of the event that it is about. */
  patient_scenario_id?: number | string;
  _data?: {type?: string; patient_scenario_id?: number | string};
  [field: string]: unknown;
}

const fields = {
  showNoticeTray: field(false, 'SET_SHOW_NOTICE_TRAY'),
  /** Oldest first. */
  notifications: field([] as UserNotification[], 'SET_USER_NOTIFICATION'),
  /** Its event opens after sign-in. */
  selectedNotice: field(null as LaunchData | UserNotification | null, 'SET_NOTICE_SCENARIO_INFO'),
  /** What started the app, until it stands in the list. */
  initialNotice: field(null as LaunchData | null, 'SET_INITIAL_NOTICE'),
};

const NONE: UserNotification[] = [];

/** They name patients' rooms: without a signed-in user there are none. */
export const shownNotices = ({notice, user}: StoreState): UserNotification[] =>
  user.UserLoggedIn ? notice.notifications : NONE;

type NoticeState = StateOf<typeof fields>;

export const {reducer} = sliceFields(fields, {
  ADD_USER_NOTIFICATION: (state: NoticeState, notice: UserNotification) => ({
    ...state,
    notifications: [...state.notifications, notice],
  }),
});
