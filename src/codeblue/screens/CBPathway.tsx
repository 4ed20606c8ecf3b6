import {useState} from 'react';
import {View} from 'react-native';

import {dispatch, getState} from '@/core/runtime';
import {CodeScreen} from '@/frame/CodeScreen';
import {ScenarioHeader} from '@/frame/ScenarioHeader';
import {createStyles} from '@/platform/sizes';
import {isAdultOnlyMode} from '@/protocols';
import {CodeChoice} from '@/questiontypes/controls/CodeChoice';
import {OptionButton} from '@/questiontypes/controls/OptionButton';
import {wayBackFromSlip} from '@/scenariomodel/code/leading';
import {useLowWindow} from '@/ui/useLowWindow';
import {useOnEntry} from '@/ui/useOnEntry';
import {useSelector} from '@/ui/useSelector';

import {isPatientTypeChosen} from '../answers';
import {chooseAdult, choosePediatric, openAssessment} from '../presses/operations';

/**
 * The first screen of a code. It is skipped for users who treat only adults, or have already chosen the kind of
 * patient.
 */
export function CBPathway() {
  const [isKnown] = useState(() => {
    const {scenario, user} = getState();
    return isPatientTypeChosen(scenario) || isAdultOnlyMode(user.FeatureAccess);
  });
  const wayBack = useSelector(wayBackFromSlip);
  const isLow = useLowWindow();
  useOnEntry(() => isKnown && dispatch(openAssessment()));
  return (
    <CodeScreen asks page="CBPathway" header={<ScenarioHeader lastPage={wayBack ?? 'EventsMain'} />}>
      {!isKnown && (
        <CodeChoice text="Adult or Pediatric?">
          <OptionButton text="Adult" testID="Adult" onPress={() => dispatch(chooseAdult())} />
          <OptionButton
            text="Pediatric (Weight-Based)"
            testID="Pediatric"
            onPress={() => dispatch(choosePediatric())}
          />
        </CodeChoice>
      )}
      {!isLow && <View style={styles.next} />}
    </CodeScreen>
  );
}

const styles = createStyles({
  /** As high as the button under the assessment, so that the answers of all three questions are in the same place. */
  next: {height: 60},
});
