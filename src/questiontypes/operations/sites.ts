/** What a press changes in the vascular accesses, and which choices come next. */
import {utcMillisText} from '@/core/time';
import {questionOfEntry} from '@/protocols';
import type {AccessPlace, Stored} from '@/scenariomodel/answerForms';
import {TEXT} from '@/scenariomodel/constants';
import type {QuestionDefinition} from '@/scenariomodel/types';

import {newPlace} from './access';
import {changedAt, choiceIn, isUnanswered, textAt, without, type Choice, type Group} from './accessChoices';
import {listOf} from './options';
import type {PressRule} from './presses';

/** The position of the kind: "PIV", "IO", "Central", "Arterial". */
interface OfKind {
  kind: number;
}

/** From this group on, the groups say who placed the site. Only new sites have that. */
const FIRST_PLACED_BY = 3;
const PRE_EXISTING = 0;
const NEW = 1;

export const sitesOf = (record: Stored<'ivaccess'>, kind: number): AccessPlace[] =>
  listOf(record?.subAnswers?.[kind]);

/** The groups for a site. They come from the protocol under which the site was entered. */
export const groupsOfSite = (question: QuestionDefinition, kind: number, site: AccessPlace): Group[] =>
  listOf<Group>(questionOfEntry(question, site).options?.[kind]?.options);

const withSites = (record: Stored<'ivaccess'>, kind: number, sites: AccessPlace[]) => ({
  answer: true,
  subAnswers: {...record?.subAnswers, [kind]: sites},
});

export const siteAdded: PressRule<'ivaccess', OfKind> = (_question, record, {kind}, now) =>
  withSites(record, kind, [...sitesOf(record, kind), newPlace(utcMillisText(now))]);

export const siteChoice: PressRule<'ivaccess', Choice & OfKind> = (
  _question,
  record,
  {kind, place, group, option},
  now,
) => {
  const sites = sitesOf(record, kind);
  if (!sites[place] || choiceIn(sites[place], group) === option) return null;
  const time = utcMillisText(now);
  const site = {...sites[place], time, [group]: {value: option, textEntry: '', time}};
  const dropsName = group >= FIRST_PLACED_BY && option === PRE_EXISTING;
  return withSites(record, kind, changedAt(sites, place, dropsName ? without(site, group + 1) : site));
};

/**
 * Stores a typed text. It belongs to an option such as "Other", which is then chosen too, or it names who placed the
 * site.
 */
export const siteText: PressRule<
  'ivaccess',
  Omit<Choice, 'option'> & OfKind & {option: number | true; text: string}
> = (_question, record, {kind, place, group, option, text}, now) => {
  const sites = sitesOf(record, kind);
  if (!sites[place]) return null;
  const time = utcMillisText(now);
  const site = {...sites[place], time, [group]: {value: option, time, textEntry: text}};
  return withSites(record, kind, changedAt(sites, place, site));
};

export const isPlacedBy = ({text}: Group): boolean => text === TEXT.PLACED_BY;

export const asksWhoPlaced = (site: AccessPlace, group: number): boolean =>
  group >= FIRST_PLACED_BY && choiceIn(site, group - 1) === NEW;

export const takesText = ({freetext}: Group, option: string): boolean => listOf(freetext).includes(option);

/** The group that opens after a choice. An option with a text field stays open. */
export function groupAfterSiteChoice(
  groups: readonly Group[],
  site: AccessPlace | undefined,
  {group, option}: Pick<Choice, 'group' | 'option'>,
): number | null {
  const chosen = groups[group]!;
  if (takesText(chosen, textAt(chosen, option) ?? '')) return group;
  return isUnanswered(site, group + 1) ? group + 1 : null;
}
