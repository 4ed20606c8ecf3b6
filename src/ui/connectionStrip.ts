import type {IconName} from './icons/Icon';

interface Connection {
  /** False only if the phone is known to be offline. */
  connected: boolean | null;
  tokenExpired: boolean;
  badConnection: boolean;
  /** The phone refuses to store what is entered. */
  isNotKept: boolean;
  /** The server refuses what was entered. */
  isRefused: boolean;
  signedIn: boolean;
  hideTokenExpired: boolean;
}

export interface Strip {
  icon: IconName;
  text: string;
  /** A press opens the sign-in. */
  opensLogin?: boolean;
}

export const strips = {
  notKept: {icon: 'warning', text: "Entries not kept. Free up phone space, don't close the app."},
  notKeptNorSent: {
    icon: 'warning',
    text: 'Entries not kept, phone is full. Click to Login Again.',
    opensLogin: true,
  },
  offline: {icon: 'ios-wifi', text: 'Offline Mode: Data not synced'},
  tokenExpired: {icon: 'md-clock', text: 'Session Expired. Click to Login Again.', opensLogin: true},
  notSent: {icon: 'ios-wifi', text: 'Not sent. Entries are kept on this phone.'},
  badConnection: {icon: 'ios-wifi', text: 'Bad Connection: Problems contacting server. Retrying.'},
} as const satisfies Record<string, Strip>;

/** The most urgent message: entries that may be lost, then no network, then an expired sign-in, then all others. */
export function connectionStrip(now: Connection): keyof typeof strips | undefined {
  const isOffline = now.connected === false;
  const isExpired = now.tokenExpired && now.signedIn && !now.hideTokenExpired;
  if (now.isNotKept) return isExpired && !isOffline ? 'notKeptNorSent' : 'notKept';
  if (isOffline) return 'offline';
  if (isExpired) return 'tokenExpired';
  if (now.isRefused && now.signedIn) return 'notSent';
  return now.badConnection ? 'badConnection' : undefined;
}
