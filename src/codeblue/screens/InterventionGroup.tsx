/*
 * Draws one opened group: its title, then either the medication search, its sub-groups or its
 * questions, and finally the control for saving collected entries. Questions come from the
 * scenario, while collected entries have their own subscription, so the group listens to both. The
 * search text belongs to the memory handed in by the parent and survives when this component is
 * replaced.
 */
import type {ReactNode} from 'react';
import {View} from 'react-native';

import {dispatch} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import {handleSearchMeds, offeredSubGroups} from '@/questiontypes/operations';
import {NEUROLOGICAL, TEXT} from '@/scenariomodel/constants';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {updateCustom} from '@/scenariomodel/scenario/answering';
import {asGroupTitle, asTitle} from '@/ui/headings';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

import {comaScaleTotal, isResponse, withScores} from '../interventions/entries';
import {interventionsOf, questionsOf, type ShownGroup} from '../interventions/groups';
import {ComaScaleInfo} from './ComaScale';
import {SubGroups, useCodeNow} from './InterventionGroups';
import {InterventionQuestions, useCollected} from './InterventionQuestions';
import type {InterventionsMemory} from './interventionsMemory';
import {MedSearchBar} from './MedSearchBar';
import {SaveCollected} from './SaveCollected';

interface InterventionGroupProps {
  group: ShownGroup;
  /**
   * Receives the name of the group to open next; sub-groups, questions and SaveCollected all share
   * it.
   */
  show: (group: string) => void;
  memory: InterventionsMemory;
}

/** Shows a group: its sub-groups, or its questions. */
export function InterventionGroup({group, show, memory}: InterventionGroupProps) {
  // Called only for its subscription. Without it, the total and the scores would not be worked out
  // again when a collected entry changes.
  useCollected();
  // These are the questions of the whole step. The total is taken from all of them, while
  // questionsOf narrows them down to this group.
  const {questions} = useSelector(({scenario}) => interventionsOf(scenario));
  // The total appears on the scale and on its response groups, but the info only on the scale
  // itself.
  const isScale = group.name === NEUROLOGICAL.GLASGOW_COMA_SCALE;
  return (
    <>
      <GroupTitle text={group.text} isRuled>
        {(isScale || isResponse(group.name)) && (
          <Text style={styles.total}>{`Total: ${comaScaleTotal(questions)}`}</Text>
        )}
        {isScale && <ComaScaleInfo />}
      </GroupTitle>
      {!!group.subTitle && <Text style={styles.subTitle}>{group.subTitle}</Text>}
      {group.name === 'Meds' ? (
        <Medications group={group} show={show} memory={memory} />
      ) : group.groups ? (
        <SubGroups group={group} show={show} />
      ) : (
        <InterventionQuestions
          group={group.name}
          questions={withScores(questionsOf(group, questions))}
          show={show}
        />
      )}
      <SaveCollected group={group.name} show={show} memory={memory} />
    </>
  );
}

interface GroupTitleProps {
  text: string;
  isRuled?: boolean;
  children?: ReactNode;
}

/**
 * The title takes the free width, which pushes any children, such as the total, to the right edge.
 */
export const GroupTitle = ({text, isRuled, children}: GroupTitleProps) => (
  <View style={[styles.top, isRuled && styles.ruled]}>
    <Text {...asTitle} style={styles.title}>
      {text}
    </Text>
    {children}
  </View>
);

/**
 * An empty search shows the ordinary sub-groups. Any text replaces them with the matching
 * questions, still sorted under the headings of the sub-groups that are offered now.
 */
function Medications({group, show, memory: {searchText, search}}: InterventionGroupProps) {
  const {questions} = useSelector(({scenario}) => interventionsOf(scenario));
  const now = useCodeNow();
  // Takes the text as an argument because it is needed for two texts: the one now shown, and the
  // one just typed.
  const find = (text: string) => handleSearchMeds(text, {questions, ...now}, {currentGroup: group});
  const found = find(searchText);
  // Until the next render searchText still holds the former text, so the count is made from the
  // argument. Typing the i of "epi" must store the number of matches for "epi", not for "ep".
  const getSearchText = (text: string) => {
    search(text);
    dispatch(updateCustom(ScenarioKeys.NUMBER_OF_FILTERED_ITEMS, find(text).length));
  };
  return (
    <>
      <MedSearchBar
        getSearchText={getSearchText}
        placeholderText={TEXT.SEARCH_PLACEHOLDER}
        searchText={searchText}
      />
      {searchText ? (
        offeredSubGroups(group, now).map(({name}) => {
          // Only the first group of a medication counts, so one that belongs to several groups is
          // listed under a single heading. A sub-group without matches draws no heading.
          const own = found.filter(({groups}) => groups?.[0] === name);
          return (
            own.length > 0 && (
              <View key={name} style={styles.results}>
                <Text {...asGroupTitle} style={styles.heading}>
                  {name}
                </Text>
                <InterventionQuestions group={name} questions={own} show={show} />
              </View>
            )
          );
        })
      ) : (
        <SubGroups group={group} show={show} />
      )}
    </>
  );
}

const styles = createStyles({
  top: {
    minHeight: Metrics.touchTarget,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space.s,
    marginTop: -Space.s,
  },
  ruled: {paddingBottom: Space.xs, borderBottomWidth: 1, borderBottomColor: Colors.dividersLight},
  title: {...Type.heading, flex: 1, fontWeight: '700', color: Colors.navyBlue},
  total: {...Type.body, fontWeight: '700', fontVariant: ['tabular-nums'], color: Colors.navyBlue},
  subTitle: {...Type.body, color: Colors.mediumGrey},
  results: {gap: Space.s},
  heading: {...Type.body, fontWeight: '700', color: Colors.navyBlue},
});
