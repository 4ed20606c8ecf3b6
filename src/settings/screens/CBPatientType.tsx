/*
 * Lets users choose adults, children or both, and saves the choice for their account. The
 * selection starts from the features in the store and stays in the screen's own state until it is
 * saved. The features in the server's answer then go to the store, and the screen moves on to
 * Settings; after a failure it stays, with the selection kept for another try.
 */
import {useState} from 'react';
import {View} from 'react-native';

import {logFailure} from '@/core/logger';
import {UserApi} from '@/core/requests/users';
import {getState, navigate, operations} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import {isAdultOnlyMode, isPALSOnlyMode} from '@/protocols';
import {RadioRow} from '@/questiontypes/controls/RadioRow';
import {Button} from '@/ui/Button';
import {SettingsPage} from '@/ui/SettingsPage';
import {ScreenTitle, SubTitleText} from '@/ui/titles';
import {Space} from '@/ui/theme';
import {useVisit} from '@/ui/useVisit';

import type {PageStack} from '../menu';
import {StatusLine, type Status} from '../StatusLine';

const BOTH = 0;
const ADULTS = 1;
const CHILDREN = 2;

/** In the server's numbers. */
const CHOICES = [
  {pref: ADULTS, text: 'Adults Only'},
  {pref: CHILDREN, text: 'Peds Only'},
  {pref: BOTH, text: 'Both'},
];

/**
 * The adult check comes first and wins if both modes should apply; with neither, the choice is
 * both.
 */
function presentChoice(): number {
  const features = getState().user.FeatureAccess;
  if (isAdultOnlyMode(features)) return ADULTS;
  return isPALSOnlyMode(features) ? CHILDREN : BOTH;
}

/** Whose cardiac arrests the account is for. The server answers with the features that follow from it. */
export function CBPatientType({pageStack}: {pageStack?: PageStack}) {
  // Passed uncalled, so React runs it for the first render only; later changes in the store don't
  // move the selection.
  const [patientType, setPatientType] = useState(presentChoice);
  const [status, setStatus] = useState<Status>();
  const {isShown} = useVisit();

  const handleSave = async () => {
    setStatus(undefined);
    const {UserId} = getState().user;
    try {
      const {data} = await UserApi.setPALSprefs(patientType).promise;
      // Another user may have signed in during the wait, and must not get these features.
      if (data && getState().user.UserId === UserId) operations().setFeatureAdminData(data);
      // Whoever has left the screen meanwhile isn't pulled to Settings.
      if (isShown()) navigate('Settings');
    } catch (failure) {
      logFailure('Could not update PALS prefs.', failure);
      setStatus({text: 'Failed to save'});
    }
  };

  return (
    <SettingsPage pageStack={pageStack}>
      <ScreenTitle titleText="Code Blue Patient Type" />
      <SubTitleText text="Select Adult Only, Peds Only, or Both" />
      <View role="radiogroup" style={styles.choices}>
        {CHOICES.map(({pref, text}) => (
          <RadioRow
            key={pref}
            large
            text={text}
            testID={`patientType-${pref}`}
            selected={patientType === pref}
            onPress={() => setPatientType(pref)}
          />
        ))}
      </View>
      <Button text="Save Changes" onPress={handleSave} />
      <StatusLine status={status} />
    </SettingsPage>
  );
}

const styles = createStyles({choices: {gap: Space.s}});
