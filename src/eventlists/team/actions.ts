/** What a user may do with somebody in or beside the open event's team. */
export interface TeamView {
  isCode: boolean;
  /** Somebody else leads the event. */
  isWatched: boolean;
  /** The person on display leads it. */
  isOwner: boolean;
  isMember: boolean;
  /** The person has asked for the running code. */
  isAsking: boolean;
}

export type TeamAction = 'take' | 'ask' | 'remove' | 'add' | 'addAndAsk' | 'handoff';

/** `isOff`: shown, so that the owner knows them, but not for oneself. */
export function teamActions(view: TeamView): {actions: TeamAction[]; isOff?: boolean} {
  const {isCode, isWatched, isOwner, isMember, isAsking} = view;
  if (!isOwner && !isMember) return {actions: isWatched || isCode ? ['add'] : ['add', 'addAndAsk']};
  if (isCode) {
    if (isWatched || isOwner) return {actions: []};
    return {actions: isAsking ? ['handoff', 'remove'] : ['remove']};
  }
  if (isWatched) return {actions: [isOwner ? 'take' : 'remove']};
  return {actions: ['ask', 'remove'], isOff: isOwner};
}
