/** What a press changes in the airways, and which choices come next. */
import {utcMillisText} from '@/core/time';
import {determinePatientTapeColor} from '@/protocols';
import type {AccessChoice, AccessPlace, Stored} from '@/scenariomodel/answerForms';
import type {QuestionDefinition} from '@/scenariomodel/types';

import {newPlace} from './access';
import {changedAt, choiceIn, isUnanswered, textAt, without, type Choice, type Group} from './accessChoices';
import {isRecord, listOf} from './options';
import type {PressRule} from './presses';
import {typedNumber, valueFault} from './typedNumbers';

/** The groups of an airway, by position. A child's tube has a cuff, and its own sizes, depths, status and checks. */
const AirwayGroups = {
  TYPE: 0,
  SIZE: 1,
  DEPTH: 2,
  STATUS: 3,
  CHECKS: 4,
  CUFF: 5,
  TUBE_SIZE: 6,
  TUBE_STATUS: 8,
};
const {TYPE, SIZE, DEPTH, STATUS, CHECKS, CUFF, TUBE_SIZE, TUBE_STATUS} = AirwayGroups;

const TUBE = 'Endotracheal Tube';
const withoutSize = ['BVM', 'Oral Airway', 'Nasal Airway', 'NIV-Bipap'];
const TUBE_ONLY = 'Glidescope used with placement';

const groupsOf = ({options}: QuestionDefinition): Group[] => listOf<Group>(options);

export function airwaysOf(record: Stored<'airwayAccess'>): AccessPlace[] {
  const {subAnswers, user} = record ?? {};
  if (!isRecord(subAnswers)) return listOf(subAnswers);
  // old events have one airway, and only the positions of its choices
  const {time} = subAnswers as AccessPlace;
  const choices = Object.entries(subAnswers).map(([group, chosen]) => [
    group,
    typeof chosen === 'number' ? {value: chosen, time, user} : chosen,
  ]);
  return [Object.fromEntries(choices) as AccessPlace];
}

const typeOf = (question: QuestionDefinition, airway: AccessPlace | undefined): string | undefined =>
  textAt(groupsOf(question)[TYPE] ?? {}, choiceIn(airway, TYPE));

const isAnyAnswered = (airway: AccessPlace | undefined, ...groups: number[]): boolean =>
  groups.some((group) => !isUnanswered(airway, group));

/**
 * Whether to use the groups for a child's tube. Some hospitals don't have them, and use the common ones. So does a tube
 * that was entered before the child's weight: its size stays visible and can be corrected.
 */
const hasTubeGroups = (
  question: QuestionDefinition,
  airway: AccessPlace | undefined,
  weight: number,
): boolean =>
  typeOf(question, airway) === TUBE &&
  weight > 0 &&
  groupsOf(question).length > CUFF &&
  (isAnyAnswered(airway, CUFF, TUBE_SIZE, TUBE_STATUS) || !isAnyAnswered(airway, SIZE, DEPTH, STATUS));

/** Makes the title: "LMA #2" is the second airway of its type. */
export function airwayTitle(
  question: QuestionDefinition,
  airways: readonly AccessPlace[],
  place: number,
): string {
  const type = typeOf(question, airways[place]);
  if (!type) return `Airway Access #${place + 1}`;
  const number = airways.slice(0, place + 1).filter((airway) => typeOf(question, airway) === type).length;
  return `${type} #${number}`;
}

interface ShownGroup {
  group: number;
  text: string;
  /** Several options can be ticked. These groups are always open. */
  isChecks: boolean;
  options: {option: number; text: string; isReading: boolean}[];
}

/** The groups for an airway of this type. The size for the child's weight is marked. */
export function airwayGroups(
  question: QuestionDefinition,
  airway: AccessPlace,
  weight: number,
): ShownGroup[] {
  const type = typeOf(question, airway);
  const isOwnTube = hasTubeGroups(question, airway, weight);
  const isHidden = (group: number) =>
    ((group === SIZE || group === DEPTH) && withoutSize.includes(type ?? '')) ||
    (isOwnTube ? group >= SIZE && group < CUFF : group >= CUFF);
  const isPlaced = !isUnanswered(airway, STATUS) || !isUnanswered(airway, TUBE_STATUS);
  const recommended = recommendedSize(question, airway, weight);

  return groupsOf(question).flatMap((group, position) => {
    const isChecks = group.allowMulti === true;
    if (isHidden(position) || (isChecks && !isPlaced)) return [];
    const options = listOf<string>(group.options).flatMap((text, option) => {
      if (text === TUBE_ONLY && type !== TUBE) return [];
      const isMarked = (position === SIZE || position === TUBE_SIZE) && text === recommended;
      const isReading = Object.hasOwn(group.additional ?? {}, text);
      return {option, text: isMarked ? `${text} (Recommended)` : text, isReading};
    });
    return {group: position, text: group.text ?? '', isChecks, options};
  });
}

function recommendedSize(question: QuestionDefinition, airway: AccessPlace, weight: number): string | null {
  const {ett_cuffed, ett_uncuffed, lma, igel} = determinePatientTapeColor(weight);
  const cuff = textAt(groupsOf(question)[CUFF] ?? {}, choiceIn(airway, CUFF));
  const tube = cuff && {Cuffed: ett_cuffed, Uncuffed: ett_uncuffed}[cuff];
  const size = {[TUBE]: tube, LMA: lma, iGel: igel}[typeOf(question, airway) ?? ''];
  return typeof size === 'number' ? String(size) : null;
}

const withAirways = (subAnswers: AccessPlace[]) => ({answer: true, subAnswers});

export const airwayAdded: PressRule<'airwayAccess', void> = (_question, record, _press, now) =>
  withAirways([...airwaysOf(record), newPlace(utcMillisText(now))]);

/** Stores a choice, a tick or a reading, such as that of carbon dioxide. A new reading is added to the earlier ones. */
export const airwayChoice: PressRule<'airwayAccess', Choice & {weight: number; reading?: string}> = (
  question,
  record,
  {place, group, option, weight, reading},
  now,
) => {
  const airways = airwaysOf(record);
  const before = airways[place];
  const freeText = reading === undefined ? undefined : typedNumber(reading);
  if (!before || freeText === '' || valueFault({}, reading ?? '')) return null;
  const time = utcMillisText(now);
  let chosen: AccessChoice | AccessChoice[] = {value: option, time};
  if (groupsOf(question)[group]?.allowMulti) {
    const checks = checksOf(before, group);
    const ticked = freeText === undefined ? checks.find(({value}) => value === option) : undefined;
    chosen = ticked
      ? checks.filter((check) => check !== ticked)
      : [...checks, freeText === undefined ? chosen : {...chosen, freeText}];
  } else if (choiceIn(before, group) === option) return null;

  const changed: AccessPlace = {...before, time, [group]: chosen};
  const airway =
    group === TYPE
      ? withoutHidden(question, changed, weight)
      : group === STATUS
        ? without(changed, CHECKS)
        : changed;
  return withAirways(changedAt(airways, place, airway));
};

export const checksOf = (airway: AccessPlace, group: number): AccessChoice[] =>
  listOf<AccessChoice>(airway[group]).filter(isRecord);

/**
 * Removes choices that the airway's new type doesn't show. For example, a tube that turns out to be a mask has no cuff.
 */
function withoutHidden(question: QuestionDefinition, changed: AccessPlace, weight: number): AccessPlace {
  const isOwnTube = hasTubeGroups(question, {[TYPE]: changed[TYPE]}, weight);
  const airway = isOwnTube ? without(changed, SIZE, DEPTH, STATUS, CHECKS) : changed;
  const shown = airwayGroups(question, airway, weight);
  const kept = without(airway, ...groupsOf(question).keys());
  for (const {group, isChecks, options} of shown) {
    if (isUnanswered(airway, group)) continue;
    kept[group] = isChecks
      ? checksOf(airway, group).filter(({value}) => options.some(({option}) => option === value))
      : airway[group];
  }
  return kept;
}

/** The group that opens after a choice in another one. */
export function groupAfterAirwayChoice(
  question: QuestionDefinition,
  airway: AccessPlace | undefined,
  group: number,
  weight: number,
): number | null {
  const type = typeOf(question, airway);
  if (group === TYPE && hasTubeGroups(question, airway, weight)) return CUFF;
  if (withoutSize.includes(type ?? '') && isUnanswered(airway, STATUS)) return STATUS;
  return isUnanswered(airway, group + 1) ? group + 1 : null;
}
