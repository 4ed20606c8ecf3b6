/*
 * Hands the document of the open event to the server without waiting for the answer, whose outcome
 * is only logged. Missing names go out as empty texts, a missing birth date as undefined.
 */
import {AppConfig} from '@/core/config';
import {logFailure, Logger} from '@/core/logger';
import {UserApi} from '@/core/requests/users';
import type {Operation} from '@/core/store';

import {birthDateText} from '../birthDate';
import {readableDocument} from '../document/sharing';

/** Sends the event's document to the record system of the one customer who has this link. */
export function sendRedoxEMRDoc(): Operation {
  // Does nothing unless the setting is on. Each call sends the document anew, as it is at that
  // moment.
  return (_, getState) => {
    if (!AppConfig.larkspurUser) return;
    const {scenario} = getState();
    const {patient} = scenario;
    UserApi.sendRedoxPending(
      patient?.first_name ?? '',
      patient?.last_name ?? '',
      birthDateText(patient?.dob, 'YYYY-MM-DD') || undefined,
      scenario.patient_scenario_id,
      {preNih: 0, postNih: 0, data: readableDocument(scenario)},
    ).promise.then(
      () => Logger.logDebug('EMR document sent'),
      (failure) => logFailure('Could not send EMR document', failure),
    );
  };
}
