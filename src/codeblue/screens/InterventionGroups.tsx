/*
 * Draws the buttons that open groups, both for the first list and for the sub-groups of one group.
 * Each list is filtered by the present state of the code and becomes pairs of a group and the name
 * to open, which share one column layout. Every button works out its own answered mark from the
 * store.
 */
import {GroupButton} from '@/questiontypes/controls/GroupButton';
import {offeredSubGroups, teamArivalsTypeActive, type CodeNow} from '@/questiontypes/operations';
import type {StoreState} from '@/core/store';
import {INTERVENTIONS} from '@/scenariomodel/constants';
import {answersThatStand} from '@/scenariomodel/document/standing';
import type {QuestionGroup} from '@/scenariomodel/types';
import {useSelector} from '@/ui/useSelector';

import {
  codeNow,
  getGroupActive,
  getSubGroupActive,
  interventionsOf,
  offeredGroups,
  type OfferedGroup,
} from '../interventions/groups';
import {Columns} from './Columns';

type Show = (group: string) => void;

/** Changes with the state of the patient, but not every second. */
export const useCodeNow = (): CodeNow =>
  useSelector(
    ({scenario}) => codeNow({custom: scenario.custom, answers: answersThatStand(scenario)}),
    (one, other) =>
      one.cbMode === other.cbMode &&
      one.getShowBipap() === other.getShowBipap() &&
      one.getShowVent() === other.getShowVent(),
  );

/** The first list of the screen. */
export function TopGroups({show}: {show: Show}) {
  const step = useSelector(({scenario}) => interventionsOf(scenario));
  return <Groups offered={offeredGroups(step, useCodeNow())} show={show} />;
}

export function SubGroups({group, show}: {group: QuestionGroup; show: Show}) {
  // A sub-group opens under its own name. In the first list, offeredGroups supplies the name to
  // open along with the group.
  const offered = offeredSubGroups(group, useCodeNow()).map((one) => ({group: one, opens: one.name}));
  return <Groups offered={offered} show={show} />;
}

const Groups = ({offered, show}: {offered: readonly OfferedGroup[]; show: Show}) => (
  <Columns width={200}>
    {offered.map((offer) => (
      <OpenGroup key={offer.group.name} {...offer} show={show} />
    ))}
  </Columns>
);

/**
 * The name in opens is the label, the argument for show and, without its non-word characters, the
 * test id: "Heart Rhythm" would give group-HeartRhythm.
 */
function OpenGroup({group, opens, show}: OfferedGroup & {show: Show}) {
  // The selector returns a boolean, so a store change by itself redraws the button only when its
  // mark flips.
  const isAnswered = useSelector((state) => isActive(group, state));
  return (
    <GroupButton
      text={opens}
      isAnswered={isAnswered}
      testID={`group-${opens.replace(/\W/g, '')}`}
      onPress={() => show(opens)}
    />
  );
}

function isActive(group: QuestionGroup, {scenario}: StoreState): boolean {
  const {questions} = interventionsOf(scenario);
  // Only the answers that stand are considered, the same basis that useCodeNow uses for deciding
  // what is offered.
  const answers = answersThatStand(scenario);
  // if all marks of the teams were taken back, an empty answer remains
  if (group.name === INTERVENTIONS.TEAM_ARRIVALS)
    return teamArivalsTypeActive(group.name, questions, answers);
  // One of the two checks is enough, so a group can be marked through its sub-groups alone.
  return getGroupActive(group, questions, answers) || getSubGroupActive(group, questions, answers);
}
