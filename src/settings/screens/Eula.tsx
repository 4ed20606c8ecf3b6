import {useState} from 'react';
import {View} from 'react-native';

import {UserApi} from '@/core/requests/users';
import {dispatch, navigate} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import {getPatientList} from '@/scenariomodel/emr/operations';
import {FullButton} from '@/ui/FullButton';
import {ModuleHeader} from '@/ui/ModuleHeader';
import {Page} from '@/ui/Page';
import {TickRow} from '@/ui/TickRow';

import {LegalText} from '../legal/LegalText';
import {termsOfUse} from '../legal/terms';

/** Asks a user who has just signed in to accept the terms of use. */
export function Eula() {
  const [accepted, setAccepted] = useState(false);
  return (
    <Page header={<ModuleHeader backTarget="NewLogin" />} strip={null} plain fadesIn>
      <LegalText title="Morvane Health Terms of Use" blocks={termsOfUse} />
      <TickRow
        text="I accept the terms of the agreement"
        ticked={accepted}
        onPress={() => setAccepted(!accepted)}
      />
      <View style={styles.button}>
        {accepted && <FullButton isInfo text="Continue" onPress={agreeEula} />}
      </View>
    </Page>
  );
}

/** Nobody waits for the server: without its word the next sign-in asks again. */
function agreeEula(): void {
  UserApi.agreeEULA().promise.then(
    ({ok}) => ok && dispatch({type: 'SET_AGREED_TO_EULA', payload: true}),
    () => undefined,
  );
  navigate('PathwayEntry');
  dispatch(getPatientList());
}

// the room is there before the button, so that it doesn't appear below the screen
const styles = createStyles({button: {minHeight: 54}});
