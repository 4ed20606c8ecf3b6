/** The people who have signed in on this phone and asked to be remembered. */
import type {QuickLogin} from '@/core/app/state';

type SavedSignIn = QuickLogin | string;

/** Lists of older versions hold the bare e-mail. */
export const emailOf = (entry: SavedSignIn): string =>
  typeof entry === 'string' ? entry : (entry?.email ?? '');

/** The names and title of somebody in the list, else the e-mail. */
export function labelOf(entry: SavedSignIn): string {
  if (typeof entry === 'string') return entry;
  const {firstName, lastName, title} = entry;
  return [firstName, lastName, title].filter(Boolean).join(' ') || emailOf(entry);
}

interface SignInsOfPhone {
  quickLogins: readonly SavedSignIn[];
  previousUser: string;
}

/** The only saved person, else whoever used the phone last. Empty if there is neither. */
export function savedEmail({quickLogins, previousUser}: SignInsOfPhone): string {
  const emails = quickLogins.map(emailOf);
  return emails.length === 1 ? emails[0]! : (emails.find((email) => email && email === previousUser) ?? '');
}

/** The list with this person as the server knows them now; the same list when nothing changes. */
export function withSignIn(
  saved: readonly SavedSignIn[],
  login: Required<QuickLogin>,
): readonly SavedSignIn[] {
  const place = saved.findIndex((entry) => emailOf(entry) === login.email);
  const known = saved[place];
  if (known === undefined) return [...saved, login];
  const isSame =
    typeof known !== 'string' &&
    known.firstName === login.firstName &&
    known.lastName === login.lastName &&
    known.title === login.title;
  return isSame ? saved : saved.map((entry, index) => (index === place ? login : entry));
}
