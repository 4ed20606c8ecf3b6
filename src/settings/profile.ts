import type {StoreState} from '@/core/store';

/** What users may change about themselves. */
export interface UserProfile {
  firstName: string;
  lastName: string;
  role: string;
  org: string;
}

export const storedProfile = ({user}: StoreState): UserProfile => ({
  firstName: user.FirstName,
  lastName: user.LastName,
  role: user.Title,
  org: user.Organization,
});

/** A hospital that the server knows is the server's to name. After a sign-in, id 0 stands for none. */
export const isOrganizationLocked = ({user}: StoreState): boolean =>
  Boolean(user.Entity?.entity_id) || user.UnverifiedEntityUser;
