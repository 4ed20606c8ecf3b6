/** Whose an event is. Three questions, which answer differently for an event without an owner. */
import type {StoreState} from './store';

/** Only its owner: nobody owns an event without one. */
export const isOwnedBy = ({ownerId}: {ownerId: number}, userId: number): boolean =>
  Number(ownerId) === Number(userId);

/** An event without an owner belongs to everybody. */
export const ownsEvent = ({scenario, user}: Pick<StoreState, 'scenario' | 'user'>): boolean =>
  !scenario.ownerId || isOwnedBy(scenario, user.UserId);

/** Whoever is signed in and not the owner watches. */
export const getReadOnly = ({scenario, user}: StoreState): boolean =>
  user.UserId > 0 && !isOwnedBy(scenario, user.UserId);
