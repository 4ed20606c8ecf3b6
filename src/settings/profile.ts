import type {StoreState} from '@/core/store';
import {hasHospital} from '@/scenariomodel/teams/people';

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

/** A hospital that the server knows is the server's to name. */
export const isOrganizationLocked = (state: StoreState): boolean =>
  hasHospital(state) || state.user.UnverifiedEntityUser;
