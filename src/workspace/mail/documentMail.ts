/** The mail with the document of an event: the server writes and sends it. */
import {recordsOf} from '@/core/fromOutside';
import type {RequestResult} from '@/core/queue';
import {CareScenarioIds} from '@/scenariomodel/constants';
import type {DocumentEntry, DocumentSection} from '@/scenariomodel/document';
import {getDateWithTimeZone} from '@/scenariomodel/utils';

/** Addresses that hold what was typed so far, with the same letter case. */
export const suggestionsFor = (typed: string, addresses: readonly string[]): string[] =>
  typed ? addresses.filter((address) => address.includes(typed)) : [];

/** Of the hospital's users, as the server lists them. */
export const addressesOf = (users: unknown): string[] =>
  recordsOf<{email?: unknown}>(users).flatMap(({email}) => (typeof email === 'string' ? email : []));

export type MailFailure = 'signInExpired' | 'noData' | 'refused';

/** What the server's refusal means for whoever pressed "Send". */
export function failureOf({problem, status, data}: Partial<RequestResult>): MailFailure {
  const answer = typeof data === 'string' ? data : (JSON.stringify(data) ?? '');
  if (problem !== 'CLIENT_ERROR') return 'refused';
  if (status === 401 && !answer.includes('login')) return 'signInExpired';
  return answer.includes('data') ? 'noData' : 'refused';
}

/** A copy in which the times of changes and strike-outs read like all others. */
export const withShownTimes = (document: readonly DocumentSection[]): DocumentSection[] =>
  document.map((section) => ({...section, data: section.data.map(withShownRowTimes)}));

function withShownRowTimes(row: DocumentEntry): DocumentEntry {
  const edited = row.edited as {time?: string} | null | undefined;
  return {
    ...row,
    ...(row.deleted?.time && {deleted: {...row.deleted, time: shown(row.deleted.time)}}),
    ...(edited && {edited: {...edited, time: shown(edited.time)}}),
  };
}

const shown = (time?: string) => getDateWithTimeZone(time, CareScenarioIds.CODEBLUEID);
