/*
 * Shows the team of the open event and, as soon as something is typed, the search results with all
 * users beneath them. The typed text is local state, while the people, the results and the
 * facility filter are in the teams slice of the store, which handleSearch and setFacilityFilter
 * work on. Labels and people are flattened into one array of rows, so a single list scrolls them
 * together with the search field in its header. Offline or while loading that array is withheld,
 * and the header says why.
 */
import {useEffect, useState} from 'react';
import {FlatList, View} from 'react-native';

import {getReadOnly} from '@/core/owner';
import {dispatch} from '@/core/runtime';
import {pathways} from '@/frame/eventFrame';
import {ScenarioHeader} from '@/frame/ScenarioHeader';
import {createStyles} from '@/platform/sizes';
import {handleSearch, setFacilityFilter} from '@/scenariomodel/teams/operations';
import type {TeamMember} from '@/scenariomodel/teams/state';
import type {SceneInputs} from '@/shell/routes';
import {FadeIn} from '@/ui/FadeIn';
import {Icon} from '@/ui/icons/Icon';
import {LoadingIndicator} from '@/ui/LoadingIndicator';
import {Page} from '@/ui/Page';
import {ScreenStyles} from '@/ui/ScreenStyles';
import {Text} from '@/ui/Text';
import {TextField} from '@/ui/TextField';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {ScreenTitle} from '@/ui/titles';
import {Touchable} from '@/ui/Touchable';
import {useSelector} from '@/ui/useSelector';

import {FacilityFilterModal} from '../team/FacilityFilterModal';
import {ListLabel} from '../team/ListLabel';
import {OwnershipNote} from '../team/OwnershipNote';
import {TeamFooter} from '../team/TeamFooter';
import {TeamMemberRow} from '../team/TeamMemberRow';
import {TeamSettings} from '../team/TeamSettings';
import {useTeam} from '../team/useTeam';

/** The team of the open event: who belongs to it, and who could be called in. */
export function Invite({lastPage, lastActivePage}: SceneInputs) {
  const isWatched = useSelector(getReadOnly);
  // Without a pathway for this type of event there are no steps, and the header gets no back
  // target at all, not even DocumentView for somebody who only watches.
  const steps = useSelector(({scenario}) => pathways[scenario.typeId]?.steps);
  // A stored null becomes undefined, the same as a route without lastPage. The header prefers the
  // page given by the route and falls back on this one; the footer gets the route's value alone.
  const remembered = useSelector(({app}) => app.inviteLastPage) ?? undefined;
  return (
    <Page
      name="Team"
      ground="#EFF4F7"
      scrolls={false}
      header={
        <ScenarioHeader
          lastPage={lastPage ?? remembered}
          backTarget={steps && (isWatched ? 'DocumentView' : steps)}
        />
      }
      strip={null}
      footer={<TeamFooter lastPage={lastPage} lastActivePage={lastActivePage} />}
    >
      <FadeIn style={styles.area}>
        <Team />
      </FadeIn>
    </Page>
  );
}

/** A hospital has thousands of people: only the rows in sight are drawn. */
type Row = {label: string; note?: string} | {person: TeamMember; list: string};

/**
 * The label comes first even when nobody follows, and the note is set only then: an empty search
 * gives the single row "SEARCH RESULTS" with "Nobody has this name." Each person carries the label
 * of the list because somebody found by the search also stands under "ALL USERS", and the user_id
 * alone would then be the key of two rows.
 */
const rows = (label: string, people: readonly TeamMember[], ifEmpty: string): Row[] => [
  {label, note: people.length ? undefined : ifEmpty},
  ...people.map((person) => ({person, list: label})),
];

function Team() {
  const [searchTerm, setSearchTerm] = useState('');
  const teams = useSelector((state) => state.teams);
  const isOnline = useSelector(({app}) => app.connected);
  const isWatched = useSelector(getReadOnly);
  const isLoading = useTeam(searchTerm === '');
  const {entityUsers, externalEntityUsers, members, filtered} = teams;
  // Searches again with the text of the render in which the people changed, so newcomers get into
  // the results without another key being pressed. On the first run the text is empty and nothing
  // is dispatched.
  useEffect(() => {
    // people who arrive while somebody types
    if (searchTerm) dispatch(handleSearch(searchTerm));
    // eslint-disable-next-line react-hooks/exhaustive-deps -- typing itself searches at once
  }, [entityUsers, externalEntityUsers]);

  // The store is given the argument, not searchTerm, which holds the previous text until the next
  // render.
  const search = (text: string) => {
    dispatch(handleSearch(text));
    setSearchTerm(text);
  };
  // Compared without trimming: a single space already leaves the members and shows the search.
  const showsMembers = searchTerm === '';
  // During a search the indicator for the users appears only as long as there are none at all. A
  // reload with users already in hand leaves them in sight.
  const isAwaited = isLoading || (!showsMembers && teams.loadingEntityUsers && entityUsers.length === 0);
  const isReady = isOnline && !isAwaited;
  const shown = showsMembers
    ? rows(
        `${members.length} MEMBERS`,
        members,
        'Nobody is listed yet. The list renews itself every few seconds.',
      )
    : [
        ...rows('SEARCH RESULTS', filtered, 'Nobody has this name.'),
        ...rows('ALL USERS', entityUsers, 'The list could not be loaded.'),
      ];
  return (
    <FlatList
      data={isReady ? shown : []}
      keyExtractor={(row) => ('label' in row ? row.label : `${row.list} ${row.person.user_id}`)}
      renderItem={({item}) =>
        'label' in item ? (
          <ListLabel text={item.label} note={item.note} />
        ) : (
          <TeamMemberRow person={item.person} isInTeamList={showsMembers} />
        )
      }
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode="on-drag"
      contentContainerStyle={[ScreenStyles.wrapper, styles.column]}
      ListHeaderComponent={
        <>
          <OwnershipNote />
          <SearchRow text={searchTerm} onChange={search} />
          {!isOnline && <ScreenTitle titleText="Scenario Sharing is not Available Offline" />}
          {isOnline && isAwaited && <LoadingIndicator text="Loading users..." />}
        </>
      }
      ListFooterComponent={isReady && showsMembers && isWatched ? <TeamSettings /> : null}
    />
  );
}

function SearchRow({text, onChange}: {text: string; onChange: (text: string) => void}) {
  // Filter and choices come from the store, so they outlive this row; whether the dialog is open
  // is known only here.
  const {facilityFilterList, facilityFilterId, facilityFilterName} = useSelector(({teams}) => teams);
  const [isChoosing, setChoosing] = useState(false);
  return (
    <View style={styles.top}>
      <View style={styles.search}>
        <TextField
          placeholder="  Search by Name"
          label="Search by Name"
          value={text}
          onChangeText={onChange}
          returnKeyType="go"
          autoCorrect={false}
          style={styles.field}
        />
        <Touchable aria-label="Search Filters" onPress={() => setChoosing(true)} style={styles.filter}>
          <Icon name="filter" size={28} color={Colors.blueBase} />
        </Touchable>
      </View>
      {Boolean(facilityFilterName) && <Text style={styles.note}>Searching: {facilityFilterName}</Text>}
      <FacilityFilterModal
        visible={isChoosing}
        facilityList={facilityFilterList}
        currentFilter={facilityFilterId}
        closeFunction={() => setChoosing(false)}
        changeFunction={(id, name) => {
          setChoosing(false);
          // The filter has to be in the store before the same text is searched again on the next
          // line; the other way round the results would still be those of the former facility.
          dispatch(setFacilityFilter(id, name));
          onChange(text);
        }}
      />
    </View>
  );
}

const styles = createStyles({
  area: {flex: 1},
  column: {paddingVertical: Space.l},
  top: {gap: Space.s},
  search: {flexDirection: 'row', alignItems: 'center', gap: Space.s},
  field: {flex: 1},
  filter: {
    width: Metrics.touchTarget,
    height: Metrics.touchTarget,
    alignItems: 'center',
    justifyContent: 'center',
  },
  note: {...Type.note, color: Colors.mediumGrey},
});
