/*
 * Action creators for the live-event slice. The type string is the link: `state.ts` names the same
 * one at the field it sets, so a string changed on one side alone leaves that field unchanged.
 */
import {setter} from '@/core/store';

export const setSocketOpen = setter('SET_SOCKET_OPEN');
export const setSocketType = setter('SET_SOCKET_TYPE');
export const setHandoffInitiated = setter('SET_HANDOFF_INITIATED');
export const setHandoffAskedOf = setter('SET_HANDOFF_ASKED_OF');
/**
 * Takes the whole new list: `sharing.ts` passes `[]` to clear it.
 */
export const setHandoffRequesters = setter('SET_HANDOFF_REQUESTERS');
export const setHandoffAcceptedFor = setter('SET_HANDOFF_ACCEPTED_FOR');
export const setHandoffAskedAgain = setter('SET_HANDOFF_ASKED_AGAIN');
export const setHandedOver = setter('SET_HANDED_OVER');
export const setHandoffEnabled = setter('SET_HANDOFF_ENABLED');
export const setSocketUsers = setter('SET_SOCKET_USERS');
export const setIsPriorOwner = setter('SET_IS_PRIOR_OWNER');
export const setHandoffInProcess = setter('SET_HANDOFF_IN_PROCESS');
export const setFollowing = setter('SET_FOLLOWING');
export const setHasShownLatest = setter('SET_HAS_SHOWN_LATEST');
