/*
 * Shows the head of the document and below it the buttons that the state allows at the moment.
 * `WayOn` and `Handoff` each select what they need from the store and draw nothing if it doesn't
 * apply. Leading again and recording an outcome act at once, whereas requesting or cancelling a
 * handoff asks for confirmation first.
 */
import {View} from 'react-native';

import {askAboutEvent} from '@/core/eventQuestion';
import {cancelHandoff} from '@/core/live/handoff';
import {dispatch, navigate, operations} from '@/core/runtime';
import type {StoreState} from '@/core/store';
import type {DialogButton} from '@/platform/dialogs';
import {createStyles} from '@/platform/sizes';
import {lacksOutcome, mayResume} from '@/scenariomodel/code/leading';
import {handoffHere, requestHandoff} from '@/scenariomodel/teams/handoff';
import {Button} from '@/ui/Button';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

import {DocumentHead} from './DocumentHead';

/** How fresh the document is, and the way to lead the code: for its owner at once, for who watches by asking. */
export function EventDocActionBar({lastUpdated}: {lastUpdated: string}) {
  return (
    <View>
      <DocumentHead lastUpdated={lastUpdated} />
      <WayOn />
      <Handoff />
    </View>
  );
}

/** For the owner of a code that was left, or has ended by itself. */
function WayOn() {
  const isLeft = useSelector((state) => mayResume(state));
  const isUndecided = useSelector(lacksOutcome);
  // Both buttons can appear together. "Record Outcome" is quiet only beside "Resume
  // Resuscitation"; alone it gets the usual look.
  return (
    <>
      {isLeft && <Button text="Resume Resuscitation" onPress={() => operations().resumeCode()} />}
      {isUndecided && (
        <Button kind={isLeft ? 'quiet' : undefined} text="Record Outcome" onPress={recordOutcome} />
      )}
    </>
  );
}

/**
 * Needs an open socket as well. It decides whether the button is drawn and also goes along with
 * the question in `confirmRequest`.
 */
const canAskForHandoff = (state: StoreState): boolean => state.socket.open && handoffHere(state) === 'ask';

/**
 * The selectors stand above the returns because hooks must run on each render. A request that was
 * already made also disappears once a handoff can't be asked for.
 */
function Handoff() {
  const isOffered = useSelector(canAskForHandoff);
  const isAsked = useSelector((state) => state.socket.handoffInitiated);
  const isOnline = useSelector((state) => state.app.connected);
  if (!isOffered) return null;
  if (!isAsked) return <Button kind="quiet" text="Request Handoff" onPress={confirmRequest} />;
  // While offline, a pending request shows neither its state nor "Cancel".
  if (!isOnline) return null;
  return (
    <View style={styles.asked}>
      <Text style={styles.text}>Handoff Requested |</Text>
      <Button kind="link" text="Cancel" onPress={confirmCancel} />
    </View>
  );
}

const recordOutcome = () => navigate('EndCodeCB', {isLate: true});

function confirmRequest(): void {
  const buttons: DialogButton[] = [
    {text: 'OK', onPress: () => dispatch(requestHandoff())},
    {text: 'Cancel', style: 'cancel'},
  ];
  const question = 'Are you sure you want to initiate a handoff request?';
  askAboutEvent('Confirm Initiate Handoff', question, buttons, canAskForHandoff);
}

function confirmCancel(): void {
  askAboutEvent('Confirm Cancel Handoff', 'Are you sure you want to cancel your handoff request?', [
    {text: 'OK', onPress: () => dispatch(cancelHandoff())},
    {text: 'Cancel', style: 'cancel'},
  ]);
}

const styles = createStyles({
  asked: {flexDirection: 'row', alignItems: 'center', gap: Space.s},
  text: {...Type.body, color: Colors.navigationBackground},
});
