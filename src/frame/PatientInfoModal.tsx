/*
 * Shows a page with three patient fields and writes them to the store only when it is submitted.
 * The fields live in local state copied from the scenario, so typing changes nothing elsewhere.
 * Skip, Submit and the page's own close all go through `close`, which checks, then saves if asked,
 * then hides the page. Whoever doesn't own the event sees the fields but can neither edit nor
 * submit them.
 */
import {useState} from 'react';
import {View} from 'react-native';

import {ownsEvent} from '@/core/owner';
import {dispatch, getState} from '@/core/runtime';
import {showDialog} from '@/platform/dialogs';
import {createStyles} from '@/platform/sizes';
import {setPatientModalVisible} from '@/scenariomodel/events/setters';
import {setPatientInfo} from '@/scenariomodel/scenario/answering';
import {ModalPage} from '@/ui/ModalPage';
import {ScreenStyles} from '@/ui/ScreenStyles';
import {Text} from '@/ui/Text';
import {TextField} from '@/ui/TextField';
import {Colors, Type} from '@/ui/theme';
import {trans} from '@/ui/translations';
import {useSelector} from '@/ui/useSelector';

/**
 * The keys are also the keys of `entered` and end the test ids; their order is the order of the
 * fields.
 */
const labels = {initials: trans('patientInitials'), room: 'Room', facility: trans('facility')};
const names = Object.keys(labels) as (keyof typeof labels)[];

/** Asks who the patient is. Only the event's owner can say it. */
export function PatientInfoModal({isRequired}: {isRequired: boolean}) {
  const isOwner = useSelector(ownsEvent);
  // Read on the first render only: a later change of the scenario doesn't overwrite what is being
  // typed.
  const [entered, setEntered] = useState(() => {
    const {initials, room, facility} = getState().scenario;
    return {initials, room, facility};
  });

  /** Closes the page, unless nobody could tell the patient from others. */
  const close = (save: boolean) => {
    const {initials, room, patient} = getState().scenario;
    // Stored values count either way, typed ones only when saving. With nothing stored and "AB"
    // typed as initials, Submit passes but Skip brings up the dialog. A facility alone is never
    // enough.
    const known = [initials, room, ...(save ? [entered.initials, entered.room] : [])];
    if (isOwner && isRequired && !known.some(Boolean)) {
      showDialog('', 'Initials or room # is required', [{text: 'OK'}]);
      return;
    }
    // There is no field for `patient`, so it is handed on as the store has it at closing.
    if (save) dispatch(setPatientInfo(entered.initials, entered.room, entered.facility, patient));
    dispatch(setPatientModalVisible(false));
  };
  const skip = () => close(false);

  return (
    <ModalPage
      visible
      title="Enter Patient Information"
      onClose={skip}
      buttons={[
        {text: 'Skip', onPress: skip, isCancel: true},
        ...(isOwner ? [{text: 'Submit', onPress: () => close(true)}] : []),
      ]}
    >
      <View style={ScreenStyles.form}>
        {names.map((name) => (
          <View key={name}>
            <Text style={styles.label}>{labels[name]}</Text>
            <TextField
              testID={`patient-${name}`}
              label={labels[name]}
              autoCapitalize="characters"
              editable={isOwner}
              value={entered[name]}
              onChangeText={(text) => setEntered({...entered, [name]: text.toUpperCase()})}
            />
          </View>
        ))}
      </View>
    </ModalPage>
  );
}

const styles = createStyles({label: {...Type.note, color: Colors.mediumGrey}});
