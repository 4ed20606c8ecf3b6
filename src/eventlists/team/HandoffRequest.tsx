/*
 * Draws the card with which the owner of a code answers a colleague's request for it. Both buttons
 * open a question first, and its Yes dispatches the rejection or the acceptance for the person in
 * from. The card holds no state of its own: what can be pressed follows from two selectors on the
 * store.
 */
import {Image, View} from 'react-native';

import {askAboutEvent} from '@/core/eventQuestion';
import {dispatch} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import {isHandoffOnItsWay, isHandoffRequested, isSocketUser} from '@/scenariomodel/teams/handoff';
import {doAcceptHandoff, doRejectHandoff} from '@/scenariomodel/teams/operations';
import {Button} from '@/ui/Button';
import {Images} from '@/ui/images';
import {Text} from '@/ui/Text';
import {ApplicationStyles, Colors, Space, Type} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

/** For the owner of a running code: a colleague asks for it. */
export function HandoffRequest({from, name}: {from: number; name: string}) {
  // While the person isn't connected, neither answer can be given, and a line above says so.
  const isConnected = useSelector((state) => isSocketUser(state, from));
  // This one isn't asked about a certain person. It turns off Accept and shows the wheel there,
  // but the request can still be rejected.
  const isOnItsWay = useSelector(isHandoffOnItsWay);

  // Returns the handler for a button instead of opening the question at once, as it is called
  // while the card is drawn. The last argument ties the question to its reason: the request of
  // this person must still be there.
  const confirm = (title: string, answer: string, onPress: () => unknown) => () =>
    askAboutEvent(
      title,
      `Are you sure you would like to ${answer} the handoff request from ${name}?`,
      [
        {text: 'Yes', onPress},
        {text: 'No', style: 'cancel'},
      ],
      (state) => isHandoffRequested(state, from),
    );
  return (
    <View style={[ApplicationStyles.card, styles.card]}>
      {!isConnected && (
        <Text style={styles.text}>
          User is not connected and cannot accept the handoff request at the moment
        </Text>
      )}
      <Text style={styles.text}>This user has initiated a handoff request</Text>
      <View style={styles.buttons}>
        <Button
          kind="danger"
          text="Reject Handoff"
          disabled={!isConnected}
          onPress={confirm('Confirm Reject Handoff', 'REJECT', () => dispatch(doRejectHandoff(from)))}
          style={styles.button}
        />
        <Button
          text="Accept Handoff"
          disabled={!isConnected || isOnItsWay}
          icon={isConnected && isOnItsWay && <Image source={Images.spinLoaderBlue} style={styles.wheel} />}
          onPress={confirm('Confirm Accept Handoff', 'ACCEPT', () => dispatch(doAcceptHandoff(from)))}
          style={[styles.button, isConnected && !isOnItsWay && styles.go]}
        />
      </View>
    </View>
  );
}

const styles = createStyles({
  card: {gap: Space.m},
  text: {...Type.body, color: Colors.navigationBackground},
  buttons: {flexDirection: 'row', gap: Space.m},
  button: {flex: 1},
  wheel: {width: 20, height: 20},
  go: {backgroundColor: Colors.greenAction},
});
