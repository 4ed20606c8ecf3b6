import {useState} from 'react';
import {StyleSheet, View} from 'react-native';

import {dispatch, getState} from '@/core/runtime';
import {CodeScreen} from '@/frame/CodeScreen';
import {ScenarioHeader} from '@/frame/ScenarioHeader';
import {isAdultOnlyMode} from '@/protocols';
import {CodeTitle} from '@/questiontypes/controls/CodeTitle';
import {OptionButton} from '@/questiontypes/controls/OptionButton';
import {Space} from '@/ui/theme';
import {useOnEntry} from '@/ui/useOnEntry';

import {isPatientTypeChosen} from '../answers';
import {chooseAdult, choosePediatric, openAssessment} from '../presses/operations';

/** Where a code begins. Whoever treats only adults, or has said it before, is led on at once. */
export function CBPathway() {
  const [isKnown] = useState(() => {
    const {scenario, user} = getState();
    return isPatientTypeChosen(scenario) || isAdultOnlyMode(user.FeatureAccess);
  });
  useOnEntry(() => isKnown && dispatch(openAssessment()));
  return (
    <CodeScreen page="CBPathway" header={<ScenarioHeader lastPage="EventsMain" />}>
      {!isKnown && (
        <View style={styles.choice}>
          <CodeTitle text="Adult or Pediatric?" />
          <OptionButton text="Adult" testID="Adult" onPress={() => dispatch(chooseAdult())} />
          <OptionButton
            text="Pediatric (Weight-Based)"
            testID="Pediatric"
            onPress={() => dispatch(choosePediatric())}
          />
        </View>
      )}
    </CodeScreen>
  );
}

/** The height of the button under the assessment, which a second tap must not meet. */
const NEXT_BUTTON = 84;

const styles = StyleSheet.create({
  choice: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: Space.m,
    paddingBottom: NEXT_BUTTON,
  },
});
