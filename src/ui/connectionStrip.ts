import type {IconName} from './icons/Icon';

interface Connection {
  /** False only when it is known that there is no network. */
  connected: boolean | null;
  tokenExpired: boolean;
  badConnection: boolean;
  /** The server has refused what was entered. */
  isRefused: boolean;
  signedIn: boolean;
  hideTokenExpired: boolean;
}

interface Strip {
  icon: IconName;
  text: string;
}

export const strips = {
  offline: {icon: 'ios-wifi', text: 'Offline Mode: Data not synced'},
  tokenExpired: {icon: 'md-clock', text: 'Session Expired. Click to Login Again.'},
  notSent: {icon: 'ios-wifi', text: 'Not sent. Entries are kept on this phone.'},
  badConnection: {icon: 'ios-wifi', text: 'Bad Connection: Problems contacting server. Retrying.'},
} as const satisfies Record<string, Strip>;

/** The one thing to say about the connection: no network outranks an old sign-in, which outranks all others. */
export function connectionStrip(now: Connection): keyof typeof strips | undefined {
  if (now.connected === false) return 'offline';
  if (now.tokenExpired && now.signedIn && !now.hideTokenExpired) return 'tokenExpired';
  if (now.isRefused && now.signedIn) return 'notSent';
  return now.badConnection ? 'badConnection' : undefined;
}
