/** The mail with the document of an event: the server writes and sends it. */
import {tellOfEvent} from '@/core/eventNews';
import {recordsOf} from '@/core/fromOutside';
import {logFailure} from '@/core/logger';
import {isSessionOver, type RequestResult} from '@/core/queue';
import {ScenarioApi} from '@/core/requests/scenarios';
import {getState} from '@/core/runtime';

/** Addresses that hold what was typed so far, with the same letter case. */
export const suggestionsFor = (typed: string, addresses: readonly string[]): string[] =>
  typed ? addresses.filter((address) => address.includes(typed)) : [];

/** Of the hospital's users, as the server lists them. */
export const addressesOf = (users: unknown): string[] =>
  recordsOf<{email?: unknown}>(users).flatMap(({email}) => (typeof email === 'string' ? email : []));

export type MailFailure = 'signInExpired' | 'noData' | 'refused';

export const MAIL_NEWS = {
  sent: 'Email has been sent',
  signInExpired: 'Session Expired. Must be logged in to email document.',
  noData: 'No Data On Event. Cannot Send Email.',
  refused: 'Verify Email And Try Again',
  offline: 'Cannot share document while offline.',
};

export interface MailedDocument {
  /** The event, by its id on this phone. */
  patient_scenario_id: string;
  to_email: string;
  [more: string]: unknown;
}

/** Mails a document, and says what became of it. */
export async function sendDocument(mail: MailedDocument): Promise<'sent' | MailFailure> {
  const {app, user} = getState();
  const outcome = await ScenarioApi.email(mail).promise.then(
    () => 'sent' as const,
    (failure: RequestResult) => {
      logFailure(`Could not email document ${mail.patient_scenario_id}`, failure);
      return failureOf(failure);
    },
  );
  // It has waited for a new sign-in, which has taken its form away.
  if (getState().app.token !== app.token)
    tellOfEvent(MAIL_NEWS[outcome], mail.to_email, {userId: user.UserId});
  return outcome;
}

/** What the server's refusal means for whoever pressed "Send". */
export function failureOf({problem, status, data}: Partial<RequestResult>): MailFailure {
  const answer = typeof data === 'string' ? data : (JSON.stringify(data) ?? '');
  if (problem !== 'CLIENT_ERROR') return 'refused';
  if (isSessionOver({status, data})) return 'signInExpired';
  return answer.includes('data') ? 'noData' : 'refused';
}
