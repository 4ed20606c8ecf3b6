import {useState} from 'react';
import {StyleSheet, View} from 'react-native';

import {UserApi} from '@/core/requests/users';
import {navigate, operations} from '@/core/runtime';
import {FadeIn} from '@/ui/FadeIn';
import {FullButton} from '@/ui/FullButton';
import {ModuleHeader} from '@/ui/ModuleHeader';
import {ScrollPage} from '@/ui/ScrollPage';
import {ApplicationStyles, Colors} from '@/ui/theme';
import {TickRow} from '@/ui/TickRow';

import {LegalText} from '../legal/LegalText';
import {termsOfUse} from '../legal/terms';

/** Asks a user who has just signed in to accept the terms of use. */
export function Eula() {
  const [accepted, setAccepted] = useState(false);
  return (
    <View style={styles.page}>
      <ModuleHeader backTarget="NewLogin" />
      <ScrollPage>
        <FadeIn style={[ApplicationStyles.column, styles.column]}>
          <LegalText title="Morvane Health Terms of Use" blocks={termsOfUse} />
          <TickRow
            text="I accept the terms of the agreement"
            ticked={accepted}
            onPress={() => setAccepted(!accepted)}
          />
          <View style={styles.button}>
            {accepted && <FullButton isInfo text="Continue" onPress={agreeEula} />}
          </View>
        </FadeIn>
      </ScrollPage>
    </View>
  );
}

/** Nobody waits for the server: without its word the next sign-in asks again. */
function agreeEula(): void {
  UserApi.agreeEULA().promise.then(
    ({ok}) => ok && operations().setAgreedToEula(true),
    () => undefined,
  );
  navigate('PathwayEntry');
  operations().getPatientList();
}

const styles = StyleSheet.create({
  page: {flex: 1, backgroundColor: Colors.background},
  column: {gap: 15, paddingBottom: 20},
  button: {minHeight: 56}, // the room is there before the button, so that it doesn't appear below the screen
});
