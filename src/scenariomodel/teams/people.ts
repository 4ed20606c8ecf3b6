/** How people are named, ordered and found in the lists of a team. */
import {searchText} from '@/core/searchText';
import type {StoreState} from '@/core/store';

import type {FacilityFilterEntry, SelectedTeamUser, TeamMember} from './state';

/** The signed-in user's hospital; people without one work there too. */
type OwnEntity = Partial<Record<'name', string>> & {entity_id?: number | string};

const idOf = (entity: OwnEntity | null) => Number(entity?.entity_id ?? 0);

/** Whether there are colleagues to choose from. After a sign-in, id 0 stands for no hospital. */
export const hasHospital = ({user}: StoreState): boolean => idOf(user.Entity) > 0;

/** Capitals come first: the order is that of the characters. */
export const sortedBy = (people: readonly TeamMember[], textOf: (person: TeamMember) => string) =>
  [...people].sort((one, other) => {
    const [a, b] = [textOf(one), textOf(other)];
    return a < b ? -1 : a > b ? 1 : 0;
  });

export const partsOfName = ({first_name, last_name, title}: TeamMember): string =>
  [first_name, last_name, title].join('');

const fullNameOf = ({first_name, last_name}: TeamMember): string =>
  `${first_name || ''} ${last_name || ''}`.trim();

/** In the list of members; the third word is the role. */
export function memberName({user_name, email}: TeamMember): string {
  const [first, last] = (user_name ?? '').split(' ');
  return (last === undefined ? '' : `${first} ${last}`.trim()) || email;
}

/** In the lists of people to add. */
export const userName = (user: TeamMember): string => fullNameOf(user) || user.email;

/** The own hospital first, each once. */
export function facilityChoices(own: OwnEntity | null, others: readonly TeamMember[]): FacilityFilterEntry[] {
  const choices = new Map([[idOf(own), own?.name ?? '']]);
  for (const {entity_id = 0, entity_name = ''} of others) {
    if (!choices.has(entity_id)) choices.set(entity_id, entity_name);
  }
  return [...choices].map(([id, name]) => ({name, id}));
}

/** "Lee", "Lee, Ann" and "lee ann" all look for "lee", anywhere in a first or last name. */
export function foundPeople(
  people: readonly TeamMember[],
  text: string,
  facilityId: number,
  own: OwnEntity | null,
): TeamMember[] {
  const term = searchText(text.split(' ')[0]!.split(',')[0]);
  const isInFacility = ({entity_id}: TeamMember) => !facilityId || (entity_id || idOf(own)) === facilityId;
  return people.filter(
    (person) =>
      isInFacility(person) &&
      [person.first_name, person.last_name].some((name) => searchText(name).includes(term)),
  );
}

/** A member as the page about them shows them. */
export function selectedUserOf(person: TeamMember, own: OwnEntity | null): SelectedTeamUser {
  const {user_id: id, email, user_name, title, entity_name} = person;
  const shared = {id, email, facility: entity_name || own?.name || ''};
  if (!user_name) return {...shared, fullName: userName(person), role: title ?? ''};
  const words = user_name.split(' ');
  const [first, last, role = ''] = words;
  return words.length === 3
    ? {...shared, fullName: `${first} ${last}`, role}
    : {...shared, fullName: user_name, role: ''};
}
