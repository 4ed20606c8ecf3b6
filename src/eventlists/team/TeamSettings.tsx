/*
 * Offers a member the two things they can do about their own place in the event: take it over or
 * leave it. Leaving goes through a question, and its Yes runs the removal with the user's own
 * data, while the button shows that it is busy. In a code only leaving is offered, just as
 * teamActions has no 'take' for a code.
 */
import {useState} from 'react';

import {askAboutEvent} from '@/core/eventQuestion';
import {removeUserFromScenario} from '@/core/push/operations';
import {dispatch, getState} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import {CareScenarioIds} from '@/scenariomodel/constants';
import {Settling} from '@/ui/Settling';
import {takeOwnership} from '@/scenariomodel/scenario/ownership';
import {Button} from '@/ui/Button';
import {Colors, Space} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

import {ListLabel} from './ListLabel';

/** For members who don't lead the event. */
export function TeamSettings() {
  const isCode = useSelector(({scenario}) => scenario.typeId === CareScenarioIds.CODEBLUEID);
  const memberCount = useSelector(({teams}) => teams.members.length);
  const [isLeaving, setLeaving] = useState(false);
  // Handed to the question as its Yes, so the button becomes busy only after the answer, not while
  // the question is open.
  const leave = () => {
    setLeaving(true);
    // With finally the button is freed after a failure too, and the user can try again.
    void removeMyself().finally(() => setLeaving(false));
  };
  return (
    // under the list: with each new member they move, and ownership is taken at once
    <Settling after={memberCount} style={styles.settings}>
      <ListLabel text="TEAM SETTINGS" />
      {!isCode && (
        <Button
          text="Take ownership of this event"
          onPress={() => dispatch(takeOwnership())}
          style={styles.go}
        />
      )}
      <Button
        kind="danger"
        text="Remove myself from this event"
        busy={isLeaving}
        onPress={() => confirmLeaving(leave)}
      />
    </Settling>
  );
}

const confirmLeaving = (leave: () => void) =>
  askAboutEvent('Confirm Remove User', 'Are you sure you would like to remove yourself from event?', [
    {text: 'Yes', onPress: leave},
    {text: 'No', style: 'cancel'},
  ]);

/**
 * Returns the promise, unlike the removal on the page of a person, because the button waits for
 * its end.
 */
function removeMyself(): Promise<void> {
  const {scenario, user} = getState();
  // Here the data come from the signed-in user, not from a selected person.
  const {UserId, CurrentUser, FirstName, LastName} = user;
  return dispatch(removeUserFromScenario(scenario.typeId, UserId, CurrentUser, FirstName, LastName));
}

const styles = createStyles({
  settings: {gap: Space.m, paddingTop: Space.l},
  go: {backgroundColor: Colors.greenAction},
});
