import {setter} from '@/core/store';

import type {SocketRole} from './state';

export const setSocketOpen = setter<boolean>('SET_SOCKET_OPEN');
export const setSocketType = setter<SocketRole>('SET_SOCKET_TYPE');
export const setHandoffInitiated = setter<boolean>('SET_HANDOFF_INITIATED');
export const setHandoffAskedOf = setter<number>('SET_HANDOFF_ASKED_OF');
export const setHandoffRequesters = setter<number[]>('SET_HANDOFF_REQUESTERS');
export const setHandoffAcceptedFor = setter<number>('SET_HANDOFF_ACCEPTED_FOR');
export const setHandoffEnabled = setter<boolean>('SET_HANDOFF_ENABLED');
export const setSocketUsers = setter<number[]>('SET_SOCKET_USERS');
export const setIsPriorOwner = setter<boolean>('SET_IS_PRIOR_OWNER');
export const setHandoffInProcess = setter<boolean>('SET_HANDOFF_IN_PROCESS');
export const setFollowing = setter<boolean>('SET_FOLLOWING');
