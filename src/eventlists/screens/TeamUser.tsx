/*
 * Shows the person held in teams.selectedUser and a button for each thing the user may do with
 * them. A flat view of the store goes through teamActions, which names the actions, and the
 * ACTIONS table gives each name its text and its handler; a handoff gets its own card instead. The
 * handlers take no arguments: they read the selected person and the event from the store when they
 * are pressed. Those that change who is in the team go to the team page first and dispatch after
 * that.
 */
import {View} from 'react-native';
import {shallowEqual} from 'react-redux';

import {askAboutEvent} from '@/core/eventQuestion';
import {getReadOnly} from '@/core/owner';
import {addUserToScenario, removeUserFromScenario} from '@/core/push/operations';
import {dispatch, getState, navigate} from '@/core/runtime';
import type {StoreState} from '@/core/store';
import {ScenarioHeader} from '@/frame/ScenarioHeader';
import {createStyles} from '@/platform/sizes';
import {CareScenarioIds} from '@/scenariomodel/constants';
import {requestTransferOwnership, takeOwnership} from '@/scenariomodel/scenario/ownership';
import {doRejectHandoff, isHandoffRequested, isSocketUser} from '@/scenariomodel/teams/handoff';
import type {SelectedTeamUser} from '@/scenariomodel/teams/state';
import type {SceneInputs} from '@/shell/routes';
import {Button} from '@/ui/Button';
import {asTitle} from '@/ui/headings';
import {Page} from '@/ui/Page';
import {Settling} from '@/ui/Settling';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {useOnEntry} from '@/ui/useOnEntry';
import {useSelector} from '@/ui/useSelector';

import {teamActions, type TeamAction, type TeamView} from '../team/actions';
import {ConnectedDot} from '../team/ConnectedDot';
import {HandoffRequest} from '../team/HandoffRequest';

/** The titles of these pathways' own screens. */
const CARE_NAMES: Record<number, string> = {
  [CareScenarioIds.SEPSISID]: 'Sepsis',
  [CareScenarioIds.STROKEID]: 'Stroke',
  [CareScenarioIds.CODEBLUEID]: 'Code Blue',
};

/**
 * The person must be chosen before this page is drawn or a handler runs, as their id is read
 * without a check.
 */
const selected = ({teams}: StoreState) => teams.selectedUser as SelectedTeamUser;

/**
 * This builds a new object at each call, so its reader compares it with shallowEqual; that works
 * because each value is a plain boolean. The owner's id is turned into a number before the strict
 * comparison: an ownerId of '7' matches the id 7.
 */
function teamView(state: StoreState): TeamView {
  const {id} = selected(state);
  return {
    isCode: state.scenario.typeId === CareScenarioIds.CODEBLUEID,
    isWatched: getReadOnly(state),
    isOwner: Number(state.scenario.ownerId) === id,
    isMember: state.teams.members.some(({user_id}) => user_id === id),
    isAsking: isHandoffRequested(state, id),
  };
}

/** Somebody of the team, or who could join it, and what the user may do with them. */
export function TeamUser({lastPage}: SceneInputs) {
  // The title is set on entry from the care type of the open event. A type that isn't in
  // CARE_NAMES clears it, so that the title of an earlier screen doesn't stay.
  useOnEntry(() => {
    dispatch({type: 'SET_CURRENT_SCENARIO', payload: CARE_NAMES[getState().scenario.typeId] ?? ''});
  });
  const {id, fullName, role, facility, email} = useSelector(selected);
  const isConnected = useSelector((state) => isSocketUser(state, id));
  const {actions, isOff} = teamActions(useSelector(teamView, shallowEqual));
  return (
    <Page
      fadesIn
      ground="#EFF4F7"
      header={<ScenarioHeader backTarget={() => navigate('Invite', {lastPage})} />}
      strip={null}
    >
      <View style={styles.who}>
        <View style={styles.nameRow}>
          {isConnected && <ConnectedDot isConnected />}
          <Text {...asTitle} style={styles.name}>
            {fullName}
          </Text>
        </View>
        <Text style={styles.text}>{[role, facility].filter(Boolean).join(' | ')}</Text>
        <Text style={styles.text}>{email}</Text>
      </View>
      <Settling after={actions.join()} style={styles.actions}>
        {actions.map((action) =>
          action === 'handoff' ? (
            <HandoffRequest key={action} from={id} name={fullName} />
          ) : (
            <ActionButton key={action} action={action} isOff={isOff} />
          ),
        )}
      </Settling>
    </Page>
  );
}

/**
 * A handoff is excluded from the type because it has two answers and is drawn by HandoffRequest.
 * When isOff is set the button keeps its place and text but can't be pressed, and the grey
 * replaces the green.
 */
const ActionButton = ({action, isOff}: {action: Exclude<TeamAction, 'handoff'>; isOff?: boolean}) => {
  const {text, press, isWarning} = ACTIONS[action];
  return (
    <Button
      kind={isWarning ? 'danger' : 'primary'}
      text={text}
      disabled={isOff}
      onPress={press}
      style={isOff ? styles.off : !isWarning && styles.go}
    />
  );
};

/** The care type, id, e-mail, first and last name. */
function whom(): [number, number, string, string, string] {
  // The order of the result is the order of arguments that addUserToScenario and
  // removeUserFromScenario take, since both get it spread. A fullName of 'Bob Ray' gives 'Bob' and
  // 'Ray'; a single word leaves the last name empty.
  const {scenario} = getState();
  const {id, email, fullName} = selected(getState());
  const [first = '', last = ''] = fullName.split(' ');
  return [scenario.typeId, id, email, first, last];
}

const add = () => void dispatch(addUserToScenario(...whom()));
const ask = () => dispatch(requestTransferOwnership(selected(getState()).id));

/** The team comes first: who leaves the event goes on to the home from there. */
const fromTeam =
  (...steps: (() => void)[]) =>
  () => {
    // The steps run in the order given, one right after the other, without waiting for what they
    // start: in addAndAsk the adding is dispatched before the asking.
    navigate('Invite');
    for (const step of steps) step();
  };

const remove = fromTeam(() => {
  // The id is read when Yes is pressed, not when the question is opened.
  const {id} = selected(getState());
  // or a code could still go to somebody who may no longer open it
  if (getState().socket.handoffRequesters.includes(id)) dispatch(doRejectHandoff(id));
  void dispatch(removeUserFromScenario(...whom()));
});

/**
 * Nothing is dispatched and the page stays until Yes is pressed; No has no handler of its own.
 */
const confirmRemoveUser = () =>
  askAboutEvent(
    'Confirm Remove User',
    `Are you sure you would like to remove ${selected(getState()).fullName} from event.`,
    [
      {text: 'Yes', onPress: remove},
      {text: 'No', style: 'cancel'},
    ],
  );

/**
 * The type asks for an entry for each action but the handoff, so a new TeamAction doesn't compile
 * until it has a text and a handler here. The page reads the table only while it draws, which is
 * why it can stand below the components.
 */
const ACTIONS: Record<
  Exclude<TeamAction, 'handoff'>,
  {text: string; press: () => unknown; isWarning?: boolean}
> = {
  take: {text: 'Take ownership', press: () => dispatch(takeOwnership()), isWarning: true},
  ask: {text: 'Request user take ownership', press: fromTeam(ask)},
  remove: {text: 'Remove user from event', press: confirmRemoveUser, isWarning: true},
  add: {text: 'Add user to event', press: fromTeam(add)},
  addAndAsk: {text: 'Add user to event and request user take ownership', press: fromTeam(add, ask)},
};

const styles = createStyles({
  who: {gap: Space.xs, paddingBottom: Space.l},
  nameRow: {flexDirection: 'row', alignItems: 'center', gap: Space.s},
  name: {...Type.title, flexShrink: 1, minWidth: 0, color: Colors.navigationBackground},
  text: {...Type.body, color: Colors.mediumGrey},
  actions: {gap: Space.m},
  go: {backgroundColor: Colors.greenAction},
  off: {backgroundColor: Colors.dividersLight},
});
