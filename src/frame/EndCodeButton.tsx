/*
 * Shows the END button of a running code and asks the question that fits the current mode. Before
 * and during the resuscitation a "yes" notifies the other users and opens the closing screen; in
 * post-resuscitation care it finalizes the code instead. The mode is looked up in a table, and a
 * mode without an entry there has no button.
 */
import {askAboutEvent} from '@/core/eventQuestion';
import {notifyAllScenarioUsers} from '@/core/push/operations';
import {NotificationTypes} from '@/core/push/messages';
import {dispatch, getState, navigate, operations} from '@/core/runtime';
import {ScenarioSelectors} from '@/core/selectors';
import {createStyles} from '@/platform/sizes';
import {CodeBlueModes} from '@/scenariomodel/keys';
import {modeOf} from '@/scenariomodel/utils';
import {Text} from '@/ui/Text';
import {Colors, Type} from '@/ui/theme';
import {Touchable} from '@/ui/Touchable';
import {useSelector} from '@/ui/useSelector';

import {askToEndCode} from './askToEndCode';

/**
 * This constant has to stand above the table, which reads it while the module loads; the function
 * declarations below are hoisted and may follow.
 */
const askToEnd = () => askToEndCode('End this Resuscitation?', end);

/** Nothing ends by one press: each asks first. */
const questions: Partial<Record<number, () => void>> = {
  [CodeBlueModes.MODE_START]: askToEnd,
  [CodeBlueModes.MODE_RESP_ARREST]: askToEnd,
  [CodeBlueModes.MODE_CB]: askToEnd,
  [CodeBlueModes.MODE_ROSC]: askToFinalize,
};

/**
 * The notification isn't awaited, so the screen changes at once even on a slow connection. The
 * scenario itself isn't altered here.
 */
function end(): void {
  const {patient_scenario_id: event} = getState().scenario;
  void dispatch(
    notifyAllScenarioUsers(
      'Resuscitation Event Completed',
      'Resuscitation event is completed.',
      NotificationTypes.EVENT_ARCHIVE,
      event,
    ),
  );
  navigate('EndCodeCB');
}

function askToFinalize(): void {
  askAboutEvent(
    'Confirm Finalizing Resuscitation….',
    'You will not be able to document any interventions after this is done. Are you sure you want to continue?',
    [
      {text: 'Yes', style: 'destructive', onPress: () => operations().finalizeCode()},
      {text: 'Cancel', style: 'cancel'},
    ],
  );
}

export function EndCodeButton() {
  // MODE_FINALIZED has no question, so ask is undefined and nothing is drawn; the same goes for
  // users who can only read.
  const ask = useSelector((state) => questions[modeOf(state.scenario)]);
  const isWatching = useSelector(ScenarioSelectors.getReadOnly);
  if (!ask || isWatching) return null;
  return (
    <Touchable
      aria-label="End this Resuscitation"
      testID="EndCode"
      reach="none"
      onPress={ask}
      style={styles.end}
    >
      <Text style={styles.text}>END</Text>
    </Touchable>
  );
}

const RED = '#C63333';

const styles = createStyles({
  end: {
    width: 48,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderRadius: 4,
    borderColor: RED,
    backgroundColor: Colors.white,
  },
  text: {...Type.body, fontWeight: '700', color: RED},
});
