/**
 * What vascular accesses and airways have in common. Both are lists of places, and each place has one choice in each
 * group.
 */
import type {AccessPlace} from '@/scenariomodel/answerForms';
import type {QuestionOption} from '@/scenariomodel/types';

import {isChoice} from './access';
import {listOf, optionAt} from './options';

/** A group of choices, such as "Size". Its options are texts. */
export type Group = QuestionOption;

/** One choice in a group of a site or an airway. */
export interface Choice {
  /** The position of the site or airway in its list. */
  place: number;
  group: number;
  option: number;
}

/** The position that was chosen in a group. Old events store only this position. */
export function choiceIn(place: AccessPlace | undefined, group: number): unknown {
  const chosen = place?.[group];
  return isChoice(chosen) ? chosen.value : chosen;
}

export const textAt = ({options}: Group, position: unknown): string | undefined =>
  optionAt(listOf<string>(options), position);

export const isUnanswered = (place: AccessPlace | undefined, group: number) => place?.[group] == null;

export const changedAt = <Item>(items: readonly Item[], place: number, changed: Item): Item[] =>
  items.map((item, position) => (position === place ? changed : item));

export function without(place: AccessPlace, ...groups: number[]): AccessPlace {
  const rest = {...place};
  for (const group of groups) delete rest[group];
  return rest;
}
