import {View} from 'react-native';

import {ScenarioSelectors} from '@/core/selectors';
import type {StoreState} from '@/core/store';
import {createStyles} from '@/platform/sizes';
import {isAdultOnlyMode, isPALSAnswered, isPALSCB} from '@/protocols';
import {Colors, Space} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

import {CodeTime} from './CodeTime';
import {EndCodeButton} from './EndCodeButton';
import {MenuButton} from './MenuButton';
import {PatientBox} from './PatientBox';

interface TotalTimerHeaderProps {
  /** A press on the patient does nothing. */
  disablePatientInfo?: boolean;
  /** The code can't be ended from here. */
  disableEndCode?: boolean;
}

/** Over every screen of a code: who the patient is, the time that matters, and the way to end the code. */
export function TotalTimerHeader({
  disablePatientInfo = false,
  disableEndCode = false,
}: TotalTimerHeaderProps) {
  const patientType = useSelector(knownPatientType);
  return (
    <View style={styles.bar} testID="TotalTimerHeader">
      {patientType && (
        <>
          <PatientBox isChild={patientType === 'child'} disabled={disablePatientInfo} />
          <CodeTime />
        </>
      )}
      <View style={styles.buttons}>
        {patientType && !disableEndCode && <EndCodeButton />}
        <MenuButton />
      </View>
    </View>
  );
}

/**
 * Until it is known whom the team treats, the bar keeps its place and is empty, but for the menu of a code that was left:
 * it may have been begun by mistake.
 */
function knownPatientType(state: StoreState): 'child' | 'adult' | undefined {
  const {answers} = state.scenario;
  if (isPALSCB(answers)) return 'child';
  const isKnown =
    isPALSAnswered(answers) ||
    isAdultOnlyMode(state.user.FeatureAccess) ||
    ScenarioSelectors.getFinishedCB(state);
  return isKnown ? 'adult' : undefined;
}

const styles = createStyles({
  bar: {
    minHeight: 60,
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: Colors.white,
    borderBottomWidth: 1,
    borderBottomColor: Colors.dividersLight,
  },
  buttons: {flex: 1, flexDirection: 'row', justifyContent: 'flex-end', gap: Space.s, paddingRight: Space.s},
});
