/*
 * Draws one person as a row that opens their page, with a badge for their part in the event. The
 * row takes only the person from its props and reads the rest from the store, so it follows
 * changes of owner, members and connections by itself. Somebody without a badge gets a button that
 * adds them straight away, laid over the row.
 */
import {memo} from 'react';
import {View} from 'react-native';

import {dispatch, getState} from '@/core/runtime';
import {addUserToScenario} from '@/core/push/operations';
import {createStyles} from '@/platform/sizes';
import {isHandoffRequested, isSocketUser} from '@/scenariomodel/teams/handoff';
import {loadMembers, setSelectedUser} from '@/scenariomodel/teams/operations';
import {memberName, userName} from '@/scenariomodel/teams/people';
import type {TeamMember} from '@/scenariomodel/teams/state';
import {Icon} from '@/ui/icons/Icon';
import {Text} from '@/ui/Text';
import {AtLeftEdge, Colors, Metrics, Space, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useSelector} from '@/ui/useSelector';

import {ConnectedDot} from './ConnectedDot';

interface TeamMemberRowProps {
  person: TeamMember;
  /** Named as in the list of members. */
  isInTeamList?: boolean;
}

/** Somebody of the team, or who could join it. */
export const TeamMemberRow = memo(function TeamMemberRow({person, isInTeamList}: TeamMemberRowProps) {
  // Each selector boils the store down to a boolean or a text. A row is therefore drawn again only
  // when its own answer changes, not at each change to the team.
  const id = person.user_id;
  const isMember = useSelector(({teams}) => teams.members.some(({user_id}) => user_id === id));
  const isOwner = useSelector(({scenario}) => Number(scenario.ownerId) === id);
  const isAsking = useSelector((state) => isHandoffRequested(state, id));
  const isConnected = useSelector((state) => isSocketUser(state, id));
  const ownHospital = useSelector(({user}) => user.Entity?.name ?? '');

  const name = isInTeamList ? memberName(person) : userName(person);
  // This has to stay below the selectors: hooks must run in the same number at each drawing, also
  // for somebody without a name.
  if (!name) return null;
  // Somebody who comes without a hospital is shown with the user's own.
  const facility = person.entity_name || ownHospital;
  // The first match wins. The owner is 'Owner' even if the list of members lacks them, and
  // somebody who asks but isn't a member gets no badge. An empty badge also decides that the
  // person can be added, so a new case here changes that button too.
  const badge = isOwner ? 'Owner' : !isMember ? '' : isAsking ? 'Handoff Requested' : 'Member';
  // who isn't connected can't take the code over yet
  const look = isOwner ? Colors.navigationBackground : isAsking && isConnected && Colors.greenAction;
  // The label joins what the row shows into one text for a screen reader, such as 'Bob Ray, North,
  // Member, connected', and leaves out empty parts. The green dot would otherwise say nothing to
  // somebody who can't see it.
  return (
    <View>
      <Touchable
        aria-label={[name, facility, badge, isConnected && 'connected'].filter(Boolean).join(', ')}
        testID="TeamMember"
        reach="none"
        onPress={() => dispatch(setSelectedUser(person, true))}
        style={styles.row}
      >
        <ConnectedDot isConnected={isConnected} />
        <View style={styles.who}>
          <Text style={styles.name}>{name}</Text>
          <View style={styles.under}>
            <Text style={styles.facility}>{facility}</Text>
            {Boolean(badge) && (
              <View style={[styles.badge, look && {backgroundColor: look}]}>
                <Text style={[styles.badgeText, look && styles.filledText]}>{badge}</Text>
              </View>
            )}
          </View>
        </View>
        {!badge && <View style={styles.addRoom} />}
        <Icon name="chevron-forward" size={CHEVRON} color={Colors.mediumGrey} />
      </Touchable>
      {!badge && (
        <Touchable aria-label={`Add ${name}`} reach="none" onPress={() => add(person)} style={styles.add}>
          <Icon name="md-add" size={28} color={Colors.blueBase} />
        </Touchable>
      )}
    </View>
  );
});

/**
 * Missing names become empty texts.
 */
function add({user_id, email, first_name = '', last_name = ''}: TeamMember): void {
  const {typeId} = getState().scenario;
  // The care type is that of the event open at the moment of the press. The members are then
  // loaded again, because the badge and the add button depend on that list.
  void dispatch(addUserToScenario(typeId, user_id, email, first_name, last_name));
  dispatch(loadMembers());
}

/**
 * Used for the icon and for the place of the add button, which must end before the chevron: the
 * row's padding, the chevron and the gap add up to its distance from the right edge. It must stay
 * above the styles, which read it as soon as the module loads.
 */
const CHEVRON = 16;

const styles = createStyles({
  row: {
    minHeight: 60,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space.s,
    paddingHorizontal: Space.s,
    paddingVertical: Space.s,
    backgroundColor: Colors.white,
    borderBottomWidth: 1,
    borderBottomColor: Colors.dividersLight,
  },
  who: {flex: 1},
  name: {...Type.body, fontWeight: '600', ...AtLeftEdge, color: Colors.navigationBackground},
  // beside the badge, so that a long name has the whole width
  under: {flexDirection: 'row', alignItems: 'center', gap: Space.s},
  facility: {...Type.note, flex: 1, color: Colors.mediumGrey},
  // narrow, so that "Handoff Requested" leaves the hospital its line
  badge: {
    paddingHorizontal: Space.xs,
    paddingVertical: Space.xs / 2,
    borderRadius: 4,
    backgroundColor: Colors.lightGrey,
  },
  badgeText: {...Type.note, fontWeight: '600', textAlign: 'center', color: Colors.darkGrey},
  filledText: {color: Colors.white},
  // beside the row's own press, not in it: a button in a button is none to a screen reader
  addRoom: {width: Metrics.touchTarget},
  add: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    right: Space.s + CHEVRON + Space.s,
    width: Metrics.touchTarget,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
