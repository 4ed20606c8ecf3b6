import {View} from 'react-native';

import {present} from '@/core/present';
import {getState} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import {careCountdownText, pulselessText, unstableText} from '@/scenariomodel/code/clocks';
import {clockTime} from '@/scenariomodel/code/leading';
import {CodeBlueModes} from '@/scenariomodel/keys';
import type {Scenario} from '@/scenariomodel/types';
import {modeOf, NO_TIME} from '@/scenariomodel/utils';
import {ClockText} from '@/ui/clocks';
import {Text} from '@/ui/Text';
import {Colors, Type} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

interface Clock {
  label: string;
  read: (event: Scenario, now: Date) => string | undefined;
}

const notRunning: Clock = {label: 'Total Time: ', read: () => undefined};

/** The time that matters, by what happens in the code. */
const clocks: Record<number, Clock> = {
  [CodeBlueModes.MODE_START]: notRunning,
  [CodeBlueModes.MODE_RESP_ARREST]: {label: 'Unstable Patient Time: ', read: unstableText},
  [CodeBlueModes.MODE_CB]: {label: 'Total Time: ', read: pulselessText},
  [CodeBlueModes.MODE_ROSC]: {label: 'Reactivate Code: ', read: careCountdownText},
  [CodeBlueModes.MODE_FINALIZED]: notRunning,
};

/** The largest thing in the bar: it is read from across the bed. */
export function CodeTime() {
  const clock = useSelector((state) => clocks[modeOf(state.scenario)]);
  return (
    <View style={styles.column}>
      {clock && (
        <>
          <Text style={styles.label}>{clock.label}</Text>
          <RunningTime read={clock.read} />
        </>
      )}
    </View>
  );
}

/** All that a second draws anew. */
function RunningTime({read}: Pick<Clock, 'read'>) {
  const event = useSelector(({scenario}) => scenario);
  const now = () => (read === careCountdownText ? present() : clockTime(event, getState(), present()));
  return <ClockText read={() => read(event, now()) || NO_TIME} testID="CodeTime" style={styles.time} />;
}

const styles = createStyles({
  // as wide as its text, which is never cut; the columns beside it share the rest
  column: {minWidth: '33%', flexShrink: 0, alignItems: 'center', justifyContent: 'center'},
  label: {fontSize: 11, lineHeight: 16, color: Colors.darkGrey},
  time: {...Type.display, fontSize: 28, lineHeight: 32, color: Colors.navigationBackground},
});
