import type {SentEvent} from './messages';
import {field, sliceFields, type StateOf} from '@/core/store';

/** What the user is to the open event: its owner, or somebody who watches. */
export const socketTypes = {OWNER: 0, OBSERVER: 1} as const;

export type SocketRole = (typeof socketTypes)[keyof typeof socketTypes];

/** The live-event socket and the handoff of the open event from one user to another. */
const fields = {
  open: field(false, 'SET_SOCKET_OPEN'),
  socketType: field(socketTypes.OBSERVER as SocketRole, 'SET_SOCKET_TYPE'),
  /** This phone takes part in the open event's live messages. */
  following: field(false, 'SET_FOLLOWING'),
  /** This phone has shown the open event live, and knows of nothing newer: whoever joins sees it from here. */
  hasShownLatest: field(false, 'SET_HAS_SHOWN_LATEST'),
  /** This user has asked for the event and waits. */
  handoffInitiated: field(false, 'SET_HANDOFF_INITIATED'),
  /** Whom this user asked last. */
  handoffAskedOf: field(0, 'SET_HANDOFF_ASKED_OF'),
  /** Users who ask this owner for the event. */
  handoffRequesters: field([] as number[], 'SET_HANDOFF_REQUESTERS'),
  /** Whom this owner accepted last, and who alone may complete the handoff; 0 once that has happened. */
  handoffAcceptedFor: field(0, 'SET_HANDOFF_ACCEPTED_FOR'),
  /** That user has asked once more since, and may not have heard of it. */
  handoffAskedAgain: field(false, 'SET_HANDOFF_ASKED_AGAIN'),
  /** The code as it was last handed over: offered here, or shown by whoever has led it until now. */
  handedOver: field(undefined as SentEvent | undefined, 'SET_HANDED_OVER'),
  /** Off: no requests are shown, whatever the code does. */
  handoffEnabled: field(true, 'SET_HANDOFF_ENABLED'),
  /** Users connected to the event. */
  socketUsers: field([] as number[], 'SET_SOCKET_USERS'),
  /** This user gave the event away in the last handoff. */
  isPriorOwner: field(false, 'SET_IS_PRIOR_OWNER'),
  /** An accepted handoff waits for a safe moment. */
  handoffInProcess: field(false, 'SET_HANDOFF_IN_PROCESS'),
};

export type SocketState = StateOf<typeof fields>;

/** For the lists of users in it. */
export const including = (users: number[], user: number): number[] =>
  users.includes(user) ? users : [...users, user];
export const without = (users: number[], user: number): number[] => users.filter((other) => other !== user);

export const {start: startSocketState, reducer} = sliceFields(fields);
