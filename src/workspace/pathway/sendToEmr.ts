/*
 * Builds an operation that uploads the document sections together with the getPreNih and
 * getPostNih values, and tells the user in a dialog how it ended. While the upload runs, the
 * event's id stands in EmrSendingScenarioIds in the store.
 */
import {logFailure, Logger} from '@/core/logger';
import {UserApi} from '@/core/requests/users';
import {operations} from '@/core/runtime';
import {ScenarioSelectors} from '@/core/selectors';
import type {Operation} from '@/core/store';
import {showDialog} from '@/platform/dialogs';
import type {DocumentSection} from '@/scenariomodel/document';

/** Files the document in the hospital's record system. That may last longer than the user's stay on the screen. */
export function sendToEmr(data: readonly DocumentSection[]): Operation<Promise<void>> {
  return async (_, getState) => {
    const state = getState();
    const {patient, patient_scenario_id: localId} = state.scenario;
    // Leaves before the id is entered, so there is nothing to take back.
    if (!patient?.emr_patient_id) {
      const message = 'Please select a patient from the EMR patient list before sending.';
      return showDialog('Choose EMR Patient', message);
    }
    const content = {
      preNih: ScenarioSelectors.getPreNih(state) ?? undefined,
      postNih: ScenarioSelectors.getPostNih(state) ?? undefined,
      data,
    };
    const {setEmrSendingScenarioIds} = operations();
    setEmrSendingScenarioIds([...state.user.EmrSendingScenarioIds, localId]);
    try {
      await UserApi.sendEmrDocument(
        (patient.internal_patient_id as string) || patient.emr_patient_id,
        patient.emr_stay_id ? String(patient.emr_stay_id) : undefined,
        localId,
        content,
      ).promise;
      Logger.logDebug('EMR document sent');
      showDialog('EMR Document Sent', 'EMR document was sent successfully.');
    } catch (failure) {
      logFailure('Could not send EMR document', failure);
      showDialog('Error Sending EMR Document', 'EMR document could not be sent');
    }
    // Read anew, since other uploads may have started or ended meanwhile. Only one own id is
    // removed: [a, b, a] becomes [b, a], so a second upload of the same event stays marked.
    // Failures get here too, as the catch does not rethrow.
    const sending = getState().user.EmrSendingScenarioIds;
    const own = sending.indexOf(localId);
    setEmrSendingScenarioIds(sending.filter((_id, place) => place !== own));
  };
}
