/*
 * Runs the page of one person against an app store whose navigation is recorded in an array. The
 * user and the person on display are the same here, number 8, while number 7 owns the event. The
 * test presses the remove button, answers the question with its first button and compares the
 * whole list of routes.
 */
import {act} from 'react';
import {Provider} from 'react-redux';

import {ScenarioApi} from '@/core/requests/scenarios';
import {closeDialog, openDialogs} from '@/platform/dialogs';
import {startScenario} from '@/scenariomodel/scenario/state';
import {createAppStore} from '@/shell/testing';
import {press, show} from '@/ui/testPage';

import {TeamUser} from './TeamUser';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);
jest.useFakeTimers();

test('who leaves an event from the page about oneself goes home, and not back into it', async () => {
  const [ann, bob] = [7, 8].map((user_id) => ({user_id, email: `${user_id}@north.example`}));
  const routes: string[] = [];
  const {store, dispatch, operations} = createAppStore((route) => routes.push(route));
  operations.setUserInfo(bob!.user_id, 'Bob', 'Ray', 'North', 'MD');
  dispatch({type: 'SET_CURRENT_USER', payload: bob!.email});
  const event = {
    ...startScenario,
    patient_scenario_id: 'local',
    serverId: 42,
    typeId: 1,
    ownerId: ann!.user_id,
  };
  dispatch({type: 'SET_SCENARIO', payload: event});
  operations.setMembersList([ann!, bob!]);
  operations.setSelectedUser(bob!, true);
  // The request counts as answered at once, so the removal succeeds without a network.
  const succeeds = {promise: Promise.resolve({ok: true})} as never;
  jest.spyOn(ScenarioApi, 'removeUserFromScenario').mockReturnValue(succeeds);
  show(
    <Provider store={store as never}>
      <TeamUser />
    </Provider>,
  );
  act(() => void jest.advanceTimersByTime(1000));

  await press('Remove user from event');
  const [question] = openDialogs();
  // Awaited, so that the promises started by the answer settle before the routes are compared.
  await act(async () =>
    closeDialog(question!, 'buttons' in question! ? question.buttons[0]!.onPress : undefined),
  );
  // The order matters: the team page opens before the removal has gone through, so the home comes
  // last and stays in front.
  expect(routes).toEqual(['TeamUser', 'Invite', 'EventsMain']);
});
