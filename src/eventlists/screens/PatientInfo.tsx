import {useEffect, useState, type ReactNode} from 'react';
import {View} from 'react-native';

import {ownsEvent} from '@/core/owner';
import {getState} from '@/core/runtime';
import {createStyles} from '@/platform/sizes';
import {FeatureNames} from '@/scenariomodel/constants';
import {identifiesPatient} from '@/scenariomodel/scenario/checks';
import type {NavigationTarget} from '@/shell/routes';
import {CloseButton} from '@/ui/CloseButton';
import {ConnectionBanner} from '@/ui/ConnectionBanner';
import {HeaderBar} from '@/ui/HeaderBar';
import {asTitle} from '@/ui/headings';
import {ModuleHeader} from '@/ui/ModuleHeader';
import {ScreenStyles} from '@/ui/ScreenStyles';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {useSelector} from '@/ui/useSelector';

import {finish, goBack, goOn, type Identifying} from '../patients/identify';
import {forgetTyped, typedPatient} from '../patients/typed';
import {JoinedButtons} from './JoinedButtons';
import {PatientForm} from './PatientForm';
import {PatientSearch} from './PatientSearch';

interface PatientInfoProps {
  /** The kind of care of the event that begins once the patient is known; 0 for the open event. */
  careScenarioID?: number;
  /** What follows; without it the screen before. */
  goToPage?: NavigationTarget;
  patientInfoRequired?: boolean;
}

const SEARCH = 0;
const MANUAL = 1;

/** What each of the two views puts into its page. */
export interface ViewProps {
  visit: Identifying;
  header: ReactNode;
  strip: ReactNode;
}

/** Who the patient is: found in the hospital's record system, or typed. A running code goes on behind it. */
export function PatientInfo({careScenarioID = 0, goToPage, patientInfoRequired = false}: PatientInfoProps) {
  const visit = {careScenarioID, goToPage, patientInfoRequired};
  const canSearch = useSelector(
    ({user}) =>
      user.EmrConnection && !user.FeatureAccess?.includes(FeatureNames.FEATURE_NON_EMR_INTEGRATED_CUSTOMER),
  );
  const isOwner = useSelector(ownsEvent);
  const isFromRecord = useSelector((state) => Boolean(state.scenario.patient?.emr_patient_id));
  const [chosen, setChosen] = useState(firstView);
  const mayChoose = canSearch && isOwner && !isFromRecord;
  if (!canSearch && chosen === SEARCH) setChosen(MANUAL); // and stays there: nothing changes under a finger
  const view = mayChoose ? chosen : MANUAL;

  useEffect(() => {
    if (careScenarioID) return forgetTyped; // the event doesn't exist yet
  }, [careScenarioID]);

  const header = careScenarioID ? (
    <ModuleHeader moduleText="" backTarget="PathwayEntry" />
  ) : (
    <HeaderBar hideNotificationIcon backTarget={goBack} />
  );
  const strip = (
    <>
      <View style={[ScreenStyles.wrapper, styles.title]}>
        <Text {...asTitle} style={styles.titleText}>
          {view === SEARCH ? 'Identify Patient' : 'Patient Info'}
        </Text>
        <CloseButton
          testID="closePatientInfo"
          onPress={() => (careScenarioID ? finish(visit) : goOn(visit))}
          style={styles.close}
        />
      </View>
      <ConnectionBanner />
      {mayChoose && (
        <View style={[ScreenStyles.wrapper, styles.tabs]}>
          <JoinedButtons
            label="How to identify the patient"
            options={VIEWS}
            selected={view}
            onChange={setChosen}
            colour={Colors.navigationBackground}
          />
        </View>
      )}
    </>
  );
  const frame = {visit, header, strip};
  return view === SEARCH ? (
    <PatientSearch {...frame} />
  ) : (
    <PatientForm {...frame} onReset={() => setChosen(firstView())} />
  );
}

const VIEWS = [
  {value: SEARCH, text: 'Search', testID: 'searchTab'},
  {value: MANUAL, text: 'Manual', testID: 'manualTab'},
];

/** Who is known already, or was being typed in, is shown; anybody else is looked for. */
const firstView = () =>
  typedPatient(getState()) || identifiesPatient(getState().scenario.patient) ? MANUAL : SEARCH;

const styles = createStyles({
  title: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: Space.m,
  },
  titleText: {...Type.title, flexShrink: 1, color: Colors.navigationBackground},
  close: {marginRight: -Space.s}, // the cross ends where the fields do
  tabs: {paddingVertical: Space.s},
});
